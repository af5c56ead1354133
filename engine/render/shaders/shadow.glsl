R"glsl(
// How much light remains behind the edge of a wall. It fades over the first 0.9 cells inside the
// wall.
#ifdef VERTEX
layout(location = 0) in vec2 at;
// rayAt: vector from the light; distance relative to the edge's; 1 if light enters the wall here.
layout(location = 1) in vec4 rayAt;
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
