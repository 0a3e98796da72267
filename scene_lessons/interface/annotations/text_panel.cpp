/*
 * Opens the texts of an annotation for editing, moves and sizes them, and turns them into a record
 * and back. The widgets hold the state: SaveState reads it from them and Restore writes it there.
 * The place alone is kept twice, as the panel's position in the scene and as realPosition, its
 * offset from the anchor without the zoom, so a move of the panel that doesn't come from
 * SetPosition must be followed by ChangePosition. Two small helpers pass typed words and a picked
 * colour on to other graphics.
 */
#include "scene_lessons/interface/annotations/text_panel.h"

#include "scene_lessons/interface/annotations/annotation_anchor.h"
#include "scene_lessons/interface/annotations/annotation_manager.h"
#include "scene_lessons/interface/annotations/view_size.h"

REGISTER_RECORD(UIAnnText::UIAnnTextSS, FIELD(text), FIELD(bold), FIELD(oblique), FIELD(position), FIELD(sizeLimiter), FIELD(frontColour),
                FIELD(backColour), FIELD(textSize));
REGISTER_COMPONENT(UIAnnText, FIELD(targetText), FIELD(inputField), FIELD(toEnable), FIELD(tools), FIELD(endEditButton), FIELD(styleController), FIELD(dragger),
                   FIELD(backPanel), FIELD(colourPicker), FIELD(backPicker), FIELD(dragPanel), FIELD(textSize), FIELD(view), FIELD(boldToggle),
                   FIELD(italicToggle), METHOD(CloseTools), METHOD(OpenTools), METHOD(OnDragEnd), METHOD(Open), METHOD(MakeLarger), METHOD(MakeSmaller),
                   METHOD(Changed));
REGISTER_COMPONENT(UIInputFieldFlush, FIELD(targetInputField), FIELD(targetTexts), METHOD(Flush));
REGISTER_COMPONENT(AUIPutColorOnText, FIELD(targetElements), FIELD(targetColour), METHOD(SetColour));

// ---- editing ----

// One that is new waits for words; those of earlier visits are closed.
Routine UIAnnText::BeginTyping() {
    co_await NextFrame();  // the field starts in this one
    if (inputField && inputField->object->IsActive()) inputField->Focus();
}

void UIAnnText::SetActive(const std::vector<Ref<SceneObject>>& objects, bool on) {
    // Goes over a copy, so the loop holds even if switching an object leads to a change of the
    // caller's list.
    for (const auto& each : std::vector(objects)) {
        if (each) each->SetActive(on);
    }
}

void UIAnnText::OpenTools() {
    // Without an anchor there are no neighbours to close, and only the own tools open.
    for (const auto& other : anchor ? anchor->texts : std::vector<Ref<UIAnnText>>()) {
        if (other && other.Get() != this) other->CloseTools();
    }
    SetActive(tools, true);
}

void UIAnnText::DisableEdit() {
    if (endEditButton) endEditButton->onClick();
    CloseTools();
    SetState(false);
}

void UIAnnText::Open() {
    if (!anchor) return;
    // A second tap within the annotation being edited skips EditThis and goes straight on to the
    // tools.
    if (AnnotationManagerMk2::Instance()->currentAnchor.Get() != anchor) anchor->EditThis();
    EnableEdit();
    OpenTools();
}

void UIAnnText::Changed() { AnnotationManagerMk2::SomethingChanged(); }

void UIAnnText::ChangeSize(float by) {
    if (textSize) textSize->SetStartSize(textSize->currSize + by);
    Changed();
}

void UIAnnText::Remove() {
    // Leaves the list first, so its neighbours' OpenTools no longer meets it and Changed reports a
    // list without it.
    if (anchor) std::erase(anchor->texts, Ref(this));
    object->Destroy();
    Changed();
}

void UIAnnText::OnDestroy() { AnnotationManagerMk2::SaveBeforeTheEnd(); }

// ---- place ----

void UIAnnText::FitToView() {
    if (view && anchor) CoverView(*view, Distance(anchor->position, anchor->lookThrough));
}

void UIAnnText::MoveBelow(int otherTexts) {
    static constexpr float kStep = 150;  // units: a line with its tools
    static constexpr int kPlaces = 4;
    if (!dragPanel) return;
    // With 0 to 3 other texts it goes 0, 150, 300 or 450 units down; with 4 the remainder is 0 and
    // the first place is used again.
    dragPanel->SetLocalPosition(dragPanel->LocalPosition() - Vec3(0, kStep * float(otherTexts % kPlaces), 0));
    ChangePosition();
}

