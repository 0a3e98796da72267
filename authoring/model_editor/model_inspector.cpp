/*
 * Connects the panel's widgets to one ModelFBXSetup. Initialize adds the listeners; after that,
 * edits go to the setup or to the shown view, and the widgets are refreshed from what was stored
 * there. shownView_ names the view that the view editor changes, and while it is null the
 * listeners of that editor do nothing, which is how widgets get filled without writing back.
 * OnUpdate covers the other direction, taking over what gizmos moved and where the playing clip
 * stands. Views, transform tools and the clip player displace one another by turning off each
 * other's toggles.
 */
#include "authoring/model_editor/model_inspector.h"

#include <cmath>

#include "authoring/model_editor/model_editor.h"
#include "engine/ui/utf8.h"

using Panel = ModelFBXPropertiesGUIHandler;

REGISTER_COMPONENT(ModelFBXPropertiesGUIHandler, FIELD(objNameLabel), FIELD(viewpointSelectTogglePrefab), FIELD(addViewpointBtn),
                   FIELD(editViewpointPanel), FIELD(viewpointNameInput), FIELD(viewpointScaleInput), FIELD(focusPointEditToggle),
                   FIELD(idealDistSlider), FIELD(idealDistValue), FIELD(minZoomSlider), FIELD(minZoomValue), FIELD(maxZoomSlider),
                   FIELD(maxZoomValue), FIELD(verticalSpreadSlider), FIELD(verticalSpreadValue), FIELD(initAngleSliderX),
                   FIELD(initAngleXValue), FIELD(initAngleSliderY), FIELD(initAngleYValue), FIELD(angleXLimitSlider),
                   FIELD(angleXLimitValue), FIELD(minAngleSliderY), FIELD(minAngleYValue), FIELD(maxAngleSliderY), FIELD(maxAngleYValue),
                   FIELD(positionEditToggle), FIELD(rotationEditToggle), FIELD(scaleEditToggle), FIELD(animationsSeparator),
                   FIELD(animationTogglePrefab), FIELD(animationPlayer), FIELD(maxAnimDisplayNameCharCount), FIELD(animationScrubber),
                   FIELD(animationPanelNameLabel), FIELD(animationPanelPlayBtn), FIELD(animationPanelPauseBtn),
                   FIELD(animationPanelCloseBtn), FIELD(wrapAnimToggle), FIELD(defaultAnimToggle));

// ---- opening ----

void Panel::Initialize(ModelFBXSetup* setup) {
    // Call it once: a second call would make a second row for each view and each clip.
    mySetup = setup;
    objNameLabel->SetText(setup->id);
    addViewpointBtn->onClick.Add(this, &Panel::AddNewViewpoint);
    WireViewEditor();
    for (const auto& view : setup->viewSetupList) CreateViewToggle(view.get(), false);

    // The type is captured by value, since the parameter is gone when the toggle is used.
    const auto wire = [this](const Ref<Toggle>& toggle, TransformType type) {
        toggle->onChange.Add(this, [this, type](bool isOn) { isOn ? ShowTransformEditTool(type) : HideTransformEditTool(); });
    };
    wire(positionEditToggle, TransformType::Move);
    wire(rotationEditToggle, TransformType::Rotate);
    wire(scaleEditToggle, TransformType::Scale);

    animationsSeparator->SetActive(!setup->animations.empty());
    for (auto& clip : setup->animations) CreateClipRow(clip);
    animationPanelCloseBtn->onClick.Add(this, &Panel::HideAnimationPlayer);
    animationPanelPlayBtn->onClick.Add(this, &Panel::PlayAnimation);
    animationPanelPauseBtn->onClick.Add(this, &Panel::PauseAnimation);
    animationScrubber->onChange.Add(this, &Panel::UpdateAnimationTime);
    // Both listeners read the clip's name when they run, not now, so one pair of toggles serves
    // whichever clip is in the player.
    wrapAnimToggle->onChange.Add(this, [this](bool isOn) { mySetup->SetWrapModeOnAnimation(animationPlayingCurrently, isOn); });
    defaultAnimToggle->onChange.Add(this, [this](bool isOn) { mySetup->SetDefaultAnimation(animationPlayingCurrently, isOn); });
}

