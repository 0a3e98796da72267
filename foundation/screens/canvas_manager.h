#pragma once
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/events.h"

// The canvases of the scene-based lessons: found in the scene by name, or made from the style's templates.
class CanvasManager : public Component {
public:
    static CanvasManager* Instance();  // one per scene, made on first use

    static SceneObject* GetOverlayCanvasGO() { return Instance()->Find(Instance()->overlay); }
    static SceneObject* GetCameraCanvasGO() { return Instance()->Find(Instance()->camera); }
    static SceneObject* GetWorldCanvasGO() { return Instance()->Find(Instance()->world); }
    static Canvas* GetOverlayCanvas() { return CanvasOf(GetOverlayCanvasGO()); }
    static Canvas* GetCameraCanvas() { return CanvasOf(GetCameraCanvasGO()); }
    static Canvas* GetWorldCanvas() { return CanvasOf(GetWorldCanvasGO()); }

    static bool IsMouseOverGUI() { return IsPointerOverInterface(); }
    static bool IsPointerOverUIObject() { return !GetListOfUIElementsUnderPointer().empty(); }
    static bool IsPointerOverUIObject(const Canvas* canvas, Vec2 screenPosition);
    static std::vector<InterfaceHit> GetListOfUIElementsUnderPointer();  // of the mouse

private:
    struct Place {
        const char* name;
        Ref<SceneObject> object;
    };
    SceneObject* Find(Place& place);
    static Canvas* CanvasOf(SceneObject* object) { return object ? object->GetBelowWithInactive<Canvas>() : nullptr; }

    Place overlay{"OverlayCanvas"}, camera{"CameraCanvas"}, world{"WorldCanvas"};
    static Ref<CanvasManager> _instance;
};

// Sets a canvas's scale by the screen's size, through tables for upright and wide screens.
class CanvasDynamicScaler : public Component {
public:
    using Table = std::vector<Vec2>;  // pixels and scale, in ascending order

    Table resolutionAndScaleHeightPortrait{{960, 0.38f}, {1920, 1}, {2436, 1}, {3000, 1}};
    Table resolutionAndScaleWidthPortrait{{800, 0.75f}, {1000, 1}};
    Table resolutionAndScaleHeightLandscape{{720, 0.66f}, {1080, 1}, {1500, 1}, {2000, 1.5f}};
    Table resolutionAndScaleWidthLandscape{{800, 1}, {1000, 1}, {2000, 1.5f}};
    int currRes = -1;  // the larger side at the last update

    float GetCanvasScaleForCurrResolution() const;
    static float GetScaleForRes(float res, const Table& resolutionAndScale);
    void UpdateCanvasScale();

    void OnEnable() override;
    void OnUpdate() override;

private:
    Int2 screen{0};
};
