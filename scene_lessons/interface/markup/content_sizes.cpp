/*
 * Fits texts, pictures and tables to the space they have, by writing paddings, preferred heights
 * and cell sizes into their layouts. Each component looks up its neighbours once, on its first
 * call, and then recomputes on every update, so that a new font size, sprite or panel width is
 * followed.
 */
#include "scene_lessons/interface/markup/content_sizes.h"

#include <algorithm>

#include "scene_lessons/interface/side_panel/content_menu.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

REGISTER_COMPONENT(ContentTextLayoutAdjuster, FIELD(fontPercToPullUp), FIELD(myText));
REGISTER_COMPONENT(ContentImageSizeController, FIELD(maxScreenHeightPerc));
REGISTER_COMPONENT(ContentGridSizeAdjuster, FIELD(lineHeight));

void ContentTextLayoutAdjuster::CalculateOffset() {
    if (!initialized) {
        initialized = true;
        myLayout = Get<HorizontalGroup>();
        if (myLayout) offsetBottom = int(myLayout->padding.w);
    }
    if (!myLayout || !myText) return;
    // A font size of 24 gives 0.8 * 24 = 19.2, cut to 19, so the bottom padding becomes -19 and
    // what follows moves up over the empty line.
    const int pull = int(fontPercToPullUp * myText->FontSize());
    if (offsetBottom == -pull) return;
    offsetBottom = -pull;
    Vec4 padding = myLayout->padding;
    padding.w = float(offsetBottom);
    myLayout->SetPadding(padding);
}

void ContentImageSizeController::SetPreferedSize() {
    if (!initialized) {
        initialized = true;
        myImage = Get<Image>();
        myLayout = Get<LayoutElement>();
    }
    const auto sprite = myImage ? myImage->GetSprite() : nullptr;
    if (!sprite || !sprite->texture || !myLayout) return;
    const Vec2 texture(sprite->texture->Size());
    if (texture.x <= 0) return;
    const float width = std::min(Get<RectTransform>()->Width(), texture.x);
    // The screen's height in canvas units: 1000 at a canvas scale of 2 gives 500, which caps the
    // picture at 300.
    const float screen = InterfaceScreenSize().y / CanvasScaleOf(*object);
    myLayout->SetPreferredHeight(std::min(width * texture.y / texture.x, maxScreenHeightPerc * screen));
}

void ContentGridSizeAdjuster::Initialize() {
    initialized = true;
    myGrid = Get<GridGroup>();
    myParentTransform = ContentMenu::GetContentHolder();
    if (myParentTransform) myParentLayout = myParentTransform->Get<VerticalGroup>();
}

void ContentGridSizeAdjuster::SetPreferedSize() {
    if (!initialized) Initialize();
    if (!myGrid || !myParentTransform || !myParentLayout || myGrid->columns <= 0) return;
    const Vec4 around = myParentLayout->padding, own = myGrid->padding;
    // A panel 500 wide with paddings of 10 and 5 on each side and two gaps of 4 leaves 500 - 20 -
    // 10 - 8 = 462, or 154 for each of three columns.
    const float room = myParentTransform->Width() - around.x - around.z - own.x - own.z - myGrid->spacing.x * float(myGrid->columns - 1);
    const auto* texts = SideHtmlContentManager::Find();
    const RectTransform* letters = texts ? texts->GetFontSizeReference() : nullptr;
    float height = letters ? letters->Height() * lineHeight : 0;
    for (const TextGraphic* label : object->GetAllBelowWithInactive<TextGraphic>()) {
        const float wish = label->Box().PreferredSize().y;
        if (wish > height) height = wish * lineHeight;
    }
    const Vec2 cell{room / float(myGrid->columns), height};
    if (cell == myGrid->cellSize) return;
    myGrid->cellSize = cell;
    myGrid->MarkLayout();
}
