#include "tools/bake/sound/synth.h"

#include <algorithm>
#include <stdexcept>

#include "tools/bake/sources.h"

#ifdef __SSE2__
#include <immintrin.h>
#endif

namespace bake {
namespace {

// Treats extremely small numbers as 0 in this thread. Fading echoes produce these, and calculating
// with them is a hundred times slower.
void ignoreTinyNumbers() {
#ifdef __SSE2__
  _mm_setcsr(_mm_getcsr() | 0x8040);
#endif
}

// Rises, stays, then fades evenly for the ear. "held" layers last as long as the note.
struct Envelope {
  double attack, hold, fade;

  Envelope(const Fields& layer, double played)
      : attack(layer.number("attack", 0.001f)),
        hold(layer.number("hold", 0)),
        fade(layer.number("fade", 0.1f)) {
    if (layer.flag("held")) hold = std::max(0.0, played - attack);
    if (length() <= 0 || length() > 60) throw std::runtime_error("a layer lasts up to 60 seconds");
  }
  double length() const { return attack + hold + fade; }
  // Struck and plucked sounds fade by themselves, so they are only ended.
  double at(double time, bool fadesItself) const {
    if (time < attack) {
      const double part = time / attack;
      return part * part * (3 - 2 * part);
    }
    const double falling = (time - attack - hold) / fade;
    if (falling <= 0) return 1;
    if (falling >= 1) return 0;
    return fadesItself ? 1 - falling : std::exp(-3.5 * falling) * (1 - falling);
  }
};

/* low, band, high: [Hz…] of a filter, with its q
   formants         [[[Hz, strength]…]…]: a throat's resonances, changing from vowel to vowel
   throat           1 for a man; higher for smaller creatures */
class Shaping {
 public:
  Shaping(const Fields& layer, double factor, const Played& played) : q(layer.number("q", 0.8f)) {
    const double cuts = factor * std::sqrt(played.pitch);  // high notes are a little brighter
    for (const auto& [name, kind] : {std::pair{"low", Filter::Kind::low},
                                     {"band", Filter::Kind::band},
                                     {"high", Filter::Kind::high}})
      if (layer.has(name)) filters.push_back({Glide(layer, name, cuts), kind, {}});
    const double size = layer.number("throat", 1) * std::sqrt(factor);
    if (!layer.has("formants")) return;
    vowels = layer.tables("formants");
    for (auto& vowel : vowels) {
      if (vowel.size() != vowels[0].size())
        throw std::runtime_error("the vowels of \"formants\" must have equally many");
      for (auto& formant : vowel) formant.at(0) *= float(size);
    }
    if (!vowels.empty()) throat.resize(vowels[0].size());
  }

  double operator()(double in, double part) {
    if (count++ % 16 == 0) tune(part);
    if (!throat.empty()) {
      // The deepest filter also lets lower frequencies through. Signs alternate, because neighbours
      // would otherwise cancel each other out between their peaks.
      double sum = throat[0].filter(in, Filter::Kind::low) * throat[0].strength, sign = -1;
      for (size_t i = 1; i < throat.size(); i++, sign = -sign)
        sum += throat[i].filter(in, Filter::Kind::band) * throat[i].strength * sign;
      in = sum;
    }
    for (Cut& cut : filters) in = cut.filter(in, cut.kind);
    return in;
  }

 private:
  struct Cut {
    Glide frequency;
    Filter::Kind kind;
    Filter filter;
  };
  struct Formant {
    double strength = 0;
    Filter filter;
  };

  void tune(double part) {
    for (Cut& cut : filters) cut.filter.tune(cut.frequency.at(part), q);
    if (throat.empty()) return;
    const double place = clamp(part, 0.0, 1.0) * double(vowels.size() - 1);
    const auto& before = vowels[size_t(place)];
    const auto& after = vowels[std::min(size_t(place) + 1, vowels.size() - 1)];
    const float between = float(place - std::floor(place));
    for (size_t i = 0; i < throat.size(); i++) {
      const double frequency = mix(before[i].at(0), after[i].at(0), between);
      const double sharpness = frequency / (60 + 0.05 * frequency);
      throat[i].filter.tune(frequency, sharpness);
      throat[i].strength = mix(before[i].at(1), after[i].at(1), between) / (i ? 1 : sharpness);
    }
  }

  double q;
  std::vector<Cut> filters;
  std::vector<std::vector<std::vector<float>>> vowels;
  std::vector<Formant> throat;
  int count = 0;
};

/* wobble   [Hz, share]: regular changes of the loudness
   flutter  [Hz, share]: random changes of the loudness */
class Swell {
 public:
  Swell(const Fields& layer, Dice& random)
      : dice(random), wobble(layer, "wobble"), flutter(layer, "flutter"), phase(random()) {}
  double at(double time) {
    double result =
        1 - wobble.second * (0.5 + 0.5 * std::sin(twoPi * (wobble.first * time + phase)));
    if (flutter.first <= 0) return result;
    while (time * flutter.first >= next) {
      next++;
      before = after;
      after = dice();
    }
    const double place = time * flutter.first - (next - 1), part = place * place * (3 - 2 * place);
    return result * (1 - flutter.second * (before + (after - before) * part));
  }

