#pragma once
#include "engine/core/component.h"
#include "engine/ui/rect_transform.h"

// Says how large its object wants to be in a layout, against what the content asks for. Below 0: no wish.
class LayoutElement : public Component, public LayoutPart {
public:
    using Place = RectTransform;

    bool ignoreLayout = false;
    float minWidth = -1, minHeight = -1;
    float preferredWidth = -1, preferredHeight = -1;
    float flexibleWidth = -1, flexibleHeight = -1;  // share of the room that is left over
    float maxWidth = -1, maxHeight = -1;            // texts wrap beyond it

    void SetPreferredWidth(float width) { Set(preferredWidth, width); }
    void SetPreferredHeight(float height) { Set(preferredHeight, height); }
    void Set(float& wish, float value);
    void SetIgnoreLayout(bool ignore);

    float Wish(SizeKind kind, int axis) override;
    float Most(int axis) const override { return axis == 0 ? maxWidth : maxHeight; }
    int WishRank() const override { return 2; }
    bool IgnoresLayout() const override { return ignoreLayout; }
    void OnEnable() override { MarkLayout(); }
    void OnDisable() override { MarkLayout(); }
    void OnFieldsChanged() override { MarkLayout(); }

private:
    void MarkLayout();
};

// Makes its object as large as the content wants: labels, pictures or a layout group beside it.
class SizeFitter : public Component, public LayoutPart {
public:
    using Place = RectTransform;

    bool width = false, height = false;
    bool grow = false;  // never smaller than the size that the object was given

    bool Grows(int axis) const override { return grow && (axis == 0 ? width : height); }
    void FitSelf(int axis) override;
    void OnEnable() override;
    void OnFieldsChanged() override { OnEnable(); }
};

// Asks a layout for as much room as something directly below it would like, such as the content of a scroll view.
class ContentSize : public Component, public LayoutPart {
public:
    using Place = RectTransform;

    Ref<RectTransform> content;
    Vec2 most{0};  // where above 0: no more than that

    float Wish(SizeKind kind, int axis) override;
    bool AsksChildren() const override { return true; }
    void OnEnable() override;
    void OnFieldsChanged() override { OnEnable(); }
};

enum class AspectMode { FitInParent, EnvelopeParent, WidthSetsHeight, HeightSetsWidth };
ENUM_NAMES(AspectMode, FitInParent, EnvelopeParent, WidthSetsHeight, HeightSetsWidth)

// Keeps width / height of its object.
class AspectFitter : public Component, public LayoutPart {
public:
    using Place = RectTransform;

    AspectMode mode = AspectMode::FitInParent;
    float ratio = 1;

    void SetRatio(float ratio);
    void SetMode(AspectMode mode);

    float Wish(SizeKind kind, int axis) override;  // a column gives it the height that goes with its width
    int WishRank() const override { return 2; }
    void FitSelf(int axis) override;
    void OnEnable() override;
    void OnFieldsChanged() override { OnEnable(); }
};
