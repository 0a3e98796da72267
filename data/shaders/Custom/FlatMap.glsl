// A flat map across the z axis, in the colours of its vertices. Where a normal lies in the map, it moves its point by the
// same share of the picture at any distance: so lines keep their width and dots their size.
#pragma property color _Color #FFFFFF
#pragma property number _Width 0.001
#pragma draw blended both-sides any-depth
#pragma order 1000
#define MOVE_VERTEX
#include "object.glsl"

#ifdef VERTEX
uniform float _Width;  // of the picture's height

void MoveVertex() {
    float depth = eye.w > 0.5 ? dot(at - eye.xyz, forward.xyz) : 1.0;
    float height = 2 * depth / projection[1][1];
    at.xy += normal.xy * height * max(_Width, 0.5 / screen.y);
}
#else
uniform vec4 _Color;

void main() { pixel = _Color * tint; }
#endif
