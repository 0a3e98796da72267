/*
 * Packs and unpacks real archives in a temporary folder and looks at what is on the disk
 * afterwards. Archives that WriteZip wouldn't make are built with libzip directly or by changing
 * bytes of a good one. Refusals go through one helper, which also proves that the former folder
 * survived and that nothing was left beside it. The last tests make writing fail and kill the
 * unpacking process, to check that a whole folder remains.
 */
#include "engine/content/zip.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zip.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <functional>

#include "engine/core/text.h"
#include "engine/testing/stage.h"

// Each test gets a stage and a folder of its own. ExpectRefused demands that "place" is the only
// folder in it, so tests must remove other folders before calling it.
class Zip : public testing::Test {
protected:
    // An archive as a stranger may have made it.
    std::string Made(const std::vector<std::pair<std::string, std::string>>& files,
                     zip_uint32_t mode = S_IFREG | 0644) {
        MakeFolder(folder);
        const std::string path = folder + "/strange.zip";
        int code = 0;
        zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &code);
        for (const auto& [name, content] : files) {
            // Points to the caller's text without a copy; `files` outlives the zip_close that
            // reads it.
            zip_source_t* source = zip_source_buffer(archive, content.data(), content.size(), 0);
            const auto number = zip_uint64_t(zip_file_add(archive, name.c_str(), source, 0));
            // The Unix mode belongs in the upper 16 bits, where reading looks for the kind of the
            // entry.
            zip_file_set_external_attributes(archive, number, 0, ZIP_OPSYS_UNIX, mode << 16);
        }
        EXPECT_EQ(zip_close(archive), 0);
        return path;
    }
    // Every failure leaves the former folder as it was, and nothing beside it.
    void ExpectRefused(const std::string& archive, const std::string& reason) {
        // Written anew on each call, so a test can try many archives in a row.
        WriteText(folder + "/place/former.txt", "former");
        std::string error;
        EXPECT_FALSE(ExtractZip(archive, folder + "/place", &error));
        EXPECT_NE(error.find(reason), std::string::npos) << error;
        EXPECT_EQ(ReadText(folder + "/place/former.txt"), "former");
        // Would also show a ".new.place" left over from unpacking.
        EXPECT_EQ(ListFolders(folder), std::vector<std::string>{"place"});
    }

    Stage stage;
    const std::string folder = stage.Folder() + "/zips";
};

TEST_F(Zip, BringsAFolderBackAsItWasAndReplacesTheFormer) {
    const std::string from = folder + "/lesson", to = folder + "/installed/lesson",
                      archive = folder + "/Exports/lesson.zip";
    // Larger than the 256 KB that are read at a time, so it passes through in 12 pieces.
    const std::string large(3'000'000, 'x');
    WriteText(from + "/lesson_Main_en.txt", "[Step]");
    WriteText(from + "/Images/\xC3\xA1rvore.png", large);
    WriteText(from + "/Audios/deep/er/a.wav", large);
    MakeFolder(from + "/Empty");
    // Neither link may turn up in the lists below, nor what it points to.
    std::filesystem::create_symlink("/etc", from + "/link");
    std::filesystem::create_symlink("/etc/hostname", from + "/link.txt");
    // Must be gone afterwards: unpacking replaces the folder and doesn't merge into it.
    WriteText(to + "/old.txt", "old");

    ASSERT_TRUE(WriteZip(from, archive));
    // The slash at the end must not change which folder is replaced.
    ASSERT_TRUE(ExtractZip(archive, to + "/"));
    EXPECT_EQ(ListFiles(to), std::vector<std::string>{"lesson_Main_en.txt"});
    EXPECT_EQ(ListFolders(to), (std::vector<std::string>{"Audios", "Empty", "Images"}));
    EXPECT_EQ(ReadText(to + "/lesson_Main_en.txt"), "[Step]");
    EXPECT_EQ(ReadText(to + "/Images/\xC3\xA1rvore.png"), large);
    EXPECT_EQ(ReadText(to + "/Audios/deep/er/a.wav"), large);
    EXPECT_EQ(ListFolders(folder + "/installed").size(), 1u);
}

