/*
 * Runs a small HTTP server on blocking sockets: Listen accepts connections and gives each a
 * thread, where Serve takes questions off the socket and answers them until one side is done.
 * Answer picks a fault for the path, calls the handler and lets Send write the head and the
 * content, whole or in part. A false from Send or Answer means that the connection can't be used
 * again. The faults and the handler are guarded by lock_; the list of connections belongs to the
 * listening thread, and to the destructor once that thread has been joined.
 */
#include "engine/testing/http_server.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/sendfile.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <csignal>
#include <optional>

#include "engine/core/text.h"
#include "engine/platform/address.h"
#include "engine/web/request.h"

// A head may grow past 65,536 bytes only by the last piece received; a body above 1,073,741,824
// bytes is refused before it is read.
static constexpr size_t kLongestHead = 64 << 10;
static constexpr int64_t kLongestBody = int64_t(1) << 30;

// ---- questions ----

std::string HttpQuestion::Header(std::string_view name) const {
    return FindHeader(headers, name);
}
std::string HttpQuestion::Parameter(std::string_view name) const {
    return FindHeader(parameters, name);
}

// "name=value&name=value", as addresses and forms have it.
static std::vector<std::pair<std::string, std::string>> ReadFields(std::string_view text) {
    std::vector<std::pair<std::string, std::string>> fields;
    for (const std::string_view part : Split(text, '&')) {
        const size_t sign = std::min(part.find('='), part.size());
        // Splitting comes before unescaping, so an escaped "&" or "=" stays inside its value. For
        // "a" without a sign both positions are 1, which gives an empty value; without the inner
        // min, substr(2) would throw.
        fields.emplace_back(UnescapeUrl(part.substr(0, sign)), UnescapeUrl(part.substr(std::min(sign + 1, part.size()))));
    }
    return fields;
}

std::string HttpQuestion::FormField(std::string_view name) const {
    return FindHeader(ReadFields(body), name);
}

std::string HttpQuestion::File() const {
    const std::string type = Header("Content-Type");
    const size_t at = type.find("boundary=");
    if (at == type.npos) return "";
    // With "boundary=xy" the parts are parted by "--xy". The content lies between the first blank
    // line after it and the line break before the next "--xy"; when a piece is missing, npos
    // carries through to the empty result.
    const std::string boundary = "--" + type.substr(at + 9);
    const size_t start = body.find("\r\n\r\n", body.find(boundary));
    const size_t end = body.find("\r\n" + boundary, start);
    return end == body.npos ? "" : body.substr(start + 4, end - start - 4);
}

// Takes plain digits to the very end: "12" is 12, while "", "12x" and "-5" give nothing.
static std::optional<int64_t> Number(std::string_view text) {
    int64_t number = 0;
    const char* end = text.data() + text.size();
    if (text.empty() || std::from_chars(text.data(), end, number).ptr != end || number < 0) return {};
    return number;
}

static HttpQuestion ParseHead(std::string_view head) {
    HttpQuestion question;
    const std::vector<std::string_view> lines = Split(head, '\n');
    const std::vector<std::string_view> first = Split(lines[0], ' ');
    if (first.size() < 2) return question;
    question.method = first[0];
    // Looked for before unescaping, so an escaped question mark stays part of the path.
    const size_t mark = first[1].find('?');
    question.path = UnescapeUrl(first[1].substr(0, mark));
    if (mark != first[1].npos) question.parameters = ReadFields(first[1].substr(mark + 1));
    for (const std::string_view line : lines) {
        const size_t colon = line.find(": ");
        if (colon != line.npos) question.headers.emplace_back(line.substr(0, colon), Trim(line.substr(colon + 1)));
    }
    return question;
}

// False both when the other side has closed and when the call fails.
static bool Receive(int socket, std::string& received) {
    char buffer[64 << 10];
    const ssize_t count = recv(socket, buffer, sizeof buffer, 0);
    if (count > 0) received.append(buffer, size_t(count));
    return count > 0;
}

// Takes one question off the front of what was received, and waits for it to be whole.
static std::optional<HttpQuestion> TakeQuestion(int socket, std::string& received) {
    size_t end;
    while ((end = received.find("\r\n\r\n")) == received.npos) {
        if (received.size() > kLongestHead || !Receive(socket, received)) return {};
    }
    HttpQuestion question = ParseHead(std::string_view(received).substr(0, end));
    const std::string length = question.Header("Content-Length");
    // No length means no body. An unreadable one counts as one byte too many, so the next line
    // refuses it.
    const int64_t size = length.empty() ? 0 : Number(length).value_or(kLongestBody + 1);
    if (question.path.empty() || size > kLongestBody) return {};
    received.erase(0, end + 4);
    while (int64_t(received.size()) < size) {
        if (!Receive(socket, received)) return {};
    }
    question.body = received.substr(0, size_t(size));
    // What remains is the start of the next question on this connection, which is why the buffer
    // belongs to Serve.
    received.erase(0, size_t(size));
    return question;
}

