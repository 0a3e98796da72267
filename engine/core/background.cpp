/*
 * Runs queued work on three threads and sets the allocator's thresholds during static
 * initialization. RunInBackground starts the threads on its first call; after that a worker takes
 * the oldest entry and runs it. The queue and ending_ are touched only under lock_.
 */
#include <malloc.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/routine.h"

namespace {

class Workers {
public:
    Workers() {
        for (int i = 0; i < 3; ++i) threads_.emplace_back([this] { Work(); });
    }
    ~Workers() {
        {
            const std::lock_guard guard(lock_);
            ending_ = true;
            // Work that hasn't begun is dropped; join then waits for what is running.
            waiting_.clear();
        }
        wake_.notify_all();
        for (std::thread& thread : threads_) thread.join();
    }
    void Add(std::function<void()> work) {
        {
            const std::lock_guard guard(lock_);
            waiting_.push_back(std::move(work));
        }
        wake_.notify_one();
    }

private:
    void Work() {
        std::unique_lock guard(lock_);
        while (!ending_) {
            if (waiting_.empty()) {
                wake_.wait(guard);
                continue;
            }
            {
                // The inner block destroys the work before the lock is taken again. As it runs
                // unlocked, it may queue more work itself.
                const auto work = std::move(waiting_.front());
                waiting_.pop_front();
                guard.unlock();
                work();
            }
            guard.lock();
        }
    }

    std::mutex lock_;
    std::condition_variable wake_;
    std::deque<std::function<void()>> waiting_;
    bool ending_ = false;
    std::vector<std::thread> threads_;
};

}  // namespace

// Pictures and models come and go by the megabyte. Asking the system for that memory again each time takes longer than
// reading them.
static const struct MemorySetting {
    MemorySetting() {
        mallopt(M_MMAP_THRESHOLD, 32 << 20);
        mallopt(M_TRIM_THRESHOLD, 64 << 20);
    }
} memorySetting;

void RunInBackground(std::function<void()> work) {
    static Workers workers;
    workers.Add(std::move(work));
}
