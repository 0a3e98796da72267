#pragma once
#include <atomic>
#include <cstdint>
#include <functional>
#include <list>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

struct HttpQuestion {
    std::string method, path;  // unescaped, with the "/" in front
    std::vector<std::pair<std::string, std::string>> parameters, headers;
    std::string body;

    std::string Header(std::string_view name) const;
    std::string Parameter(std::string_view name) const;
    std::string FormField(std::string_view name) const;  // of a body that is a form
    std::string File() const;                            // the first one in a form
};

struct HttpAnswer {
    int status = 200;
    std::string body;
    std::string file;  // sent in place of the body
    std::string type = "text/plain; charset=UTF-8";
    std::vector<std::pair<std::string, std::string>> headers;
};

// What goes wrong with the answers below a path.
struct HttpFault {
    enum class Kind {
        Late,     // by `amount` seconds
        Wrong,    // the status `amount`
        Half,     // cut off after that share of the body
        Endless,  // the body again and again, with `amount` seconds between
        Silent,   // nothing until the other side gives up
    };
    Kind kind = Kind::Late;
    float amount = 0;
    int times = 1 << 30;  // so many answers, then all is well
};

// A small web server on the loopback interface for tests and development: HTTP/1.1 with ranges.
class HttpServer {
public:
    // The handler runs on the server's threads, one call at a time.
    using Handler = std::function<HttpAnswer(const HttpQuestion&)>;
    explicit HttpServer(Handler handler, int port = 0);  // 0: a free one
    ~HttpServer();
    HttpServer(const HttpServer&) = delete;
    HttpServer& operator=(const HttpServer&) = delete;

    bool IsRunning() const { return socket_ >= 0; }  // false when the port is taken
    std::string Address() const;                     // "http://127.0.0.1:4711"

    void SetFault(const std::string& path, HttpFault fault);
    void ClearFaults();

private:
    struct Connection {
        int socket = -1;
        std::thread thread;
        std::atomic<bool> ended = false;
    };
    void Listen();
    void Serve(Connection& connection);
    bool Answer(int socket, const HttpQuestion& question);
    HttpFault* FaultFor(const std::string& path);
    bool Send(int socket, const HttpQuestion& question, const HttpAnswer& answer, float share, float repeatEvery);

    const Handler handler_;
    int socket_ = -1;
    int port_ = 0;
    std::mutex lock_;
    std::vector<std::pair<std::string, HttpFault>> faults_;
    std::list<Connection> connections_;
    std::thread thread_;
};
