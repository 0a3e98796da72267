// A calm sky: three colours from top to bottom, and stars if wanted. It lights the scene with a colour of its own, so
// that a dark backdrop leaves bright objects bright.
#pragma property color _TopColor #1D3442
#pragma property color _HorizonColor #2C4A5A
#pragma property color _BottomColor #0C1A24
#pragma property color _LightColor #93A5B0
#pragma property number _Stars 0
#pragma property number _Bend 0.5
#include "sky.glsl"

#ifdef FRAGMENT
uniform vec4 _TopColor, _HorizonColor, _BottomColor;
uniform float _Stars, _Bend;  // the higher, the wider the glow at the horizon

float Noise(vec3 cell) {
    cell = fract(cell * vec3(0.1031, 0.1030, 0.0973));
    cell += dot(cell, cell.yxz + 33.33);
    return fract((cell.x + cell.y) * cell.z);
}

float StarsAt(vec3 direction) {
    vec3 place = direction * 90, cell = floor(place);
    vec3 middle = cell + 0.25 + 0.5 * vec3(Noise(cell), Noise(cell + 7.0), Noise(cell + 19.0));
    float bright = Noise(cell + 41.0);
    vec3 off = place - middle;
    off -= direction * dot(off, direction);
    return bright > 0.93 ? (bright - 0.9) * 10 * smoothstep(0.16, 0.02, length(off)) : 0.0;
}

void main() {
    vec3 direction = normalize(towards);
    vec3 far = mix(_BottomColor.rgb, _TopColor.rgb, smoothstep(-0.2, 0.2, direction.y));
    float height = sqrt(direction.y * direction.y + 0.004);  // round at the horizon, so that it is no line
    vec3 color = mix(_HorizonColor.rgb, far, min(pow(height, _Bend), 1.0));
#ifdef HAS_Stars
    color += StarsAt(direction) * _Stars;
#endif
    // Half a step of noise keeps wide gradients free of bands.
    pixel = vec4(color + (Noise(vec3(gl_FragCoord.xy, 1)) - 0.5) / 255, 1);
}
#endif
