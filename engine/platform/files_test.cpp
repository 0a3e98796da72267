/*
 * Tries the path, file and preference functions on the real file system, in a temporary folder
 * that the fixture makes before a test and removes after it. The path cases need no files and so
 * no fixture. The harder cases bring about the trouble themselves: a limit on file size, a second
 * process killed while it writes, a process that exits. The preference tests build on the same
 * fixture and point the persistent folder at its folder, so that what they save lands there.
 */
#include "engine/platform/files.h"

#include <gtest/gtest.h>
#include <sys/mount.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/platform/preferences.h"

// Each test has an empty folder of its own.
class FilesTest : public testing::Test {
protected:
    // mkdtemp writes the letters it chose over the six X, so the name has to be an array that may
    // be changed, not a pointer to a literal.
    FilesTest() {
        char name[] = "/tmp/vossara-test-XXXXXX";
        folder = mkdtemp(name);
    }
    ~FilesTest() override { DeleteFolder(folder); }

    std::string folder;
};

TEST(Paths, NamesFromOutsideStayInTheirFolder) {
    // The name with a zero byte gives its length, since a view made from the bare literal would
    // end before that byte and the case would test just "a".
    const struct {
        std::string_view name;
        const char* path;  // null: refused
        bool single;
    } cases[] = {
        {"a.png", "/base/a.png", true},
        {"..a", "/base/..a", true},
        {"ação", "/base/ação", true},
        {"Images/a.png", "/base/Images/a.png", false},
        {"Images\\a.png", "/base/Images/a.png", false},
        {"sub/../b/", "/base/b", false},
        {"", nullptr, false},
        {".", nullptr, false},
        {"..", nullptr, false},
        {"/etc/passwd", nullptr, false},
        {"../base2/a", nullptr, false},
        {"a/../../b", nullptr, false},
        {"..\\..\\b", nullptr, false},
        {{"a\0b", 3}, nullptr, false},
    };
    for (const auto& c : cases) {
        const auto path = PathInside("/base", c.name);
        EXPECT_EQ(path, c.path ? std::optional<std::string>(c.path) : std::nullopt) << c.name;
        EXPECT_EQ(IsSinglePathComponent(c.name), c.single) << c.name;
    }
    // "/base2/a" begins with the text "/base", so comparing only the beginnings would wrongly take
    // it as inside.
    EXPECT_FALSE(IsInsideFolder("/base", "/base2/a"));
    EXPECT_TRUE(IsInsideFolder("/base/", "/base/x/../a"));
    EXPECT_EQ(ParentFolder("/a/b/"), "/a");
    EXPECT_EQ(FileName("/a/b/"), "b");
}

TEST_F(FilesTest, TextsComeBackWithoutByteOrderMark) {
    const std::string path = folder + "/new/deep/a.txt";
    EXPECT_FALSE(ReadText(path));
    ASSERT_TRUE(WriteText(path, "\xEF\xBB\xBFolá\n"));
    EXPECT_EQ(ReadText(path), "olá\n");
    // The mark is still in the file and only ReadText drops it: 3 bytes for the mark, 2 for "ol",
    // 2 for "á" and 1 for the line end make 8.
    EXPECT_EQ(ReadBytes(path)->size(), 8u);
    ASSERT_TRUE(WriteText(path, ""));
    // An empty file is an empty text, not nothing; nothing would differ from "" here.
    EXPECT_EQ(ReadText(path), "");
    EXPECT_EQ(FileSize(path), 0);
    EXPECT_LT(std::chrono::abs(*FileDate(path) - std::chrono::system_clock::now()), std::chrono::minutes(1));
}

