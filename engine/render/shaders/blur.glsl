R"glsl(
// Nine texels of a triangle by five reads between texels.
in vec2 uv;
out vec4 result;
uniform sampler2D picture;
uniform vec2 texel;  // along one axis
#ifdef WITH_FOOT
uniform sampler2D foot;  // how much the walls around darken the floor
uniform vec4 footPlace;  // from the light map's places to it
#endif
void main() {
  result = texture(picture, uv) * 0.2;
  result += (texture(picture, uv + texel * 1.4286) + texture(picture, uv - texel * 1.4286)) * 0.28;
  result += (texture(picture, uv + texel * 3.3333) + texture(picture, uv - texel * 3.3333)) * 0.12;
#ifdef WITH_FOOT
  // The finished light map. Bytes are the fastest to read, and roots keep the dark without steps.
  result = vec4(sqrt(result.rgb * (LIGHT_RANGE / SOFT_RANGE)),
                texture(foot, uv * footPlace.xy + footPlace.zw).r);
#endif
}
)glsl"
