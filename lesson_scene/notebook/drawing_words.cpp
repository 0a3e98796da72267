/*
 * Fits a text field to its words at the start and after every change, then moves it back from the
 * right edge of the screen.
 */
#include "lesson_scene/notebook/drawing_words.h"

#include <algorithm>

REGISTER_COMPONENT(DrawnWords, FIELD(smallestWidth));

void DrawnWords::OnStart() {
    Get<InputField>()->onChange.Add(this, &DrawnWords::Fit);
    Fit();
}

void DrawnWords::Fit() {
    auto* field = Get<InputField>();
    if (!field->label || !field->label->Box().ParentRect()) return;
    auto& box = *static_cast<RectTransform*>(transform);
    constexpr float kCaret = 4;
    const Vec2 margins = box.Size() - field->label->Box().ParentRect()->Size();
    box.SetSize({std::max(smallestWidth, field->label->PreferredWidth() + kCaret + margins.x), field->label->PreferredHeight() + margins.y});
    const float beyond = box.WorldRect().max.x - float(Input().screenSize.x);
    // The shift stops at the left edge: 200 pixels too far right but 50 from the left moves it by
    // 50, so the beginning stays visible.
    if (beyond > 0) box.SetPosition(box.Position() - Vec3(std::min(beyond, box.WorldRect().min.x), 0, 0));
    field->Select(field->Anchor(), field->Caret());  // shows all of the words again
}
