/*
 * Draws shapes, pictures and text into an image in memory through a cairo context, and converts
 * between cairo's pixels and Bitmap. The constructor sets a transform from the caller's units to
 * pixels, and the drawing methods then build a path, choose the colour with use(), and fill or
 * stroke. Blurred shapes take a detour: they are drawn on a second canvas of the same size,
 * blurred as a field of opacities, and laid back pixel by pixel. Text shares one font face across
 * canvases, guarded by a mutex, and useFont() must name its file before the first text.
 */
#include "tools/bake/drawing/canvas.h"

#include <cairo-ft.h>
#include <cairo.h>

#include <cmath>
#include <cstring>
#include <mutex>
#include <numbers>
#include <stdexcept>

namespace bake {

constexpr double fullTurn = 2 * std::numbers::pi;

// Three tints get the places 0, 0.5 and 1. At least two are needed, since the divisor is the count
// less one.
static std::vector<Paint::Stop> spread(const std::vector<Tint>& tints) {
  std::vector<Paint::Stop> stops;
  for (size_t i = 0; i < tints.size(); i++)
    stops.push_back({double(i) / double(tints.size() - 1), tints[i]});
  return stops;
}

// Both ends keep x = 0, so the colour changes only from top to bottom. The places of the stops run
// from 0 at `top` to 1 at `bottom`; beyond them cairo continues the end colours.
Paint downward(double top, double bottom, std::vector<Paint::Stop> stops) {
  Paint paint(Paint::Kind::linear, std::move(stops));
  paint.from[1] = top;
  paint.to[1] = bottom;
  return paint;
}

Paint downward(double top, double bottom, const std::vector<Tint>& tints) {
  return downward(top, bottom, spread(tints));
}

// Two circles around the same centre: place 0 lies on the inner radius and place 1 on the outer
// one.
Paint outward(double x, double y, double inner, double outer, std::vector<Paint::Stop> stops) {
  Paint paint(Paint::Kind::radial, std::move(stops));
  paint.from[0] = paint.to[0] = x;
  paint.from[1] = paint.to[1] = y;
  paint.from[2] = inner;
  paint.to[2] = outer;
  return paint;
}

Paint outward(double x, double y, double inner, double outer, const std::vector<Tint>& tints) {
  return outward(x, y, inner, outer, spread(tints));
}

// Cairo stores a pixel as one number, alpha first.
static Bitmap fromSurface(cairo_surface_t* surface) {
  // Cairo may still hold back drawing; without the flush the pixels read below could be out of
  // date.
  cairo_surface_flush(surface);
  const int width = cairo_image_surface_get_width(surface);
  const int height = cairo_image_surface_get_height(surface);
  Bitmap bitmap(width, height);
  for (int y = 0; y < height; y++) {
    // The stride is in bytes and can be larger than the width needs, so the row is found before
    // the cast to whole pixels.
    const auto* row = (const uint32_t*)(cairo_image_surface_get_data(surface) +
                                        y * cairo_image_surface_get_stride(surface));
    // The shifts 16, 8, 0 and 24 pick red, green, blue and alpha. Cairo's colours are already
    // multiplied by alpha and are copied that way; toSurface() expects the same.
    for (int x = 0; x < width; x++)
      for (int k = 0; k < 4; k++) bitmap.at(x, y)[k] = uint8_t(row[x] >> (k < 3 ? 16 - 8 * k : 24));
  }
  return bitmap;
}

static std::shared_ptr<cairo_surface_t> toSurface(const Bitmap& bitmap) {
  const std::shared_ptr<cairo_surface_t> surface(
      cairo_image_surface_create(CAIRO_FORMAT_ARGB32, bitmap.width, bitmap.height),
      cairo_surface_destroy);
  for (int y = 0; y < bitmap.height; y++) {
    auto* row = (uint32_t*)(cairo_image_surface_get_data(surface.get()) +
                            y * cairo_image_surface_get_stride(surface.get()));
    for (int x = 0; x < bitmap.width; x++) {
      const uint8_t* pixel = bitmap.at(x, y);
      row[x] =
          uint32_t(pixel[3]) << 24 | uint32_t(pixel[0]) << 16 | uint32_t(pixel[1]) << 8 | pixel[2];
    }
  }
  // Tells cairo that the pixels were changed behind its back, so it doesn't use older copies.
  cairo_surface_mark_dirty(surface.get());
  return surface;
}

Canvas::Canvas(double width, double height, double pxPerUnit, double around)
    : size{width, height}, scale(pxPerUnit), margin(around) {
  // The margin counts on both sides: a width of 3 with a margin of 0.5 at 10 pixels per unit gives
  // 40 pixels.
  auto px = [&](double length) { return int(std::ceil((length + 2 * margin) * scale)); };
  cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, px(width), px(height));
  context.reset(cairo_create(surface), cairo_destroy);
  cairo_surface_destroy(surface);  // the context still uses it
  // Scaling comes first so that the margin is also in units. With the numbers above, the point 0,
  // 0 lands on pixel 5, 5.
  cairo_scale(context.get(), scale, scale);
  cairo_translate(context.get(), margin, margin);
}

