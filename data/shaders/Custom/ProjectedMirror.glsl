// A mirror whose picture is laid on it by a matrix from the object's own coordinates to the picture's.
#pragma property color _Color #FFFFFF
#pragma property texture _ReflectionTex grey
#pragma property matrix _ProjMatrix 1
#define MOVE_VERTEX
#include "object.glsl"

#ifdef VERTEX
uniform mat4 _ProjMatrix;
out vec4 place;

void MoveVertex() { place = _ProjMatrix * vec4(ownPosition, 1); }
#else
in vec4 place;
uniform vec4 _Color;
uniform sampler2D _ReflectionTex;

void main() { pixel = vec4(texture(_ReflectionTex, place.xy / place.w).rgb * _Color.rgb, 1); }
#endif
