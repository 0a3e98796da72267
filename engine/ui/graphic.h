#pragma once
#include "engine/core/component.h"
#include "engine/ui/rect_transform.h"

class Painter;

// Something seen in the interface: a picture, a shape, a text. One for each object.
class Graphic : public Component, public LayoutPart {
public:
    using Place = RectTransform;

    bool catchesPointer = false;  // what lies under it gets no pointer, and the pointer is over the interface
    float catchMargin = 0;        // how far beyond its edges it is hit

    Color GetColor() const { return color_; }
    void SetColor(Color color);
    void SetAlpha(float alpha) { SetColor(color_.WithAlpha(alpha)); }
    // Changes the colour in real time; the parts that are left out stay as they are.
    enum class Fade { Color, Opacity, Both };
    void FadeTo(Color color, float seconds, Fade what = Fade::Both);
    void StopFade();

    virtual bool IsHit(Vec2 local);  // whether it catches the pointer there, in its own coordinates

    virtual void Paint(Painter& painter) = 0;
    virtual float PaintMargin() const { return 0; }  // how far it draws beyond its rectangle

    RectTransform& Box() const { return *static_cast<RectTransform*>(transform); }
    void OnEnable() override;  // who overrides it calls it: what isn't enabled isn't drawn
    void OnDisable() override;
    void OnFieldsChanged() override;

protected:
    void MarkChanged();  // it looks different
    void MarkLayout();   // and may want another size

private:
    friend void RunFades();
    Color color_;
};