// ---- answers ----

namespace {

// The content of one answer, in memory or in a file.
struct Content {
    // Keeps a reference to the body, so the answer has to outlive this.
    explicit Content(const HttpAnswer& answer) : text(answer.body) {
        if (answer.file.empty()) {
            size = int64_t(text.size());
            mark = Concat("\"", std::hash<std::string>()(text), "\"");
            return;
        }
        struct stat facts {};
        file = open(answer.file.c_str(), O_RDONLY | O_CLOEXEC);
        if (file >= 0) fstat(file, &facts);
        // facts starts out as zeros, so a file that can't be opened counts as zero bytes long.
        size = facts.st_size;
        // Changes with the file's size or time of change, so that a download continued with
        // If-Range notices a replaced file.
        mark = Concat("\"", facts.st_size, "-", facts.st_mtim.tv_sec, "-", facts.st_mtim.tv_nsec, "\"");
    }
    ~Content() {
        if (file >= 0) close(file);
    }
    Content(const Content&) = delete;

    const std::string& text;
    int file = -1;
    int64_t size = 0;
    std::string mark;
};

struct Range {
    int64_t start = 0, end = 0;  // the end isn't part of it
};

}  // namespace

static bool SendText(int socket, std::string_view text) {
    while (!text.empty()) {
        // send may take less than it was given, hence the loop. Without MSG_NOSIGNAL a client that
        // has left would raise SIGPIPE, which ends the process by default.
        const ssize_t count = send(socket, text.data(), text.size(), MSG_NOSIGNAL);
        if (count <= 0) return false;
        text.remove_prefix(size_t(count));
    }
    return true;
}

static bool SendContent(int socket, const Content& content, Range range) {
    if (content.file < 0) {
        return SendText(socket,
                        std::string_view(content.text).substr(size_t(range.start), size_t(range.end - range.start)));
    }
    off_t at = range.start;
    while (at < range.end) {
        // sendfile moves `at` forward itself. It gives 0 when the file has become shorter than its
        // noted size; without treating that as failure the loop would never end.
        if (sendfile(socket, content.file, &at, size_t(range.end - at)) <= 0) return false;
    }
    return true;
}

// The part that was asked for; nothing when it lies outside.
static std::optional<Range> AskedRange(const HttpQuestion& question, const Content& content) {
    const Range whole{0, content.size};
    const std::string text = question.Header("Range"), condition = question.Header("If-Range");
    // A mark that no longer fits gets the whole new content, or the client would append new bytes
    // to old ones.
    if (!text.starts_with("bytes=") || (!condition.empty() && condition != content.mark)) return whole;
    const std::vector<std::string_view> ends = Split(std::string_view(text).substr(6), '-');
    if (ends.size() != 2) return whole;  // several parts at once are seldom asked for
    const auto first = Number(ends[0]), last = Number(ends[1]);
    if (!first && !last) return whole;
    // "bytes=-5" asks for the last five: of 20 bytes that is 15 up to 20. Asking for more than
    // there is starts at 0.
    if (!first) return Range{std::max<int64_t>(0, content.size - *last), content.size};
    if (*first >= content.size || (last && *last < *first)) return {};
    // The last byte is included in the question but not in Range: "bytes=2-5" becomes 2 up to 6,
    // four bytes.
    return Range{*first, last ? std::min(*last + 1, content.size) : content.size};
}

// Waits, but not for somebody who has left.
static bool IsStillThereAfter(int socket, float seconds) {
    pollfd waiting{socket, POLLRDHUP, 0};
    // poll gives 0 only when the time runs out. More data from the client doesn't end the wait, as
    // POLLIN isn't asked for.
    return poll(&waiting, 1, int(seconds * 1000)) == 0;
}

bool HttpServer::Send(int socket, const HttpQuestion& question, const HttpAnswer& answer, float share,
                      float repeatEvery) {
    const Content content(answer);
    const bool isEndless = repeatEvery >= 0;
    std::optional<Range> range = Range{0, content.size};
    if (answer.status == 200 && !isEndless) range = AskedRange(question, content);

    const bool isPart = range && range->end - range->start < content.size;
    const int status = !range ? 416 : isPart ? 206 : answer.status;
    if (!range) range = Range{};
    std::string head = Concat("HTTP/1.1 ", status, status < 400 ? " OK" : " Refused", "\r\nContent-Type: ", answer.type,
                              "\r\nETag: ", content.mark, "\r\nAccept-Ranges: bytes\r\n");
    for (const auto& [name, value] : answer.headers) head += Concat(name, ": ", value, "\r\n");
    if (isPart) head += Concat("Content-Range: bytes ", range->start, "-", range->end - 1, "/", content.size, "\r\n");
    // Tells the full length even when share will cut the body short; that is how the client can
    // notice the loss. An endless answer has no length and lasts until the connection closes.
    if (!isEndless) head += Concat("Content-Length: ", range->end - range->start, "\r\n");
    if (!SendText(socket, head + "\r\n")) return false;
    if (question.method == "HEAD") return true;

    while (isEndless) {
        if (!SendContent(socket, content, *range) || !IsStillThereAfter(socket, repeatEvery)) return false;
    }
    range->end = range->start + int64_t(double(range->end - range->start) * share);
    // After a cut body the connection has to close, or the client would take the next answer for
    // the rest.
    return SendContent(socket, content, *range) && share == 1;
}

