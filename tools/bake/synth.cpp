#include "synth.h"

#include <algorithm>
#include <stdexcept>

namespace bake {
namespace {

double semitones(double count) { return std::pow(2, count / 12); }

// A value that glides through several others over the layer's length, at equal steps for the ear.
class Glide {
 public:
  Glide(const Fields& layer, const std::string& name, double factor) {
    for (const float value : layer.numbers(name)) logs.push_back(std::log(value * factor));
  }
  double at(double part) const {
    const double place = clamp(part, 0.0, 1.0) * double(logs.size() - 1);
    const size_t before = std::min(size_t(place), logs.size() - 1);
    const size_t after = std::min(before + 1, logs.size() - 1);
    return std::exp(logs[before] + (logs[after] - logs[before]) * (place - double(before)));
  }

 private:
  std::vector<double> logs;
};

// Two numbers of a layer, such as rate and depth.
struct Pair {
  double first = 0, second = 0;
  Pair(const Fields& layer, const std::string& name) {
    if (!layer.has(name)) return;
    const auto values = layer.numbers(name);
    first = values.at(0);
    second = values.at(1);
  }
};

// Attack, hold, then a fade that the ear takes for even.
struct Envelope {
  double attack, hold, fade;

  explicit Envelope(const Fields& layer)
      : attack(layer.number("attack", 0.002f)),
        hold(layer.number("hold", 0)),
        fade(layer.number("fade", 0.1f)) {}
  double length() const { return attack + hold + fade; }
  double at(double time) const {
    if (time < attack) return time / attack;
    const double falling = (time - attack - hold) / fade;
    return falling <= 0 ? 1 : falling >= 1 ? 0 : std::exp(-4.5 * falling) * (1 - falling);
  }
};

// What vibrates, before it is filtered.
class Source {
 public:
  virtual ~Source() = default;
  virtual double next(double time, double part) = 0;
};

/* noise: white, dark (brown) or rough (held values) */
class Noise : public Source {
 public:
  Noise(const std::string& kind, Dice& random) : dice(random), dark(kind == "dark"), rough(kind == "rough") {}
  double next(double, double) override {
    const double white = dice.around() * 2;
    if (dark) return last = last * 0.985 + white * 0.17;
    if (rough && count++ % 9) return last;
    return last = white;
  }

 private:
  Dice& dice;
  bool dark, rough;
  double last = 0;
  int count = 0;
};

/* tone: a wave's name; pitch: Hz; vibrato: [Hz, semitones]; fm: [ratio, strength]; jitter: how
   unsteady a voice is, in semitones */
class Tone : public Source {
 public:
  Tone(const Fields& layer, double factor, Dice& random)
      : dice(random),
        wave(Oscillator::shapeOf(layer.text("tone"))),
        pitch(layer, "pitch", factor),
        vibrato(layer, "vibrato"),
        fm(layer, "fm"),
        jitter(layer.number("jitter", 0)) {}
  double next(double time, double part) override {
    if (jitter > 0 && count++ % 300 == 0) goal = dice.around() * 2 * jitter;
    drift += (goal - drift) * 0.004;
    double frequency = pitch.at(part) *
                       semitones(drift + std::sin(twoPi * vibrato.first * time) * vibrato.second);
    if (fm.first > 0)
      frequency *= std::max(0.0, 1 + fm.second * modulator(frequency * fm.first) * (1 - part));
    return wave(frequency);
  }

 private:
  Dice& dice;
  Oscillator wave, modulator{Oscillator::Shape::sine};
  Glide pitch;
  Pair vibrato, fm;
  double jitter, goal = 0, drift = 0;
  int count = 0;
};

/* struck: [[ratio, strength, seconds]…], the tones of a thing that is hit; pitch: Hz */
class Struck : public Source {
 public:
  Struck(const Fields& layer, double factor, Dice& dice) {
    const double pitch = layer.numbers("pitch").at(0) * factor;
    for (const auto& mode : layer.table("struck"))
      modes.push_back({twoPi * pitch * mode.at(0) * semitones(dice.around() * 0.5), mode.at(1), mode.at(2)});
  }
  double next(double time, double) override {
    double sum = 0;
    for (const Mode& mode : modes)
      sum += std::sin(mode.speed * time) * mode.strength * std::exp(-4.5 * time / mode.seconds);
    return sum;
  }

 private:
  struct Mode {
    double speed, strength, seconds;
  };
  std::vector<Mode> modes;
};

/* crackle: sparks a second */
class Crackle : public Source {
 public:
  Crackle(double perSecond, Dice& random) : dice(random), chance(perSecond / sampleRate) {}
  double next(double, double) override {
    if (dice() < chance) strength = std::pow(dice(), 3) * 6;
    const double out = strength * dice.around();
    strength *= 0.985;
    return out;
  }

