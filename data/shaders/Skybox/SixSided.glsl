// Six pictures, as the inner sides of a box.
#pragma property texture _FrontTex grey
#pragma property texture _BackTex grey
#pragma property texture _LeftTex grey
#pragma property texture _RightTex grey
#pragma property texture _UpTex grey
#pragma property texture _DownTex grey
#pragma property color _Tint #FFFFFF
#include "sky.glsl"

#ifdef FRAGMENT
uniform sampler2D _FrontTex, _BackTex, _LeftTex, _RightTex, _UpTex, _DownTex;
uniform vec4 _Tint;

vec3 Side(sampler2D side, vec2 place, float depth) {
    return textureLod(side, place / depth * 0.5 + 0.5, 0).rgb;
}

void main() {
    vec3 d = towards, size = abs(d);
    vec3 color;
    if (size.z >= size.x && size.z >= size.y) {
        color = d.z > 0 ? Side(_FrontTex, vec2(d.x, d.y), size.z) : Side(_BackTex, vec2(-d.x, d.y), size.z);
    } else if (size.x >= size.y) {
        color = d.x > 0 ? Side(_RightTex, vec2(-d.z, d.y), size.x) : Side(_LeftTex, vec2(d.z, d.y), size.x);
    } else {
        color = d.y > 0 ? Side(_UpTex, vec2(d.x, -d.z), size.y) : Side(_DownTex, vec2(d.x, d.z), size.y);
    }
    pixel = vec4(color * _Tint.rgb, 1);
}
#endif
