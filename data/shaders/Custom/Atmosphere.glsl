// Air around a planet, drawn on a sphere that is larger than it: bright at the planet's edge, less so where it is night.
#pragma property color _Color #5FB4FF
#pragma property number _Planet 0.9
#pragma property number _Haze 0.35
#pragma draw added
#include "object.glsl"

#ifdef FRAGMENT
uniform vec4 _Color;
uniform float _Planet, _Haze;  // the planet's share of the sphere's radius; how much lies over the planet itself

void main() {
    vec3 n = normalize(normal), toEye = ToEye(at);
    float facing = clamp(dot(n, toEye), 0, 1);
    float middle = sqrt(1 - facing * facing);  // how far from the middle the view passes: 1 at the sphere's edge
    float beside = clamp((1 - middle) / (1 - _Planet), 0, 1), over = clamp(middle / _Planet, 0, 1);
    float air = middle > _Planet ? beside * beside : pow(over, 7) * _Haze + (1 - _Haze) * pow(over, 60);
    vec3 outwards = normalize(n - toEye * facing * 0.7);
    float day = lightCount.x > 0.5 ? smoothstep(-0.45, 0.75, dot(outwards, lightPlace[0].xyz)) : 1.0;
    pixel = vec4(_Color.rgb * (air * _Color.a * mix(0.12, 1.0, day)), 1);
}
#endif