void Panel::ResetOnUnselect() {
    LeaveViews();
    UntoggleTransformTools();
}

void Panel::LeaveViews() {
    // A toggle that was on reports the change to EditViewpoint, which hides its view and gives the
    // scene back to the editor camera.
    for (const auto& [view, toggle] : viewTogglesByViewSetup) toggle->SetOn(false);
}

void Panel::OnUpdate() {
    if (!mySetup) return;
    // A gizmo moves the transform without telling the panel, so while a tool is on, the setup
    // compares its stored values with the scene in each frame.
    if (positionEditToggle->IsOn() || rotationEditToggle->IsOn() || scaleEditToggle->IsOn()) mySetup->TransformMightHaveBeenEdited();
    if (focusPointEditToggle->IsOn()) mySetup->FocusPointMightHaveBeenEdited();
    const ClipState* clip = animationPlayer->IsActive() ? Clip() : nullptr;
    if (!clip) return;
    // The time is folded into the length: at 5 seconds of a 2 second clip the scrubber stands at
    // 1. A length of 0 would give no number. The value is set silently because a reported one
    // would reach UpdateAnimationTime and pause the clip.
    if (clip->IsPlaying() && clip->Length() > 0) animationScrubber->SetValueSilently(std::fmod(clip->time, clip->Length()));
    // PauseAnimation leaves the clip playing at speed 0, so both must be asked to choose the right
    // button.
    ShowPlaying(clip->IsPlaying() && clip->speed != 0);
}

// ---- views ----

// What a slider offers grows with the view's own scale where it says so.
struct Panel::ViewSlider {
    // Pointers to members, not to objects: the table is static, and each use binds a row to its
    // own panel and to the view shown.
    Ref<Slider> Panel::*slider;
    Ref<TextGraphic> Panel::*label;
    float View::*value;
    void (View::*set)(float);
    // Limits at scale 1. For a scaled row 0.1 to 5 becomes 0.2 to 10 at scale 2.
    float min, max;
    bool isScaled = false;

    float Factor(const View& view) const { return isScaled ? view.scale : 1; }
};
// The ranges for zoom meet at 1 and those for the vertical angle at 0.5, so a minimum chosen by
// slider can't pass its maximum. The number of rows must match the declaration in the header.
const Panel::ViewSlider Panel::kViewSliders[9] = {
    {&Panel::idealDistSlider, &Panel::idealDistValue, &View::idealDist, &View::SetIdealDist, 0.1f, 5, true},
    {&Panel::verticalSpreadSlider, &Panel::verticalSpreadValue, &View::verticalSpread, &View::SetVerticalSpread, 0.01f, 2, true},
    {&Panel::minZoomSlider, &Panel::minZoomValue, &View::minZoom, &View::SetMinZoom, 0.1f, 1},
    {&Panel::maxZoomSlider, &Panel::maxZoomValue, &View::maxZoom, &View::SetMaxZoom, 1, 5},
    {&Panel::initAngleSliderX, &Panel::initAngleXValue, &View::initAngleX, &View::SetInitialAngleX, 0, 360},
    {&Panel::initAngleSliderY, &Panel::initAngleYValue, &View::initAngleY, &View::SetInitialAngleY, 0, 1},
    {&Panel::angleXLimitSlider, &Panel::angleXLimitValue, &View::angleLimitX, &View::SetAngleLimitX, 0, 360},
    {&Panel::minAngleSliderY, &Panel::minAngleYValue, &View::angleMinY, &View::SetAngleMinY, 0, 0.5f},
    {&Panel::maxAngleSliderY, &Panel::maxAngleYValue, &View::angleMaxY, &View::SetAngleMaxY, 0.5f, 1},
};

