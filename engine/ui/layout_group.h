#pragma once
#include "engine/core/component.h"
#include "engine/ui/rect_transform.h"

enum class Alignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
ENUM_NAMES(Alignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

// Places the active children of its object, in their order. What ignores the layout stays where it is.
class LayoutGroup : public Component, public LayoutPart {
public:
    using Place = RectTransform;

    Vec4 padding{0};  // left top right bottom; may be negative
    Alignment alignment = Alignment::TopLeft;

    void SetPadding(Vec4 to);
    void SetAlignment(Alignment to);
    void MarkLayout() { Box().MarkLayout(); }  // after fields were changed directly

    bool AsksChildren() const override { return true; }
    void OnEnable() override { MarkLayout(); }
    void OnDisable() override { MarkLayout(); }
    void OnFieldsChanged() override { MarkLayout(); }

protected:
    RectTransform& Box() const { return *static_cast<RectTransform*>(transform); }
    std::vector<RectTransform*> Members() const;
    float PaddingBefore(int axis) const { return axis == 0 ? padding.x : padding.y; }
    float PaddingSum(int axis) const { return axis == 0 ? padding.x + padding.z : padding.y + padding.w; }
    float Room(int axis) const { return Box().Size()[axis] - PaddingSum(axis); }
    float AlignmentShare(int axis) const { return (axis == 0 ? int(alignment) % 3 : int(alignment) / 3) * 0.5f; }
};

// A row or a column. Across it, children without a size of their own fill the room; along it, room that is left over
// goes to those with a flexible size, or to all where they expand.
class LinearGroup : public LayoutGroup {
public:
    float spacing = 0;
    bool controlWidth = true, controlHeight = true;  // off: children keep their size
    bool expandWidth = false, expandHeight = false;

    void SetSpacing(float to);

    float Wish(SizeKind kind, int axis) override;
    void PlaceChildren(int axis) override;

protected:
    explicit LinearGroup(int axis) : axis_(axis) {}

private:
    bool Controls(int axis) const { return axis == 0 ? controlWidth : controlHeight; }
    bool Expands(int axis) const { return axis == 0 ? expandWidth : expandHeight; }
    float Ask(const RectTransform& child, SizeKind kind, int axis) const;
    void PlaceAlong(const std::vector<RectTransform*>& members);
    void PlaceAcross(const std::vector<RectTransform*>& members);

    const int axis_;
};

class HorizontalGroup : public LinearGroup {
public:
    HorizontalGroup() : LinearGroup(0) { alignment = Alignment::Left; }
};

class VerticalGroup : public LinearGroup {
public:
    VerticalGroup() : LinearGroup(1) { expandWidth = true; }
};

// A row whose children are equally wide; where one of them needs more than its share, they stand below each other.
class EvenGroup : public LayoutGroup {
public:
    float spacing = 0;

    float Wish(SizeKind kind, int axis) override;
    void PlaceChildren(int axis) override;

private:
    float Share(int members) const { return (Room(0) - spacing * float(members - 1)) / float(members); }
    bool IsStacked(const std::vector<RectTransform*>& members) const;
};

// Cells of one size, row by row.
class GridGroup : public LayoutGroup {
public:
    Vec2 cellSize{100};
    Vec2 spacing{0};
    int columns = 0;        // 0: as many as fit
    int rows = 0;           // with a fixed number of rows the columns follow
    bool fillWidth = false;  // cells grow until the columns fill the width; cellSize is then the smallest

    float Wish(SizeKind kind, int axis) override;
    void PlaceChildren(int axis) override;

private:
    int Columns(int members) const;
    Vec2 Cell(int columns) const;
};
