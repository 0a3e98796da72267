// A lighter variant of the standard surface.
#pragma property color _Color #FFFFFF
#pragma property texture _MainTex white
#pragma property number _Smoothness 0.2
#pragma property color _EmissionColor #000000
#pragma property number _Surface 0
#include "object.glsl"
#include "light.glsl"

#ifdef FRAGMENT
uniform vec4 _Color, _EmissionColor, _MainTex_ST;
uniform sampler2D _MainTex;
uniform float _Smoothness, _Surface;

void main() {
    vec4 color = _Color * tint;
#ifdef HAS_MainTex
    color *= texture(_MainTex, uv * _MainTex_ST.xy + _MainTex_ST.zw);
#endif
    vec3 n = normalize(gl_FrontFacing ? normal : -normal);
    vec3 lit = Lit(Surface(color.rgb, n, _Smoothness, 0, _EmissionColor.rgb));
    pixel = vec4(WithFog(lit, at), _Surface > 0.5 ? color.a : 1.0);
}
#endif
