/*
 * Decodes Ogg files into interleaved 16-bit samples with vorbisfile. The constructor opens the
 * file; if that fails, file_ is null, so seek() does nothing, read() returns no samples and the
 * default rate, channels and length remain.
 */
#include "engine/audio/data.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include "engine/core/log.h"

namespace engine {

OggReader::OggReader(const std::string& file) : file_(std::make_unique<OggVorbis_File>()) {
  if (ov_fopen(file.c_str(), file_.get())) {
    file_.reset();
    log::error(file + ": not an Ogg file with sound");
    return;
  }
  const vorbis_info* info = ov_info(file_.get(), -1);
  rate_ = int(info->rate);
  channels_ = info->channels;
  // The total is negative if the stream cannot be seeked; the length then counts as 0.
  length_ = std::max(0., ov_time_total(file_.get(), -1));
}

OggReader::~OggReader() {
  if (file_) ov_clear(file_.get());
}

void OggReader::seek(double seconds) {
  if (file_) ov_time_seek(file_.get(), std::clamp(seconds, 0., length_));
}

std::vector<std::int16_t> OggReader::read(std::size_t samples) {
  std::vector<std::int16_t> all(samples * std::size_t(channels_));
  std::size_t bytes = 0, most = all.size() * sizeof(std::int16_t);
  // ov_read usually gives less than asked for, so this repeats until `most` is reached: 1000
  // samples in stereo are 4000 bytes.
  while (file_ && bytes < most) {
    long got = ov_read(file_.get(), reinterpret_cast<char*>(all.data()) + bytes, int(most - bytes),
                       0, 2, 1, nullptr);
    if (got == OV_HOLE) continue;  // damaged part; continue after it
    if (got <= 0) break;
    bytes += std::size_t(got);
  }
  all.resize(bytes / sizeof(std::int16_t));
  return all;
}

}  // namespace engine
