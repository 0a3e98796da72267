/*
 * Builds the strip from a track, marks the current step, scrolls to it and keeps two headers at
 * the left edge. SetupStructure only notes the track and drops the old strip; OnUpdate then starts
 * Build, which copies the template, fills it and fades it in. The map from track nodes to their
 * crumbs is shared by marking, scrolling and the note marks. PlaceHeaders has to run after
 * whatever moves the strip or changes the selection, so that the headers match the crumbs they
 * stand for.
 */
#include "scene_lessons/interface/chrome/breadcrumbs.h"

#include <algorithm>

#include "accounts/analytics/usage_tracker.h"
#include "engine/core/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_trigger.h"
#include "foundation/core/style_manager.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/chrome/interface_parts.h"
#include "scene_lessons/interface/chrome/top_bar.h"
#include "scene_lessons/interface/markup/brackets.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

REGISTER_COMPONENT(BreadcrumbsMenu);

Ref<BreadcrumbsMenu> BreadcrumbsMenu::instance;

BreadcrumbsMenu* BreadcrumbsMenu::Instance() { return PartOfInterface(instance, "BreadcrumbsMenu"); }

void BreadcrumbsMenu::Initialize() {
    TopMenu::Show();
    TrackManager::Instance().onEnterStep.Add(this, &BreadcrumbsMenu::SelectStep);
}

// ---- building it ----

void BreadcrumbsMenu::SetupStructure(Track* theTrack) {
    BreadcrumbsMenu& menu = *Instance();
    menu.track = theTrack;
    // Stopped first, or a Build still waiting would go on with the strip that is destroyed here.
    // The null set below is what makes OnUpdate build again.
    menu.building.Stop();
    if (menu.breadcrumbsMenu) menu.breadcrumbsMenu->Destroy();
    menu.breadcrumbsMenu = nullptr;
}

// A screen that was turned gets it, too.
void BreadcrumbsMenu::OnUpdate() {
    if (!track || breadcrumbsMenu || building.IsRunning() || InterfaceInitializer::IsVertical()) return;
    building = StartRoutine(Build());
}

Routine BreadcrumbsMenu::Build() {
    co_await NextFrame();
    const RectTransform* holder = TopMenu::GetBreadcrumbsHolder();
    breadcrumbsMenu = holder ? CopyOfStyleTemplate("BreadcrumbsMenu", holder->object) : nullptr;
    if (!breadcrumbsMenu || !track) {
        track = nullptr;  // there is nothing to show it with
        co_return;
    }
    MakeStrip();
    co_await Frames(5);  // the layout settles unseen
    const Ref<CanvasGroup> group = breadcrumbsMenu ? breadcrumbsMenu->Get<CanvasGroup>() : nullptr;
    // A step entered before the crumbs existed was passed over by SelectStep, so it is marked now.
    if (track && track->currentStep >= 0) Mark(*track->Current());
    // At 3 per second the fade takes about a third of a second; the headers are placed anew on
    // each frame, as crumb widths may still change.
    while (group && group->alpha < 0.99f) {
        PlaceHeaders();
        group->SetAlpha(std::min(group->alpha + 3 * FrameTime(), 1.0f));
        co_await NextFrame();
    }
}

