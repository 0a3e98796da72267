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
    pixel = texture(_MainTex, uv * _MainTex_ST.xy + _MainTex_ST.zw) * _Color * tint;
    pixel.rgb = WithFog(pixel.rgb, at);
}
#endif
