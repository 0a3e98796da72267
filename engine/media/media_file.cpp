/*
 * Reads sound and video through FFmpeg, from disk or from memory, and hands out decoded frames
 * track by track. Next asks NextPacket for input, which reads the file in its stored order and
 * queues what belongs to the other track. waitingBytes_ must match the packets in both queues, so
 * whatever adds or removes one adjusts it. A track has a single frame that Next overwrites, so
 * TimeOf has to be asked before the next call. Seek empties queues and decoders together.
 */
#include "engine/media/media_file.h"

#include <algorithm>
#include <cstring>

#include "engine/core/text.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

// Limits the product, not the sides: 16384 x 4096 is just as acceptable.
static constexpr int64_t kMaxPixels = 8192 * 8192;
// 64 MiB for both queues together. It bounds memory when one track is read far ahead of the other.
static constexpr size_t kMaxWaitingBytes = 64 << 20;

static std::string ReasonOf(int result) {
    char text[AV_ERROR_MAX_STRING_SIZE];
    av_strerror(result, text, sizeof text);
    return text;
}

// ---- bytes in memory ----

struct MemoryReader {
    // Both point to what the MediaFile owns, the string held by input_ and its readTo_, so a
    // reader must not outlive its file.
    const std::string* bytes;
    size_t* at;
};

static int ReadMemory(void* opaque, uint8_t* to, int size) {
    const auto& reader = *static_cast<MemoryReader*>(opaque);
    // SeekMemory keeps the position within the size, so this subtraction can't wrap around.
    const size_t count = std::min(size_t(size), reader.bytes->size() - *reader.at);
    // FFmpeg expects this code at the end, not a count of 0.
    if (count == 0) return AVERROR_EOF;
    std::memcpy(to, reader.bytes->data() + *reader.at, count);
    *reader.at += count;
    return int(count);
}

static int64_t SeekMemory(void* opaque, int64_t offset, int whence) {
    const auto& reader = *static_cast<MemoryReader*>(opaque);
    const int64_t size = int64_t(reader.bytes->size());
    // A question for the size, which must not move the position.
    if (whence & AVSEEK_SIZE) return size;
    whence &= ~AVSEEK_FORCE;
    // From the end, an offset of -10 in 100 bytes leads to 90. Position 100 itself is allowed, and
    // the next read there reports the end.
    const int64_t to = offset + (whence == SEEK_CUR ? int64_t(*reader.at) : whence == SEEK_END ? size : 0);
    if (to < 0 || to > size) return AVERROR(EINVAL);
    *reader.at = size_t(to);
    return to;
}

// ---- the file ----

std::unique_ptr<MediaFile> MediaFile::Open(const MediaInput& input, MediaKind kind, std::string& error) {
    // Runs once, at the first opening, and silences FFmpeg's own log for the whole process;
    // failures are reported through `error` instead.
    [[maybe_unused]] static const bool quiet = (av_log_set_level(AV_LOG_QUIET), true);
    std::unique_ptr<MediaFile> file(new MediaFile(input));
    // On failure the half-opened file is destroyed here, so the destructor has to cope with parts
    // that were never set.
    if (file->OpenFile(kind, error)) return file;
    error = Concat(input.name, ": ", error);
    return nullptr;
}

