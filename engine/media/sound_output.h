#pragma once

// Who moves the mixer on. Until the app asks for the sound card, and wherever there is none, sounds play in silence: each
// frame their time passes as if they were heard.
void UseSoundCard(bool use = true);  // for the program; the card is opened on a thread of its own
bool HasSoundCard();  // whether one is playing now
float SoundDelay();   // seconds from mixing to hearing: what is seen with a sound is late by as much
void PassInSilence(float seconds);