void Panel::WireViewEditor() {
    // The listener keeps a reference to the row, which holds because the table is static.
    for (const ViewSlider& row : kViewSliders) {
        (this->*row.slider)->onChange.Add(this, [this, &row](float value) {
            // Null when no view is open, and also while ShowSlider moves the range, whose reports
            // must not count as edits.
            if (!shownView_) return;
            shownView_->viewHandler->ResetViewToDefault();  // limits count from where a lesson begins, not from where the author looks
            (shownView_.Get()->*row.set)(value);
            // Shown from the view again, so that slider and label agree with what it holds.
            ShowSlider(row);
        });
    }
    viewpointNameInput->onChange.Add(this, &Panel::ViewpointNameChanged);
    // While the author types, the name is taken as it is; only at the end is it trimmed and made
    // unique. "Front" becomes "Front2" if another view has that name, and an empty one becomes
    // "NewView".
    viewpointNameInput->onEndEdit.Add(this, [this](const std::string& name) {
        if (shownView_) viewpointNameInput->SetText(mySetup->UnusedViewName(std::string(Trim(name)), shownView_));
    });
    // Taken only at the end of editing: on the way to "10", a "1" would already rescale the view.
    viewpointScaleInput->onEndEdit.Add(this, &Panel::ViewpointScaleChanged);
    focusPointEditToggle->onChange.Add(this, &Panel::FocusPointToggleChange);
}

// Showing a view changes nothing of it, not even a value beyond what the slider offers.
void Panel::ShowSlider(const ViewSlider& row) {
    Slider& slider = *(this->*row.slider);
    // Needs a shown view. It is taken away until the slider is set, so that a value cut to the new
    // range finds no view to change, and is put back at the end.
    const Ref<View> view = std::exchange(shownView_, nullptr);
    const float value = view.Get()->*row.value, factor = row.Factor(*view);
    slider.SetMin(row.min * factor);
    slider.SetMax(row.max * factor);
    // The label gets the view's own value, even where the slider can't reach it.
    slider.SetValueSilently(value);
    (this->*row.label)->SetText(FormatNumber(value, 2));
    shownView_ = view;
}

void Panel::AddNewViewpoint() {
    View* view = mySetup->CreateNewView();
    if (!view) return;
    // The view must be framed before its toggle is selected, since that fills the sliders from its
    // values.
    mySetup->ShowWhole(*view);
    CreateViewToggle(view, true);
}

void Panel::CreateViewToggle(View* view, bool selectIt) {
    Toggle* toggle = CopyWith(viewpointSelectTogglePrefab.Get(), viewpointSelectTogglePrefab->object->Parent());
    toggle->object->SetActive(true);
    // The copy takes the hidden row's place and pushes it one further, so rows stand in the order
    // they were made.
    toggle->object->SetSiblingIndex(viewpointSelectTogglePrefab->object->SiblingIndex());
    toggle->SetCaptionText(view->viewName);
    toggle->onChange.Add(this, [this, view = Ref<View>(view)](bool isOn) { EditViewpoint(view, isOn); });
    viewTogglesByViewSetup[view] = toggle;
    // Must come after the listener is added, as that is what opens the view in the editor.
    if (selectIt) toggle->SetOn(true);
}

void Panel::EditViewpoint(View* view, bool isOn) {
    if (!view || !view->viewHandler) return;
    // Done while shownView_ is still the former view: turning the handle off stores the last move
    // of its focus point and hides its gizmo, and both need that view.
    focusPointEditToggle->SetOn(false);
    view->viewHandler->GetGO()->SetActive(isOn);
    if (isOn) {
        ModelEditorManager::PreviewingCameraViewForObjects();
        // A tool left on would keep its gizmo on the model during the preview.
        UntoggleTransformTools();
        ShowViewEditor(view);
        view->viewHandler->ResetViewToDefault();  // as a lesson begins with it
    } else {
        ModelEditorManager::SelectEditorCamera();
        editViewpointPanel->SetActive(false);
        shownView_ = nullptr;
    }
}

