// The whole of a surface that shows exactly its own colour and picture, whatever the light.
#include "object.glsl"

#ifdef FRAGMENT
uniform vec4 _Color, _MainTex_ST;
uniform sampler2D _MainTex;

void main() {
    pixel = PictureAt(_MainTex, _MainTex_ST) * _Color * tint;
    pixel.rgb = WithFog(pixel.rgb, at);
}
#endif
