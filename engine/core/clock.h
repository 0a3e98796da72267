#pragma once

// The one clock. Game time is scaled by timeScale, real time is not; both stand still within a frame.
struct Clock {
    double time = 0;        // seconds of game time since the start
    double realTime = 0;
    float frameTime = 0;    // length of this frame in game time
    float realFrameTime = 0;
    float timeScale = 1;
    int frame = 0;
    int targetRate = 60;    // frames a second that the app aims at

    static constexpr float kFixedStep = 0.02f;
    static constexpr float kLongestFrame = 0.1f;  // a longer one counts as this much game time
};

Clock& TheClock();
inline float FrameTime() { return TheClock().frameTime; }
inline float GameTime() { return float(TheClock().time); }
inline float RealTime() { return float(TheClock().realTime); }
inline int FrameNumber() { return TheClock().frame; }
