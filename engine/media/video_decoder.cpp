/*
 * Decodes a video on a thread of its own, a little ahead of what is heard and seen. The player's
 * calls leave their wishes under lock_ and wake the thread, which queues pictures with their start
 * times and appends sound to the stream. The sound's clock decides which picture is due. It runs
 * on when the clip loops, so rounds lie one after another on it, and Time() folds it back into the
 * clip.
 */
#include "engine/media/video_decoder.h"

#include <algorithm>
#include <atomic>
#include <cmath>

#include "engine/core/log.h"
#include "engine/media/sound_output.h"

static constexpr double kSoundAhead = 0.25;
static constexpr size_t kPicturesAhead = 8;
static constexpr size_t kBytesAhead = 160 << 20;

// thread_ is the last member, so all that Work uses exists before it starts.
VideoDecoder::VideoDecoder(std::shared_ptr<const VideoClip> clip) : clip_(std::move(clip)), thread_([this] { Work(); }) {}

VideoDecoder::~VideoDecoder() {
    sound_->Pause();
    {
        const std::lock_guard guard(lock_);
        // Set under the lock, or the thread could miss the wake between its check and its wait.
        ending_ = true;
    }
    wake_.notify_all();
    thread_.join();
}

// ---- for the player ----

void VideoDecoder::Play() {
    if (HasEnded()) SetTime(0);
    sound_->Play();
    wake_.notify_all();
}

void VideoDecoder::Pause() { sound_->Pause(); }

void VideoDecoder::SetTime(double seconds) {
    if (!std::isfinite(seconds)) return;
    seconds = std::max(seconds, 0.0);
    if (clip_->length > 0) seconds = std::min(seconds, clip_->length);
    {
        // Wish, queue and sound change under one lock. The decoding methods look at seekTo_ under
        // it before they deliver, and so throw away what they decoded for the old place.
        const std::lock_guard guard(lock_);
        seekTo_ = seconds;
        pictures_.clear();
        complete_ = false;
        sound_->Restart(seconds);
    }
    wake_.notify_all();
}

void VideoDecoder::SetLoop(bool loop) {
    {
        const std::lock_guard guard(lock_);
        if (loop == loop_) return;
        loop_ = loop;
        // The thread may have finished, or be a round ahead of what is heard. What it decoded then
        // rests on the old setting, and a seek to the current time makes it anew.
        const bool decodedPastEnd = complete_ || sound_->Time() < roundStart_;
        if (!decodedPastEnd || seekTo_ || sound_->HasEnded()) return;
    }
    // Outside the block, since both calls take lock_ themselves.
    SetTime(Time());
}

bool VideoDecoder::HasFailed() const {
    const std::lock_guard guard(lock_);
    return failed_;
}

double VideoDecoder::Time() const {
    const std::lock_guard guard(lock_);
    const double time = sound_->Time();
    // With rounds of 2 s, a clock at 4.25 tells 0.25.
    return roundLength_ > 0 && time >= roundLength_ ? std::fmod(time, roundLength_) : time;
}

std::shared_ptr<const Picture> VideoDecoder::Show(float seconds) {
    const std::lock_guard guard(lock_);
    // The sound's clock moves in steps; the eye wants an even one.
    const double now = std::max(sound_->Time() - SoundDelay(), 0.0);
    shown_ += seconds;
    // A small drift is closed by a tenth per call, 1.00 against 1.02 giving 1.002; beyond 0.04 s,
    // as after a seek, it jumps.
    shown_ = std::abs(now - shown_) > 0.04 ? now : shown_ + (now - shown_) * 0.1;
    if (DropLate(shown_)) wake_.notify_all();
    return pictures_.empty() ? nullptr : pictures_.front().picture;
}

// Call with lock_ held. The front picture goes once its successor is due, so the last one stays.
bool VideoDecoder::DropLate(double now) {
    const size_t before = pictures_.size();
    while (pictures_.size() > 1 && pictures_[1].start <= now + 1e-4) pictures_.pop_front();
    return pictures_.size() < before;
}

// ---- the thread ----

void VideoDecoder::Work() {
    std::string error;
    file_ = MediaFile::Open(clip_->input, MediaKind::Video, error);
    if (!file_) {
        LogError(error);
        const std::lock_guard guard(lock_);
        failed_ = true;
        return sound_->SetComplete();
    }
    soundDone_ = !file_->sound;
    while (WaitForWork()) {
        std::optional<double> seekTo;
        {
            const std::lock_guard guard(lock_);
            seekTo.swap(seekTo_);
        }
        if (seekTo) {
            SeekTo(*seekTo);
        } else if (NeedsFirstPicture()) {
            DecodePicture();  // before any sound, so that both begin together
        } else if (HasSoundLeft() && sound_->WaitingSeconds() < kSoundAhead) {
            // Sound comes before further pictures, because the clock depends on it.
            DecodeSound();
        } else if (picturesDone_) {
            EndRound();
        } else {
            DecodePicture();
        }
    }
}

bool VideoDecoder::NeedsFirstPicture() const {
    const std::lock_guard guard(lock_);
    return pictures_.empty() && !picturesDone_;
}

// Pictures without sound count as silence.
bool VideoDecoder::HasSoundLeft() const { return !soundDone_ || soundEnd_ < picturesEnd_ - 0.001; }

