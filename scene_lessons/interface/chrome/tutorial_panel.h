#pragma once
#include "engine/ui/rect_transform.h"

// Keeps the side panel closed while a tutorial panel comes up.
class TutorialPanelHandler : public Component {
public:
    bool hideSidePanel = true;    // it stays closed afterwards
    bool openConfigMenu = false;

    void OnEnable() override;
    void OnDisable() override;

private:
    Routine Hider();
};

// Hangs a tutorial panel on the bar above the scene.
class TutorialPanelSetExternalAnchors : public Component {
public:
    using Place = RectTransform;
    enum PanelType { COVER_3D, COVER_TOP, PARENT };

    PanelType type = COVER_3D;
    void OnStart() override;
};
ENUM_NAMES(TutorialPanelSetExternalAnchors::PanelType, COVER_3D, COVER_TOP, PARENT)
