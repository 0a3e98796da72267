/*
 * Writes a download into a numbered part file beside its target and renames it over the target at
 * the end. Open locks a part and finds out what an earlier try left, Begin cuts it to the offset
 * where new bytes go, Write appends, and Finish or Discard ends it. A note beside the part ties
 * its bytes to their source and mark.
 */
#include "engine/web/part_file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <utility>

#include "engine/core/text.h"
#include "engine/platform/files.h"

static std::string NoteOf(const std::string& part) {
    return part + ".from";
}

bool PartFile::Fail() {
    error_ = Concat("The file can't be written: ", std::strerror(errno));
    return false;
}

// The lock keeps two downloads of one file apart, also those of two programs.
static bool IsOurs(int file, const std::string& part) {
    struct stat opened {
    }, named{};
    // The inodes are compared after locking, since a former holder may have renamed or deleted the
    // part between open and flock. The lock would then sit on a file that this name no longer
    // reaches.
    return flock(file, LOCK_EX | LOCK_NB) == 0 && fstat(file, &opened) == 0 && stat(part.c_str(), &named) == 0 &&
           opened.st_ino == named.st_ino;
}

bool PartFile::Open(const std::string& path, const std::string& source) {
    path_ = path;
    source_ = source;
    if (!MakeFolder(ParentFolder(path), &error_)) return false;
    for (int number = 1; file_ < 0; ++number) {
        part_ = Concat(path, ".part", number);
        file_ = open(part_.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
        if (file_ < 0) return Fail();
        if (number == 100 || IsOurs(file_, part_)) break;
        close(std::exchange(file_, -1));
    }
    const std::string note = ReadText(NoteOf(part_)).value_or("");
    // With a note from another source, size and mark stay empty, so the bytes there are not taken
    // for a beginning of this one.
    if (note.starts_with(source + "\n")) {
        mark_ = note.substr(source.size() + 1);
        size_ = lseek(file_, 0, SEEK_END);
    }
    return true;
}

bool PartFile::Begin(int64_t at, const std::string& mark) {
    if (ftruncate(file_, at) != 0 || lseek(file_, at, SEEK_SET) != at) return Fail();
    size_ = at;
    // The bytes before the offset stay, and so does the note that describes them.
    if (at > 0) return true;
    mark_ = mark;
    return mark.empty() ? DeleteFile(NoteOf(part_)) : WriteText(NoteOf(part_), source_ + "\n" + mark, &error_);
}

bool PartFile::Write(const char* bytes, size_t count) {
    while (count > 0) {
        const ssize_t written = write(file_, bytes, count);
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return Fail();
        bytes += written;
        count -= size_t(written);
        size_ += written;
    }
    return true;
}

bool PartFile::Finish() {
    // The rename replaces a former file in one step, so a reader finds either the old content or
    // the whole new one.
    if (rename(part_.c_str(), path_.c_str()) != 0) return Fail();
    DeleteFile(NoteOf(part_));
    close(std::exchange(file_, -1));
    return true;
}

void PartFile::Discard() {
    if (file_ < 0) return;
    unlink(part_.c_str());
    DeleteFile(NoteOf(part_));
    close(std::exchange(file_, -1));
}

void PartFile::Close() {
    if (mark_.empty() || size_ == 0) {
        Discard();  // nobody could continue it
    } else if (file_ >= 0) {
        close(std::exchange(file_, -1));
    }
}