void BreadcrumbsMenu::MakeStrip() {
    breadcrumbsMenu->SetName("BreadcrumbsMenu");
    breadcrumbsMenu->Get<RectTransform>()->Fill();
    if (auto* group = breadcrumbsMenu->Get<CanvasGroup>()) group->SetAlpha(0);
    breadcrumbsAnimator = breadcrumbsMenu->Get<Animator>();
    const auto part = [&](const char* name) { return PartNamed(breadcrumbsMenu, name); };
    const RectTransform *scroller = part("BreadcrumbsScroller"), *lesson = part("LessonPrefab"), *partTemplate = part("PartPrefab");
    lessonParent = part("BreadcrumbsHolder");
    myScroller = scroller ? scroller->Get<ScrollView>() : nullptr;
    lessonPrefab = lesson ? lesson->object : nullptr;
    partPrefab = partTemplate ? partTemplate->object : nullptr;
    if (!myScroller || !lessonParent || !lessonPrefab || !partPrefab) return LogError("BreadcrumbsMenu: its template lacks a part");

    myScroller->onChange.Add(this, &BreadcrumbsMenu::PlaceHeaders);
    auto* swipper = myScroller->object->GetOrAdd<ScrollRectSwipper>();
    swipper->pointerDownListener = {this, &BreadcrumbsMenu::BreadcrumbsClickedDown};
    swipper->pointerUpListener = {this, &BreadcrumbsMenu::BreadcrumbsClickedUp};
    for (SceneObject* bar : PartsNamed(breadcrumbsMenu, "Scrollbar")) {
        auto* presses = bar->GetOrAdd<EventTrigger>();
        presses->onDown.Add(this, &BreadcrumbsMenu::BreadcrumbsClickedDown);
        presses->onUp.Add(this, &BreadcrumbsMenu::BreadcrumbsClickedUp);
    }

    myLessons.clear();
    myParts.clear();
    elements.clear();
    int number = 0;
    for (const TrackLesson* each : track->lessons()) AddLesson(*each, ++number);
    // The lesson's lies over the part's.
    floatingPart = MakeHeader(partPrefab, "FloatingPart");
    floatingLesson = MakeHeader(lessonPrefab, "FloatingLesson");
    IndicateStepsWithNotes();
}

BreadcrumbsElement* BreadcrumbsMenu::AddElement(const SceneObject* original, SceneObject* parent, const TrackNode& node, const std::string& prefix) {
    SceneObject* made = original->Copy(parent);
    // IndicateStepsWithNotes looks for notes by this name, so it has to be the id.
    made->SetName(node.id);
    made->SetActive(true);
    const std::string name = node.displayName();
    if (auto* words = made->GetBelowWithInactive<TextGraphic>()) words->SetText(name.empty() ? node.id : name);
    auto* element = made->GetOrAdd<BreadcrumbsElement>();
    // Must be there before the first Fit, whose FontSizeChanged puts it in front of the text; a
    // later one would wait for the next change of the font size.
    element->prefix = prefix;
    element->node = const_cast<TrackNode*>(&node);
    elements[&node] = element;
    return element;
}

void BreadcrumbsMenu::AddLesson(const TrackLesson& lesson, int number) {
    // A lesson and its parts are added as siblings in reading order, so their left edges ascend,
    // as HeaderPlaces needs. The third part of lesson 2 gets "2.3. ".
    myLessons.push_back(AddElement(lessonPrefab, lessonParent->object, lesson, Concat(number, ". ")));
    int part = 0;
    for (const TrackPart* each : lesson.parts()) AddPart(*each, Concat(number, ".", ++part, ". "));
}

void BreadcrumbsMenu::AddPart(const TrackPart& part, const std::string& number) {
    BreadcrumbsElement* element = AddElement(partPrefab, lessonParent->object, part, number);
    myParts.push_back(element);
    // Each copy of the part template brings its own row and step original, so steps land in their
    // own part. Without these the part stays without steps.
    const RectTransform *row = PartNamed(element->object, "StepsHolder"), *original = PartNamed(element->object, "StepPrefab");
    if (!row || !original) return;
    for (const TrackStep* step : part.steps()) AddElement(original->object, row->object, *step, "");
}

// Hangs beside the scrolled content, not in it, so scrolling leaves it in place; the anchors make
// its x count from the strip's left edge. The name must be set before the element initializes,
// which treats "FloatingPart" differently.
BreadcrumbsElement* BreadcrumbsMenu::MakeHeader(const SceneObject* original, const char* name) {
    SceneObject* header = original->Copy(lessonParent->object->Parent());
    header->SetName(name);
    header->SetActive(true);
    auto* box = header->Get<RectTransform>();
    box->SetPivot({0, 0.5f});
    box->SetAnchors({0, 0}, {0, 1});
    box->SetOffsetMin({box->OffsetMin().x, 0});
    box->SetOffsetMax({box->OffsetMax().x, 0});
    return header->GetOrAdd<BreadcrumbsElement>();
}

