/*
 * Plays one sound at a time on an OpenAL source, either from a single buffer that stays with the
 * sound's data or as a queue of short pieces read from the file along the way. play() chooses
 * between the two, and the other methods then go by whether stream_ is set. A streamed voice needs
 * regular calls of update(), which removes the played pieces and then reads new ones. stop() drops
 * the stream and clears the owner, which marks the voice as free.
 */
#include "engine/audio/voice.h"

#include <al.h>
#include <alext.h>

#include "engine/scene/game.h"

namespace engine {

namespace {

// Seconds. Shorter sounds are read at once and kept in memory.
constexpr double streamedFrom = 1.5, streamedLoopFrom = 10;
constexpr double pieceSeconds = 0.2;
// 15 pieces of 0.2 s are 3 s at normal pitch. play() queues up to 5 of them, and each later
// update() at most 2 more, so reading is spread over many frames.
constexpr std::size_t mostPieces = 15;  // enough to last while a scene loads

ALenum formatOf(int channels) { return channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }

unsigned upload(const std::vector<std::int16_t>& samples, int channels, int rate) {
  ALuint buffer = 0;
  alGenBuffers(1, &buffer);
  alBufferData(buffer, formatOf(channels), samples.data(),
               ALsizei(samples.size() * sizeof samples[0]), rate);
  return buffer;
}

unsigned bufferOf(SoundData& data) {
  // The buffer belongs to the SoundData, so later plays share it; 0 means that nothing has been
  // uploaded yet.
  if (data.buffer) return data.buffer;
  if (data.file.empty()) return data.buffer = upload(data.samples, 1, data.rate);
  OggReader file(data.file);
  std::size_t samples = std::size_t(file.length() * file.rate()) + 1;
  return data.buffer = upload(file.read(samples), file.channels(), file.rate());
}

}  // namespace

SoundData::~SoundData() {
  if (buffer) alDeleteBuffers(1, &buffer);
}

Voice::~Voice() {
  stop();
  alDeleteSources(1, &source_);
}

// Needs an owner, and a voice whose last stream was ended by stop(), because stream_ is not reset
// here.
void Voice::play(SoundData& data) {
  paused = false;
  const bool loops = isClip && owner->loop;
  // A clip of 5 s is streamed if it plays once, but kept in memory if it loops.
  if (data.file.empty() || data.length < (loops ? streamedLoopFrom : streamedFrom)) {
    alSourcei(source_, AL_BUFFER, ALint(bufferOf(data)));
  } else {
    stream_ = std::make_unique<Stream>(data.file);
    alSourcei(source_, AL_LOOPING, AL_FALSE);  // or played pieces would stay in the queue
    queue(3);
  }
  update();
  alSourcePlay(source_);
}

void Voice::update() {
  alSourcef(source_, AL_GAIN, std::max(0.f, owner->volume * factor));
  alSourcef(source_, AL_PITCH, std::max(0.01f, owner->pitch));
  if (!stream_) {
    alSourcei(source_, AL_LOOPING, isClip && owner->loop);
    return;
  }
  unqueue();
  queue(2);
  ALint state;
  alGetSourcei(source_, AL_SOURCE_STATE, &state);
  // A source that ran out of pieces has stopped by itself and must be started again. As unqueue()
  // has already removed the played pieces, a stream that is over has none left and stays silent.
  if (state == AL_STOPPED && !paused && !stream_->pieces.empty()) alSourcePlay(source_);
}

void Voice::queue(int pieces) {
  while (pieces-- > 0 && stream_->pieces.size() < mostPieces && queueOne()) {
  }
}

// Frames that are not drawn are not heard either. Silence saves a fifth of their time.
std::vector<std::int16_t> Voice::Stream::read() {
  const auto samples = std::size_t(pieceSeconds * file.rate());
  lagsBehind |= !Game::current()->draws;
  if (!Game::current()->draws) {
    // Silence must end where the file would: with 0.05 s left at 44100 Hz, about 2205 samples per
    // channel instead of 8820. Nothing left gives an empty result, which queueOne() takes as the
    // end.
    const double left = std::max(0., (file.length() - next) * file.rate());
    return std::vector<std::int16_t>(std::min(samples, std::size_t(left)) *
                                     std::size_t(file.channels()));
  }
  if (std::exchange(lagsBehind, false)) file.seek(next);
  return file.read(samples);
}

bool Voice::queueOne() {
  Stream& s = *stream_;
  bool loops = isClip && owner->loop;  // may change while playing
  if (s.ended && !loops) return false;
  std::vector<std::int16_t> read = s.read();
  if (read.empty() && loops) {
    s.file.seek(s.next = 0);
    read = s.read();
  }
  s.ended = read.empty();
  if (s.ended) return false;
  // The samples of all channels are counted together: 17640 values in stereo at 44100 Hz are 0.2
  // s.
  double length = double(read.size()) / s.file.channels() / s.file.rate();
  s.pieces.push_back({upload(read, s.file.channels(), s.file.rate()), s.next, length});
  s.next += length;
  alSourceQueueBuffers(source_, 1, &s.pieces.back().buffer);
  return true;
}

void Voice::unqueue() {
  ALint done = 0;
  alGetSourcei(source_, AL_BUFFERS_PROCESSED, &done);
  for (; done > 0 && !stream_->pieces.empty(); --done) {
    ALuint buffer = 0;
    alSourceUnqueueBuffers(source_, 1, &buffer);
    alDeleteBuffers(1, &buffer);
    stream_->pieces.pop_front();
  }
}

void Voice::pause() {
  paused = true;
  alSourcePause(source_);
}

void Voice::resume() {
  paused = false;
  alSourcePlay(source_);
}

void Voice::stop() {
  // Once stopped, the source reports all queued pieces as processed, so unqueue() can delete every
  // one.
  alSourceStop(source_);
  if (stream_) unqueue();
  alSourcei(source_, AL_BUFFER, 0);
  stream_.reset();
  owner = {};
  sound = {};
}

bool Voice::isOver() const {
  if (paused) return false;
  // A stream that has merely run dry is stopped too, but update() will continue it.
  if (stream_ && !stream_->ended) return false;
  ALint state;
  alGetSourcei(source_, AL_SOURCE_STATE, &state);
  return state == AL_STOPPED;
}

double Voice::time() const {
  ALfloat played = 0;
  alGetSourcef(source_, AL_SEC_OFFSET, &played);
  if (!stream_) return played;
  // The offset counts from the oldest piece still queued. With pieces that start at 4.0 and 4.2 s,
  // an offset of 0.3 s gives 4.2 + 0.1 = 4.3 s.
  for (const Piece& piece : stream_->pieces) {
    if (played < piece.length) return piece.start + played;
    played -= float(piece.length);
  }
  return stream_->next;
}

void Voice::time(double seconds) {
  if (!stream_) return alSourcef(source_, AL_SEC_OFFSET, float(seconds));
  alSourceStop(source_);
  unqueue();
  stream_->file.seek(stream_->next = seconds);
  stream_->ended = false;
  queue(3);
  if (!paused) alSourcePlay(source_);
}

}  // namespace engine
