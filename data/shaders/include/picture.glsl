// For effects that fill the whole target. Gives the fragment side `uv`, from 0 to 1.
#ifdef VERTEX
out vec2 uv;

void main() {
    uv = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2);
    gl_Position = vec4(uv * 2 - 1, 0, 1);
}
#else
in vec2 uv;
out vec4 pixel;
#endif
