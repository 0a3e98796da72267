#pragma once
#include "engine/animation/animator.h"
#include "engine/ui/events.h"
#include "engine/ui/image.h"

// The bar above a scene lesson: breadcrumbs, the way home, and the configuration menu. Its animator's "Showing" says
// whether it is there. It is made from the style's template "TopMenu" when it is first asked for.
class TopMenu : public Component {
public:
    static TopMenu* Instance();

    static void Show() { Instance()->SetShowing(true); }
    static void Hide() { Instance()->SetShowing(false); }
    static bool IsShowing();

    static RectTransform* GetBreadcrumbsHolder() { return Instance()->breadcrumbsHolder; }
    static RectTransform* GetBottomAnchor() { return Instance()->bottomAnchor; }
    // Room for the buttons of scenes and panels.
    static RectTransform* GetSpecialButtonsHolder() { return Instance()->btnsHolder; }
    static RectTransform* GetRightSideExtraHolder() { return Instance()->rightSideExtraHolder; }
    static RectTransform* GetExtraButtonsHolder() { return Instance()->extraButtonsHolder; }
    static float GetTopMenuBaseInPercentage();  // from the upper edge of the screen down to the bar's pivot
    static float GetTopMenuHeightInPercentage();

    void NextButtonClicked();
    void PrevButtonClicked();
    void HomeButtonClicked();

    void Initialize();

private:
    void SetShowing(bool showing);

    Ref<SceneObject> topMenuGO;
    Ref<RectTransform> myTransform, breadcrumbsHolder, bottomAnchor, btnsHolder, rightSideExtraHolder, extraButtonsHolder;
    Ref<Animator> myAnimator;
    static Ref<TopMenu> instance;
};

// The bar's handle: a tap or a pull to one of its ends opens and closes the bar.
class TopMenuDragger : public Component, public IPointerDown, public IPointerUp, public IDrag, public IPointerClick {
public:
    using Place = RectTransform;

    Ref<RectTransform> myRect;                   // none: its own
    float shown = 0, hidden = 18, ideal = 12;    // local heights: of an open and a closed bar, and at rest

    void OnStart() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

private:
    Routine Return();
    void PlaceAt(float height);
    bool isDragged = false;  // a click after that is none
    RoutineHandle returning;
};

// Hides the bar and the side panel together, or brings both back.
class FullscreenButton : public Component {
public:
    using Place = RectTransform;

    static bool IsFullScreen();
    void ButtonClicked();
    void OnStart() override;
    void OnUpdate() override;

private:
    std::shared_ptr<Sprite> goFullScreen, backFullScreen;
    Ref<Image> myIcon;
};
