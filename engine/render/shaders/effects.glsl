R"glsl(
// Copies a camera's finished picture to the screen, with its colour effects.
in vec2 uv;
out vec4 result;
uniform sampler2D picture;
uniform vec4 tint;
uniform vec3 grade;  // brightness, contrast, saturation
void main() {
  vec3 c = texture(picture, uv).rgb * tint.rgb;
  c = mix(vec3(dot(c, vec3(0.35, 0.45, 0.2))), c, grade.z);
  result = vec4(((c - 0.5) * grade.y + 0.5) * grade.x, 1.0);
}
)glsl"
