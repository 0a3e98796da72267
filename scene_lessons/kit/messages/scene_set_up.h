#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/data/resources.h"
#include "engine/render/renderer.h"
#include "engine/ui/scroll_view.h"
#include "scene_lessons/camera_input/object_views/selectable_object.h"

// Small components that prepare a scene.

// Puts the rich variant of a thing into the scene and goes. Where that one isn't there, nothing is made.
class CreateByCompatibility : public Component {
public:
    Ref<Transform> parent;
    std::string HighQuality;  // below "PC/"
    std::string LowQuality;   // for devices without shaders, which can't run the app

    void OnCreate() override;
};

// Has a copy of a template beside its object as long as it is enabled. The template's place counts from the object above.
class Exp_PrefabInstantiate : public Component {
public:
    Ref<SceneObject> targetPrefab;
    Ref<SceneObject> instance;

    virtual void Enable();
    virtual void Disable();

    void OnEnable() override { Enable(); }
    void OnDisable() override { Disable(); }
};

// Makes its object known to the scene by an id, and with it others that aren't active yet.
class RegisterReference : public Component {
public:
    std::string ID;  // empty: its object's name
    bool registered = false;
    std::vector<Ref<RegisterReference>> inactiveDependents;

    void ForceAwake();
    void OnCreate() override;

private:
    void Register();
};

// Scrolls to the top.
class LayoutAlignOnEnable : public Component {
public:
    Ref<ScrollView> layout;  // none: the one beside it

    void ContentAllign();
    void OnEnable() override { ContentAllign(); }
};

class MoveSiblingOnEnable : public Component {
public:
    int position = 0;  // below 0: the last one
    bool setAsLast = false;

    void OnEnable() override;
};

// Draws something above its siblings.
class FirstSiblingOnEnable : public Component {
public:
    Ref<Transform> targetTransform;

    void OnEnable() override;
};

// Lets a renderer's colour pulse, so many times after each enabling.
class BlinkerScript : public Component {
public:
    float period = 1;
    int numberOfBlinks = -1;  // endless
    int blinks = 0;
    Color startColor, endColor;

    void reset() { blinks = 0; }
    void OnEnable() override;
    void OnUpdate() override;

private:
    double time = 0;  // since the beginning of a pulse
};

// Finds sections of a text: each begins with a line "#id".
class TextTokenHandler : public Component {
public:
    std::shared_ptr<TextAsset> contentHtml;
    std::map<std::string, std::string> content;
    std::string presetPrefix;  // of the ids that are asked for

    std::string GetInfo(const std::string& id);
    void Initialize();
    void ParseContent();
    void OnStart() override { Initialize(); }

private:
    bool initialized = false;
};

class SwitchSceneTester : public Component {
public:
    void OnClick();
};

// What an author planned for each step of an object; a record only.
class ObjectStepManager : public Component {
public:
    struct HighlightColor {
        Ref<SelectableObject> objectToHighlight;
        Color color;
    };
    struct ShowDetail {
        Ref<SelectableObject> objectToShow;
        bool show = false;
    };
    struct ObjectStepHolder {
        bool playScene = false;
        float playAt = 0;
        std::vector<Ref<SelectableObject>> toPutOnTheTable;
        std::vector<HighlightColor> toHighlight;
        std::vector<ShowDetail> toShowDetails;
    };

    std::vector<Ref<SelectableObject>> toPutOnTheTable;
    std::vector<ObjectStepHolder> steps;
};