void UIAnnText::SetZoom(float value, bool updatePosition) {
    // With updatePosition false the panel stays put until the next SetPosition, though
    // ChangePosition already divides by the new zoom.
    zoom = value;
    if (updatePosition) SetPosition();
}

void UIAnnText::SetPosition() {
    if (dragPanel && anchor) dragPanel->SetPosition(anchor->position + realPosition * zoom);
}

void UIAnnText::ChangePosition() {
    // The inverse of SetPosition, so zoom must not be 0: a panel 6 away at zoom 2 gives 3, which
    // zoom 3 later places 9 away.
    if (dragPanel && anchor) realPosition = (dragPanel->Position() - anchor->position) / zoom;
}

void UIAnnText::OnDragEnd() {
    ChangePosition();
    Changed();
}

// ---- saved state ----

std::string UIAnnText::Text() const { return inputField ? inputField->Text() : targetText ? targetText->Text() : ""; }

template <class T>
static Color ColorOf(const Ref<T>& graphic) {
    return graphic ? graphic->GetColor() : Color();
}

UIAnnText::UIAnnTextSS UIAnnText::SaveState(bool keepTyping) const {
    // Runs the end-edit handlers before the text is read; keepTyping leaves them out, for a save
    // while the learner goes on.
    if (endEditButton && !keepTyping) endEditButton->onClick();
    UIAnnTextSS state;
    state.text = Text();
    if (styleController) state.bold = styleController->bold;
    if (styleController) state.oblique = styleController->italic;
    if (dragPanel) state.position = dragPanel->Position();
    if (dragger) state.sizeLimiter = dragger->Position();
    state.frontColour = ColorOf(colourPicker);
    state.backColour = ColorOf(backPicker);
    if (textSize) state.textSize = textSize->currSize;
    return state;
}

void UIAnnText::Restore(const UIAnnTextSS& state) {
    Graphic* label = inputField ? inputField->label.Get() : nullptr;
    Graphic* placeholder = inputField ? inputField->placeholder.Get() : nullptr;
    if (inputField) inputField->SetText(state.text);
    if (targetText) targetText->SetText(state.text);
    if (styleController) styleController->SetBold(state.bold);
    if (styleController) styleController->SetItalic(state.oblique);
    if (boldToggle) boldToggle->SetOnSilently(state.bold);
    if (italicToggle) italicToggle->SetOnSilently(state.oblique);
    // The picker is coloured too, because SaveState reads the colour back from it.
    for (Graphic* graphic : {colourPicker.Get(), static_cast<Graphic*>(targetText.Get()), label, placeholder}) {
        if (graphic) graphic->SetColor(state.frontColour);
    }
    for (Graphic* graphic : {backPicker.Get(), backPanel.Get()}) {
        if (graphic) graphic->SetColor(state.backColour);
    }
    // Comes after the picker has its new colour, which SetColour by default reads and hands on.
    if (auto* others = backPicker ? backPicker->Get<AUIPutColorOnText>() : nullptr) others->SetColour();
    if (dragPanel) dragPanel->SetPosition(state.position);
    if (textSize) textSize->SetStartSize(state.textSize);
    if (dragger) dragger->SetPosition(state.sizeLimiter);
    ChangePosition();  // else the next change of the zoom would put it back to the middle
}

// ---- small helpers of the panel ----

void UIInputFieldFlush::OnStart() {
    if (!targetInputField) targetInputField = Get<InputField>();
    // With no field set and none beside it there is nothing to pass on, so the component goes.
    if (!targetInputField) return Destroy();
    auto* label = targetInputField->label ? targetInputField->label->As<Label>() : nullptr;
    if (targetTexts.empty() && label) targetTexts.push_back(label);
}

void UIInputFieldFlush::Flush() {
    if (!targetInputField) return;
    for (const auto& text : targetTexts) {
        if (text) text->SetText(targetInputField->Text());
    }
}

void AUIPutColorOnText::OnStart() {
    if (!targetColour) targetColour = Get<Graphic>();
    if (!targetColour) Destroy();
}

void AUIPutColorOnText::SetColour() {
    // Restore can call this before OnStart has filled targetColour; then nothing is coloured.
    if (!targetColour) return;
    for (const auto& element : targetElements) {
        if (element) element->SetColor(targetColour->GetColor());
    }
}
