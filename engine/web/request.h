#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/routine.h"
#include "engine/platform/files.h"

// What to ask a server for. Only http and https, and a certificate must hold.
struct WebCall {
    using Fields = std::vector<std::pair<std::string, std::string>>;  // sent in this order

    std::string address;
    std::string method = "GET";
    Fields headers;  // they may carry a secret, so a server can't pass such a call on to another one
    std::string contentType;
    std::string body;
    std::string fileField, fileToSend;  // sent as a form with this one file, in place of the body
    std::string intoFile;               // where the answer goes instead of the memory

    float timeLimit = 0;    // seconds for all of it; 0: a minute, or an hour where files travel
    int stallLimit = 30;    // seconds without a sign of life
    int64_t sizeLimit = 0;  // bytes of the answer; 0: 256 MB, or 4 GB into a file

    bool canWait = false;  // nobody asked for it yet, such as a preview picture: other calls go first

    static constexpr const char* kJson = "application/json; charset=UTF-8";
    static constexpr const char* kForm = "application/x-www-form-urlencoded; charset=UTF-8";

    static WebCall Get(std::string address);
    static WebCall Post(std::string address, std::string body, std::string contentType = kJson);
    static WebCall PostForm(std::string address, const Fields& fields);
    static WebCall PostFile(std::string address, std::string field, std::string path);
    static WebCall Put(std::string address, const Bytes& bytes, std::string contentType = "application/octet-stream");

    WebCall& Header(std::string name, std::string value);
    // The file appears when it is whole. What an interrupted try has left is continued where the server can do that.
    WebCall& IntoFile(std::string path);
};

// The value under a name in any case; "" where there is none.
std::string FindHeader(const WebCall::Fields& headers, std::string_view name);

enum class WebOutcome {
    Running,
    Answered,
    Refused,       // the server answered with a status of 400 or above
    NoConnection,  // or one that broke, took too long, or could not be trusted
};

// A call on its way; destroying it ends it. It never ends within the frame that started it.
//
//   WebRequest request(WebCall::Get(address));
//   co_await request;
//   if (request.Succeeded()) Read(request.Text());
class WebRequest {
public:
    explicit WebRequest(WebCall call);
    ~WebRequest();
    WebRequest(WebRequest&&) noexcept = default;
    WebRequest& operator=(WebRequest&& other) noexcept;

    bool IsDone() const;
    float Progress() const;  // of the answer, 0 to 1; 0 while its size is unknown
    WebOutcome Outcome() const;
    bool Succeeded() const { return Outcome() == WebOutcome::Answered; }

    // All empty until it is done.
    const std::string& Error() const;  // for people to read; "" when answered
    int Status() const;                // 0 without an answer
    const Bytes& Data() const;
    std::string Text() const;  // without a byte-order mark
    const WebCall::Fields& Headers() const;
    std::string Header(std::string_view name) const;

    RoutineWait operator co_await() const;

private:
    std::shared_ptr<struct Transfer> transfer_;
};