bool VideoDecoder::WantsPicture() const {
    const size_t bytes = size_t(clip_->width) * size_t(clip_->height) * 4;
    // Full HD takes about 8.3 MB a picture and gets all 8; 3840 x 2160 takes 33 MB and gets 5. Two
    // are the least, as DropLate needs a successor to let one go.
    return pictures_.size() < std::clamp(kBytesAhead / bytes, size_t(2), kPicturesAhead);
}

bool VideoDecoder::WaitForWork() {
    std::unique_lock guard(lock_);
    while (!ending_ && !seekTo_) {
        DropLate(sound_->Time() - 0.2);  // in case nobody looks
        if (!complete_) {
            if (HasSoundLeft() && sound_->WaitingSeconds() < kSoundAhead) return true;
            if (picturesDone_ ? !HasSoundLeft() : WantsPicture()) return true;
        }
        if (sound_->IsPlaying() && !complete_) {
            // Playing uses up sound without waking this thread, so it looks again by itself.
            wake_.wait_for(guard, std::chrono::milliseconds(15));
        } else {
            wake_.wait(guard);
        }
    }
    return !ending_;
}

void VideoDecoder::SeekTo(double seconds) {
    if (!file_->Seek(seconds)) LogWarning(clip_->input.name, ": can't be played from another place");
    // Seek may land before the wanted time. At 10 pictures a second and 0.35, those ending at 0.1
    // to 0.3 are skipped and the one from 0.3 is kept.
    soundEnd_ = picturesEnd_ = skipTo_ = seconds;
    soundDone_ = !file_->sound;
    picturesDone_ = false;
    const std::lock_guard guard(lock_);
    roundStart_ = 0;
}

void VideoDecoder::DecodeSound() {
    std::vector<int16_t> samples;
    double gap = std::min(picturesEnd_ - soundEnd_, kSoundAhead);
    if (!soundDone_) {
        const AVFrame* frame = file_->Next(file_->sound);
        soundDone_ = !frame || !samples_.Append(*frame, samples);
        if (soundDone_) return;
        const double time = file_->TimeOf(file_->sound);
        // Where this frame belongs, against the end of the sound so far: a positive gap is filled
        // with silence, a negative one cut from the frame's start. After a seek this drops the
        // sound before the wanted place. Without a time, the frame just follows on.
        gap = time < 0 ? 0 : time + roundStart_ - soundEnd_;
        if (std::abs(gap) < 0.02) gap = 0;
    }
    const auto silence = size_t(std::clamp(gap, 0.0, 10.0) * SoundMixer::kRate);
    const size_t early = std::min(size_t(std::clamp(-gap, 0.0, 1000.0) * SoundMixer::kRate), samples.size() / 2);
    const size_t frames = samples.size() / 2 - early;

    const std::lock_guard guard(lock_);
    if (seekTo_) return;
    sound_->AppendSilence(silence);
    sound_->Append(samples.data() + 2 * early, frames);
    // Counted from what was appended, not from the file's times, so that it keeps step with the
    // stream.
    soundEnd_ += double(silence + frames) / SoundMixer::kRate;
}

void VideoDecoder::DecodePicture() {
    const AVFrame* frame = file_->Next(file_->pictures);
    picturesDone_ = !frame;
    if (!frame) return;
    const double time = file_->TimeOf(file_->pictures);
    const double start = time < 0 ? picturesEnd_ : time + roundStart_;
    const double end = start + 1 / clip_->frameRate;
    if (end <= skipTo_ + 1e-6) return;
    auto picture = FreePicture();
    if (!converter_.Convert(*frame, *picture)) return;

    const std::lock_guard guard(lock_);
    if (seekTo_) return;
    pictures_.push_back({start, std::move(picture)});
    picturesEnd_ = std::max(picturesEnd_, end);
}

void VideoDecoder::EndRound() {
    const double end = std::max(soundEnd_, picturesEnd_);
    const double length = end - roundStart_;
    TellDamage(length);
    {
        const std::lock_guard guard(lock_);
        if (seekTo_) return;
        // A round without length would repeat for ever. This also ends the loop when the file
        // couldn't be wound back below: both tracks then count as done, and the next round is
        // empty.
        if (!loop_ || length <= 0) {
            complete_ = true;
            return sound_->SetComplete();
        }
        roundLength_ = length;
        roundStart_ = end;
    }
    soundEnd_ = picturesEnd_ = end;
    picturesDone_ = !file_->Seek(0);
    soundDone_ = picturesDone_ || !file_->sound;
}

void VideoDecoder::TellDamage(double length) {
    const std::string& problem = file_->Problem();
    // For a clip of 2 s this means less than 1.7 s; a length of 0, unknown, never counts as cut
    // off.
    const bool cutOff = length < clip_->length * 0.9 - 0.1;
    if (told_ || (!cutOff && problem.empty())) return;
    told_ = true;
    LogError(clip_->input.name, ": ", cutOff ? Concat("cut off after ", FormatNumber(float(length), 1), " of ",
                                                      FormatNumber(float(clip_->length), 1), " seconds")
                                             : problem);
}

// One that nobody looks at any more.
std::shared_ptr<Picture> VideoDecoder::FreePicture() {
    for (const auto& picture : pool_) {
        // One owner is the pool itself, so neither the queue nor the player holds it. The count
        // alone orders nothing between threads; the fence makes the other's last reads come before
        // the new pixels.
        if (picture.use_count() > 1) continue;
        std::atomic_thread_fence(std::memory_order_acquire);
        return picture;
    }
    pool_.push_back(std::make_shared<Picture>(clip_->width, clip_->height));
    return pool_.back();
}
