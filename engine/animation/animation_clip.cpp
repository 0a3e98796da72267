/*
 * Turns the written keys of curves into numbers or texts and works out values between them.
 * Prepare resolves the field of a curve, whose type decides how many numbers a key has and how its
 * text is read; it drops faulty curves, sorts the events and derives a missing length. ValueAt and
 * TextAt index the keys unchecked, so they need a curve with at least one key, which is what
 * Prepare leaves.
 */
#include "engine/animation/animation_clip.h"

#include <algorithm>
#include <cmath>

#include "engine/data/record_asset.h"

REGISTER_RECORD(AnimationCurve, FIELD(object), FIELD(field), FIELD(keys), FIELD(shape), OPEN_TO_CONTENT);
REGISTER_RECORD(ClipEvent, FIELD(time), FIELD(call), FIELD(value), OPEN_TO_CONTENT);
REGISTER_RECORD(AnimationClip, FIELD(length), FIELD(frameRate), FIELD(wrap), FIELD(curves), FIELD(events),
                OPEN_TO_CONTENT);
REGISTER_RECORD_ASSET(AnimationClip);

// ---- where a curve leads ----

int KeyWidth(const FieldPath& path) {
    if (!path.field || path.channel >= 0) return 1;
    // Rotations are written as three angles, whatever the channels of their type.
    return path.field->type == &TypeOf<Quat>() ? 3 : path.field->type->Channels();
}

// ---- keys ----

static bool ReadValue(const FieldPath& path, std::string_view text, std::vector<float>& values) {
    if (!path.field) {
        // Switches become 1 or 0, so they share the number path with other fields.
        const auto truth = ParseTruth(text);
        if (truth) values.push_back(*truth);
        return truth.has_value();
    }
    if (path.channel >= 0) {
        const auto number = ParseNumber(text);
        if (number) values.push_back(*number);
        return number.has_value();
    }
    const ValueType& type = *path.field->type;
    const size_t width = KeyWidth(path), at = values.size();
    if (&type == &TypeOf<Quat>()) {
        values.resize(at + width);
        return ReadFloats(text, &values[at], int(width));
    }
    // The type parses its own text into a temporary value, which must be deleted whether or not
    // the text was good.
    void* value = type.Make();
    const bool good = type.FromText(value, text, nullptr);
    for (size_t i = 0; i < width; ++i) values.push_back(type.Channel(value, int(i)));
    type.Delete(value);
    return good;
}

static bool ReadKeys(AnimationCurve& curve, const FieldPath& path, std::string& error) {
    curve.width = KeyWidth(path);
    // There is nothing between on and off, so the written shape is overruled.
    if (!path.field || path.field->type->kind == ValueType::Kind::Truth) curve.shape = CurveShape::Steps;
    for (std::string_view key : Split(curve.keys, ';')) {
        if (Trim(key).empty()) continue;
        const size_t colon = key.find(':');
        const auto time = ParseNumber(key.substr(0, colon));
        // Equal times are allowed and make a jump: with "1: 0; 1: 5" the value at 1 is 5.
        if (!time || colon == key.npos || (!curve.times.empty() && *time < curve.times.back())) {
            error = Concat("\"", Trim(key), "\" should read \"time: value\", in order of time");
            return false;
        }
        const std::string_view value = Trim(key.substr(colon + 1));
        curve.times.push_back(*time);
        if (!curve.width) {
            curve.texts.emplace_back(value);
        } else if (!ReadValue(path, value, curve.values)) {
            error = Concat("\"", value, "\" is no value for ", curve.field);
            return false;
        }
    }
    if (curve.times.empty()) error = "no keys";
    return !curve.times.empty();
}

void AnimationClip::Prepare(const std::function<void(const std::string&)>& complain) {
    for (AnimationCurve& curve : curves) {
        // Keys filled by an importer or an earlier call stay as they are; reading again would
        // append them twice.
        if (!curve.times.empty()) continue;
        FieldPath path;
        std::string error;
        if (FieldPath::Parse(curve.field, path, error) && ReadKeys(curve, path, error)) continue;
        complain(Concat("curve of ", curve.object.empty() ? "the object" : curve.object, ": ", error));
        // A fault may come after some good keys. Empty times mark the curve for removal below.
        curve.times.clear();
    }
    std::erase_if(curves, [](const AnimationCurve& curve) { return curve.times.empty(); });
    // Events at the same time keep their written order, and the last one is the latest, as the
    // length needs.
    std::ranges::stable_sort(events, {}, &ClipEvent::time);
    if (length > 0) return;
    for (const AnimationCurve& curve : curves) length = std::max(length, curve.times.back());
    if (!events.empty()) length = std::max(length, events.back().time);
}

// ---- values between keys ----

size_t AnimationCurve::KeyBefore(float time) const {
    // A key counts from its own time on: with keys at 0, 0.5 and 1, time 0.5 gives the second.
    // Before the first key the first one holds.
    const auto after = std::ranges::upper_bound(times, time);
    return after == times.begin() ? 0 : size_t(after - times.begin()) - 1;
}

const std::string& AnimationCurve::TextAt(float time) const {
    return texts[KeyBefore(time)];
}

// The slope at a key, flat at its highest and lowest points so that nothing swings beyond what was written.
static float Slope(const AnimationCurve& curve, size_t key, int part) {
    const size_t last = curve.times.size() - 1;
    if (key == 0 || key == last) return 0;
    const auto value = [&](size_t i) { return curve.values[i * curve.width + part]; };
    const float before = value(key) - value(key - 1), after = value(key + 1) - value(key);
    // The value turns round or stands still here.
    if (before * after <= 0) return 0;
    const float left = curve.times[key] - curve.times[key - 1], right = curve.times[key + 1] - curve.times[key];
    if (left <= 0 || right <= 0) return 0;
    const float slopeLeft = before / left, slopeRight = after / right;
    // The harmonic mean leans towards the flatter side: slopes 1 and 3 give 1.5.
    return 2 * slopeLeft * slopeRight / (slopeLeft + slopeRight);
}

void AnimationCurve::ValueAt(float time, float* result) const {
    // From the last key on both keys are the same, so the span is 0 and the last value holds.
    const size_t key = KeyBefore(time), next = std::min(key + 1, times.size() - 1);
    const float span = times[next] - times[key];
    const float share = span > 0 ? Clamp01((time - times[key]) / span) : 0;
    const float* from = &values[key * width];
    const float* to = &values[next * width];
    if (shape == CurveShape::Steps || share == 0) {
        std::copy_n(from, width, result);
        return;
    }
    for (int i = 0; i < width; ++i) {
        if (shape == CurveShape::Linear) {
            result[i] = from[i] + (to[i] - from[i]) * share;
            continue;
        }
        // A cubic Hermite curve. Slopes are per second, hence the factor span. Between two flat
        // keys 0 and 10, a quarter of the way gives 1.5625 where a line gives 2.5.
        const float t = share, t2 = t * t, t3 = t2 * t;
        result[i] = (2 * t3 - 3 * t2 + 1) * from[i] + (t3 - 2 * t2 + t) * span * Slope(*this, key, i) +
                    (3 * t2 - 2 * t3) * to[i] + (t3 - t2) * span * Slope(*this, next, i);
    }
}
