#pragma once

#include <cmath>
#include <numbers>
#include <string>
#include <vector>

#include "tools/bake/drawing/pixels.h"

// What sounds and music are made of.
namespace bake {

constexpr int sampleRate = 44100;
constexpr double twoPi = 2 * std::numbers::pi;

using Wave = std::vector<float>;

struct Audio {
  std::vector<Wave> channels;  // one or two, equally long

  explicit Audio(int count = 1, size_t length = 0) : channels(size_t(count), Wave(length)) {}
  size_t length() const { return channels[0].size(); }
};

inline size_t samples(double seconds) { return size_t(std::lround(seconds * sampleRate)); }

// Cuts frequencies off; may be retuned at every sample.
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

// A wave without the sharp edges that would sound false when it is high.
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

// The echo of a room, blurred from the start. One channel becomes two that differ.
class Room {
 public:
  Room(double seconds, double brightness);  // until it is silent; highest frequency in Hz
  void operator()(double inLeft, double inRight, double& outLeft, double& outRight);

 private:
  struct Line {
    std::vector<float> samples;
    size_t at = 0;
    double feedback = 0, damped = 0;
  };
  // Lets all pass, but spreads it in time.
  struct Blur {
    std::vector<float> samples;
    size_t at = 0;
    double operator()(double in);
  };
  std::vector<Line> lines;
  std::vector<Blur> blurs[2];
  double damping;
};

// Adds the room's echo, which ends with the audio.
void addRoom(Audio& audio, double seconds, double share, double brightness);
// Loudness in dB as the ear weighs it; the louder quarter of the time counts.
double loudness(const Audio& audio);
// Lifts or lowers the whole to a loudness, without clipping.
void level(Audio& audio, double decibels);
// Takes the end away over `seconds` while it fades into the beginning.
void closeLoop(Audio& audio, double seconds);
void fadeEnds(Audio& audio, double in, double out);

std::string ogg(const Audio& audio, float quality);
Audio readOgg(const std::string& bytes);
float peak(const Audio& audio);

}  // namespace bake
