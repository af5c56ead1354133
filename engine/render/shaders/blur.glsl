R"glsl(
// Nine texels with triangular weights, read in five steps between texels.
in vec2 uv;
out vec4 result;
uniform sampler2D picture;
uniform vec2 texel;  // along one axis
void main() {
  result = texture(picture, uv) * 0.2;
  result += (texture(picture, uv + texel * 1.4286) + texture(picture, uv - texel * 1.4286)) * 0.28;
  result += (texture(picture, uv + texel * 3.3333) + texture(picture, uv - texel * 3.3333)) * 0.12;
}
)glsl"
