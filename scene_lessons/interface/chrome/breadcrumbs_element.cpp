/*
 * Sizes and colours one crumb, be it a lesson, a part or a step, and answers its clicks.
 * Initialize finds the label and the ground and must come before widths or colours are asked for,
 * so GetHeaderWidth and SetSelected call it themselves. Fit sets the font size, lets
 * FontSizeChanged rewrite the text and then measures the width, in that order. Clicks and submits
 * end in BreadcrumbsMenu::ClassElementClicked.
 */
#include "scene_lessons/interface/chrome/breadcrumbs_element.h"

#include "engine/ui/canvas.h"
#include "engine/ui/layout_group.h"
#include "scene_lessons/interface/chrome/breadcrumbs.h"
#include "scene_lessons/interface/chrome/interface_parts.h"

REGISTER_COMPONENT(BreadcrumbsLessonElementFitter, FIELD(myTextElement), FIELD(fontSizeInHeightPercentage), FIELD(topPadding),
                   FIELD(rightPadding), FIELD(bottomPadding), FIELD(leftPadding));
REGISTER_COMPONENT(BreadcrumbsElement, BASE(BreadcrumbsLessonElementFitter), FIELD(isPart), FIELD(isStep), FIELD(myScroller),
                   FIELD(maxDragDuringClick), FIELD(prefix), FIELD(prefixPerc), FIELD(defaultFontColor), FIELD(selectedFontColor),
                   FIELD(defaultBackgroundColor), FIELD(selectedBackgroundColor), FIELD(ringColor), FIELD(selectIndicator),
                   FIELD(selectedFont), FIELD(normalFont));

// ---- its size ----

void BreadcrumbsLessonElementFitter::Initialize() {
    if (myLayoutElement) return;
    if (!myTextElement) myTextElement = object->GetBelowWithInactive<TextGraphic>();
    myLayoutElement = object->GetOrAdd<LayoutElement>();
    if (!myTextElement) return;
    RectTransform& text = myTextElement->Box();
    text.SetOffsetMin({leftPadding, bottomPadding});
    text.SetOffsetMax({-rightPadding, -topPadding});
}

Vec2 BreadcrumbsLessonElementFitter::ScreenInUnits() const { return InterfaceScreenSize() / CanvasScaleOf(*object); }

void BreadcrumbsLessonElementFitter::Fit() {
    if (!myTextElement || !myLayoutElement) return;
    // A share of the screen's height in canvas units: 0.03 of 1080 pixels at scale 2 is 16.2, cut
    // to 16.
    const int size = int(fontSizeInHeightPercentage * ScreenInUnits().y);
    if (std::exchange(lastFontSize, size) != size) {
        myTextElement->SetFontSize(float(size));
        // Comes before the width is measured, since a prefix makes the text wider.
        FontSizeChanged(size);
    }
    const float width = WantedWidth();
    // Keeps an unchanged width from setting off the layout again.
    if (myLayoutElement->preferredWidth == width) return;
    static_cast<RectTransform*>(transform)->SetWidth(width);
    myLayoutElement->Set(myLayoutElement->minWidth, width);
    myLayoutElement->SetPreferredWidth(width);
}

void BreadcrumbsLessonElementFitter::OnPointerClick(PointerEvent&) {
    LogInfo("Click, here, ", object->Name());
    BreadcrumbsMenu::ClassElementClicked(object);
}

// ---- what it is ----

void BreadcrumbsElement::Initialize() {
    if (isInitialized) return;
    isInitialized = true;
    BreadcrumbsLessonElementFitter::Initialize();
    if (isPart) {
        auto* steps = object->GetBelowWithInactive<HorizontalGroup>();
        stepHolder = steps ? steps->Get<RectTransform>() : nullptr;
        RectTransform* ground = PartNamed(object, "Background");
        background = ground ? ground->Get<Image>() : nullptr;
        if (ground && object->Name() == "FloatingPart") {  // over the steps, which stay in sight
            ground->SetAnchorMin({0, 0.5f});
            ground->SetOffsetMin(Vec2(0));
        }
    } else {
        background = Get<Image>();
    }
    if (myScroller) {
        drags = object->GetOrAdd<ScrollRectSwipperElement>();
        drags->swipper = myScroller->object->GetOrAdd<ScrollRectSwipper>();
    }
    // Must be read before a prefix is written in, since FontSizeChanged builds the text anew from
    // both and would otherwise double the prefix.
    if (myTextElement) sulfix = myTextElement->Text();
    ShowState();
}

float BreadcrumbsElement::HeaderWidth() const {
    if (!myTextElement) return 0;
    // Only a lesson is limited: on a screen 1600 units wide a text of 600 gets 480.
    return isPart || isStep ? TextWidth() : std::min(TextWidth(), 0.3f * ScreenInUnits().x);
}

float BreadcrumbsElement::GetHeaderWidth() {
    Initialize();
    return HeaderWidth();
}

// A part is as wide as the wider of its text and its row of steps: 120 and 300 give 300.
float BreadcrumbsElement::WantedWidth() const { return std::max(HeaderWidth(), stepHolder ? stepHolder->Width() : 0.0f); }

void BreadcrumbsElement::FontSizeChanged(int size) {
    // With prefixPerc 0.8 and size 20 the prefix is drawn at 16 and the name after it at 20.
    if (!prefix.empty()) myTextElement->SetText(Concat("<size=", int(prefixPerc * float(size)), ">", prefix, "</size>", sulfix));
}

void BreadcrumbsElement::SetSelected(bool isSelected) {
    Initialize();
    if (std::exchange(selected, isSelected) != isSelected) ShowState();
}

void BreadcrumbsElement::ShowState() {
    const std::string& font = selected ? selectedFont : normalFont;
    if (myTextElement) myTextElement->SetColor(selected ? selectedFontColor : defaultFontColor);
    // An empty font name leaves the label's font as it is.
    if (myTextElement && !font.empty()) myTextElement->SetFont(font);
    if (background) background->SetColor(selected ? selectedBackgroundColor : defaultBackgroundColor);
    if (selectIndicator) selectIndicator->SetActive(selected);
}

void BreadcrumbsElement::OnPointerClick(PointerEvent&) {
    // A drag of maxDragDuringClick or more that ends on the crumb is no click; without drags every
    // click counts.
    if (!drags || drags->totalDragDuringClick < maxDragDuringClick) BreadcrumbsMenu::ClassElementClicked(object);
}

void BreadcrumbsElement::OnSubmit() { BreadcrumbsMenu::ClassElementClicked(object); }

// Within the shape: the strip has no room around it.
void BreadcrumbsElement::ShowFocus(bool visible) {
    if (background) background->SetOutline(visible ? 3.0f : 0.0f, ringColor);
}