void BreadcrumbsMenu::IndicateStepsWithNotes() {
    if (!instance || IsSceneUnloading()) return;
    for (const auto& [node, element] : instance->elements) {
        if (!element || !element->isStep) continue;
        const auto marks = PartsNamed(element->object, "StepHasNotesIndicator");
        if (marks.empty()) continue;
        const bool hasNotes = SideHtmlContentManager::StepHasNotes(element->object->Name());
        for (SceneObject* mark : marks) mark->SetActive(hasNotes);
    }
}

// ---- the headers that stay in sight ----

HeaderPlaces HeaderPlaces::For(const std::vector<Crumb>& lessons, const std::vector<Crumb>& parts) {
    constexpr float kNever = 1e9f;
    // Takes the last lesson whose left edge is at or past the strip's edge, or the first if none
    // is; this needs left edges that ascend.
    HeaderPlaces places;
    while (places.lesson + 1 < int(lessons.size()) && lessons[places.lesson + 1].left <= 0) ++places.lesson;
    const Crumb& lesson = lessons[places.lesson];
    const Crumb* following = places.lesson + 1 < int(lessons.size()) ? &lessons[places.lesson + 1] : nullptr;
    float next = following ? following->left : kNever;
    // With this lesson at -300 and 100 wide and the next at 40, min(0, 40 - 100) puts the header
    // at -60, so that it ends where the next one begins.
    places.lessonLeft = lesson.left > 0 ? lesson.left : std::min(0.0f, next - lesson.width);  // pushed out by the next one

    float edge = places.lessonLeft + lesson.width;
    // Only a following lesson can push the header below 0, so following isn't null here. The
    // part's header now goes to the right of that lesson's crumb, and no further lesson limits it:
    // in the example above, edge becomes 40 + 100 = 140.
    if (places.lessonLeft < 0) {
        edge = following->left + following->width;
        next = kNever;
    }
    for (places.part = 0;; ++places.part) {
        const bool isLast = places.part + 1 == int(parts.size());
        const float end = isLast ? next : std::min(next, parts[places.part + 1].left);
        // Skips parts that end under the lesson's header; the last one is taken in any case, so
        // the loop always returns.
        if (end <= edge && !isLast) continue;
        // With edge 100, a part from -50 whose text is 80 wide and an end at 150, max gives 100,
        // but 150 - 80 limits it to 70, and the header slides under the lesson's.
        places.partLeft = std::min(std::max(edge, parts[places.part].left), end - parts[places.part].width);
        return places;
    }
}

static void Follow(BreadcrumbsElement& header, const BreadcrumbsElement& element, float left) {
    header.node = element.node;
    header.SetSelected(element.IsSelected());
    header.myTextElement->SetText(element.myTextElement->Text());
    auto* box = header.Get<RectTransform>();
    if (box->AnchoredPosition().x != left) box->SetAnchoredPosition({left, box->AnchoredPosition().y});
}

void BreadcrumbsMenu::PlaceHeaders() {
    if (!floatingLesson || !floatingPart || !lessonParent || myLessons.empty() || myParts.empty()) return;
    // The headers hang in this same rectangle, so crumb edges measured in it serve as their
    // positions.
    const RectTransform& strip = *lessonParent->ParentRect();
    const auto places = [&](const std::vector<Ref<BreadcrumbsElement>>& all) {
        std::vector<HeaderPlaces::Crumb> crumbs;
        for (const auto& element : all) crumbs.push_back({LeftEdgeIn(strip, *element->Get<RectTransform>()), element->GetHeaderWidth()});
        return crumbs;
    };
    const HeaderPlaces now = HeaderPlaces::For(places(myLessons), places(myParts));
    Follow(*floatingLesson, *myLessons[now.lesson], now.lessonLeft);
    Follow(*floatingPart, *myParts[now.part], now.partLeft);
}

// ---- going somewhere ----

