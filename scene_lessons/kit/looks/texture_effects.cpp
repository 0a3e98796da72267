/*
 * Changes a copy of a renderer's material by instructions that are written as text. OnStart makes
 * the copy, puts it on the target and has TextureAnimation called repeatedly. Each pass runs the
 * list in order through Execute, which hands over to one method for each kind of instruction.
 * Those methods read the current value from the material and write the new one back, so the
 * effects of "add" or a panner build up from pass to pass. A result of false ends the pass, while
 * mere misuse is logged and skipped.
 */
#include "scene_lessons/kit/looks/texture_effects.h"

#include <cmath>

REGISTER_RECORD(TextureParameter, FIELD(instruction), FIELD(input1), FIELD(input2), FIELD(input3), FIELD(input4), FIELD(input5),
                FIELD(textures), OPEN_TO_CONTENT);
REGISTER_COMPONENT(TextureEffects, FIELD(functions), FIELD(target), FIELD(isFramed), FIELD(FramesPerSecond), METHOD(TextureAnimation),
                   METHOD(Reload), METHOD(TargetSelf), OPEN_TO_CONTENT);

// ---- repetition ----

void TextureEffects::OnStart() {
    auto* renderer = target ? target->Get<Renderer>() : nullptr;
    const Material* own = renderer ? renderer->OwnMaterial() : nullptr;
    if (!own) return LogWarning(object->Path(), ": TextureEffects has no target with a material.");
    // Working on a copy keeps the changes off the material the renderer had before.
    appliedMaterial = own->Copy();
    renderer->SetMaterial(appliedMaterial);
    if (!isFramed) {
        // The call goes by name, so renaming the method means changing this text and its METHOD
        // entry too.
        CallRepeatedly("TextureAnimation", 0, 0.03f);
    } else if (FramesPerSecond > 0) {
        // 33 frames per second give 0.03 s. At 0 or less nothing is repeated, and only calls from
        // elsewhere run the effect.
        CallRepeatedly("TextureAnimation", 0, 0.99f / FramesPerSecond);
    }
}

void TextureEffects::TextureAnimation() {
    auto* renderer = target ? target->Get<Renderer>() : nullptr;
    if (!renderer || !appliedMaterial) return;
    for (const TextureParameter& each : functions) {
        // Later instructions are not tried in this pass, but what earlier ones changed stays
        // changed.
        if (!each.Execute(*appliedMaterial)) break;
    }
    // Puts the copy back if the renderer has come to use another material, or if TargetSelf has
    // chosen a different object since.
    if (renderer->SharedMaterial() != appliedMaterial) renderer->SetMaterial(appliedMaterial);
}

// ---- instructions ----

static constexpr const char* kNoAxis =
    " add the desired axis at Input1 : \"x\" for X axis only, \"y\" for Y axis only, \"xy\" for both,  enter X  on Input3, and Y at "
    "Input4";
static constexpr const char* kNoPicture =
    "no material instruction found in Input2,  try adding the desired command like \"_MainTexture\" and make sure it does exist in "
    "the material";
// A macro because neighbouring string literals are joined at compile time, which would not work
// with a constant pointer.
#define OPERATIONS                                                                                                             \
    " add the desired operation at Input1 : \"add\" to add (+), \"multiply\" to multiply (*), \"subtract\" to subtract (-), " \
    "\"divide\" to subtract (/), \"setto\" to set to the deisred value, "
static constexpr const char* kNoAlphaOperation = OPERATIONS " enter the value  at Input3, ";
static constexpr const char* kNoColorOperation = OPERATIONS "values : r= input3, g=input4, b=input5";
static constexpr const char* kNoColor = " add the desired attribute to Input2 , exemploe \"_MainColor\" ";
static constexpr const char* kNoSlot = " add the equivalent texture array slot to input 1 ";
static constexpr const char* kNoTexture = " add the desired attribute to Input2 , example \"_MainTexture\" ";

// The same fault comes back some thirty times a second.
bool TextureParameter::HasInputs(const char* missingFirst, const char* missingSecond) const {
    // The comma logs first and then yields false as the result.
    if (Trim(input1).empty()) return LogOnce(LogLevel::Warning, missingFirst), false;
    if (Trim(input2).empty()) return LogOnce(LogLevel::Warning, missingSecond), false;
    return true;
}

