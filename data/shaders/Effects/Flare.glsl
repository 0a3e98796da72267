// A light that blinds: always turned to the viewer, of the same size at any distance.
#pragma property color _Color #FFFFFF
#pragma property number _Size 0.2
#pragma draw added both-sides
#define MOVE_VERTEX
#include "object.glsl"

#ifdef VERTEX
uniform float _Size;  // share of the picture's height

void MoveVertex() {
    vec3 middle = vec3(place0.w, place1.w, place2.w);
    float depth = eye.w > 0.5 ? dot(middle - eye.xyz, forward.xyz) : 1.0;
    vec2 corner = (ownUv * 2 - 1) * _Size * depth / projection[1][1];
    at = middle + vec3(view[0][0], view[1][0], view[2][0]) * corner.x + vec3(view[0][1], view[1][1], view[2][1]) * corner.y;
}
#else
uniform vec4 _Color;

void main() {
    vec2 from = uv * 2 - 1;
    float away = length(from), fade = max(1 - away, 0.0);
    float rays = pow(abs(cos(atan(from.y, from.x) * 3)), 24.0) * fade * fade * 0.6;
    float glow = 0.04 / (away * away + 0.03) * fade;
    float ring = smoothstep(0.05, 0.0, abs(away - 0.72)) * 0.08;
    pixel = vec4(tint.rgb * _Color.rgb * min(glow + rays + ring, 1.0), tint.a);
}
#endif
