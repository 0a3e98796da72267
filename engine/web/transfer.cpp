/*
 * Carries out web calls on one background thread around a curl multi handle. StartTransfer queues
 * a transfer under a lock and wakes the thread, whose loop drops abandoned calls, starts waiting
 * ones up to the limits, lets curl work, ends what has finished and then sleeps until something
 * happens. The lock guards just the two queues, since running_ is touched by the worker thread
 * alone.
 */
#include "engine/web/transfer.h"

#include <algorithm>
#include <csignal>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/core/text.h"
#include "engine/web/exchange.h"

static constexpr size_t kAtOnce = 12;  // the others wait, and their time limits with them
static constexpr size_t kPatientAtOnce = 4;  // of those that can wait; one beside calls that can't
static constexpr int kLongSleep = 60'000;  // milliseconds; new calls and time limits wake it

namespace {

// The thread that carries out all calls.
class Worker {
public:
    Worker() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        calls_ = curl_multi_init();
        // Started last, since Run uses calls_ from its first pass on.
        thread_ = std::thread([this] { Run(); });
    }
    ~Worker() {
        ending_ = hasEnded = true;
        curl_multi_wakeup(calls_);
        // Has to come before the cleanup, because Run still takes its handles out of calls_ on the
        // way out.
        thread_.join();
        curl_multi_cleanup(calls_);
    }
    void Add(std::shared_ptr<Transfer> transfer) {
        {
            const std::lock_guard guard(lock_);
            (transfer->call.canWait ? patient_ : waiting_).push_back(std::move(transfer));
        }
        Wake();
    }
    void Wake() { curl_multi_wakeup(calls_); }

    static inline bool hasEnded = false;

private:
    void Run() {
        sigset_t all;
        sigfillset(&all);
        pthread_sigmask(SIG_BLOCK, &all, nullptr);  // a connection that breaks must not end the app
        while (!ending_) {
            // The handle leaves curl before its Exchange is destroyed; if curl refuses, the
            // exchange stays for the next pass.
            std::erase_if(running_,
                          [this](const auto& exchange) { return exchange->IsAbandoned() && Remove(*exchange); });
            while (running_.size() < kAtOnce && StartNext()) {
            }
            int count = 0;
            curl_multi_perform(calls_, &count);
            const bool someEnded = EndFinished();
            // Skipped after a call has ended, so that a waiting one gets its place at once. A
            // wake-up sent before the poll isn't lost: curl then returns from it immediately.
            if (!someEnded) curl_multi_poll(calls_, nullptr, 0, kLongSleep, nullptr);
        }
        for (const auto& exchange : running_) Remove(*exchange);
        running_.clear();
    }

    bool StartNext() {
        std::shared_ptr<Transfer> next;
        {
            const std::lock_guard guard(lock_);
            auto& list = waiting_.empty() && MayStartPatientOne() ? patient_ : waiting_;
            if (list.empty()) return false;
            next = std::move(list.front());
            list.pop_front();
        }
        // True although nothing was started: an abandoned call takes no place, and the loop in Run
        // goes on to the next one.
        if (next->abandoned) return true;
        running_.push_back(std::make_unique<Exchange>(std::move(next)));
        curl_multi_add_handle(calls_, running_.back()->Handle());
        return true;
    }

    bool MayStartPatientOne() const {
        const auto count = size_t(std::ranges::count_if(running_, [](const auto& exchange) { return exchange->CanWait(); }));
        // With three patient calls and no others, 3 < 4 admits a fourth. With one patient call
        // beside an ordinary one the limit is 1, and 1 < 1 refuses.
        return count < (count == running_.size() ? kPatientAtOnce : 1);
    }

    bool EndFinished() {
        bool someEnded = false;
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(calls_, &left)) {
            // Handle and code are copied out because the message doesn't survive
            // curl_multi_remove_handle.
            const CURL* handle = message->easy_handle;
            const CURLcode code = message->data.result;
            const auto ended =
                std::ranges::find_if(running_, [&](const auto& each) { return each->Handle() == handle; });
            (*ended)->End(code);
            Remove(**ended);
            running_.erase(ended);
            someEnded = true;
        }
        return someEnded;
    }

    bool Remove(const Exchange& exchange) { return curl_multi_remove_handle(calls_, exchange.Handle()) == CURLM_OK; }

    CURLM* calls_ = nullptr;
    std::vector<std::unique_ptr<Exchange>> running_;
    std::mutex lock_;
    std::deque<std::shared_ptr<Transfer>> waiting_, patient_;
    std::atomic<bool> ending_ = false;
    std::thread thread_;
};

}  // namespace

static Worker& TheWorker() {
    static Worker worker;
    return worker;
}

void StartTransfer(std::shared_ptr<Transfer> transfer) {
    TheWorker().Add(std::move(transfer));
}

void AbandonTransfer(Transfer& transfer) {
    // Set before the wake-up, so that the woken loop finds it.
    transfer.abandoned = true;
    if (!Worker::hasEnded) TheWorker().Wake();  // requests may outlive it when the app ends
}
