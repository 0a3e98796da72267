/*
 * Connects a scene's own buttons and objects to the annotation manager. Button calls go straight
 * on to Manager::Instance, which makes a manager if there is none. In the other direction,
 * UIAnnotationUIControl registers itself with the manager and switches its object lists to fit a
 * mode, while the size control steps through its widths and sends each chosen one on.
 */
#include "scene_lessons/interface/annotations/annotation_controls.h"

#include <algorithm>

#include "scene_lessons/interface/annotations/annotation_manager.h"

REGISTER_COMPONENT(UIAnnManInterfaceInst, METHOD(AddText), METHOD(StartErase), METHOD(StartDraw), METHOD(StopDraw), METHOD(SetColour),
                   METHOD(SetWidth), METHOD(StartEdit), METHOD(EndEdit), METHOD(Show), METHOD(Hide), METHOD(DestroyAnnotation));
REGISTER_COMPONENT(UIAnnotationUIControl, FIELD(editing), FIELD(drawing), FIELD(writing), FIELD(looking), FIELD(hide), FIELD(manager),
                   METHOD(Show), METHOD(Hide), METHOD(Edit), METHOD(Draw), METHOD(Write));
REGISTER_COMPONENT(UIAnnSizeControl, FIELD(marker), FIELD(sizes), FIELD(startSizeMarker), METHOD(SetSize), METHOD(UpdateSizes),
                   METHOD(Increase), METHOD(Decrease));
REGISTER_COMPONENT(SetOrthoSizeMod, FIELD(modSize));

using Manager = AnnotationManagerMk2;

// ---- to the manager ----

void UIAnnManInterfaceInst::AddText() { Manager::Instance()->AddText(); }
void UIAnnManInterfaceInst::StartErase() { Manager::Instance()->StartErase(); }
void UIAnnManInterfaceInst::StartDraw() { Manager::Instance()->StartDraw(true); }
void UIAnnManInterfaceInst::StopDraw() { Manager::Instance()->StopDraw(); }
void UIAnnManInterfaceInst::SetColour(const std::string& code) { Manager::Instance()->SetColour(code); }
void UIAnnManInterfaceInst::SetWidth(float width) { Manager::Instance()->SetWidth(width); }
void UIAnnManInterfaceInst::StartEdit() { Manager::Instance()->StartEdit(); }
// With true, blank texts are removed and an anchor left with nothing is destroyed.
void UIAnnManInterfaceInst::EndEdit() { Manager::Instance()->EndEdit(true); }
void UIAnnManInterfaceInst::Show() { Manager::Instance()->Show(); }
void UIAnnManInterfaceInst::Hide() { Manager::Instance()->Hide(true); }
void UIAnnManInterfaceInst::DestroyAnnotation() { Manager::Instance()->DestroyAnnotation(); }

// ---- objects for each mode ----

void UIAnnotationUIControl::OnStart() {
    if (!manager) manager = Manager::Instance();
    manager->RegisterUIControl(this);
}

// The order decides for an object in several lists, as the last one wins: in Edit, an object in
// both drawing and editing is turned off and then on again.
void UIAnnotationUIControl::Switch(Seen seen) {
    SetList(looking, seen.looking);
    SetList(drawing, seen.drawing);
    SetList(writing, seen.writing);
    SetList(editing, seen.editing);
    SetList(hide, seen.hide);
}

void UIAnnotationUIControl::SetList(const std::vector<Ref<SceneObject>>& list, bool enable) {
    for (const auto& each : std::vector(list)) {
        if (each) each->SetActive(enable);
    }
}

// ---- sizes ----

void UIAnnSizeControl::OnStart() {
    // Starts in the middle: of four sizes, index 2. A marker scaled 0.4 at size 0.2 gives a scale
    // of 2 for size 1, which UpdateSizes multiplies by the size.
    currentSize = int(sizes.size()) / 2;
    if (marker && size() > 0) startSizeMarker = marker->LocalScale() / size();
}

void UIAnnSizeControl::SetSize(int index) {
    // Stepping past either end stays there; an empty list gives index 0, for which size() returns
    // 0.
    currentSize = std::clamp(index, 0, std::max(int(sizes.size()) - 1, 0));
    UpdateSizes();
}

void UIAnnSizeControl::UpdateSizes() {
    if (marker) marker->SetLocalScale(startSizeMarker * size());
    Manager::Instance()->SetWidth(size());
}

// Read when a text panel is made, so panels that exist keep their scale.
void SetOrthoSizeMod::OnCreate() { Manager::orthoCamMod = modSize; }
