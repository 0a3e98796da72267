#pragma once
#include <string>
#include <vector>

#include "engine/render/renderer.h"

// One instruction that changes a material, written as texts by whoever makes the scene:
//   Panner      scrolls a picture        "x", "y" or "xy"; property; how far
//   SetAlpha    changes an opacity       "add", "multiply", "subtract", "divide" or "setto"; property; number
//   SetColor    changes red, green, blue  the same; property; three numbers
//   SetTexture  shows another picture    which one of `textures`; property
struct TextureParameter {
    enum class Instruction { Panner, SetAlpha, SetColor, SetTexture };

    Instruction instruction = Instruction::Panner;
    std::string input1 = "Axis", input2 = "_Property", input3 = "firstValue", input4, input5;
    std::vector<std::shared_ptr<Texture>> textures;

    bool Execute(Material& material) const;  // false for a number that can't be read: nothing is changed

private:
    bool MovePicture(Material& material) const;
    bool ChangeAlpha(Material& material) const;
    bool ChangeColor(Material& material) const;
    bool ChangePicture(Material& material) const;
    bool HasInputs(const char* missingFirst, const char* missingSecond) const;
};
ENUM_NAMES(TextureParameter::Instruction, Panner, SetAlpha, SetColor, SetTexture)

// Runs its instructions again and again on a copy of an object's material.
class TextureEffects : public Component {
public:
    std::vector<TextureParameter> functions;
    Ref<SceneObject> target;
    bool isFramed = false;      // at FramesPerSecond, else every 0.03 s
    float FramesPerSecond = 0;

    void TextureAnimation();
    void Reload() { OnStart(); }
    void TargetSelf() { target = object; }

    void OnStart() override;

private:
    std::shared_ptr<Material> appliedMaterial;
};
