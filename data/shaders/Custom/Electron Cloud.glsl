// The cloud of electrons around a bent molecule of three atoms, drawn on a sphere that is pulled onto it. It is red where
// there is more of their charge, around the large atom, and blue around the two small ones.
#pragma property color _Color #FFFFFF
#pragma property color _MoreColor #FF5A4A
#pragma property color _LessColor #4A9BFF
#pragma property vector _Arm 0.759 -0.588 0.84 0.6
#pragma draw blended
#define MOVE_VERTEX
#include "object.glsl"

uniform vec4 _Arm;  // where one small atom is, the other mirrors it; radius around the large atom and around the small ones

// The smaller of two distances, without a crease where they are equal. `share` is that of the first.
float Joined(float a, float b, out float share) {
    const float width = 0.5;
    share = clamp(0.5 + 0.5 * (b - a) / width, 0, 1);
    return mix(b, a, share) - width * share * (1 - share);
}

float Apart(vec3 p, out float small) {
    float left = length(p - vec3(-_Arm.x, _Arm.y, 0)) - _Arm.w, right = length(p - vec3(_Arm.xy, 0)) - _Arm.w;
    float either = Joined(left, right, small);
    return Joined(either, length(p) - _Arm.z, small);
}

#ifdef VERTEX
void MoveVertex() {
    vec3 way = normalize(ownPosition), p = way * 2.5;
    float share;
    for (int i = 0; i < 24; ++i) p -= way * Apart(p, share) * 0.8;
    const vec2 step = vec2(0.01, 0);
    float here = Apart(p, share);
    vec3 n = normalize(vec3(Apart(p + step.xyy, share), Apart(p + step.yxy, share), Apart(p + step.yyx, share)) - here);
    Apart(p, share);
    at = vec3(dot(place0, vec4(p, 1)), dot(place1, vec4(p, 1)), dot(place2, vec4(p, 1)));
    normal = NormalToWorld(place0, place1, place2, n);
    uv = vec2(share, 0);
}
#else
uniform vec4 _Color, _MoreColor, _LessColor;

void main() {
    float edge = 1 - abs(dot(normalize(normal), ToEye(at)));
    vec3 color = mix(_MoreColor.rgb, _LessColor.rgb, smoothstep(0.1, 0.9, uv.x));
    pixel = vec4(color, (0.16 + 0.62 * pow(edge, 2.2)) * _Color.a);
}
#endif