 private:
  Dice& dice;
  Pair wobble, flutter;
  double phase, next = 0, before = 0.5, after = 0.5;
};

/* times    how often the layer is played
   every    seconds between two; scatter: how irregular; spread: random semitones
   fainter  factor for the loudness of each next one */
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

// Returns the loudest moment of a layer, relative to full scale.
double strengthOf(const Wave& wave) {
  const size_t window = samples(0.02);
  double loudest = 1e-9;
  for (size_t start = 0; start < wave.size(); start += window) {
    const size_t end = std::min(start + window, wave.size());
    double sum = 0;
    for (size_t i = start; i < end; i++) sum += double(wave[i]) * wave[i];
    loudest = std::max(loudest, sum / double(window));
  }
  return std::sqrt(loudest);
}

/* start    seconds
   gain     loudness relative to the other layers */
void addLayer(Wave& sum, const Fields& layer, double factor, const Played& played, Dice& dice) {
  const Envelope envelope(layer, played.length);
  const Repeats repeats(layer);
  const size_t start = samples(layer.number("start", 0)), count = samples(envelope.length());
  Wave wave;
  for (int i = 0; i < repeats.times; i++) {
    const double pitch = factor * semitones(dice.around() * 2 * repeats.spread);
    const size_t first = samples(i * repeats.every + dice() * repeats.scatter);
    const double strength =
        std::pow(repeats.fainter, i) * (repeats.times > 1 ? 0.5 + 0.7 * dice() : 1);
    const auto source = sourceOf(layer, pitch * played.pitch, dice);
    Shaping shaping(layer, pitch, played);
    Swell swell(layer, dice);
    if (wave.size() < first + count) wave.resize(first + count);
    constexpr size_t step = 16;  // samples between which the loudness is interpolated
    double loud = 0;
    for (size_t k = 0; k < count; k += step) {
      const double then = double(k + step) / sampleRate;
      const double next = envelope.at(then, source->fadesItself()) * strength * swell.at(then);
      for (size_t i = k; i < std::min(k + step, count); i++) {
        const double time = double(i) / sampleRate, part = time / envelope.length();
        loud += (next - loud) / double(k + step - i);
        wave[first + i] += float(shaping(source->next(time, part), part) * loud);
      }
    }
  }
  const double gain = layer.number("gain", 1) * 0.25 / strengthOf(wave);
  if (sum.size() < start + wave.size()) sum.resize(start + wave.size());
  for (size_t i = 0; i < wave.size(); i++) sum[start + i] += float(wave[i] * gain);
  layer.expectAllRead();
}

}  // namespace

/* layers   see above and sources.h
   vary     semitones between variants
   drive    distortion
   room     [seconds, share]
   wide     stereo
   seconds  length after which it is cut off */
Audio synthesise(const Fields& recipe, int variant, const Played& played) {
  ignoreTinyNumbers();
  const uint32_t seed = uint32_t(recipe.number("seed", 1)) * 977 + uint32_t(variant) * 7919;
  const double vary = recipe.number("vary", 0), drive = recipe.number("drive", 0);
  const double factor = semitones(Dice(seed).around() * 2 * vary);
  Audio audio(recipe.flag("wide") ? 2 : 1);
  size_t length = 0;
  for (Wave& wave : audio.channels) {
    Dice dice(seed + 31 * uint32_t(&wave - &audio.channels[0]) + 1);
    for (const Fields& layer : recipe.list("layers")) addLayer(wave, layer, factor, played, dice);
    if (drive > 0)
      for (float& sample : wave) sample = float(std::tanh(sample * drive) / drive);
    length = std::max(length, wave.size());
  }
  if (!length) throw std::runtime_error("\"layers\" is missing");
  if (recipe.has("seconds")) length = samples(recipe.number("seconds"));

  const Pair room(recipe, "room");
  if (room.first > 0 && !recipe.has("loop")) length += samples(room.first * 0.8);
  for (Wave& wave : audio.channels) wave.resize(length);
  if (room.first > 0) addRoom(audio, room.first, room.second, 3500);
  return audio;
}

// Cuts off the end of a sound, once it is almost silent.
static void trim(Audio& audio) {
  const float loudest = peak(audio);
  size_t length = 0;
  for (const Wave& wave : audio.channels)
    for (size_t i = length; i < wave.size(); i++)
      if (std::fabs(wave[i]) > loudest * 0.004f) length = i;
  for (Wave& wave : audio.channels) wave.resize(std::min(length + samples(0.01), wave.size()));
}

/* loop     seconds at the end that are faded into the beginning
   level    loudness in dB */
Audio finish(const Fields& recipe, Audio audio) {
  const double loop = recipe.number("loop", 0);
  for (Wave& wave : audio.channels) {
    Filter rumble;  // frequencies too low for speakers
    rumble.tune(38, 0.7);
    for (float& sample : wave) sample = float(rumble(sample, Filter::Kind::high));
  }
  if (loop > 0)
    closeLoop(audio, loop);
  else
    trim(audio);
  level(audio, recipe.number("level"));
  if (loop <= 0) fadeEnds(audio, 0.0005, 0.02);
  return audio;
}

}  // namespace bake
