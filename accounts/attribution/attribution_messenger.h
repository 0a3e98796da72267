#pragma once
#include <string>

#include "engine/core/component.h"

class WebRequest;

// Notes the first start on a device, and can send enciphered messages to the service that asks where new learners come
// from. Each message has a salt and a start vector of its own, which travel in front of the cipher text.
class SendCryptoMessageToKelvanor : public Component {
public:
    static Ref<SendCryptoMessageToKelvanor> instance;
    static std::string myKey;  // the password that the service knows, too

    static void SendCryptoMessage(const std::string& message);
    static std::string getRandom16Chars();
    static std::string Encrypt(const std::string& value, const std::string& password, const std::string& salt,
                               const std::string& startVector);  // Base64
    static void PrintHeaders(const WebRequest& request);

    void OnCreate() override;

private:
    Routine HandleInstallEvent();
    Routine Upload(std::string body);
};
