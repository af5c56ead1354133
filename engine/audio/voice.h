#pragma once

#include <deque>

#include "engine/audio/data.h"
#include "engine/audio/sound.h"

// One of the sounds that can play at the same time. Internal to this folder.
namespace engine {

class Voice {
 public:
  // Takes a silent source of the device.
  explicit Voice(unsigned source) : source_(source) {}
  ~Voice();
  Voice(const Voice&) = delete;

  Ref<SoundSource> owner;  // empty: free
  Ref<Sound> sound;
  bool isClip = false;  // false: started by playOnce
  bool paused = false;
  float factor = 1;       // multiplied by the owner's volume
  std::uint64_t age = 0;  // lower: started earlier

  void play(SoundData& data);
  void update();  // volume, pitch, loop and streaming
  void pause();
  void resume();
  void stop();
  bool isOver() const;
  double time() const;
  void time(double seconds);

 private:
  // Part of a long sound, which is streamed: read while it plays, a few seconds ahead.
  struct Piece {
    unsigned buffer;
    double start, length;
  };
  struct Stream {
    explicit Stream(const std::string& name) : file(name) {}
    OggReader file;
    std::deque<Piece> pieces;
    double next = 0;  // position in the file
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
