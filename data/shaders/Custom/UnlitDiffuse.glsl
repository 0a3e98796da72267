// Exactly its own colour, whatever the light. Its opacity counts, but it covers what is behind it.
#pragma property color _Color #FFFFFF
#pragma property texture _MainTex white
#pragma draw blended depth
#pragma order 1000
#include "unlit.glsl"