static std::optional<float> Number(const std::string& text) {
    const auto number = ParseNumber(text);
    if (!number) LogOnce(LogLevel::Error, Concat("TextureParameter: \"", text, "\" is no number."));
    return number;
}

// An unknown operation gives an empty result, which callers take as a sign to leave the material
// alone.
static std::optional<float> Calculate(const std::string& operation, float value, float by) {
    if (operation == "add") return value + by;
    if (operation == "multiply") return value * by;
    if (operation == "subtract") return value - by;
    if (operation == "divide") return value / by;  // by 0: materials refuse it
    if (operation == "setto") return by;
    return {};
}

bool TextureParameter::Execute(Material& material) const {
    switch (instruction) {
        case Instruction::Panner: return MovePicture(material);
        case Instruction::SetAlpha: return ChangeAlpha(material);
        case Instruction::SetColor: return ChangeColor(material);
        case Instruction::SetTexture: return ChangePicture(material);
    }
    return true;
}

bool TextureParameter::MovePicture(Material& material) const {
    // Missing inputs count as handled, so the rest of the list still runs; only an unreadable
    // number or a missing texture stops it.
    if (!HasInputs(kNoAxis, kNoPicture)) return true;
    const std::string axis = ToLowerAscii(Trim(input1));
    if (axis != "x" && axis != "y" && axis != "xy") return LogOnce(LogLevel::Warning, "Invalid Operation"), true;
    // A single axis, x or y, takes its distance from input3. Input4 is read only for "xy", so it
    // may stay empty otherwise.
    const auto first = Number(input3), second = axis == "xy" ? Number(input4) : first;
    if (!first || !second) return false;
    Vec2 offset = material.GetTextureOffset(input2);
    const auto move = [](float& from, float by) {
        from += by;
        // The remainder keeps its sign: 0.9 + 0.3 = 1.2 becomes 0.2, and -0.9 - 0.3 = -1.2 becomes
        // -0.2. Exactly 1 or -1 stays.
        if (std::abs(from) > 1) from = std::fmod(from, 1.f);
    };
    if (axis != "y") move(offset.x, *first);
    if (axis != "x") move(offset.y, *second);
    material.SetTextureOffset(input2, offset);
    return true;
}

bool TextureParameter::ChangeAlpha(Material& material) const {
    if (!HasInputs(kNoAlphaOperation, kNoColor)) return true;
    const auto by = Number(input3);
    if (!by) return false;
    const Color color = material.GetColor(input2);
    const auto alpha = Calculate(ToLowerAscii(Trim(input1)), color.a, *by);
    // Over 1 the opacity starts again from the bottom, so 0.9 + 0.3 gives 0.2, while exactly 1
    // stays opaque. Values below 0 are passed on unchanged.
    if (alpha) material.SetColor(input2, color.WithAlpha(*alpha > 1 ? std::fmod(*alpha, 1.f) : *alpha));
    return true;
}

bool TextureParameter::ChangeColor(Material& material) const {
    if (!HasInputs(kNoColorOperation, kNoColor)) return true;
    // All three numbers are read before anything is written, so one bad text leaves the whole
    // colour as it was.
    const auto red = Number(input3), green = Number(input4), blue = Number(input5);
    if (!red || !green || !blue) return false;
    const std::string operation = ToLowerAscii(Trim(input1));
    const Color color = material.GetColor(input2);
    const auto r = Calculate(operation, color.r, *red), g = Calculate(operation, color.g, *green),
               b = Calculate(operation, color.b, *blue);
    // The three results share one operation, so they are either all there or all empty and testing
    // one is enough.
    if (r) material.SetColor(input2, {*r, *g, *b, color.a});
    return true;
}

bool TextureParameter::ChangePicture(Material& material) const {
    if (!HasInputs(kNoSlot, kNoTexture)) return true;
    const auto slot = ParseInt(input1);
    // Slots count from 0, so with four textures 0 to 3 are valid. An empty list has no valid slot.
    if (!slot || *slot < 0 || *slot >= int(textures.size())) {
        LogOnce(LogLevel::Error, Concat("TextureParameter: there is no texture ", input1, "."));
        return false;
    }
    material.SetTexture(input2, textures[size_t(*slot)]);
    return true;
}
