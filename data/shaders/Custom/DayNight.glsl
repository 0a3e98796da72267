// A planet with a lit and a dark side: `_LightDir` points from it to its sun.
#pragma property color _Color #FFFFFF
#pragma property texture _MainTex white
#pragma property color _NightColor #0A1424
#pragma property texture _NightTex white
#pragma property number _NightShare 0  // of its own colours that can be made out in the dark
#pragma property vector _LightDir 0 0 -1 0
#include "object.glsl"

#ifdef FRAGMENT
uniform vec4 _Color, _NightColor, _MainTex_ST, _LightDir;
uniform sampler2D _MainTex, _NightTex;
uniform float _NightShare;

void main() {
    vec2 place = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    float height = dot(normalize(normal), normalize(_LightDir.xyz + vec3(0, 0, 1e-6)));
    vec3 own = PictureAt(_MainTex, _MainTex_ST).rgb * _Color.rgb * tint.rgb;
    vec3 day = own * sqrt(clamp(height + 0.08, 0.0, 1.0));
    vec3 night = _NightColor.rgb + own * _NightShare;
#ifdef HAS_NightTex
    night = texture(_NightTex, place).rgb;
#endif
    pixel = vec4(WithFog(mix(night, day, smoothstep(-0.12, 0.15, height)), at), 1);
}
#endif
