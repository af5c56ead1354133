/*
 * Leaves baked pictures in their files until something asks for their page, then puts the pixels
 * on the graphics card, and drops them again when space runs out. `open` registers the pictures of
 * the index as resources, whose page numbers are indices into `atlases.pieces`. `use` loads a
 * piece into the shared array texture or a texture of its own, while tile sheets wait for `sheet`
 * to fetch single levels. `beginFrame` has to run before a frame is drawn, because it deletes
 * textures and empties layers that drawing refers to. Pages for run-time textures live apart, in
 * `made`.
 */
#include "engine/render/textures/pages.h"

#include <GLES3/gl3.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/platform/window.h"
#include "engine/render/picture.h"
#include "engine/render/textures/baked_texture.h"
#include "engine/render/textures/shelves.h"
#include "engine/render/textures/texture.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"

namespace engine::pages {

namespace {

constexpr int levels = BakedTexture::levels;
// With 4 levels, for example, this is 1 << 3 = 8: eight pixels of the full size become one in the
// smallest level.
constexpr int grain = 1 << (levels - 1);  // corners are at whole pixels even in the smallest level
// Border on each side of a picture, so that filtering does not mix in its neighbours. In the
// smallest level it is still half a pixel wide.
constexpr int gutter = grain / 2;
// A layer needs 5.6 MB. The texture only exceeds the budget if a single frame needs more.
constexpr int layersAtOnce = 4, layerBudget = 16, spareLayers = 2;
constexpr int sheetBudget = 3;  // a land needs 13 MB

using Pixels = std::vector<std::uint8_t>;

// What a Picture::page refers to: part of a baked page, or a whole page with tile sheets.
struct Piece {
  std::string colour, normal;  // files; no normals: flat
  Int2 corner, size;
  // Shared pieces lie in a layer, Own ones are too large for that and have no normals, and Sheets
  // ones are too large and stand for the whole page.
  enum class Home { Shared, Own, Sheets } home = Home::Shared;

  Place place;
  bool isLoaded = false;
  int usedIn = 0;  // last frame that used it
  std::unique_ptr<Texture> own;
  std::array<std::array<GLuint, levels>, 2> sheets{};  // by kind and level; 0: not loaded
  // One byte a pixel. `unload` keeps it, since it does not depend on the graphics card.
  Pixels alpha;                                        // loaded when first needed
};

struct Atlases {
  std::vector<Piece> pieces;
  std::vector<int> sheets;  // loaded
  // Files read in this frame, since a new window shows many pictures from the same few files.
  std::map<std::string, BakedTexture> files;
  Shelves shelves{side};
  GLuint shared = 0;
  int scene = 0, frame = 0;
};
Atlases& atlases = *new Atlases;  // never deleted: OpenGL may be gone by then

// Pages created at run time have separate numbers, and can outlive the game that created them.
constexpr int firstMade = 1 << 24;
// Entries are reused but not erased, because a page number is an index into this list.
std::vector<Place> made;

// Null for negative numbers and for pages created at run time. The pointer stays valid until the
// next `open` or `close`, since nothing else changes the list.
Piece* pieceOf(int page) {
  return page >= 0 && std::size_t(page) < atlases.pieces.size() ? &atlases.pieces[std::size_t(page)]
                                                                : nullptr;
}

Pixels read(const std::string& file, Int2 corner, Int2 size) {
  Pixels pixels(std::size_t(size.x * size.y * 4));
  BakedTexture(file).copy(corner, size, pixels.data(), size.x);
  return pixels;
}

// The reference is valid until `beginFrame` or `close` drops the files. Reading further files does
// not move it, as std::map leaves its entries in place.
const BakedTexture& kept(const std::string& file) {
  return atlases.files.try_emplace(file, file).first->second;
}

// --- The index, see baked_format.h ---

Int2 cellOf(const Piece& piece) {
  // Adds both gutters and rounds up to a multiple of `grain`. With a grain of 8 and a gutter of 4,
  // a length of 20 becomes 35 / 8 * 8 = 32. Normals double the width, as they are stored beside
  // the colours.
  auto padded = [](int length) { return (length + 2 * gutter + grain - 1) / grain * grain; };
  return {padded(piece.size.x) * (piece.normal.empty() ? 1 : 2), padded(piece.size.y)};
}

// A missing name gives four zeros, but an array with fewer than four numbers makes `at` throw.
std::array<float, 4> fourNumbers(const nlohmann::json& json, const char* name) {
  std::array<float, 4> v{};
  if (auto found = json.find(name); found != json.end())
    for (std::size_t i = 0; i < 4; ++i) v[i] = found->at(i).get<float>();
  return v;
}

// Finds the pieces of an atlas. Identical pictures share one.
class Cutter {
 public:
  // Keeps references, so both arguments must outlive the cutter. Each atlas needs its own, because
  // `known_` uses page numbers that count within one atlas.
  Cutter(const std::string& folder, const nlohmann::json& pages) : folder_(folder), pages_(pages) {}