TEST_F(Zip, ReadsSingleEntriesOfAnOpenArchive) {
    const auto archive = ZipArchive::Open(Made({{"index.xml", "<assets/>"}, {"pictures\\a.png", "A"}, {"none", ""}}));
    ASSERT_TRUE(archive);
    EXPECT_EQ(archive->Entries().size(), 3u);
    // Was stored with a backslash, but is found under the name with "/".
    EXPECT_TRUE(archive->Has("pictures/a.png"));
    EXPECT_EQ(archive->Read("pictures/a.png"), (Bytes{'A'}));
    // An empty entry is content of no bytes, not a failure.
    EXPECT_EQ(archive->Read("none"), Bytes());
    std::string error;
    EXPECT_EQ(archive->Read("missing", &error), std::nullopt);
    EXPECT_NE(error.find("has no \"missing\""), std::string::npos);
}

TEST_F(Zip, RefusesWhatWouldWriteElsewhere) {
    for (const char* name : {"../evil", "a/../../evil", "/tmp/evil", "..\\evil", ".."}) {
        // The good entry comes first, to show that one bad name refuses the whole archive.
        ExpectRefused(Made({{"good", "1"}, {name, "2"}}), "leads out of its folder");
    }
    ExpectRefused(Made({{"link", "/etc"}}, S_IFLNK | 0777), "is a link");
    // The names differ, so opening accepts them. Unpacking makes "a" a folder for "a/b" and then
    // can't create the file "a".
    ExpectRefused(Made({{"a", "1"}, {"a/b", "2"}}), "\"a\": File exists");
    EXPECT_FALSE(FileExists(folder + "/evil"));
}

TEST_F(Zip, RefusesWhatUnpacksToFarTooMuch) {
    WriteText(folder + "/zeros/zeros", "");
    // Gives the file 64 MiB of zeros without writing them. That is just the size up to which the
    // ratio isn't asked, so this archive alone would pass.
    std::filesystem::resize_file(folder + "/zeros/zeros", 1 << 26);
    ASSERT_TRUE(WriteZip(folder + "/zeros", folder + "/zeros.zip"));
    DeleteFolder(folder + "/zeros");
    zip_t* zeros = zip_open((folder + "/zeros.zip").c_str(), ZIP_RDONLY, nullptr);
    zip_t* gigabyte = zip_open((folder + "/gigabyte.zip").c_str(), ZIP_CREATE, nullptr);
    for (int i = 0; i < 16; ++i) {
        // Takes over the packed data as it is, so 1 GiB of content arises without packing it 16
        // times.
        zip_source_t* source = zip_source_zip(gigabyte, zeros, 0, ZIP_FL_COMPRESSED, 0, -1);
        zip_file_add(gigabyte, Concat("zeros", i).c_str(), source, 0);
    }
    // The sources read from `zeros` while this closes, so `zeros` may be discarded only
    // afterwards.
    ASSERT_EQ(zip_close(gigabyte), 0);
    zip_discard(zeros);
    ExpectRefused(folder + "/gigabyte.zip", "unpacks to far more than it holds");

    std::string error;
    const std::string path = Made({{"a", "12345"}, {"b", "12345"}});
    // The two entries have 10 bytes together, one more than allowed.
    EXPECT_FALSE(ZipArchive::Open(path, &error, {.size = 9}));
    EXPECT_NE(error.find("more than it may"), std::string::npos);
    EXPECT_FALSE(ZipArchive::Open(path, &error, {.entries = 1}));
    EXPECT_NE(error.find("more than 1 entries"), std::string::npos);
}

