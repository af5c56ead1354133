R"glsl(
// Stone in the light: brighter where it turns towards it. Overlays without a texture count as flat.
in vec2 uv;
in vec4 colour;
flat in vec4 kind;
flat in vec2 sizes;
in vec2 lightAt;
out vec4 result;

uniform sampler2D sheet, normals, light, slope;
uniform mediump sampler2DArray atlas;
uniform sampler2D foot;     // how much the walls around darken the floor
uniform vec4 footPlace;     // from the light map's places to it
uniform vec2 exposure;      // gain, relief

const float RELIEF = 7.0, FLOOR = 8.0;
const vec3 SHADE = vec3(0.024, 0.016, 0.055);

void main() {
  vec4 c = vec4(colour.rgb * colour.a, colour.a);
  vec2 n = vec2(0.0);
  if (kind.x >= RELIEF) {
#ifdef SHARED
    c *= texture(atlas, vec3(uv, kind.y));
    vec4 bump = texture(atlas, vec3(uv.x + sizes.x / float(textureSize(atlas, 0).x), uv.y, kind.y));
#else
    c *= texture(sheet, uv);
    vec4 bump = texture(normals, uv);
#endif
    n = (bump.xy * 2.0 - bump.a) * vec2(1.0, -1.0);
  }
#ifndef SHARED
  if (kind.x == FLOOR)
    c.rgb = mix(c.rgb, SHADE, 0.95 * texture(foot, lightAt * footPlace.xy + footPlace.zw).r);
#endif
  vec2 steep = texture(slope, lightAt).xy * 2.0 - 1.0;
  float stone = max(0.25, 1.0 + exposure.y * dot(n, steep));
  vec3 lit = c.rgb * texture(light, lightAt).rgb * (LIGHT_RANGE * exposure.x * stone);
  vec3 over = max(lit - 0.667 * c.a, 0.0);  // bright spots keep their drawing
  result = vec4(lit - over + over / (1.0 + over / 0.47), c.a);
}
)glsl"
