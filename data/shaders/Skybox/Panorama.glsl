// A picture all around: its left and right edges meet behind, its top is above.
#pragma property texture _MainTex grey
#pragma property color _Tint #FFFFFF
#pragma property number _Rotation 0
#include "sky.glsl"

#ifdef FRAGMENT
uniform sampler2D _MainTex;
uniform vec4 _Tint;
uniform float _Rotation;

void main() {
    vec3 d = normalize(towards);
    vec2 place = vec2(atan(d.x, d.z) / 6.2831853 + 0.5 - _Rotation / 360, asin(clamp(d.y, -1, 1)) / 3.14159265 + 0.5);
    pixel = vec4(textureLod(_MainTex, vec2(fract(place.x), place.y), 0).rgb * _Tint.rgb, 1);
}
#endif
