#pragma once

#include <memory>
#include <string>
#include <vector>

struct OggVorbis_File;

// Reading of samples. Internal to this folder.
namespace engine {

// Reads an Ogg file in parts.
class OggReader {
 public:
  explicit OggReader(const std::string& file);
  ~OggReader();
  OggReader(const OggReader&) = delete;

  int rate() const { return rate_; }
  int channels() const { return channels_; }
  double length() const { return length_; }  // seconds; 0 if missing or broken
  void seek(double seconds);
  // Reads up to `samples` for each channel, or fewer at the end of the file.
  std::vector<std::int16_t> read(std::size_t samples);

 private:
  std::unique_ptr<OggVorbis_File> file_;
  int rate_ = 44100, channels_ = 1;
  double length_ = 0;
};

struct SoundData {
  std::string file;  // empty: all samples are in `samples`
  std::vector<std::int16_t> samples;
  int rate = 44100;
  double length = -1;  // seconds; -1: not known yet

  unsigned buffer = 0;  // OpenAL buffer with the whole sound
  ~SoundData();
};

}  // namespace engine
