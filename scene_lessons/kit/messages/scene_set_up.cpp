/*
 * Prepares scenes with small components that are tied to the moments of an object's life. Some do
 * their work on creation and then remove themselves, some put things in place with each enabling,
 * and the pulse runs by the frame. The text sections are read once, at the start or at the first
 * question, whichever comes first.
 */
#include "scene_lessons/kit/messages/scene_set_up.h"

#include <cmath>
#include <sstream>

#include "engine/core/paths.h"
#include "engine/core/text.h"
#include "engine/data/template.h"
#include "foundation/scene/reference_manager.h"
#include "scene_lessons/framework/scene_loading.h"

REGISTER_COMPONENT(CreateByCompatibility, FIELD(parent), FIELD(HighQuality), FIELD(LowQuality), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Exp_PrefabInstantiate, FIELD(targetPrefab), OPEN_TO_CONTENT);
REGISTER_COMPONENT(RegisterReference, FIELD(ID), FIELD(inactiveDependents), OPEN_TO_CONTENT);
REGISTER_COMPONENT(LayoutAlignOnEnable, FIELD(layout), METHOD(ContentAllign), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MoveSiblingOnEnable, FIELD(position), FIELD(setAsLast), OPEN_TO_CONTENT);
REGISTER_COMPONENT(FirstSiblingOnEnable, FIELD(targetTransform), OPEN_TO_CONTENT);
REGISTER_COMPONENT(BlinkerScript, FIELD(period), FIELD(numberOfBlinks), FIELD(startColor), FIELD(endColor), METHOD(reset), OPEN_TO_CONTENT);
REGISTER_COMPONENT(TextTokenHandler, FIELD(contentHtml), FIELD(presetPrefix), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SwitchSceneTester, METHOD(OnClick));
REGISTER_RECORD(ObjectStepManager::HighlightColor, FIELD(objectToHighlight), FIELD(color), OPEN_TO_CONTENT);
REGISTER_RECORD(ObjectStepManager::ShowDetail, FIELD(objectToShow), FIELD(show), OPEN_TO_CONTENT);
REGISTER_RECORD(ObjectStepManager::ObjectStepHolder, FIELD(playScene), FIELD(playAt), FIELD(toPutOnTheTable), FIELD(toHighlight),
                FIELD(toShowDetails), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ObjectStepManager, FIELD(toPutOnTheTable), FIELD(steps), OPEN_TO_CONTENT);

// Whoever runs the app at all draws with what the rich variant needs.
void CreateByCompatibility::OnCreate() {
    const std::string name = "PC/" + HighQuality;
    if (HasResource<Template>(name)) {
        if (SceneObject* made = FindTemplate(name)) made->Copy(parent ? parent->object : nullptr);
    }
    // The object goes in both cases, so it can't serve as the parent of the copy.
    object->Destroy();
}

void Exp_PrefabInstantiate::Enable() {
    // A second call while a copy exists must not make another, since only one can be remembered
    // and destroyed.
    if (!targetPrefab || instance) return;
    instance = targetPrefab->Copy(object->Parent(), Placement::KeepWorld);
    // The template's world place becomes the local one of the copy: a template at x = 1 below a
    // plain parent at x = 5 ends up at x = 6.
    instance->transform->SetLocalPosition(targetPrefab->transform->Position());
    instance->transform->SetLocalRotation(targetPrefab->transform->Rotation());
}

void Exp_PrefabInstantiate::Disable() {
    if (instance) instance->Destroy();
    // Without this the next Enable would take the old copy for a living one and make none.
    instance = nullptr;
}

// ---- references ----

void RegisterReference::Register() {
    if (ID.empty()) ID = object->Name();
    // An object can come here twice, first through ForceAwake from another and later through its
    // own OnCreate; the flag keeps it to one registration.
    if (!std::exchange(registered, true)) ReferenceManager::Register(ID, object);
}

void RegisterReference::ForceAwake() {
    Register();
    Destroy();
}

void RegisterReference::OnCreate() {
    Register();
    for (const auto& dependent : inactiveDependents) {
        // An inactive object doesn't get its OnCreate yet, so it is registered from here.
        if (dependent) dependent->ForceAwake();
    }
    Destroy();
}

// ---- places in the interface ----

void LayoutAlignOnEnable::ContentAllign() {
    if (!layout) layout = Get<ScrollView>();
    if (layout) layout->SetVerticalPosition(1);  // holds through the next layouts
}

void MoveSiblingOnEnable::OnEnable() {
    // setAsLast wins over any position.
    if (position < 0 || setAsLast) {
        object->MoveToLast();
    } else {
        object->SetSiblingIndex(position);
    }
}

void FirstSiblingOnEnable::OnEnable() {
    if (targetTransform) targetTransform->object->MoveToLast();
}

// ---- a pulse ----

void BlinkerScript::OnEnable() {
    blinks = 0;
    time = 0;
}

void BlinkerScript::OnUpdate() {
    // A period of 0 or less would spoil the divisions below. With -1 the count never ends the
    // pulse.
    if (period <= 0 || (numberOfBlinks != -1 && blinks >= numberOfBlinks)) return;
    time += FrameTime();
    if (time >= period) {
        ++blinks;
        // The remainder carries over, so the rhythm doesn't drift: with a period of 0.5, a time of
        // 0.52 goes on from 0.02. A frame longer than several periods still counts as one blink.
        time = blinks == numberOfBlinks ? 0 : std::fmod(time, period);  // the last one ends as it began
    }
    auto* renderer = Get<Renderer>();
    if (!renderer || !renderer->OwnMaterial()) return;
    // Rises from 0 to 1 at half the period and falls back to 0: with a period of 1, a time of 0.25
    // gives 1 - 2 * 0.25 = 0.5.
    const float share = 1 - 2 * std::abs(period / 2 - float(time)) / period;
    const Vec4 from = startColor.AsVector(), mixed = from + (endColor.AsVector() - from) * share;
    renderer->OwnMaterial()->SetColor({mixed.x, mixed.y, mixed.z, mixed.w});
}

// ---- sections of a text ----

void TextTokenHandler::Initialize() {
    // GetInfo may come before OnStart, and parsing twice would append each section to itself.
    if (initialized) return;
    if (!contentHtml) return Destroy();
    initialized = true;
    ParseContent();
}

void TextTokenHandler::ParseContent() {
    std::string* section = nullptr;
    std::istringstream lines(contentHtml->text);
    for (std::string line; std::getline(lines, line);) {
        const std::string text(Trim(line));
        if (text.starts_with("#")) {
            // A lone "#" closes the section, and lines are dropped until the next heading. An id
            // that comes again continues its earlier section. The pointer stays good because a map
            // doesn't move its entries.
            section = text.size() > 1 ? &content[text.substr(1)] : nullptr;
        } else if (section) {
            *section += text;
        }
    }
}

std::string TextTokenHandler::GetInfo(const std::string& id) {
    Initialize();
    // With the prefix "en_" the id "a" finds the section "#en_a".
    const auto found = content.find(presetPrefix + id);
    return found == content.end() ? "" : found->second;
}

void SwitchSceneTester::OnClick() { ZorSceneManager::LoadScene(1); }
