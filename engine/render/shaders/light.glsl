R"glsl(
#ifdef VERTEX
layout(location = 0) in vec2 at;       // on the map, -1 to 1
layout(location = 1) in vec2 awayAt;   // from the light, divided by its radius
layout(location = 2) in vec2 shadowAt;
layout(location = 3) in vec3 colourAt;
out vec2 away, shadow;
flat out vec3 colour;
void main() {
  gl_Position = vec4(at, 0.0, 1.0);
  away = awayAt;
  shadow = shadowAt;
  colour = colourAt;
}
#else
in vec2 away, shadow;
flat in vec3 colour;
out vec4 result;
uniform sampler2D passing;
void main() {
  float t = dot(away, away), near = max(0.0, 1.0 - t);
  float passes = shadow.x < 0.0 ? 1.0 : texture(passing, shadow).r;
  result = vec4(colour * (near * near / (1.0 + 5.0 * t) * passes / LIGHT_RANGE), 0.0);
}
#endif
)glsl"
