R"glsl(
// The direction of the light, and how distinct it is. Blue: the vignette.
in vec2 uv;
out vec4 result;
uniform sampler2D picture;
uniform vec2 texel, oval;
float brightness(vec2 at) {
  vec3 root = texture(picture, at).rgb;
  return dot(root * root, vec3(0.35, 0.45, 0.2) * SOFT_RANGE);
}
void main() {
  vec2 x = vec2(texel.x, 0.0), y = vec2(0.0, texel.y);
  vec2 steep = vec2(brightness(uv + x) - brightness(uv - x), brightness(uv + y) - brightness(uv - y));
  result = vec4(steep / (length(steep) + 0.035) * 0.5 + 0.5, VIGNETTE(uv * 2.0 - 1.0), 1.0);
}
)glsl"
