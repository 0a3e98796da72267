// The background, drawn behind everything. Gives the fragment side `towards`, the direction it looks in.
#include "view.glsl"

#ifdef VERTEX
out vec3 towards;
uniform mat4 fromClip;  // directions only

void main() {
    vec2 corner = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2) * 2 - 1;
    vec4 far = fromClip * vec4(corner, 1, 1);
    towards = far.xyz / far.w;
    gl_Position = vec4(corner, 1, 1);
}
#else
in vec3 towards;
out vec4 pixel;
#endif
