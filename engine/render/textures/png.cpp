/*
 * Converts between pixels in memory and PNG data in memory with libpng's simplified interface.
 * Both writers share `encode` and differ only in the pixel format. Failures give an empty result.
 */
#include "engine/render/textures/png.h"

#include <png.h>

namespace engine {

namespace {

std::string encode(Int2 size, const std::vector<std::uint8_t>& pixels, png_uint_32 format) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = png_uint_32(size.x);
  image.height = png_uint_32(size.y);
  image.format = format;
  // An upper limit for the buffer. Writing replaces it with the number of bytes used, to which the
  // string is then cut.
  png_alloc_size_t bytes = PNG_IMAGE_PNG_SIZE_MAX(image);  // the exact size would need two runs
  std::string file(bytes, '\0');
  if (!png_image_write_to_memory(&image, file.data(), &bytes, 0, pixels.data(), 0, nullptr))
    return {};
  file.resize(bytes);
  return file;
}

}  // namespace

std::string png::write(Int2 size, const std::vector<std::uint8_t>& pixels) {
  return encode(size, pixels, PNG_FORMAT_RGBA);
}

std::string png::writeOpaque(Int2 size, const std::vector<std::uint8_t>& rgb) {
  return encode(size, rgb, PNG_FORMAT_RGB);
}

std::vector<std::uint8_t> png::read(std::string_view file, Int2& size) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return {};
  // Must be set before PNG_IMAGE_SIZE, which depends on it. libpng converts other formats to RGBA.
  image.format = PNG_FORMAT_RGBA;
  // Limits the buffer to 8192 * 8192 * 4 bytes, or 256 MB. Leaving between the two libpng calls
  // requires png_image_free.
  if (image.width > 8192 || image.height > 8192) {
    png_image_free(&image);
    return {};
  }
  std::vector<std::uint8_t> pixels(PNG_IMAGE_SIZE(image));
  if (!png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr)) return {};
  size = {int(image.width), int(image.height)};
  return pixels;
}

}  // namespace engine
