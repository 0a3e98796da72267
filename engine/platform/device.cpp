/*
 * Answers what the app runs on, from the environment, system files, network interfaces and
 * preferences, and hands addresses and documents to the desktop. The platform, the orientation and
 * the opener can be overridden through statics, which stay in force until they are set empty
 * again. OpenAddress and OpenDocument check what they are given before they share Open, so an
 * overriding opener sees only what has passed.
 */
#include "engine/platform/device.h"

#include <SDL.h>
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netpacket/packet.h>
#include <sys/utsname.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <map>
#include <random>

#include "engine/core/log.h"
#include "engine/core/value_type.h"
#include "engine/platform/address.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/platform/preferences.h"

static std::optional<Platform> chosenPlatform;
static std::optional<ScreenOrientation> chosenOrientation;
static std::function<bool(const std::string&)> addressOpener;

// The names have to stand in the order of the Platform values, since PlatformName looks them up by
// number. The pointer only picks the overload and isn't read.
std::string_view EnumNames(const Platform*) {
    return "Android, IPhonePlayer, LinuxPlayer, OSXPlayer, OSXEditor, WindowsPlayer, WindowsEditor";
}

std::string PlatformName(Platform platform) {
    return EnumName(EnumNames(&platform), int(platform));
}
Platform RunningPlatform() {
    return chosenPlatform.value_or(Platform::LinuxPlayer);
}
void SetRunningPlatform(std::optional<Platform> platform) {
    chosenPlatform = platform;
}

ScreenOrientation CurrentOrientation() {
    const Int2 screen = Input().screenSize;
    // Only a screen wider than high is landscape, so 1080x1080 gives PortraitUp.
    return chosenOrientation.value_or(screen.x > screen.y ? ScreenOrientation::LandscapeLeft
                                                          : ScreenOrientation::PortraitUp);
}
void SetOrientation(std::optional<ScreenOrientation> orientation) {
    chosenOrientation = orientation;
}

std::string SystemCulture() {
    // The first of these that isn't empty decides, even if it says C and so gives no culture.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (!value || !*value) continue;
        // Cuts off encoding and variant: es_ES@euro becomes es_ES, and then es-ES.
        const std::string_view culture = std::string_view(value).substr(0, std::strcspn(value, ".@"));
        return culture == "C" || culture == "POSIX" ? "" : ReplaceAll(std::string(culture), "_", "-");
    }
    return "";
}

std::string SystemLanguage() {
    const std::string culture = SystemCulture();
    return culture.substr(0, culture.find('-'));
}

std::string DeviceModel() {
    const std::string model(Trim(ReadText("/sys/class/dmi/id/product_name").value_or("")));
    if (!model.empty()) return model;
    utsname system{};
    uname(&system);
    return Concat(system.sysname, " ", system.machine);
}

std::string UniqueDeviceId() {
    constexpr std::string_view kKey = "UniqueDeviceId";
    std::string id = GetTextPreference(kKey);
    if (!id.empty()) return id;
    std::random_device source;
    for (int i = 0; i < 32; ++i) id += "0123456789abcdef"[source() % 16];
    // Saved at once, since the next start would otherwise make up another identifier.
    SetPreference(kKey, std::string_view(id));
    SavePreferences();
    return id;
}

// Six bytes give twelve digits, such as 0A for a byte of 10. An address of nothing but zeros, as
// the loopback interface has, counts as none.
static std::string MacText(const sockaddr_ll& link) {
    std::string text;
    bool any = false;
    for (int i = 0; i < link.sll_halen && i < 8; ++i) {
        any |= link.sll_addr[i] != 0;
        text += "0123456789ABCDEF"[link.sll_addr[i] >> 4];
        text += "0123456789ABCDEF"[link.sll_addr[i] & 15];
    }
    return any ? text : "";
}

// Whatever isn't AF_INET is read as sockaddr_in6, so the caller has to sort out other families
// first.
static std::string AddressText(const sockaddr* address) {
    char text[INET6_ADDRSTRLEN] = "";
    const void* bytes = address->sa_family == AF_INET
                            ? static_cast<const void*>(&reinterpret_cast<const sockaddr_in*>(address)->sin_addr)
                            : &reinterpret_cast<const sockaddr_in6*>(address)->sin6_addr;
    inet_ntop(address->sa_family, bytes, text, sizeof text);
    return text;
}

std::vector<NetworkAddress> NetworkAddresses() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) {
        LogError("Device: can't list the network interfaces: ", std::strerror(errno));
        return {};
    }
    // The system lists an interface once for each of its addresses, with the hardware address as
    // an entry of its own. The first pass gathers those by interface name, so the second doesn't
    // depend on the order of the entries.
    std::map<std::string, std::string> macs;
    for (const ifaddrs* at = first; at; at = at->ifa_next) {
        if (!at->ifa_addr || at->ifa_addr->sa_family != AF_PACKET) continue;
        macs[at->ifa_name] = MacText(*reinterpret_cast<const sockaddr_ll*>(at->ifa_addr));
    }
    std::vector<NetworkAddress> addresses;
    for (const ifaddrs* at = first; at; at = at->ifa_next) {
        const int family = at->ifa_addr ? at->ifa_addr->sa_family : AF_UNSPEC;
        if (family != AF_INET && family != AF_INET6) continue;
        addresses.push_back(
            {macs[at->ifa_name], AddressText(at->ifa_addr), family == AF_INET6, (at->ifa_flags & IFF_LOOPBACK) != 0});
    }
    freeifaddrs(first);
    return addresses;
}

static bool Open(const std::string& address) {
    if (addressOpener) return addressOpener(address);
    if (SDL_OpenURL(address.c_str()) == 0) return true;  // starts the desktop's opener without a shell
    LogError("Device: can't open \"", address, "\": ", SDL_GetError());
    return false;
}

bool OpenAddress(const std::string& address) {
    if (!IsWebAddress(address) && !ToLowerAscii(address).starts_with("mailto:")) {
        LogError("Device: only web and mail addresses can be opened, not \"", address, "\"");
        return false;
    }
    return Open(address);
}

bool OpenDocument(const std::string& path) {
    constexpr std::string_view kHarmless[] = {".txt", ".csv", ".md", ".pdf", ".png", ".jpg", ".jpeg", ".gif", ".webp",
                                              ".odt", ".ods", ".odp", ".docx", ".xlsx", ".pptx", ".mp3", ".wav", ".ogg", ".mp4", ".webm"};
    const std::string name = ToLowerAscii(path);
    // The ending of the lowered path decides, so plan.TXT passes while a file called just txt
    // doesn't.
    if (std::ranges::none_of(kHarmless, [&](std::string_view ending) { return name.ends_with(ending); })) return false;
    // EscapeUrl turns the slashes into %2F too, but a file address needs them as slashes. A %2F in
    // the name itself is kept, as its percent sign has become %25 by then.
    return Open("file://" + ReplaceAll(EscapeUrl(path), "%2F", "/"));
}

void SetAddressOpener(std::function<bool(const std::string&)> opener) {
    addressOpener = std::move(opener);
}
