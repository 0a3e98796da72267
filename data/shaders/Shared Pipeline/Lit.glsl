// The standard surface: plain, shiny, metallic, bumpy, glowing or clear.
#pragma property color _Color #FFFFFF
#pragma property texture _MainTex white
#pragma property texture _BumpMap flat
#pragma property number _BumpScale 1
#pragma property number _Metallic 0
#pragma property number _Smoothness 0.4
#pragma property color _EmissionColor #000000
#pragma property texture _EmissionMap white
#pragma property texture _OcclusionMap white
#pragma property number _Cutoff 0
#pragma property number _Surface 0
#pragma property number _PreserveSpecular 1
#pragma property number _DoubleSided 0
#include "object.glsl"
#include "light.glsl"

#ifdef FRAGMENT
uniform vec4 _Color, _EmissionColor, _MainTex_ST;
uniform sampler2D _MainTex, _BumpMap, _EmissionMap, _OcclusionMap;
uniform float _BumpScale, _Metallic, _Smoothness, _Cutoff, _Surface;

void main() {
    vec2 place = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    vec4 color = _Color * tint;
    vec3 n = normalize(gl_FrontFacing ? normal : -normal), glow = _EmissionColor.rgb;
#ifdef HAS_MainTex
    color *= texture(_MainTex, place);
#endif
#ifdef HAS_Cutoff
    if (color.a < _Cutoff) discard;
#endif
#ifdef HAS_BumpMap
    n = Bumped(_BumpMap, place, n, tangent, _BumpScale);
#endif
#ifdef HAS_EmissionMap
    glow *= texture(_EmissionMap, place).rgb;
#endif
#ifdef HAS_OcclusionMap
    color.rgb *= texture(_OcclusionMap, place).r;
#endif
    Surface surface = Surface(color.rgb, n, _Smoothness, _Metallic, glow);
#if defined(HAS_Surface) && defined(HAS_PreserveSpecular)
    pixel = LitClear(surface, color.a);
    pixel.rgb = WithFog(pixel.rgb, at);
#else
    pixel = vec4(WithFog(Lit(surface), at), _Surface > 0.5 ? color.a : 1.0);
#endif
}
#endif
