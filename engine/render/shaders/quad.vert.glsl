R"glsl(
// The corners of a Batch. With LIT, figures get the light at their feet. The vignette is calculated
// here, so that it needs no separate pass.
layout(location = 0) in vec2 at;
layout(location = 1) in vec2 uvAt;
layout(location = 2) in vec4 colourAt;
layout(location = 3) in vec4 secondAt;
layout(location = 4) in vec2 anchorAt;
layout(location = 5) in vec2 sizesAt;
layout(location = 6) in vec4 kindAt;  // paint and 16 * level, page, additive, darkest

uniform vec4 view;   // from the batch to the target: scale, then offset
uniform vec4 place;  // from the batch to the light map
uniform vec4 vignette;  // colour and strength
uniform vec2 oval;      // from the target to heights of the picture, y up

out vec2 uv;
out vec4 colour;
flat out vec4 second;
flat out vec2 anchor;
flat out vec2 sizes;
flat out vec4 kind;
flat out float level;  // of the atlas
out vec2 lightAt;
out float veil;
out vec2 ground;  // position in the batch
out vec4 tone;    // for pictures.glsl: multiplies a texel
out vec3 added;   // added to it, according to its opacity

#ifdef LIT
uniform sampler2D light;
uniform float isLit;

// Keeps figures visible in the dark, and half as colourful as the ground.
vec3 tint(float darkest) {
  vec3 here = textureLod(light, anchorAt * place.xy + place.zw, 0.0).rgb;
  here = clamp(here * here * SOFT_RANGE * 1.55, darkest, 1.2);
  return mix(vec3(dot(here, vec3(1.0 / 3.0))), here, 0.55);
}
#endif

void main() {
  gl_Position = vec4(at * view.xy + view.zw, 0.0, 1.0);
  ground = at;
  lightAt = at * place.xy + place.zw;
  veil = vignette.a * VIGNETTE(gl_Position.xy);
  uv = uvAt;
  colour = colourAt;
  second = secondAt;
  anchor = anchorAt;
  sizes = sizesAt / 16.0;
  level = floor(kindAt.x / 16.0);
  kind = vec4(kindAt.x - 16.0 * level, kindAt.y, kindAt.zw / 255.0);
#ifdef LIT
  if (kind.w * isLit > 0.0) colour.rgb *= tint(kind.w);
#endif
  vec4 flash = kind.x == 1.0 ? second : vec4(0.0);  // only for pictures
  vec4 seen = colour.a * vec4(vec3(1.0 - veil), 1.0 - kind.z);
  tone = vec4(colour.rgb * (1.0 - flash.a), 1.0) * seen;
  added = flash.rgb * flash.a * seen.rgb + vignette.rgb * veil * seen.a;
}
)glsl"
