// The line around highlighted objects.
#include "object.glsl"

#ifdef FRAGMENT
void main() { pixel = vec4(1.0, 0.776, 0.302, 1); }
#endif
