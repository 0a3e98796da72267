// A picture before all that a camera sees. Beside the picture it stays as it was.
#pragma property color _Color #FFFFFF
#pragma property texture _MainTex white
#pragma draw blended both-sides no-depth any-depth
#include "picture.glsl"

#ifdef FRAGMENT
uniform vec4 _Color, _MainTex_ST;
uniform sampler2D _MainTex;

void main() {
    vec2 at = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    if (any(lessThan(at, vec2(0))) || any(greaterThan(at, vec2(1)))) discard;
    pixel = texture(_MainTex, at) * _Color;
}
#endif
