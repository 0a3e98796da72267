// A flat map across the z axis, in the colours of its vertices. Where a normal lies in the map, it moves its point by the
// same share of the picture at any distance: so lines keep their width and dots their size. Each order covers the ones before
// it, which is quicker than blending or depth; a sky would cover all of it, so the camera clears to a colour.
#pragma property color _Color #FFFFFF
#pragma property color _Paper #FFFFFF
#pragma property number _Width 0.001
#pragma property number _Widest 1000
#pragma draw both-sides any-depth no-depth
#pragma order 1000
#define MOVE_VERTEX
#include "object.glsl"

#ifdef VERTEX
uniform vec4 _Color;
uniform vec4 _Paper;    // what shows where nothing is painted
uniform float _Width;   // of the picture's height
uniform float _Widest;  // on the map

void MoveVertex() {
    float depth = eye.w > 0.5 ? dot(at - eye.xyz, forward.xyz) : 1.0;
    float height = 2 * depth / projection[1][1];
    at.xy += normal.xy * min(height * max(_Width, 0.5 / screen.y), _Widest);
    tint *= _Color;
    float white = min(tint.r, min(tint.g, tint.b));
    tint.rgb *= mix(vec3(1), _Paper.rgb, pow(white, 8.0));
}
#else
void main() { pixel = tint; }
#endif
