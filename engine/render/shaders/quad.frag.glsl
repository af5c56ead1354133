R"glsl(
// Starts every shader that draws a Batch: painted() returns the premultiplied colour of a pixel.
// Supports only the kinds of paint that are defined: PICTURES, BLOBS, BOXES, OWN_TEXTURE.
in vec2 uv;
in vec4 colour;
flat in vec4 second;
flat in vec2 anchor;
flat in vec2 sizes;
flat in vec4 kind;
in float veil;
#ifdef PAINTS
layout(location = 0) out vec4 result;
layout(location = 1) out vec4 relief;  // see ground.glsl
layout(location = 2) out vec4 rise;
#else
out vec4 result;
#endif

uniform vec4 vignette;
uniform mediump sampler2DArray atlas;
#ifdef OWN_TEXTURE
uniform sampler2D own;
#endif

const float PLAIN = 0.0, PICTURE = 1.0, TEXTURE = 2.0, COVERAGE = 3.0, DISTANCE = 4.0, BOX = 5.0,
            BLOB = 6.0;

vec4 tinted(vec4 texel) {
  vec4 c = texel * vec4(colour.rgb * colour.a, colour.a);
  return vec4(mix(c.rgb, second.rgb * c.a, second.a), c.a);
}

#ifdef ONE_LEVEL
uniform float level;  // the same for all pictures, which is faster
#else
flat in float level;
#endif

vec4 over(vec4 top, vec4 below) { return top + below * (1.0 - top.a); }
vec4 premultiplied(vec4 c) { return vec4(c.rgb * c.a, c.a); }

#ifdef OWN_TEXTURE
vec4 letter() {
  float inside = texture(own, uv).r;
  if (kind.x == COVERAGE) return premultiplied(colour) * inside;
  float soft = fwidth(inside) * 0.7 + 1e-4, reach = 0.5 - sizes.y / 256.0;  // see Batch::letter
  float fill = smoothstep(0.5 - soft, 0.5 + soft, inside);
  float ink = sizes.y > 0.0 ? smoothstep(reach - soft, reach + soft, inside) : 0.0;
  return over(premultiplied(colour) * fill, premultiplied(vec4(second.rgb, second.a * colour.a)) * ink);
}
#endif

// uv: distance from the centre, in units; anchor: half the size.
vec4 box() {
  vec2 corner = abs(uv) - anchor + sizes.x;
  float outside = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - sizes.x;
  float soft = fwidth(outside) + 1e-5;
  float cover = clamp(0.5 - outside / soft, 0.0, 1.0);
  float rim = sizes.y > 0.0 ? clamp(0.5 + (outside + sizes.y) / soft, 0.0, 1.0) : 0.0;
  return mix(premultiplied(colour), premultiplied(second), rim) * cover;
}

// The brightness of the soft round light for halos, flames, dust and sparks.
float blob() {
  float r = length(uv);
  return max(0.0, r < 0.5 ? 1.0 - 1.1 * r : 0.9 - 0.9 * r);
}

vec4 painted() {
#ifdef PICTURES
  if (kind.x == PICTURE) return tinted(textureLod(atlas, vec3(uv, kind.y), level));
#endif
#ifdef BLOBS
  if (kind.x == BLOB) return premultiplied(colour) * blob();
#endif
#ifdef BOXES
  if (kind.x == BOX) return box();
#endif
#ifdef OWN_TEXTURE
  if (kind.x == TEXTURE) return tinted(texture(own, uv));
  if (kind.x == COVERAGE || kind.x == DISTANCE) return letter();
#endif
  return premultiplied(colour);
}

void put(vec4 c) {
#ifdef PAINTS
  // Shadows keep the relief below them. Pictures are shown without light, except where stone shows
  // through, as in mosaics and stains. Sharp edges hide most of the stone, to avoid bright lines.
  float sharp = smoothstep(0.1, 0.25, fwidth(c.a));
  c.a = mix(c.a, min(1.0, 1.6 * c.a), sharp);
  relief = kind.x == PLAIN ? vec4(0.0) : vec4(c.aa * 0.5, c.a > 0.88 ? 1.0 : sharp * c.a, c.a);
  rise = kind.x == PLAIN ? vec4(step(0.99, c.a)) : vec4(c.a);
#endif
  float alpha = c.a * (1.0 - kind.z);
  result = vec4(mix(c.rgb, vignette.rgb * alpha, veil), alpha);
}
)glsl"
