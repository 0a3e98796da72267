#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/animation/animator.h"
#include "scene_lessons/interface/chrome/breadcrumbs_element.h"

// The whole track in the bar above a scene lesson: lessons, their parts, and the steps of each part. While it is scrolled,
// the lesson and the part that the visible steps belong to stay at its left edge. Upright screens have none.
class BreadcrumbsMenu : public Component {
public:
    static BreadcrumbsMenu* Instance();

    static void SetupStructure(Track* theTrack);
    static void SelectStep(TrackStep* s);
    static void IndicateStepsWithNotes();
    static void ClassElementClicked(SceneObject* go);
    static void ScrollMenuToElement(const std::string& elementID);  // of a lesson, a part or a step

    // A press makes the scroll bar larger for a while.
    static void ScrollClickedDown() { Instance()->BreadcrumbsClickedDown(); }
    static void ScrollClickedUp() { Instance()->BreadcrumbsClickedUp(); }

    void Initialize();
    void OnUpdate() override;

private:
    Routine Build();
    void MakeStrip();
    void AddLesson(const TrackLesson& lesson, int number);
    void AddPart(const TrackPart& part, const std::string& number);
    BreadcrumbsElement* AddElement(const SceneObject* original, SceneObject* parent, const TrackNode& node, const std::string& prefix);
    BreadcrumbsElement* MakeHeader(const SceneObject* original, const char* name);
    void PlaceHeaders();
    void GoToElement(const BreadcrumbsElement* element);
    void Mark(const TrackStep& step);
    void BreadcrumbsClickedDown();
    void BreadcrumbsClickedUp();
    Routine ShrinkBarLater();

    Ref<Track> track;
    Ref<SceneObject> breadcrumbsMenu, lessonPrefab, partPrefab;
    Ref<ScrollView> myScroller;
    Ref<RectTransform> lessonParent;  // the content of the scroll view
    Ref<Animator> breadcrumbsAnimator;
    std::vector<Ref<BreadcrumbsElement>> myLessons, myParts, lastSelected;
    std::unordered_map<const TrackNode*, Ref<BreadcrumbsElement>> elements;
    Ref<BreadcrumbsElement> floatingLesson, floatingPart;
    RoutineHandle building, scrolling, shrinking;
    static Ref<BreadcrumbsMenu> instance;
};

// Where the two headers stand that stay in sight. All positions count from the left edge of the visible strip.
struct HeaderPlaces {
    struct Crumb {
        float left, width;  // of a part: of its own text
    };
    int lesson = 0, part = 0;  // which ones they stand for
    float lessonLeft = 0, partLeft = 0;

    static HeaderPlaces For(const std::vector<Crumb>& lessons, const std::vector<Crumb>& parts);  // at least one of each
};