// Gradients are fixed to the transform in force at this call, so a caller must first undo any
// transform that was meant for the path alone.
void Canvas::use(const Paint& paint) {
  if (paint.kind == Paint::Kind::plain) {
    const Tint& tint = paint.stops[0].tint;
    cairo_set_source_rgba(context.get(), tint.colour.r / 255, tint.colour.g / 255,
                          tint.colour.b / 255, tint.alpha);
    return;
  }
  cairo_pattern_t* pattern =
      paint.kind == Paint::Kind::linear
          ? cairo_pattern_create_linear(paint.from[0], paint.from[1], paint.to[0], paint.to[1])
          : cairo_pattern_create_radial(paint.from[0], paint.from[1], paint.from[2], paint.to[0],
                                        paint.to[1], paint.to[2]);
  for (const auto& [place, tint] : paint.stops)
    cairo_pattern_add_color_stop_rgba(pattern, place, tint.colour.r / 255, tint.colour.g / 255,
                                      tint.colour.b / 255, tint.alpha);
  cairo_set_source(context.get(), pattern);
  // The context holds its own reference to the pattern, so this one can be released.
  cairo_pattern_destroy(pattern);
}

void Canvas::roundPath(const Area& area, double radius) {
  // At most half the shorter side, so opposite corners can't overlap: an area of 0.34 by 0.37
  // allows no more than 0.17. The four values below are the centres of the corner arcs.
  const double r = std::max(0.0, std::min(radius, std::min(area.width, area.height) / 2));
  const double left = area.x + r, top = area.y + r;
  const double right = area.x + area.width - r, bottom = area.y + area.height - r;
  cairo_t* cr = context.get();
  cairo_new_path(cr);
  // The arcs run clockwise from the upper right, and cairo joins each one to the last with a
  // straight line, which makes the sides.
  cairo_arc(cr, right, top, r, -fullTurn / 4, 0);
  cairo_arc(cr, right, bottom, r, 0, fullTurn / 4);
  cairo_arc(cr, left, bottom, r, fullTurn / 4, fullTurn / 2);
  cairo_arc(cr, left, top, r, fullTurn / 2, fullTurn * 3 / 4);
  cairo_close_path(cr);
}

void Canvas::fill(const Area& area, const Paint& paint) {
  use(paint);
  // Adds to the current path without starting a new one. That works because filling, stroking and
  // clipping leave the path empty.
  cairo_rectangle(context.get(), area.x, area.y, area.width, area.height);
  cairo_fill(context.get());
}

void Canvas::box(const Area& area, double radius, const Paint& paint) {
  roundPath(area, radius);
  use(paint);
  cairo_fill(context.get());
}

void Canvas::frame(const Area& area, double radius, const Paint& paint, double lineWidth) {
  roundPath(area, radius);
  use(paint);
  // The line is centred on the edge, so half of its width lies outside the area.
  cairo_set_line_width(context.get(), lineWidth);
  cairo_stroke(context.get());
}

