R"glsl(
// Lit stone, brighter where it faces the light. Compiled with one of SHEET, SNOW, ROCK, DECAL,
// WATER and KEPT. PAINTS leaves out the light: KEPT adds it to the finished painting.
in vec2 uv;
in vec2 lightAt;
in vec2 ground;
in float veil;
in vec4 colour;
flat in vec4 kind;
flat in vec2 sizes;

const float FLOOR = 8.0;

#ifdef PAINTS
layout(location = 0) out vec4 stone;
layout(location = 1) out vec4 relief;  // normal; own light, see KEPT; whether fires light it
layout(location = 2) out vec4 rise;    // red: how far it sticks out of shallow water
uniform sampler2D foot;  // how much walls darken the floor
uniform vec4 footPlace;  // from the world to `foot`

void show(vec4 c, vec2 n, float own) {
  float dark = kind.x == FLOOR ? 0.9 * texture(foot, ground * footPlace.xy + footPlace.zw).r : 0.0;
  stone = vec4(c.rgb * (1.0 - dark), c.a);
  relief = vec4(n * 0.5 + 0.5 * c.a, own * 0.25 * c.a, c.a);
  rise = vec4(kind.x == FLOOR ? 0.0 : c.a, 0.0, 0.0, c.a);
}
#else
out vec4 result;
uniform sampler2D light, slope;
uniform vec3 exposure;  // gain, relief, brightness of the ambient light
uniform vec4 vignette;

// Lights a colour. `fires`: share of the light from fires; `own`: own light, relative to the
// ambient light; `bare`: how far it is shown without light.
vec3 lit(vec4 c, vec2 n, float fires, float own, float bare) {
  vec3 here = texture(light, lightAt).rgb;  // square root, see soften.glsl
  vec2 steep = texture(slope, lightAt).xy * 2.0 - 1.0;
  float turned = max(0.25, 1.0 + exposure.y * dot(n, vec2(steep.x, -steep.y)));
  vec3 shine = here * here * (SOFT_RANGE * fires) + own * exposure.z + bare / exposure.x;
  vec3 plain = c.rgb * shine * (exposure.x * turned);
  float most = (0.6 + 0.4 * bare) * c.a;  // limits bright spots, so that details remain visible
  vec3 over = max(plain - most, 0.0);
  return min(plain, most) + over / (1.0 + 2.6 * over);
}

vec4 veiled(vec3 c, float alpha, float share) {
  return vec4(mix(c, vignette.rgb * alpha, share), alpha);
}

void show(vec4 c, vec2 n, float own) { result = veiled(lit(c, n, 1.0, own, 0.0), c.a, veil); }
#endif

#ifdef KEPT
// Fires do not light the tops of walls, which are dark already. So the vignette darkens them less.
uniform sampler2D stone, relief;
void main() {
  vec4 c = texture(stone, uv), r = texture(relief, uv);
  float bare = max(0.0, r.z * 1.3333 - 0.3333);
  vec3 seen = lit(c, r.xy * 2.0 - c.a, r.w * (1.0 - bare), min(r.z, 0.25) * 4.0 * (1.0 - bare), bare);
  float share = vignette.a * texture(slope, lightAt).z;
  result = veiled(seen, c.a, share * (0.4 + 0.6 * r.w));
}
#endif

#ifdef SHEET
uniform sampler2D sheet, normals;
void main() {
  vec4 c = vec4(texture(sheet, uv).rgb * colour.rgb, 1.0);
  vec2 n = texture(normals, uv).xy * 2.0 - 1.0;
  show(c, n, kind.w);
}
#endif

#ifdef SNOW
// Stone with snowdrifts. colour.a: share of the place covered with snow; second: the snow's colour.
uniform sampler2D sheet, normals, waves;
flat in vec4 second;
void main() {
  vec3 stone = texture(sheet, uv).rgb * colour.rgb;
  vec2 n = texture(normals, uv).xy * 2.0 - 1.0;
  vec4 dune = texture(waves, ground * vec2(0.0625, 0.0875));
  float depth = colour.a * 2.0 - 1.0 + (dune.r - 0.5) * 1.7 - stone.g * 0.4;  // joints fill first
  float lies = smoothstep(-0.04, 0.06, depth) * second.a;
  float rise = smoothstep(0.0, 0.5, depth);
  // The wind shapes snow into waves with blue shadows, so that details remain visible near fires.
  float wave = fract(ground.y * 0.9 + ground.x * 0.2 + dune.r * 2.6);
  float shade = min(wave * wave * wave, 8.0 - 8.0 * wave) * smoothstep(0.25, 0.6, dune.g);
  vec3 snow = second.rgb * mix(vec3(1.02), vec3(0.7, 0.76, 0.88), shade) * (0.8 + 0.2 * rise);
  vec3 c = mix(stone * (1.0 - 0.35 * smoothstep(-0.3, 0.0, depth)), snow, lies);
  n = mix(n, dune.ba - 0.5, lies * (0.8 + 0.2 * rise));
  show(vec4(c, 1.0), n, 0.0);
}
#endif

#ifdef ROCK
uniform sampler2D sheet;
void main() {
  stone = vec4(texture(sheet, uv).rgb * colour.rgb, 1.0);
  relief = vec4(0.5, 0.5, 0.25, 0.0);
  rise = vec4(1.0);
}
#endif

#ifdef DECAL
// The picture's normals are beside it in the atlas.
uniform mediump sampler2DArray atlas;
flat in float level;
void main() {
  vec4 c = textureLod(atlas, vec3(uv, kind.y), level) * vec4(colour.rgb * colour.a, colour.a);
  vec2 beside = vec2(uv.x + sizes.x / float(textureSize(atlas, 0).x), uv.y);
  vec4 bump = textureLod(atlas, vec3(beside, kind.y), level);
  show(c, (bump.xy * 2.0 - bump.a) * colour.a, 0.0);
}
#endif

#ifdef WATER
// Dark green water with a bright pattern of light. uv: cells.
uniform sampler2D waves;  // heights for the swell and for the pattern
uniform sampler2D rise;
uniform vec4 keptPlace;  // from the world to `rise`
uniform float time;
void main() {
  vec2 drift = vec2(time * 0.02, time * 0.013);
  float swell = texture(waves, uv * vec2(0.1875, 0.2625) + drift).r;
  vec2 other = texture(waves, uv * vec2(0.15625, 0.21875) + swell * 0.05 - drift * 0.6).rg;
  float height = mix(swell, other.r, 0.4), net = other.g;
  net = 1.0 - abs(2.0 * net - 1.0);
  net *= net * net, net *= net * net;  // ninth power, without the expensive pow()
  vec3 c = vec3(0.078, 0.243, 0.29) + height * vec3(0.086, 0.18, 0.196) + net * vec3(0.275, 0.412, 0.392);
  float alpha = 1.0;
  if (colour.a < 0.75) {  // shallows: lighter, and transparent except for the pattern and the foam
    float depth = colour.a * 2.0 - 0.42 + (height - 0.5) * 0.55;
    float foam = 1.0 - smoothstep(0.03, 0.13, depth);
    c = c * 1.5 + foam * 0.2;
    alpha = smoothstep(0.0, 0.03, depth) * (0.5 + 0.2 * max(net, foam));
    alpha *= 1.0 - texture(rise, ground * keptPlace.xy + keptPlace.zw).r;
  }
  result = veiled(lit(vec4(c * colour.rgb, 1.0), vec2(0.0), 1.0, 0.0, 0.0) * alpha, alpha, veil);
}
#endif
)glsl"
