// Sends batches to the graphics card.
#include <GLES3/gl3.h>

#include "engine/core/log.h"
#include "engine/render/drawing.h"
#include "engine/render/gl.h"
#include "engine/render/kept_ground.h"
#include "engine/render/picture.h"
#include "engine/render/textures/pages.h"
#include "engine/render/textures/texture.h"

namespace engine {

namespace {

// --- Shaders with as few kinds of paint as possible ---

// Weak graphics cards and software rendering execute every branch of a shader for every pixel.
// Quads that only use one level of the atlas are the cheapest.
enum Needs : unsigned { FirstLevel = 1, AnyLevel = 15, Blobs = 16, Boxes = 32, OwnTexture = 64 };

// Returns the mipmap level for a quad. It depends on the less compressed side, because the edges of
// frames are compressed along their length.
int levelOf(const Batch::Vertex* quad, float unitsOfAPixel) {
  // Squared lengths suffice for the comparison, so the root is only taken once, of the smaller
  // result.
  const auto shrunk = [&](int corner) {  // texels per unit towards this corner, squared
    const Vec2 uv = quad[corner].uv - quad[0].uv, at = quad[corner].at - quad[0].at;
    // An edge without length would divide by 0. Infinity lets the other edge decide.
    return dot(at, at) > 1e-12f ? dot(uv, uv) / dot(at, at) : infinity;
  };
  // One texel per pixel gives log2 0 and level 0, two give 0.85 after the bias and level 1. The
  // lower limit of 1e-3 keeps the logarithm finite when the quad shows a single texel.
  const float texels = std::sqrt(std::min(shrunk(1), shrunk(3))) * unitsOfAPixel * pages::side;
  return std::clamp(toIntNearest(std::log2(std::max(texels, 1e-3f)) - 0.15f), 0, 3);
}

// Adds the mipmap level of each quad to the upper half of its paint.
using Vertices = std::vector<Batch::Vertex>;
const Vertices& withLevels(const Vertices& from, const View& view) {
  using enum Batch::Paint;
  // The view maps the target's height to a range of 2, from -1 to 1, hence the 2 divided by scale
  // and pixels.
  const float unitsOfAPixel = 2 / (std::abs(view.place.scale.y) * view.pixels.y);
  // Keeps its memory between calls. The returned reference is therefore only good until the next
  // call, which overwrites the vertices.
  static Vertices vertices;
  vertices = from;
  for (std::size_t i = 0; i < vertices.size(); i += 4) {
    Batch::Vertex* quad = &vertices[i];
    if (quad->paint != Picture && quad->paint != Relief) continue;
    // The lower four bits stay the kind of paint and the next ones hold the level, so level 2 adds
    // 32. All four corners get the same value.
    const auto paint = Batch::Paint(int(quad->paint) | levelOf(quad, unitsOfAPixel) << 4);
    for (int corner = 0; corner < 4; ++corner) quad[corner].paint = paint;
  }
  return vertices;
}

unsigned needsOf(const Batch::Vertex* quad) {
  using enum Batch::Paint;
  const auto paint = Batch::Paint(int(quad->paint) & 15);
  if (paint == Texture || paint == Coverage || paint == Distance) return OwnTexture;
  // Each level has its own bit: level 0 gives 1 and level 3 gives 8, which together make up
  // AnyLevel. This relies on withLevels having run before.
  if (paint == Picture) return FirstLevel << (int(quad->paint) >> 4);
  return paint == Blob ? Blobs : paint == Box ? Boxes : 0u;
}

// Consecutive quads of a call.
struct Run {
  int first, count;  // vertices
  unsigned needs;
  float pixels;
};

// Splits a call where that makes enough pixels cheaper.
const std::vector<Run>& runsOf(const Vertices& vertices, const Batch::Call& call,
                               const View& view) {
  constexpr float worthACall = 1 / 250.f;  // share of the target
  // On a target of 1920 x 1080 pixels, a run has to cover about 8294 pixels to be worth its own
  // call.
  const float least = view.pixels.x * view.pixels.y * worthACall;
  // Converts an area in units to pixels. The 4 is the area of the range from -1 to 1 in both
  // directions.
  const float scale =
      std::abs(view.place.scale.x * view.place.scale.y) * view.pixels.x * view.pixels.y / 4;
  static std::vector<Run> runs;
  runs.clear();
  // True if only level bits are set. Quads without needs are excluded, as they have a rule of
  // their own below.
  auto isPicture = [](const Run& run) { return run.needs && run.needs <= AnyLevel; };
  auto join = [](Run& run, const Run& next) {
    run = {run.first, run.count + next.count, run.needs | next.needs, run.pixels + next.pixels};
  };
  // The group being collected. It moves to the runs only when a quad does not fit, so runs stay
  // consecutive and the drawing order is kept.
  Run alike{call.first, 0, 0, 0};
  bool lastIsMixed = false;
  auto close = [&] {
    // A small group joins the previous run if that was also pushed as a small one, or if both have
    // the same needs. Thus many tiny groups in a row end up in one call with combined needs, while
    // a large run stays cheap.
    const bool isSmall = alike.pixels < least;
    if (!runs.empty() && ((isSmall && lastIsMixed) || runs.back().needs == alike.needs))
      join(runs.back(), alike);
    else
      runs.push_back(alike), lastIsMixed = isSmall;
  };
  for (int i = call.first; i < call.first + call.count; i += 4) {
    const Batch::Vertex* v = &vertices[std::size_t(i)];
    // Half the cross product of the diagonals is the area of the quad, also when it is rotated or
    // skewed.
    const Vec2 a = v[2].at - v[0].at, b = v[3].at - v[1].at;
    const Run quad{i, 4, needsOf(v), std::abs(a.x * b.y - a.y * b.x) / 2 * scale};
    const bool isLarge = quad.pixels >= least || alike.pixels >= least;
    const bool isLittle = quad.pixels < least;
    // A few plain pixels fit in with anything, and a few pixels of a picture with other pictures.
    const bool fits = quad.needs == alike.needs || (!quad.needs && isLittle) ||
                      (!alike.needs && !isLarge) ||
                      ((isLittle || alike.pixels < least) && isPicture(quad) && isPicture(alike));
    if (fits || alike.count == 0) {
      join(alike, quad);
    } else {
      close();
      alike = quad;
    }
  }
  // The loop closes a group only when another one follows, so the last one is still open here.
  close();
  return runs;
}

gl::Program& quadProgram(const std::string& shader, unsigned needs, bool paints) {
  // Limits the number of shaders, since compiling one interrupts the game.
  const bool isMixed = needs & (needs - 1);
  // Levels 0 and 1, needs 3, widen to 15. A level with blobs, needs 17, widens to 63. OwnTexture
  // is never added here, only kept if it was there.
  if (isMixed) needs |= needs > AnyLevel ? AnyLevel | Blobs | Boxes : AnyLevel;
  // All single levels share one program, which receives the level as a value from submit. This
  // must happen before the lookup, since needs is part of the key.
  if (!isMixed && needs & AnyLevel) needs = FirstLevel;
  static std::map<std::tuple<std::string, unsigned, bool>, std::unique_ptr<gl::Program>> all;
  // The entry is made under the requested name even if the shader does not exist, so the error is
  // logged once for each combination and not in every frame.
  std::unique_ptr<gl::Program>& program = all[{shader, needs, paints}];
  if (program) return *program;
  std::string_view own = gl::source(shader);
  if (own.empty()) {
    log::error("There is no shader \"" + shader + "\"");
    own = gl::source("sprite");
  }
  std::string text = needs == FirstLevel ? "#define ONE_LEVEL\n" : "";
  if (paints) text += "#define PAINTS\n";
  for (auto [need, name] : {std::pair(AnyLevel, "PICTURES"),
                            {Blobs, "BLOBS"},
                            {Boxes, "BOXES"},
                            {OwnTexture, "OWN_TEXTURE"}})
    if (needs & need) text += std::string("#define ") + name + "\n";
  const std::string corners = "#define LIT\n" + std::string(gl::source("quad.vert"));
  // Plain sprites that only show pictures use a complete shader of their own instead of the
  // general one followed by the shader's text.
  if (shader == "sprite" && !paints && (needs == FirstLevel || needs == AnyLevel))
    text += gl::source("pictures");
  else
    text.append(gl::source("quad.frag")).append(own);
  program = std::make_unique<gl::Program>(corners, text);
  return *program;
}

gl::Program& groundProgram(GroundLook::Shader shader, bool paints) {
  static std::map<std::pair<GroundLook::Shader, bool>, std::unique_ptr<gl::Program>> all;
  std::unique_ptr<gl::Program>& program = all[{shader, paints}];
  if (program) return *program;
  // Indexed by the value of the shader, so the order must be that of GroundLook::Shader.
  constexpr const char* names[] = {"SHEET", "ROCK", "WATER", "DECAL", "SNOW", "KEPT"};
  std::string text = std::string("#define ") + names[int(shader)] + "\n";
  if (paints) text += "#define PAINTS\n";
  program = std::make_unique<gl::Program>(std::string(gl::source("quad.vert")),
                                          text.append(gl::source("ground")));
  return *program;
}

// --- Values and textures ---

void bindVertices(const Vertices& vertices) {
  static GLuint array = 0, buffer = 0, indices = 0;
  static std::size_t quads = 0;
  // The vertex array stores the layout and the index buffer, so the attributes are set up once and
  // later calls only bind the array.
  if (!array) {
    glGenVertexArrays(1, &array);
    glGenBuffers(1, &buffer);
    glGenBuffers(1, &indices);
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    using V = Batch::Vertex;
    // Colours are normalised, so 255 arrives as 1. The radius and the paint arrive with their
    // whole values, because the shader gets them unscaled.
    auto attribute = [](GLuint place, int parts, GLenum type, GLboolean share, std::size_t at) {
      glEnableVertexAttribArray(place);
      glVertexAttribPointer(place, parts, type, share, sizeof(V), reinterpret_cast<void*>(at));
    };
    attribute(0, 2, GL_FLOAT, GL_FALSE, offsetof(V, at));
    attribute(1, 2, GL_FLOAT, GL_FALSE, offsetof(V, uv));
    attribute(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(V, colour));
    attribute(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(V, second));
    attribute(4, 2, GL_FLOAT, GL_FALSE, offsetof(V, anchor));
    attribute(5, 2, GL_UNSIGNED_SHORT, GL_FALSE, offsetof(V, radius));
    attribute(6, 4, GL_UNSIGNED_BYTE, GL_FALSE, offsetof(V, paint));
  }
  glBindVertexArray(array);
  if (vertices.size() / 4 > quads) {
    // Four vertices make a quad, so half the number of vertices is twice the quads needed now:
    // 20000 vertices hold 5000 quads and make room for 10000. The indices are the same for every
    // batch and are only rebuilt to grow.
    quads = std::max<std::size_t>(4096, vertices.size() / 2);
    std::vector<std::uint32_t> order;
    // Two triangles share the diagonal from corner 0 to corner 2. Quad 1 gets 4, 5, 6, 4, 6, 7.
    for (std::uint32_t q = 0; q < quads; ++q)
      for (std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) order.push_back(q * 4 + corner);
    // Goes to the buffer that belongs to the bound vertex array, so the array has to be bound
    // first.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(order.size() * 4), order.data(),
                 GL_STATIC_DRAW);
  }
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof vertices[0]), vertices.data(),
               GL_STREAM_DRAW);
}

