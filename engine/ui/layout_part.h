#pragma once

// Where the room is too small, things shrink from what they prefer to where words still stay whole, then to the least.
enum class SizeKind { Min, Words, Preferred, Flexible };
inline constexpr int kSizeKinds = 4;

// What takes part in the layout: it asks for a size, sets the size of its own rectangle, or places the children.
// Axis 0 is the width, 1 the height; all widths are settled before the first height is asked for.
class LayoutPart {
public:
    virtual ~LayoutPart() = default;

    virtual float Wish(SizeKind, int /*axis*/) { return -1; }  // below 0: none
    virtual float Most(int /*axis*/) const { return -1; }      // the size it never wishes to exceed; below 0: none
    virtual bool Grows(int /*axis*/) const { return false; }   // the size that the object was given is its least
    virtual int WishRank() const { return 0; }                 // the higher one counts; equal ones give the larger size
    virtual void FitSelf(int /*axis*/) {}
    virtual void PlaceChildren(int /*axis*/) {}
    virtual bool AsksChildren() const { return false; }  // its wishes follow those of the children
    virtual bool IgnoresLayout() const { return false; }
};
