#pragma once
#include "engine/ui/label.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/rect_transform.h"
#include "lesson_player/core/contracts.h"

// The base of the elements that a step shows: texts, pictures, quizzes, panels.
class QelModularContent : public Component, public IQelModularContent {
public:
    using Place = RectTransform;

    Ref<LayoutElement> layout;                  // takes the preferred size
    float defaultHeight = 0.3f;                 // as a share of the screen
    float defaultWidth = 1;
    std::vector<Ref<TextGraphic>> textLabels;   // filled by the labels whose type is their object's name

    SceneObject* GetGO() override { return object; }
    IQelMCDisplay* GetHolder() override { return holder; }
    void SetHolder(IQelMCDisplay* newHolder) override { holder = newHolder; }
    void Initialize(const TagProperties& properties) override;
    void Show() override { shownListeners(); }
    void Hide() override { hiddenListeners(); }
    void RegisterShownCallback(Callback<> callback) override { shownListeners.Add(std::move(callback)); }
    void RegisterHiddenCallback(Callback<> callback) override { hiddenListeners.Add(std::move(callback)); }
    void AppendContent(const std::string&) override {}
    void DoneAppending() override;
    const TagProperties& GetProperties() override { return objProperties; }
    void SetParent(RectTransform* parent, bool zeroOffset) override;
    virtual void ScreenChanged();  // sizes given as shares of the screen are due
    void AddLabel(const MCLabel& label) override { labels.push_back(label); }
    const std::vector<MCLabel>& GetLabels() override { return labels; }

protected:
    RectTransform* MyRect() const { return static_cast<RectTransform*>(transform); }
    void SetPreferredSize();

    Ref<IQelMCDisplay> holder;
    TagProperties objProperties;
    std::vector<MCLabel> labels;
    Event<> shownListeners, hiddenListeners;
};

// Puts an element's rectangle into another one, at its own place there or filling it.
void PlaceInside(SceneObject* element, RectTransform* holder, bool zeroOffset);

// Pixels for one unit of the canvas that an interface object stands on, or will; 1 without one.
float CanvasScaleAbove(const SceneObject* object);