TEST_F(Zip, RefusesWhatIsBrokenOrLies) {
    const std::string path = Made({{"a", std::string(100'000, 'a')}, {"b", "b"}});
    const Bytes good = *ReadBytes(path);
    // Starts from the good bytes each time, so that the changes don't add up.
    const auto changed = [&](const std::function<void(Bytes&)>& change) {
        Bytes bytes = good;
        change(bytes);
        WriteBytes(path, bytes);
        return path;
    };
    // These four bytes begin a record in the list of entries at the end of a zip file; the first
    // one found belongs to "a".
    const size_t directory = std::string_view(reinterpret_cast<const char*>(good.data()), good.size()).find("PK\1\2");
    // The unpacked size stands at offset 24, lowest byte first. 100,000 is A0 86 01 00; without
    // the middle two bytes it says 160.
    ExpectRefused(changed([&](Bytes& bytes) { bytes[directory + 25] = bytes[directory + 26] = 0; }),
                  "larger than it says");
    // Turns 0x0186A0 into 0x0986A0, which is 624,288 and more than the content holds.
    ExpectRefused(changed([&](Bytes& bytes) { bytes[directory + 26] = 9; }), "smaller than it says");
    // Lies in the packed content of "a", behind its header of 30 bytes and its name. Only the name
    // is expected in the message, not a certain reason.
    ExpectRefused(changed([&](Bytes& bytes) { bytes[60] ^= 0x55; }), "\"a\"");
    // The end of the file goes missing, and with it the record by which an archive is recognised.
    ExpectRefused(changed([&](Bytes& bytes) { bytes.resize(bytes.size() * 6 / 10); }), "Not a zip archive");
    ExpectRefused(changed([&](Bytes& bytes) { bytes.clear(); }), "Not a zip archive");
    ExpectRefused(folder + "/missing.zip", "No such file");
}

TEST_F(Zip, KeepsTheFormerFolderWhenTheDiskIsFull) {
    const std::string path = Made({{"small", "1"}, {"large", std::string(3'000'000, 'x')}});
    WriteText(folder + "/place/former.txt", "former");
    rlimit former{};
    getrlimit(RLIMIT_FSIZE, &former);
    // The limit holds for a single file: "small" is written, "large" breaks off after 1,000,000
    // bytes. Only the soft limit is lowered, so that it can be raised again.
    const rlimit full{1'000'000, former.rlim_max};  // fails as a full disk does
    // Otherwise the signal would end the process; ignored, it lets the write fail with an error.
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    ExpectRefused(path, "File too large");
    // The limit holds for the whole process and would disturb later tests.
    setrlimit(RLIMIT_FSIZE, &former);
}

TEST_F(Zip, LeavesTheOldOrTheNewFolderWhenTheAppIsKilled) {
    const std::string place = folder + "/place";
    // Both archives have the same paths but other letters, so a mixture of the two would show in
    // the content.
    for (const char letter : {'a', 'b'}) {
        const std::string from = folder + "/" + letter;
        for (int i = 0; i < 12; ++i) WriteText(Concat(from, "/part", i, "/file"), std::string(20'000, letter));
        ASSERT_TRUE(WriteZip(from, from + ".zip"));
    }
    const auto start = std::chrono::steady_clock::now();
    ASSERT_TRUE(ExtractZip(folder + "/a.zip", place));
    const std::chrono::duration<double, std::micro> duration = std::chrono::steady_clock::now() - start;
    std::string seen;
    for (int round = 0; round < 40; ++round) {
        const pid_t installer = fork();
        // The child never leaves this loop; it swaps the two folders until it is killed.
        while (installer == 0) {
            ExtractZip(folder + "/b.zip", place);
            ExtractZip(folder + "/a.zip", place);
        }
        // Moves the kill through the work in steps of a fifth of one unpacking: round 5 waits once
        // its duration, round 19 waits 3.8 times.
        usleep(useconds_t(duration.count() * (round % 20) / 5));  // up to four times that
        kill(installer, SIGKILL);
        // Only when the child is gone does the folder hold still for the checks.
        waitpid(installer, nullptr, 0);
        const std::string first = ReadText(place + "/part0/file").value_or("");
        // All twelve files must have the same letter, whichever of the two it is.
        for (int i = 0; i < 12; ++i) ASSERT_EQ(ReadText(Concat(place, "/part", i, "/file")), first);
        ASSERT_EQ(first.size(), 20'000u);
        seen += first[0];
    }
    // The rounds began with "a" in place, so without a "b" no exchange would have been seen.
    EXPECT_NE(seen.find('b'), std::string::npos);
    // A killed process can leave its unfinished folder behind; the next unpacking must clear it
    // away.
    EXPECT_TRUE(ExtractZip(folder + "/b.zip", place));
    EXPECT_EQ(ListFolders(folder), (std::vector<std::string>{"a", "b", "place"}));
}
