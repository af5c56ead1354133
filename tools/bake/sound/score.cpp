/*
 * Turns the text notation of chords and parts into notes with a start and a length in beats, a
 * pitch in semitones and a strength. readChords lays the chords end to end; readPart needs that
 * list, which must not be empty, because Part takes its end from the last chord and looks up the
 * chord below a step. The notations all append to one list of notes, and a fade is applied when it
 * is complete. Unknown notes, chords and hits end in exceptions.
 */
#include "tools/bake/sound/score.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>

namespace bake {
namespace {

// Two separators in a row give an empty word between them, but one at the very end adds none.
std::vector<std::string> split(const std::string& text, char at) {
  std::vector<std::string> result;
  std::istringstream in(text);
  for (std::string word; std::getline(in, word, at);) result.push_back(word);
  return result;
}

std::vector<std::string> words(const std::string& text) {
  std::vector<std::string> result;
  std::istringstream in(text);
  for (std::string word; in >> word;) result.push_back(word);
  return result;
}

// Removes a note like "F#" or "Bb" from the start of a text, and returns its semitones above C.
int takeTone(std::string& text) {
  // Starts at A, as the letters do, but counts from C: A is 9, B is 11, C is 0.
  constexpr int tones[] = {9, 11, 0, 2, 4, 5, 7};
  if (text.empty() || text[0] < 'A' || text[0] > 'G')
    throw std::runtime_error("\"" + text + "\" is no note");
  int tone = tones[text[0] - 'A'];
  text.erase(0, 1);
  for (; !text.empty() && (text[0] == '#' || text[0] == 'b'); text.erase(0, 1))
    tone += text[0] == '#' ? 1 : -1;
  // Keeps the result from 0 to 11: "Cb" is -1 and becomes 11, "B#" is 12 and becomes 0.
  return (tone + 12) % 12;
}

struct Kind {
  const char* name;
  int third, fifth, seventh;
};
// Each kind has a seventh, even if its name doesn't mention one, because a part may ask for any
// degree. "5" puts the fifth and the octave in place of third and seventh, so it never sounds
// major or minor.
constexpr Kind kinds[] = {{"", 4, 7, 10},     {"m", 3, 7, 10},   {"M7", 4, 7, 11},
                          {"5", 7, 7, 12},    {"dim", 3, 6, 9},  {"aug", 4, 8, 10},
                          {"sus2", 2, 7, 10}, {"sus4", 5, 7, 10}};

Chord chordOf(std::string text) {
  Chord chord;
  const std::string whole = text;
  // The text gets shorter with each step, until only the kind is left: "Am/E" gives root 9 and
  // "m/E", then bass 4 and "m". `whole` keeps the original for the error message.
  chord.root = chord.bass = takeTone(text);
  if (const size_t slash = text.find('/'); slash != std::string::npos) {
    std::string bass = text.substr(slash + 1);
    chord.bass = takeTone(bass);
    text.erase(slash);
  }
  for (const Kind& kind : kinds)
    if (text == kind.name) {
      chord.third = kind.third;
      chord.fifth = kind.fifth;
      chord.seventh = kind.seventh;
      return chord;
    }
  throw std::runtime_error("\"" + whole + "\" is no chord");
}

// Returns the tone in the octave that is closest to a note.
double near(int tone, double around) { return tone + 12 * std::round((around - tone) / 12); }

struct Stretch {
  double from, to;  // beats
};

// Holds references to the fields and chords, so it must not outlive them.
class Part {
 public:
  Part(const Fields& fields, const std::vector<Chord>& all, double beats)
      : part(fields), chords(all), bar(beats), around(fields.number("around", 60)) {
    const double end = chords.back().start + chords.back().length;
    // Bars count from 1 and the last one is included: [3, 4] with 4 beats each is beat 8 to 16.
    // Ranges beyond the last chord are cut off.
    if (!part.has("bars"))
      stretches.push_back({0, end});
    else
      for (const auto& range : part.table("bars"))
        stretches.push_back({(range.at(0) - 1) * bar, std::min(end, range.at(1) * bar)});
  }

