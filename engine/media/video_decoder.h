#pragma once
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>

#include "engine/media/media_convert.h"
#include "engine/media/sound_stream.h"
#include "engine/media/video_clip.h"

// Plays a video: its pictures are decoded ahead on a thread, its sound runs through the mixer and leads the pictures.
// It opens the file by itself and stands at its beginning.
class VideoDecoder {
public:
    explicit VideoDecoder(std::shared_ptr<const VideoClip> clip);
    ~VideoDecoder();

    void Play();  // after the end from the beginning
    void Pause();
    void SetTime(double seconds);
    void SetLoop(bool loop);
    bool IsPlaying() const { return sound_->IsPlaying(); }
    bool HasEnded() const { return sound_->HasEnded(); }
    bool HasFailed() const;
    double Time() const;  // in seconds of the clip
    Voice& Sound() { return *sound_; }

    // The picture to show so many seconds after the one asked for last; none before the first is decoded.
    std::shared_ptr<const Picture> Show(float seconds);

private:
    struct Decoded {
        double start;  // on the clock of the sound, which goes on when the clip starts over
        std::shared_ptr<Picture> picture;
    };

    void Work();
    bool WaitForWork();
    bool NeedsFirstPicture() const;
    bool HasSoundLeft() const;
    bool WantsPicture() const;
    bool DropLate(double now);
    void SeekTo(double seconds);
    void DecodeSound();
    void DecodePicture();
    void EndRound();
    void TellDamage(double length);
    std::shared_ptr<Picture> FreePicture();

    const std::shared_ptr<const VideoClip> clip_;
    const std::shared_ptr<SoundStream> sound_ = std::make_shared<SoundStream>();
    double shown_ = 0;  // the time the eye is at

    mutable std::mutex lock_;
    std::condition_variable wake_;
    std::deque<Decoded> pictures_;
    std::optional<double> seekTo_;
    bool loop_ = false;
    bool ending_ = false;
    bool failed_ = false;
    double roundStart_ = 0;   // of the round being decoded, on the sound's clock
    double roundLength_ = 0;  // known once the clip has been decoded to its end
    bool complete_ = false;   // decoded to the end, and no further round

    // The thread's own:
    std::unique_ptr<MediaFile> file_;
    SampleConverter samples_{SoundMixer::kRate, 2};
    PictureConverter converter_;
    std::vector<std::shared_ptr<Picture>> pool_;
    double soundEnd_ = 0, picturesEnd_ = 0;  // decoded so far
    double skipTo_ = 0;
    bool soundDone_ = false, picturesDone_ = false;
    bool told_ = false;  // about damage

    std::thread thread_;
};
