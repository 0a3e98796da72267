/*
 * Turns taps on the annotation tools into calls on the scene's annotation manager, and shows on
 * the buttons what the manager is doing. The two directions meet in OnStart, which pushes a first
 * colour and width to the manager and then joins its listener list. Clicks leave the open/closed
 * look alone, since that comes back through the listener methods such as Edit, Draw and Erase.
 */
#include "scene_lessons/interface/annotations/annotation_menu.h"

#include <cmath>

#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"
#include "scene_lessons/interface/annotations/annotation_manager.h"
#include "scene_lessons/interface/side_panel/content_menu.h"

REGISTER_COMPONENT(AnnotationMenuInterfaceHandler, FIELD(endEditBtn), FIELD(trashEditBtn), FIELD(freehandFeedback), FIELD(eraseButton),
                   FIELD(colorIndicators), FIELD(sizeIndicator), FIELD(sizeTextIndicator), FIELD(maxScale), FIELD(minScale), FIELD(minAnnSize),
                   FIELD(maxAnnSize), FIELD(colorPicker), FIELD(sizeSlider), FIELD(myAnimator), FIELD(tools), METHOD(FreehandBtnClick),
                   METHOD(TextBtnClick), METHOD(EndEditBtnClick), METHOD(TrashEditBtnClick), METHOD(SetAnnotationHexColor),
                   METHOD(SetAnnotationColor), METHOD(SetAnnotationSize), METHOD(ToggleColorPicker), METHOD(ToggleSizeSlider),
                   METHOD(EraserToggled));

using Menu = AnnotationMenuInterfaceHandler;
using Manager = AnnotationManagerMk2;

static constexpr Color kBlue{0, 0, 1, 1};

Ref<Menu> Menu::instance;

void Menu::OnStart() {
    SetAnnotationColor(kBlue);
    // Replaces the manager's own default width; with the default limits 0.3 becomes 0.096.
    SetAnnotationSize(0.3f);
    if (!myAnimator) myAnimator = Get<Animator>();
    Manager::Instance()->statusListeners.Add(this);
    Show();
}

void Menu::OnUpdate() {
    // Existing instead of Instance, so that asking on each frame doesn't make a manager.
    const Manager* manager = Manager::Existing();
    if (tools) tools->SetActive(manager && manager->CanAnnotate());
}

// ---- buttons ----

void Menu::FreehandBtnClick(bool analytics) {
    Manager* manager = Manager::Instance();
    // Pen or eraser is stopped first, then an annotation is opened, because the new stroke needs
    // one to go into.
    manager->StopDraw();
    manager->StartEdit(manager->GetAnchor());
    manager->StartDraw(analytics);
}

void Menu::TextBtnClick() {
    // Takes the pen's way in, so that an annotation is open when the text is added; false keeps
    // this from counting as a use of the pen.
    FreehandBtnClick(false);
    Manager::Instance()->AddText();
}

void Menu::EndEditBtnClick() { Manager::Instance()->EndEdit(true); }
void Menu::TrashEditBtnClick() { Manager::Instance()->DestroyAnnotation(); }

void Menu::EraserToggled(bool isOn) {
    // A toggle set by code reports here just like a tap. Without this check, Show resetting the
    // eraser would start the pen.
    if (ignoreToggle) return;
    Manager* manager = Manager::Instance();
    manager->StopDraw();
    isOn ? manager->StartErase() : manager->StartDraw(true);
}

void Menu::SetEraserToggle(bool on) {
    ignoreToggle = true;
    if (eraseButton) eraseButton->SetOn(on);
    ignoreToggle = false;
}

void Menu::SwitchPanel(const Ref<SceneObject>& panel, const Ref<SceneObject>& other) {
    // The other panel closes first, so the two don't cover each other; a second tap on the same
    // button closes its own.
    if (other) other->SetActive(false);
    if (panel) panel->SetActive(!panel->IsActive());
}

// ---- colour and size ----

void Menu::SetAnnotationHexColor(const std::string& hex) {
    // Any # is removed and one put in front, so "FF0000" and "#FF0000" give the same colour.
    const auto color = ParseColor("#" + ReplaceAll(hex, "#", ""));
    if (!color) LogWarning("Annotations: \"", hex, "\" is no colour");
    SetAnnotationColor(color.value_or(kBlue));
}

void Menu::SetAnnotationColor(Color color) {
    for (const auto& indicator : colorIndicators) {
        if (indicator) indicator->SetColor(color);
    }
    Manager::Instance()->SetColour(color);
}

void Menu::SetAnnotationSize(float size) {
    // Linear between the two limits: 0.3 gives 0.03 + 0.22 * 0.3 = 0.096, and the label shows 9,
    // rounded down from 9.6.
    const float width = minAnnSize + (maxAnnSize - minAnnSize) * size;
    Manager::Instance()->SetWidth(width);
    if (sizeIndicator) sizeIndicator->SetLocalScale(minScale + (maxScale - minScale) * size);
    if (sizeTextIndicator) sizeTextIndicator->SetText(Concat(int(std::floor(width * 100))));
}

// ---- what the manager does ----

void Menu::ShowEditing(bool on) {
    for (const auto& each : {endEditBtn, trashEditBtn}) {
        if (each) each->SetActive(on);
    }
    // Upright screens have no room for the buttons of the step beside them.
    RectTransform* stepButtons = ContentMenu::HasInstance() ? ContentMenu::GetSecondaryButtonHolder() : nullptr;
    if (stepButtons) stepButtons->object->SetActive(!on || !InterfaceInitializer::IsVertical());
}

void Menu::ShowDrawing(bool on) {
    if (freehandFeedback) freehandFeedback->object->SetActive(on);
}

void Menu::SetOpened(bool opened) {
    if (myAnimator) myAnimator->SetBool("Opened", opened);
}

void Menu::Show() {
    ShowEditing(false);
    for (const auto& panel : {colorPicker, sizeSlider}) {
        if (panel) panel->SetActive(false);
    }
    // Goes through the guarded setter, so the reset reaches the button but not the manager.
    SetEraserToggle(false);
    ShowDrawing(false);
    SetOpened(false);
}

void Menu::Hide() {
    SetOpened(false);
    ShowDrawing(false);
}

void Menu::Edit() {
    ShowEditing(true);
    ShowDrawing(false);
    SetOpened(true);
}

void Menu::Draw() { ShowDrawing(true); }
void Menu::Erase() { ShowDrawing(false); }