bool MediaFile::OpenFile(MediaKind kind, std::string& error) {
    file_ = avformat_alloc_context();
    if (input_.bytes) {
        constexpr int kBuffer = 32768;
        auto* opaque = new MemoryReader{input_.bytes.get(), &readTo_};
        reader_ = avio_alloc_context(static_cast<uint8_t*>(av_malloc(kBuffer)), kBuffer, 0, opaque, &ReadMemory, nullptr,
                                     &SeekMemory);
        // Set before opening, this makes FFmpeg read through the two callbacks instead of opening
        // the address.
        file_->pb = reader_;
    }
    AVDictionary* options = nullptr;
    av_dict_set(&options, "format_whitelist", kind == MediaKind::Sound ? "wav,ogg" : "mov,matroska,ogg,avi", 0);
    av_dict_set(&options, "protocol_whitelist", "file", 0);
    const std::string address = "file:" + input_.name;  // so that a name is never taken for another protocol
    // On failure FFmpeg frees the context and nulls file_, so the destructor won't close it again.
    int result = avformat_open_input(&file_, address.c_str(), nullptr, &options);
    av_dict_free(&options);
    if (result >= 0) result = avformat_find_stream_info(file_, nullptr);
    if (result < 0) {
        const char* what = kind == MediaKind::Sound ? "no readable sound file" : "no readable video file";
        error = Concat(what, " (", ReasonOf(result), ")");
        return false;
    }
    if (kind == MediaKind::Video && !OpenTrack(pictures, AVMEDIA_TYPE_VIDEO, error)) {
        // An empty error means that there is no such track; otherwise OpenTrack has already given
        // the reason.
        if (error.empty()) error = "holds no pictures";
        return false;
    }
    // A video whose sound can't be decoded still plays.
    std::string soundError;
    if (!OpenTrack(sound, AVMEDIA_TYPE_AUDIO, soundError)) {
        if (kind == MediaKind::Sound) {
            error = soundError.empty() ? "holds no sound" : soundError;
            return false;
        }
        // Stays empty when the video simply has no sound, so that silence isn't reported as
        // damage.
        problem_ = soundError;
    }
    for (unsigned i = 0; i < file_->nb_streams; ++i) {
        const int index = int(i);
        // Lets the demuxer skip streams nobody reads. NextPacket still drops any packet without an
        // owner.
        if (index != pictures.index && index != sound.index) file_->streams[i]->discard = AVDISCARD_ALL;
    }
    return true;
}

// Fills the track only once its decoder is open, so after a failure it still tests false and Next
// returns nothing for it. False with an empty error means that the file has no stream of this
// type.
bool MediaFile::OpenTrack(Track& track, int type, std::string& error) {
    const int index = av_find_best_stream(file_, AVMediaType(type), -1, -1, nullptr, 0);
    if (index < 0) return false;
    const AVCodecParameters& format = *file_->streams[index]->codecpar;
    const AVCodec* decoder = avcodec_find_decoder(format.codec_id);
    if (!decoder) {
        error = Concat("needs a decoder for ", avcodec_get_name(format.codec_id), ", which this system doesn't have");
        return false;
    }
    // The product needs 64 bits: 65536 x 65536 would overflow an int before the comparison.
    if (type == AVMEDIA_TYPE_VIDEO && (format.width <= 0 || format.height <= 0 ||
                                       int64_t(format.width) * format.height > kMaxPixels)) {
        error = Concat("pictures of ", format.width, " x ", format.height, " pixels can't be shown");
        return false;
    }
    AVCodecContext* codec = avcodec_alloc_context3(decoder);
    int result = avcodec_parameters_to_context(codec, &format);
    codec->pkt_timebase = file_->streams[index]->time_base;
    // The size can change within a stream, so the decoder gets the same limit as the check above.
    codec->max_pixels = kMaxPixels;
    codec->thread_count = type == AVMEDIA_TYPE_VIDEO ? 4 : 1;
    if (result >= 0) result = avcodec_open2(codec, decoder, nullptr);
    if (result < 0) {
        avcodec_free_context(&codec);
        error = Concat("can't be decoded (", ReasonOf(result), ")");
        return false;
    }
    track.codec = codec;
    track.frame = av_frame_alloc();
    track.index = index;
    return true;
}

MediaFile::~MediaFile() {
    for (Track* track : {&pictures, &sound}) {
        Forget(*track);
        avcodec_free_context(&track->codec);
        av_frame_free(&track->frame);
    }
    avformat_close_input(&file_);
    // Closing the file leaves a reader supplied from outside alone, so it is freed here, after the
    // last possible use. The buffer is taken from the reader because FFmpeg may have replaced the
    // one first allocated.
    if (reader_) {
        delete static_cast<MemoryReader*>(reader_->opaque);
        av_freep(&reader_->buffer);
        avio_context_free(&reader_);
    }
}

const AVFrame* MediaFile::Next(Track& track) {
    if (!track) return nullptr;
    // One packet may give no frame or several, so frames are fetched until the decoder asks for
    // more input, and only then is a packet sent. Once the drained decoder reports its end, the
    // result is no longer EAGAIN and the loop stops.
    while (true) {
        int result = avcodec_receive_frame(track.codec, track.frame);
        if (result >= 0) return track.frame;
        if (result != AVERROR(EAGAIN)) return nullptr;
        AVPacket* packet = NextPacket(track);
        result = avcodec_send_packet(track.codec, packet);  // none: the decoder gives what it still holds
        // A damaged packet is noted but doesn't end the track; the loop goes on with the next one.
        if (result < 0 && result != AVERROR_EOF && problem_.empty()) problem_ = ReasonOf(result);
        av_packet_free(&packet);
    }
}

