// How annotations are kept: for the next visit while the app runs, and in a file for all later ones.
#include <cstdio>

#include "engine/core/world.h"
#include "foundation/core/xml_manipulator.h"
#include "scene_lessons/interface/annotations/annotation_manager.h"

// These names are also tags in the saved text. ReadState closes a broken text with them by hand,
// so a renamed type or panels field needs the same change there.
REGISTER_RECORD(AnnotationManagerMk2::AnnotationManagerMk2SS, FIELD(showing), FIELD(panels));

using Manager = AnnotationManagerMk2;
using AnchorSS = AnnotationAnchor::AnnotationAnchorSS;

// ---- writing ----

// What is waiting for its object belongs to it, too. One that was only just begun doesn't.
Manager::AnnotationManagerMk2SS Manager::State(bool keepTyping) const {
    AnnotationManagerMk2SS state{showing, {}};
    for (const auto& anchor : allAnchors) {
        // Refs whose annotation is gone are skipped. An open annotation is written as soon as it
        // holds something.
        if (anchor && !(anchor == currentAnchor && anchor->Empty())) state.panels.push_back(anchor->SaveState(keepTyping));
    }
    for (const auto& [id, waiting] : toRestoreLater) state.panels.insert(state.panels.end(), waiting.begin(), waiting.end());
    return state;
}

std::string Manager::Serialize() {
    const std::string text = XmlManipulator::SerializeObject(State(false));
    // The file gets its own state, which includes a text still being typed; without changes since
    // the last write this does nothing.
    Save();
    return text;
}

std::string Manager::File() const {
    // A scene name that isn't a plain folder name gives an empty path, which Save and RestoreFile
    // take as "no file".
    return IsSinglePathComponent(sceneName) ? Concat(PersistentFolder(), '/', sceneName, "/annotations.xml") : "";
}

void Manager::SomethingChanged() {
    Manager* manager = Existing();
    if (!manager) return;
    manager->hasChanged = true;
    // Each change starts the second anew: changes at 0 and 0.6 seconds lead to one write at 1.6.
    manager->CancelCalls("Save");
    manager->CallLater("Save", 1);
}

void Manager::SaveBeforeTheEnd() {
    if (instance) instance->Save();
}

void Manager::Save() {
    // Reads and clears the flag in one go, so a second call without a new change ends here.
    if (!std::exchange(hasChanged, false)) return;
    CancelCalls("Save");
    const std::string file = File();
    const AnnotationManagerMk2SS state = State(true);
    if (file.empty()) return;
    // With nothing left the file is deleted, so a removed annotation can't return from an old one.
    const bool isKept = state.panels.empty() ? DeleteFile(file) : WriteText(file, XmlManipulator::SerializeObject(state));
    hasChanged = !isKept;  // the next chance may be better
}

// ---- reading ----

// A text that breaks off still has all annotations before that point.
static std::optional<Manager::AnnotationManagerMk2SS> ReadState(const std::string& text) {
    if (auto state = XmlManipulator::DeserializeObject<Manager::AnnotationManagerMk2SS>(text)) return state;
    static constexpr std::string_view kEnd = "</AnnotationAnchorSS>";
    // Cut in the middle of the third annotation, the text is kept up to the end of the second, and
    // two come back. Without one complete annotation there is no result.
    const size_t last = text.rfind(kEnd);
    if (last == text.npos) return {};
    auto state = XmlManipulator::DeserializeObject<Manager::AnnotationManagerMk2SS>(
        text.substr(0, last + kEnd.size()) + "</panels></AnnotationManagerMk2SS>");
    if (state) LogWarning("Annotations: the saved ones are damaged; ", state->panels.size(), " of them could be read");
    return state;
}

static bool IsSound(const AnchorSS& state) {
    return IsFinite(state.position) && IsFinite(state.lookThrough) && IsFinite(state.anchorPos) && IsFinite(state.scale) && state.scale > 0;
}

void Manager::RestoreFile() {
    const std::string file = File();
    const auto text = file.empty() ? std::nullopt : ReadText(file);
    if (text) Restore(*text);
}

