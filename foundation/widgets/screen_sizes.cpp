/*
 * Turns shares of the screen into preferred sizes, or moves a rectangle to other anchors on
 * upright screens. The two layout components look up what they need at the start, switch
 * themselves off with a message if it is missing, and write their sizes on each update, so they
 * follow a change of the screen; the anchors are chosen once.
 */
#include "foundation/widgets/screen_sizes.h"

#include "engine/platform/input.h"

REGISTER_COMPONENT(SetPreferredSize, FIELD(preferredHeightInScreenPercentage), FIELD(preferredWidthInScreenPercentage),
                   FIELD(childText), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCLayoutHandler, FIELD(heightInScreenPercentage), FIELD(widthInScreenPercentage), FIELD(compensateForCanvasScale),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(UIChangeRectTransformWhenVertical, FIELD(minAnchor), FIELD(maxAnchor), FIELD(minOffset), FIELD(maxOffset),
                   OPEN_TO_CONTENT);

void SetPreferredSize::OnStart() {
    myElement = Get<LayoutElement>();
    if (myElement) return;
    LogError("Improperly set up SetPreferredSize for ", object->Name());
    SetEnabled(false);
}

void SetPreferredSize::OnUpdate() {
    if (!myElement) return;
    const Vec2 screen(Input().screenSize);
    if (childText) {
        // A text wins over both shares. It gets a fifth more than it needs: 50 becomes 60.
        myElement->SetPreferredHeight(1.2f * childText->PreferredHeight());
        return;
    }
    if (preferredHeightInScreenPercentage >= 0) myElement->SetPreferredHeight(preferredHeightInScreenPercentage * screen.y);
    if (preferredWidthInScreenPercentage >= 0) myElement->SetPreferredWidth(preferredWidthInScreenPercentage * screen.x);
}

void MCLayoutHandler::OnStart() {
    canvasScaler = object->GetNearest<CanvasScaler>();
    myLayout = Get<LayoutElement>();
    if (myLayout && (canvasScaler || !compensateForCanvasScale)) return;
    LogError("Improper setup of MCLayoutHandler, no layout on element or no canvasScaler on parent and compensate == true.");
    SetEnabled(false);
}

void MCLayoutHandler::OnUpdate() {
    if (!myLayout) return;
    const Vec2 screen(Input().screenSize);
    const float scale = compensateForCanvasScale && canvasScaler ? canvasScaler->FactorFor(screen) : 1;
    // Pixels divided by the scale are canvas units: half of 1000 pixels at scale 2 asks for 250.
    if (heightInScreenPercentage >= 0) myLayout->SetPreferredHeight(heightInScreenPercentage * screen.y / scale);
    if (widthInScreenPercentage >= 0) myLayout->SetPreferredWidth(widthInScreenPercentage * screen.x / scale);
}

void UIChangeRectTransformWhenVertical::OnStart() {
    // A square screen doesn't count as upright.
    if (Input().screenSize.x >= Input().screenSize.y) return;
    auto* own = static_cast<RectTransform*>(transform);
    own->SetAnchors(minAnchor, maxAnchor);
    // Offsets are measured from the anchors, so the anchors have to be in place first.
    own->SetOffsetMin(minOffset);
    own->SetOffsetMax(maxOffset);
}
