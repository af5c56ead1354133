R"glsl(
// A veil with a hole that has a glowing edge. Positions are pixels of the screen.
uniform vec4 _Color;
uniform vec4 _Hole;    // centre and half the size
uniform float _Round;  // radius of its corners
void main() {
  vec2 corner = abs(gl_FragCoord.xy - _Hole.xy) - _Hole.zw + _Round;
  float outside = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - _Round;
  float glow = exp(-abs(outside) / (outside < 0.0 ? 1.5 : 6.0));
  vec4 veil = vec4(_Color.rgb, 1.0) * smoothstep(-1.0, 1.0, outside);
  put(painted() * (veil + vec4(1.0, 0.72, 0.3, 0.0) * glow) * _Color.a);
}
)glsl"
