#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/testing/http_server.h"

// Stands in for a sign-on service and for the relay that hands its code to the app. Who asks the relay hears "NO" twice,
// as if somebody were still reading the consent page, then "YES:" with the enciphered code.
class SignOnRelay {
public:
    static constexpr const char* kName = "Trial Learner";

    HttpAnswer GiveCode(const HttpQuestion& question, const std::string& passPhrase);
    // What the service itself says; none for a question that isn't meant for it.
    static std::optional<HttpAnswer> Answer(const HttpQuestion& question);

private:
    std::map<std::string, int> asked_;  // by device and call
};
