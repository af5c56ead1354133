/*
 * Turns the fields of a layer into raw samples, before loudness and filters are applied. sourceOf
 * picks one generator, and each call of its next yields one sample. The generators step their own
 * state with each call instead of working from the time, so calls must come once per sample and in
 * order. The time passed in steers only the vibrato; the part steers the glide of the pitch and
 * the fading of fm. Random numbers come from the caller's Dice, so an added, removed or reordered
 * draw changes whatever is drawn later.
 */
#include "tools/bake/sources.h"

#include <algorithm>
#include <stdexcept>

namespace bake {

Glide::Glide(const Fields& layer, const std::string& name, double factor) {
  for (const float value : layer.numbers(name)) {
    if (value <= 0) throw std::runtime_error("\"" + name + "\" must be above 0");
    // Kept as logarithms, so that at() moves by equal ratios: halfway from 200 to 800 Hz lies 400,
    // not 500.
    logs.push_back(std::log(value * factor));
  }
  if (logs.empty()) throw std::runtime_error("\"" + name + "\" is empty");
}

double Glide::at(double part) const {
  // With three values, a part of 0.75 gives place 1.5, halfway between the second and third. A
  // single value gives place 0 throughout and stays constant.
  const double place = clamp(part, 0.0, 1.0) * double(logs.size() - 1);
  const size_t before = std::min(size_t(place), logs.size() - 1);
  const size_t after = std::min(before + 1, logs.size() - 1);
  return std::exp(logs[before] + (logs[after] - logs[before]) * (place - double(before)));
}

Pair::Pair(const Fields& layer, const std::string& name) {
  // Both stay 0, which switches vibrato and fm off.
  if (!layer.has(name)) return;
  const auto values = layer.numbers(name);
  if (values.size() != 2) throw std::runtime_error("\"" + name + "\" needs two numbers");
  first = values[0];
  second = values[1];
}

namespace {

class Noise : public Source {
 public:
  Noise(const std::string& kind, Dice& random)
      : dice(random), dark(kind == "dark"), rough(kind == "rough") {
    if (!dark && !rough && kind != "white")
      throw std::runtime_error("there is no noise \"" + kind + "\"");
  }
  double next(double, double) override {
    const double white = dice.around() * 2;
    // A sum that leaks 1.5% per sample: slow movements build up, while the leak keeps it from
    // wandering off.
    if (dark) return last = last * 0.985 + white * 0.17;
    // A new value is taken on calls 0, 9, 18 and so on, and held in between. The draw above still
    // happens each time.
    if (rough && count++ % 9) return last;
    return last = white;
  }

 private:
  Dice& dice;
  bool dark, rough;
  double last = 0;
  int count = 0;
};

class Crackle : public Source {
 public:
  Crackle(double perSecond, Dice& random) : dice(random), chance(perSecond / sampleRate) {}
  double next(double, double) override {
    if (dice() < chance) {
      // The cube makes strong sparks rare: a draw of 0.5 gives 0.75, a draw of 1 gives 6. A new
      // spark replaces what is left of the last one.
      strength = std::pow(dice(), 3) * 6;
      fading = 0.9 + 0.09 * dice();
    }
    const double out = strength * dice.around();
    strength *= fading;
    return out;
  }

 private:
  Dice& dice;
  double chance, strength = 0, fading = 0;
};

// A hit on something solid. Each one is slightly different.
class Struck : public Source {
 public:
  Struck(const Fields& layer, double factor, Dice& dice) {
    const double pitch = layer.number("pitch") * factor;
    for (const auto& mode : layer.table("struck")) {
      if (mode.size() != 3)
        throw std::runtime_error("\"struck\" needs [ratio, strength, seconds] for each tone");
      // The angle per sample, in radians. Half the sample rate would be pi, beyond which a tone
      // would fold back to a lower pitch.
      const double speed = twoPi * pitch * mode[0] * semitones(dice.around() * 0.4) / sampleRate;
      // The shrinkage per sample. After mode[2] seconds these multiply to exp(-4.5), about 1% of
      // the initial strength.
      const double left = std::exp(-4.5 / (mode[2] * sampleRate));
      if (speed < 3)  // faster ones cannot be heard
        modes.push_back(
            {left * std::cos(speed), left * std::sin(speed), mode[1] * (1 + dice.around() * 0.6)});
    }
  }
  double next(double, double) override {
    double sum = 0;
    for (Mode& mode : modes) {
      // Rotates and shrinks the vector without calling sine or exp per sample. The new value waits
      // in a local, because the next line still needs the old mode.across. As up starts at 0, the
      // hit begins without a jump.
      const double across = mode.across * mode.turnX - mode.up * mode.turnY;
      mode.up = mode.up * mode.turnX + mode.across * mode.turnY;
      mode.across = across;
      sum += mode.up;
    }
    return sum;
  }
  // Makes the envelope end the sound with a straight ramp instead of adding its own exponential
  // fade.
  bool fadesItself() const override { return true; }

