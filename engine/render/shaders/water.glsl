R"glsl(
// A net of light over dark green; the waves turn towards the light like stones.
in vec2 uv;  // cells
in vec4 colour;
flat in vec4 kind;
in vec2 lightAt;
out vec4 result;

uniform sampler2D waves;  // heights for the swell and the net, and the swell's slope
uniform sampler2D light, slope;
uniform vec2 exposure;
uniform float time;

void main() {
  vec2 drift = vec2(time * 0.02, time * 0.013);
  vec4 swell = texture(waves, uv * vec2(0.1875, 0.2625) + drift);
  float height = mix(swell.r, texture(waves, uv * vec2(0.1875, 0.2625) - drift.yx).r, 0.4);
  float net = texture(waves, uv * vec2(0.15625, 0.21875) + height * 0.05 - drift * 0.6).g;
  net = pow(1.0 - abs(2.0 * net - 1.0), 9.0);
  vec3 c = vec3(0.078, 0.243, 0.29) + height * vec3(0.086, 0.18, 0.196) + net * vec3(0.275, 0.412, 0.392);
  vec2 n = (swell.ba * 2.0 - 1.0) * vec2(1.0, -1.0);
  vec2 steep = texture(slope, lightAt).xy * 2.0 - 1.0;
  float stone = max(0.25, 1.0 + exposure.y * dot(n, steep));
  vec3 lit = c * colour.rgb * texture(light, lightAt).rgb * (LIGHT_RANGE * exposure.x * stone);
  vec3 over = max(lit - 0.667, 0.0);
  result = vec4(lit - over + over / (1.0 + over / 0.47), 1.0);
}
)glsl"
