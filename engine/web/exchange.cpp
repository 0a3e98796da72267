/*
 * Carries out one web call with libcurl and writes the result into the shared Transfer. The
 * constructor sets up the handle, and curl's callbacks then lead back here: MayAsk before a
 * request, TakeHeader for header lines, TakeAnswer for content, into memory or a file; End draws
 * the outcome. Fail keeps the first problem in problem_, which stops the call and takes precedence
 * over curl's own code. Since curl holds raw pointers to the Exchange, it must stay at its address
 * while the handle lives.
 */
#include "engine/web/exchange.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/platform/address.h"

static constexpr long kConnectSeconds = 15;
static constexpr long kRedirects = 10;
static constexpr long kLeastSpeed = 16;  // bytes a second; below it a transfer counts as standing still
static constexpr int64_t kRefusalLimit = 1 << 20;

static Exchange* From(void* data) {
    return static_cast<Exchange*>(data);
}

// Blanks and letters beyond ASCII come from names that were put into an address as they are.
static std::string Sendable(std::string_view address) {
    std::string sendable;
    for (const char c : Trim(address)) {
        // A percent sign counts as plain, so what is escaped already isn't escaped twice.
        const bool plain = c > ' ' && c < 127;
        sendable += plain ? std::string(1, c) : EscapeUrl({&c, 1});
    }
    return sendable;
}

static std::string Origin(std::string_view address) {
    // Keeps scheme, host and port and drops what begins with the path, query or fragment, so that
    // two addresses can be compared by server.
    const size_t host = address.find("://") + 3;
    return ToLowerAscii(address.substr(0, address.find_first_of("/?#", host)));
}

static bool IsThisMachine(const std::string& address) {
    const std::string origin = Origin(address);
    return origin.starts_with("http://127.0.0.1:") || origin.starts_with("http://localhost:");
}

// No line break from a name or value may begin another header.
static std::string HeaderLine(const std::string& name, const std::string& value) {
    std::string line = Concat(name, ": ", value);
    std::erase_if(line, [](char c) { return static_cast<unsigned char>(c) < ' '; });
    return line;
}

// ---- asking ----

Exchange::Exchange(std::shared_ptr<Transfer> transfer) : transfer_(std::move(transfer)), handle_(curl_easy_init()) {
    const WebCall& call = transfer_->call;
    const std::string address = Sendable(call.address);
    curl_easy_setopt(handle_, CURLOPT_PRIVATE, this);
    curl_easy_setopt(handle_, CURLOPT_URL, address.c_str());
    curl_easy_setopt(handle_, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle_, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle_, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle_, CURLOPT_MAXREDIRS, kRedirects);
    curl_easy_setopt(handle_, CURLOPT_USERAGENT, "Vossara");
    curl_easy_setopt(handle_, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle_, CURLOPT_QUICK_EXIT, 1L);  // a name server that is silent must not hold up the others
    // An empty proxy name switches off even one set in the environment, so a server on this
    // machine is reached directly.
    if (IsThisMachine(address)) curl_easy_setopt(handle_, CURLOPT_PROXY, "");
    if (!IsWebAddress(address)) Fail("This is no web address");

    curl_easy_setopt(handle_, CURLOPT_HEADERDATA, this);
    // The plus turns the lambda into a plain function pointer, which a call with variable
    // arguments wouldn't do by itself.
    curl_easy_setopt(
        handle_, CURLOPT_HEADERFUNCTION, +[](char* line, size_t, size_t count, void* self) {
            From(self)->TakeHeader({line, count});
            return count;
        });
    curl_easy_setopt(handle_, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(
        handle_, CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t, size_t count, void* self) {
            // Returning 0 for bytes that were handed over makes curl break off the transfer.
            return From(self)->TakeAnswer(bytes, count) ? count : 0;
        });
    curl_easy_setopt(handle_, CURLOPT_PREREQDATA, this);
    // Runs once connected but before the request goes out, for redirections too, so the headers
    // haven't been sent yet when MayAsk refuses.
    curl_easy_setopt(
        handle_, CURLOPT_PREREQFUNCTION, +[](void* self, char*, char*, int, int) {
            const char* now = nullptr;
            curl_easy_getinfo(From(self)->Handle(), CURLINFO_EFFECTIVE_URL, &now);
            return From(self)->MayAsk(now ? now : "") ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
        });
    SetLimits();
    SetBody();
    SetHeaders();
}