  void assign(Picture& picture, const nlohmann::json& json) {
    auto [left, top, width, height] = fourNumbers(json, "rect");
    int page = json.value("page", 0);
    Piece piece{.colour = file(page, "colour"),
                .normal = file(page, "normal"),
                .corner = {int(left), int(top)},
                .size = {int(width), int(height)}};
    // The padded cell decides, including the normals: a picture 600 pixels wide with normals needs
    // at least 1200, more than a layer has, and becomes a sheet.
    if (Int2 cell = cellOf(piece); cell.x > side || cell.y > side)
      piece.home = piece.normal.empty() ? Piece::Home::Own : Piece::Home::Sheets;
    if (piece.home == Piece::Home::Sheets) {
      // All sheet pictures of a page get the same corner, and so share one piece below. Their own
      // rectangle moves to `uv`: a left edge of 256 on a page 1024 wide becomes 0.25.
      piece.corner = {};
      piece.size = kept(piece.colour).size();
      if (piece.size.x == 0) return;
      Vec2 whole = piece.size;
      picture.uv = {left / whole.x, top / whole.y, width / whole.x, height / whole.y};
    }
    // The size of the list before the push is the index of the new piece. It counts through all
    // atlases, unlike `page`.
    auto [found, isNew] =
        known_.try_emplace({page, piece.corner.x, piece.corner.y}, int(atlases.pieces.size()));
    if (isNew) atlases.pieces.push_back(std::move(piece));
    picture.page = found->second;
  }

 private:
  std::string file(int page, const char* kind) const {
    std::string name = pages_.at(std::size_t(page)).value(kind, "");
    return name.empty() ? name : folder_ + "/" + name;
  }

