/*
 * Checks the app's name, the cipher, the device ids and the saved views through their public
 * calls. Stage supplies resources and a folder for files, while the settings and the running
 * platform are global, so the tests that change them put them back at the end.
 */
#include <gtest/gtest.h>

#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/testing/stage.h"
#include "foundation/core/app_identity.h"
#include "foundation/core/save_state.h"
#include "foundation/core/xml_manipulator.h"

TEST(AppIdentity, ReadsItsNameAgainUntilItIsThere) {
    Stage stage;
    GlobalSettings::Reset();
    stage.AddResource("Config/AppConfig.txt", "");
    EXPECT_EQ(GlobalSettings::appName(), "Apk");
    // The empty name read before must not have been kept, or this second text would go unnoticed.
    // Blanks and the line break round the name are dropped.
    stage.AddResource("Config/AppConfig.txt", "  Heart\n");
    EXPECT_EQ(GlobalSettings::rawAppName(), "Heart");
    EXPECT_EQ(GlobalSettings::SaveState().appName, "HeartApk");
    GlobalSettings::Reset();
}

TEST(SecurityHelper, ReadsWhatItEnciphersAndNothingElse) {
    // This key has 19 bytes; the next line deciphers with its first 16 alone.
    const std::string secret = SecurityHelper::Encrypt("olá, mundo", "0123456789abcdefXYZ");
    EXPECT_EQ(SecurityHelper::Decrypt(secret, "0123456789abcdef"), "olá, mundo") << "16 bytes of the key count";
    EXPECT_EQ(SecurityHelper::Decrypt(SecurityHelper::Encrypt("x", ""), ""), "x");
    EXPECT_FALSE(SecurityHelper::Decrypt("no base64!", "k"));
    EXPECT_FALSE(SecurityHelper::Decrypt(secret, "another key"));
    EXPECT_EQ(SecurityHelper::GetMD5String(""), "D41D8CD98F00B204E9800998ECF8427E");
}

TEST(SecurityHelper, EveryDeviceHasAnId) {
    Stage stage;
    for (Platform platform : {Platform::Android, Platform::IPhonePlayer, Platform::LinuxPlayer}) {
        SetRunningPlatform(platform);
        const auto ids = SecurityHelper::GetUniqueDeviceIds();
        ASSERT_FALSE(ids.empty());
        EXPECT_NE(ids[0], "");
        // Two ids are demanded of Android only; the other platforms pass with one or more.
        EXPECT_EQ(ids.size() == 2 || platform != Platform::Android, true);
        EXPECT_NE(SecurityHelper::GetSingleDeviceID(), "");
    }
    SetRunningPlatform({});
}

TEST(SaveState, SurvivesItsFile) {
    Stage stage;
    SaveState state;
    state.data.cameraPosition = {1, -2.5f, 3};
    state.data.targetRotation = Quat(0.5f, 0.5f, -0.5f, 0.5f);
    state.data.observations = "a < b\nç";
    state.data.annotations.resize(2);
    state.data.annotations[1].lines.push_back({{{0, 1, 0}, {4, 5, 6}}, {1, 0, 0, 0.5f}, 2, 3});
    const std::string folder = stage.Folder() + "/new/views";
    // The folder doesn't exist yet, so the first save has to create it. The second save goes over
    // the same file and must replace the empty state.
    SaveStateManipulator::PersistSaveState(folder, "view", {});
    SaveStateManipulator::PersistSaveState(folder, "view", state);
    EXPECT_EQ((*ReadBytes(folder + "/view.xml"))[0], 0xEF) << "the byte-order mark";

    const auto read = SaveStateManipulator::LoadSaveState(folder + "/view");
    ASSERT_TRUE(read);
    // Comparing the serialised texts covers the registered fields at once, including the first
    // annotation, which was left at its defaults.
    EXPECT_EQ(XmlManipulator::SerializeObject(*read), XmlManipulator::SerializeObject(state));
    EXPECT_EQ(read->data.annotations[1].lines[0].positions[1], Vec3(4, 5, 6));
    EXPECT_EQ(read->data.targetRotation, state.data.targetRotation);
    EXPECT_FALSE(SaveStateManipulator::LoadSaveState(folder + "/other"));
}
