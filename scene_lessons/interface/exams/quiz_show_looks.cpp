/*
 * Keeps looks in step with other elements: colours with a toggle, sizes with a reference or the
 * screen, a text and a fill with a slider or scroll view. Apart from InvertToggleValue, which acts
 * when called, these components listen to no events but read their source in OnUpdate and write
 * the result. OnStart finds the elements on the own object, and two of the components switch
 * themselves off where something needed is missing. Both size components get their numbers from
 * WantedSize.
 */
#include "scene_lessons/interface/exams/quiz_show_looks.h"

#include <cmath>

#include "engine/ui/canvas.h"

REGISTER_COMPONENT(ChangeColorBasedOnToggle, FIELD(myToggle), FIELD(disabled), FIELD(activeColor), FIELD(inactiveColor), FIELD(myText), FIELD(myImage));
REGISTER_COMPONENT(CopyReferenceSize, FIELD(myTransform), FIELD(reference), FIELD(setReferenceWidth), FIELD(setReferenceHeight),
                   FIELD(useScreenWidthPercentage), FIELD(useScreenHeightPercentage));
REGISTER_COMPONENT(CopyReferenceSizeToLayout, FIELD(myElement), FIELD(reference), FIELD(setReferenceWidth), FIELD(setReferenceHeight),
                   FIELD(preferredHeightInScreenPercentage), FIELD(preferredWidthInScreenPercentage));
REGISTER_COMPONENT(InvertToggleValue, FIELD(myToggle), METHOD(InvertToggle));
REGISTER_COMPONENT(SetTextToSliderValue, FIELD(myText), FIELD(mySlider), FIELD(myScroll), FIELD(termination), FIELD(fillImage));

// ---- colours ----

void ChangeColorBasedOnToggle::OnStart() {
    if (!myText) myText = Get<TextGraphic>();
    if (!myImage) myImage = Get<Image>();
    if (myToggle && (myText || myImage)) return;
    LogWarning("Imporperly setup ChangeColorBasedOnToggle, put on a text/image element and inject the toggle");
    SetEnabled(false);
}

void ChangeColorBasedOnToggle::OnUpdate() {
    if (!myToggle) return;
    // Being unusable comes first: a toggle that is on but not interactable gets the disabled
    // colour.
    const Color color = !myToggle->Interactable() ? disabled : myToggle->IsOn() ? activeColor : inactiveColor;
    if (myText) myText->SetColor(color);
    if (myImage) myImage->SetColor(color);
}

// ---- sizes ----

// In units of the canvas. Below 0 where nothing is asked for.
static Vec2 WantedSize(const SceneObject& object, const RectTransform* reference, bool width, bool height, Vec2 shares) {
    // A reference rules out the shares, even for an axis it isn't asked for, which gets -1 and is
    // left alone.
    if (reference) return {width ? reference->Width() : -1, height ? reference->Height() : -1};
    // Pixels become canvas units: 1920 pixels at a scale of 2 are 960 units, and a share of 0.5
    // gives 480.
    const Vec2 screen = InterfaceScreenSize() / CanvasScaleOf(object);
    return {shares.x >= 0 ? shares.x * screen.x : -1, shares.y >= 0 ? shares.y * screen.y : -1};
}

// The cast isn't tested, so this component belongs on objects whose transform is a RectTransform.
void CopyReferenceSize::OnStart() { myTransform = static_cast<RectTransform*>(transform); }

void CopyReferenceSize::OnUpdate() {
    const Vec2 size = WantedSize(*object, reference, setReferenceWidth, setReferenceHeight, {useScreenWidthPercentage, useScreenHeightPercentage});
    for (const int axis : {1, 0}) {
        // Written only when it differs, so a size that has settled isn't set again each frame.
        if (size[axis] >= 0 && myTransform->Size()[axis] != size[axis]) myTransform->SetLength(axis, size[axis]);
    }
}

void CopyReferenceSizeToLayout::OnStart() {
    myElement = Get<LayoutElement>();
    if (myElement) return;
    LogWarning("Improperly set up SetPreferredSize for ", object->Name());
    // OnUpdate uses myElement without a test and must not run without one.
    SetEnabled(false);
}

void CopyReferenceSizeToLayout::OnUpdate() {
    const Vec2 size = WantedSize(*object, reference, setReferenceWidth, setReferenceHeight, {preferredWidthInScreenPercentage, preferredHeightInScreenPercentage});
    if (size.y >= 0) myElement->SetPreferredHeight(size.y);
    if (size.x >= 0) myElement->SetPreferredWidth(size.x);
}

// ---- values ----

void InvertToggleValue::OnStart() {
    if (!myToggle) myToggle = Get<Toggle>();
}

void InvertToggleValue::InvertToggle() {
    if (myToggle && myToggle->Interactable()) myToggle->Switch();
}

void SetTextToSliderValue::OnStart() {
    if (!myText) myText = Get<TextGraphic>();
}

void SetTextToSliderValue::Show(float value) {
    // Rounds to whole percents: 0.666 shows 67, where cutting off would show 66.
    if (myText) myText->SetText(Concat(int(std::lround(value * 100)), termination));
    if (fillImage) fillImage->SetFillAmount(value);
}

void SetTextToSliderValue::OnUpdate() {
    if (mySlider) Show(mySlider->Value());
    // With both sources set, the scroll view is shown last and wins.
    if (myScroll) Show(myScroll->Value());
}
