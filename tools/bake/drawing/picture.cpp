/*
 * Holds the pixel work behind a baked picture: writing and averaging premultiplied RGBA bytes,
 * cropping, scaling, and turning a picture into bytes and back. Scaling goes through shares of old
 * pixels per new one, worked out once for columns and once for rows. Trimming and shrinking change
 * the colour and normal bitmaps together and correct the frame and slices, which are measured in
 * the same pixels. Packing and unpacking walk the numbers through one shared function, so their
 * order is the byte format.
 */
#include "tools/bake/drawing/picture.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace bake {

// Clamps the colour before multiplying, as calculated colours may exceed 255. The cap at `whole`
// keeps the premultiplied rule that no channel is greater than alpha.
void Bitmap::set(int x, int y, const Colour& colour, float alpha) {
  uint8_t* pixel = at(x, y);
  const uint8_t whole = toByte(alpha * 255);
  pixel[0] = std::min(whole, toByte(clamp(colour.r, 0.0f, 255.0f) * alpha));
  pixel[1] = std::min(whole, toByte(clamp(colour.g, 0.0f, 255.0f) * alpha));
  pixel[2] = std::min(whole, toByte(clamp(colour.b, 0.0f, 255.0f) * alpha));
  pixel[3] = whole;
}

namespace {

// The old pixels that a new one covers, and their shares.
struct Cover {
  // parts[i] is the share of old pixel first + i; the shares of one new pixel add up to 1.
  int first = 0;
  std::vector<float> parts;
};

// From 5 pixels to 2, the step is 2.5: the first new pixel takes 0.4, 0.4 and 0.2 of pixels 0 to
// 2, the second 0.2, 0.4 and 0.4 of pixels 2 to 4.
std::vector<Cover> covers(int from, int to) {
  std::vector<Cover> result(to);
  const double step = double(from) / to;
  for (int i = 0; i < to; i++) {
    const double start = i * step, end = std::min<double>(from, start + step);
    Cover& cover = result[i];
    cover.first = int(start);
    // The tolerance keeps a rounding error in `end` from adding one more pixel with a share of
    // almost nothing.
    for (int k = cover.first; k < end - 1e-9; k++)
      cover.parts.push_back(
          float((std::min<double>(k + 1, end) - std::max<double>(k, start)) / step));
  }
  return result;
}

}  // namespace

// Narrows the rows first, then merges them, which costs far less than summing a whole rectangle
// for each pixel. The steps between stay in floats, so rounding happens once. Averaging
// premultiplied values keeps transparent pixels from tinting the edges.
Bitmap shrunk(const Bitmap& bitmap, int width, int height) {
  const auto columns = covers(bitmap.width, width), rows = covers(bitmap.height, height);
  Field across(size_t(width) * bitmap.height * 4);
  for (int y = 0; y < bitmap.height; y++)
    for (int x = 0; x < width; x++)
      for (size_t part = 0; part < columns[x].parts.size(); part++) {
        const uint8_t* from = bitmap.at(columns[x].first + int(part), y);
        for (int k = 0; k < 4; k++)
          across[(size_t(y) * width + x) * 4 + k] += from[k] * columns[x].parts[part];
      }
  Bitmap result(width, height);
  std::vector<float> line(size_t(width) * 4);
  for (int y = 0; y < height; y++) {
    std::fill(line.begin(), line.end(), 0.0f);
    for (size_t part = 0; part < rows[y].parts.size(); part++) {
      const float* from = &across[(rows[y].first + part) * width * 4];
      for (size_t i = 0; i < line.size(); i++) line[i] += from[i] * rows[y].parts[part];
    }
    for (size_t i = 0; i < line.size(); i++) result.at(0, y)[i] = toByte(line[i]);
  }
  return result;
}

// The rectangle must lie within the bitmap, since whole rows are copied.
static Bitmap cut(const Bitmap& bitmap, int left, int top, int width, int height) {
  Bitmap result(width, height);
  for (int y = 0; y < height; y++)
    std::memcpy(result.at(0, y), bitmap.at(left, top + y), size_t(width) * 4);
  return result;
}