Exchange::~Exchange() {
    // The handle goes first, as it still refers to the header list and the form.
    curl_easy_cleanup(handle_);
    curl_slist_free_all(headers_);
    curl_mime_free(form_);
}

void Exchange::SetLimits() {
    curl_easy_setopt(handle_, CURLOPT_CONNECTTIMEOUT, kConnectSeconds);
    curl_easy_setopt(handle_, CURLOPT_TIMEOUT_MS, long(transfer_->call.timeLimit * 1000));
    curl_easy_setopt(handle_, CURLOPT_LOW_SPEED_LIMIT, kLeastSpeed);
    // Slower than kLeastSpeed for this many seconds ends the transfer as timed out; 0 means no
    // such limit.
    curl_easy_setopt(handle_, CURLOPT_LOW_SPEED_TIME, long(transfer_->call.stallLimit));
    curl_easy_setopt(handle_, CURLOPT_BUFFERSIZE, 512L << 10);
}

void Exchange::SetBody() {
    const WebCall& call = transfer_->call;
    if (!call.fileToSend.empty()) {
        form_ = curl_mime_init(handle_);
        curl_mimepart* part = curl_mime_addpart(form_);
        curl_mime_name(part, call.fileField.c_str());
        if (curl_mime_filedata(part, call.fileToSend.c_str()) != CURLE_OK) Fail("The file to send can't be read");
        curl_easy_setopt(handle_, CURLOPT_MIMEPOST, form_);
    } else if (call.method != "GET") {
        curl_easy_setopt(handle_, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(call.body.size()));
        // curl doesn't copy the body: it reads it from the call, which transfer_ keeps alive, so
        // the body mustn't change until the end.
        curl_easy_setopt(handle_, CURLOPT_POSTFIELDS, call.body.c_str());
        if (call.method != "POST") curl_easy_setopt(handle_, CURLOPT_CUSTOMREQUEST, call.method.c_str());
    }
}

void Exchange::SetHeaders() {
    const WebCall& call = transfer_->call;
    const auto add = [this](const std::string& line) { headers_ = curl_slist_append(headers_, line.c_str()); };
    for (const auto& [name, value] : call.headers) add(HeaderLine(name, value));
    if (!call.contentType.empty()) add(HeaderLine("Content-Type", call.contentType));
    add("Expect:");  // servers that don't know it would cost a second

    // An earlier problem keeps the file from being opened, so SetBody has to run before.
    if (!call.intoFile.empty() && problem_.empty()) {
        if (!file_.Open(call.intoFile, std::to_string(std::hash<std::string>()(call.address)))) Fail(file_.Error());
        // With 1000 bytes there, those from 999 on are asked for. If-Range makes a server whose
        // content has changed send all of it with status 200 instead of the part.
        if (file_.Size() > 0) {
            // One byte again: asking for nothing beyond the end would be an error.
            add(Concat("Range: bytes=", file_.Size() - 1, "-"));
            add(HeaderLine("If-Range", file_.Mark()));
        }
    }
    curl_easy_setopt(handle_, CURLOPT_HTTPHEADER, headers_);
}

bool Exchange::Fail(const std::string& problem) {
    if (problem_.empty()) problem_ = problem;
    return false;
}

// Own headers hold tokens: they are for the server that was asked, not for where it points to.
bool Exchange::MayAsk(std::string_view address) {
    if (!problem_.empty()) return false;
    // The first address asked sets the origin, and redirections are measured by it. A call without
    // headers of its own may be led to another server.
    if (origin_.empty()) origin_ = Origin(address);
    return transfer_->call.headers.empty() || origin_ == Origin(address) || Fail("The server points to another one");
}

// ---- the answer ----

int Exchange::Status() const {
    long status = 0;
    curl_easy_getinfo(handle_, CURLINFO_RESPONSE_CODE, &status);
    return int(status);
}

void Exchange::TakeHeader(std::string_view line) {
    if (line.starts_with("HTTP/")) transfer_->headers.clear();  // those before belonged to a redirection
    const size_t colon = line.find(':');
    if (colon == line.npos) return;
    transfer_->headers.emplace_back(Trim(line.substr(0, colon)), Trim(line.substr(colon + 1)));
}

// Tells whether content is still the same; nothing where the server has no sure sign of it.
static std::string MarkOf(const WebCall::Fields& headers) {
    const std::string tag = FindHeader(headers, "ETag");
    // W/ marks a weak tag, which promises similar content but not the same bytes, too little for
    // joining two parts of a file.
    return !tag.empty() && !tag.starts_with("W/") ? tag : FindHeader(headers, "Last-Modified");
}

