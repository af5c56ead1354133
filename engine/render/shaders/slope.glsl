R"glsl(
// Where the light comes from, and how clearly.
in vec2 uv;
out vec4 result;
uniform sampler2D picture;
uniform vec2 texel;
float brightness(vec2 at) { return dot(texture(picture, at).rgb, vec3(0.35, 0.45, 0.2) * LIGHT_RANGE); }
void main() {
  vec2 x = vec2(texel.x * 2.0, 0.0), y = vec2(0.0, texel.y * 2.0);
  vec2 steep = vec2(brightness(uv + x) - brightness(uv - x), brightness(uv + y) - brightness(uv - y));
  result = vec4(steep / (length(steep) + 0.035) * 0.5 + 0.5, 0.0, 1.0);
}
)glsl"
