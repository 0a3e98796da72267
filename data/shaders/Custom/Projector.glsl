// What a projector throws on the things before it: its picture darkens them, beside it they stay as they are.
#pragma property color _Color #FFFFFF
#pragma property texture _MainTex black
#pragma draw multiplied
#include "object.glsl"

#ifdef FRAGMENT
uniform vec4 _Color;
uniform sampler2D _MainTex;
uniform mat4 toProjector;

void main() {
    vec4 place = toProjector * vec4(at, 1);
    vec3 from = place.xyz / place.w;
    vec2 rim = smoothstep(vec2(1), vec2(0.97), abs(from.xy));
    float strength = place.w > 0 && abs(from.z) < 1 ? rim.x * rim.y * _Color.a : 0.0;
    pixel = vec4(mix(vec3(1), texture(_MainTex, from.xy * 0.5 + 0.5).rgb * _Color.rgb, strength), 1);
}
#endif