void Panel::ShowViewEditor(View* view) {
    // The view editor and the clip player take turns: ShowAnimationPlayer in its turn switches the
    // view toggles off.
    HideAnimationPlayer();
    editViewpointPanel->SetActive(true);
    // The two texts are filled without a view, so that they don't come back as edits. ShowSlider
    // needs one, so it is set before the loop.
    shownView_ = nullptr;
    viewpointNameInput->SetText(view->viewName);
    viewpointScaleInput->SetText(Concat(view->scale));
    shownView_ = view;
    for (const ViewSlider& row : kViewSliders) ShowSlider(row);
}

void Panel::ViewpointNameChanged(const std::string& name) {
    if (!shownView_) return;
    shownView_->SetName(name);
    // Found by the view's address, which CreateViewToggle entered before the view could be
    // selected.
    viewTogglesByViewSetup[shownView_]->SetCaptionText(name);
}

// What the sliders offer grows, and with it the values that depend on it.
void Panel::ViewpointScaleChanged(const std::string& text) {
    // Leaving the field untouched ends editing too. Comparing with the scale as it is printed
    // keeps that from marking the model as changed.
    if (!shownView_ || text == Concat(shownView_->scale)) return;
    const auto typed = ParseNumber(text);
    if (!typed) LogError("Could not parse ", text, " as a float, leaving it as 1f");
    const float former = shownView_->scale;
    // SetScale raises small values to 0.1, so the factor below uses the scale that was kept, not
    // the one typed: from 1, a typed 0.01 shrinks the distance to a tenth.
    shownView_->SetScale(typed.value_or(1));
    for (const ViewSlider& row : kViewSliders) {
        // Value and range grow by the same factor, so the handle keeps its place: from scale 1 to
        // 2, a distance of 3 within 0.1 to 5 becomes 6 within 0.2 to 10.
        if (!row.isScaled) continue;
        (shownView_.Get()->*row.set)(shownView_.Get()->*row.value * shownView_->scale / former);
        ShowSlider(row);
    }
    // Shows what was kept: 1 for text that is no number, 0.1 for anything smaller.
    viewpointScaleInput->SetText(Concat(shownView_->scale));
}

// ---- handles in the scene ----

static void ShowGizmo(Component* on, Transform* target, TransformType type) {
    // Added at first use and afterwards only switched on and off, so target and type are set anew
    // each time.
    auto* gizmo = on->Get<TransformEditorGizmoHandler>();
    if (!gizmo) gizmo = on->Add<TransformEditorGizmoHandler>();
    gizmo->myTarget = target;
    gizmo->transformType = type;
    gizmo->SetPivotPoint();
    gizmo->SetEnabled(true);
}

static void HideGizmo(Component* on) {
    if (auto* gizmo = on->Get<TransformEditorGizmoHandler>()) gizmo->SetEnabled(false);
}

// The point is moved as seen from the free camera: the view's own one would go with it.
void Panel::FocusPointToggleChange(bool isOn) {
    SceneObject* focus = shownView_ ? shownView_->GetFocusPointGO() : nullptr;
    if (!focus) return;
    if (isOn) {
        ModelEditorManager::SelectEditorCamera();
        ShowGizmo(focus->transform, focus->transform, TransformType::Move);
    } else {
        // OnUpdate stops looking once the toggle is off, so the last move is taken over here.
        mySetup->FocusPointMightHaveBeenEdited();
        ModelEditorManager::PreviewingCameraViewForObjects();
        HideGizmo(focus->transform);
    }
}

void Panel::ShowTransformEditTool(TransformType type) {
    // The gizmo sits on the panel and not on the model, so all three tools share one.
    if (mySetup) ShowGizmo(this, mySetup->transform, type);
}

void Panel::HideTransformEditTool() {
    mySetup->TransformMightHaveBeenEdited();  // in the very frame
    HideGizmo(this);
}

void Panel::UntoggleTransformTools() {
    for (const auto& toggle : {positionEditToggle, rotationEditToggle, scaleEditToggle}) toggle->SetOn(false);
}

// ---- clips ----

