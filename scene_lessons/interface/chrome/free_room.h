#pragma once
#include <optional>
#include <vector>

#include "engine/ui/rect_transform.h"

class ExternalAnchors;

// What stands over the part of a scene that bars and panels leave free.

// Between the bars and the side panel of a lesson, in pixels of the screen. The whole screen where there are none.
Rect FreeRoom();

// Spans a rectangle between the side panel and the buttons of the step. Upright screens leave it as it was.
class FitWidthToTopMenu : public Component {
public:
    using Place = RectTransform;

    Ref<RectTransform> targetTransform;  // none: its own

    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<ExternalAnchors> anchors;
    float left = 0, right = 0;  // its own offsets
};

// On upright screens: stands above other panels, as high as there is room, and not at all where there is too little.
class FillRoomAbove : public Component {
public:
    using Place = RectTransform;

    std::vector<Ref<RectTransform>> panels;  // those that are seen count, and so does the side panel
    Ref<RectTransform> content;              // all of it; its layout says how much room is too little
    float most = 340;                        // height
    float above = 96;                        // left to the buttons of the scene
    float distance = 8;

    void OnLateUpdate() override;

private:
    float TopOfPanels() const;
};

// Lowers the side panel where it covers half of the scene: on upright screens.
class UncoverScene : public Component {
public:
    void Uncover();
};

// Keeps something that hangs on the lower edge above the side panel, which covers that part of upright screens.
class AboveSidePanel : public Component {
public:
    using Place = RectTransform;

    float distance = 16;

    void OnLateUpdate() override;

private:
    float usual = 0;  // its height otherwise
    std::optional<float> raisedTo;
    bool wasVertical = false;
};
