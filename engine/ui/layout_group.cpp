/*
 * Arranges the children of an object in rows, columns, even shares or grids. Each group works in
 * two directions: Wish adds up what the children ask for, so that something above can size the
 * group, and PlaceChildren divides the room it really got, one axis at a time. Both start from
 * Members and must decide alike about stacking and columns, or the size asked for would not match
 * what is placed. Heights can depend on the width, so the width has to be placed first. Setters
 * only mark the layout.
 */
#include "engine/ui/layout_group.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(LayoutGroup, FIELD(padding), FIELD(alignment), METHOD(MarkLayout));
REGISTER_COMPONENT(LinearGroup, BASE(LayoutGroup), FIELD(spacing), FIELD(controlWidth), FIELD(controlHeight),
                   FIELD(expandWidth), FIELD(expandHeight), METHOD(SetSpacing));
REGISTER_COMPONENT(HorizontalGroup, BASE(LinearGroup), OPEN_TO_CONTENT);
REGISTER_COMPONENT(VerticalGroup, BASE(LinearGroup), OPEN_TO_CONTENT);
REGISTER_COMPONENT(EvenGroup, BASE(LayoutGroup), FIELD(spacing), OPEN_TO_CONTENT);
REGISTER_COMPONENT(GridGroup, BASE(LayoutGroup), FIELD(cellSize), FIELD(spacing), FIELD(columns), FIELD(rows),
                   FIELD(fillWidth), OPEN_TO_CONTENT);

// ---- all groups ----

void LayoutGroup::SetPadding(Vec4 to) {
    if (padding == to) return;
    padding = to;
    MarkLayout();
}

void LayoutGroup::SetAlignment(Alignment to) {
    if (alignment == to) return;
    alignment = to;
    MarkLayout();
}

std::vector<RectTransform*> LayoutGroup::Members() const {
    std::vector<RectTransform*> members;
    members.reserve(object->ChildCount());
    for (int i = 0; i < object->ChildCount(); ++i) {
        SceneObject* child = object->Child(i);
        // Doomed children are skipped at once, so the others close the gap even while the object
        // still exists.
        if (!child->IsActiveSelf() || child->IsDoomed()) continue;
        auto* rect = child->transform->As<RectTransform>();
        if (rect && !rect->IgnoresLayout()) members.push_back(rect);
    }
    return members;
}

// ---- rows and columns ----

void LinearGroup::SetSpacing(float to) {
    if (spacing == to) return;
    spacing = to;
    MarkLayout();
}

float LinearGroup::Ask(const RectTransform& child, SizeKind kind, int axis) const {
    // On an axis that is not controlled, the present size answers for Min, Words and Preferred
    // alike, so the child neither shrinks nor takes a part of the room left over.
    if (Controls(axis)) return child.Wish(kind, axis);
    return kind == SizeKind::Flexible ? 0 : child.Size()[axis];
}

float LinearGroup::Wish(SizeKind kind, int axis) {
    const auto members = Members();
    float sum = 0, largest = 0;
    for (const RectTransform* child : members) {
        const float wish = Ask(*child, kind, axis);
        sum += wish;
        largest = std::max(largest, wish);
    }
    // Flexible shares are not added up: one flexible child is enough to make the whole group
    // flexible.
    if (kind == SizeKind::Flexible) return largest;
    // Without members the gap count would be -1, hence the lower bound of 0. Negative padding can
    // still push the sum below 0, which the return line cuts off.
    const float content = axis == axis_ ? sum + spacing * std::max(0.0f, float(members.size()) - 1) : largest;
    return std::max(0.0f, content + PaddingSum(axis));
}

void LinearGroup::PlaceChildren(int axis) {
    const auto members = Members();
    if (members.empty()) return;
    if (axis == axis_) {
        PlaceAlong(members);
    } else {
        PlaceAcross(members);
    }
}

void LinearGroup::PlaceAlong(const std::vector<RectTransform*>& members) {
    const int axis = axis_;
    const auto sum = [&](SizeKind kind) {
        float all = 0;
        for (const RectTransform* child : members) all += Ask(*child, kind, axis);
        return all;
    };
    const float room = Room(axis) - spacing * float(members.size() - 1), flexible = sum(SizeKind::Flexible);
    // Too little room: all shrink from what they would like towards what they need.
    SizeKind most = SizeKind::Preferred, low = most;
    // Shrinking goes in two stages, first from Preferred to Words, then from Words to Min. Say the
    // room is 150, two children prefer 100 each and their words need 80 and 40: share = (150 -
    // 120) / (200 - 120) = 0.375, which gives 87.5 and 62.5, together 150.
    float liked = sum(most), least = liked;
    if (room < liked) {
        low = SizeKind::Words;
        least = sum(low);
    }
    if (room < least) {
        most = low;
        liked = least;
        low = SizeKind::Min;
        least = sum(low);
    }
    // If both sums are equal there is nothing to shrink and a division by 0 is avoided. With less
    // room than the sum of Min the share is 0, and the children run over the end.
    const float share = liked > least ? Clamp01((room - least) / (liked - least)) : 1;
    const float left = std::max(0.0f, room - liked);
    const bool expands = flexible <= 0 && Expands(axis) && Controls(axis);

    float at = PaddingBefore(axis);
    // Alignment matters only if nobody takes the room left over; otherwise the children fill it
    // from the start.
    if (flexible <= 0 && !expands) at += left * AlignmentShare(axis);
    for (RectTransform* child : members) {
        const float min = Ask(*child, low, axis);
        float size = min + (Ask(*child, most, axis) - min) * share;
        // Divided by weight: 60 left over for flexible sizes 1 and 2 gives 20 and 40.
        if (flexible > 0) size += left * Ask(*child, SizeKind::Flexible, axis) / flexible;
        if (expands) size += left / float(members.size());
        child->PlaceInLayout(axis, at, size);
        at += size + spacing;
    }
}