  const std::string& folder_;
  const nlohmann::json& pages_;
  std::map<std::array<int, 3>, int> known_;
};

void readPicture(Picture& picture, const nlohmann::json& json) {
  auto [left, top, width, height] = fourNumbers(json, "rect");
  auto [frameLeft, frameTop, frameWidth, frameHeight] =
      json.contains("frame") ? fourNumbers(json, "frame")
                             : std::array<float, 4>{0, 0, width, height};
  float density = json.value("density", 1.f);
  // `density` is the number of pixels per unit: 64 pixels at a density of 32 give a size of 2.
  picture.size = Vec2(frameWidth, frameHeight) / density;
  if (auto pivot = json.find("pivot"); pivot != json.end())
    picture.pivot = {pivot->at(0).get<float>(), 1 - pivot->at(1).get<float>()};
  // The part of the frame that has pixels, measured from the bottom left. A 20 x 30 rectangle with
  // the frame (-6, -2, 32, 40) starts at 6 / 32 = 0.1875 and 1 - 32 / 40 = 0.2, and covers 0.625 x
  // 0.75.
  picture.drawn = {-frameLeft / frameWidth, 1 - (height - frameTop) / frameHeight,
                   width / frameWidth, height / frameHeight};
  picture.angle = json.value("angle", 0.f);
  auto [l, t, r, b] = fourNumbers(json, "slice");
  picture.left = l / density;
  picture.top = t / density;
  picture.right = r / density;
  picture.bottom = b / density;
}

// --- Textures ---

GLuint makeTexture(GLenum target) {
  GLuint name;
  glGenTextures(1, &name);
  // Still bound on return, which the callers need for their storage and upload calls.
  glBindTexture(target, name);
  glTexParameteri(target, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
  glTexParameteri(target, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(target, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(target, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  return name;
}

// Textures cannot grow, so the graphics card copies the old one to a larger one.
void addLayers() {
  int before = atlases.shelves.pages();
  atlases.shelves.addPages(layersAtOnce);
  // Layers keep their numbers, so existing places stay right, but the texture gets a new name.
  GLuint old = std::exchange(atlases.shared, makeTexture(GL_TEXTURE_2D_ARRAY));
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels, GL_RGBA8, side, side, atlases.shelves.pages());
  if (!old) return;
  // The copy reads from a framebuffer, so each level of each old layer is attached in turn, while
  // the new texture remains bound as the target.
  GLuint frame;
  glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
  for (int layer = 0; layer < before; ++layer)
    for (int level = 0; level < levels; ++level) {
      glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, old, level, layer);
      glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, layer, 0, 0, side >> level,
                          side >> level);
    }
  glDeleteFramebuffers(1, &frame);
  glDeleteTextures(1, &old);
}

// Works in place. The size must be even.
void halve(Pixels& pixels, Int2& size) {
  const int row = size.x * 4;
  size = {size.x / 2, size.y / 2};
  // `to` advances half as fast as `from`, so no pixel is overwritten before it has been read.
  std::uint8_t* to = pixels.data();
  for (int y = 0; y < size.y; ++y) {
    const std::uint8_t* from = pixels.data() + 2 * y * row;
    // The inner loop moves `from` by one pixel, and this step skips the second of the pair. The +
    // 2 rounds: 10, 11, 11 and 11 add up to 43, and 45 / 4 gives 11 instead of 10.
    for (int x = 0; x < size.x; ++x, from += 4)
      for (int part = 0; part < 4; ++part, ++from)
        *to++ = std::uint8_t((from[0] + from[4] + from[row] + from[row + 4] + 2) / 4);
  }
}

void loadShared(Piece& piece) {
  Int2 cell = cellOf(piece);
  // The loop below ends because Cutter::assign gives larger cells another home, so a new layer has
  // room for this one.
  std::optional<Shelves::Spot> spot;
  while (!(spot = atlases.shelves.take(cell))) addLayers();
  Vec2 corner = spot->corner + Int2{gutter, gutter}, size = piece.size;
  piece.place = {.area = {corner.x / side, corner.y / side, size.x / side, size.y / side},
                 .layer = spot->page};

  // Starts as zeros, so the gutter is transparent.
  Pixels pixels(std::size_t(cell.x * cell.y * 4));
  std::uint8_t* inside = pixels.data() + (gutter * cell.x + gutter) * 4;
  kept(piece.colour).copy(piece.corner, piece.size, inside, cell.x);
  if (!piece.normal.empty()) {
    piece.place.relief = sharedRelief;
    piece.place.normalsOffset = cell.x / 2;
    kept(piece.normal).copy(piece.corner, piece.size, inside + cell.x / 2 * 4, cell.x);
  }
  glBindTexture(GL_TEXTURE_2D_ARRAY, atlases.shared);
  // Corners and sizes of cells are multiples of `grain`, so the shifts and halvings leave no
  // remainder in any level.
  for (int level = 0; level < levels; ++level) {
    if (level) halve(pixels, cell);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, spot->corner.x >> level, spot->corner.y >> level,
                    spot->page, cell.x, cell.y, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  }
}

GLuint loadLevel(const std::string& file, int level) {
  const BakedTexture baked(file);
  const Int2 size{baked.size().x >> level, baked.size().y >> level};
  // 0 also means "not loaded" in Piece::sheets, so `sheet` tries again at its next call.
  if (size.x == 0) return 0;
  GLuint name = makeTexture(GL_TEXTURE_2D);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, size.x, size.y);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE,
                  baked.level(level));
  return name;
}

void load(Piece& piece, int page) {
  piece.isLoaded = true;
  // Set for each piece, because Texture::fill leaves it at 1.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  switch (piece.home) {
    case Piece::Home::Shared:
      return loadShared(piece);
    case Piece::Home::Own:
      piece.own = std::make_unique<Texture>(piece.size.x, piece.size.y);
      piece.own->fill(0, 0, piece.size.x, piece.size.y,
                      read(piece.colour, piece.corner, piece.size).data());
      piece.place = {.own = piece.own.get()};
      return;
    case Piece::Home::Sheets:
      // Uploads nothing yet. A relief equal to the page number tells `sheet` that it may load
      // levels.
      piece.place = {.relief = page};
      atlases.sheets.push_back(page);
      return;
  }
}

