#include "tools/bake/sound/music.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <stdexcept>

#include "tools/bake/sound/score.h"
#include "tools/bake/sound/synth.h"
#include "tools/bake/sources.h"

namespace bake {
namespace {

constexpr double tail = 5;  // seconds for the last notes and the echo
// Seconds before the first beat, because the encoder smears a drum exactly at the cut.
constexpr double lead = 0.04;

// A recipe for a sound, tuned to middle C. Equal notes are only built a few times and then reused.
class Instrument {
 public:
  explicit Instrument(const Fields& sound) : recipe(sound), tuned(sound.flag("tuned")) {}

  const Audio& play(double pitch, double seconds, int take) {
    const double raised = tuned ? pitch - 60 : 0;
    const auto key = std::tuple(std::lround(raised * 16), std::lround(seconds * 50), take);
    auto found = notes.find(key);
    if (found == notes.end())
      found = notes.emplace(key, synthesise(recipe, take, {semitones(raised), seconds})).first;
    return found->second;
  }

 private:
  const Fields& recipe;
  bool tuned;
  std::map<std::tuple<long, long, int>, Audio> notes;
};

// Pan: -1 left, 1 right. Stereo sounds are only shifted a little.
void add(Audio& sum, const Audio& note, size_t start, double gain, double pan) {
  const double sides[] = {std::cos((pan + 1) * std::numbers::pi / 4) * 1.4142,
                          std::sin((pan + 1) * std::numbers::pi / 4) * 1.4142};
  for (size_t side = 0; side < 2; side++) {
    const Wave& from = note.channels[std::min(side, note.channels.size() - 1)];
    Wave& to = sum.channels[side];
    const size_t count = start < to.size() ? std::min(from.size(), to.size() - start) : 0;
    for (size_t i = 0; i < count; i++) to[start + i] += float(from[i] * gain * sides[side]);
  }
}

// Notes after the repeated bars are moved back.
void playAgain(std::vector<Note>& notes, double from, double to) {
  std::vector<Note> again;
  for (Note& note : notes) {
    if (note.start >= from && note.start < to) again.push_back(note);
    if (note.start >= to) note.start += to - from;
  }
  for (Note& note : again) note.start += to - from;
  notes.insert(notes.end(), again.begin(), again.end());
}

/* sound    the instrument: a recipe, usually a name from names.json
   gain     loudness; 1: as in the instrument's recipe
   pan      -1 left to 1 right
   far      share of the echo
   loose    seconds by which notes are off the beat
   For the other fields, see score.h. */
void addPart(const Fields& part, const std::vector<Chord>& chords, double bar, const Pair& again,
             double beat, Audio& dry, Audio& wet, uint32_t seed) {
  Dice dice(seed);
  const Fields sound = part.part("sound");
  Instrument instrument(sound);
  const double gain = part.number("gain", 1), pan = part.number("pan", 0),
               far = part.number("far", 0.35f), loose = part.number("loose", 0.012f);
  std::vector<Note> notes = readPart(part, chords, bar);
  playAgain(notes, again.first, again.second);
  for (const Note& note : notes) {
    const double start = lead + note.start * beat + dice() * loose;
    const double strength = note.strength * gain * (1 + dice.around() * 0.2);
    const Audio& played = instrument.play(note.pitch, note.length * beat, dice.below(2));
    add(dry, played, samples(start), strength, pan);
    add(wet, played, samples(start), strength * far, pan);
  }
  part.expectAllRead();
  sound.expectAllRead();
}

// Deep notes dominate a mix, but small speakers cannot play them.
void changeLows(Audio& audio, double decibels) {
  const double factor = std::pow(10, decibels / 20), between = std::sqrt(factor);
  for (Wave& wave : audio.channels) {
    Filter low;
    low.tune(300, 0.7);
    Filter band = low, high = low;
    for (float& sample : wave)
      sample = float(low(sample, Filter::Kind::low) * factor +
                     band(sample, Filter::Kind::band) * between + high(sample, Filter::Kind::high));
  }
}

// Moves what sounds beyond the end to the beginning.
void foldTail(Audio& audio, size_t length) {
  for (Wave& wave : audio.channels) {
    for (size_t i = length; i < wave.size(); i++) wave[i - length] += wave[i];
    wave.resize(length);
  }
}

// Slowly raises quiet passages, by two thirds of the difference to the whole piece. Otherwise, one
// that begins with a single instrument could not be heard during a fight.
void liftQuietStretches(Audio& audio) {
  constexpr double second = 1;
  constexpr int around = 3;  // seconds on each side that are averaged
  const size_t window = samples(second);
  const int count = int(audio.length() / window);
  if (count <= 2 * around) return;
  std::vector<double> power(static_cast<size_t>(count));
  for (const Wave& wave : audio.channels)
    for (size_t i = 0; i < power.size() * window; i++)
      power[i / window] += double(wave[i]) * wave[i];
  const double whole = std::accumulate(power.begin(), power.end(), 0.0) / count;

  // The piece is a loop: after its end comes its beginning.
  const auto at = [&](int index) { return size_t((index + count) % count); };
  std::vector<double> lift;
  for (int i = 0; i < count; i++) {
    double here = 1e-9;
    for (int k = -around; k <= around; k++) here += power[at(i + k)] / (2 * around + 1);
    lift.push_back(std::max(1.0, std::cbrt(whole / here)));
  }
  for (Wave& wave : audio.channels)
    for (size_t i = 0; i < wave.size(); i++) {
      const double place = double(i) / double(wave.size()) * count - 0.5;
      const int before = int(std::floor(place));
      const double part = place - before;
      wave[i] *= float(lift[at(before)] * (1 - part) + lift[at(before + 1)] * part);
    }
}

}  // namespace

Audio compose(const Fields& recipe) {
  const double beat = 60 / recipe.number("tempo"), bar = recipe.number("beats", 4);
  const auto chords = readChords(recipe.text("chords"), bar);
  Pair again(recipe, "again");
  if (recipe.has("again")) again.first = (again.first - 1) * bar, again.second *= bar;
  const double seconds =
      (chords.back().start + chords.back().length + again.second - again.first) * beat;
  if (!(seconds < 600)) throw std::runtime_error("the piece is too long");

  const size_t length = samples(seconds);
  Audio dry(2, length + samples(tail)), wet = dry;
  uint32_t seed = uint32_t(recipe.number("seed", 1)) * 101;
  for (const Fields& part : recipe.list("parts"))
    addPart(part, chords, bar, again, beat, dry, wet, seed++);

  const Pair room(recipe, "room");
  Room hall(room.first, 4200);
  for (size_t i = 0; i < dry.length(); i++) {
    double left, right;
    hall(wet.channels[0][i], wet.channels[1][i], left, right);
    dry.channels[0][i] += float(left * room.second);
    dry.channels[1][i] += float(right * room.second);
  }
  if (recipe.has("lows")) changeLows(dry, recipe.number("lows"));
  if (recipe.has("ends")) {
    const double end = clamp(recipe.number("ends"), 0.1f, float(tail));
    for (Wave& wave : dry.channels) wave.resize(length + samples(end));
    fadeEnds(dry, 0.001, end / 2);
  } else {
    foldTail(dry, length);
    liftQuietStretches(dry);
  }
  level(dry, recipe.number("level"));
  return dry;
}

}  // namespace bake