TEST_F(FilesTest, WhatCannotBeReadOrWrittenSaysWhy) {
    std::string error;
    EXPECT_FALSE(ReadText(folder, &error));
    EXPECT_NE(error.find("is no file"), error.npos) << error;
    // Opening a pipe for reading normally blocks until a writer comes, so a plain open would hang
    // the test here.
    mkfifo((folder + "/pipe").c_str(), 0600);
    EXPECT_FALSE(ReadText(folder + "/pipe", &error)) << "and doesn't wait for somebody to write";
    EXPECT_FALSE(ReadText(folder + "/none", &error));
    EXPECT_NE(error.find("No such file"), error.npos) << error;

    ASSERT_TRUE(WriteText(folder + "/file", "x"));
    EXPECT_FALSE(WriteText(folder + "/file/below", "x", &error));
    EXPECT_FALSE(MakeFolder(folder + "/file", &error));
    ASSERT_TRUE(MakeFolder(folder + "/sub"));
    EXPECT_FALSE(WriteText(folder + "/sub", "x", &error));
    // The pipe and "sub" are in the folder too, so this also shows that only regular files are
    // listed.
    EXPECT_EQ(ListFiles(folder), std::vector<std::string>{"file"}) << "nothing half written is left";
}

// A limit on file size stands for a full disk: the system refuses the rest in the middle of the write.
TEST_F(FilesTest, AFullDiskLeavesTheOldFile) {
    const std::string path = folder + "/notes.txt";
    ASSERT_TRUE(WriteText(path, "old"));
    // By default this signal ends the process at the limit. Ignored, it lets the write fail with
    // an error that can be reported.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit is lowered. The hard one stays, or the process might not be allowed to
    // raise the limit again.
    const rlimit small{4096, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    std::string error;
    const bool written = WriteText(path, std::string(10000, 'n'), &error);
    const bool copied = CopyPath("/proc/self/exe", folder + "/copy", false, &error);
    // The limit goes back before the checks, as it holds for whatever the process writes, the
    // test's own output included.
    setrlimit(RLIMIT_FSIZE, &before);

    EXPECT_FALSE(written);
    EXPECT_FALSE(copied);
    EXPECT_NE(error.find("too large"), error.npos) << error;
    EXPECT_EQ(ReadText(path), "old");
    EXPECT_EQ(ListFiles(folder), std::vector<std::string>{"notes.txt"});
}

TEST_F(FilesTest, ReadersNeverSeeHalfAFile) {
    const std::string path = folder + "/state";
    // The texts differ in letter and length, so a mixture or a shortened one equals neither.
    const std::string one(300000, '1'), two(200000, '2');
    WriteText(path, one);
    const pid_t writer = fork();
    if (writer == 0) {
        // The child never leaves this loop. If it did, it would run the rest of the test and
        // remove the folder under its parent.
        for (;;) WriteText(path, two), WriteText(path, one);
    }
    int halves = 0;
    for (int i = 0; i < 300; ++i) {
        const auto text = ReadText(path);
        // A read that gives nothing counts as a half too: the file must be there at each moment.
        halves += text != one && text != two;
    }
    kill(writer, SIGKILL);
    // Only after this is the writer surely gone, so the last read sees what the kill left behind.
    waitpid(writer, nullptr, 0);
    EXPECT_EQ(halves, 0);
    const auto text = ReadText(path);
    EXPECT_TRUE(text == one || text == two) << "after its writer was killed";
}

TEST_F(FilesTest, FoldersAreCopiedMovedAndDeletedWhole) {
    WriteText(folder + "/a/one.png", "1");
    WriteText(folder + "/a/deep/two.txt", "2");
    WriteText(folder + "/outside", "stays");
    // The link leads out of the tree that is deleted below; following it would lose "outside".
    std::filesystem::create_symlink(folder + "/outside", folder + "/a/link");
    ASSERT_TRUE(CopyPath(folder + "/a", folder + "/b"));
    EXPECT_EQ(ReadText(folder + "/b/deep/two.txt"), "2");

    WriteText(folder + "/a/one.png", "new");
    std::string error;
    EXPECT_FALSE(CopyPath(folder + "/a", folder + "/b", false, &error));
    EXPECT_FALSE(CopyPath(folder + "/a", folder + "/a/inner", false, &error)) << "would never end";
    EXPECT_TRUE(CopyPath(folder + "/a", folder + "/b", true));
    EXPECT_EQ(ReadText(folder + "/b/one.png"), "new");

    // "c" doesn't exist yet, so the move has to make it.
    ASSERT_TRUE(MovePath(folder + "/b", folder + "/c/d"));
    EXPECT_FALSE(FolderExists(folder + "/b"));
    EXPECT_EQ(ListFiles(folder + "/c/d", ".png"), std::vector<std::string>{"one.png"});
    EXPECT_EQ(ListFolders(folder), (std::vector<std::string>{"a", "c"}));

    EXPECT_TRUE(DeleteFolder(folder + "/a"));
    EXPECT_TRUE(DeleteFolder(folder + "/a")) << "it is gone already";
    EXPECT_EQ(ReadText(folder + "/outside"), "stays");
}

class PreferencesTest : public FilesTest {
protected:
    // The base class has made its folder by now, and it removes it only after the destructor below
    // has set the old one again. The old path is kept as a copy, since the function returns a
    // reference to a text that is about to change.
    PreferencesTest() : before(PersistentFolder()) { SetPersistentFolder(folder); }
    ~PreferencesTest() override { SetPersistentFolder(before); }

    // As after a new start.
    void Reload() {
        // Saving comes first, while the folder is still the right one. The question asked under
        // the other folder is there so that later answers come from the file and not from memory.
        SavePreferences();
        SetPersistentFolder(folder + "/other");
        HasPreference("");
        SetPersistentFolder(folder);
    }

    std::string before;
};

TEST_F(PreferencesTest, EveryKindComesBack) {
    // Holds what a file of "key=value" lines could stumble over: the separator, line ends, a
    // backslash before a plain "n", and a space at the end.
    const std::string odd = "a=b\\n\n \r\\=c ";
    SetPreference("count", -3);
    SetPreference("size", 0.1f);
    SetPreference("LastServerUpdate:List", "x");
    SetPreference(odd, odd);
    SetPreference("gone", 1);
    DeletePreference("gone");
    Reload();
    EXPECT_EQ(GetIntPreference("count"), -3);
    // 0.1f has no exact binary value, so equality holds only if enough digits were saved.
    EXPECT_EQ(GetFloatPreference("size"), 0.1f);
    EXPECT_EQ(GetTextPreference("LastServerUpdate:List"), "x");
    EXPECT_EQ(GetTextPreference(odd), odd);
    EXPECT_FALSE(HasPreference("gone"));
    EXPECT_EQ(GetTextPreference("gone", "none"), "none");
    // A text that is no number gives the fallback, just as a missing key does.
    EXPECT_EQ(GetIntPreference(odd, 7), 7);
}

TEST_F(PreferencesTest, AreSavedWhenTheAppEnds) {
    const auto endWith = [](int code) {
        SetPreference("visits", 4);
        std::exit(code);
    };
    // The statement runs in a child process, so the parent can know the 4 only from the file.
    // std::exit destroys no local objects, so the child doesn't remove the folder.
    EXPECT_EXIT(endWith(0), testing::ExitedWithCode(0), "");
    EXPECT_EQ(GetIntPreference("visits"), 4);
}

TEST_F(PreferencesTest, ABrokenFileLosesOnlyItsBrokenLines) {
    WriteText(folder + "/preferences.txt", "kept=5\nbroken line\nhalf");
    EXPECT_EQ(GetIntPreference("kept"), 5);
    SetPreference("kept", 6);
    Reload();
    EXPECT_EQ(GetIntPreference("kept"), 6);
    // The old text is kept whole beside the new file, good lines included.
    EXPECT_EQ(ReadText(folder + "/preferences.txt.broken"), "kept=5\nbroken line\nhalf");
}