// Does not free the space in the shared texture, since Shelves can only empty a whole layer at
// once.
void unload(Piece& piece) {
  for (auto& kind : piece.sheets) {
    glDeleteTextures(levels, kind.data());  // ignores 0
    kind = {};
  }
  piece.own.reset();
  piece.place = {};
  piece.isLoaded = false;
}

void unloadAll() {
  for (Piece& piece : atlases.pieces) unload(piece);
  atlases.sheets.clear();
  if (atlases.shared) glDeleteTextures(1, &atlases.shared);
  atlases.shared = 0;
  atlases.shelves = Shelves(side);
}

// Pictures that are still in use are reloaded automatically, to a newer page.
void makeRoom() {
  // Layers come four at a time, so this begins at 16. From then on, two are kept empty for what
  // the coming frame loads.
  Shelves& shelves = atlases.shelves;
  while (shelves.pages() >= layerBudget && shelves.emptyPages() < spareLayers) {
    int layer = shelves.emptyOldest();
    // Pieces that are not loaded have layer 0 and match too when that layer is emptied, which
    // changes nothing for them.
    for (Piece& piece : atlases.pieces)
      if (piece.home == Piece::Home::Shared && piece.place.layer == layer) unload(piece);
  }
  if (atlases.sheets.size() < sheetBudget) return;
  std::erase_if(atlases.sheets, [](int page) {
    Piece& piece = *pieceOf(page);
    // `beginFrame` raises the frame number after this call, so it is still that of the last frame.
    // Sheets used in that frame stay, even if they exceed the budget.
    if (piece.usedIn != atlases.frame) unload(piece);
    return !piece.isLoaded;
  });
}

}  // namespace

void open(const std::string& bakedFolder) {
  close();
  if (bakedFolder.empty()) return;
  std::ifstream in(bakedFolder + "/pictures.json");
  // With `false`, a missing or broken file gives a discarded value instead of an exception, and
  // the check below catches it.
  nlohmann::json all = nlohmann::json::parse(in, nullptr, false);
  if (!all.is_object() || !all.contains("atlases")) {
    log::error(bakedFolder + "/pictures.json: missing or broken");
    return;
  }
  for (const nlohmann::json& atlas : all["atlases"]) {
    Cutter cutter(bakedFolder, atlas.at("pages"));
    for (const auto& [path, json] : atlas.at("pictures").items()) {
      // Most pictures are never needed, so only their descriptions are created here.
      auto model = std::make_shared<Picture>();
      readPicture(*model, json);
      cutter.assign(*model, json);
      resources::registerAsset(path, "engine::Picture", [model]() -> Asset* {
        auto* p = new Picture;
        p->size = model->size, p->pivot = model->pivot, p->drawn = model->drawn, p->uv = model->uv;
        p->left = model->left, p->top = model->top, p->right = model->right;
        p->bottom = model->bottom, p->angle = model->angle, p->page = model->page;
        return p;
      });
    }
  }
}

