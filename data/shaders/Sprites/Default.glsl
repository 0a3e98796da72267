// Flat pictures and lines, seen from both sides.
#pragma property color _Color #FFFFFF
#pragma property texture _MainTex white
#pragma draw blended both-sides
#include "object.glsl"

#ifdef FRAGMENT
uniform vec4 _Color, _MainTex_ST;
uniform sampler2D _MainTex;

void main() {
    pixel = PictureAt(_MainTex, _MainTex_ST) * _Color * tint;
    pixel.rgb = WithFog(pixel.rgb, at);
}
#endif
