/*
 * Generates and processes sound as float samples, and converts it to and from Ogg Vorbis in
 * memory. Oscillator and Room keep state from one sample to the next, so a continuous sound has to
 * pass through one object in order. The functions on a whole Audio change it in place, except for
 * loudness and peak, which only measure; level relies on loudness for its factor. For output, ogg
 * drives an Encoder: the header first, then the body after each block of samples, then a last
 * flush.
 */
#include "tools/bake/sound/audio.h"

#include <vorbis/vorbisenc.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace bake {

Oscillator::Shape Oscillator::shapeOf(const std::string& name) {
  if (name == "sine") return Shape::sine;
  if (name == "triangle") return Shape::triangle;
  if (name == "saw") return Shape::saw;
  if (name == "square") return Shape::square;
  throw std::runtime_error("there is no wave \"" + name + "\"");
}

// Smooths a jump within one sample on each side.
static double corner(double phase, double step) {
  // Just after the jump the result goes from -1 to 0, just before it from 0 to 1. Subtracted from
  // a saw, this makes both sides meet at 0.
  if (phase < step) {
    const double t = phase / step;
    return t + t - t * t - 1;
  }
  if (phase > 1 - step) {
    const double t = (phase - 1) / step;
    return t * t + t + t + 1;
  }
  return 0;
}

double Oscillator::operator()(double frequency) {
  // Below half a period, so that the smoothed zones before and after a jump can't overlap.
  const double step = std::min(frequency / sampleRate, 0.45);
  phase += step;
  phase -= std::floor(phase);
  if (shape == Shape::sine) return std::sin(twoPi * phase);
  if (shape == Shape::saw) return 2 * phase - 1 - corner(phase, step);
  // The phase as seen from the middle of the period, where the square wave jumps down.
  const double half = phase < 0.5 ? phase + 0.5 : phase - 0.5;
  const double square = (phase < 0.5 ? 1 : -1) + corner(phase, step) - corner(half, step);
  if (shape == Shape::square) return square;
  // Half a period has 1 / (2 * step) samples, which add up to 2: from -1 to 1. The small loss per
  // sample lets a wrong offset from the start die away.
  smooth = smooth * (1 - step / 4) + 4 * step * square;  // its integral is a triangle wave
  return smooth;
}

Room::Room(double seconds, double brightness)
    : damping(std::exp(-twoPi * brightness / sampleRate)) {
  for (const int length : {1687, 2053, 2411, 2837, 3301, 3767, 4211, 4603}) {
    Line& line = lines.emplace_back();
    line.samples.resize(size_t(length));
    // Each line loses 60 dB in `seconds`, whatever its length. For 1 second, 4603 samples give a
    // factor of 0.49 and 1687 give 0.77, because the shorter line is passed more often.
    line.feedback = std::pow(10, -3.0 * length / sampleRate / seconds);
  }
  // The right side's delays are 17 samples longer, so equal input still comes out different on the
  // two sides.
  for (const int length : {113, 162, 241, 399})
    for (const int side : {0, 1})
      blurs[side].emplace_back().samples.resize(size_t(length + side * 17));
}

double Room::Blur::operator()(double in) {
  constexpr double strength = 0.65;
  const double before = samples[at];
  const double now = in - strength * before;
  samples[at] = float(now);
  at = at + 1 == samples.size() ? 0 : at + 1;
  return before + strength * now;
}

// Eight echoes that feed back into each other.
void Room::operator()(double inLeft, double inRight, double& outLeft, double& outRight) {
  for (Blur& blur : blurs[0]) inLeft = blur(inLeft);
  for (Blur& blur : blurs[1]) inRight = blur(inRight);
  double sum = 0;
  outLeft = outRight = 0;
  // All lines are read before one is written, because what goes back into each depends on the sum
  // of all.
  for (size_t i = 0; i < lines.size(); i++) {
    Line& line = lines[i];
    line.damped = line.samples[line.at] * (1 - damping) + line.damped * damping;
    sum += line.damped;
    (i % 2 ? outRight : outLeft) += line.damped * (i % 4 < 2 ? 1 : -1);
  }
  // Subtracting 2 / count of the sum from each line mixes them without changing their total
  // energy. Only the damping and the feedback factors make the echo fade; another divisor could
  // let it grow.
  sum /= double(lines.size()) / 2;
  for (size_t i = 0; i < lines.size(); i++) {
    Line& line = lines[i];
    line.samples[line.at] = float((i % 2 ? inRight : inLeft) + line.feedback * (line.damped - sum));
    line.at = line.at + 1 == line.samples.size() ? 0 : line.at + 1;
  }
  outLeft *= 0.35;
  outRight *= 0.35;
}

