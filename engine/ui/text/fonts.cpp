/*
 * Turns UTF-8 text into glyphs with HarfBuzz and glyphs into coverage pictures with FreeType.
 * shape cuts a text into pieces of one font and passes them to shapeWith, which measures in ems,
 * so the result fits any size. draw looks a glyph up by size and look; on a miss, rasterise
 * renders it and store copies it to a texture page. beginFrame may delete the pages, so a Drawn
 * must not be used beyond it.
 */
#include "engine/ui/text/fonts.h"

#include <hb-ft.h>

#include <unordered_map>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/core/log.h"
#include "engine/render/textures/texture.h"
#include "engine/scene/game.h"

namespace engine::fonts {

namespace {

// Indexed by Font, so the order must follow that enum: LongText is prose.ttf, Numbers is
// strong.ttf.
constexpr std::array<const char*, Count> files{"text", "prose", "strong", "title"};
constexpr float unit = 64;  // FreeType's units per pixel
// Bytes shaped at once. The time for a letter with many accents grows with the square of their
// number.
constexpr int longestPiece = 512;

struct Face {
  FT_Face face = nullptr;
  hb_font_t* font = nullptr;
  float perEm = 1;
};

struct Faces {
  std::string folder;
  FT_Library library = nullptr;
  std::array<Face, Count> all;

  void close() {
    for (Face& f : all) {
      if (f.font) hb_font_destroy(f.font);
      if (f.face) FT_Done_Face(f.face);
      f = {};
    }
  }
  void open(const std::string& baked) {
    close();
    folder = baked;
    if (folder.empty()) return;
    // The library is kept when the folder changes, since the stroker in stroke is made from it
    // only once.
    if (!library && FT_Init_FreeType(&library)) return;
    for (std::size_t i = 0; i < Count; ++i) {
      std::string file = folder + "/fonts/" + files[i] + ".ttf";
      Face& f = all[i];
      if (FT_New_Face(library, file.c_str(), 0, &f.face)) {
        log::error(file + ": no font");
        continue;
      }
      f.perEm = f.face->units_per_EM;
      hb_face_t* face = hb_ft_face_create_referenced(f.face);
      f.font = hb_font_create(face);  // in units of the font, not rounded to pixels
      hb_face_destroy(face);
    }
  }
};

// Kept for later games in the same program if they use the same folder.
Faces& faces() {
  static Faces f;
  const std::string& baked = Game::current() ? Game::current()->options().baked : f.folder;
  if (baked != f.folder) f.open(baked);
  return f;
}

bool has(Font font, char32_t character) {
  FT_Face face = faces().all[font].face;
  return face && FT_Get_Char_Index(face, character);
}

void shapeWith(Font font, std::string_view text, int from, int to, std::vector<Glyph>& glyphs) {
  static hb_buffer_t* buffer = hb_buffer_create();
  const Face& face = faces().all[font];
  hb_buffer_clear_contents(buffer);
  // HarfBuzz gets the whole text and a range: it sees the neighbours as context, and clusters
  // count bytes from the start of the text, as Glyph::from needs.
  hb_buffer_add_utf8(buffer, text.data(), int(text.size()), unsigned(from), to - from);
  // Set before the guess, which fills in only what is still open, such as the script.
  hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
  hb_buffer_guess_segment_properties(buffer);
  // Digits as tall as capital letters.
  static const hb_feature_t feature{HB_TAG('l', 'n', 'u', 'm'), 1, 0, unsigned(-1)};
  hb_shape(face.font, buffer, &feature, 1);
  unsigned count = 0;
  const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* place = hb_buffer_get_glyph_positions(buffer, &count);
  // After shaping, codepoint is the index of the glyph in the font, no longer a character.
  for (unsigned i = 0; i < count; ++i)
    glyphs.push_back(
        {font,
         info[i].codepoint,
         int(info[i].cluster),
         float(place[i].x_advance) / face.perEm,
         {float(place[i].x_offset) / face.perEm, float(place[i].y_offset) / face.perEm}});
}

Font fontFor(char32_t character, Font wanted) {
  if (character < 32 || has(wanted, character)) return wanted;
  for (Font other : {Numbers, Text, Title})
    if (has(other, character)) return other;
  return wanted;
}

// --- Pictures of letters ---

// Letters on one page can be drawn in one call. A second page is only used until the next frame.
constexpr int pageSize = 2048;

struct Page {
  Texture texture{pageSize, pageSize, Texture::Format::Coverage};
  int x = 0, y = 0, rowHeight = 0;

