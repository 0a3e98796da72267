// Soft shadows by moments. Depths are stretched exponentially, so that what lies behind one thing is dark, however
// many others lie between.
const float SHADOW_STRETCH = 38;

vec2 Moments(float depth) {
    float stretched = exp(SHADOW_STRETCH * depth);
    return vec2(stretched, stretched * stretched);
}

// Share of the light that reaches a depth.
float LightThrough(vec2 moments, float depth) {
    float stretched = exp(SHADOW_STRETCH * depth), beyond = stretched - moments.x;
    float least = SHADOW_STRETCH * 0.0015 * stretched;  // differences that only come from coarse steps
    float varies = max(moments.y - moments.x * moments.x, least * least);
    float most = varies / (varies + beyond * beyond);
    return beyond <= 0 ? 1.0 : clamp((most - 0.2) / 0.8, 0.0, 1.0);
}
