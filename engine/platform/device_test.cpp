/*
 * Tests the device questions and the command line, partly against the real system: its environment
 * variables, its network interfaces and the way SDL opens an address. A test that sets an
 * orientation, an opener or a log sink takes it away again at its end, since the next test runs in
 * the same process.
 */
#include "engine/platform/device.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <cstdlib>

#include "engine/core/log.h"
#include "engine/platform/command_line.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/testing/stage.h"

TEST(Device, LanguageFollowsTheDesktop) {
    // An empty LC_ALL is passed over in favour of LANG, and a filled one wins over it.
    const struct {
        const char *all, *lang, *culture, *language;
    } cases[] = {
        {"", "pt_BR.UTF-8", "pt-BR", "pt"},
        {"es_ES@euro", "pt_BR.UTF-8", "es-ES", "es"},
        {"", "C.UTF-8", "", ""},
        {"", "en", "en", "en"},
    };
    for (const auto& c : cases) {
        setenv("LC_ALL", c.all, 1);
        setenv("LANG", c.lang, 1);
        EXPECT_EQ(SystemCulture(), c.culture);
        EXPECT_EQ(SystemLanguage(), c.language);
    }
    unsetenv("LC_ALL");
}

TEST(Device, OrientationFollowsTheScreenUnlessSet) {
    InputSnapshot input;
    input.screenSize = {1080, 1080};
    SetInput(input);
    EXPECT_EQ(CurrentOrientation(), ScreenOrientation::PortraitUp) << "a square counts as portrait";
    input.screenSize = {1920, 1080};
    SetInput(input);
    EXPECT_EQ(CurrentOrientation(), ScreenOrientation::LandscapeLeft);
    SetOrientation(ScreenOrientation::LandscapeRight);
    EXPECT_EQ(CurrentOrientation(), ScreenOrientation::LandscapeRight);
    // The choice is a static of the device code and would outlast this test.
    SetOrientation({});
}

TEST(Device, IdentifierStaysAndAddressesHaveTheirInterface) {
    Stage stage;
    const std::string id = UniqueDeviceId();
    EXPECT_EQ(id.size(), 32u);
    EXPECT_EQ(UniqueDeviceId(), id);
    EXPECT_FALSE(DeviceModel().empty());
    for (const NetworkAddress& each : NetworkAddresses()) {
        // An IPv6 text holds a colon and an IPv4 text doesn't, so the two have to agree.
        EXPECT_EQ(each.isIPv6, each.address.find(':') != std::string::npos) << each.address;
        // Reads as: a loopback interface has no mac, since its hardware address is all zeros.
        EXPECT_TRUE(!each.isLoopback || each.mac.empty());
    }
}

TEST(Device, OnlyWebAndMailAddressesOpenAndNoShellReadsThem) {
    char name[] = "/tmp/vossara-test-XXXXXX";
    const std::string folder = mkdtemp(name), opened = folder + "/opened";
    // SDL starts xdg-open from PATH on Linux, so this script is found before the desktop's own. It
    // writes under another name and then renames, so that the file appears only once it is whole.
    WriteText(folder + "/xdg-open",
              "#!/bin/sh\nprintf '%s' \"$1\" >" + opened + ".new && mv " + opened + ".new " + opened);
    // WriteText makes files without the right to run.
    chmod((folder + "/xdg-open").c_str(), 0755);
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder + ":" + path).c_str(), 1);

    // A shell would run the touch in this text and so make the file "bad". ${IFS} takes the place
    // of blanks, which IsWebAddress refuses.
    const std::string address =
        "https://example.org/?a=$(touch${IFS}" + folder + "/bad)&b='\";touch${IFS}" + folder + "/bad";
    EXPECT_TRUE(OpenAddress(address));
    // The script runs as a process of its own; 500 waits of 10 ms give it about 5 seconds.
    for (int i = 0; i < 500 && !FileExists(opened); ++i) usleep(10000);
    EXPECT_EQ(ReadText(opened), address);
    EXPECT_FALSE(FileExists(folder + "/bad"));

    std::string log;
    SetLogSink([&](LogLevel, const std::string& line) { log += line; });
    SetAddressOpener([](const std::string&) { return true; });
    EXPECT_TRUE(OpenAddress("MAILTO:a@example.org"));
    // The opener set above says yes to everything, so a false can only come from the check before
    // it.
    for (const char* bad : {"", "file:///etc/passwd", "javascript:alert(1)", "/bin/sh", "--help", "http:x"}) {
        log.clear();
        EXPECT_FALSE(OpenAddress(bad)) << bad;
        EXPECT_FALSE(log.empty()) << bad;
    }
    std::string document;
    SetAddressOpener([&](const std::string& asked) { document = asked; return true; });
    for (const char* bad : {"/a/run.sh", "/a/x.desktop", "/a/page.html", "/a/txt", ""}) EXPECT_FALSE(OpenDocument(bad)) << bad;
    EXPECT_TRUE(OpenDocument("/a/my plan?#1.TXT"));
    EXPECT_EQ(document, "file:///a/my%20plan%3F%231.TXT");
    SetAddressOpener({});
    SetLogSink({});
    setenv("PATH", path.c_str(), 1);
    DeleteFolder(folder);
}

TEST(CommandLine, WrongOnesSayWhatIsWrong) {
    std::string error;
    const auto line = ParseCommandLine({"--scene", "Home", "--size", "1080x2160", "--frames", "3", "--check"}, error);
    ASSERT_TRUE(line) << error;
    EXPECT_EQ(line->scene, "Home");
    EXPECT_EQ(line->size, Int2(1080, 2160));
    EXPECT_EQ(line->frames, 3);
    EXPECT_TRUE(line->check && line->shot.empty());

    // An argument with two dashes isn't taken as a value, "12" has one side only, and "many" is
    // read as 0.
    const struct {
        std::vector<std::string> arguments;
        const char* error;
    } cases[] = {
        {{"--scen", "x"}, "There is no option \"--scen\". --help lists them."},
        {{"--size", "12"}, "--size needs a value like 1280x720, not \"12\"."},
        {{"--size", "0x5"}, "--size needs a value like 1280x720, not \"0x5\"."},
        {{"--scene", "--check"}, "--scene needs a value like NAME."},
        {{"--frames"}, "--frames needs a value like NUMBER."},
        {{"--frames", "many"}, "--frames needs a value like NUMBER, not \"many\"."},
    };
    for (const auto& c : cases) {
        EXPECT_FALSE(ParseCommandLine(c.arguments, error));
        EXPECT_EQ(error, c.error);
    }
}
