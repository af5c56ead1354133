R"glsl(
// Nine texels of a triangle by five reads between texels.
in vec2 uv;
out vec4 result;
uniform sampler2D picture;
uniform vec2 texel;  // along one axis
#ifdef FINISHES
// Where fires meet, their light grows ever more slowly, and keeps its colour: whatever it falls on
// keeps its drawing.
vec3 bent(vec3 light) {
  float most = max(max(light.r, light.g), max(light.b, 0.001)), over = max(most - 0.6, 0.0);
  return light * ((min(most, 0.6) + over / (1.0 + 0.9 * over)) / most);
}
#endif
void main() {
  result = texture(picture, uv) * 0.2;
  result += (texture(picture, uv + texel * 1.4286) + texture(picture, uv - texel * 1.4286)) * 0.28;
  result += (texture(picture, uv + texel * 3.3333) + texture(picture, uv - texel * 3.3333)) * 0.12;
#ifdef FINISHES
  // The finished light map. Bytes are the fastest to read, and roots keep the dark without steps.
  result = vec4(sqrt(bent(result.rgb * LIGHT_RANGE) / SOFT_RANGE), 1.0);
#endif
}
)glsl"
