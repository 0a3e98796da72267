// Turns the main light's depths into soft moments: how deep it reaches on average, and how much that varies around a
// point. The first pass goes along the rows, the second one up the columns; each halves its side.
#pragma draw both-sides no-depth any-depth
#include "picture.glsl"
#include "shadow.glsl"

#ifdef FRAGMENT
uniform sampler2D source;
uniform float secondPass;

void main() {
    ivec2 at = ivec2(gl_FragCoord.xy), step = secondPass > 0 ? ivec2(0, 1) : ivec2(1, 0);
    at *= ivec2(1) + step;
    ivec2 last = textureSize(source, 0) - 1;
    const float weights[4] = float[4](0.2, 0.16, 0.095, 0.045);
    vec2 sum = vec2(0);
    for (int i = -4; i < 4; ++i) {
        vec2 value = texelFetch(source, clamp(at + step * (i * 2 + 1), ivec2(0), last), 0).rg;
        if (secondPass <= 0) value = Moments(value.r);
        sum += value * weights[i < 0 ? -1 - i : i];
    }
    pixel = vec4(sum, 0, 1);
}
#endif