void close() {
  // Must come first: the assignment would lose the OpenGL names without deleting the textures.
  // `made` is left alone.
  unloadAll();
  atlases = {};
}

void beginFrame() {
  atlases.files.clear();
  Ref<Scene> active = scenes::active();
  if (int scene = active ? active->id() : 0; std::exchange(atlases.scene, scene) != scene)
    unloadAll();
  makeRoom();
  ++atlases.frame;
}

const Place& use(int page) {
  static const Place none;
  if (page >= firstMade) return made.at(std::size_t(page - firstMade));
  Piece* piece = pieceOf(page);
  if (!piece) return none;
  // Without a window, the caller gets the default place, and the next call tries again.
  if (!piece->isLoaded && window::isOpen()) load(*piece, page);
  piece->usedIn = atlases.frame;
  return piece->place;
}

unsigned sheet(int page, Sheet kind, int level) {
  if (use(page).relief != page) return 0;
  Piece& piece = *pieceOf(page);
  GLuint& name = piece.sheets[std::size_t(kind)][std::size_t(level)];
  if (!name) name = loadLevel(kind == Sheet::Colour ? piece.colour : piece.normal, level);
  return name;
}

// Only the pointer is stored, so the texture must live until `remove` frees the entry for reuse.
// The first page is number 16777216.
int add(const Texture& texture) {
  auto unused = std::find_if(made.begin(), made.end(), [](const Place& p) { return !p.own; });
  if (unused == made.end()) unused = made.insert(made.end(), Place{});
  unused->own = &texture;
  return firstMade + int(unused - made.begin());
}

void remove(int page) { made.at(std::size_t(page - firstMade)) = {}; }

unsigned shared() {
  // `use` can replace this texture with a larger one and delete the old, so the name has to be
  // asked for again after loading.
  if (!atlases.shared && window::isOpen()) addLayers();
  return atlases.shared;
}

float alphaAt(int page, Vec2 uv) {
  if (page >= firstMade) return 1;
  Piece* piece = pieceOf(page);
  if (!piece || piece->size.x == 0 || piece->size.y == 0) return 0;
  if (piece->alpha.empty()) {
    Pixels all = read(piece->colour, piece->corner, piece->size);
    for (std::size_t i = 3; i < all.size(); i += 4) piece->alpha.push_back(all[i]);
  }
  // The clamp keeps the far edge inside: with 20 pixels, 0.5 gives 10, and 1.0 gives 20, which
  // becomes 19.
  auto along = [](float share, int size) {
    return std::clamp(int(share * float(size)), 0, size - 1);
  };
  int x = along(uv.x, piece->size.x), y = along(uv.y, piece->size.y);
  return float(piece->alpha[std::size_t(y * piece->size.x + x)]) / 255;
}

std::vector<std::uint8_t> pixels(const Picture& picture, Int2& size) {
  size = {};
  const Piece* piece = pieceOf(picture.page);
  if (!piece) return {};
  // Rounds to the nearest pixel, because a share multiplied by the size can end up just below the
  // whole number it came from.
  auto inPixels = [&](Vec2 share) {
    return Int2{toIntNearest(share.x * float(piece->size.x)),
                toIntNearest(share.y * float(piece->size.y))};
  };
  size = inPixels(picture.uv.size());
  return read(piece->colour, piece->corner + inPixels(picture.uv.min()), size);
}

}  // namespace engine::pages

void engine::steps::openPictures() { pages::open(Game::current()->options().baked); }
