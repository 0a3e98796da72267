/*
 * Offers several views of a step through a toggle menu. Prepare creates the menu once, EnterStep
 * shows it with the starting mode, and a click leads from the button's id to an index and so to
 * ShowMode. Each view is a set of other actions that are entered and left like a step, with
 * lastView telling which to leave.
 */
#include "scene_lessons/steps/view_modes.h"

#include <algorithm>

#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/steps/present.h"

REGISTER_COMPONENT(SSViewMode, BASE(StepSetupObj), FIELD(startingMode), FIELD(views), FIELD(commonDictionary), FIELD(menuID),
                   FIELD(hideBottonMenu), OVERLOAD(ShowMode, int), OVERLOAD(ShowMode, std::string), METHOD(ResetLast), METHOD(SetDictios),
                   OPEN_TO_CONTENT);

static std::string ButtonOf(int view) { return Concat("vm", view); }

std::string SSViewMode::MenuName() const { return menuID.empty() || menuID == "Default" ? object->Name() : menuID; }

void SSViewMode::Prepare() {
    if (std::exchange(isPrepared, true)) return;
    std::vector<ToggleMenuButtonSpec> buttons;
    for (ViewMode& view : views) {
        // A view's own dictionary has precedence, whereas SetDictios overwrites it.
        if (view.dictionaryFileName.empty()) view.dictionaryFileName = commonDictionary;
        view.id = ButtonOf(int(buttons.size()));
        buttons.push_back({view.id, view.usingName()});
        if (buttons.back().text.empty()) LogError("******************** got a null name on awake ");
    }
    LessonInterface::Get().CreateToggleMenu(MenuName(), buttons, Callback<const std::string&>(this, &SSViewMode::MenuItemClicked));
}

// ---- views ----

void SSViewMode::MenuItemClicked(const std::string& btnId) {
    const auto clicked = std::ranges::find(views, btnId, &ViewMode::id);
    if (clicked == views.end()) return LogWarning("Key not found on ViewMode ", btnId, " [", MenuName(), "]");
    ShowMode(int(clicked - views.begin()));
}

void SSViewMode::ShowMode(int index) {
    // An unknown index returns before ResetLast, so the current view stays.
    if (!HasView(index)) return;
    // Leaving comes first, or the old view's exit could switch off what the new one has just
    // switched on.
    ResetLast();
    LessonInterface::Get().MarkToggleMenu(MenuName(), ButtonOf(index));
    ForEachAction(views[index].otherActives, &StepSetupObj::EnterStep);
    lastView = index;
    MCam* camera = MCam::GetInstance();
    if (camera && views[index].ToSelect) camera->Select(views[index].ToSelect);
}

void SSViewMode::ShowMode(std::string label) {
    for (int i = 0; i < int(views.size()); ++i) {
        // If several views have this name, each is shown in turn and the last one remains.
        if (views[i].menuName == label) ShowMode(i);
    }
}

void SSViewMode::ResetLast() {
    if (HasView(lastView)) ForEachAction(views[lastView].otherActives, &StepSetupObj::ExitStep);
}

void SSViewMode::SetItem(SceneObject* selected) {
    const auto view = std::ranges::find_if(views, [&](const ViewMode& each) { return each.ToSelect && each.ToSelect.Get() == selected; });
    // Only moves the mark; no view is entered or left.
    if (view != views.end()) LessonInterface::Get().MarkToggleMenu(MenuName(), view->id);
}

void SSViewMode::SetDictios() {
    for (ViewMode& view : views) view.dictionaryFileName = commonDictionary;
}

// ---- the step ----

void SSViewMode::EnterStep() {
    Prepare();
    if (!hideBottonMenu) LessonInterface::Get().ShowToggleMenu(MenuName(), ButtonOf(startingMode));
    // Runs even when the menu is kept hidden.
    ShowMode(startingMode);
}

void SSViewMode::ExitStep() {
    LessonInterface::Get().HideToggleMenu(MenuName());
    ResetLast();
}
