// Exactly its own colour, whatever the light, and never clear: the cheapest surface for what fills much of the picture.
#pragma property color _Color #FFFFFF
#include "object.glsl"

#ifdef FRAGMENT
uniform vec4 _Color;

void main() {
    pixel = vec4(WithFog(_Color.rgb * tint.rgb, at), 1);
}
#endif
