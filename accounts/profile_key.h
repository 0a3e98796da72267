#pragma once
#include <string>

// What learners' profiles on this device are enciphered with: the setting "profileKeyText", or a key that the device makes
// itself. The one that was used first stays, or profiles could no longer be read.
std::string ProfileKeyText();
