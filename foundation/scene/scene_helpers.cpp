/*
 * Small components that each connect one object to its surroundings: text to object names, a
 * camera to the screen's shape, an image to a texture. They look up their partners in OnStart, and
 * two of them switch themselves off when a partner is missing.
 */
#include "foundation/scene/scene_helpers.h"

#include "engine/platform/device.h"
#include "engine/platform/input.h"
#include "foundation/scene/reference_manager.h"

REGISTER_COMPONENT(WriteNamesInText, METHOD(NamePlates), OPEN_TO_CONTENT);
REGISTER_COMPONENT(KeepCameraConstantAspectRatio, FIELD(aspect), OPEN_TO_CONTENT);
REGISTER_COMPONENT(CallButtonOnAndroidBackButton, OPEN_TO_CONTENT);
REGISTER_COMPONENT(RTtoSprite, FIELD(renderTexture), FIELD(targetImage), FIELD(reference), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SetCanvasGroupAlpha, FIELD(canvasGroup), FIELD(valueOn), FIELD(valueOff), OPEN_TO_CONTENT);

void WriteNamesInText::NamePlates() {
    for (TextGraphic* label : object->GetAllBelow<TextGraphic>()) label->SetText(label->object->Name());
}

void KeepCameraConstantAspectRatio::OnStart() {
    myCam = Get<Camera>();
    if (myCam) return;
    LogError("Improperly set up KeepCameraConstantAspectRatio");
    SetEnabled(false);
}

void KeepCameraConstantAspectRatio::OnUpdate() {
    const Vec2 screen(Input().screenSize);
    // A screen without width would make the division below meaningless.
    if (!myCam || screen.x <= 0) return;
    // The viewport is in shares of the screen. With aspect 1.5 on 1600 by 800 the width becomes
    // 1.5 * 800 / 1600 = 0.75.
    myCam->viewport.max.x = myCam->viewport.min.x + aspect * screen.y / screen.x;
}

void CallButtonOnAndroidBackButton::OnStart() {
    myBtn = Get<Button>();
    if (!myBtn || RunningPlatform() != Platform::Android) SetEnabled(false);
}

void RTtoSprite::OnStart() {
    if (!targetImage) {
        // The id is only a fallback; an image set directly wins.
        const SceneObject* found = ReferenceManager::GetReference(reference);
        if (found) targetImage = found->Get<RawImage>();
    }
    if (targetImage) targetImage->SetTexture(renderTexture);
}

void SetCanvasGroupAlpha::SetAlpha(float alpha) {
    if (canvasGroup) canvasGroup->SetAlpha(alpha);
}
