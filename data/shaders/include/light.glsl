// Light on surfaces. Sums are made with squared colours, which is how light adds up; the screen gets the root.
// A white light of full strength shows a surface that faces it in its own colour.
#ifdef FRAGMENT

uniform sampler2DShadow shadowMap;
uniform vec4 ambient[9];
uniform float receivesShadow;
uniform float shadowShift;  // away from the surface, so that it does not shade itself

struct Surface {
    vec3 color;
    vec3 normal;
    float smoothness;
    float metal;
    vec3 glow;
};

vec3 AmbientFrom(vec3 n) {
    vec3 light = ambient[0].rgb + ambient[1].rgb * n.x + ambient[2].rgb * n.y + ambient[3].rgb * n.z +
                 ambient[4].rgb * (n.x * n.y) + ambient[5].rgb * (n.y * n.z) + ambient[6].rgb * (n.x * n.z) +
                 ambient[7].rgb * (3 * n.z * n.z - 1) + ambient[8].rgb * (n.x * n.x - n.y * n.y);
    return max(light, vec3(0));
}

// Share of the main light that arrives: a soft edge from eight places around the point.
float ShadowAt(vec3 point, vec3 n, float lit) {
    if (lightCount.y < 0.5 || receivesShadow < 0.5) return 1.0;
    vec3 place = (toShadow * vec4(point + n * shadowShift * (3 - 2 * lit), 1)).xyz;
    if (any(lessThan(place.xy, vec2(0))) || any(greaterThan(place.xy, vec2(1)))) return 1.0;
    place.z = min(place.z, 1.0);  // beyond all that casts shadows
    const vec2 around[8] = vec2[8](vec2(-0.33, -0.95), vec2(0.47, -0.42), vec2(-0.98, -0.19), vec2(-0.24, -0.06),
                                   vec2(0.93, 0.16), vec2(0.22, 0.45), vec2(-0.62, 0.63), vec2(0.36, 0.93));
    vec2 spread = 1.7 / vec2(textureSize(shadowMap, 0));
    float light = 0;
    for (int i = 0; i < 8; ++i) light += texture(shadowMap, vec3(place.xy + around[i] * spread, place.z));
    return 1 - fog.w * (1 - light / 8);
}

// Direction towards a light, and how much of it arrives.
vec4 LightAt(int i, vec3 point) {
    if (lightPlace[i].w < 0.5) return vec4(lightPlace[i].xyz, 1);
    vec3 way = lightPlace[i].xyz - point;
    float squared = dot(way, way), reach = squared * lightColor[i].a * lightColor[i].a;
    vec3 towards = way * inversesqrt(max(squared, 1e-8));
    float fade = max(1 - reach * reach, 0.0);
    float strength = fade * fade / (1 + 8 * reach);
    if (lightAim[i].w > -1.5) {
        float cone = dot(-towards, lightAim[i].xyz);
        strength *= smoothstep(lightAim[i].w, mix(lightAim[i].w, 1.0, 0.25), cone);
    }
    return vec4(towards, strength);
}

// What is brighter than the screen can show bends off gently instead of being cut.
vec3 ToScreen(vec3 light) {
    vec3 root = sqrt(max(light, vec3(0)));
    vec3 over = max(root - 0.8, vec3(0));
    return min(root, vec3(0.8)) + over / (1 + over * 2.2);
}

vec3 Lit(Surface s, vec3 point) {
    vec3 toEye = ToEye(point), n = normalize(s.normal);
    vec3 own = s.color * s.color, diffuse = own * (1 - s.metal);
    vec3 mirrored = mix(vec3(0.04), own, s.metal);
    float rough = max(1 - s.smoothness, 0.04), sharp = 2 / (rough * rough * rough * rough) - 1;
    float facing = max(dot(n, toEye), 0.0), grazing = pow(1 - facing, 5.0);

    vec3 light = diffuse * AmbientFrom(n);
    vec3 reflection = mirrored + (max(vec3(s.smoothness), mirrored) - mirrored) * grazing;
    light += reflection * AmbientFrom(reflect(-toEye, n)) * (0.4 + 0.6 * s.smoothness);
    int lights = int(lightCount.x);
    for (int i = 0; i < lights; ++i) {
        vec4 arriving = LightAt(i, point);
        float lit = dot(n, arriving.xyz);
        if (lit <= 0 || arriving.w <= 0) continue;
        if (i == 0) arriving.w *= ShadowAt(point, n, lit);
        vec3 middle = normalize(arriving.xyz + toEye);
        float shine = (sharp + 8) / 25 * pow(max(dot(n, middle), 0.0), sharp) * s.smoothness;
        light += (diffuse + mirrored * min(shine, 12.0)) * lightColor[i].rgb * (lit * arriving.w);
    }
    return ToScreen(light) + s.glow;
}

// The normal with the bumps of a normal map.
vec3 Bumped(sampler2D map, vec2 place, vec3 n, vec4 along, float strength) {
    vec3 bump = texture(map, place).xyz * 2 - 1;
    vec3 t = normalize(along.xyz + n * 1e-6), b = cross(n, t) * along.w;
    return normalize(t * (bump.x * strength) + b * (bump.y * strength) + n * max(bump.z, 0.05));
}

#endif
