/*
 * Turns step objects with rule lists into rows of the step table, each with a holder object that
 * carries step actions. LetItBe walks the objects below sceneSteps and hands those that are not
 * viewpoints to GiveSSToGO, which runs the converters one after another over the same rules. A
 * converter picks the rules it knows by command and message name. It finds or adds its action on
 * the holder, so that rules of a kind gather there instead of making one component each.
 */
#include "scene_lessons/steps/legacy_conversion.h"

#include <algorithm>

#include "foundation/core/file_helpers.h"
#include "scene_lessons/steps/activation.h"
#include "scene_lessons/steps/animation.h"
#include "scene_lessons/steps/camera_target.h"
#include "scene_lessons/steps/interface.h"
#include "scene_lessons/steps/legacy_rules.h"
#include "scene_lessons/steps/messages.h"
#include "scene_lessons/steps/model_views.h"

REGISTER_COMPONENT(SOBtoSS, FIELD(SSMan), FIELD(sceneSteps), METHOD(LetItBe), METHOD(GiveSSToGO));

using Rule = ObjectBehaviourAtribute;

static bool IsOneOf(const std::string& text, std::initializer_list<const char*> words) { return std::ranges::count(words, text) > 0; }

// ---- rules that have an action of their own: all of a kind go into one ----

template <class Action>
static Action* TheOnly(SceneObject& holder) { return holder.GetOrAdd<Action>(); }

// Null and repeated entries are dropped: two rules that show the same object give one entry.
template <class T>
static void AddOnce(std::vector<Ref<T>>& list, T* entry) {
    if (entry && !std::ranges::count(list, Ref<T>(entry))) list.push_back(entry);
}

// The entry for a target in a list of records that each have one.
template <class Record, class T>
static Record& RecordFor(std::vector<Record>& records, Ref<T> Record::*field, T* target) {
    // A second rule for a target edits the record of the first: Start "Open" and End "Close" for
    // one animator become enter and exit of a single set-up.
    for (Record& record : records) {
        if ((record.*field).Get() == target) return record;
    }
    // The returned reference holds only until the list grows again, so callers use it at once.
    records.emplace_back().*field = target;
    return records.back();
}

static void ConvertActivity(SceneObject& holder, const std::vector<Rule>& rules, bool startsOff) {
    for (const Rule& rule : rules) {
        // Each call takes one half: startsOff true collects the objects to switch off, false those
        // of all other ToggleActive rules. The action is created only for a matching rule, so no
        // empty one is added.
        if (rule.command != Rule::ToggleActive || !rule.target || (rule.inputOne == "startsOff") != startsOff) continue;
        AddOnce(startsOff ? TheOnly<SSDeactivateGOs>(holder)->objectsToDeactivate : TheOnly<SSActivateGOs>(holder)->objectsToActivate,
                rule.target.Get());
    }
}

template <class Convert>
static void ForEachMessage(const std::vector<Rule>& rules, const char* message, Convert convert) {
    // Names are compared exactly, case included. Rules without a target never reach convert, which
    // may therefore use rule.target unchecked.
    for (const Rule& rule : rules) {
        if (rule.command == Rule::SendMessageSTR && rule.target && rule.inputOne == message) convert(rule);
    }
}

static void ConvertViews(SceneObject& holder, const std::vector<Rule>& rules) {
    ForEachMessage(rules, "HighlightWithHex", [&](const Rule& rule) {
        auto& highlights = TheOnly<SSHighlightMObjs>(holder)->highlights;
        // Two highlight rules for one target leave one record with the colour of the later rule.
        RecordFor(highlights, &StepHighlightSetup::highlightable, rule.target.Get()).color = eXtendsString::ToColor(rule.inputTwo);
    });
    ForEachMessage(rules, "ShowCutted", [&](const Rule& rule) {
        if (auto* view = rule.target->Get<MOShowCutted>()) AddOnce(TheOnly<SSShowCut>(holder)->CuttedObjects, view);
    });
    ForEachMessage(rules, "ShowTransparent", [&](const Rule& rule) {
        if (auto* view = rule.target->Get<MOAlphaControl>()) AddOnce(TheOnly<SSShowTransparency>(holder)->Transparencies, view);
    });
    ForEachMessage(rules, "Show", [&](const Rule& rule) {
        if (auto* view = rule.target->Get<MOToggleActive>()) AddOnce(TheOnly<SSMOToggleAct>(holder)->mots, view);
    });
}

