/*
 * Brings a scene lesson up in a fixed order: the track is set up, its first step for this scene is
 * chosen, the side panel, texts and breadcrumbs are filled, and only then is the step selected, so
 * that they are there to show it. Without a track or a step it logs an error and still opens the
 * panel.
 */
#include "scene_lessons/interface/lesson/lesson_start.h"

#include <algorithm>

#include "engine/core/world.h"
#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"
#include "scene_lessons/framework/scene_loading.h"
#include "scene_lessons/framework/step_setup.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/chrome/breadcrumbs.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

REGISTER_COMPONENT(SceneLessonStart);

// Where the learner was, else what the scene asks for, else the first step that this scene shows.
static TrackStep* FirstStep(Track& track) {
    const std::string& scene = ActiveSceneName();
    // Below 0 no step has been chosen yet, so Current() is not asked.
    TrackStep* former = track.currentStep >= 0 ? track.Current() : nullptr;
    if (former && former->sceneId == scene) return former;
    const auto* setups = StepSetupManager::Existing();
    TrackStep* asked = setups ? track.SelectStep(setups->initialStepID, false) : nullptr;
    if (asked) return asked;
    const auto found = std::ranges::find(track.stepsList, scene, &TrackStep::sceneId);
    return found == track.stepsList.end() ? nullptr : *found;
}

void SceneLessonStart::OnStart() {
    TrackManager::SetupTrack();
    Track* track = TrackManager::GetCurrentTrack();
    TrackStep* first = track ? FirstStep(*track) : nullptr;
    if (!first) LogError("The scene ", ActiveSceneName(), " has no step in any track");
    // A first step at index 3 sets 2, one at index 0 sets -1.
    if (first) track->currentStep = track->GetIndex(first->id) - 1;  // upright screens begin with the next one

    auto* interface = InterfaceInitializer::Instance();
    if (SceneObject* bar = interface->InitializeNavigationPanel()) ContentMenu::StartUp(bar);
    if (auto* texts = SideHtmlContentManager::Instance()) texts->Init();
    if (track) BreadcrumbsMenu::SetupStructure(track);
    if (first && !StartSceneAtParticularStep::IsForThisScene()) {
        StepSetupManager::Instance()->initialStepID.clear();
        // Skipped if one of the calls above has already moved the track on to this step.
        if (track->Current() != first || track->currentStep < 0) TrackManager::SelectStepById(first->id);
    }
    interface->StartRoutine("OpenHtmlPanel");  // once the first layouts have settled
}
