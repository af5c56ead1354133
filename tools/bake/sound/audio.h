#pragma once

#include <cmath>
#include <numbers>
#include <string>
#include <vector>

#include "tools/bake/drawing/pixels.h"

// The basics of sounds and music.
namespace bake {

constexpr int sampleRate = 44100;
constexpr double twoPi = 2 * std::numbers::pi;

using Wave = std::vector<float>;

struct Audio {
  std::vector<Wave> channels;  // one or two, of the same length

  explicit Audio(int count = 1, size_t length = 0) : channels(size_t(count), Wave(length)) {}
  size_t length() const { return channels[0].size(); }
};

inline size_t samples(double seconds) { return size_t(std::lround(seconds * sampleRate)); }

// Removes frequencies. Its frequency may change with every sample.
class Filter {
 public:
  enum class Kind { low, band, high };

  void tune(double frequency, double q) {
    g = std::tan(std::numbers::pi * clamp(frequency, 10.0, 0.45 * sampleRate) / sampleRate);
    k = 1 / q;
    a = 1 / (1 + g * (g + k));
  }
  double operator()(double in, Kind kind) {
    const double v3 = in - second, v1 = a * (first + g * v3), v2 = second + g * v1;
    first = 2 * v1 - first;
    second = 2 * v2 - second;
    return kind == Kind::low ? v2 : kind == Kind::band ? k * v1 : in - k * v1 - v2;
  }

 private:
  double g = 0, k = 1, a = 0, first = 0, second = 0;
};

// A wave without the sharp edges that would cause wrong tones at high pitches.
class Oscillator {
 public:
  enum class Shape { sine, triangle, saw, square };
  static Shape shapeOf(const std::string& name);

  explicit Oscillator(Shape kind, double start = 0) : shape(kind), phase(start) {}
  double operator()(double frequency);

 private:
  Shape shape;
  double phase, smooth = 0;
};

// The echo of a room, blurred from the start. Turns one channel into two different ones.
class Room {
 public:
  Room(double seconds, double brightness);  // length; highest frequency in Hz
  void operator()(double inLeft, double inRight, double& outLeft, double& outRight);

 private:
  struct Line {
    std::vector<float> samples;
    size_t at = 0;
    double feedback = 0, damped = 0;
  };
  // Keeps all frequencies, but spreads them in time.
  struct Blur {
    std::vector<float> samples;
    size_t at = 0;
    double operator()(double in);
  };
  std::vector<Line> lines;
  std::vector<Blur> blurs[2];
  double damping;
};

// Adds the room's echo, without making the audio longer.
void addRoom(Audio& audio, double seconds, double share, double brightness);
// Returns the perceived loudness in dB, of the louder quarter of the time.
double loudness(const Audio& audio);
// Changes the loudness of the whole, without clipping.
void level(Audio& audio, double decibels);
// Removes the last `seconds`, and fades them into the beginning.
void closeLoop(Audio& audio, double seconds);
void fadeEnds(Audio& audio, double in, double out);

std::string ogg(const Audio& audio, float quality);
Audio readOgg(const std::string& bytes);
float peak(const Audio& audio);

}  // namespace bake
