// A night without a moon: stars of several sizes and colours, and the band of our galaxy across them.
#pragma property color _Color #0A1420
#pragma property color _BandColor #8FA6C8
#pragma property number _Stars 1
#pragma property number _Band 0.5
#pragma property vector _Pole 0.35 0.8 -0.48
#pragma property color _LightColor #93A5B0
#include "sky.glsl"

#ifdef FRAGMENT
uniform vec4 _Color, _BandColor, _Pole;
uniform float _Stars, _Band;

float Dice(vec3 cell) {
    cell = fract(cell * vec3(0.1031, 0.1030, 0.0973));
    cell += dot(cell, cell.yxz + 33.33);
    return fract((cell.x + cell.y) * cell.z);
}

float Soft(vec3 at) {
    vec3 cell = floor(at), f = at - cell;
    f = f * f * (3 - 2 * f);
    vec4 low = vec4(Dice(cell), Dice(cell + vec3(1, 0, 0)), Dice(cell + vec3(0, 1, 0)), Dice(cell + vec3(1, 1, 0)));
    vec4 high = vec4(Dice(cell + vec3(0, 0, 1)), Dice(cell + vec3(1, 0, 1)), Dice(cell + vec3(0, 1, 1)), Dice(cell + vec3(1, 1, 1)));
    vec4 between = mix(low, high, f.z);
    vec2 row = mix(between.xz, between.yw, f.x);
    return mix(row.x, row.y, f.y);
}

// One star at most in each cell of a grid around the viewer.
vec3 Stars(vec3 direction, float fineness, float share) {
    vec3 place = direction * fineness, cell = floor(place);
    float bright = Dice(cell + 41.0);
    if (bright < 1 - share) return vec3(0);
    vec3 off = place - cell - 0.3 - 0.4 * vec3(Dice(cell), Dice(cell + 7.0), Dice(cell + 19.0));
    off -= direction * dot(off, direction);
    vec3 hue = mix(vec3(1.0, 0.82, 0.66), vec3(0.72, 0.84, 1.0), Dice(cell + 3.0));
    float size = 0.05 + 0.13 * pow((bright - 1 + share) / share, 3);
    return hue * smoothstep(size, size * 0.2, length(off));
}

void main() {
    vec3 d = normalize(towards);
    float height = dot(d, normalize(_Pole.xyz));
    float cloud = Soft(d * 3) * 0.5 + Soft(d * 7 + 5) * 0.3 + Soft(d * 17 + 9) * 0.2;
    float band = exp(-height * height * 14) * smoothstep(0.25, 0.85, cloud) * _Band;
    float dust = exp(-height * height * 60) * smoothstep(0.45, 0.75, Soft(d * 9 + 21) * 0.6 + Soft(d * 23) * 0.4);
    vec3 color = _Color.rgb * (0.75 + 0.4 * cloud) + _BandColor.rgb * band * (1 - 0.65 * dust) * 0.42;
    color += (Stars(d, 70, 0.05) + Stars(d, 160, 0.05 + 0.2 * band) * 0.6) * _Stars;
    pixel = vec4(color + (Dice(vec3(gl_FragCoord.xy, 1)) - 0.5) / 255, 1);
}
#endif
