/*
 * Plays generated tones and one piece of music and measures what is heard. Tests start sounds on a
 * SoundSource, move on in steps of 0.02 s and compare audio::loudness() or the source's time.
 * hear() itself runs a step, so every call uses up 0.02 s of the sound, and the number of calls
 * decides whether a tone still plays.
 */
#include "engine/assets/resources.h"
#include "engine/audio/sound.h"
#include "engine/scene/scene_object.h"
#include "support.h"

using namespace engine;

namespace {

Ref<Sound> tone(double seconds) {
  // At 44100 samples a second, 0.1 s gives 4410 samples. The peak of 8000 is about a quarter of
  // the full range.
  std::vector<std::int16_t> samples(std::size_t(seconds * 44100));
  for (std::size_t i = 0; i < samples.size(); ++i)
    samples[i] = std::int16_t(8000 * std::sin(double(i) * 0.1));
  return makeSound(std::move(samples));
}

class AudioTest : public DevicesTest {
 protected:
  Ref<SoundSource> makeSource() { return &createObject("source")->add<SoundSource>(); }
  float hear() {
    frames();
    return audio::loudness();
  }
};

}  // namespace

TEST_F(AudioTest, aBlowIsHeardInTheStepInWhichItLandsUntilItsEnd) {
  Ref<SoundSource> source = makeSource();
  Ref<Sound> blow = tone(0.1);
  EXPECT_FLOAT_EQ(blow->length(), 0.1f);
  EXPECT_EQ(hear(), 0);

  source->playOnce(blow);
  EXPECT_TRUE(source->isPlaying());
  float loud = hear();
  EXPECT_GT(loud, 0.1f);
  EXPECT_EQ(audio::startedSounds(), std::vector{blow});
  // With the first one, these are the five steps that 0.1 s fills; the sixth must be silent.
  for (int step = 2; step <= 5; ++step) EXPECT_NEAR(hear(), loud, 0.02) << step;
  EXPECT_TRUE(audio::startedSounds().empty());
  frames();
  EXPECT_FALSE(source->isPlaying());
  EXPECT_EQ(hear(), 0);

  source->volume = 0.5f;
  // The volumes of source and call multiply: 0.5 * 0.5 = 1/4.
  source->playOnce(blow, 0.5f);
  EXPECT_NEAR(hear(), loud / 4, 0.01);
  source->volume = 1;
  frames();
  EXPECT_NEAR(hear(), loud / 2, 0.01) << "the volume may change meanwhile";
  audio::volume(0);
  frames();
  // This is the fifth step of the blow, so the silence comes from the volume and not from the end
  // of the sound.
  EXPECT_NEAR(hear(), 0, 0.001);
}

TEST_F(AudioTest, layeredSoundsLeaveTheClipAlone) {
  Ref<SoundSource> source = makeSource();
  source->clip = tone(0.2);
  source->loop = true;
  source->play();
  source->playOnce(tone(0.1));
  // 0.44 s are two rounds of 0.2 s and 0.04 s. The layered tone must not shift this time.
  frames(22);
  EXPECT_TRUE(source->isPlaying()) << "in a loop";
  EXPECT_NEAR(source->time(), 0.04, 0.001);

  source->pause();
  frames(2);
  EXPECT_EQ(audio::loudness(), 0);
  EXPECT_FALSE(source->isPlaying());
  source->resume();
  EXPECT_GT(hear(), 0.1f);

  // More sounds than a device can play: layered ones are dropped, but the clip continues.
  for (int i = 0; i < 100; ++i) source->playOnce(tone(0.1));
  frames(10);
  EXPECT_TRUE(source->isPlaying());
  source->object().setActive(false);
  EXPECT_FALSE(source->isPlaying());
  source->play();
  EXPECT_FALSE(source->isPlaying()) << "while it is switched off";
  EXPECT_EQ(hear(), 0);
}

TEST_F(AudioTest, aMissingSoundIsSilent) {
  Ref<SoundSource> source = makeSource();
  source->play();
  source->playOnce({});
  source->playOnce(makeAsset<Sound>());
  EXPECT_FALSE(source->isPlaying());
  // The empty calls before must leave the source usable.
  source->playOnce(tone(1));
  EXPECT_GT(hear(), 0);
  destroy(Ref<SceneObject>(&source->object()));
  EXPECT_EQ(hear(), 0);
}

TEST_F(AudioTest, musicGoesOnWithoutAGap) {
  // The old game has to end before another is made with the baked files.
  game.reset();
  game.emplace(
      GameOptions{.baked = besideProgram("baked"), .headless = true, .frameSeconds = 0.02});
  game->draws = true;  // otherwise, the file is not read
  Ref<SoundSource> source = makeSource();
  source->clip = resources::find<Sound>("sounds/music_dungeon_1");
  ASSERT_TRUE(source->clip);
  float length = source->clip->length();
  ASSERT_GT(length, 30);

  source->play();
  for (int step = 1; step <= 500; ++step) {
    frames();
    ASSERT_NEAR(source->time(), float(step) * 0.02f, 0.001);
  }
  // 0.1 s before the end, ten steps of 0.02 s lead 0.1 s beyond it.
  source->time(length - 0.1f);
  source->loop = true;
  frames(10);
  EXPECT_NEAR(source->time(), 0.1, 0.01) << "from its start again";
  source->loop = false;
  source->time(length - 0.1f);
  frames(10);
  EXPECT_FALSE(source->isPlaying());
}
