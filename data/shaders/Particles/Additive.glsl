// Glowing: brightens what is behind it.
#pragma property color _TintColor #808080
#pragma property texture _MainTex white
#pragma draw added both-sides
#include "object.glsl"

#ifdef FRAGMENT
uniform vec4 _TintColor, _MainTex_ST;
uniform sampler2D _MainTex;

void main() {
    pixel = PictureAt(_MainTex, _MainTex_ST) * tint * _TintColor * vec4(2, 2, 2, 1);
    pixel.rgb = WithFog(pixel.rgb, at, vec3(0));
}
#endif
