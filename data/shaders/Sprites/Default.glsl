// Flat pictures and lines, seen from both sides.
#pragma property color _Color #FFFFFF
#pragma property texture _MainTex white
#pragma draw blended both-sides
#include "unlit.glsl"
