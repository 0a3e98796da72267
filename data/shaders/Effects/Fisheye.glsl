// Bends the picture outwards, as through a round glass.
#pragma property vector _Strength 0.3 0.3 0 0
#pragma property texture _MainTex black
#pragma draw both-sides no-depth any-depth
#include "picture.glsl"

#ifdef FRAGMENT
uniform vec4 _Strength;
uniform sampler2D _MainTex;

void main() {
    vec2 from = uv * 2 - 1;
    pixel = texture(_MainTex, (from * (1 - (1 - from.yx * from.yx) * _Strength.yx * 0.5)) * 0.5 + 0.5);
}
#endif
