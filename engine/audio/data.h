#pragma once

#include <memory>
#include <string>
#include <vector>

struct OggVorbis_File;

// Where samples come from, for the .cpp files of this folder.
namespace engine {

// Reads an Ogg file piece by piece.
class OggReader {
 public:
  explicit OggReader(const std::string& file);
  ~OggReader();
  OggReader(const OggReader&) = delete;

  int rate() const { return rate_; }
  int channels() const { return channels_; }
  double length() const { return length_; }  // seconds; 0: the file is missing or broken
  void seek(double seconds);
  // Fills up to `samples` of each channel; fewer at the end.
  std::vector<std::int16_t> read(std::size_t samples);

 private:
  std::unique_ptr<OggVorbis_File> file_;
  int rate_ = 44100, channels_ = 1;
  double length_ = 0;
};

struct SoundData {
  std::string file;  // empty: `samples` hold it
  std::vector<std::int16_t> samples;
  int rate = 44100;
  double length = -1;  // -1: nobody has asked yet

  unsigned buffer = 0;  // the whole sound at the device that is open
  ~SoundData();
};

}  // namespace engine
