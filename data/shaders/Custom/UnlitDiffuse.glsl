// Exactly its own colour, whatever the light. Its opacity counts, but it covers what is behind it.
#pragma property color _Color #FFFFFF
#pragma property texture _MainTex white
#pragma draw blended depth
#pragma order 1000
#include "object.glsl"

#ifdef FRAGMENT
uniform vec4 _Color, _MainTex_ST;
uniform sampler2D _MainTex;

void main() {
    pixel = PictureAt(_MainTex, _MainTex_ST) * _Color * tint;
    pixel.rgb = WithFog(pixel.rgb, at);
}
#endif