void Manager::Restore(const std::string& serial) {
    wasRestored = true;
    const auto state = ReadState(serial);
    // Leaves before ClearAll: an unreadable text must not cost the annotations that are already
    // there.
    if (!state) return LogError("Annotations: the saved ones can't be read");
    ClearAll();
    virtualAnchors = 0;
    for (const AnchorSS& saved : state->panels) {
        if (!IsSound(saved)) {
            LogWarning("Annotations: one of step ", saved.stepId, " is damaged and left out");
        } else if (saved.anchorIdU.empty()) {
            RestoreInSpace(saved);
        } else {
            // Stored before the wait begins, because LateRestore looks here. When two annotations
            // share an object, one call takes all that are stored and a later one finds none.
            toRestoreLater[saved.anchorIdU].push_back(saved);
            PersistenceManager::WaitForReference(saved.anchorIdU, {this, &Manager::LateRestore});
        }
    }
    state->showing ? Show() : Hide(true);
}

AnnotationAnchor* Manager::DoRestore(SceneObject* target, const AnchorSS& state) {
    auto* anchor = target->Add<AnnotationAnchor>();
    anchor->targetMaterial = defaultMaterial;
    anchor->SetColour(defaultColor);
    anchor->defaultDistance = state.defaultDistance;
    anchor->Restore(state);
    // From here on State writes it with the others.
    allAnchors.emplace_back(anchor);
    return anchor;
}

// Its object has no id that lasts: it stands by itself where that was.
void Manager::RestoreInSpace(const AnchorSS& state) {
    char name[32];
    std::snprintf(name, sizeof name, "VirtualAnchor%03d", virtualAnchors++);
    SceneObject* holder = SceneObject::Create(name);
    holder->transform->SetPosition(state.anchorPos);
    DoRestore(holder, state);
}

// The step may have been shown already.
void Manager::LateRestore(const std::string& idU, SceneObject* target) {
    // Takes the entry out of the map, so that State doesn't write these twice, as waiting and as
    // restored.
    const auto waiting = toRestoreLater.extract(idU);
    if (!waiting) return;
    for (const AnchorSS& state : waiting.mapped()) {
        AnnotationAnchor* anchor = DoRestore(target, state);
        // Before the first step is shown nothing can be matched; ShowAnnStep comes later.
        if (shownStep.empty()) continue;
        ShowInStep(*anchor);
        if (showing) anchor->EnableSelect();
    }
}

// Ids may have been drawn anew, and objects may be gone: the learner must find the annotations of this step all the same.
Routine Manager::StopWaiting() {
    co_await Seconds(1);
    // The map is emptied first, since the loop puts annotations of other steps back into it.
    for (auto& [id, waiting] : std::exchange(toRestoreLater, {})) {
        // An annotation of an object without an id is stored under the empty one, which can't be
        // looked up.
        SceneObject* target = id.empty() ? nullptr : PersistenceManager::GetReference(id);
        for (const AnchorSS& state : waiting) {
            if (state.stepId != shownStep) {
                toRestoreLater[id].push_back(state);
            } else if (target && !target->IsDoomed()) {
                DoRestore(target, state);
            } else {
                RestoreInSpace(state);
            }
        }
    }
    if (showing) Show();
}

// ---- what goes ----

void Manager::Forget(AnnotationAnchor* anchor) {
    if (instance) std::erase(instance->allAnchors, Ref(anchor));
}

void Manager::ObjectIsGone(AnnotationAnchor* anchor) {
    Manager* manager = Existing();
    // When the whole scene goes, nothing is moved. If the anchor is no longer in the list, Forget
    // has struck it out, and what the learner deleted must not come back.
    if (!manager || IsSceneUnloading() || std::erase(manager->allAnchors, Ref(anchor)) == 0 || anchor->Empty()) return;
    const AnchorSS state = anchor->SaveState(true);
    manager->toRestoreLater[state.anchorIdU].push_back(state);
}
