/*
 * Plays long journeys and checks how far they lead. The first test lets two classes fight with
 * what they find and reports each duel with the slime. The other two bless the player in every
 * look, so that they test the way and not the fight, and let Road note the places passed. A look
 * callback runs during the journey and gathers what is checked after play returns.
 */
#include "tests/play/runs/road.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/scene/game.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "tests/play/runs/journey.h"
#include "tests/together.h"

namespace {

// The result of the fight with the slime.
struct Duel {
  // Counts only the looks during the fight; health, damage and phases are gathered in the same
  // ones.
  int frames = 0;
  float health = 0, damage = 0, lowest = 1;
  std::set<BossAI_Slime::BOSS_SLIME_PHASES> phases;

  void look(Character& hero) {
    const auto slime = engine::findFirst<BossAI_Slime>();
    // Nothing counts before the fight starts or after the slime's death.
    if (!slime || !slime->FightStarted || !slime->_creature->alive) return;
    // The hero's strength is noted once, at the first look of the fight, as frames is still 0
    // there.
    if (frames++ == 0) health = hero.HP_max(), damage = float(hero.DamageFull());
    // A share of full health: 30 of 120 HP gives 0.25, shown as 25 %.
    lowest = std::min(lowest, hero.HP / hero.HP_max());
    phases.insert(slime->BossPhase);
  }
  std::string text() const {
    // At 60 frames a second, whole seconds are shown: 150 frames give 2 s.
    return fmt::format("; with {:.0f} HP and {:.0f} damage: {} s, {} phases, down to {:.0f} %",
                       health, damage, frames / 60, phases.size(), 100 * lowest);
  }
};

}  // namespace

// The heroes only have what they find on the way.
TEST(Road, takesEitherHeroPastTheSlime) {
  constexpr int seeds = 3;
  // Each seed is played by both classes: i = 3 gives seed 3 / 2 + 1 = 2 and class 1.
  const auto ends = doTogether(2 * seeds, 600, [](int i) {
    Duel duel;
    const auto end = Journey{
        .seed = std::uint64_t(i / 2 + 1),
        .hero = CharacterClasses(i % 2),
        .lastFloor = 6,
        .minutes = 45,
        .draws = false,
        .look = [&](const Player& player, long) {
          duel.look(*player.hero());
        }}.play();
    return end.text() + duel.text();
  });
  int passed[2] = {};
  for (int i = 0; i < 2 * seeds; ++i) {
    const std::string& end = ends[std::size_t(i)];
    std::printf("%s, seed %d: %s\n", i % 2 ? "archer" : "warrior", i / 2 + 1, end.c_str());
    // Dying is a valid end here, but any other end, such as running out of time, fails.
    EXPECT_TRUE(end.starts_with("reached") || end.starts_with("died"));
    passed[i % 2] += end.starts_with("reached");
  }
  // Each class needs just one success in three seeds, since luck decides what is found.
  EXPECT_GT(passed[0], 0);
  EXPECT_GT(passed[1], 0);
}

TEST(Road, leadsOnThroughThePrison) {
  Road road;
  const auto look = [&](const Player& player, long) {
    Road::bless(player);
    road.look();
  };
  const auto end = Journey{.lastFloor = 13, .patience = 0, .look = look}.play();
  EXPECT_EQ(end.faults, std::vector<std::string>{});
  // Only the lairs are compared, so floors and stops between them may change freely.
  std::erase_if(road.places, [](const std::string& place) { return !place.ends_with("Boss"); });
  EXPECT_EQ(road.places, (std::vector<std::string>{"floor_catacombsBoss", "floor_prisonBoss"}));
}

// After the paladin come the borderlands. The story ends there, but the way goes on.
TEST(Road, leadsFromTheGardenPastThePaladinToTheEndOfTheStory) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 1});
  Road road;
  int deepest = 0;
  const auto look = [&](const Player& player, long) {
    Road::bless(player);
    road.look();
    GameManager& run = *GameManager::Instance;
    if (run.location == Locations::ruins) deepest = std::max(deepest, run.curDungLvl);
    // Jumps from the first level of a story dungeon to the fifth, so the lair comes sooner.
    // Endless dungeons and arenas keep their levels.
    if (!GameManager::isEndless() && !run.BossArena && run.curDungLvl == 1) run.curDungLvl = 5;
  };
  const auto end =
      Journey{.place = "waterDung", .lastFloor = 4, .minutes = 12, .patience = 0, .look = look}
          .play(game);
  EXPECT_EQ(end.faults, std::vector<std::string>{});
  // Cuts off what follows the fourth place. If fewer were seen, empty names fill the gap and the
  // comparison fails.
  road.places.resize(4);
  EXPECT_EQ(road.places, (std::vector<std::string>{"floor_waterDung", "floor_waterDungBoss",
                                                   "_shop", "floor_ruins"}));
  // Going deeper than level 6 of the ruins shows that the way goes on.
  EXPECT_GT(deepest, 6);
  for (const char* key : {keys::ruinsEndless, "campaignComplete", "altarOfLight"})
    EXPECT_EQ(FileBasedPrefs::GetInt(key), 1) << key;
}
