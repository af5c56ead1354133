R"glsl(
in vec2 uv;
out vec4 result;
uniform vec4 colour;
uniform float aspect;
void main() {
  float away = length((uv - vec2(0.5, 0.48)) * vec2(aspect, 1.0));
  float alpha = colour.a * clamp((away - 0.42) / 0.6, 0.0, 1.0);
  result = vec4(colour.rgb * alpha, alpha);
}
)glsl"
