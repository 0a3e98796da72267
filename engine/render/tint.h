#pragma once
#include "engine/render/renderer.h"

// Colours the renderer beside it, and it alone. Animations can write the colour, so that things fade in and out.
class Tint : public Component {
public:
    Color color;

    void Apply();
    void OnEnable() override { Apply(); }
    void OnFieldsChanged() override { Apply(); }
};
