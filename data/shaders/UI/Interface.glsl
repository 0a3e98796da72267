// Everything flat: shapes with round corners, pictures and letters. Lengths are pixels of the canvas.
#pragma draw blended both-sides any-depth

#ifdef VERTEX
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 picture;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 outlineColor;
layout(location = 4) in vec4 shape;
layout(location = 5) in vec4 radii;
layout(location = 6) in vec4 kind;
layout(location = 7) in vec4 clip;

uniform mat4 toScreen;

out vec2 vPosition, vPicture;
out vec4 vColor, vShape;
flat out vec4 vOutlineColor, vRadii, vKind, vClip;

void main() {
    vPosition = position;
    vPicture = picture;
    vColor = color;
    vOutlineColor = outlineColor;
    vShape = shape;
    vRadii = radii;
    vKind = kind;
    vClip = clip;
    gl_Position = toScreen * vec4(position, 0, 1);
}
#endif

#ifdef FRAGMENT
in vec2 vPosition, vPicture;
in vec4 vColor, vShape;
flat in vec4 vOutlineColor, vRadii, vKind, vClip;

uniform sampler2D pictures;

out vec4 result;

// Distance to the edge of a rectangle with round corners, negative inside.
float ToEdge(vec2 place, vec2 halfSize, float radius) {
    vec2 corner = abs(place) - halfSize + radius;
    return min(max(corner.x, corner.y), 0.0) + length(max(corner, 0.0)) - radius;
}

float RadiusAt(vec2 place) {
    vec2 sides = place.x < 0.0 ? vRadii.xw : vRadii.yz;
    return place.y > 0.0 ? sides.x : sides.y;
}

void main() {
    float pixel = length(fwidth(vPosition)) * 0.7071;
    vec4 color = vec4(vColor.rgb * vColor.a, vColor.a);
    if (vKind.x == 1.0) {
        vec4 texel = texture(pictures, vPicture);
        color *= vec4(texel.rgb * texel.a, texel.a);
    } else if (vKind.x == 2.0) {
        color *= texture(pictures, vPicture).a;
    } else if (vKind.x == 3.0) {
        color = texture(pictures, vPicture) * vColor.a;
    }

    if (vShape.z > 0.0) {
        float edge = ToEdge(vShape.xy, vShape.zw, RadiusAt(vShape.xy));
        if (vKind.z > 0.0) {
            color *= smoothstep(vKind.z, -vKind.z, edge);
        } else {
            float inside = clamp(0.5 - edge / pixel, 0.0, 1.0);
            if (vKind.y > 0.0) {
                float fill = clamp(0.5 - (edge + vKind.y) / pixel, 0.0, 1.0);
                color = color * fill + vec4(vOutlineColor.rgb * vOutlineColor.a, vOutlineColor.a) * (inside - fill);
            } else {
                color *= inside;
            }
        }
    }
    if (vKind.w > 0.0) color *= clamp(0.5 - ToEdge(vPosition - vClip.xy, vClip.zw, vKind.w) / pixel, 0.0, 1.0);
    result = color;
}
#endif