void addRoom(Audio& audio, double seconds, double share, double brightness) {
  Room room(seconds, brightness);
  Wave& first = audio.channels.front();
  Wave& last = audio.channels.back();
  for (size_t i = 0; i < first.size(); i++) {
    double left, right;
    room(first[i], last[i], left, right);
    // With one channel, `first` and `last` are the same wave, so both sides are added to it
    // together.
    if (&first == &last)
      left += right;
    else
      last[i] += float(right * share);
    first[i] += float(left * share);
  }
}

double loudness(const Audio& audio) {
  // Windows of 0.1 seconds, or one window for a shorter sound. A remainder at the end that fills
  // no window is not measured.
  const size_t window = std::min(samples(0.1), audio.length());
  std::vector<double> parts(audio.length() / window);
  for (const Wave& wave : audio.channels) {
    Filter lows;  // low frequencies, which are hardly heard
    lows.tune(180, 0.7);
    for (size_t i = 0; i < parts.size() * window; i++) {
      const double heard = lows(wave[i], Filter::Kind::high) + wave[i] * 0.5;
      parts[i / window] += heard * heard / double(window * audio.channels.size());
    }
  }
  std::sort(parts.begin(), parts.end(), std::greater());
  // The loudest come first, so this keeps them: 6 of 20 windows, and at least one. Pauses
  // therefore don't make a sound count as quiet.
  parts.resize(parts.size() / 4 + 1);
  // Keeps the logarithm finite: silence gives -120 dB.
  double sum = 1e-12;
  for (const double part : parts) sum += part / double(parts.size());
  return 10 * std::log10(sum);
}

void level(Audio& audio, double decibels) {
  // Measured before the peaks are compressed, so a sound with many high peaks ends up a little
  // below the wanted loudness.
  const double factor = std::pow(10, (decibels - loudness(audio)) / 20);
  constexpr double knee = 0.6,
                   ceiling = 0.9;  // peaks above the knee are compressed to stay below the ceiling
  for (Wave& wave : audio.channels)
    for (float& sample : wave) {
      const double value = sample * factor, size = std::fabs(value);
      // The curve continues the straight line with the same slope, so there is no audible edge at
      // the knee. A size of 0.9 becomes 0.6 + 0.3 * tanh(1) = 0.83.
      if (size <= knee)
        sample = float(value);
      else
        sample = float(std::copysign(
            knee + (ceiling - knee) * std::tanh((size - knee) / (ceiling - knee)), value));
    }
}

void closeLoop(Audio& audio, double seconds) {
  // The audio has to be longer than `seconds`, because the sizes are unsigned.
  const size_t overlap = samples(seconds), length = audio.length() - overlap;
  for (Wave& wave : audio.channels) {
    for (size_t i = 0; i < overlap; i++) {
      // The squares of sine and cosine add up to 1, which keeps the power even during the fade.
      // The first sample becomes exactly the one that followed the new last sample, so the loop
      // has no click.
      const double part = double(i) / double(overlap) * std::numbers::pi / 2;
      wave[i] = float(wave[i] * std::sin(part) + wave[length + i] * std::cos(part));
    }
    wave.resize(length);
  }
}

