#pragma once
#include <deque>
#include <memory>
#include <string>

#include "engine/data/resources.h"

struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct AVIOContext;
struct AVPacket;

// Where a sound or a video is read from: a file, or bytes that `name` names in messages.
struct MediaInput {
    std::string name;
    std::shared_ptr<const std::string> bytes;

    MediaInput(std::string path) : name(std::move(path)) {}
    MediaInput(std::string name, std::string content)
        : name(std::move(name)), bytes(std::make_shared<const std::string>(std::move(content))) {}
    MediaInput(ResourceFile file) : MediaInput(std::move(file.pathOnDisk)) {
        if (name.empty()) *this = {std::move(file.path), std::move(file.bytes)};
    }
};

enum class MediaKind { Sound, Video };  // what is wanted of the file

// An opened file with the decoders of its pictures and its sound. Each track is read at its own pace.
// Nothing a file says makes it open another one.
class MediaFile {
public:
    struct Track {
        AVCodecContext* codec = nullptr;
        AVFrame* frame = nullptr;
        int index = -1;
        std::deque<AVPacket*> waiting;

        explicit operator bool() const { return codec; }
    };
    Track pictures, sound;

    static std::unique_ptr<MediaFile> Open(const MediaInput& input, MediaKind kind, std::string& error);
    ~MediaFile();
    MediaFile(const MediaFile&) = delete;
    MediaFile& operator=(const MediaFile&) = delete;

    const AVFrame* Next(Track& track);         // its next frame, none at the end
    double TimeOf(const Track& track) const;   // of that frame in seconds; below 0 when the file doesn't tell
    bool Seek(double seconds);                 // to a point from which everything at `seconds` can be decoded
    double Length() const;                     // as announced; 0 when the file doesn't tell
    double FrameRate() const;
    const std::string& Problem() const { return problem_; }  // the first damage met, empty for none

private:
    explicit MediaFile(const MediaInput& input) : input_(input) {}
    bool OpenFile(MediaKind kind, std::string& error);
    bool OpenTrack(Track& track, int type, std::string& error);
    AVPacket* NextPacket(Track& track);
    void Forget(Track& track);

    MediaInput input_;
    size_t readTo_ = 0;
    size_t waitingBytes_ = 0;
    AVIOContext* reader_ = nullptr;
    AVFormatContext* file_ = nullptr;
    bool atEnd_ = false;
    std::string problem_;
};
