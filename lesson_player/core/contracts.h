#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/component.h"

class RectTransform;

// What the parts of a lesson know of each other. The reader builds every element from a template and speaks to it only
// through these contracts.

// The keys and values of a tag line, in the order they were written; each key once.
class TagProperties {
public:
    TagProperties() = default;
    TagProperties(std::initializer_list<std::pair<std::string, std::string>> entries) : entries_(entries) {}

    const std::string& Get(std::string_view key) const;  // "" when absent
    bool Has(std::string_view key) const;
    bool Set(std::string_view key, std::string value);   // false when the key was there: the new value counts
    void Remove(std::string_view key);

    std::optional<float> Number(std::string_view key) const;
    std::optional<bool> Truth(std::string_view key) const;

    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }
    size_t size() const { return entries_.size(); }
    bool operator==(const TagProperties&) const = default;

private:
    std::vector<std::pair<std::string, std::string>> entries_;
};

// A Label or Config block of an element. Its key "type" says what it is for.
struct MCLabel {
    TagProperties properties;
    std::string content;
    std::vector<std::string> improper;  // items of its tag line that are no "key = value"

    const std::string& Type() const { return properties.Get("type"); }
    std::string GetTextRepresentation() const;  // as markup, always as a Config block
};

// A text as lines of a lesson's file. Those that would be read as tags or comments get a blank in front.
std::string AsContentLines(std::string_view text);
std::string FromContentLines(std::string_view lines);  // without that blank
// "[tag | key = value]", with its line end.
std::string TagLineText(std::string_view tag, const TagProperties& properties, const std::vector<std::string>& improper = {});

class IQelMCDisplay;

// Every element of a lesson.
class IQelModularContent {
public:
    virtual ~IQelModularContent() = default;
    virtual SceneObject* GetGO() = 0;
    virtual IQelMCDisplay* GetHolder() = 0;
    virtual void SetHolder(IQelMCDisplay* holder) = 0;
    virtual void Initialize(const TagProperties& properties) = 0;  // right after it is made, without a parent yet
    virtual void Show() = 0;                                       // its step becomes visible
    virtual void Hide() = 0;
    virtual void RegisterShownCallback(Callback<> callback) = 0;
    virtual void RegisterHiddenCallback(Callback<> callback) = 0;
    virtual void AppendContent(const std::string& content) = 0;    // one line, as it was read
    virtual void DoneAppending() = 0;                              // all lines and labels have arrived
    virtual const TagProperties& GetProperties() = 0;
    virtual void SetParent(RectTransform* holder, bool zeroOffset) = 0;
    virtual void AddLabel(const MCLabel& label) = 0;
    virtual const std::vector<MCLabel>& GetLabels() = 0;
};

// An element that holds others.
class IQelMCDisplay {
public:
    virtual ~IQelMCDisplay() = default;
    virtual void AddContentToDisplay(IQelModularContent* content) = 0;
    virtual SceneObject* GetGO() = 0;
    virtual void ClosedTag() = 0;  // all children have arrived
};

// A step's declaration of a 3D object: which one, and how it looks there.
class IQelMCObjectSetup {
public:
    virtual ~IQelMCObjectSetup() = default;
    virtual std::string GetID() = 0;
    virtual const std::vector<MCLabel>& GetMCLabels() = 0;
    virtual SceneObject* GetMCObject() = 0;  // the live object, when it can be had
    virtual void AddObjectInitialization(std::function<void()> initAction) = 0;
    virtual bool HasOwnCamera() = 0;
    virtual float GetLoadingProgress() { return 1; }
};

// A lesson's live 3D object.
class IQelMC3DObject {
public:
    virtual ~IQelMC3DObject() = default;
    virtual SceneObject* GetGO() = 0;
    virtual IQelMCObjectSetup* GetCurrentSetup() = 0;
    virtual bool IsActive() = 0;
    virtual void Refresh(IQelMCObjectSetup* setup) = 0;
    virtual void Show(IQelMCObjectSetup* setup) = 0;
    virtual void Hide() = 0;
    virtual std::string GetProperty(const std::string& property) = 0;
    virtual void SetProperty(const std::string& property, const std::string& value) = 0;
    virtual float GetFloatProperty(const std::string& property) = 0;
    virtual void SetFloatProperty(const std::string& property, float value) = 0;
    virtual void SetHighlighted(bool isHighlighted) = 0;
};

class QelMCStep;

// A quiz, as its step knows it.
class IQelMCQuiz {
public:
    virtual ~IQelMCQuiz() = default;
    virtual void SetID(const std::string& id) = 0;
    virtual void RegisterAnswerListener(Callback<const std::string&, bool> listener) = 0;  // quiz id, was it right
    virtual void RegisterStepHolder(QelMCStep* step) = 0;
};

// The panel with the learner's notes of a step; a layout holds it.
class IQelStepNotes {
public:
    virtual ~IQelStepNotes() = default;
    virtual void SetContextID(const std::string& stepContext) = 0;
    virtual bool HasNotes() = 0;
};

// The element's step, found by walking up its holders; none outside a step.
QelMCStep* StepOf(IQelModularContent* element);