void Panel::CreateClipRow(ModelFBXSetup::ModelFBXAnimationSetup& clip) {
    SceneObject* row = animationTogglePrefab->Copy(animationTogglePrefab->Parent());
    row->SetSiblingIndex(animationTogglePrefab->SiblingIndex());
    row->SetActive(true);
    row->SetName(clip.animFBXName);
    auto* toggle = row->GetBelow<Toggle>();
    auto* input = row->GetBelow<InputField>();
    toggle->SetOnSilently(clip.isExportable);
    input->SetTextSilently(clip.exportName);
    // The listeners keep the name rather than the clip, whose address is lost when
    // InitializeAnimationsList refills the list.
    const std::string name = clip.animFBXName;
    toggle->onChange.Add(this, [this, name](bool isOn) {
        mySetup->GetAnimSetup(name)->isExportable = isOn;
        mySetup->AnimSetupChanged();
    });
    input->onChange.Add(this, [this, name](const std::string& text) {
        mySetup->GetAnimSetup(name)->exportName = text;
        mySetup->AnimSetupChanged();
    });
    row->GetBelow<Button>()->onClick.Add(this, [this, name] { ShowAnimationPlayer(name); });
}

ClipState* Panel::Clip() const {
    // Looked up at each call, so no pointer to a state is kept. Callers must expect null, as for a
    // model without an Animation.
    return mySetup && mySetup->myAnimController ? mySetup->myAnimController->State(animationPlayingCurrently) : nullptr;
}

void Panel::ShowPlaying(bool isPlaying) {
    animationPanelPauseBtn->object->SetActive(isPlaying);
    animationPanelPlayBtn->object->SetActive(!isPlaying);
}

static std::string Shortened(const std::string& text, int longest) {
    // Counts characters, not bytes, so that none is cut in the middle. The dots count too: with 45
    // allowed, a name of 50 keeps 42 and "...". At 3 or less only the dots remain.
    if (int(CountCharacters(text)) <= longest) return text;
    size_t end = 0;
    for (int i = 0; i < longest - 3; ++i) NextCharacter(text, end);
    return text.substr(0, end) + "...";
}

void Panel::ShowAnimationPlayer(const std::string& name) {
    ResetOnUnselect();
    // Must be set before Clip(), which looks for this name.
    animationPlayingCurrently = name;
    const ClipState* clip = Clip();
    const auto* setup = mySetup->GetAnimSetup(name);
    if (!clip || !setup) return LogError("The model has no clip ", name);
    animationPlayer->SetActive(true);
    animationPanelNameLabel->SetText(Shortened(name, maxAnimDisplayNameCharCount));
    // Goes to 0 before the maximum changes: a position of 8 left from a longer clip could be cut
    // to a maximum of 3 and reported as scrubbing.
    animationScrubber->SetValueSilently(0);
    animationScrubber->SetMax(clip->Length());
    // Silent, as opening the player must not mark the model as changed.
    wrapAnimToggle->SetOnSilently(setup->wrapAnim);
    defaultAnimToggle->SetOnSilently(setup->isDefault);
    PlayAnimation();
}

void Panel::PlayAnimation() {
    ClipState* clip = Clip();
    if (!clip) return;
    // Undoes a pause, which leaves the speed at 0.
    clip->speed = 1;
    mySetup->PlayAnimation(animationPlayingCurrently);
    ShowPlaying(true);
}

// At speed 0 the pose stays.
void Panel::PauseAnimation() {
    if (ClipState* clip = Clip()) clip->speed = 0;
    ShowPlaying(false);
}

void Panel::UpdateAnimationTime(float time) {
    ClipState* clip = Clip();
    if (!clip) return;
    // Paused first, so that the clip rests where the author drags it. One that has ended is
    // started again, and the time comes last because starting may set it back.
    PauseAnimation();
    if (!clip->IsPlaying()) mySetup->PlayAnimation(animationPlayingCurrently);
    clip->time = time;
}

// Only hides the panel: a clip that is playing plays on.
void Panel::HideAnimationPlayer() { animationPlayer->SetActive(false); }