// Runs once, at the first content or, where there is none, from FinishAnswer; the headers are
// complete by then.
bool Exchange::BeginAnswer() {
    answering_ = true;
    curl_off_t length = -1;
    curl_easy_getinfo(handle_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    const auto& headers = transfer_->headers;
    if (TakesFile()) {
        const bool goesOn = Status() == 206;
        const std::string start = Concat("bytes ", file_.Size() - 1, "-");
        // With 1000 bytes kept, the part must begin at byte 999. Another start, or a part nobody
        // asked for, would leave a broken file.
        if (goesOn && (file_.Size() == 0 || !FindHeader(headers, "Content-Range").starts_with(start))) {
            file_.Discard();
            return Fail("The server sent another part than it was asked for");
        }
        received_ = goesOn ? file_.Size() - 1 : 0;
        if (!file_.Begin(received_, MarkOf(headers))) return Fail(file_.Error());
    }
    // For a part, length counts just that part: 999 there and 501 to come make 1500. Without a
    // length expected_ is 0 and progress isn't reckoned.
    expected_ = length > 0 ? received_ + length : 0;
    // The server's word on the length reserves no more than the call allows.
    if (!TakesFile()) transfer_->data.reserve(size_t(std::min(expected_, transfer_->call.sizeLimit)));
    return true;
}

bool Exchange::TakeAnswer(const char* bytes, size_t count) {
    if (!answering_ && !BeginAnswer()) return false;
    received_ += int64_t(count);
    const bool isFile = TakesFile();
    const int64_t limit = Status() < 400 ? transfer_->call.sizeLimit : kRefusalLimit;
    // The announced size counts too, so an answer that says it is too large is refused before its
    // first bytes are stored.
    if (std::max(received_, expected_) > limit) {
        file_.Discard();
        return Fail("The answer is too large");
    }
    if (isFile && !file_.Write(bytes, count)) {
        file_.Discard();  // what is there would only keep the disk full
        return Fail(file_.Error());
    }
    if (!isFile) transfer_->data.insert(transfer_->data.end(), bytes, bytes + count);
    if (expected_ > 0) transfer_->progress = float(double(received_) / double(expected_));
    return true;
}

bool Exchange::FinishAnswer() {
    if (!answering_ && !BeginAnswer()) return false;  // an empty one
    if (!TakesFile()) return true;
    return file_.Finish() || Fail(file_.Error());
}

static std::string Explain(CURLcode code) {
    switch (code) {
        case CURLE_COULDNT_RESOLVE_HOST:
            return "The server can't be found";
        case CURLE_COULDNT_CONNECT:
            return "The server can't be reached";
        case CURLE_OPERATION_TIMEDOUT:
            return "The server took too long";
        case CURLE_PEER_FAILED_VERIFICATION:
            return "The server's certificate can't be trusted";
        case CURLE_TOO_MANY_REDIRECTS:
            return "The server points in circles";
        case CURLE_UNSUPPORTED_PROTOCOL:
        case CURLE_URL_MALFORMAT:
            return "This is no web address";
        case CURLE_PARTIAL_FILE:
        case CURLE_GOT_NOTHING:
        case CURLE_SEND_ERROR:
        case CURLE_RECV_ERROR:
            return "The connection was cut off";
        default:
            return Concat("No connection: ", curl_easy_strerror(code));
    }
}

void Exchange::End(CURLcode code) {
    const bool arrived = code == CURLE_OK && FinishAnswer();
    transfer_->status = Status();
    if (!arrived) {
        transfer_->outcome = WebOutcome::NoConnection;
        // A refusal by a callback reaches curl as a mere abort, so the text kept in problem_ says
        // more than the code.
        transfer_->error = problem_.empty() ? Explain(code) : problem_;
        transfer_->data.clear();
    } else if (transfer_->status >= 400) {
        // The data stays, so the caller can read what the server says about the refusal.
        transfer_->outcome = WebOutcome::Refused;
        transfer_->error = Concat("The server answered with status ", transfer_->status);
        file_.Discard();
    } else {
        transfer_->outcome = WebOutcome::Answered;
        transfer_->progress = 1;
    }
    // Set last, so whoever waits for done finds the other results in place.
    transfer_->done = true;
}
