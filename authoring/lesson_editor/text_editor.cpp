/*
 * Lets the author type a text and set its size, alignment, style and colour, and shows the result
 * in the input field itself. Initialize reads the tag's properties into members, applies them to
 * the label and tools, then wires the tools. After that a tool's click changes a member, calls the
 * matching Apply or Show method and reports the lesson as altered. GetTextRepresentation turns the
 * members back into properties, leaving out the usual values, before the base class writes the
 * tag.
 */
#include "authoring/lesson_editor/text_editor.h"

#include <algorithm>

#include "authoring/lesson_editor/lesson_editor.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/color_picker.h"
#include "foundation/screens/content_root.h"
#include "lesson_player/elements/text.h"

REGISTER_COMPONENT(QelMCTextEditor, BASE(BasicModularContentEditor), FIELD(input), FIELD(sizeUpBtn), FIELD(sizeDownBtn),
                   FIELD(presetSizeToggles), FIELD(leftAlignBtn), FIELD(centerAlignBtn), FIELD(rightAlignBtn), FIELD(justifyAlignBtn),
                   FIELD(boldToggle), FIELD(italicToggle), FIELD(underscoreToggle), FIELD(colorPickerButton), FIELD(colorTogglePreviewColor));

// The order must match presetSizeToggles, since WireTools and ApplySize pair the two by index. The
// shares are references, so each use reads the current value in QelMCText rather than a copy made
// at startup.
static const struct { const char* name; const float& share; } kPresets[] = {
    {"h1", QelMCText::h1SizeInScreenPerc}, {"h2", QelMCText::h2SizeInScreenPerc},     {"h3", QelMCText::h3SizeInScreenPerc},
    {"h4", QelMCText::h4SizeInScreenPerc}, {"body", QelMCText::bodySizeInScreenPerc}, {"small", QelMCText::smallSizeInScreenPerc},
    {"tiny", QelMCText::tinySizeInScreenPerc},
};

// ---- reading ----

void QelMCTextEditor::Initialize(const TagProperties& properties) {
    QelMCText::Initialize();
    BasicModularContentEditor::Initialize(properties);
    // Without the field nothing is wired, because ApplyAlignment, ApplyStyle and ShowColor use
    // input without checking it.
    if (!input) {
        LogError("QelMCTextEditor: its template has no text field");
        return SetEnabled(false);
    }
    InitializeProperties();
    input->onChange.Add(this, &QelMCTextEditor::TextValueChanged);
    WireTools();
}

// Preset names match in any case, so "H2" gives the h2 share. Other text is read as a number and
// clamped to the allowed range; text that is no number, such as "big", counts as 0.02 before the
// clamp.
static float ShareFor(const std::string& written) {
    if (written.empty()) return QelMCText::bodySizeInScreenPerc;
    const std::string size = ToLowerAscii(written);  // as lessons read it
    for (const auto& preset : kPresets) {
        if (size == preset.name) return preset.share;
    }
    return Clamp(ParseNumber(size).value_or(0.02f), QelMCText::minFontSize, QelMCText::maxFontSize);
}

void QelMCTextEditor::InitializeProperties() {
    fontSizeInScreenPerc = ShareFor(objProperties.Get("font-size"));
    hAlign = objProperties.Get("h-align").empty() ? QelMCText::defaultHAlign : objProperties.Get("h-align");
    isBold = objProperties.Truth("bold").value_or(false);
    isItalic = objProperties.Truth("italic").value_or(false);
    isUnderscore = objProperties.Truth("underscore").value_or(false);
    // Two steps, so that a colour that can't be parsed leaves the default, and a default that
    // can't be parsed leaves the member's own value.
    myColor = ParseColor(QelMCText::defaultFontColorHEX).value_or(myColor);
    myColor = ParseColor(objProperties.Get("color")).value_or(myColor);
    ApplySize();
    ApplyAlignment();
    ApplyStyle();
    ShowColor(myColor);
}

