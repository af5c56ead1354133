R"glsl(
// Draws pictures and plain colours like sprite.glsl, but calculates most of it at the corners.
in vec2 uv;
in vec4 tone;
in vec3 added;
flat in vec4 kind;
out vec4 result;
uniform mediump sampler2DArray atlas;
#ifdef ONE_LEVEL
uniform float level;
#else
flat in float level;
#endif
const float PICTURE = 1.0;  // as in quad.frag.glsl
void main() {
  vec4 texel = kind.x == PICTURE ? textureLod(atlas, vec3(uv, kind.y), level) : vec4(1.0);
  result = vec4(texel.rgb * tone.rgb + texel.a * added, texel.a * tone.a);
}
)glsl"