 private:
  Dice& dice;
  double chance, strength = 0;
};

std::unique_ptr<Source> sourceOf(const Fields& layer, double factor, Dice& dice) {
  if (layer.has("noise")) return std::make_unique<Noise>(layer.text("noise"), dice);
  if (layer.has("tone")) return std::make_unique<Tone>(layer, factor, dice);
  if (layer.has("struck")) return std::make_unique<Struck>(layer, factor, dice);
  if (layer.has("crackle")) return std::make_unique<Crackle>(layer.number("crackle"), dice);
  throw std::runtime_error("a layer needs noise, tone, struck or crackle");
}

/* low, band, high: [Hz…] of a filter, with its q
   formants: [[Hz, strength]…], what a throat lets through */
class Shaping {
 public:
  Shaping(const Fields& layer, double factor) : q(layer.number("q", 0.8f)) {
    for (const auto& [name, kind] : {std::pair{"low", Filter::Kind::low}, {"band", Filter::Kind::band},
                                     {"high", Filter::Kind::high}})
      if (layer.has(name)) filters.push_back({Glide(layer, name, factor), kind, {}});
    if (layer.has("formants"))
      for (const auto& formant : layer.table("formants")) {
        throat.push_back({formant.at(1), {}});
        throat.back().filter.tune(formant.at(0) * std::sqrt(factor), 7);
      }
  }
  double operator()(double in, double part) {
    if (!throat.empty()) {
      double sum = 0;
      for (Formant& formant : throat)
        sum += formant.filter(in, Filter::Kind::band) * formant.strength;
      in = sum;
    }
    for (Cut& cut : filters) {
      cut.filter.tune(cut.frequency.at(part), q);
      in = cut.filter(in, cut.kind);
    }
    return in;
  }

 private:
  struct Cut {
    Glide frequency;
    Filter::Kind kind;
    Filter filter;
  };
  struct Formant {
    double strength;
    Filter filter;
  };
  double q;
  std::vector<Cut> filters;
  std::vector<Formant> throat;
};

// Each layer can sound several times: `times`, every so many seconds, each `fainter`, scattered in
// time and by so many semitones.
struct Repeats {
  int times;
  double every, scatter, spread, fainter;

  explicit Repeats(const Fields& layer)
      : times(int(layer.number("times", 1))),
        every(layer.number("every", 0.05f)),
        scatter(layer.number("scatter", 0)),
        spread(layer.number("spread", 0)),
        fainter(layer.number("fainter", 1)) {}
};

void addLayer(Wave& sum, const Fields& layer, double factor, Dice& dice) {
  const Envelope envelope(layer);
  const Repeats repeats(layer);
  const Pair wobble(layer, "wobble");  // [Hz, share] of the loudness
  const double start = layer.number("start", 0), gain = layer.number("gain", 1);
  for (int i = 0; i < repeats.times; i++) {
    const double pitch = factor * semitones(dice.around() * 2 * repeats.spread);
    const double begin = start + i * repeats.every + dice() * repeats.scatter;
    const double strength = gain * std::pow(repeats.fainter, i);
    const auto source = sourceOf(layer, pitch, dice);
    Shaping shaping(layer, pitch);
    const size_t first = samples(begin), count = samples(envelope.length());
    if (sum.size() < first + count) sum.resize(first + count);
    const double phase = dice();
    for (size_t k = 0; k < count; k++) {
      const double time = double(k) / sampleRate, part = time / envelope.length();
      const double wave = shaping(source->next(time, part), part);
      const double swell =
          1 - wobble.second * (0.5 + 0.5 * std::sin(twoPi * (wobble.first * time + phase)));
      sum[first + k] += float(wave * envelope.at(time) * strength * swell);
    }
  }
}

}  // namespace

/* layers   see above
   vary     semitones by which variants differ
   drive    distorts
   room     [seconds, share]
   loop     seconds by which the end runs into the beginning
   level    loudness in dB */
Audio synthesise(const Fields& recipe, int variant) {
  Dice dice(uint32_t(recipe.number("seed", 1)) * 977 + uint32_t(variant) * 7919);
  const double factor = semitones(dice.around() * 2 * recipe.number("vary", 0));
  Audio audio;
  Wave& wave = audio.channels[0];
  for (const Fields& layer : recipe.list("layers")) {
    addLayer(wave, layer, factor, dice);
    layer.expectAllRead();
  }
  if (const double drive = recipe.number("drive", 0); drive > 0)
    for (float& sample : wave) sample = float(std::tanh(sample * drive) / drive);

  if (const Pair room(recipe, "room"); room.first > 0) {
    Room echo(room.first, 3500);
    wave.resize(wave.size() + samples(room.first * 0.8));
    for (float& sample : wave) {
      double left, right;
      echo(sample, sample, left, right);
      sample += float((left + right) * room.second);
    }
  }
  const double loop = recipe.number("loop", 0);
  if (loop > 0) closeLoop(audio, loop);
  level(audio, recipe.number("level", -16));
  if (loop <= 0) fadeEnds(audio, 0.001, 0.02);
  return audio;
}

}  // namespace bake
