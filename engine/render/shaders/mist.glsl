R"glsl(
// Wisps of mist on a mesh, thinner at its edges. The pattern repeats when the offset reaches a
// whole number. It leaves room for players: x and z are a player's position, y is the radius.
uniform vec2 _MainTex;
uniform vec4 _Player0_Pos, _Player1_Pos;
in vec2 ground;
float parted(vec4 player) {
  vec2 away = ground - player.xz;
  return smoothstep(0.09, 1.0, dot(away, away) / (player.y * player.y + 1e-4));
}
// The sine of an angle in turns, to a thousandth. The real one is several times slower on weak
// cards.
float sine(float turns) {
  float t = turns - floor(turns + 0.5), arc = t * (8.0 - 16.0 * abs(t));
  return arc * (0.775 + 0.225 * abs(arc));
}
void main() {
  vec2 p = uv + fract(_MainTex);
  float wave = sine(p.x * 2.0 + sine(p.y + p.x * 3.0) * 0.2069) +
               0.8 * sine(p.y * 2.0 + 0.15915 * sine(p.x * 5.0 - uv.x * 1.4324));
  vec2 inside = 4.0 * uv * (1.0 - uv);
  float thick = min(1.0, inside.x * 3.0) * inside.y * inside.y * parted(_Player0_Pos) * parted(_Player1_Pos);
  put(painted() * smoothstep(-1.2, 1.8, wave) * thick);
}
)glsl"
