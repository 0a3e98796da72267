// Fills the main light's shadow map: only the depth counts.
#include "object.glsl"

#ifdef FRAGMENT
void main() { pixel = vec4(1); }
#endif