void fadeEnds(Audio& audio, double in, double out) {
  const size_t first = samples(in), last = samples(out);
  for (Wave& wave : audio.channels)
    for (size_t i = 0; i < wave.size(); i++) {
      // A fade of 0 seconds is skipped by the comparison, so nothing is divided by 0. Where both
      // fades overlap, their factors multiply.
      if (i < first) wave[i] *= float(i) / float(first);
      if (const size_t left = wave.size() - 1 - i; left < last)
        wave[i] *= float(left) / float(last);
    }
}

namespace {

// Frees everything that the encoder allocates.
struct Encoder {
  // The state points to `info` and the block to the state. They are therefore set up in this order
  // and cleared in reverse, and an Encoder must not be copied.
  vorbis_info info;
  vorbis_comment comment;
  vorbis_dsp_state state;
  vorbis_block block;
  ogg_stream_state stream;
  std::string bytes;

  Encoder(int channels, float quality) {
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, channels, sampleRate, quality))
      throw std::runtime_error("the sound can't be encoded");
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    ogg_stream_init(&stream, 1);  // always the same number, so that equal sounds give equal files
  }
  ~Encoder() {
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
  }

  void header() {
    ogg_packet packets[3];
    vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
    for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
    // Flushing ends the page even if it isn't full, because the format wants the sound itself to
    // begin on a new page.
    for (ogg_page page; ogg_stream_flush(&stream, &page);) append(page);
  }

  void body() {
    while (vorbis_analysis_blockout(&state, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet);)
        ogg_stream_packetin(&stream, &packet);
      // Takes only pages that are full; the rest waits for later packets or for the final flush in
      // ogg().
      for (ogg_page page; ogg_stream_pageout(&stream, &page);) append(page);
    }
  }

  void append(const ogg_page& page) {
    bytes.append((const char*)page.header, size_t(page.header_len));
    bytes.append((const char*)page.body, size_t(page.body_len));
  }
};

}  // namespace

std::string ogg(const Audio& audio, float quality) {
  Encoder encoder(int(audio.channels.size()), quality);
  encoder.header();
  constexpr size_t step = 4096;
  for (size_t start = 0; start < audio.length(); start += step) {
    const size_t count = std::min(step, audio.length() - start);
    float** buffer = vorbis_analysis_buffer(&encoder.state, int(count));
    for (size_t k = 0; k < audio.channels.size(); k++)
      std::copy_n(&audio.channels[k][start], count, buffer[k]);
    vorbis_analysis_wrote(&encoder.state, int(count));
    encoder.body();
  }
  // A count of 0 tells the encoder that the sound is over, so that body() also gets the last,
  // incomplete blocks.
  vorbis_analysis_wrote(&encoder.state, 0);
  encoder.body();
  for (ogg_page page; ogg_stream_flush(&encoder.stream, &page);) encoder.append(page);
  return encoder.bytes;
}

Audio readOgg(const std::string& bytes) {
  struct Reading {
    const std::string& bytes;
    size_t at = 0;
  } reading{bytes};
  // Works like fread: returns the number of whole items, and 0 at the end.
  const auto read = [](void* to, size_t size, size_t count, void* from) {
    auto& source = *static_cast<Reading*>(from);
    const size_t length = std::min(size * count, source.bytes.size() - source.at);
    std::memcpy(to, source.bytes.data() + source.at, length);
    source.at += length;
    return length / size;
  };
  OggVorbis_File file;
  // Without functions for seeking and closing, the bytes are read once from start to end and stay
  // the caller's.
  if (ov_open_callbacks(&reading, &file, nullptr, 0, {read, nullptr, nullptr, nullptr}))
    throw std::runtime_error("this is no Ogg Vorbis file");
  Audio audio(ov_info(&file, -1)->channels);
  float** samples;
  int part;
  for (long count; (count = ov_read_float(&file, &samples, 4096, &part)) > 0;)
    for (size_t i = 0; i < audio.channels.size(); i++)
      audio.channels[i].insert(audio.channels[i].end(), samples[i], samples[i] + count);
  ov_clear(&file);
  return audio;
}

float peak(const Audio& audio) {
  float highest = 0;
  for (const Wave& wave : audio.channels)
    for (const float sample : wave) highest = std::max(highest, std::fabs(sample));
  return highest;
}

}  // namespace bake