void Canvas::oval(double x, double y, double radiusX, double radiusY, const Paint& paint) {
  cairo_new_path(context.get());
  cairo_save(context.get());
  cairo_translate(context.get(), x, y);
  // Stretches a unit circle. The restore keeps the path but drops the stretch, so a gradient isn't
  // distorted with it. Neither radius may be 0: cairo rejects such a scale, and the context then
  // ignores further drawing.
  cairo_scale(context.get(), radiusX, radiusY);
  cairo_arc(context.get(), 0, 0, 1, 0, fullTurn);
  cairo_restore(context.get());
  use(paint);
  cairo_fill(context.get());
}

void Canvas::disc(double x, double y, double radius, const Paint& paint) {
  oval(x, y, radius, radius, paint);
}

void Canvas::polygon(const std::vector<Point>& points, const Paint& paint) {
  cairo_new_path(context.get());
  // With an empty path, the first cairo_line_to only sets the starting point.
  for (const Point& point : points) cairo_line_to(context.get(), point.x, point.y);
  cairo_close_path(context.get());
  use(paint);
  cairo_fill(context.get());
}

void Canvas::line(const std::vector<Point>& points, double lineWidth, const Paint& paint) {
  cairo_new_path(context.get());
  for (const Point& point : points) cairo_line_to(context.get(), point.x, point.y);
  use(paint);
  cairo_set_line_width(context.get(), lineWidth);
  cairo_set_line_cap(context.get(), CAIRO_LINE_CAP_ROUND);
  cairo_set_line_join(context.get(), CAIRO_LINE_JOIN_ROUND);
  cairo_stroke(context.get());
}

void Canvas::curve(Point from, Point over, Point to, double lineWidth, const Paint& paint) {
  // Cairo knows just curves with two control points. A curve with one becomes such a curve if both
  // lie two thirds of the way to it: from 0, 0 with `over` at 3, 6, the first is 2, 4. The curve
  // bends towards `over` without reaching it.
  auto towards = [](const Point& end, const Point& middle) {
    return Point{end.x + (middle.x - end.x) * 2 / 3, end.y + (middle.y - end.y) * 2 / 3};
  };
  const Point first = towards(from, over), second = towards(to, over);
  cairo_new_path(context.get());
  cairo_move_to(context.get(), from.x, from.y);
  cairo_curve_to(context.get(), first.x, first.y, second.x, second.y, to.x, to.y);
  use(paint);
  cairo_set_line_width(context.get(), lineWidth);
  cairo_set_line_cap(context.get(), CAIRO_LINE_CAP_ROUND);
  cairo_stroke(context.get());
}

void Canvas::picture(const Picture& picture, double x, double y, double size, double turn) {
  const Box& box = picture.frame;
  // `size` is the width of the frame; the height uses the same scale and keeps its proportion.
  moved(x, y, turn, size / box.width, size / box.width, [&] {
    const auto surface = toSurface(picture.colour);
    // Puts the middle of the frame on x, y: a frame at 5, 5 that is 40 wide and high shifts the
    // image by -25. Pixels outside the frame are drawn too, such as an outline in the margin.
    cairo_set_source_surface(context.get(), surface.get(), -box.left - box.width / 2,
                             -box.top - box.height / 2);
    cairo_pattern_set_filter(cairo_get_source(context.get()), CAIRO_FILTER_GOOD);
    cairo_paint(context.get());
  });
}

namespace {

struct Font {
  std::mutex using_;
  std::string file;
  FT_Library library = nullptr;
  FT_Face face = nullptr;

  void load() {
    // The face is loaded once and kept, so a useFont() after the first text has no effect.
    if (face) return;
    if (FT_Init_FreeType(&library) || FT_New_Face(library, file.c_str(), 0, &face))
      throw std::runtime_error("can't read the font " + file);
  }
} font;

}  // namespace

void useFont(const std::string& file) { font.file = file; }

