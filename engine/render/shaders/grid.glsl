R"glsl(
// Draws the lines between cells, with stronger lines every five and ten cells. uv counts the cells.
uniform float _Major5Mul, _Major10Mul, _LayerCoarse, _LayerMedium, _LayerFine;
float lines(float every, float pixels) {
  vec2 cells = uv / every, pixel = fwidth(cells);
  vec2 away = abs(fract(cells + 0.5) - 0.5) / max(pixel, 1e-6);
  float crowded = clamp(1.6 - 6.0 * max(pixel.x, pixel.y), 0.0, 1.0);  // too dense to distinguish
  return crowded * clamp(pixels - min(away.x, away.y), 0.0, 1.0);
}
void main() {
  float fine = 0.14 * _LayerFine * lines(1.0, 0.8);
  float medium = 0.22 * _LayerMedium * _Major5Mul * lines(5.0, 1.0);
  float coarse = 0.36 * _LayerCoarse * _Major10Mul * lines(10.0, 1.3);
  put(painted() * max(fine, max(medium, coarse)));
}
)glsl"
