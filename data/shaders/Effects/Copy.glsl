// One picture onto another.
#pragma property texture _MainTex white
#pragma draw both-sides no-depth any-depth
#include "picture.glsl"

#ifdef FRAGMENT
uniform sampler2D _MainTex;
void main() { pixel = texture(_MainTex, uv); }
#endif