void Canvas::text(const std::string& text, double x, double y, double size, const Paint& paint,
                  double outline) {
  // Held to the end of the method, because a FreeType face must not be used by two threads at
  // once.
  const std::lock_guard lock(font.using_);
  font.load();
  cairo_font_face_t* face = cairo_ft_font_face_create_for_ft_face(font.face, 0);
  cairo_t* cr = context.get();
  cairo_set_font_face(cr, face);
  cairo_set_font_size(cr, size);
  cairo_text_extents_t extents;
  cairo_text_extents(cr, text.c_str(), &extents);
  cairo_new_path(cr);
  // Centres the visible ink and not the advance width: a text 10 wide with a bearing of 1 starts
  // at 44 for x = 50, and its ink covers 45 to 55.
  cairo_move_to(cr, x - extents.width / 2 - extents.x_bearing,
                y - extents.height / 2 - extents.y_bearing);
  cairo_text_path(cr, text.c_str());
  if (outline > 0) {
    use(hex("#0C0A14"));
    // Twice the outline, as the inner half of the stroke disappears under the fill. The path is
    // preserved for that fill.
    cairo_set_line_width(cr, 2 * outline);
    cairo_set_line_join(cr, CAIRO_LINE_JOIN_ROUND);
    cairo_stroke_preserve(cr);
  }
  use(paint);
  cairo_fill(cr);
  // Lets go of the shared face before the lock ends.
  cairo_set_font_face(cr, nullptr);
  cairo_font_face_destroy(face);
}

void Canvas::clipped(const Area& area, double radius, const std::function<void()>& draw) {
  // Clips can only shrink, so the old one comes back through the restore. Nested calls draw where
  // their areas overlap.
  cairo_save(context.get());
  roundPath(area, radius);
  cairo_clip(context.get());
  draw();
  cairo_restore(context.get());
}

void Canvas::clipped(const std::vector<Point>& polygon, const std::function<void()>& draw) {
  cairo_save(context.get());
  cairo_new_path(context.get());
  for (const Point& point : polygon) cairo_line_to(context.get(), point.x, point.y);
  cairo_clip(context.get());
  draw();
  cairo_restore(context.get());
}

void Canvas::moved(double x, double y, double turn, double scaleX, double scaleY,
                   const std::function<void()>& draw) {
  cairo_save(context.get());
  // Points are scaled first, then turned, then shifted, the reverse of the order of calls. With a
  // scale of 2, a quarter turn and a shift to 5, 5, the point 1, 0 lands on 5, 7.
  cairo_translate(context.get(), x, y);
  cairo_rotate(context.get(), turn);
  cairo_scale(context.get(), scaleX, scaleY);
  draw();
  cairo_restore(context.get());
}

void Canvas::blurred(double radius, const Tint& tint, const std::function<void(Canvas&)>& draw) {
  // The same size, scale and margin make the pixels of both canvases match. A transform set by
  // moved() on this canvas doesn't reach the new one, but a clip still applies when the result is
  // laid back.
  Canvas own = another();
  draw(own);
  Bitmap shape = own.bitmap();
  Field cover(size_t(shape.width) * shape.height);
  for (size_t i = 0; i < cover.size(); i++) cover[i] = shape.data[i * 4 + 3] / 255.0f;
  // Two box blurs of radius r are like a Gaussian one with a deviation of sqrt(2 r (r + 1) / 3).
  const double spread = radius * scale;
  // The formula above, solved for r. A radius of 0.022 at 128 pixels per unit is a deviation of
  // 2.8 pixels and gives 3; a radius of 0 gives 0.
  blur(cover, shape.width, shape.height,
       int(std::lround(std::sqrt(0.25 + 1.5 * spread * spread) - 0.5)));
  for (size_t i = 0; i < cover.size(); i++)
    shape.set(int(i) % shape.width, int(i) / shape.width, tint.colour, cover[i] * tint.alpha);
  // `this->` is needed because the parameter `draw` hides the method.
  this->draw(shape, 1);
}

void Canvas::draw(const Bitmap& bitmap, float alpha) {
  const auto surface = toSurface(bitmap);
  cairo_save(context.get());
  // Without a transform, the bitmap's pixels land exactly on those of the canvas, margin included.
  cairo_identity_matrix(context.get());
  cairo_set_source_surface(context.get(), surface.get(), 0, 0);
  cairo_paint_with_alpha(context.get(), alpha);
  cairo_restore(context.get());
}

void Canvas::save(const std::string& pngFile) const {
  if (cairo_surface_write_to_png(cairo_get_target(context.get()), pngFile.c_str()))
    throw std::runtime_error("can't write " + pngFile);
}

// The copy includes the margin.
Bitmap Canvas::bitmap() const { return fromSurface(cairo_get_target(context.get())); }

}  // namespace bake
