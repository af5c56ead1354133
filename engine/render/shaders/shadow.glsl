R"glsl(
// What an edge of a wall leaves of the light behind it. Where light enters a wall it fades over its
// first 0.9 cells; where it would come out again, nothing is left.
#ifdef VERTEX
layout(location = 0) in vec2 at;
layout(location = 1) in vec4 rayAt;  // from the light; how many times as far as the edge; 1: enters
out vec4 ray;
void main() {
  gl_Position = vec4(at, 0.0, 1.0);
  ray = rayAt;
}
#else
in vec4 ray;
out vec4 result;
void main() {
  float within = length(ray.xy) * (1.0 - 1.0 / max(ray.z, 1.0));
  result = vec4(ray.w * 0.85 * clamp(1.0 - within / 0.9, 0.0, 1.0));
}
#endif
)glsl"