Colour packed(const Placing& p) { return {p.scale.x, p.scale.y, p.shift.x, p.shift.y}; }

void use(gl::Program& p, const View& view) {
  p.use();
  p.set("view", packed(view.place));
  p.set("vignette", view.vignette);
  p.set("oval", Vec2{view.pixels.x / view.pixels.y / 2, view.place.scale.y < 0 ? -0.5f : 0.5f});
  if (view.light) p.set("place", packed(view.light->place));
  p.texture("light", 0, view.light ? view.light->light : 0);
}

// Returns the mipmap level for tile sheets. A relief looks just as good one level smaller.
int sheetLevel(const View& view, pages::Sheet kind) {
  constexpr float texelsOfACell = 128;
  // Texels for each pixel of the screen. At 40 pixels a cell this is 3.2, with a logarithm of
  // 1.68: colours take level 1 and normals level 2.
  const float shrunk = texelsOfACell / (std::abs(view.place.scale.y) * view.pixels.y / 2);
  const float bias = kind == pages::Sheet::Normal ? 0.8f : 0.3f;
  return std::clamp(toIntFloor(std::log2(shrunk) + bias), 0, 3);
}

void useGround(const Batch::Call& call, const View& view, GroundLook look) {
  using Shader = GroundLook::Shader;
  // The decal shader reads the shared atlas and never binds a sheet, so calls with another relief
  // need the sheet shader.
  if (look.shader == Shader::Decal && call.relief != pages::sharedRelief)
    look.shader = Shader::Sheet;
  const auto sheet = [&](pages::Sheet kind) {
    return call.relief < 0 ? 0 : pages::sheet(call.relief, kind, sheetLevel(view, kind));
  };
  // Before binding any texture, since loading binds others.
  const unsigned colour = sheet(pages::Sheet::Colour), normal = sheet(pages::Sheet::Normal);
  gl::Program& p = groundProgram(look.shader, view.foot);
  use(p, view);
  // The foot takes unit 0 from the light that use has just bound there. Without a foot, view.light
  // must exist, which submit checks before it calls this.
  if (view.foot) {
    p.texture("foot", 0, view.foot->texture);
    p.set("footPlace", packed(view.foot->place));
  } else {
    p.set("exposure", Vec3{view.light->gain, view.light->relief, view.light->ambient});
    p.texture("slope", 1, view.light->slope);
  }
  // Kept and Water read look.kept without a check, so a caller that chooses them has to set it.
  if (look.shader == Shader::Kept) {
    p.texture("stone", 2, look.kept->stone());
    p.texture("relief", 3, look.kept->relief());
  } else if (look.shader == Shader::Water) {
    p.texture("waves", 2, look.waves);
    p.texture("rise", 3, look.kept->rise());
    p.set("keptPlace", packed(look.kept->place()));
    p.set("time", look.time);
  } else if (look.shader == Shader::Decal) {
    p.texture("atlas", 2, pages::shared(), GL_TEXTURE_2D_ARRAY);
  } else {
    p.texture("sheet", 2, colour);
    p.texture("normals", 3, normal);
    p.texture("waves", 4, look.waves);
  }
}

