// A bent mirror that shows a flat mirror's picture: the flat one's projection says where each point lies in it, and the
// bend moves it.
#pragma property color _Color #FFFFFF
#pragma property texture _ReflectionTex grey
#pragma property matrix _ProjMatrix 1
#pragma property number _Bend 0.3
#include "object.glsl"

#ifdef FRAGMENT
uniform mat4 _ProjMatrix;
uniform vec4 _Color;
uniform float _Bend;
uniform sampler2D _ReflectionTex;

void main() {
    vec4 seen = _ProjMatrix * view * vec4(at, 1);
    vec2 lean = (mat3(view) * normalize(normal)).xy;
    pixel = vec4(texture(_ReflectionTex, (seen.xy / seen.w + lean * _Bend) * 0.5 + 0.5).rgb * _Color.rgb, 1);
}
#endif
