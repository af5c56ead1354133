#pragma once

#include <deque>

#include "engine/audio/data.h"
#include "engine/audio/sound.h"

// One of the sounds that can be heard at the same time. For the .cpp files of this folder.
namespace engine {

class Voice {
 public:
  // A source of the device, silent.
  explicit Voice(unsigned source) : source_(source) {}
  ~Voice();
  Voice(const Voice&) = delete;

  Ref<SoundSource> owner;  // none: it is free
  Ref<Sound> sound;
  bool isClip = false;  // not layered
  bool paused = false;
  float factor = 1;       // of the owner's volume
  std::uint64_t age = 0;  // smaller ones began earlier

  void play(SoundData& data);
  void update();  // volume, pitch, loop; and what is streamed goes on
  void pause();
  void resume();
  void stop();
  bool isOver() const;
  double time() const;
  void time(double seconds);

 private:
  // Long pieces are read while they play, some seconds ahead.
  struct Piece {
    unsigned buffer;
    double start, length;
  };
  struct Stream {
    explicit Stream(const std::string& name) : file(name) {}
    OggReader file;
    std::deque<Piece> pieces;
    double next = 0;  // where the file is read on
    bool ended = false, lagsBehind = false;

    std::vector<std::int16_t> read();
  };
  void queue(int pieces);
  bool queueOne();
  void unqueue();

  unsigned source_;
  std::unique_ptr<Stream> stream_;
};

}  // namespace engine
