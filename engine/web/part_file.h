#pragma once
#include <cstdint>
#include <string>

// A file on its way in. It grows beside its place and moves there once it is whole. What an interrupted try leaves
// can be continued when the server still has the same content: a note keeps the source and the server's mark of it.
class PartFile {
public:
    PartFile() = default;
    PartFile(const PartFile&) = delete;
    PartFile& operator=(const PartFile&) = delete;
    ~PartFile() { Close(); }

    bool Open(const std::string& path, const std::string& source);
    int64_t Size() const { return size_; }  // what is there
    const std::string& Mark() const { return mark_; }

    bool Begin(int64_t at, const std::string& mark);  // new content follows from there on
    bool Write(const char* bytes, size_t count);
    bool Finish();
    void Discard();

    const std::string& Error() const { return error_; }

private:
    bool Fail();
    void Close();

    std::string path_, part_, source_, mark_, error_;
    int file_ = -1;
    int64_t size_ = 0;
};