 private:
  // A decaying sine wave, as a vector that turns and shrinks with each sample.
  struct Mode {
    double turnX, turnY, across, up = 0;
  };
  std::vector<Mode> modes;
};

// A pitch that changes, with vibrato and jitter.
class Pitch {
 public:
  Pitch(const Fields& layer, double factor, Dice& random)
      : dice(random),
        glide(layer, "pitch", factor),
        vibrato(layer, "vibrato"),
        jitter(layer.number("jitter", 0)) {}
  double at(double time, double part) {
    // Recalculates on every 16th call only, and returns the held frequency otherwise.
    if (count++ % 16) return frequency;
    // 304 is 19 times 16, so this count coincides with the recalculations. A number that is no
    // multiple of 16 would be met less often. In those 19 steps, drift covers about 69% of the way
    // to the goal.
    if (jitter > 0 && count % 304 == 1) goal = dice.around() * 2 * jitter;
    drift += (goal - drift) * 0.06;
    return frequency = glide.at(part) *
                       semitones(drift + std::sin(twoPi * vibrato.first * time) * vibrato.second);
  }

 private:
  Dice& dice;
  Glide glide;
  Pair vibrato;
  double jitter, goal = 0, drift = 0, frequency = 0;
  int count = 0;
};

class Tone : public Source {
 public:
  Tone(const Fields& layer, double factor, Dice& dice)
      : wave(Oscillator::shapeOf(layer.text("tone"))),
        pitch(layer, factor, dice),
        fm(layer, "fm") {}
  double next(double time, double part) override {
    double frequency = pitch.at(time, part);
    // The modulator follows the gliding pitch at a fixed ratio, and its effect shrinks to nothing
    // at the layer's end. The limit at 0 keeps strengths above 1 from turning the frequency
    // negative.
    if (fm.first > 0)
      frequency *= std::max(0.0, 1 + fm.second * modulator(frequency * fm.first) * (1 - part));
    return wave(frequency);
  }

 private:
  Oscillator wave, modulator{Oscillator::Shape::sine};
  Pitch pitch;
  Pair fm;
};

// A string: a wave that runs up and down, and loses its high frequencies.
class Plucked : public Source {
 public:
  Plucked(const Fields& layer, double factor, Dice& dice) {
    const double brightness = clamp(layer.number("plucked"), 0.05f, 1.0f);
    const double pitch = layer.number("pitch") * factor;
    loss = 0.5 - 0.45 * brightness;
    // One trip along the string must last one period. The smoothing in next() delays low
    // frequencies by loss / (1 - loss) samples, so that is subtracted here.
    const double length = sampleRate / pitch - loss / (1 - loss);
    if (length < 4 || length > sampleRate) throw std::runtime_error("\"pitch\" is no string's");
    // Leaves a rest of 0.3 to 1.3 samples for the all-pass filter in next(), which supplies the
    // fraction that whole samples cannot. A length of 100.5 gives 100 samples, rest 0.5 and
    // between 1/3. Without it, high notes would be out of tune.
    string.resize(size_t(length - 0.3));
    const double rest = length - double(string.size());
    between = (1 - rest) / (1 + rest);
    // The factor per trip that leaves a thousandth after "sustain" seconds: trips of 0.01 s and 3
    // s of sustain give about 0.977, applied 300 times.
    fading = std::pow(10, -3 * length / sampleRate / layer.number("sustain", 3));
    // Must follow the resize, since it fills the string at its final size.
    pluck(brightness, dice);
  }
  double next(double, double) override {
    const double out = string[at];
    // Smooths, then weakens, then delays by the fraction. The result overwrites the sample just
    // read, and comes round again after string.size() calls.
    dull += (out - dull) * (1 - loss);
    const double in = dull * fading, shifted = between * in + lastIn - between * lastOut;
    lastIn = in;
    lastOut = shifted;
    string[at] = float(shifted);
    at = at + 1 == string.size() ? 0 : at + 1;
    return out;
  }
  bool fadesItself() const override { return true; }

