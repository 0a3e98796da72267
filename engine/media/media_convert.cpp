/*
 * Converts decoded FFmpeg frames into interleaved 16-bit samples and RGBA pictures. Each converter
 * keeps its FFmpeg context from call to call and replaces it when the source format changes, so
 * one object can follow a whole stream.
 */
#include "engine/media/media_convert.h"

#include <algorithm>
#include <cstring>

extern "C" {
#include <libavutil/frame.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

static constexpr int kMaxRate = 768000;

SampleConverter::~SampleConverter() { swr_free(&converter_); }

bool SampleConverter::Append(const AVFrame& frame, std::vector<int16_t>& samples) {
    const AVChannelLayout& layout = frame.ch_layout;
    if (frame.sample_rate <= 0 || frame.sample_rate > kMaxRate || layout.nb_channels <= 0) return false;
    // The first frame settles an open rate. If it has 44100 and a later one 48000, the later one
    // is resampled to 44100.
    if (rate == 0) rate = frame.sample_rate;
    if (frame.sample_rate != fromRate_ || frame.format != fromFormat_ || layout.nb_channels != fromChannels_) {
        fromRate_ = frame.sample_rate;
        fromFormat_ = frame.format;
        fromChannels_ = layout.nb_channels;
        AVChannelLayout from, to;
        // Such a layout carries just a channel count, so the usual speaker order for that count is
        // assumed.
        if (layout.order == AV_CHANNEL_ORDER_UNSPEC) {
            av_channel_layout_default(&from, fromChannels_);
        } else if (av_channel_layout_copy(&from, &layout) < 0) {
            return false;
        }
        av_channel_layout_default(&to, channels);
        swr_free(&converter_);
        const int result = swr_alloc_set_opts2(&converter_, &to, AV_SAMPLE_FMT_S16, rate, &from,
                                               AVSampleFormat(fromFormat_), fromRate_, 0, nullptr);
        av_channel_layout_uninit(&from);
        // Freeing also nulls the pointer, so further frames of this format fail at the next check
        // without another set-up.
        if (result < 0 || swr_init(converter_) < 0) swr_free(&converter_);
    }
    if (!converter_) return false;
    // An upper bound that counts samples still held in the resampler, per channel. In stereo, room
    // for 1200 adds 2400 values; if 1114 are made, 2228 of them stay. A failed conversion brings
    // the vector back to its former length.
    const int room = swr_get_out_samples(converter_, frame.nb_samples);
    if (room < 0) return false;
    const size_t before = samples.size();
    samples.resize(before + size_t(room) * size_t(channels));
    uint8_t* to = reinterpret_cast<uint8_t*>(samples.data() + before);
    const int made = swr_convert(converter_, &to, room, const_cast<const uint8_t**>(frame.extended_data), frame.nb_samples);
    samples.resize(before + size_t(std::max(made, 0)) * size_t(channels));
    return made >= 0;
}

PictureConverter::~PictureConverter() { sws_freeContext(scaler_); }

bool PictureConverter::Convert(const AVFrame& frame, Picture& picture) {
    const int width = picture.width, height = picture.height;
    scaler_ = sws_getCachedContext(scaler_, frame.width, frame.height, AVPixelFormat(frame.format), width, height,
                                   AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    if (!scaler_) return false;
    // Untagged frames are judged by height: 1080 rows count as BT.709, 576 as BT.601.
    const bool isHd = frame.colorspace == AVCOL_SPC_UNSPECIFIED ? frame.height >= 720 : frame.colorspace == AVCOL_SPC_BT709;
    const int* colors = sws_getCoefficients(isHd ? SWS_CS_ITU709 : SWS_CS_ITU601);
    // Set on every call, since the cached context isn't chosen by these values. The output is full
    // range, and 1 << 16 is 1.0 in fixed point, leaving contrast and saturation as they are.
    sws_setColorspaceDetails(scaler_, colors, frame.color_range == AVCOL_RANGE_JPEG, colors, 1, 0, 1 << 16, 1 << 16);

    // The scaler may write some pixels past the end of a row.
    const size_t rowBytes = size_t(width) * 4, stride = (rowBytes + 127) / 64 * 64;
    // The stride leaves 64 to 127 spare bytes per row: a width of 100 takes 400 bytes and gets
    // 512.
    rows_.resize(stride * size_t(height));
    uint8_t* to[] = {rows_.data()};
    const int strides[] = {int(stride)};
    if (sws_scale(scaler_, frame.data, frame.linesize, 0, frame.height, to, strides) != height) return false;
    // Rows are copied one by one to drop the spare bytes and turn the picture over: of 480 rows,
    // the first lands in row 479.
    for (int y = 0; y < height; ++y) std::memcpy(picture.At(0, height - 1 - y), &rows_[stride * size_t(y)], rowBytes);
    return true;
}
