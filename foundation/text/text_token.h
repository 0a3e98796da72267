#pragma once
#include <string>

#include "engine/ui/label.h"

// Fills a plain label with a message of the scene-based lessons. Where the message isn't there yet it looks again for
// some seconds: its file may come with a package that is still being loaded.
class TextXMLToken : public Component {
public:
    Ref<Label> targetText;    // none: the one beside it
    std::string token;        // message id
    std::string tagFileName;  // "": the file "Default"
    bool autoUpdate = false;  // every frame

    virtual std::string GetText() const;
    void UpdateText();
    void SetToken(std::string to);
    void Clear() { SetToken(""); }
    void SetNameAsToken() { token = object->Name(); }
    Routine LookupTextAgainForAWhile();

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    bool ShowIfFound(const char* remark);

    RoutineHandle lookingUp;
};

// The same for messages with tags, written as "[b]"; "\[" is a bracket.
class TextXMLTokenRich : public TextXMLToken {
public:
    std::string GetText() const override;
};
