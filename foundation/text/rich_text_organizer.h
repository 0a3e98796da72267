#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/input_field.h"
#include "engine/ui/label.h"

// Rewrites a text from one set of tags to another and keeps them properly nested: closing a tag closes those opened
// after it first and opens them again. Tag number i, from 1, is named i where it opens and -i where it closes.
class RichTextOrganizer {
public:
    struct TagHolder {
        std::string openIn, closeIn, openOut, closeOut;

        const std::string& OpenTag(bool outTag) const { return outTag ? openOut : openIn; }
        const std::string& CloseTag(bool outTag) const { return outTag ? closeOut : closeIn; }
    };
    std::vector<TagHolder> tags;

    std::string Process(std::string_view targetText, bool pIn) const;  // true: from the in-set to the out-set
    std::string ProcessIn(std::string_view targetText) const { return Process(targetText, true); }

    // One step: up to the next tag. Returns how much of the text it took.
    size_t ProcessOne(std::string_view text, std::vector<int>& open, bool reverse, std::string& outText) const;
    int CheckTag(std::string_view targetText, bool outTag) const;  // the tag that the text begins with; 0: none
    std::vector<int> CheckAllTags(std::string_view targetText, bool outTag) const;
    std::string GetTag(int index, bool outTag) const;

private:
    std::string Close(int tag, std::vector<int>& open, bool reverse) const;
};

// Switches an input field between a form to edit and one to look at.
class InputConverter : public Component {
public:
    Ref<InputField> targetInput;  // none: the one beside it
    std::vector<RichTextOrganizer::TagHolder> tags;

    void SetState(bool state);
    void UnSetState(bool state) { SetState(!state); }
    void SetEdit() { SetState(false); }
    void SetShow() { SetState(true); }
    void OnStart() override;
};

// Whether a label takes tags as tags or shows them.
class SwapRichText : public Component {
public:
    Ref<Label> targetText;  // none: the one beside it

    void Set(bool state);
    void UnSet(bool state) { Set(!state); }
    void SetOn() { Set(true); }
    void SetOff() { Set(false); }
    void OnStart() override;
};

// Logs a text converted there and back, each frame.
class RichTextOrganizerTest : public Component {
public:
    std::string mensagem;
    std::vector<RichTextOrganizer::TagHolder> tags;

    void OnUpdate() override;
};
