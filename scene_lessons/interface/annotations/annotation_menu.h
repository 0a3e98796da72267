#pragma once
#include "engine/animation/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "scene_lessons/interface/annotations/status_listeners.h"

// The tools to draw and write into a scene lesson. They follow what the annotation manager does.
class AnnotationMenuInterfaceHandler : public Component, public UIAnnStatusListener {
public:
    Ref<SceneObject> endEditBtn, trashEditBtn;  // seen while an annotation is open
    Ref<Graphic> freehandFeedback;  // seen while the pen draws
    Ref<Toggle> eraseButton;
    std::vector<Ref<Image>> colorIndicators;
    Ref<RectTransform> sizeIndicator;
    Ref<TextGraphic> sizeTextIndicator;
    Vec3 maxScale{1}, minScale{0};                // of the indicator
    float minAnnSize = 0.03f, maxAnnSize = 0.25f;  // widths
    Ref<SceneObject> colorPicker, sizeSlider;
    Ref<Animator> myAnimator;  // none: the one beside it
    Ref<SceneObject> tools;    // seen while there is something to draw on

    static AnnotationMenuInterfaceHandler* Instance() { return instance; }

    void FreehandBtnClick(bool analytics);
    void TextBtnClick();
    void EndEditBtnClick();
    void TrashEditBtnClick();
    void SetAnnotationHexColor(const std::string& hex);
    void SetAnnotationColor(Color color);
    void SetAnnotationSize(float size);  // 0 to 1
    void ToggleColorPicker() { SwitchPanel(colorPicker, sizeSlider); }
    void ToggleSizeSlider() { SwitchPanel(sizeSlider, colorPicker); }
    void EraserToggled(bool isOn);
    void SetEraserToggle(bool on);

    void Show() override;
    void Hide() override;
    void Edit() override;
    void Draw() override;
    void Erase() override;
    void Write() override {}
    MetaAnnotation GetMeta() override { return {}; }
    void SetMeta(const MetaAnnotation&) override {}

    void OnCreate() override { instance = this; }
    void OnStart() override;
    void OnUpdate() override;

private:
    void ShowEditing(bool on);
    void ShowDrawing(bool on);
    void SetOpened(bool opened);
    static void SwitchPanel(const Ref<SceneObject>& panel, const Ref<SceneObject>& other);

    bool ignoreToggle = false;
    static Ref<AnnotationMenuInterfaceHandler> instance;
};
