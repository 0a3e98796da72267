// What all shaders know of the camera and its surroundings. The engine fills it once for each camera.
const int MOST_LIGHTS = 8;

layout(std140) uniform View {
    mat4 viewProjection;
    mat4 view;
    mat4 projection;
    mat4 toShadow;       // from the world to the main light's shadow map
    vec4 eye;            // w: 1 in perspective, 0 where all rays are parallel
    vec4 forward;
    vec4 screen;         // size in pixels, and 1 / size
    vec4 fogColor;       // a: mode, as the environment numbers it
    vec4 fog;            // density, start, end
    vec4 lightCount;
    vec4 lightPlace[MOST_LIGHTS];  // w: 0 for a direction towards the light
    vec4 lightColor[MOST_LIGHTS];  // a: 1 / range
    vec4 lightAim[MOST_LIGHTS];    // where a spot shines; w: cosine of its half angle, -2 for others
};

// From a point to the viewer.
vec3 ToEye(vec3 point) {
    return eye.w > 0.5 ? normalize(eye.xyz - point) : -forward.xyz;
}

vec3 WithFog(vec3 color, vec3 point, vec3 fogged) {
#ifdef FOG
    float depth = distance(eye.xyz, point);
    float clearness = fogColor.a < 1.5   ? clamp((fog.z - depth) / max(fog.z - fog.y, 0.0001), 0, 1)
                      : fogColor.a < 2.5 ? exp(-fog.x * depth)
                                         : exp(-fog.x * depth * fog.x * depth);
    color = mix(fogged, color, clearness);
#endif
    return color;
}
vec3 WithFog(vec3 color, vec3 point) {
    return WithFog(color, point, fogColor.rgb);
}
