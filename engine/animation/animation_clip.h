#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/field_path.h"

enum class WrapMode { Once, Loop, PingPong, Hold };  // Hold: stays at its end and goes on counting
ENUM_NAMES(WrapMode, Once, Loop, PingPong, Hold)

enum class CurveShape { Smooth, Linear, Steps };
ENUM_NAMES(CurveShape, Smooth, Linear, Steps)

// How one value changes over time. What it moves is named from the animated object on:
//   object="Lid/Knob" field="Transform.rotation" keys="0: 0 0 0; 0.5: 0 90 0"
//   field="Image.color.a"   one part of a value
//   field="Image.enabled"   a component's switch
//   field="active"          the object's own
struct AnimationCurve {
    std::string object;
    std::string field;
    std::string keys;  // "time: value; time: value", values written as in any file
    CurveShape shape = CurveShape::Smooth;

    // ---- read from `keys`, or filled by an importer ----
    std::vector<float> times;
    std::vector<float> values;       // `width` numbers for each key
    std::vector<std::string> texts;  // for fields that aren't numbers: pictures, names
    int width = 0;                   // of a rotation: 3 angles, or 4 for x y z w with neighbours on the shorter way

    void ValueAt(float time, float* result) const;
    const std::string& TextAt(float time) const;

private:
    size_t KeyBefore(float time) const;
};

// Calls a method by name on the animated object when the clip passes the time.
struct ClipEvent {
    float time = 0;
    std::string call;
    std::string value;  // passed to the method, unless empty

    bool operator==(const ClipEvent&) const = default;
};

// Curves and events that animators and clip players share.
class AnimationClip : public Asset {
public:
    float length = 0;  // seconds; as long as its last key where a file doesn't say
    float frameRate = 60;
    WrapMode wrap = WrapMode::Once;
    std::vector<AnimationCurve> curves;
    std::vector<ClipEvent> events;

    // Works out the keys. Tells what is wrong with a curve through `complain`.
    void Prepare(const std::function<void(const std::string&)>& complain);
};

int KeyWidth(const FieldPath& path);  // how many numbers a key has; 0: it is not a number