void BreadcrumbsMenu::SelectStep(TrackStep* s) {
    if (!s || InterfaceInitializer::IsVertical() || StyleManager::CurrentStyle() == StyleManager::SimpleHorizontal) return;
    BreadcrumbsMenu& menu = *Instance();
    if (menu.elements.contains(s)) menu.Mark(*s);
}

void BreadcrumbsMenu::Mark(const TrackStep& step) {
    for (const auto& element : std::exchange(lastSelected, {})) {
        if (element) element->Unselect();
    }
    // The step comes first, so that front() is the one to scroll to if it has a crumb.
    for (const TrackNode* node : {static_cast<const TrackNode*>(&step), static_cast<const TrackNode*>(step.parent),
                                  static_cast<const TrackNode*>(step.parent->parent)}) {
        const auto found = elements.find(node);
        if (found == elements.end() || !found->second) continue;
        found->second->Select();
        lastSelected.push_back(found->second);
    }
    if (!lastSelected.empty()) GoToElement(lastSelected.front());
    // Scrolling may have nothing to do, when the whole strip fits, yet the headers must show the
    // new selection.
    PlaceHeaders();
}

void BreadcrumbsMenu::ClassElementClicked(SceneObject* go) {
    const auto* element = go ? go->Get<BreadcrumbsElement>() : nullptr;
    const auto* step = element ? dynamic_cast<const TrackStep*>(element->node.Get()) : nullptr;
    // Lessons and parts, and the headers that stand for them, only scroll the strip.
    if (!step) {
        if (element) Instance()->GoToElement(element);
        return;
    }
    // Copied, so that the analytics call doesn't need the step to be still there after the
    // selection.
    const std::string id = step->id;
    TrackManager::SelectStepById(id, false);
    AnalyticsManager::OnSelectStep(id, AnalyticsManager::DirectClick);
}

void BreadcrumbsMenu::ScrollMenuToElement(const std::string& elementID) {
    for (const auto& [node, element] : Instance()->elements) {
        if (node->id == elementID) return instance->GoToElement(element);
    }
    LogError("Requested to scroll to an invalid element -- id ", elementID, " not found");
}

// To the left edge, beside the header of its lesson that will stand there.
void BreadcrumbsMenu::GoToElement(const BreadcrumbsElement* element) {
    const auto found = element ? elements.find(element->node) : elements.end();  // a header stands for another one
    if (found == elements.end() || !found->second || !myScroller || !lessonParent) return;
    // The width that can be scrolled: with content 3000, a window of 1000, a crumb at 900 and a
    // lesson 100 wide, the target is (900 - 100) / 2000 = 0.4. When nothing is hidden, the
    // division is never reached.
    const float hidden = lessonParent->Width() - myScroller->Get<RectTransform>()->Width();
    if (hidden <= 0) return;
    const TrackNode* node = found->second->node;
    const auto* step = dynamic_cast<const TrackStep*>(node);
    const auto* part = step ? step->parent : dynamic_cast<const TrackPart*>(node);
    const auto lesson = part ? elements.find(part->parent) : elements.end();
    const float beside = lesson != elements.end() && lesson->second ? lesson->second->Get<RectTransform>()->Width() : 0;
    const float left = LeftEdgeIn(*lessonParent, *found->second->Get<RectTransform>());
    scrolling.Stop();
    scrolling = StartRoutine(ScrollSideways(myScroller, (left - beside) / hidden, 0.5f));
}

// ---- its scroll bar ----

void BreadcrumbsMenu::BreadcrumbsClickedDown() {
    // Cancels the shrink still due from an earlier release, which would otherwise come during this
    // press.
    shrinking.Stop();
    if (breadcrumbsAnimator) breadcrumbsAnimator->SetBool("ScrollbarBig", true);
}

void BreadcrumbsMenu::BreadcrumbsClickedUp() {
    shrinking.Stop();
    shrinking = StartRoutine(ShrinkBarLater());
}

Routine BreadcrumbsMenu::ShrinkBarLater() {
    co_await Seconds(1);
    if (breadcrumbsAnimator) breadcrumbsAnimator->SetBool("ScrollbarBig", false);
}
