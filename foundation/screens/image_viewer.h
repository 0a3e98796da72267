#pragma once
#include <string>
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"

class ExternalAnchors;

// Shows a picture large, with a map on which a frame marks the part that is seen. Scroll view, frame and zoom slider
// follow each other.
class ViewerMinimap : public Component {
public:
    Ref<Image> macroImage, microImage;               // the large picture and the one of the map
    Ref<RectTransform> previewArea, totalPreviewArea;  // the frame, and the map that it lies on
    std::vector<Ref<ExternalAnchors>> anchors;       // what is laid out against other things
    Ref<Mask> mask;                                  // the window of the large picture
    Ref<Slider> slider;
    Ref<ScrollView> macroScrollRect;
    float modifierValue = 0.2f;                      // zoom for each unit of the slider

    void SetSprite(std::shared_ptr<Sprite> picture);
    void ModifyByDrag();     // the scroll view has moved
    void ModifyBySlider();
    void ModifyByMinimap();  // the frame has been moved
    void SetViewArea(Vec2 start, Vec2 end);
    void CheckAwakening();
    void OnDragStart() { lockByMiniMap = true; }
    void OnDragEnd() { lockByMiniMap = false; }

    void OnStart() override { CheckAwakening(); }
    void OnLateUpdate() override;
    void OnDisable() override { lockByMiniMap = false; }

private:
    void FitPicture();

    Ref<RectTransform> macroImageTransform, maskTransform;
    Vec2 window{0};  // its size when the picture was fitted
    Vec2 fit{1};     // the share of it that the whole picture fills
    bool hasAwaken = false;
    bool lockByMiniMap = false;  // the frame is dragged
};

// The one viewer of the app, over everything else; made when it is first asked for.
class ImageViewer : public Component {
public:
    Ref<ViewerMinimap> minimap;

    static ImageViewer* Instance();
    static void SetSprite(std::shared_ptr<Sprite> picture);
    static void SetSprite(std::shared_ptr<Texture> texture);
    static void SetSprite(const std::string& path);
    static void Open();
    static void Close();
    void CloseViewer() { Close(); }

private:
    static Ref<SceneObject> viewerPrefab;
    static Ref<ImageViewer> _instance;
    bool isOpen = false;
};

// Opens an image's picture in the viewer.
class ImageViewerCallByButton : public Component {
public:
    Ref<Image> targetImage;

    void CallViewer();
};

// Makes a picture larger and smaller step by step.
class UIResizableImage : public Component {
public:
    float mod = 1, Max = 4, mathMod = 0.2f;

    void ScaleUp() { Scale(std::min(mod + mathMod, Max)); }
    void ScaleDown() { Scale(std::max(mod - mathMod, 1.0f)); }
    void ReScale(float value) { mod = value; }  // counts from the next step on
    void OnStart() override { startingScale = transform->LocalScale(); }

private:
    void Scale(float to);

    Vec3 startingScale{1};
};
