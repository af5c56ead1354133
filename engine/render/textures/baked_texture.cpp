/*
 * Maps a baked texture file into memory and checks it once, in the constructor. The size is set
 * only if the header and the length fit together, so a size of 0 marks a file that must not be
 * read. Levels are found by adding up the sizes of those before them, and copying takes its rows
 * from the first.
 */
#include "engine/render/textures/baked_texture.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstring>

#include "engine/assets/baked_format.h"
#include "engine/core/log.h"

namespace engine {

namespace {

using Header = ::Texture;

std::size_t bytesOf(Int2 size) { return std::size_t(size.x) * std::size_t(size.y) * 4; }

// Returns the size of all levels before this one.
std::size_t bytesBefore(int level, Int2 size) {
  std::size_t bytes = 0;
  // Each level halves both sides. For 8 x 4 pixels, level 2 starts after 128 + 32 = 160 bytes.
  for (int i = 0; i < level; ++i) bytes += bytesOf({size.x >> i, size.y >> i});
  return bytes;
}

}  // namespace

BakedTexture::BakedTexture(const std::string& file) : file_(file) {
  const int opened = ::open(file.c_str(), O_RDONLY | O_CLOEXEC);
  struct stat about {};
  if (opened >= 0 && fstat(opened, &about) == 0 && about.st_size >= off_t(sizeof(Header))) {
    length_ = std::size_t(about.st_size);
    bytes_ = mmap(nullptr, length_, PROT_READ, MAP_PRIVATE, opened, 0);
    if (bytes_ == MAP_FAILED) bytes_ = nullptr;
  }
  // A mapping outlives its descriptor, so the file need not stay open.
  if (opened >= 0) ::close(opened);

  Header header;
  if (bytes_) std::memcpy(&header, bytes_, sizeof header);
  const Int2 size{int(header.width), int(header.height)};
  // The missing mapping is tested first, since the header is only filled from one.
  if (!bytes_ || std::string_view(header.magic, 4) != "QTEX" || header.levels != levels ||
      !header.width || header.width > 16384 || !header.height || header.height > 16384)
    log::error(file + ": not a baked texture");
  else if (length_ < sizeof header + bytesBefore(levels, size))
    log::error(file + ": cut off");
  else
    size_ = size;
}

BakedTexture::~BakedTexture() {
  if (bytes_) munmap(bytes_, length_);
}

// Points into the mapping, so it is valid only as long as this object, and only if the size is not
// 0.
const std::uint8_t* BakedTexture::level(int number) const {
  return static_cast<const std::uint8_t*>(bytes_) + sizeof(Header) + bytesBefore(number, size_);
}

void BakedTexture::copy(Int2 corner, Int2 size, std::uint8_t* to, int width) const {
  // An invalid file was already logged when it was opened, so the image just stays as it is.
  if (size_.x == 0) return;
  if (corner.x < 0 || corner.y < 0 || corner.x + size.x > size_.x || corner.y + size.y > size_.y)
    return log::error(file_ + ": smaller than its index says");
  // Rows are copied one by one because the two images differ in width: the target advances by
  // `width` pixels, the source by its own.
  for (int y = 0; y < size.y; ++y)
    std::memcpy(to + y * width * 4, level(0) + ((corner.y + y) * size_.x + corner.x) * 4,
                std::size_t(size.x) * 4);
}

}  // namespace engine
