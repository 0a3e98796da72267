#pragma once
#include "catalogue/packages/remote_object_config.h"
#include "engine/testing/stage.h"
#include "engine/ui/rect_transform.h"
#include "foundation/screens/content_root.h"
#include "lesson_player/core/reader.h"
#include "lesson_player/core/viewer.h"
#include "lesson_player/elements/text.h"

// For tests: a white page with the shipped elements on it, as an experience file describes them, and a package for their
// pictures and sounds.
class LessonPage {
public:
    explicit LessonPage(Int2 screen = {1920, 1080}) {
        stage.SetScreen(screen);
        QelMCText::h1FontSize = 0;
        root = stage.Load(R"(<object name="Page" rect="fill"><Canvas/><QelMCManager/></object>)");
        SceneObject* viewer = SceneObject::Create("Viewer");
        viewer->SetActive(false);  // it would open an experience by itself
        ExperienceViewerManager::instance = viewer->Add<ExperienceViewerManager>();
        ExperienceViewerManager::instance->currExperience = &package;
    }

    // The panel that holds what the text describes.
    SceneObject* Read(const std::string& text) {
        SceneObject* panel = MCSetupReader::ReadFile("[Panel]\n" + text + "\n[End]", MCTagSpecs::GetInstance());
        if (panel) QelMCManager::instance->ShowContent(panel);
        stage.Frame(3);
        return panel;
    }
    template <class T>
    T* Read(const std::string& text) {
        SceneObject* panel = Read(text);
        return panel ? panel->GetBelowWithInactive<T>() : nullptr;
    }
    void Click(const Component* on) { stage.Click(static_cast<RectTransform*>(on->transform)->WorldRect().Center()); }

    Stage stage;
    RemoteObjectSetupConfig package{"", "Trial", RemoteObjectSetupConfig::Experience, 1, ""};
    SceneObject* root = nullptr;
};