  // Finds a free place. Returns false if the page is full.
  bool reserve(int width, int height, Int2& at) {
    // Starts a new row below the highest picture of this one. At x = 2040, a width of 12 would end
    // at 2052, beyond 2048; with a rowHeight of 30, y grows by 30.
    if (x + width > pageSize) x = 0, y += std::exchange(rowHeight, 0);
    if (y + height > pageSize) return false;
    at = {x, y};
    x += width;
    rowHeight = std::max(rowHeight, height);
    return true;
  }
};

struct Key {
  std::uint32_t glyph, size;  // `size` in FreeType's units
  std::uint32_t look;
  friend bool operator==(const Key&, const Key&) = default;
};
struct KeyHash {
  std::size_t operator()(const Key& k) const {
    // Products carry only upwards, so the glyph in the upper half does not reach the low 32 bits
    // until the shift by 29 brings it down.
    std::uint64_t h = (std::uint64_t(k.glyph) << 32 | k.size) * 0x9E3779B97F4A7C15u;
    return std::size_t((h ^ h >> 29) + k.look * 0xBF58476D1CE4E5B9u);
  }
};

// Letters point to textures in the pages, so both must be cleared together. The unique_ptr keeps a
// page in place when the vector grows.
struct Atlas {
  std::vector<std::unique_ptr<Page>> pages;
  std::unordered_map<Key, Drawn, KeyHash> letters;
};
Atlas& atlas() {
  static Atlas* a = new Atlas;  // never deleted: OpenGL may be gone by then
  return *a;
}

Drawn store(const FT_BitmapGlyph glyph) {
  const FT_Bitmap& bitmap = glyph->bitmap;
  int width = int(bitmap.width), height = int(bitmap.rows);
  // Spaces have no pixels. The limit on size also ensures that a picture always fits on a new
  // page.
  if (!width || !height || width + 2 > pageSize || height + 2 > pageSize) return {};
  // Adds an empty border, so that smoothing does not pick up other letters.
  std::vector<std::uint8_t> pixels(std::size_t((width + 2) * (height + 2)));
  for (int y = 0; y < height; ++y)
    std::copy_n(bitmap.buffer + y * bitmap.pitch, width,
                &pixels[std::size_t((y + 1) * (width + 2) + 1)]);
  Int2 at;
  std::vector<std::unique_ptr<Page>>& pages = atlas().pages;
  if (pages.empty() || !pages.back()->reserve(width + 2, height + 2, at)) {
    pages.push_back(std::make_unique<Page>());
    pages.back()->reserve(width + 2, height + 2, at);
  }
  Texture& texture = pages.back()->texture;
  texture.fill(at.x, at.y, width + 2, height + 2, pixels.data());
  constexpr float whole = pageSize;
  // The place includes the border: a bitmap of 10 by 15 with left 2 and top 20 gives x 1, y 4,
  // width 12, height 17.
  return {
      &texture,
      {float(glyph->left - 1), float(glyph->top - height - 1), float(width + 2), float(height + 2)},
      {float(at.x) / whole, float(at.y) / whole, float(width + 2) / whole,
       float(height + 2) / whole}};
}

// Replaces the glyph by its outer border, which encloses the letter, and releases the old one.
void stroke(FT_Glyph& glyph, float outline) {
  static FT_Stroker stroker = [] {
    FT_Stroker s = nullptr;
    FT_Stroker_New(faces().library, &s);
    return s;
  }();
  FT_Stroker_Set(stroker, FT_Fixed(outline * unit), FT_STROKER_LINECAP_ROUND,
                 FT_STROKER_LINEJOIN_ROUND, 0);
  FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
}

Drawn rasterise(const Glyph& g, const Look& look) {
  FT_Face face = faces().all[g.font].face;
  // At 72 dpi, a point is a pixel. Without hinting, the shapes match the unrounded advances, and
  // there is always an outline to transform.
  if (!face || FT_Set_Char_Size(face, 0, FT_F26Dot6(look.size * unit), 72, 72) ||
      FT_Load_Glyph(face, g.index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP))
    return {};
  FT_Outline& outline = face->glyph->outline;
  if (look.slanted) {
    // In 16.16 fixed point, 0x3800 is 0.21875: a point 16 pixels above the base line moves 3.5 to
    // the right.
    constexpr FT_Matrix slant{0x10000, 0x3800, 0, 0x10000};
    FT_Outline_Transform(&outline, &slant);
  }
  FT_Outline_Translate(&outline, look.phase * 16, 0);
  FT_Glyph glyph;
  if (FT_Get_Glyph(face->glyph, &glyph)) return {};
  if (look.outline > 0) stroke(glyph, look.outline);
  Drawn drawn;
  // On success the bitmap replaces the outline glyph, on failure the outline stays; either way,
  // one glyph remains to be released below.
  if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true))
    drawn = store(reinterpret_cast<FT_BitmapGlyph>(glyph));
  FT_Done_Glyph(glyph);
  return drawn;
}

}  // namespace

