#pragma once
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/line_renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "lesson_player/core/contracts.h"

// A pin on a globe, with a panel that shows a text or a picture, and a line to it. Both panels are in the template; the
// pin uses one of them.
class QelLessonObjPinOnMap : public Component {
public:
    enum PinPanelVisibility { AlwaysVisible, ToggleOnClick, HoverOnly, Hidden };

    Ref<SceneObject> textPanelPrefab;  // with a label "TextContent"
    Ref<SceneObject> imgPanelPrefab;   // with an image "ContentImage"
    Ref<SceneObject> pinHead;
    Ref<LineRenderer> lineRenderer;    // none: made where it is wanted
    PinPanelVisibility visibilityMode = ToggleOnClick;
    Vec3 panelOffset{0};               // from the head, along its axes
    bool billboardPanel = true;        // it turns to the camera
    bool useWorldSpaceOffset = false;
    bool showLine = true;
    float lineWidth = 0.005f;
    Color lineColor;                   // at the head; it fades towards the panel
    float panelFadeSpeed = 5, scaleAnimationSpeed = 8;
    bool animateScale = true;

    void Initialize(const MCLabel& config);
    void ShowPanel(bool show, bool immediate);
    void TogglePanel() { ShowPanel(!isPanelVisible, false); }
    bool IsPanelVisible() const { return isPanelVisible; }

    void OnHoverEnter(const RayHit&) { isHovering = true; }
    void OnHoverExit(const RayHit&) { isHovering = false; }
    void OnPressDown(const RayHit&) { isPressed = true; }
    void OnPressUp(const RayHit&) { isPressed = false; }
    void OnClick(const RayHit&);

    void OnLateUpdate() override;  // the camera has its place by then
    void OnDestroy() override;

    // On the first object of that name below: a direct child before all others.
    template <class T>
    static T* FindChildComponent(const SceneObject* parent, std::string_view name) {
        if (const SceneObject* child = parent->Child(name)) return child->Get<T>();
        for (const SceneObject* child : parent->Children()) {
            if (T* found = FindChildComponent<T>(child, name)) return found;
        }
        return nullptr;
    }

private:
    void ReadKeys(const TagProperties& keys);
    void CreatePanel();
    void ShowPicture();
    void SetupLineRenderer();
    void ListenToPointer();
    void GrowHead();
    bool Animate();  // false once it has arrived
    void PlacePanel();
    float ScaleToRead() const;

    std::string contentText, imageSrc;
    Ref<SceneObject> panelInstance;
    Ref<CanvasGroup> panelCanvasGroup;
    Ref<Camera> mainCamera;
    Vec3 targetScale{1}, headScale{0};
    bool isPanelVisible = false, isHovering = false, isPressed = false;
};
ENUM_NAMES(QelLessonObjPinOnMap::PinPanelVisibility, AlwaysVisible, ToggleOnClick, HoverOnly, Hidden)