void QelMCTextEditor::WireTools() {
    if (sizeUpBtn) sizeUpBtn->onClick.Add(this, &QelMCTextEditor::SizeUpClicked);
    if (sizeDownBtn) sizeDownBtn->onClick.Add(this, &QelMCTextEditor::SizeDownClicked);
    for (size_t i = 0; i < presetSizeToggles.size() && i < std::size(kPresets); ++i) {
        // The toggle's new state is ignored. Clicking the lit preset again sets the same size, and
        // ApplySize then switches the toggle back on.
        if (presetSizeToggles[i]) presetSizeToggles[i]->onChange.Add(this, [this, i](bool) { SetFontSize(kPresets[i].share); });
    }
    const std::pair<Button*, const char*> alignments[] = {
        {leftAlignBtn, "left"}, {centerAlignBtn, "center"}, {rightAlignBtn, "right"}, {justifyAlignBtn, "justify"}};
    for (const auto& [button, alignment] : alignments) {
        if (button) button->onClick.Add(this, [this, alignment = std::string(alignment)] { SetTextAlignment(alignment); });
    }
    if (boldToggle) boldToggle->onChange.Add(this, &QelMCTextEditor::SetBold);
    if (italicToggle) italicToggle->onChange.Add(this, &QelMCTextEditor::SetItalic);
    if (underscoreToggle) underscoreToggle->onChange.Add(this, &QelMCTextEditor::SetUnderscore);
    if (colorPickerButton) colorPickerButton->onClick.Add(this, &QelMCTextEditor::OpenColorPicker);
}

void QelMCTextEditor::DoneAppending() {
    // Set silently, so that filling the field on loading doesn't run TextValueChanged as if the
    // author had typed.
    if (input) input->SetTextSilently(myContent);
}

void QelMCTextEditor::TextValueChanged(const std::string& value) { ContentChanged(value); }

// ---- size ----

void QelMCTextEditor::ApplySize() {
    // Show can call this on an editor whose template has no field, so input is checked here too.
    if (!input || !input->label) return;
    // The multiplier only affects the display. It never enters fontSizeInScreenPerc, so it isn't
    // written into the lesson.
    input->label->SetFontSize(float(QelMCText::SizeFor(fontSizeInScreenPerc)) * QelMCText::GetPreferredSizeMultiplyer());
    if (sizeUpBtn) sizeUpBtn->SetInteractable(fontSizeInScreenPerc < QelMCText::maxFontSize);
    if (sizeDownBtn) sizeDownBtn->SetInteractable(fontSizeInScreenPerc > QelMCText::minFontSize);
    for (size_t i = 0; i < presetSizeToggles.size() && i < std::size(kPresets); ++i) {
        // Compares floats exactly, which works for a share copied from a preset. A size between
        // presets leaves all these toggles off.
        if (presetSizeToggles[i]) presetSizeToggles[i]->SetOnSilently(fontSizeInScreenPerc == kPresets[i].share);
    }
    input->Get<RectTransform>()->MarkLayout();
}

void QelMCTextEditor::SetFontSize(float share) {
    // A step past the end lands exactly on the limit, and ApplySize then disables the button that
    // led there.
    fontSizeInScreenPerc = Clamp(share, QelMCText::minFontSize, QelMCText::maxFontSize);
    ApplySize();
    QelMCLessonEditor::LessonWasAltered();
}

void QelMCTextEditor::SizeUpClicked() { SetFontSize(fontSizeInScreenPerc + QelMCText::fontSizeIncrements); }
void QelMCTextEditor::SizeDownClicked() { SetFontSize(fontSizeInScreenPerc - QelMCText::fontSizeIncrements); }

// ---- alignment and style ----

void QelMCTextEditor::ApplyAlignment() {
    const struct { const char* name; TextAlign align; Button* button; } alignments[] = {
        {"left", TextAlign::Left, leftAlignBtn},
        {"center", TextAlign::Center, centerAlignBtn},
        {"right", TextAlign::Right, rightAlignBtn},
        {"justify", TextAlign::Justified, justifyAlignBtn},
    };
    // The button of the current alignment is disabled and the others enabled. A value that matches
    // no name, such as "middle", leaves the label as it was and all four buttons enabled, yet
    // hAlign keeps it for writing.
    for (const auto& [name, align, button] : alignments) {
        if (button) button->SetInteractable(hAlign != name);
        if (hAlign == name && input->label) input->label->SetAlign(align);
    }
}

void QelMCTextEditor::SetTextAlignment(const std::string& newAlignment) {
    hAlign = newAlignment;
    ApplyAlignment();
    QelMCLessonEditor::LessonWasAltered();
}