AVPacket* MediaFile::NextPacket(Track& track) {
    // Reads until this track has a packet. When sound is wanted and three picture packets come
    // first, those three wait in the queue of pictures.
    while (track.waiting.empty()) {
        if (atEnd_) return nullptr;
        AVPacket* packet = av_packet_alloc();
        const int result = av_read_frame(file_, packet);
        Track* owner = packet->stream_index == pictures.index ? &pictures
                       : packet->stream_index == sound.index  ? &sound
                                                              : nullptr;
        if (result >= 0 && owner) {
            owner->waiting.push_back(packet);
            waitingBytes_ += size_t(packet->size);
        } else {
            av_packet_free(&packet);
        }
        if (result >= 0 && waitingBytes_ <= kMaxWaitingBytes) continue;
        // Reached at the end of the file, on a read error or when the queues exceed their limit.
        // Packets already waiting are still handed out; after them both tracks get none.
        atEnd_ = true;
        if (!problem_.empty()) continue;
        if (result >= 0) problem_ = "pictures and sound lie too far apart";
        if (result < 0 && result != AVERROR_EOF) problem_ = ReasonOf(result);
    }
    // From here the caller owns the packet and must free it.
    AVPacket* packet = track.waiting.front();
    track.waiting.pop_front();
    waitingBytes_ -= size_t(packet->size);
    return packet;
}

void MediaFile::Forget(Track& track) {
    for (AVPacket* packet : track.waiting) {
        waitingBytes_ -= size_t(packet->size);
        av_packet_free(&packet);
    }
    // Freeing nulled only the loop's copies, so the queue holds dead pointers until it is cleared.
    track.waiting.clear();
}

bool MediaFile::Seek(double seconds) {
    const int64_t start = file_->start_time == AV_NOPTS_VALUE ? 0 : file_->start_time;
    // Callers count from 0, but a file may start later: with a start of 1.5 s, second 2 becomes
    // 3500000 microseconds.
    const int64_t to = start + int64_t(seconds * AV_TIME_BASE);
    // The target is also the upper limit, so reading resumes at or before it and can decode
    // forward. If this fails, an ordinary backward seek is tried, then the first byte of the file.
    int result = avformat_seek_file(file_, -1, INT64_MIN, to, to, 0);
    if (result < 0) result = av_seek_frame(file_, -1, to, AVSEEK_FLAG_BACKWARD);
    if (result < 0) result = av_seek_frame(file_, -1, 0, AVSEEK_FLAG_BYTE);
    for (Track* track : {&pictures, &sound}) {
        Forget(*track);
        // Drops frames from the old position, and lets a decoder that was drained at the end
        // accept packets again.
        if (*track) avcodec_flush_buffers(track->codec);
    }
    // Clearing this lets NextPacket read on after an earlier end. If all three attempts failed,
    // the queues are empty and both tracks are at their end.
    atEnd_ = result < 0;
    return !atEnd_;
}

double MediaFile::TimeOf(const Track& track) const {
    const int64_t time = track.frame->best_effort_timestamp;
    if (time == AV_NOPTS_VALUE) return -1;
    const double start = file_->start_time == AV_NOPTS_VALUE ? 0 : double(file_->start_time) / AV_TIME_BASE;
    // A time of 135000 in units of 1/90000 s with a start of 0.5 s gives 1.0. Times before the
    // start become 0, since a negative result means that there is no time.
    return std::max(0.0, double(time) * av_q2d(file_->streams[track.index]->time_base) - start);
}

double MediaFile::Length() const {
    return file_->duration == AV_NOPTS_VALUE ? 0 : std::max(0.0, double(file_->duration) / AV_TIME_BASE);
}

double MediaFile::FrameRate() const {
    // Needs an open picture track, whose index picks the stream.
    const AVRational rate = av_guess_frame_rate(file_, file_->streams[pictures.index], nullptr);
    // 25 stands in for a missing rate, and the limits keep the time per picture between 1/240 s
    // and 10 s.
    const double perSecond = rate.num > 0 && rate.den > 0 ? av_q2d(rate) : 25;
    return std::clamp(perSecond, 0.1, 240.0);
}
