// Light on surfaces. Sums are made with squared colours, which is how light adds up; the screen gets the root.
// A white light of full strength shows a surface that faces it in its own colour.
#ifdef FRAGMENT
#include "shadow.glsl"

uniform sampler2D shadowMap;
uniform float receivesShadow;  // how dark shadows are on this one

struct Surface {
    vec3 color;
    vec3 normal;  // of unit length
    float smoothness;
    float metal;
    vec3 glow;
};

// Share of the main light that arrives.
float Unshaded() {
    vec2 inside = step(vec2(0), inShadow.xy) * step(inShadow.xy, vec2(1));
    float light = LightThrough(texture(shadowMap, inShadow.xy).rg, min(inShadow.z, 1.0));
    return 1 - receivesShadow * (1 - light) * inside.x * inside.y;
}

// Direction towards a light beside the main one, and how much of it arrives.
vec4 LightAt(int i, vec3 point) {
    vec3 way = lightPlace[i].xyz - point * lightPlace[i].w;
    float squared = max(dot(way, way), 1e-8), reach = squared * lightColor[i].a * lightColor[i].a * lightPlace[i].w;
    vec3 towards = way * inversesqrt(squared);
    float fade = max(1 - reach * reach, 0.0);
    float cone = lightAim[i].w > -1.5 ? smoothstep(lightAim[i].w, mix(lightAim[i].w, 1.0, 0.25), dot(-towards, lightAim[i].xyz)) : 1.0;
    return vec4(towards, fade * fade / (1 + 8 * reach) * cone);
}

// What is brighter than the screen can show bends off gently instead of being cut.
vec3 ToScreen(vec3 light) {
    vec3 root = sqrt(max(light, vec3(0)));
    vec3 over = max(root - 0.8, vec3(0));
    return min(root, vec3(0.8)) + over / (1 + over * 3);
}

// The mirrored spot of a light: the smaller and brighter, the smoother the surface. Directions have unit length; what
// lies between them is never brought to it, which saves a root.
float SpotOf(vec3 towards, vec3 toEye, vec3 n, float rough) {
    vec3 middle = towards + toEye;
    float a = max(rough * rough, 0.02), square = a * a, length2 = dot(middle, middle);
    float facing = max(dot(n, middle), 0.0), spread = facing * facing * (square - 1) + length2;
    return min(square * length2 * length2 / (spread * spread * max(length2 * 0.25, 0.1) * (a * 4 + 2) + 1e-7), 16.0);
}

// Light that a surface spreads in its own colour, and light that it mirrors.
void Light(Surface s, out vec3 spread, out vec3 shine) {
    vec3 toEye = normalize(viewer), n = s.normal;
    vec3 own = s.color * s.color, diffuse = own * (1 - s.metal);
    vec3 mirrored = mix(vec3(0.04), own, s.metal);
    float rough = 1 - s.smoothness, away = 1 - max(dot(n, toEye), 0.0), grazing = away * away;
    grazing *= grazing * away;

    spread = diffuse * around;
    shine = (mirrored + (max(vec3(s.smoothness), mirrored) - mirrored) * grazing) * reflected * (0.4 + 0.6 * s.smoothness);
#if LIGHTS > 0
    vec3 arriving = lightColor[0].rgb * (max(dot(n, lightPlace[0].xyz), 0.0) * Unshaded());
    spread += diffuse * arriving;
    shine += mirrored * arriving * SpotOf(lightPlace[0].xyz, toEye, n, rough);
#endif
#if LIGHTS > 1
    for (int i = 1; i < LIGHTS; ++i) {
        vec4 other = LightAt(i, at);
        arriving = lightColor[i].rgb * (max(dot(n, other.xyz), 0.0) * other.w);
        spread += diffuse * arriving;
        shine += mirrored * arriving * SpotOf(other.xyz, toEye, n, rough);
    }
#endif
}

vec3 Lit(Surface s) {
    vec3 spread, shine;
    Light(s, spread, shine);
    return ToScreen(spread + shine) + s.glow;
}

// What is clear spreads less light, but mirrors as much as ever: glass shows by its gleam.
vec4 LitClear(Surface s, float opacity) {
    vec3 spread, shine;
    Light(s, spread, shine);
    vec3 gleam = ToScreen(shine), color = ToScreen(spread * opacity * opacity + shine) + s.glow * opacity;
    float covers = clamp(opacity + max(gleam.r, max(gleam.g, gleam.b)), 0.0, 1.0);
    return vec4(color / max(covers, 0.004), covers);
}

// The normal with the bumps of a normal map.
vec3 Bumped(sampler2D map, vec2 place, vec3 n, vec4 along, float strength) {
    vec3 bump = texture(map, place).xyz * 2 - 1;
    vec3 t = normalize(along.xyz + n * 1e-6), b = cross(n, t) * along.w;
    return normalize(t * (bump.x * strength) + b * (bump.y * strength) + n * max(bump.z, 0.05));
}

#endif