 private:
  // Plucks the string at a fifth of its length, with a soft finger.
  void pluck(double brightness, Dice& dice) {
    std::vector<double> noise(string.size());
    double soft = 0;
    for (double& sample : noise) {
      soft += (dice.around() * 2 - soft) * (0.15 + 0.6 * brightness);
      sample = soft;
    }
    // Subtracting a copy shifted around the loop also makes the samples add up to 0, so no
    // constant offset circulates.
    const size_t place = string.size() / 5;
    for (size_t i = 0; i < string.size(); i++)
      string[i] = float((noise[i] - noise[(i + place) % noise.size()]) * 1.4);
  }

  std::vector<float> string;
  size_t at = 0;
  double loss, between, fading, dull = 0, lastIn = 0, lastOut = 0;
};

// The air flow through vocal cords. Hoarse ones close late, early or hardly.
class Voice : public Source {
 public:
  Voice(const Fields& layer, double factor, Dice& random)
      : dice(random),
        pitch(layer, factor, random),
        rough(layer.number("voice")),
        breath(layer.number("breath", 0.1f)) {}
  double next(double time, double part) override {
    phase += pitch.at(time, part) * uneven / sampleRate;
    if (phase >= 1) {
      // Keeps the remainder, so that cycles which don't end on a whole sample still average the
      // right pitch. The new strength and length are drawn here, where the flow is 0, and hold for
      // the whole cycle.
      phase -= 1;
      strength = 1 - rough * 0.8 * dice();
      uneven = 1 + rough * 0.25 * dice.around();
    }
    constexpr double opening = 0.42, closing = 0.58;
    double flow = 0;  // grows smoothly, then stops suddenly
    if (phase < opening) {
      const double part = phase / opening;
      flow = part * part * (3 - 2 * part);
    } else if (phase < closing) {
      const double part = (phase - opening) / (closing - opening);
      flow = 1 - part * part;
    }
    // The change of the flow, not the flow itself, is heard: the abrupt stop becomes a sharp dip,
    // rich in overtones.
    const double pulse = (flow - before) * 12;
    before = flow;
    // The breath gets louder as the cords open, from 0.3 when closed to 1.3 when fully open.
    return pulse * strength + dice.around() * breath * (0.3 + flow);
  }

 private:
  Dice& dice;
  Pitch pitch;
  double rough, breath;
  double phase = 0, strength = 1, uneven = 1, before = 0;
};

}  // namespace

// The first matching field wins if a layer has several. All but Struck and Plucked keep a
// reference to dice, which must therefore outlive the source. Noise and crackle ignore the factor.
std::unique_ptr<Source> sourceOf(const Fields& layer, double factor, Dice& dice) {
  if (layer.has("noise")) return std::make_unique<Noise>(layer.text("noise"), dice);
  if (layer.has("crackle")) return std::make_unique<Crackle>(layer.number("crackle"), dice);
  if (layer.has("struck")) return std::make_unique<Struck>(layer, factor, dice);
  if (layer.has("tone")) return std::make_unique<Tone>(layer, factor, dice);
  if (layer.has("plucked")) return std::make_unique<Plucked>(layer, factor, dice);
  if (layer.has("voice")) return std::make_unique<Voice>(layer, factor, dice);
  throw std::runtime_error("a layer needs noise, crackle, struck, tone, plucked or voice");
}

}  // namespace bake
