// A line around a mesh, which a child with the same mesh wears. It keeps its width at any distance.
#pragma property color _Color #FFFFFF
#pragma property color _OutlineColor #FFC64D
#pragma property number _OutlineWidth 3
#pragma draw blended back-sides depth
#pragma order 1000
#define MOVE_VERTEX
#include "object.glsl"

#ifdef VERTEX
uniform float _OutlineWidth;  // pixels

void MoveVertex() {
    float depth = eye.w > 0.5 ? dot(at - eye.xyz, forward.xyz) : 1.0;
    at += normalize(normal) * (_OutlineWidth * 2 * depth / (projection[1][1] * screen.y));
}
#else
uniform vec4 _Color, _OutlineColor;

void main() { pixel = vec4(_OutlineColor.rgb, _OutlineColor.a * _Color.a); }
#endif