// Always moves on by at least one byte, so loops over broken text end. E2 80 A6 gives 2, then
// 0x80, then 0x2026, the ellipsis.
char32_t decode(std::string_view text, int at, int& next) {
  auto byte = [&](int i) {
    return i < int(text.size()) ? std::uint8_t(text[std::size_t(i)]) : std::uint8_t(0);
  };
  std::uint8_t first = byte(at);
  int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
  char32_t character = more ? first & (0x3F >> more) : first;
  next = at + 1;
  for (int i = 0; i < more && (byte(next) & 0xC0) == 0x80; ++i)
    character = character << 6 | (byte(next++) & 0x3F);
  return character;
}

void shape(std::string_view text, int from, int to, Font font, std::vector<Glyph>& glyphs) {
  if (!faces().all[font].font) {
    for (int next; from < to; from = next) {
      decode(text, from, next);
      glyphs.push_back({font, 0, from, 0.5f, {}});
    }
    return;
  }
  int begin = from;
  Font current = font;
  for (int at = from, next; at < to; at = next) {
    char32_t character = decode(text, at, next);
    // A space continues the current piece, so that words in a substitute font are shaped together.
    Font needed = character == ' ' ? current : fontFor(character, font);
    const bool isLong = at - begin > (character == ' ' ? longestPiece / 2 : longestPiece);
    // An accent must not be combined with the line feed before it.
    if (at > begin && (needed != current || isLong || text[std::size_t(at - 1)] == '\n')) {
      shapeWith(current, text, begin, at, glyphs);
      begin = at;
    }
    current = needed;
  }
  if (begin < to) shapeWith(current, text, begin, to, glyphs);
}

const Drawn& draw(const Glyph& glyph, const Look& look) {
  // Two bits hold the font, two the phase and one the slant. Glyph 5 of Numbers becomes 22;
  // outline 1.5, phase 3 and slanted become 96 * 8 + 6 + 1 = 775.
  Key key{
      glyph.index << 2 | unsigned(glyph.font), std::uint32_t(look.size * unit),
      std::uint32_t(look.outline * unit) << 3 | unsigned(look.phase) << 1 | unsigned(look.slanted)};
  auto [found, isNew] = atlas().letters.try_emplace(key);
  if (isNew) found->second = rasterise(glyph, look);
  return found->second;
}

void beginFrame() {
  if (atlas().pages.size() < 2) return;
  atlas().letters.clear();
  atlas().pages.clear();
}

}  // namespace engine::fonts
