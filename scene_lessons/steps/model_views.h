#pragma once
#include <map>
#include <vector>

#include "scene_lessons/camera_input/object_views/shown_parts.h"
#include "scene_lessons/camera_input/object_views/transparency.h"
#include "scene_lessons/framework/step_setup.h"

// Step actions that show models cut open, see-through, highlighted, or without some of their parts.

class SSCutMObjs : public StepSetupObj {
public:
    std::vector<Ref<MOShowCutted>> objectsToCut;

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }
};

class SSShowCut : public StepSetupObj {
public:
    std::vector<Ref<MOShowCutted>> CuttedObjects;

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }
};

class SSShowTransparency : public StepSetupObj {
public:
    std::vector<Ref<MOAlphaControl>> Transparencies;

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }
};

struct StepHighlightSetup {
    Ref<SceneObject> highlightable;
    Color color{0, 0, 1, 1};
};

class SSHighlightMObjs : public StepSetupObj {
public:
    std::vector<StepHighlightSetup> highlights;

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }
};

// Brings some models out by letting others fade.
class SSFadeAndHighlight : public StepSetupObj {
public:
    float desiredAlpha = 0.2f;
    std::vector<Ref<MOAlphaControl>> Transparencies;
    std::vector<StepHighlightSetup> highlights;

    void CopyHighlightsFromSS();  // for authors: those of the SSHighlightMObjs beside it

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }

private:
    std::map<Ref<MOAlphaControl>, float> originalAlphas;
};

// Hides parts that are there at the beginning, and shows those that aren't.
class SSMOToggleAct : public StepSetupObj {
public:
    std::vector<Ref<MOToggleActive>> mots;

    void EnterStep() override { Show(false); }
    void ExitStep() override { Show(true); }
    void RefreshStep() override {}

private:
    void Show(bool asAtTheBeginning);
};
