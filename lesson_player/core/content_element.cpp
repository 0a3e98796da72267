/*
 * Gives lesson elements their size, their label texts and their place in a holder. Initialize
 * comes first, since it stores the properties that sizing reads and empties the labels; labels are
 * then collected, and DoneAppending hands them to the texts. Sizes are worked out again when the
 * screen changes.
 */
#include "lesson_player/core/content_element.h"

#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "foundation/screens/content_root.h"

REGISTER_COMPONENT(QelModularContent, FIELD(layout), FIELD(defaultHeight), FIELD(defaultWidth), FIELD(textLabels));

void QelModularContent::Initialize(const TagProperties& properties) {
    objProperties = properties;
    labels.clear();
    if (layout) SetPreferredSize();
}

void QelModularContent::ScreenChanged() {
    if (layout) SetPreferredSize();
}

// Elements are measured before they have a parent; they will stand below the content root.
float CanvasScaleAbove(const SceneObject* object) {
    const Canvas* canvas = object->GetNearest<Canvas>();
    if (const SceneObject* root = QelMCManager::ContentObject(); !canvas && root) canvas = root->GetNearest<Canvas>();
    const auto* scaler = canvas ? canvas->Get<CanvasScaler>() : nullptr;
    // A disabled scaler counts as none.
    return scaler && scaler->IsEnabled() ? scaler->FactorFor(InterfaceScreenSize()) : 1;
}

void QelModularContent::SetPreferredSize() {
    const Int2 screen = Input().screenSize;
    const float scale = CanvasScaleAbove(object);
    // A pixel key wins and is taken as it stands, in canvas units. Otherwise a share of the screen
    // is turned into units: 0.3 of 1000 pixels at a scale of 2 gives 150. A pixel key that is
    // there but is no number also rules out the share, so the usual one counts.
    const auto size = [&](const char* pixelKey, const char* shareKey, float usual, int pixels) {
        if (const auto fixed = objProperties.Number(pixelKey)) return *fixed;
        const auto share = objProperties.Get(pixelKey).empty() ? objProperties.Number(shareKey) : std::nullopt;
        return share.value_or(usual) * float(pixels) / scale;
    };
    layout->SetPreferredHeight(size("height-px", "height", defaultHeight, screen.y));
    layout->SetPreferredWidth(size("width-px", "width", defaultWidth, screen.x));
}

void QelModularContent::DoneAppending() {
    for (const MCLabel& label : labels) {
        if (label.Type().empty()) continue;
        for (const auto& text : textLabels) {
            // Every text with a matching name is filled, and of two labels with the same type the
            // later one stays.
            if (text && text->object->Name() == label.Type()) text->SetText(label.content);
        }
    }
}

void QelModularContent::SetParent(RectTransform* parent, bool zeroOffset) { PlaceInside(object, parent, zeroOffset); }

void PlaceInside(SceneObject* element, RectTransform* holder, bool zeroOffset) {
    if (!element || !holder) return;
    element->SetParent(holder->object);
    auto* rectangle = element->Get<RectTransform>();
    // Without zeroOffset the element has already moved below the holder, and its offsets are left
    // alone.
    if (!zeroOffset || !rectangle) return;
    rectangle->SetOffsetMin(Vec2(0));
    rectangle->SetOffsetMax(Vec2(0));
}
