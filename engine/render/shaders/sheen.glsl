R"glsl(
// From time to time, a glint passes over the bright parts of a picture.
uniform float _UnscaledTime;
void main() {
  vec4 c = painted();
  float along = fract((gl_FragCoord.x + gl_FragCoord.y * 0.5) / 1100.0 - _UnscaledTime * 0.35);
  put(vec4(c.rgb * (1.0 + 0.9 * (1.0 - smoothstep(0.0, 0.05, abs(along - 0.5)))), c.a));
}
)glsl"
