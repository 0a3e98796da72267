#pragma once
#include <atomic>

#include "engine/core/clock.h"
#include "engine/web/request.h"

// A call between the request, which is the main thread's, and the thread that carries all calls out.
struct Transfer {
    Transfer(WebCall call, int frame) : call(std::move(call)), frame(frame) {}

    const WebCall call;
    const int frame;  // it was sent in

    std::atomic<float> progress = 0;
    std::atomic<bool> abandoned = false;
    std::atomic<bool> done = false;  // the rest is written before and read after it

    WebOutcome outcome = WebOutcome::Running;
    int status = 0;
    std::string error;
    Bytes data;
    WebCall::Fields headers;

    bool IsDone() const { return done && FrameNumber() != frame; }
};

void StartTransfer(std::shared_ptr<Transfer> transfer);
void AbandonTransfer(Transfer& transfer);
