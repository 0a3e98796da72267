#pragma once
#include <string>

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/scroll_view.h"
#include "foundation/widgets/scroll_fling.h"
#include "scene_lessons/framework/track.h"
#include "scene_lessons/interface/chrome/interface_palette.h"

// One entry of the breadcrumbs: letters by the height of the screen, as wide as its text. A click leads to what it names.
class BreadcrumbsLessonElementFitter : public Component, public IPointerClick {
public:
    using Place = RectTransform;

    Ref<TextGraphic> myTextElement;  // none: the first one below
    float fontSizeInHeightPercentage = 0.05f;
    float topPadding = 0, rightPadding = 10, bottomPadding = 0, leftPadding = 10;  // around the text

    virtual void Initialize();
    void OnStart() override { Initialize(); }
    void OnUpdate() override { Fit(); }
    void OnPointerClick(PointerEvent& event) override;

protected:
    Vec2 ScreenInUnits() const;
    float TextWidth() const { return myTextElement->PreferredWidth() + leftPadding + rightPadding; }
    virtual float WantedWidth() const { return TextWidth(); }
    virtual void FontSizeChanged(int /*size*/) {}
    void Fit();

    int lastFontSize = -1;

private:
    Ref<LayoutElement> myLayoutElement;
};

// A lesson, a part with the row of its steps, or a step. It shows whether it is the selected one, and a drag that begins
// on it moves the strip.
class BreadcrumbsElement : public BreadcrumbsLessonElementFitter, public IFocus, public ISubmit {
public:
    bool isPart = false, isStep = false;  // neither: a lesson
    Ref<ScrollView> myScroller;
    float maxDragDuringClick = 10;        // pixels
    std::string prefix;                   // "1.2. " before the name
    float prefixPerc = 0.6f;              // size of its letters
    Color defaultFontColor = ZorColors::Blue, selectedFontColor = ZorColors::Orange;
    Color defaultBackgroundColor = ZorColors::LightBlue, selectedBackgroundColor = ZorColors::LightGrayedBlue;
    Color ringColor = ZorColors::Blue;    // while it has the keyboard focus
    Ref<SceneObject> selectIndicator;     // seen while it is selected
    std::string selectedFont, normalFont;
    Ref<TrackNode> node;                  // what it names

    void Initialize() override;
    void Select() { SetSelected(true); }
    void Unselect() { SetSelected(false); }
    void SetSelected(bool isSelected);
    bool IsSelected() const { return selected; }
    float GetHeaderWidth();  // without the steps

    void OnPointerClick(PointerEvent& event) override;
    bool CanBeFocused() const override { return isStep; }  // what the others do, scroll, the keys do anyway
    void OnFocusGained(bool byKeyboard) override { ShowFocus(byKeyboard); }
    void OnFocusLost() override { ShowFocus(false); }
    void OnSubmit() override;

protected:
    float WantedWidth() const override;
    void FontSizeChanged(int size) override;

private:
    float HeaderWidth() const;
    void ShowState();
    void ShowFocus(bool visible);

    Ref<RectTransform> stepHolder;
    Ref<Image> background;
    Ref<ScrollRectSwipperElement> drags;
    std::string sulfix;  // the name
    bool selected = false, isInitialized = false;
};
