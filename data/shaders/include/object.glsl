// The vertex side of everything in the scene: meshes, boned meshes, lines and particles. Gives the fragment side
// `at`, `normal`, `tangent`, `uv` and `tint`, and what light.glsl needs. A shader may define MOVE_VERTEX and write its own MoveVertex.
#include "view.glsl"

#ifdef VERTEX

layout(location = 0) in vec3 ownPosition;
layout(location = 1) in vec3 ownNormal;
layout(location = 2) in vec2 ownUv;
layout(location = 3) in vec4 ownColor;
layout(location = 4) in vec4 ownTangent;
layout(location = 5) in vec4 ownBones;
layout(location = 6) in vec4 ownWeights;
layout(location = 8) in vec4 place0;
layout(location = 9) in vec4 place1;
layout(location = 10) in vec4 place2;
layout(location = 11) in vec4 placeTint;

out vec3 at;
out vec3 normal;
out vec4 tangent;
out vec2 uv;
out vec4 tint;
out vec3 viewer;     // the way there, not of unit length
out vec3 inShadow;   // place in the shadow map
out vec3 around;     // light from all around that falls on the surface
out vec3 reflected;  // light from where a mirror would send the view

uniform vec4 ambient[9];
uniform float shadowShift;  // away from the surface, so that it does not shade itself
uniform samplerBuffer values;  // of bones or points of a line
uniform vec4 lineShape;        // greatest width, -, number of points, 1 when closed
uniform vec4 lineColors[8];    // evenly from start to end

uniform vec2 screenShift;      // moves the picture of it; 2 is the whole width

#ifdef MOVE_VERTEX
void MoveVertex();
#endif

// The turned rows undo stretching, so that normals stay upright on their surface.
vec3 NormalToWorld(vec4 row0, vec4 row1, vec4 row2, vec3 n) {
    return vec3(dot(cross(row1.xyz, row2.xyz), n), dot(cross(row2.xyz, row0.xyz), n), dot(cross(row0.xyz, row1.xyz), n));
}

void Put(vec4 row0, vec4 row1, vec4 row2) {
    vec4 p = vec4(ownPosition, 1);
    at = vec3(dot(row0, p), dot(row1, p), dot(row2, p));
    normal = NormalToWorld(row0, row1, row2, ownNormal);
    vec3 t = ownTangent.xyz;
    tangent = vec4(dot(row0.xyz, t), dot(row1.xyz, t), dot(row2.xyz, t), ownTangent.w);
}

#ifdef LINE
vec3 PointAt(int i) {
    vec4 p = vec4(texelFetch(values, i).xyz, 1);
    return vec3(dot(place0, p), dot(place1, p), dot(place2, p));
}

// A ribbon that always shows its broad side. It never gets thinner than a pixel: it fades instead.
void PutLine() {
    int last = int(lineShape.z) - 1, i = gl_VertexID / 2;
    float side = gl_VertexID % 2 == 0 ? -1.0 : 1.0;
    float code = texelFetch(values, i).w;  // the point's share of the way, and its width
    float share = mod(code, 4096.0) / 4095, width = floor(code / 4096) / 4095 * lineShape.x;
    vec3 here = PointAt(i), before = PointAt(max(i - 1, 0)), after = PointAt(min(i + 1, last));
    if (lineShape.w > 0.5 && i == 0) before = PointAt(last - 1);
    if (lineShape.w > 0.5 && i == last) after = PointAt(1);

    vec3 toEye = ToEye(here);
    vec3 arriving = here - before, leaving = after - here;
    vec3 across1 = cross(toEye, arriving), across2 = cross(toEye, leaving);
    float length1 = length(across1), length2 = length(across2);
    across1 = length1 > 1e-9 ? across1 / length1 : vec3(0);
    across2 = length2 > 1e-9 ? across2 / length2 : vec3(0);
    vec3 across = across1 + across2;
    float both = length(across);
    across = both > 1e-4 ? across / both : across2;
    // Longer at a bend, so that the ribbon keeps its width.
    float stretch = length1 > 1e-9 && length2 > 1e-9 ? 1 / max(dot(across, across2), 0.5) : 1.0;

    float pixel = 2 * (eye.w > 0.5 ? abs(dot(here - eye.xyz, forward.xyz)) : 1.0) / (projection[1][1] * screen.y);
    float drawn = max(width, pixel);
    at = here + across * (side * stretch * drawn * 0.5);
    normal = toEye;
    tangent = vec4(leaving, 1);
    uv = vec2(share, side * 0.5 + 0.5);
    float step = share * 7;
    int color = min(int(step), 6);
    tint = mix(lineColors[color], lineColors[color + 1], step - float(color)) * placeTint;
    tint.a *= width <= 0 ? 0.0 : min(width / pixel, 1.0);
}
#endif

