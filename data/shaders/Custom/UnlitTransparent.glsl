// Exactly its own colour, and clear as far as its opacity says.
#pragma property color _Color #FFFFFF
#pragma property texture _MainTex white
#pragma draw blended
#include "unlit.glsl"
