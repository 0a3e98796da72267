#pragma once
#include <vector>

#include "authoring/lesson_editor/content_editor.h"
#include "engine/ui/image.h"
#include "engine/ui/toggle.h"

class QelColorPicker;

// Edits a text, a footnote or a cell of a table. It looks as it will in the lesson.
class QelMCTextEditor : public BasicModularContentEditor {
public:
    Ref<InputField> input;
    Ref<Button> sizeUpBtn, sizeDownBtn;
    std::vector<Ref<Toggle>> presetSizeToggles;  // h1, h2, h3, h4, body, small, tiny
    Ref<Button> leftAlignBtn, centerAlignBtn, rightAlignBtn, justifyAlignBtn;
    Ref<Toggle> boldToggle, italicToggle, underscoreToggle;
    Ref<Button> colorPickerButton;
    Ref<Image> colorTogglePreviewColor;

    float fontSizeInScreenPerc = 0;  // share of the screen's height
    std::string hAlign;
    bool isBold = false, isItalic = false, isUnderscore = false;
    Color myColor;

    void Initialize(const TagProperties& properties) override;
    void DoneAppending() override;
    void Show() override { ApplySize(); }
    std::string GetTextRepresentation() override;
    InputField* GetInput() const { return input; }

    void TextValueChanged(const std::string& value);
    void SetFontSize(float share);
    void SizeUpClicked();
    void SizeDownClicked();
    void SetTextAlignment(const std::string& newAlignment);
    void SetBold(bool isOn);
    void SetItalic(bool isOn);
    void SetUnderscore(bool isOn);
    void ShowAsHeader();  // bold, whatever the author chooses
    void OpenColorPicker();
    void SetTextColor(Color color);
    void ApplySize();  // the screen or the author's factor for letters may have changed

private:
    void InitializeProperties();
    void WireTools();
    void ApplyStyle();
    void ApplyAlignment();
    void ShowColor(Color color);

    bool isHeader_ = false;
};