#ifdef PARTICLE
// A square around its middle that faces the viewer; the tangent holds half its size and its turn.
void PutParticle() {
    vec4 p = vec4(ownPosition, 1);
    vec3 middle = vec3(dot(place0, p), dot(place1, p), dot(place2, p));
    vec2 corner = ownUv * 2 - 1;
    float c = cos(ownTangent.y), s = sin(ownTangent.y);
    corner = vec2(corner.x * c - corner.y * s, corner.x * s + corner.y * c) * ownTangent.x;
    vec3 right = vec3(view[0][0], view[1][0], view[2][0]), up = vec3(view[0][1], view[1][1], view[2][1]);
    at = middle + right * corner.x + up * corner.y;
    normal = ToEye(middle);
    tangent = vec4(right, 1);
    uv = ownUv;
    tint = ownColor * placeTint;
}
#endif

vec3 AmbientFrom(vec3 n) {
    vec3 light = ambient[0].rgb + ambient[1].rgb * n.x + ambient[2].rgb * n.y + ambient[3].rgb * n.z +
                 ambient[4].rgb * (n.x * n.y) + ambient[5].rgb * (n.y * n.z) + ambient[6].rgb * (n.x * n.z) +
                 ambient[7].rgb * (3 * n.z * n.z - 1) + ambient[8].rgb * (n.x * n.x - n.y * n.y);
    return max(light, vec3(0));
}

void main() {
#if defined(LINE)
    PutLine();
#elif defined(PARTICLE)
    PutParticle();
#else
    uv = ownUv;
    tint = ownColor * placeTint;
#ifdef BONED
    vec4 rows[3] = vec4[3](vec4(0), vec4(0), vec4(0));
    for (int i = 0; i < 4; ++i) {
        int bone = int(ownBones[i] * 255 + 0.5) * 3;
        for (int row = 0; row < 3; ++row) rows[row] += texelFetch(values, bone + row) * ownWeights[i];
    }
    Put(rows[0], rows[1], rows[2]);
#else
    Put(place0, place1, place2);
#endif
#endif
#ifdef MOVE_VERTEX
    MoveVertex();
#endif
    viewer = eye.w > 0.5 ? eye.xyz - at : -forward.xyz;
    vec3 n = normalize(normal);
    inShadow = (toShadow * vec4(at + n * shadowShift * (3 - 2 * abs(dot(n, lightPlace[0].xyz))), 1)).xyz;
    around = AmbientFrom(n);
    reflected = AmbientFrom(reflect(-normalize(viewer), n));
    gl_Position = viewProjection * vec4(at, 1);
    gl_Position.xy += screenShift * gl_Position.w;
}

#else

in vec3 at;
in vec3 normal;
in vec4 tangent;
in vec2 uv;
in vec4 tint;
in vec3 viewer;
in vec3 inShadow;
in vec3 around;
in vec3 reflected;
out vec4 pixel;

// What a flat thing shows; particles without a picture are soft dots. To be called in the shader's own file: the engine
// looks there for what it uses.
vec4 PictureAt(sampler2D map, vec4 placement) {
#ifdef HAS_MainTex
    return texture(map, uv * placement.xy + placement.zw);
#elif defined(PARTICLE)
    return vec4(1, 1, 1, smoothstep(1.0, 0.0, length(uv * 2 - 1)));
#else
    return vec4(1);
#endif
}

#endif
