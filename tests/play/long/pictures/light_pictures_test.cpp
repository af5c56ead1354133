// Measures the light in all places, without the interface. No place may be too bright or too dark.
#include <GLES3/gl3.h>

#include "engine/core/date.h"
#include "engine/physics/path.h"
#include "engine/render/light.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "game/combat/difficulty.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/run.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "tests/play/long/pictures/pictures.h"

using engine::Vec2;

namespace {

// One row of the table below. Rows that leave out the difficulty get Normal.
struct World {
  const char* name;
  int month;
  DifficultySettings::Levels difficulty = DifficultySettings::Levels::Normal;
};

const World worlds[] = {{"summer", 6},
                        {"late autumn", 10},
                        {"midwinter", 12},
                        {"nightmare", 6, DifficultySettings::Levels::Nightmare},
                        {"inferno", 6, DifficultySettings::Levels::Inferno}};

// Adds up what each light gives at a point, with no regard to walls. A light gives its full
// intensity at its centre, 1 - 0.5 * 0.5 = 75 percent of it at half its radius, and nothing from
// the radius on.
float lightAt(Vec2 at) {
  float sum = 0;
  for (const auto& light : engine::findAll<engine::Light>()) {
    const float away = distance(at, Vec2(light->object().position())) / light->radius;
    if (away < 1) sum += light->intensity * (1 - away * away);
  }
  return sum;
}

// Returns the place of arrival, and the brightest and darkest places that heroes would visit.
std::vector<Vec2> sights(Character& hero) {
  std::vector<Vec2> all{hero.object().position()};
  for (const auto& mob : engine::findAll<Mob>()) all.push_back(mob->object().position());
  for (const auto& light : engine::findAll<engine::Light>()) {
    // Heroes stand in front of a light rather than on it, so the spot is 0.8 lower. Giving the
    // same point twice asks only whether that point is clear.
    const Vec2 before = Vec2(light->object().position()) - Vec2{0, 0.8f};
    if (engine::PathGrid::Instance->isClear(before, before)) all.push_back(before);
  }
  // The hero's own light moves with him, so it must not count towards the place where he stands
  // now. It is switched on again before the pictures.
  hero.get<engine::Light>()->setEnabled(false);
  // Compares the places by their light. The list holds at least the place of arrival, so both
  // results exist; if it is the only place, it is returned three times.
  const auto [darkest, brightest] = std::ranges::minmax_element(all, {}, lightAt);
  hero.get<engine::Light>()->setEnabled(true);
  return {all[0], *brightest, *darkest};
}

}  // namespace

class PicturesOfLight : public Pictures, public testing::WithParamInterface<World> {
 protected:
  // Hides the interface, draws, and counts the pixels that are nearly white or nearly black.
  void measure(const std::string& name, bool isFirst) {
    std::vector<engine::Ref<engine::Canvas>> screens = engine::findAll<engine::Canvas>();
    std::erase_if(screens, [](const auto& c) { return c->space != engine::Canvas::Space::Screen; });
    // The list is kept so that the same canvases can be switched on again after the pixels are
    // read.
    for (const auto& canvas : screens) canvas->setEnabled(false);
    game.draws = true;
    game.frame();
    game.frame();
    game.draws = false;
    const engine::Int2 size{screen.options.width, screen.options.height};
    std::vector<std::uint8_t> pixels(std::size_t(size.x * size.y) * 4);
    // The screen still has the last picture.
    glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (const auto& canvas : screens) canvas->setEnabled(true);

    int white = 0, black = 0;
    for (std::size_t i = 0; i < pixels.size(); i += 4) {
      // Weighs the colours by how bright they look, on a scale from 0 to 255. A pixel of 250, 240,
      // 200 gives 74.75 + 140.88 + 22.8 = 238.43, which is not yet white.
      const double bright = 0.299 * pixels[i] + 0.587 * pixels[i + 1] + 0.114 * pixels[i + 2];
      white += bright > 240;
      black += bright < 24;
    }
    // Of 1280 x 720 = 921600 pixels, 9216 white ones are exactly 1 percent and already fail, while
    // exactly 40 percent of black still passes.
    const double percent = 100. / (size.x * size.y);
    std::printf("%6.2f %6.1f  %s\n", white * percent, black * percent, name.c_str());
    EXPECT_LT(white * percent, 1) << name;
    EXPECT_LE(black * percent, 40) << name;
    // Saves the first place of every scene, and otherwise only places that break a limit. The
    // limits here must match the two expectations above.
    if (isFirst || white * percent >= 1 || black * percent > 40)
      game.screenshot("pictures/light/" + name + ".png");
  }
};

INSTANTIATE_TEST_SUITE_P(All, PicturesOfLight, testing::ValuesIn(worlds));

TEST_P(PicturesOfLight, neitherBurnNorDrown) {
  const auto [world, month, difficulty] = GetParam();
  std::filesystem::create_directories("pictures/light");
  // The day is always the 30th, so a world's month must have that many days.
  engine::Date::pretend(engine::Date::of(2030, month, 30, 12));
  SettingsManager::StaticResetAllSettings();
  FileBasedPrefs::SetInt("helloWorld", 1);
  FileBasedPrefs::SetInt(keys::difficulty, int(difficulty));
  std::vector<std::string> scenes{"Base", "characters"};
  // Every entry in these two folders is taken as a scene. The iterator gives them in no fixed
  // order, hence the sort.
  for (const char* folder : {"floors", "detours"})
    for (const auto& file :
         std::filesystem::directory_iterator(std::string("content/scenes/") + folder))
      scenes.push_back(file.path().stem());
  std::ranges::sort(scenes);

  std::printf("%% white, %% near black\n");
  for (const std::string& scene : scenes) {
    engine::scenes::load(scene);
    game.run(3);
    // The brackets make a string first, since world is a plain pointer and can't be added to a
    // literal.
    const std::string name = world + (" " + scene);
    // A scene without a GameManager has no hero to move around, so it is measured once, as it is.
    if (!GameManager::Instance) {
      measure(name, true);
      continue;
    }
    const auto hero = GameManager::localHero();
    hero->Immortal = true;
    int count = 0;
    for (const Vec2 at : sights(*hero)) {
      hero->object().position(at);
      // The first place is where the hero already stands. After each later move the game gets half
      // a second to catch up.
      if (count) game.run(0.5);
      ++count;
      measure(name + " " + std::to_string(count), count == 1);
    }
  }
  // Ends the pretended date, which would otherwise last into later tests of the same process.
  engine::Date::pretend({});
}
