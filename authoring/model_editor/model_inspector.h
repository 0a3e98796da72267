/*
 * Lets an author edit the views, the place and the clips of one model through widgets that
 * Initialize binds to its setup, so that must run first. From then on the widgets' listeners call
 * the methods here, which act on mySetup and, for views, on shownView_. OnUpdate takes over what
 * changes without a listener, such as a dragged gizmo.
 */
#pragma once
#include <map>
#include <string>

#include "authoring/model_editor/model_setup.h"
#include "authoring/model_editor/transform_gizmo.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"

// Beside the 3D view: what an author sets up on one model file. All of it goes through the file's setup.
class ModelFBXPropertiesGUIHandler : public Component {
public:
    using Place = RectTransform;
    using View = ModelFBXSetup::ModelFBXViewSetup;

    // Set by Initialize; until then OnUpdate does nothing.
    Ref<ModelFBXSetup> mySetup;
    Ref<TextGraphic> objNameLabel;

    // ---- views ----
    Ref<Toggle> viewpointSelectTogglePrefab;  // a hidden row
    // Keyed by address, which stays the same as the list grows, because the setup holds its views
    // by unique_ptr.
    std::map<const View*, Ref<Toggle>> viewTogglesByViewSetup;
    Ref<Button> addViewpointBtn;
    Ref<SceneObject> editViewpointPanel;
    Ref<InputField> viewpointNameInput, viewpointScaleInput;
    Ref<Toggle> focusPointEditToggle;
    Ref<Slider> idealDistSlider, minZoomSlider, maxZoomSlider, verticalSpreadSlider, initAngleSliderX, initAngleSliderY, angleXLimitSlider,
        minAngleSliderY, maxAngleSliderY;
    Ref<TextGraphic> idealDistValue, minZoomValue, maxZoomValue, verticalSpreadValue, initAngleXValue, initAngleYValue, angleXLimitValue,
        minAngleYValue, maxAngleYValue;

    // ---- the model's place: at most one of them is on ----
    Ref<Toggle> positionEditToggle, rotationEditToggle, scaleEditToggle;

    // ---- clips ----
    Ref<SceneObject> animationsSeparator;
    Ref<SceneObject> animationTogglePrefab;  // a hidden row
    Ref<SceneObject> animationPlayer;
    // The clip last opened in the player, by its name in the file. It stays set when the player is
    // hidden.
    std::string animationPlayingCurrently;
    // In characters, the dots of a shortened name included.
    int maxAnimDisplayNameCharCount = 45;
    Ref<Slider> animationScrubber;
    Ref<TextGraphic> animationPanelNameLabel;
    Ref<Button> animationPanelPlayBtn, animationPanelPauseBtn, animationPanelCloseBtn;
    Ref<Toggle> wrapAnimToggle, defaultAnimToggle;

    void Initialize(ModelFBXSetup* setup);
    void ResetOnUnselect();
    void LeaveViews();  // the free camera has the scene again

    void AddNewViewpoint();
    void CreateViewToggle(View* view, bool selectIt);
    void EditViewpoint(View* view, bool isOn);
    void ShowViewEditor(View* view);
    void ViewpointNameChanged(const std::string& name);
    void ViewpointScaleChanged(const std::string& text);
    void FocusPointToggleChange(bool isOn);

    void ShowTransformEditTool(TransformType type);
    void HideTransformEditTool();
    void UntoggleTransformTools();

    void ShowAnimationPlayer(const std::string& name);
    void PlayAnimation();
    void PauseAnimation();
    void UpdateAnimationTime(float time);
    void HideAnimationPlayer();

    void OnUpdate() override;

private:
    // Completed beside its table in the .cpp; a static array may be declared before its element
    // type is complete.
    struct ViewSlider;
    static const ViewSlider kViewSliders[9];

    void WireViewEditor();
    void ShowSlider(const ViewSlider& row);
    void CreateClipRow(ModelFBXSetup::ModelFBXAnimationSetup& clip);
    ClipState* Clip() const;
    void ShowPlaying(bool isPlaying);

    // Null when no view is open, and for a moment while widgets are filled, so that their
    // listeners write nothing.
    Ref<View> shownView_;
};
