// Each class against each boss, with care, and by only holding a button: `./test --long Trials`.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <map>

#include "engine/animation/animator.h"
#include "engine/core/types/enums.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "tests/amount.h"
#include "tests/play/runs/boss_cases.h"
#include "tests/play/runs/saved_run.h"
#include "tests/together.h"

namespace {

constexpr int classes = 6;
constexpr struct {
  const char* how;
  Style style;
} players[] = {{"with care", styles::veteran}, {"holding the button", styles::masher}};
// Player i is class i % 6 with style i / 6, so player 8 is class 2, holding the button.
constexpr int all = int(std::size(players)) * classes;

// Sums over all fights of one class and style against one boss. They are divided by the number of
// fights only when they are reported.
struct Trial {
  int fights = 0, victories = 0;
  float left = 0;  // the boss's remaining health, in all fights
  double minutes = 0;
  std::map<std::string, float> costs;  // health lost during each of the boss's moves

  // If there is more than one exception, it may be chance, so more fights are needed.
  bool isClear(const Style& style) const {
    // The exception is a defeat for a careful style and a victory for the other. Of 4 careful
    // fights, 3 victories are clear, but 2 are not.
    return (style.isCareful ? fights - victories : victories) <= 1;
  }
};

Trial fight(const BossCase& c, CharacterClasses hero, Style style) {
  const int few = amount(4, 16), many = 16;
  Trial trial;
  // The result is judged only once, after the first few fights. If it isn't clear then, all 16 are
  // fought, so the series can't stop at a moment that happens to look good.
  while (trial.fights < few ||
         (trial.fights < many && !(trial.fights == few && trial.isClear(style)))) {
    // The seeds are 1, 2, 3 and so on for each class and style, so all of them meet the same
    // series of games.
    const auto seed = std::uint64_t(++trial.fights);
    engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = seed});
    Arena arena = enter(game, c, hero);
    arena.player.style = style;
    float health = arena.player.hero()->HP;
    arena.fight([&] {
      trial.minutes += 1. / 3600;
      const float now = arena.player.hero()->HP;
      // A loss of health is charged to the state that the boss's animator is in at that moment.
      // Healing is not counted, but it raises the health that the next loss is measured from.
      if (now < health) trial.costs[arena.boss->get<engine::Animator>()->state()] += health - now;
      health = now;
    });
    const Creature& boss = *arena.boss->_creature;
    // Only a dead boss is a victory. If the fight ends in any other way, the share of health that
    // the boss has left is added up.
    trial.victories += !boss.alive;
    if (boss.alive) trial.left += boss.HP / boss.HP_max();
  }
  return trial;
}

class Trials : public testing::TestWithParam<BossCase> {};

}  // namespace

// GoogleTest accepts only letters, digits and underscores in these names, and no name twice, so
// the bosses' names must keep to that.
INSTANTIATE_TEST_SUITE_P(Of, Trials, testing::ValuesIn(bossCases),
                         [](const auto& c) { return std::string(c.param.boss); });

TEST_P(Trials, areNoWallForAnyClassAndNotWonByAHeldButton) {
  // Each result comes back as text: victories, fights, the boss's remaining health and minutes,
  // the last two per fight. The health lost to each move follows after commas, as in "13 16 0.05
  // 1.8, bite 23".
  const auto results = doTogether(all, 1800, [](int i) {
    const Trial trial =
        fight(GetParam(), CharacterClasses(i % classes), players[i / classes].style);
    const float fights = float(trial.fights);
    std::string text = fmt::format("{} {} {:.2f} {:.1f}", trial.victories, trial.fights,
                                   trial.left / fights, trial.minutes / fights);
    for (const auto& [move, cost] : trial.costs)
      text += fmt::format(", {} {:.0f}", move, cost / fights);
    return text;
  });
  // The first six entries are the careful players, the next six those who hold the button, both in
  // the order of the classes.
  float won[all] = {};  // share of fights
  for (int i = 0; i < all; ++i) {
    const std::string& result = results[std::size_t(i)];
    int victories = 0, fights = 0;
    float left = 0, minutes = 0;
    // A text that doesn't start with the four numbers is no result, so the test stops and shows
    // it.
    ASSERT_EQ(std::sscanf(result.c_str(), "%d %d %f %f", &victories, &fights, &left, &minutes), 4)
        << result;
    won[i] = float(victories) / float(fights);
    // The costs start at the first comma. Without one, find returns a position beyond the end,
    // where substr would throw, so it is limited to the size.
    std::printf("%s, %s %s: %d of %d won, %.0f%% left, %.1f min%s\n", GetParam().boss,
                std::string(engine::enumName(CharacterClasses(i % classes))).c_str(),
                players[i / classes].how, victories, fights, left * 100, minutes,
                result.substr(std::min(result.find(','), result.size())).c_str());
  }
  for (int hero = 0; hero < classes; ++hero) {
    const auto name = engine::enumName(CharacterClasses(hero));
    // Half of the fights are enough with care, such as 8 of 16. With a held button, 4 of 16 are
    // still allowed and 5 are too many.
    EXPECT_GE(won[hero], 0.5f) << "a wall for " << name;
    EXPECT_LE(won[hero + classes], 0.25f) << "falls to the held button of " << name;
  }
}