void LinearGroup::PlaceAcross(const std::vector<RectTransform*>& members) {
    const int axis = 1 - axis_;
    const float room = Room(axis);
    for (RectTransform* child : members) {
        float size = child->Size()[axis];
        if (Controls(axis)) {
            const bool fills = Ask(*child, SizeKind::Flexible, axis) > 0 || (Expands(axis) && !child->HasFixedSize(axis));
            const float liked = fills ? room : std::min(room, child->Wish(SizeKind::Preferred, axis));
            // The least size wins over the room, so a child can stick out. Centered, a height of
            // 100 in a room of 60 starts at (60 - 100) * 0.5 = -20 and overlaps both edges
            // equally.
            size = std::max(liked, child->Wish(SizeKind::Min, axis));
        }
        child->PlaceInLayout(axis, PaddingBefore(axis) + (room - size) * AlignmentShare(axis), size);
    }
}

// ---- even rows ----

static float Largest(const std::vector<RectTransform*>& members, SizeKind kind, int axis) {
    float largest = 0;
    for (const RectTransform* child : members) largest = std::max(largest, child->Wish(kind, axis));
    return largest;
}

bool EvenGroup::IsStacked(const std::vector<RectTransform*>& members) const {
    // Judged by width even when heights are asked for, so the group's width must be settled. Two
    // children in 410 with spacing 10 have 200 each: a wish of 200 stays in the row, 201 stacks.
    // The half unit absorbs rounding.
    return members.size() > 1 && Largest(members, SizeKind::Preferred, 0) > Share(int(members.size())) + 0.5f;
}

float EvenGroup::Wish(SizeKind kind, int axis) {
    const auto members = Members();
    if (kind == SizeKind::Flexible || members.empty()) return 0;
    const float gaps = spacing * float(members.size() - 1), largest = Largest(members, kind, axis);
    // At the least width the children can stack, so the widest one decides. Otherwise each needs
    // as much as the widest, because the shares are equal.
    if (axis == 0) return PaddingSum(0) + (kind == SizeKind::Min ? largest : largest * float(members.size()) + gaps);
    if (!IsStacked(members)) return PaddingSum(1) + largest;
    float sum = PaddingSum(1) + gaps;
    for (const RectTransform* child : members) sum += child->Wish(kind, 1);
    return sum;
}

void EvenGroup::PlaceChildren(int axis) {
    const auto members = Members();
    if (members.empty()) return;
    const bool stacked = IsStacked(members);
    // True for the width of a row and for the height of a stack. On the other axis each child gets
    // the whole room from the same start.
    const bool along = stacked == (axis == 1);  // they follow each other on this axis
    float at = PaddingBefore(axis);
    for (RectTransform* child : members) {
        const float size = !along ? Room(axis) : axis == 0 ? Share(int(members.size())) : child->Wish(SizeKind::Preferred, 1);
        child->PlaceInLayout(axis, at, size);
        if (along) at += size + spacing;
    }
}

// ---- grid ----

int GridGroup::Columns(int members) const {
    if (columns > 0) return columns;
    // Rounds up, so 7 members in 3 rows need (7 + 2) / 3 = 3 columns.
    if (rows > 0) return (members + rows - 1) / rows;
    const float step = cellSize.x + spacing.x;
    // The last column needs no gap, so one spacing is added to the room: 350 wide with cells of
    // 100 and spacing 10 holds 360 / 110, that is 3. The 0.01 keeps an exact fit from losing a
    // column to rounding.
    return step > 0 ? std::max(1, int(std::floor((Room(0) + spacing.x + 0.01f) / step))) : 1;
}

Vec2 GridGroup::Cell(int count) const {
    if (!fillWidth || count < 1) return cellSize;
    // Two columns in 350 with spacing 10 become (350 - 10) / 2 = 170 wide; the height stays as
    // set.
    return {std::max(0.0f, (Room(0) - spacing.x * float(count - 1)) / float(count)), cellSize.y};
}

float GridGroup::Wish(SizeKind kind, int axis) {
    if (kind == SizeKind::Flexible) return 0;
    const int members = int(Members().size());
    if (members == 0) return std::max(0.0f, PaddingSum(axis));
    int count = Columns(members);
    // For the height the columns turn into rows, rounded up. For the width, a free column count
    // would depend on the present width, so the grid prefers one single row and needs one single
    // column.
    if (axis == 1) count = (members + count - 1) / count;
    else if (columns <= 0 && rows <= 0) count = kind != SizeKind::Preferred ? 1 : members;
    return std::max(0.0f, (cellSize[axis] + spacing[axis]) * float(count) - spacing[axis] + PaddingSum(axis));
}

void GridGroup::PlaceChildren(int axis) {
    const auto members = Members();
    if (members.empty()) return;
    const int across = Columns(int(members.size()));
    // A first row that is not full counts only its real cells, so that alignment moves the visible
    // block and not empty columns.
    const int count = axis == 0 ? std::min(across, int(members.size())) : (int(members.size()) + across - 1) / across;
    const float size = Cell(across)[axis], step = size + spacing[axis];
    // The last cell has no gap after it, so one spacing is added back: 3 columns of 100 with
    // spacing 10 in 350 leave 30, and centered they start at 15.
    const float start = PaddingBefore(axis) + (Room(axis) - step * float(count) + spacing[axis]) * AlignmentShare(axis);
    for (int i = 0; i < int(members.size()); ++i) {
        members[i]->PlaceInLayout(axis, start + step * float(axis == 0 ? i % across : i / across), size);
    }
}