void QelMCTextEditor::ApplyStyle() {
    if (boldToggle) boldToggle->SetOnSilently(isBold);
    if (italicToggle) italicToggle->SetOnSilently(isItalic);
    if (underscoreToggle) underscoreToggle->SetOnSilently(isUnderscore);
    if (!input->label) return;
    // The header's boldness is added only here and isBold stays as the author set it, so a header
    // isn't written as bold because of its place.
    input->label->SetBold(isBold || isHeader_);
    input->label->SetItalic(isItalic);
    input->label->SetUnderlined(isUnderscore);
    input->Get<RectTransform>()->MarkLayout();
}

void QelMCTextEditor::SetBold(bool isOn) {
    isBold = isOn;
    ApplyStyle();
    QelMCLessonEditor::LessonWasAltered();
}

void QelMCTextEditor::SetItalic(bool isOn) {
    isItalic = isOn;
    ApplyStyle();
    QelMCLessonEditor::LessonWasAltered();
}

void QelMCTextEditor::SetUnderscore(bool isOn) {
    isUnderscore = isOn;
    ApplyStyle();
    QelMCLessonEditor::LessonWasAltered();
}

// Nothing resets isHeader_, so this lasts as long as the editor. Call it only when input is set,
// as ApplyStyle needs it.
void QelMCTextEditor::ShowAsHeader() {
    isHeader_ = true;
    if (boldToggle) boldToggle->SetInteractable(false);
    ApplyStyle();
}

// ---- colour ----

void QelMCTextEditor::ShowColor(Color color) {
    if (input->label) input->label->SetColor(color);
    if (colorTogglePreviewColor) colorTogglePreviewColor->SetColor(color);
}

void QelMCTextEditor::SetTextColor(Color color) {
    myColor = color;
    ShowColor(color);
    QelMCLessonEditor::LessonWasAltered();
}

void QelMCTextEditor::OpenColorPicker() {
    const SceneObject* prefab = QelResourceManager::GetResource("ColorPicker");
    SceneObject* root = QelMCManager::ContentObject();
    const Ref<QelColorPicker> picker = prefab && root ? prefab->Copy(root)->Get<QelColorPicker>() : nullptr;
    if (!picker) return LogError("QelMCTextEditor: no ColorPicker");
    // While the picker is open, ShowColor previews each colour and myColor keeps the old one. On
    // closing, accepting stores the new colour first, so the ShowColor after it shows the new
    // colour if accepted and brings back the old one if not. The picker is destroyed last because
    // currColor is read from it.
    picker->Show(myColor, Callback<Color>(this, &QelMCTextEditor::ShowColor), Callback<bool>(this, [this, picker](bool isAccepted) {
                     if (isAccepted) SetTextColor(picker->currColor);
                     ShowColor(myColor);
                     picker->object->Destroy();
                 }));
}

// ---- writing ----

static std::string SizeText(float share) {
    // The reverse of ShareFor: a share equal to a preset is written by name, so the text follows
    // that preset if its size changes. Were two presets equal, the earlier name would be written.
    for (const auto& preset : kPresets) {
        if (share == preset.share) return preset.name;
    }
    return FormatNumber(share, 4);
}

// What a lesson does by itself isn't written.
std::string QelMCTextEditor::GetTextRepresentation() {
    // A usual value removes the key, so a "bold" read from the file disappears once the author
    // turns bold off. The usual values must be the ones InitializeProperties assumes for missing
    // keys, or a text would change when it is read again.
    const auto write = [this](const char* key, const std::string& value, bool isUsual) {
        if (isUsual) return objProperties.Remove(key);
        objProperties.Set(key, value);
    };
    write("font-size", SizeText(fontSizeInScreenPerc), fontSizeInScreenPerc == QelMCText::bodySizeInScreenPerc);
    write("h-align", hAlign, hAlign == QelMCText::defaultHAlign);
    write("bold", "true", !isBold);
    write("italic", "true", !isItalic);
    write("underscore", "true", !isUnderscore);
    // Compared as formatted text, so colours that would be written alike count as equal.
    write("color", FormatColor(myColor), FormatColor(myColor) == FormatColor(ParseColor(QelMCText::defaultFontColorHEX).value_or(Color())));
    return BasicModularContentEditor::GetTextRepresentation();
}
