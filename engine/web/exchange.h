#pragma once
#include <curl/curl.h>

#include "engine/web/part_file.h"
#include "engine/web/transfer.h"

// One call while the worker carries it out. Only engine/web includes this.
class Exchange {
public:
    explicit Exchange(std::shared_ptr<Transfer> transfer);
    Exchange(const Exchange&) = delete;
    Exchange& operator=(const Exchange&) = delete;
    ~Exchange();

    CURL* Handle() const { return handle_; }
    bool IsAbandoned() const { return transfer_->abandoned; }
    bool CanWait() const { return transfer_->call.canWait; }
    void End(CURLcode code);

private:
    void SetLimits();
    void SetBody();
    void SetHeaders();
    bool Fail(const std::string& problem);

    int Status() const;
    bool TakesFile() const { return !transfer_->call.intoFile.empty() && Status() < 400; }
    void TakeHeader(std::string_view line);
    bool BeginAnswer();
    bool TakeAnswer(const char* bytes, size_t count);
    bool MayAsk(std::string_view address);
    bool FinishAnswer();

    const std::shared_ptr<Transfer> transfer_;
    CURL* const handle_;
    curl_slist* headers_ = nullptr;
    curl_mime* form_ = nullptr;
    PartFile file_;
    std::string problem_;  // what we found ourselves; the library's own codes say less
    std::string origin_;   // scheme, host and port that the call was meant for
    bool answering_ = false;
    int64_t received_ = 0, expected_ = 0;
};
