/*
 * Runs a palette of colour buttons and fades an image's colour. At the start the palette walks its
 * parts and wires them by name; from then on clicks go to the listeners, while each update fits
 * square cells to the grid's width. The fades all pass through FadeTo, which needs the image found
 * at the start and does nothing without it.
 */
#include "foundation/widgets/color_controls.h"

#include "foundation/core/file_helpers.h"

REGISTER_COMPONENT(UIColorPicker, METHOD(DoneBtnClicked), METHOD(CloseBtnClicked), METHOD(ColorButtonPicked), OPEN_TO_CONTENT);
REGISTER_COMPONENT(UIImageColorController, FIELD(tweenDuration), FIELD(FadeAtStart), METHOD(TweenToAlpha), METHOD(TweenToColor),
                   METHOD(TweenToHexColor), METHOD(SetColor), OPEN_TO_CONTENT);

// ---- palette ----

void UIColorPicker::OnStart() {
    // Inactive parts are included, so buttons that are shown later are already wired.
    for (RectTransform* part : object->GetAllBelowWithInactive<RectTransform>()) Wire(*part);
}

void UIColorPicker::Wire(RectTransform& part) {
    const std::string& name = part.object->Name();
    const auto contains = [&](const char* word) { return name.find(word) != name.npos; };
    auto* button = part.object->GetBelowWithInactive<Button>();
    if (name == "ColorPickerButtons") {
        gridTransform = &part;
        grid = part.Get<GridGroup>();
    } else if (contains("ColorBtn")) {
        // Counted before the checks below, so a colour part without a button or image still takes
        // a cell in the height.
        ++colorsCount;
        const auto* image = button ? button->object->GetBelowWithInactive<Image>() : nullptr;
        if (!image) return;
        const Color color = image->GetColor();
        // The colour is copied now; recolouring the image later doesn't change what a click
        // reports.
        button->onClick.Add(this, [this, color] { ColorButtonPicked(color); });
    } else if (contains("OKBtn") && button) {
        button->onClick.Add(this, &UIColorPicker::DoneBtnClicked);
    } else if (contains("CancelBtn") && button) {
        button->onClick.Add(this, &UIColorPicker::CloseBtnClicked);
    }
}

void UIColorPicker::OnUpdate() {
    // Also keeps the divisions below from a column count of 0.
    if (!grid || !gridTransform || grid->columns <= 0) return;
    const float cell = gridTransform->Width() / float(grid->columns);
    // Rounds up: 7 colours in 3 columns give (7 + 2) / 3 = 3 rows.
    const int rows = (colorsCount + grid->columns - 1) / grid->columns;
    // The layout is marked only when the cell size changes, not on each update.
    if (grid->cellSize != Vec2(cell)) {
        grid->cellSize = Vec2(cell);
        grid->MarkLayout();
    }
    gridTransform->SetHeight(cell * float(rows));
}

void UIColorPicker::ColorButtonPicked(Color color) {
    if (!pickListener) LogError("No pick listener was set!");
    pickListener(color);
}

void UIColorPicker::DoneBtnClicked() {
    if (!doneListener) LogError("No done listener was set!");
    doneListener();
}

void UIColorPicker::CloseBtnClicked() {
    if (!cancelListener) LogError("No cancel listener was set!");
    cancelListener();
}

// ---- fades ----

void UIImageColorController::OnStart() {
    thisImage = Get<Image>();
    // The image must be found first, or this fade would be dropped.
    if (FadeAtStart) TweenToAlpha(0.02f);
}

void UIImageColorController::FadeTo(Color color, Graphic::Fade what) {
    if (thisImage) thisImage->FadeTo(color, tweenDuration, what);
}

// Only the alpha counts here; the black beside it is a filler for the fade of opacity.
void UIImageColorController::TweenToAlpha(float alpha) { FadeTo({0, 0, 0, alpha}, Graphic::Fade::Opacity); }
void UIImageColorController::TweenToColor(Color color) { FadeTo(color, Graphic::Fade::Both); }

void UIImageColorController::TweenToHexColor(std::string hex) {
    const Color color = eXtendsString::ToColor(hex);
    // Fades the colour alone, so an alpha in the parsed colour isn't applied.
    FadeTo(color, Graphic::Fade::Color);
    LogInfo(FormatColor(color));
}

void UIImageColorController::SetColor(Color color) {
    if (thisImage) thisImage->SetColor(color);
}
