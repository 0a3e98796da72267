// A flat mirror: a second camera has drawn what it shows, with the viewer's own picture size.
#pragma property color _Color #FFFFFF
#pragma property texture _ReflectionTex grey
#include "object.glsl"

#ifdef FRAGMENT
uniform vec4 _Color;
uniform sampler2D _ReflectionTex;

void main() {
    vec4 seen = viewProjection * vec4(at, 1);
    pixel = vec4(texture(_ReflectionTex, seen.xy / seen.w * 0.5 + 0.5).rgb * _Color.rgb, 1);
}
#endif
