#pragma once
#include <vector>

#include "engine/ui/label.h"

enum class FontStyle { Normal, Bold, Italic, BoldAndItalic };
ENUM_NAMES(FontStyle, Normal, Bold, Italic, BoldAndItalic)

// Makes labels bold and italic.
class UITextStyleControl : public Component {
public:
    bool bold = false, italic = false;
    std::vector<Ref<Label>> targetTexts;  // none: the label beside it

    bool isBold() const { return bold; }
    bool isItalic() const { return italic; }
    void SetBold(bool on) { Set(bold, on); }
    void SetItalic(bool on) { Set(italic, on); }
    void SwitchBold() { Set(bold, !bold); }
    void SwitchItalic() { Set(italic, !italic); }
    void UpdateState();
    void SetStyle(FontStyle style);
    void OnStart() override;

private:
    void Set(bool& flag, bool on);
};

// Says whether the tags in a label's text count.
class RichTextControl : public Component {
public:
    Ref<Label> targetText;  // none: the label beside it

    void SetRich(bool rich);
    void UnsetRich(bool rich) { SetRich(!rich); }
    void OnStart() override;
};

// Gives a label one colour of a list after the other.
class ChangeUITextColor : public Component {
public:
    Ref<TextGraphic> targetText;  // none: the label beside it
    std::vector<Color> colours;
    int setOnStart = 0;
    int currentColour = 0;

    void SetColour(int index);
    void SetColour(Color colour);
    void SetNextColour();
    void OnStart() override;
};