  // Can be called once, because the result is moved out. If a part has several notations, the
  // first in this order counts.
  std::vector<Note> notes() {
    if (part.has("hold"))
      hold(words(part.text("hold")));
    else if (part.has("steps"))
      eachBar(split(part.text("steps"), '|'), [&](auto& text, double at) { steps(text, at); });
    else if (part.has("hits"))
      eachBar(split(part.text("hits"), '|'), [&](auto& text, double at) { hits(text, at); });
    else
      tune(part.text("tune"));
    // Comes last, since it changes the strength of notes that already exist. `rise` is given in
    // bars and becomes beats here.
    if (const double rise = part.number("rise", 0) * bar; rise > 0) fade(rise);
    return std::move(result);
  }

 private:
  const Chord& chordAt(double beat) const {
    // Starts are sums of fractions and may lie a little too low. The tolerance makes a step on a
    // chord's start get that chord, not the one before.
    for (const Chord& chord : chords)
      if (beat < chord.start + chord.length - 1e-6) return chord;
    return chords.back();
  }

  // In a bass line, degree 1 is the chord's bass.
  double pitchOf(const Chord& chord, int degree) const {
    // Other degrees are counted up from this one root, so a line keeps its shape within a chord.
    const double root = near(chord.root, around);
    return degree == 1 && chord.bass != chord.root ? near(chord.bass, around)
                                                   : root + chord.degree(degree);
  }

  void hold(const std::vector<std::string>& degrees) {
    for (const Stretch& stretch : stretches)
      for (const Chord& chord : chords) {
        // What counts is where a chord starts: one that began before the stretch is left out, one
        // that starts inside is held for its full length.
        if (chord.start < stretch.from - 1e-6 || chord.start > stretch.to - 1e-6) continue;
        for (const std::string& degree : degrees) {
          const int number = std::stoi(degree);
          const int tone = number == 1 ? chord.bass : chord.root + chord.degree(number);
          // Each tone takes its own closest octave, so the voices move little between chords.
          // Higher degrees aim a bit higher: with `around` 60, degree 5 looks near 62.
          result.push_back({chord.start, chord.length, near(tone, around + (number - 1) * 0.5)});
        }
      }
  }

  // Repeats the texts until the stretch is full, and begins each stretch with the first: two texts
  // over three bars are read as 1, 2, 1.
  template <typename Reader>
  void eachBar(const std::vector<std::string>& bars, const Reader& reader) {
    for (const Stretch& stretch : stretches) {
      size_t next = 0;
      for (double at = stretch.from; at < stretch.to - 1e-6; at += bar)
        reader(bars.at(next++ % bars.size()), at);
    }
  }

  // The marks share the bar evenly. In a bar of 4 beats, "1 - 5 ." is degree 1 for two beats, then
  // degree 5 for one with strength 0.9, as it stands in the middle. A "-" at the start of a bar
  // prolongs a note from the bar before.
  void steps(const std::string& text, double start) {
    const auto marks = words(text);
    const double step = bar / double(marks.size());
    for (size_t i = 0; i < marks.size(); i++) {
      const double at = start + double(i) * step;
      if (marks[i] == "-" && !result.empty())
        result.back().length += step;
      else if (marks[i] != ".")
        result.push_back({at, step, pitchOf(chordAt(at), std::stoi(marks[i])),
                          i == 0                  ? 1.0
                          : i * 2 == marks.size() ? 0.9
                                                  : 0.78});
    }
  }

  // Spaces don't count, so they can group the marks: 16 marks in 4 beats are a quarter of a beat
  // each. Pitch 60 leaves a tuned sound as its recipe has it.
  void hits(const std::string& text, double start) {
    std::string marks;
    for (const char mark : text)
      if (mark != ' ') marks += mark;
    const double step = bar / double(marks.size());
    for (size_t i = 0; i < marks.size(); i++) {
      const double strength = marks[i] == 'X'   ? 1
                              : marks[i] == 'x' ? 0.65
                              : marks[i] == 'o' ? 0.35
                                                : 0;
      if (strength > 0)
        result.push_back({start + double(i) * step, step, 60, strength});
      else if (marks[i] != '.')
        throw std::runtime_error("\"hits\" are made of X, x, o and .");
    }
  }

