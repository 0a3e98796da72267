// A second skin that comes in by degrees: 0 shows nothing of it, 1 all.
#pragma property color _Color #FFFFFF
#pragma property texture _MainTex white
#pragma property number _Blend 1
#pragma draw blended
#include "object.glsl"

#ifdef FRAGMENT
uniform vec4 _Color, _MainTex_ST;
uniform sampler2D _MainTex;
uniform float _Blend;

void main() {
    pixel = PictureAt(_MainTex, _MainTex_ST) * _Color * tint;
    pixel = vec4(WithFog(pixel.rgb, at), pixel.a * clamp(_Blend, 0.0, 1.0));
}
#endif
