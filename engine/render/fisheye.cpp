/*
 * Redraws a camera's picture into another texture through a shader that gets the strength as its
 * first two values. At zero strength, or without the shader, nothing is drawn.
 */
#include "engine/render/fisheye.h"

#include "engine/render/surface.h"

REGISTER_COMPONENT(Fisheye, FIELD(strength), OPEN_TO_CONTENT);

void Fisheye::Apply(Texture& picture, Texture& result) {
    static auto& shader = *new std::shared_ptr<Shader>(Shader::Find("Effects/Fisheye"));
    if (!shader || strength == Vec2(0)) return;
    DrawInto(&result);
    SetClip({});
    shader->Use();
    SetDrawState(shader->State());
    shader->Set(shader->Slot("_Strength"), Vec4(strength, 0, 0));
    shader->Set(shader->Slot("_MainTex"), 0);
    picture.Use(0);
    FillTarget();
}
