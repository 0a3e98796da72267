/*
 * Runs a content server for the app until the process is told to end. It reads folder, port and
 * faults from the command line, starts the server, sets the faults and prints the address. Then
 * the main thread just waits for a signal. It returns 2 for words it can't read and 1 if the
 * server doesn't run.
 */
#include <csignal>
#include <iostream>

#include "engine/core/text.h"
#include "engine/testing/content_server.h"

static constexpr const char* kUsage = R"(content_server [FOLDER] [--port N] [--fault PATH KIND AMOUNT]...

Answers the app's calls from a folder, "data_server" unless another is named, on this machine only. The app's shipped
settings look for it on port 8390, where it is unless another is named.
Faults concern all answers below a path: late SECONDS, wrong STATUS, half SHARE, endless PAUSE, silent 0.
)";

// The place in the list becomes the enum's value, so the names must stand in the order of
// HttpFault::Kind.
static std::optional<HttpFault::Kind> KindOf(const std::string& name) {
    constexpr std::string_view kNames[] = {"late", "wrong", "half", "endless", "silent"};
    for (int i = 0; i < int(std::size(kNames)); ++i) {
        if (name == kNames[i]) return HttpFault::Kind(i);
    }
    return {};
}

int main(int count, char** values) {
    const std::vector<std::string> words(values + 1, values + count);
    std::string folder = "data_server";
    int port = 8390;
    std::vector<std::pair<std::string, HttpFault>> faults;
    for (size_t i = 0; i < words.size(); ++i) {
        // How many words follow this one. An option without enough values, or with one that can't
        // be read, falls through to the usage text.
        const size_t left = words.size() - i - 1;
        if (words[i] == "--port" && left >= 1 && ParseInt(words[i + 1])) {
            port = *ParseInt(words[++i]);
        } else if (words[i] == "--fault" && left >= 3 && KindOf(words[i + 2]) && ParseNumber(words[i + 3])) {
            faults.push_back({words[i + 1], {*KindOf(words[i + 2]), *ParseNumber(words[i + 3])}});
            i += 3;
        } else if (!words[i].starts_with("--")) {
            folder = words[i];
        } else {
            std::cerr << kUsage;
            return 2;
        }
    }

    // sigwait takes signals that are blocked, so one of these ends the wait instead of the
    // process, and the server is destroyed in the normal way on return.
    sigset_t ends;
    sigemptyset(&ends);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, signal);
    sigprocmask(SIG_BLOCK, &ends, nullptr);  // before there are threads, so that only this one gets them

    ContentServer server(folder, port);
    if (!server.IsRunning()) {
        std::cerr << "Port " << port << " is taken.\n";
        return 1;
    }
    for (const auto& [path, fault] : faults) server.SetFault(path, fault);
    // endl also flushes, without which a reader at a pipe could wait for the address for as long
    // as the server runs.
    std::cout << server.Address() << std::endl;  // whoever started it reads where it is

    int received = 0;
    sigwait(&ends, &received);
}
