/*
 * Switches the views of a step's models on entry and back on exit: cut open, see-through,
 * highlighted, or with their parts swapped. Models that have gone are passed over. The cut and
 * fade actions ask a model for its present state first, so that a refresh, which runs the entry
 * again, doesn't switch it twice. Highlights are instead taken off and set anew, and parts go by
 * how they started.
 */
#include "scene_lessons/steps/model_views.h"

#include "scene_lessons/camera_input/object_views/highlight_contract.h"
#include "scene_lessons/steps/present.h"

REGISTER_RECORD(StepHighlightSetup, FIELD(highlightable), FIELD(color), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSCutMObjs, BASE(StepSetupObj), FIELD(objectsToCut), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSShowCut, BASE(StepSetupObj), FIELD(CuttedObjects), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSShowTransparency, BASE(StepSetupObj), FIELD(Transparencies), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSHighlightMObjs, BASE(StepSetupObj), FIELD(highlights), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSFadeAndHighlight, BASE(StepSetupObj), FIELD(desiredAlpha), FIELD(Transparencies), FIELD(highlights),
                   METHOD(CopyHighlightsFromSS), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSMOToggleAct, BASE(StepSetupObj), FIELD(mots), OPEN_TO_CONTENT);

// ---- cut open ----

void SSCutMObjs::EnterStep() {
    ForEachPresent(objectsToCut, [](MOShowCutted& model) { model.showingCutted ? void() : model.ShowCutted(); });
}
void SSCutMObjs::ExitStep() {
    ForEachPresent(objectsToCut, [](MOShowCutted& model) { model.showingCutted ? model.ShowWhole() : void(); });
}

void SSShowCut::EnterStep() {
    // This asks isCutted where SSCutMObjs asks showingCutted. They are separate members of the
    // model, so the two actions can't simply be merged.
    ForEachPresent(CuttedObjects, [](MOShowCutted& model) { model.isCutted ? void() : model.ShowCutted(); });
}
void SSShowCut::ExitStep() {
    ForEachPresent(CuttedObjects, [](MOShowCutted& model) { model.isCutted ? model.ShowWhole() : void(); });
}

// ---- see-through ----

static void ShowOpaque(const std::vector<Ref<MOAlphaControl>>& models) {
    // A model whose alpha is already off is left as it is, so a second exit asks nothing of it.
    ForEachPresent(models, [](MOAlphaControl& model) { model.alpha ? model.ShowOpaque() : void(); });
}

void SSShowTransparency::EnterStep() {
    ForEachPresent(Transparencies, [](MOAlphaControl& model) { model.alpha ? void() : model.ShowTransparent(); });
}
void SSShowTransparency::ExitStep() { ShowOpaque(Transparencies); }

// ---- highlighted ----

static void Unhighlight(const std::vector<StepHighlightSetup>& highlights) {
    for (const StepHighlightSetup& setup : highlights) {
        if (!setup.highlightable) continue;
        for (IMOHighlight* view : setup.highlightable->GetAll<IMOHighlight>()) view->Unhighlight();
    }
}

static void Highlight(const std::vector<StepHighlightSetup>& highlights) {
    for (const StepHighlightSetup& setup : highlights) {
        if (!setup.highlightable) continue;
        for (IMOHighlight* view : setup.highlightable->GetAll<IMOHighlight>()) {
            view->Unhighlight();  // the same colour twice would switch it off
            view->Highlight(setup.color);
        }
    }
}

void SSHighlightMObjs::EnterStep() { Highlight(highlights); }
void SSHighlightMObjs::ExitStep() { Unhighlight(highlights); }

// ---- both ----

void SSFadeAndHighlight::EnterStep() {
    ForEachPresent(Transparencies, [&](MOAlphaControl& model) {
        if (model.alpha) return;
        // A model whose object is switched off gets desiredAlpha but isn't shown transparent here,
        // so its alpha can still be off at a refresh. By then alphaForTransparent is already 0.2
        // instead of, say, 0.5, and try_emplace leaves the kept 0.5 in place.
        originalAlphas.try_emplace(&model, model.alphaForTransparent);
        model.alphaForTransparent = desiredAlpha;
        if (model.object->IsActive()) model.ShowTransparent();
    });
    Highlight(highlights);
}

void SSFadeAndHighlight::ExitStep() {
    ShowOpaque(Transparencies);
    // Emptying the map lets the next entry keep the values that hold by then.
    for (const auto& [model, alpha] : std::exchange(originalAlphas, {})) {
        if (model) model->alphaForTransparent = alpha;
    }
    Unhighlight(highlights);
}

void SSFadeAndHighlight::CopyHighlightsFromSS() {
    const auto* other = Get<SSHighlightMObjs>();
    // This appends, so a second call adds the same highlights once more.
    if (other) highlights.insert(highlights.end(), other->highlights.begin(), other->highlights.end());
}

// ---- parts ----

void SSMOToggleAct::Show(bool asAtTheBeginning) {
    // The entry passes false: parts that start on compare unequal and are hidden, those that start
    // off are shown. The exit passes true and turns both round. What is shown at the moment plays
    // no role, so a repeated call asks for the same again.
    ForEachPresent(mots, [&](MOToggleActive& parts) { parts.startsOn == asAtTheBeginning ? parts.Show() : parts.Hide(); });
}
