// A dull surface.
#pragma property color _Color #FFFFFF
#pragma property texture _MainTex white
#include "object.glsl"
#include "light.glsl"

#ifdef FRAGMENT
uniform vec4 _Color, _MainTex_ST;
uniform sampler2D _MainTex;

void main() {
    vec4 color = _Color * tint;
#ifdef HAS_MainTex
    color *= texture(_MainTex, uv * _MainTex_ST.xy + _MainTex_ST.zw);
#endif
    vec3 n = normalize(gl_FrontFacing ? normal : -normal);
    pixel = vec4(WithFog(Lit(Surface(color.rgb, n, 0, 0, vec3(0))), at), 1);
}
#endif
