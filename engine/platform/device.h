#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What the app runs on. Tests set the platform and the orientation; nothing gives the device's own back.
enum class Platform { Android, IPhonePlayer, LinuxPlayer, OSXPlayer, OSXEditor, WindowsPlayer, WindowsEditor };
std::string_view EnumNames(const Platform*);
std::string PlatformName(Platform platform);
Platform RunningPlatform();
void SetRunningPlatform(std::optional<Platform> platform);

enum class ScreenOrientation { PortraitUp, PortraitDown, LandscapeLeft, LandscapeRight };
ScreenOrientation CurrentOrientation();
void SetOrientation(std::optional<ScreenOrientation> orientation);

std::string SystemLanguage();  // "pt"; empty when the device has none set
std::string SystemCulture();   // "pt-BR"

std::string DeviceModel();
std::string UniqueDeviceId();  // made at the first start, so that it tells nothing about the device

struct NetworkAddress {
    std::string mac;      // "0A1B2C3D4E5F"; empty for an interface without one
    std::string address;  // "192.168.1.20"
    bool isIPv6 = false;
    bool isLoopback = false;
};
std::vector<NetworkAddress> NetworkAddresses();  // in the system's order

// Opens a http, https or mailto address in the browser or mail program; anything else is refused with an error in the
// log. A test that sets an opener gets the address instead.
bool OpenAddress(const std::string& address);
// Opens a text, table, picture, sound or video in the program that the device has for it. Whatever could run is refused.
bool OpenDocument(const std::string& path);
void SetAddressOpener(std::function<bool(const std::string&)> opener);
