/*
 * Turns a named icon into a map of its opacity. The first call of coverage loads the package into
 * bodies, which is only read afterwards. Each call then wraps the icon's body in an SVG document,
 * has librsvg draw it on a Cairo surface and keeps the alpha of the pixels.
 */
#include "tools/bake/icons.h"

#include <cairo.h>
#include <librsvg/rsvg.h>

#include <fstream>
#include <memory>
#include <nlohmann/json.hpp>

namespace bake {

void Icons::load() {
  std::ifstream file(path);
  if (!file) throw std::runtime_error("can't read the icons in " + path);
  const auto package = nlohmann::json::parse(file);
  for (const auto& [name, icon] : package.at("icons").items())
    bodies[name] = icon.at("body").get<std::string>();
  // Comes after the icons because an alias copies the body of its parent, which must already be in
  // bodies.
  if (package.contains("aliases"))
    for (const auto& [name, alias] : package["aliases"].items())
      bodies[name] = bodies.at(alias.at("parent").get<std::string>());
}

Field Icons::coverage(const std::string& name, int size, int margin) {
  // If load throws, the flag stays unset and the next call tries again.
  std::call_once(loaded, [this] { load(); });
  const auto found = bodies.find(name);
  if (found == bodies.end()) throw std::runtime_error("no icon is named \"" + name + "\"");
  const std::string text = R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 512">)" +
                           found->second + "</svg>";

  // The margin is on both sides: size 48 with margin 8 gives a square of 64.
  const int side = size + 2 * margin;
  const std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
      cairo_image_surface_create(CAIRO_FORMAT_ARGB32, side, side), cairo_surface_destroy);
  const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> context(cairo_create(surface.get()),
                                                                   cairo_destroy);
  const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> handle(
      rsvg_handle_new_from_data((const guint8*)text.data(), text.size(), nullptr), g_object_unref);
  const RsvgRectangle place{double(margin), double(margin), double(size), double(size)};
  if (!handle || !rsvg_handle_render_document(handle.get(), context.get(), &place, nullptr))
    throw std::runtime_error("the icon \"" + name + "\" can't be drawn");

  // Cairo has to finish pending drawing before the pixels are read directly.
  cairo_surface_flush(surface.get());
  const uint8_t* data = cairo_image_surface_get_data(surface.get());
  const int stride = cairo_image_surface_get_stride(surface.get());
  Field result(size_t(side) * side);
  // Rows are stride bytes apart, which can be more than side * 4. The top byte of an ARGB32 pixel
  // is its alpha, so 128 becomes about 0.5.
  for (int y = 0; y < side; y++)
    for (int x = 0; x < side; x++)
      result[size_t(y) * side + x] = float(((const uint32_t*)(data + y * stride))[x] >> 24) / 255;
  return result;
}

}  // namespace bake
