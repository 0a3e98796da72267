/*
 * Finds parts of a model by words in their names and switches them on and off as groups.
 * MOShowCutted sorts children into two lists and shows one in place of the other, while
 * MOToggleActive gathers a single list that is shown or hidden as a whole. Names are compared in
 * lower case, and lists filled by hand are added to rather than replaced. Both components switch
 * their parts through the same helper, which passes over empty references.
 */
#include "scene_lessons/camera_input/object_views/shown_parts.h"

REGISTER_COMPONENT(MOShowCutted, BASE(MOMenuBehaviour), FIELD(cutted), FIELD(whole), FIELD(addCuttedAutomatically),
                   FIELD(addMeshAsWhole), FIELD(onCut), FIELD(onWhole), METHOD(Show), METHOD(ShowCutted), METHOD(ShowWhole),
                   METHOD(ToggleShowingCutted), METHOD(FindEm),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(MOToggleActive, FIELD(togglingObjects), FIELD(startsOn), FIELD(ignoreGroups), FIELD(getMeshes), FIELD(getCuts),
                   FIELD(getHighlights), METHOD(Show), METHOD(Hide), OPEN_TO_CONTENT);

static void SetActive(const std::vector<Ref<SceneObject>>& objects, bool active) {
    const auto all = objects;  // hooks of the objects may change the list
    for (const auto& each : all) {
        if (each) each->SetActive(active);
    }
}

// ---- cut open ----

bool MOShowCutted::FindParts() {
    bool found = false;
    for (SceneObject* child : object->Children()) {
        const std::string name = ToLowerAscii(child->Name());
        const auto has = [&](const char* word) { return name.find(word) != name.npos; };
        // "cutted" is looked for first and wins: "Mesh_Cutted" goes to the cut parts, although it
        // also contains "mesh".
        const bool isCut = has("cutted");
        if (!isCut && !has("whole") && !(addMeshAsWhole && has("mesh"))) continue;
        (isCut ? cutted : whole).push_back(child);
        found = true;
    }
    return found;
}

void MOShowCutted::OnCreate() {
    if (addCuttedAutomatically) FindParts();
    if (cutted.empty() && whole.empty()) LogWarning("No cutted/whole fond for ", object->Name());
}

void MOShowCutted::FindEm() {
    if (!FindParts()) return LogWarning("No cutted/whole fond for ", object->Name());
    // With the names searched once, an OnCreate that runs later doesn't collect the same children
    // a second time.
    addCuttedAutomatically = addMeshAsWhole = false;
}

void MOShowCutted::Show(bool cutOpen) {
    // The events tell of changes only. A first ShowWhole() still switches the parts, but onWhole
    // stays silent because showingCutted starts as false.
    const bool isNew = showingCutted != cutOpen;
    showingCutted = isCutted = cutOpen;
    // Hiding comes before showing, so a part that is in both lists ends up visible.
    SetActive(cutOpen ? whole : cutted, false);
    SetActive(cutOpen ? cutted : whole, true);
    if (isNew) (cutOpen ? onCut : onWhole)();
}

// ---- groups of parts ----

void MOToggleActive::OnCreate() {
    for (SceneObject* each : object->BelowWithInactive()) {
        // Without ignoreGroups a mesh inside a child group is left to that group and not switched
        // by itself.
        if (!ignoreGroups && each->Parent() != object) continue;
        const std::string name = ToLowerAscii(each->Name());
        const auto has = [&](const char* word) { return name.find(word) != name.npos; };
        if ((getMeshes && has("mesh")) || (getCuts && has("cutted")) || (getHighlights && has("highlight"))) {
            togglingObjects.push_back(each);
        }
    }
    SetParts(startsOn);
}

void MOToggleActive::SetParts(bool active) { SetActive(togglingObjects, active); }