// The first match with answers left wins, and used-up faults are passed over. The pointer leads
// into faults_, so it holds only while lock_ is held.
HttpFault* HttpServer::FaultFor(const std::string& path) {
    for (auto& [start, fault] : faults_) {
        if (path.starts_with(start) && fault.times > 0) return &fault;
    }
    return nullptr;
}

// False when the connection is over.
bool HttpServer::Answer(int socket, const HttpQuestion& question) {
    HttpAnswer answer;
    std::optional<HttpFault> fault;
    {
        // Held during the handler as well, which keeps its calls one at a time; a handler that set
        // a fault here would block itself. Sending and waiting come after, on a copy of the fault,
        // so a slow answer doesn't hold up the others.
        const std::lock_guard guard(lock_);
        if (HttpFault* found = FaultFor(question.path)) {
            --found->times;
            fault = *found;
        }
        if (!fault || fault->kind != HttpFault::Kind::Wrong) answer = handler_(question);
    }
    if (!fault) return Send(socket, question, answer, 1, -1);
    switch (fault->kind) {
        case HttpFault::Kind::Late:
            return IsStillThereAfter(socket, fault->amount) && Send(socket, question, answer, 1, -1);
        case HttpFault::Kind::Wrong:
            return Send(socket, question, {.status = int(fault->amount), .body = "wrong on purpose"}, 1, -1);
        case HttpFault::Kind::Half:
            return Send(socket, question, answer, fault->amount, -1);
        case HttpFault::Kind::Endless:
            return Send(socket, question, answer, 1, fault->amount);
        case HttpFault::Kind::Silent:
            // Ends when the client leaves or the destructor shuts the socket down.
            while (IsStillThereAfter(socket, 60)) {
            }
    }
    return false;
}

// ---- connections ----

HttpServer::HttpServer(Handler handler, int port) : handler_(std::move(handler)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    const int yes = 1;
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    if (bind(listener, plain, size) != 0 || listen(listener, 64) != 0) {
        close(listener);
        return;
    }
    // For port 0 the system has picked one, which is read back here. socket_ must be set before
    // the thread starts, since Listen uses it.
    getsockname(listener, plain, &size);
    port_ = ntohs(address.sin_port);
    socket_ = listener;
    thread_ = std::thread([this] { Listen(); });
}

HttpServer::~HttpServer() {
    if (!IsRunning()) return;
    // Wakes the thread out of accept4. Once it is joined, no connection can be added; all are then
    // shut down before the first join, so they end side by side. Each socket is closed after its
    // thread is done, or its number could be given to something else while in use.
    shutdown(socket_, SHUT_RDWR);
    thread_.join();
    close(socket_);
    for (Connection& connection : connections_) shutdown(connection.socket, SHUT_RDWR);
    for (Connection& connection : connections_) {
        connection.thread.join();
        close(connection.socket);
    }
}

std::string HttpServer::Address() const {
    return Concat("http://127.0.0.1:", port_);
}

void HttpServer::SetFault(const std::string& path, HttpFault fault) {
    const std::lock_guard guard(lock_);
    faults_.insert(faults_.begin(), {path, fault});
}

void HttpServer::ClearFaults() {
    const std::lock_guard guard(lock_);
    faults_.clear();
}

void HttpServer::Listen() {
    sigset_t broken;
    sigemptyset(&broken);
    sigaddset(&broken, SIGPIPE);  // from who leaves early; the connections' threads take this over
    pthread_sigmask(SIG_BLOCK, &broken, nullptr);
    int incoming;
    while ((incoming = accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC)) >= 0) {
        std::erase_if(connections_, [](Connection& connection) {
            if (!connection.ended) return false;
            connection.thread.join();
            close(connection.socket);
            return true;
        });
        const int yes = 1;
        // Head and body go out in separate calls; without this the second could wait for the first
        // to be acknowledged.
        setsockopt(incoming, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
        // A list doesn't move its elements when others come or go, so the thread's reference stays
        // good.
        Connection& connection = connections_.emplace_back();
        connection.socket = incoming;
        connection.thread = std::thread([this, &connection] { Serve(connection); });
    }
}

void HttpServer::Serve(Connection& connection) {
    std::string received;
    while (const auto question = TakeQuestion(connection.socket, received)) {
        if (!Answer(connection.socket, *question)) break;
    }
    // Tells the client at once that this is over, while closing is left to whoever joins the
    // thread. ended comes last because Listen may remove the connection as soon as it sees it.
    shutdown(connection.socket, SHUT_RDWR);
    connection.ended = true;
}
