/*
 * Builds descriptions of web calls, starts them as transfers and reads their results back. A
 * request shares its transfer with the worker: the constructor fills in missing limits and starts
 * it, and the getters for the answer go through Finished, which shows an empty transfer until the
 * real one is done. Destroying a request before that abandons the transfer.
 */
#include "engine/web/request.h"

#include "engine/core/clock.h"
#include "engine/core/text.h"
#include "engine/platform/address.h"
#include "engine/web/transfer.h"

WebCall WebCall::Get(std::string address) {
    return {.address = std::move(address)};
}

WebCall WebCall::Post(std::string address, std::string body, std::string contentType) {
    return {.address = std::move(address),
            .method = "POST",
            .contentType = std::move(contentType),
            .body = std::move(body)};
}

WebCall WebCall::PostForm(std::string address, const Fields& fields) {
    std::string body;
    for (const auto& [name, value] : fields) {
        // Escaping name and value apart keeps their own & and = from splitting fields: b with "1&2
        // =" becomes b=1%262%20%3D, and a field after it starts with &.
        body += Concat(body.empty() ? "" : "&", EscapeUrl(name), "=", EscapeUrl(value));
    }
    return Post(std::move(address), std::move(body), kForm);
}

WebCall WebCall::PostFile(std::string address, std::string field, std::string path) {
    return {
        .address = std::move(address), .method = "POST", .fileField = std::move(field), .fileToSend = std::move(path)};
}

WebCall WebCall::Put(std::string address, const Bytes& bytes, std::string contentType) {
    return {.address = std::move(address),
            .method = "PUT",
            .contentType = std::move(contentType),
            .body = std::string(bytes.begin(), bytes.end())};
}

WebCall& WebCall::Header(std::string name, std::string value) {
    headers.emplace_back(std::move(name), std::move(value));
    return *this;
}

WebCall& WebCall::IntoFile(std::string path) {
    intoFile = std::move(path);
    return *this;
}

std::string FindHeader(const WebCall::Fields& headers, std::string_view name) {
    const std::string wanted = ToLowerAscii(name);
    for (const auto& [key, value] : headers) {
        // The first match wins where a name occurs twice.
        if (ToLowerAscii(key) == wanted) return value;
    }
    return "";
}

static WebCall WithLimits(WebCall call) {
    const bool intoFile = !call.intoFile.empty(), sendsFile = !call.fileToSend.empty() || call.method == "PUT";
    // A PUT gets the hour too, although its bytes come from memory.
    if (call.timeLimit <= 0) call.timeLimit = intoFile || sendsFile ? 3600 : 60;
    // Widened before the shift, as 4 << 30 is 4294967296 and does not fit into a 32-bit int.
    if (call.sizeLimit <= 0) call.sizeLimit = intoFile ? int64_t(4) << 30 : int64_t(256) << 20;
    return call;
}

WebRequest::WebRequest(WebCall call)
    : transfer_(std::make_shared<Transfer>(WithLimits(std::move(call)), FrameNumber())) {
    StartTransfer(transfer_);
}

WebRequest::~WebRequest() {
    // A request that was moved from holds no transfer, hence the first check.
    if (transfer_ && !transfer_->done) AbandonTransfer(*transfer_);
}

WebRequest& WebRequest::operator=(WebRequest&& other) noexcept {
    // The former call passes to the other request, whose destructor abandons it if it is still
    // running.
    std::swap(transfer_, other.transfer_);
    return *this;
}

bool WebRequest::IsDone() const {
    return transfer_->IsDone();
}
float WebRequest::Progress() const {
    return transfer_->progress;
}

// What the answer holds is the worker's until then.
static const Transfer& Finished(const Transfer& transfer) {
    // Static, because the getters return references into it. A reference taken too early keeps
    // pointing at this empty one, so it must be fetched again once the request is done.
    static const Transfer nothingYet({}, 0);
    return transfer.IsDone() ? transfer : nothingYet;
}

WebOutcome WebRequest::Outcome() const {
    return Finished(*transfer_).outcome;
}
const std::string& WebRequest::Error() const {
    return Finished(*transfer_).error;
}
int WebRequest::Status() const {
    return Finished(*transfer_).status;
}
const Bytes& WebRequest::Data() const {
    return Finished(*transfer_).data;
}
const WebCall::Fields& WebRequest::Headers() const {
    return Finished(*transfer_).headers;
}
std::string WebRequest::Header(std::string_view name) const {
    return FindHeader(Headers(), name);
}

std::string WebRequest::Text() const {
    std::string text = AsText(Data());
    if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
    return text;
}

RoutineWait WebRequest::operator co_await() const {
    // The condition holds its own share of the transfer, so it stays valid even when the request
    // is moved or destroyed during the wait.
    const auto isDone = [transfer = transfer_] { return transfer->IsDone(); };
    return Until(isDone);
}