void drawQuads(int first, int count) {
  // Takes vertices but needs a byte offset into the indices: vertex 8 is quad 2, whose first index
  // is number 12, at byte 48.
  glDrawElements(GL_TRIANGLES, count / 4 * 6, GL_UNSIGNED_INT,
                 reinterpret_cast<void*>(std::intptr_t(first) / 4 * 6 * 4));
  ++drawingCost.calls;
  drawingCost.quads += count / 4;
}

}  // namespace

void Drawing::submit(const Batch& batch, const View& view, const GroundLook* ground) {
  if (batch.isEmpty()) return;
  // The levels are part of the paint, so they must be added before the vertices are uploaded, and
  // runsOf must read this copy instead of the batch.
  const Vertices& vertices = withLevels(batch.vertices(), view);
  bindVertices(vertices);
  for (const Batch::Call& call : batch.calls()) {
    const Material* material = call.material;
    Material::Blend blend = material ? material->blend : Material::Blend::Normal;
    // Normal needs no call, because each other mode is undone after its call. The default, with
    // GL_ONE for the source, expects colours already multiplied by their alpha.
    if (blend == Material::Blend::Additive) glBlendFunc(GL_ONE, GL_ONE);
    if (blend == Material::Blend::Multiply) glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
    // Ground needs light or a foot to draw with. Without either, even calls with a relief are
    // drawn as ordinary quads.
    if (call.relief != -1 && (view.light || view.foot)) {
      useGround(call, view, ground ? *ground : GroundLook{});
      drawQuads(call.first, call.count);
    } else {
      for (const Run& run : runsOf(vertices, call, view)) {
        gl::Program& p = quadProgram(material ? material->shader : "sprite", run.needs, view.foot);
        use(p, view);
        p.set("isLit", view.light && view.light->on ? 1.f : 0.f);
        p.texture("atlas", 1, pages::shared(), GL_TEXTURE_2D_ARRAY);
        // The position of the lowest bit is the level: needs 4 gives level 2.
        if (run.needs & AnyLevel) p.set("level", float(std::countr_zero(run.needs)));
        if (call.texture) p.texture("own", 2, call.texture->name());
        // The material is tested first in the condition, so that a call without one skips the loop
        // and reads no names.
        for (std::size_t i = 0; material && i < material->names_.size(); ++i)
          p.setByName(material->names_[i], material->values_[i]);
        drawQuads(run.first, run.count);
      }
    }
    if (blend != Material::Blend::Normal) glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  }
}

}  // namespace engine