  // Plays the whole text again and again until the stretch is full. Notes that would start after
  // its end are dropped, but still counted, so that bar lines in the last round are checked
  // correctly.
  void tune(const std::string& text) {
    const auto marks = words(text);
    for (const Stretch& stretch : stretches)
      for (double at = stretch.from; at < stretch.to - 1e-6;) {
        const double before = at;
        for (const std::string& mark : marks) {
          if (mark == "|") {
            checkBar(at - stretch.from, mark);
            continue;
          }
          // "F#4:1.5" lasts 1.5 beats and has pitch 12 * 4 + 12 + 6 = 66; without a number it
          // lasts one beat. Here "-" is a rest, unlike in "steps".
          const auto parts = split(mark, ':');
          const double length = parts.size() > 1 ? std::stod(parts[1]) : 1;
          if (parts[0] != "-" && at < stretch.to - 1e-6) {
            std::string name = parts[0];
            const int tone = takeTone(name);
            result.push_back({at, length, 12.0 * std::stoi(name) + 12 + tone,
                              std::fmod(at, bar) < 1e-6 ? 1.0 : 0.85});
          }
          at += length;
        }
        // Without any length the position would stay the same and the loop would never end.
        if (at <= before) throw std::runtime_error("\"tune\" is empty");
      }
  }

  void checkBar(double beats, const std::string&) const {
    // The tolerance accepts rounded lengths: three times 0.3333 is only 0.000025 of a 4-beat bar
    // too short.
    if (std::fabs(beats / bar - std::round(beats / bar)) > 1e-4)
      throw std::runtime_error("\"tune\": a bar line stands after " + std::to_string(beats) +
                               " beats");
  }

  // Adding a bar keeps the first notes audible: with a rise of 4 bars, they start at 1/4, and
  // those a bar later at 1/2. Towards the end of the stretch it falls in the same way.
  void fade(double rise) {
    for (Note& note : result)
      for (const Stretch& stretch : stretches)
        if (note.start >= stretch.from - 1e-6 && note.start < stretch.to)
          note.strength *= std::min(
              {1.0, (note.start - stretch.from + bar) / rise, (stretch.to - note.start) / rise});
  }

  const Fields& part;
  const std::vector<Chord>& chords;
  double bar, around;
  std::vector<Stretch> stretches;
  std::vector<Note> result;
};

}  // namespace

// Degrees count from 1 and go on in the next octave: 9 is 2 + 12 = 14. Second, fourth and sixth
// are the same for all kinds of chords.
int Chord::degree(int number) const {
  const int octave = (number - 1) / 7;
  const int tones[] = {0, 2, third, 5, fifth, 9, seventh};
  return tones[(number - 1) % 7] + 12 * octave;
}

// Each word fills one bar, and names joined by commas share it evenly. With 4 beats, "Dm Bb F,C"
// starts at 0, 4, 8 and 10. A "|" is only there for the reader.
std::vector<Chord> readChords(const std::string& text, double beatsPerBar) {
  std::vector<Chord> result;
  double start = 0;
  for (const std::string& bar : words(text)) {
    if (bar == "|") continue;
    const auto names = split(bar, ',');
    for (const std::string& name : names) {
      Chord chord = chordOf(name);
      chord.start = start;
      chord.length = beatsPerBar / double(names.size());
      start += chord.length;
      result.push_back(chord);
    }
  }
  if (result.empty()) throw std::runtime_error("\"chords\" is empty");
  return result;
}

std::vector<Note> readPart(const Fields& part, const std::vector<Chord>& chords,
                           double beatsPerBar) {
  return Part(part, chords, beatsPerBar).notes();
}

}  // namespace bake
