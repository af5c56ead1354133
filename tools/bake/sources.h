#pragma once

#include <memory>

#include "tools/bake/fields.h"
#include "tools/bake/sound/audio.h"

namespace bake {

inline double semitones(double count) { return std::pow(2, count / 12); }

// A value that changes through several others during a sound, in steps that sound equal.
class Glide {
 public:
  Glide(const Fields& layer, const std::string& name, double factor = 1);
  double at(double part) const;  // 0 to 1

 private:
  std::vector<double> logs;
};

// Two numbers of a layer. Missing ones are 0.
struct Pair {
  double first = 0, second = 0;
  Pair(const Fields& layer, const std::string& name);
};

// Produces a tone or noise, before any filter.
class Source {
 public:
  virtual ~Source() = default;
  virtual double next(double time, double part) = 0;
  virtual bool fadesItself() const { return false; }
};

/* One of these, by the field that the layer has; `factor` raises all pitches:
   noise    "white", "dark" or "rough"
   crackle  sparks a second
   struck   [[ratio, strength, seconds]…], the tones of a thing that is hit, over pitch: Hz
   tone     "sine", "triangle", "saw" or "square"; pitch: [Hz…]; vibrato: [Hz, semitones];
            fm: [ratio, strength]; jitter: how unsteady it is, in semitones
   plucked  0 to 1, how bright a string is, over pitch: Hz; sustain: seconds
   voice    0 to 1, from clear to hoarse; pitch, vibrato, jitter as above; breath: 0 to 1 */
std::unique_ptr<Source> sourceOf(const Fields& layer, double factor, Dice& dice);

}  // namespace bake
