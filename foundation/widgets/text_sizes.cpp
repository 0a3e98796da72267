/*
 * Works out letter sizes from a height, a slider or the smallest label of a group, and fits an
 * input field to its text. The first two kinds write whole sizes into labels when they are called
 * or when a watched value changes. The group runs in stages: enabling hides the texts, a routine
 * finds the smallest and shows them again, and updates then copy its size to the others until
 * disabling undoes it. The field compares its preferred size with the last one in each update.
 */
#include "foundation/widgets/text_sizes.h"

#include <algorithm>
#include <utility>

#include "engine/platform/input.h"

REGISTER_COMPONENT(CopyFontSize, FIELD(referenceHeight), FIELD(maxSize), FIELD(multiply), METHOD(CalculateSize), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCFontSize, FIELD(screenPerc), FIELD(verbose), METHOD(SetSize), OPEN_TO_CONTENT);
REGISTER_COMPONENT(TextSizeSetter, FIELD(toChangeSize), FIELD(toPrintSize), FIELD(targetSlider), FIELD(baseSize), FIELD(multiplier),
                   METHOD(SetSize), METHOD(SetStartSize), OPEN_TO_CONTENT);
REGISTER_COMPONENT(EnsureSameSizeOnText, FIELD(texts), FIELD(originalMax), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ResizeTextInputToTextArea, FIELD(minSize), OPEN_TO_CONTENT);

// ---- shares of a height ----

void CopyFontSize::CalculateSize() {
    if (!myText) myText = Get<Label>();
    if (!myText) {
        LogInfo("Improper setup of CopyFontSize on ", object->Name());
        SetEnabled(false);
        return;
    }
    const int size = int(multiply * (referenceHeight ? referenceHeight->Height() : float(Input().screenSize.y)));
    // A maxSize of 0 or less means no cap.
    myText->SetFontSize(float(maxSize > 0 ? std::min(size, maxSize) : size));
}

void MCFontSize::OnStart() {
    myText = Get<Label>();
    if (myText) return SetSize();
    LogError("No text component for MCFontSize.");
    SetEnabled(false);
}

void MCFontSize::OnUpdate() {
    // A new screen height alone is not noticed; it takes effect with the next change of screenPerc
    // or call of SetSize.
    if (screenPerc != lastSize) SetSize();
}

void MCFontSize::SetSize() {
    if (!myText) return;
    const int size = int(screenPerc * float(Input().screenSize.y));
    myText->SetFontSize(float(size));
    lastSize = screenPerc;
    if (verbose) LogInfo("Setting size of ", object->Name(), " to ", screenPerc, "%, or ", size, "pts");
}

// ---- by a slider ----

void TextSizeSetter::SetSize(float size) {
    currSize = size;
    // The fraction is dropped for the letters but kept in currSize: with a multiplier of 2, a size
    // of 2.7 adds 5.
    const int letters = baseSize + int(float(multiplier) * size);
    for (const auto& label : toChangeSize) {
        if (label) label->SetFontSize(float(letters));
    }
    for (const auto& label : toPrintSize) {
        if (label) label->SetText(Concat(letters));
    }
}

void TextSizeSetter::SetStartSize(float size) {
    // SetSize is not called here, so without a slider nothing changes.
    if (targetSlider) targetSlider->SetValue(size);
}

// ---- one size for all ----

void EnsureSameSizeOnText::OnEnable() {
    for (const auto& text : texts) {
        // Empty entries get a colour too, so that the indices of both lists stay in step.
        initialColors.push_back(text ? text->GetColor() : Color());
        if (text) text->SetColor({0, 0, 0, 0});
    }
    StartRoutine(Measure());
}

Routine EnsureSameSizeOnText::Measure() {
    co_await Frames(2);
    // -1 stays if no active text is found, and OnUpdate then leaves the sizes alone. Despite its
    // name the index ends at the text with the smallest letters, the first one if several are
    // equal.
    indexOfLargerText = -1;
    float smallest = 10000;
    for (int i = 0; i < int(texts.size()); ++i) {
        if (!texts[i] || !texts[i]->object->IsActive() || texts[i]->SizeInUse() >= smallest) continue;
        smallest = texts[i]->SizeInUse();
        indexOfLargerText = i;
    }
    co_await NextFrame();
    ShowTexts();
    initiated = true;
}

void EnsureSameSizeOnText::ShowTexts() {
    // Emptying the list makes a second call harmless: OnDisable after a finished measuring does
    // not overwrite colours set since then, and the next OnEnable starts a new list.
    const std::vector<Color> colors = std::exchange(initialColors, {});
    for (size_t i = 0; i < std::min(colors.size(), texts.size()); ++i) {
        if (texts[i]) texts[i]->SetColor(colors[i]);
    }
}

void EnsureSameSizeOnText::OnUpdate() {
    Label* reference = initiated && indexOfLargerText >= 0 ? texts[indexOfLargerText].Get() : nullptr;
    if (!reference) return;
    for (const auto& text : texts) {
        // The reference is left out so that its own best fit goes on deciding the size.
        if (text && text.Get() != reference) text->SetFontSize(reference->SizeInUse());
    }
}

void EnsureSameSizeOnText::OnDisable() {
    // Stopped first, or the routine could set initiated again on a disabled group.
    StopRoutines();
    ShowTexts();  // hidden while it was measuring
    for (const auto& text : texts) {
        if (text) text->SetFontSize(float(originalMax));
    }
    initiated = false;
}

// ---- a field as large as its text ----

void ResizeTextInputToTextArea::OnUpdate() {
    const auto* field = Get<InputField>();
    if (!field || !field->label) return;
    const Vec2 wish(field->label->PreferredWidth(), field->label->PreferredHeight());
    for (int axis : {0, 1}) {  // a change of both takes two frames: the height follows the new width
        if (wish[axis] == lastPreferred[axis]) continue;
        // When the width changes, the height still comes from an earlier frame; it is compared
        // again in the next update, after the text has had the new width.
        lastPreferred[axis] = wish[axis];
        static_cast<RectTransform*>(transform)->SetSize(glm::max(lastPreferred, minSize));
        return;
    }
}