namespace {

// The hero's strength is given for a class with 80 health and 6 damage. The others are scaled by
// the same factor, so the classes keep their differences.
struct Siege {
  const char *name, *scene, *road;  // road: the ambush on the way; null: none
  int floor;
  Arena::Strength hero;
};
constexpr Siege sieges[] = {{"ambush", "floor_prison", "_ambush", 6, {95, 11.5f}},
                            {"ambush2", "floor_prison", "_ambush2", 6, {95, 11.5f}},
                            {"ambush3", "floor_prison", "_ambush3", 6, {95, 11.5f}},
                            {"bridge", "floor_prison", "_ambush4_bridge", 6, {95, 11.5f}},
                            {"garden5", "floor_waterDung", nullptr, 5, {110, 14}},
                            {"garden6", "floor_waterDung", nullptr, 6, {110, 14}}};

// Returns whether the hero gets through.
bool survives(const Siege& siege, std::uint64_t seed, CharacterClasses heroClass, Style style) {
  SavedRun saved(seed);
  saved.prepare = [&] { FileBasedPrefs::SetInt(keys::curChar, int(heroClass)); };
  saved.begin(siege.scene, siege.floor);
  if (siege.road) {
    Fading::LoadScene(siege.road, false, true, false);
    FileBasedPrefs::SetString(keys::prevLocation, siege.scene);
    saved.arrive();
  }
  Player player;
  player.style = style;
  Character& hero = *GameManager::localHero();
  // With 95 for the siege, a hero of 100 health gets 118.75. The damage below grows in the same
  // way, by 11.5 / 6.
  hero.HP = hero.hpMax = siege.hero.health * hero.hpMax / 80;
  hero.attackDamage *= siege.hero.damage / 6;
  const auto place = GameManager::Instance;
  // At most 12 minutes of game time. A hero who is still alive after that has got through as well.
  for (int frame = 0; frame < 12 * 3600; ++frame) {
    player.play();
    saved.game->frame();
    // A new GameManager means that he has left for the next scene. This is checked before the
    // hero, because the old one may have gone together with the old place.
    if (!place || GameManager::Instance != place) return true;
    if (!player.hero() || !player.hero()->alive) return false;
  }
  return true;
}

}  // namespace

// Some fights are won by luck, so a single place may be slightly above the limit.
TEST(Sieges, areSurvivedWithCareAndNotByAHeldButton) {
  // A multiple of six, so that all classes try equally often. The second half repeats the classes
  // and seeds of the first with the other style.
  const int tries = classes * amount(6, 12);
  int allHeld = 0;
  for (const Siege& siege : sieges) {
    const auto results = doTogether(2 * tries, 1800, [&](int i) {
      const Style style = i < tries ? styles::veteran : styles::masher;
      const bool won = survives(siege, std::uint64_t(i % tries / classes + 1),
                                CharacterClasses(i % classes), style);
      return std::string(won ? "1" : "0");
    });
    std::string all;
    for (const std::string& result : results) all += result.size() == 1 ? result : "?" + result;
    const auto careful = int(std::count(all.begin(), all.begin() + tries, '1')),
               held = int(std::count(all.begin() + tries, all.end(), '1'));
    std::printf("%s: %s, %d of %d with care, %d holding the button\n", siege.name, all.c_str(),
                careful, tries, held);
    // With 36 tries, at least 18 must succeed with care and at most 14 with a held button. Over
    // all six sieges the limit is stricter: 54 of 216, a quarter instead of two fifths.
    EXPECT_GE(careful, tries / 2) << siege.name;
    EXPECT_LE(held, tries * 2 / 5) << siege.name;
    allHeld += held;
  }
  EXPECT_LE(allHeld, int(std::size(sieges)) * tries / 4);
}