static void ConvertAnimations(SceneObject& holder, const std::vector<Rule>& rules) {
    ForEachMessage(rules, "PlayAnimation", [&](const Rule& rule) {
        auto* animator = rule.target->Get<Animator>();
        if (!animator) return;
        AnimatorSetup& setup = RecordFor(TheOnly<SSAnimator>(holder)->animators, &AnimatorSetup::target, animator);
        if (rule.condition == "Start") setup.enter = rule.inputTwo;
        if (rule.condition == "End") setup.exit = rule.inputTwo;
    });
}

// ---- all other messages ----

template <class Action, class Value>
static void ConvertMessage(SceneObject& holder, const Rule& rule, const Value& value) {
    // One action per target and message type: a Start and an End rule for the same target fill its
    // enter and exit halves.
    const auto all = holder.GetAll<Action>();
    const auto found = std::ranges::find_if(all, [&](Action* each) { return each->messageTarget == rule.target; });
    Action* action = found == all.end() ? holder.Add<Action>() : *found;
    action->messageTarget = rule.target;
    if (rule.condition == "Start") {
        action->sendOnEnter = rule.inputOne;
        action->onEnterParamenter = value;
    } else if (rule.condition == "End") {
        action->sendOnExit = rule.inputOne;
        action->onExitParamenter = value;
    }
}

static void ConvertMessages(SceneObject& holder, const std::vector<Rule>& rules) {
    for (const Rule& rule : rules) {
        // As text messages these names are left to the view and animation converters; the
        // opposites among them, such as Hide and ShowWhole, yield no action at all.
        const bool isView = IsOneOf(rule.inputOne, {"PlayAnimation", "HighlightWithHex", "Unhighlight", "Hide", "Show", "ShowWhole",
                                                    "ShowCutted", "ShowTransparent", "ShowOpaque"});
        if (rule.command == Rule::SendMessageSTR && !isView) ConvertMessage<SSSendMessage>(holder, rule, rule.inputTwo);
        // Text that is no number becomes 0.
        if (rule.command == Rule::SendMessageFLT) ConvertMessage<SSSendFloatMessage>(holder, rule, ParseNumber(rule.inputTwo).value_or(0));
        // The first Select rule decides; later ones find the action and are skipped. The camera's
        // target is the interacting object, not the one that got the message.
        if (rule.command == Rule::SendMessageGO && rule.inputOne == "Select" && !holder.Get<SSSetCameraTarget>()) {
            holder.Add<SSSetCameraTarget>()->target = rule.interactingObject;
        }
    }
}

// ---- step objects ----

void SOBtoSS::GiveSSToGO(SceneObject* go) {
    const auto* old = go ? go->Get<StepObjectBehavior>() : nullptr;
    if (!old || !SSMan) return;
    const std::string stepID = ReplaceAll(go->Name(), "Step - ", "");
    SceneObject* holder = SceneObject::Create(stepID, SSMan->object);
    SSMan->sceneSetup.emplace_back(stepID, holder);

    // In the order in which the actions are to run.
    ConvertActivity(*holder, old->Behaviours, false);
    ConvertActivity(*holder, old->Behaviours, true);
    ConvertViews(*holder, old->Behaviours);
    ConvertAnimations(*holder, old->Behaviours);
    ConvertMessages(*holder, old->Behaviours);
    if (old->showPH) holder->Add<SSSetTipActive>();
}

void SOBtoSS::LetItBe() {
    if (!sceneSteps || !SSMan) return LogWarning("SOBtoSS: it needs the step objects and the step table");
    for (SceneObject* each : sceneSteps->Below()) {
        const bool isViewpoint = IsOneOf(each->Name(), {"Camera Anchor", "SecondPoint", "SecondView", "ThirdView", "ForthView"});
        // Objects without a StepObjectBehavior may come along too; GiveSSToGO passes over them.
        if (!isViewpoint && each->Name() != object->Name()) GiveSSToGO(each);
    }
    // Comes after the loop so that all new rows are in the table; GiveSSToGO on its own does not
    // call it.
    SSMan->Init();
}