// A pixel counts as used if colour or normal has alpha there, so both bitmaps are cut to the same
// rectangle.
void Picture::trim() {
  int left = colour.width, top = colour.height, right = -1, bottom = -1;
  for (int y = 0; y < colour.height; y++)
    for (int x = 0; x < colour.width; x++)
      if (colour.at(x, y)[3] || (normal.width && normal.at(x, y)[3])) {
        left = std::min(left, x);
        right = std::max(right, x);
        top = std::min(top, y);
        bottom = std::max(bottom, y);
      }
  // `right` is still -1 if nothing was drawn; one transparent pixel is then kept.
  if (right < 0) left = top = right = bottom = 0;
  // Even numbers, so that the picture can be shown at half its size without blurring.
  left &= ~1, top &= ~1;
  // Content from column 5 to 9 gives left 4 and width 6.
  const int width = right - left + 1, height = bottom - top + 1;
  // Slices are measured from the bitmap's edges, so each loses what was cut off on its side, down
  // to 0 at the lowest.
  if (slice[0] + slice[1] + slice[2] + slice[3] > 0) {
    slice[0] = std::max(0.0f, slice[0] - float(left));
    slice[1] = std::max(0.0f, slice[1] - float(top));
    slice[2] = std::max(0.0f, slice[2] - float(colour.width - right - 1));
    slice[3] = std::max(0.0f, slice[3] - float(colour.height - bottom - 1));
  }
  colour = cut(colour, left, top, width, height);
  if (normal.width) normal = cut(normal, left, top, width, height);
  // The frame stays over the same content; its corner becomes negative if the cut goes into the
  // frame.
  frame.left -= float(left);
  frame.top -= float(top);
}

// Width 101 with factor 2 becomes 51, from a copy padded to 102 with transparent pixels on the
// right and bottom. Each new pixel then covers exactly two old ones.
void Picture::shrink(float factor) {
  // Only whole pixels, so that the frame does not move.
  const int width = int(std::ceil(float(colour.width) / factor)),
            height = int(std::ceil(float(colour.height) / factor));
  auto padded = [&](const Bitmap& bitmap) {
    Bitmap larger(int(std::lround(float(width) * factor)),
                  int(std::lround(float(height) * factor)));
    for (int y = 0; y < std::min(bitmap.height, larger.height); y++)
      std::memcpy(larger.at(0, y), bitmap.at(0, y),
                  size_t(std::min(bitmap.width, larger.width)) * 4);
    return shrunk(larger, width, height);
  };
  colour = padded(colour);
  if (normal.width) normal = padded(normal);
  // The pivot is a share of the frame and the angle has no length, so neither is divided.
  for (float* value : {&frame.left, &frame.top, &frame.width, &frame.height, &density, &slice[0],
                       &slice[1], &slice[2], &slice[3]})
    *value /= factor;
}

// The pivot counts from the top, hence 1 - grip: a grip of 0.25 gives (0.25, 0.75), on the
// diagonal.
void Picture::holdAt(float grip) {
  pivotX = grip;
  pivotY = 1 - grip;
  angle = 45;
}

namespace {

// Visits all numbers of a picture in a fixed order.
template <typename Visitor>
void eachNumber(Picture& picture, Visitor visit) {
  // Reordering or adding values here changes the byte format, so bytes packed before no longer
  // fit.
  for (float* value :
       {&picture.frame.left, &picture.frame.top, &picture.frame.width, &picture.frame.height,
        &picture.density, &picture.pivotX, &picture.pivotY, &picture.slice[0], &picture.slice[1],
        &picture.slice[2], &picture.slice[3], &picture.angle})
    visit(value, sizeof *value);
  for (int* value : {&picture.wrap, &picture.colour.width, &picture.colour.height,
                     &picture.normal.width, &picture.normal.height})
    visit(value, sizeof *value);
}

}  // namespace

std::string pack(const Picture& picture) {
  std::string bytes;
  // The visitor takes pointers that can be written through, so a const picture has to be copied
  // first.
  Picture numbers = picture;
  eachNumber(numbers, [&](void* value, size_t size) { bytes.append((const char*)value, size); });
  for (const Bitmap* bitmap : {&picture.colour, &picture.normal})
    bytes.append((const char*)bitmap->data.data(), bitmap->data.size());
  return bytes;
}

// `bytes` must be the complete output of pack with the same order of values.
Picture unpack(const std::string& bytes) {
  Picture picture;
  const char* from = bytes.data();
  auto read = [&](void* value, size_t size) {
    std::memcpy(value, from, size);
    from += size;
  };
  eachNumber(picture, read);
  for (Bitmap* bitmap : {&picture.colour, &picture.normal}) {
    // The sizes were read just before, by eachNumber, and tell how many bytes belong to each
    // bitmap.
    bitmap->data.resize(size_t(bitmap->width) * bitmap->height * 4);
    read(bitmap->data.data(), bitmap->data.size());
  }
  return picture;
}

}  // namespace bake
