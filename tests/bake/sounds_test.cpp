#include <gmock/gmock.h>

#include <filesystem>
#include <mutex>

#include "tools/bake/cache.h"
#include "tools/bake/jobs.h"
#include "tools/bake/sound/audio.h"
#include "tools/bake/sound/music.h"

using namespace bake;
using testing::StartsWith;

namespace {

// The frequency of a wave, measured in its middle.
double pitchOf(const Wave& wave) {
  const size_t start = wave.size() / 3, window = 4000;
  double best = 0;
  size_t found = 1;
  for (size_t shift = 20; shift < 900; shift++) {
    double sum = 0;
    for (size_t i = start; i < start + window; i++) sum += double(wave[i]) * wave[i + shift];
    if (sum > best * 1.01) {
      best = sum;
      found = shift;
    }
  }
  return double(sampleRate) / double(found);
}

bool repeats(const std::string& name) {
  return name.starts_with("music_") || name.starts_with("ambience_") || name.ends_with("_loop") ||
         name == "saw";
}

// The share of the energy that a phone's speaker can play.
double shareAbove300Hz(const Wave& wave) {
  Filter lows;
  lows.tune(300, 0.707);
  double high = 0, all = 0;
  for (const float sample : wave) {
    const double heard = lows(sample, Filter::Kind::high);
    high += heard * heard;
    all += double(sample) * sample;
  }
  return high / all;
}

// Returns what is wrong with a finished sound; empty if nothing is.
std::string faultOf(const std::string& name, const Audio& audio) {
  if (peak(audio) >= 0.99f) return "clips";
  if (const double loud = loudness(audio); loud < -42 || loud > -9)
    return "has a loudness of " + std::to_string(loud) + " dB";
  if (name.starts_with("music_") && shareAbove300Hz(audio.channels[0]) < 0.5)
    return "lies too deep for a small speaker";
  for (const Wave& wave : audio.channels) {
    const float first = std::fabs(wave.front()), last = std::fabs(wave.back());
    float steepest = 0;  // largest step between two samples near the end
    for (size_t i = wave.size() - std::min(wave.size() - 1, samples(0.5)); i < wave.size(); i++)
      steepest = std::max(steepest, std::fabs(wave[i] - wave[i - 1]));
    if (repeats(name) && std::fabs(wave.front() - wave.back()) > steepest + 0.001f)
      return "has a seam";
    if (!repeats(name) && (first > 0.15f || last > 0.003f)) return "clicks at an end";
  }
  return "";
}

}  // namespace

// Checks all sounds of the game, as the build made them.
TEST(Sounds, areHeardAndNeitherClipNorClick) {
  std::vector<std::filesystem::path> files;
  for (const auto& file : std::filesystem::directory_iterator("baked/sounds"))
    files.push_back(file.path());
  ASSERT_FALSE(files.empty());
  std::mutex reporting;
  inParallel(files.size(), 8, [&](size_t i) {
    const std::string fault = faultOf(files[i].stem(), readOgg(readFile(files[i])));
    const std::lock_guard lock(reporting);
    EXPECT_EQ(fault, "") << files[i];
  });
}

TEST(Music, playsTheNotesThatAreWritten) {
  const struct {
    const char *part, *instrument;
    double pitch;
  } cases[] = {
      {R"("tune": "A3:4")", R"("plucked": 0.5, "sustain": 9, "hold": 3)", 220},
      {R"("tune": "Bb4:4")", R"("tone": "triangle", "held": true)", 466.16},
      {R"("hold": "3", "around": 60)", R"("tone": "triangle", "held": true)", 261.63},  // Am's root
      {R"("steps": "8", "around": 45)", R"("tone": "triangle", "held": true)", 220},
  };
  for (const auto& [part, instrument, pitch] : cases) {
    const Audio audio = compose(Fields(
        std::string(R"({"tempo": 120, "chords": "Am", "level": -18, "parts": [{)") + part +
        R"(, "sound": {"tuned": true, "layers": [{"pitch": 261.63, )" + instrument + "}]}}]}"));
    EXPECT_NEAR(pitchOf(audio.channels[0]), pitch, pitch * 0.025) << part;
  }
}
