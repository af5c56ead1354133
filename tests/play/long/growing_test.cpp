// How much stronger a beginner gets by spending what runs bring, measured by fights with the Slime
// King, who grows, too. With FULL=1, all those runs are really played.
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/assets/resources.h"
#include "engine/core/types/enums.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/items/items_data_base.h"
#include "game/monsters/bosses/boss_slime.h"
#include "tests/amount.h"
#include "tests/play/player/player.h"
#include "tests/play/runs/errands.h"
#include "tests/play/runs/journey.h"
#include "tests/start.h"
#include "tests/together.h"
#include "tests/visitor.h"

using Prefs = FileBasedPrefs;

namespace {

constexpr int classes = 6;

// What this many runs bring, according to the played ones. In those, the boss is beaten once, and
// later runs go to other lands. Here, some return to him.
constexpr struct Stage {
  int raids, gold, points, victories;
} stages[] = {{0, 0, 0, 0}, {5, 17000, 20, 1}, {15, 90000, 100, 5}, {30, 220000, 240, 8}};

// Goes from the fortress to the boss with the current progress. Returns whether the hero wins.
bool beatsSlime(engine::Game& game, CharacterClasses hero, Style style) {
  beginRaid({.hero = hero, .place = "catacombs", .prepare = [&] { errands::equip(hero); }});
  if (!arrivesAt("floor_catacombs")) return false;
  GameManager::Instance->curDungLvl = 5;
  engine::findFirst<UO_Stairs>()->goDown();
  if (!arrivesAt("floor_catacombsBoss")) return false;
  const auto slime = engine::findFirst<BossAI_Slime>();
  Player player;
  player.style = style;
  for (int frame = 0;
       frame < 300 * 60 && slime->_creature->alive && player.hero() && player.hero()->alive;
       ++frame) {
    player.play();
    game.frame();
  }
  return !slime->_creature->alive;
}

// Each try starts from the same state of the fortress, and doesn't change it.
int victories(engine::Game& game, CharacterClasses hero, Style style, int tries) {
  int won = 0;
  for (int i = 1; i <= tries; ++i) {
    std::fflush(nullptr);
    const int child = fork();
    if (child == 0) {
      game.reseed(std::uint64_t(1000 + i));
      _exit(beatsSlime(game, hero, style) ? 0 : 1);
    }
    int status = 0;
    waitpid(child, &status, 0);
    won += WIFEXITED(status) && WEXITSTATUS(status) == 0;
  }
  return won;
}

void begin(engine::Game& game, CharacterClasses hero) {
  Prefs::SetInt("helloWorld", 1);  // the greeting was shown
  startNewGame();
  Prefs::SetInt(errands::houseOf(hero), 1);
}

// Sets the progress of a player after this many runs.
void imagineRaids(CharacterClasses hero, const Stage& stage) {
  constexpr int evenings = 5;
  Prefs::SetInt(keys::curPoints + std::to_string(int(hero)), stage.points);
  Prefs::SetInt("SlimeBoss", 1 + stage.victories);
  for (const auto& item : engine::resources::find<ItemsDataBase>("ItemsDB")->defaultItems)
    Prefs::SetInt(item->Name, 1);  // the smith has shown them
  for (int evening = 0; evening < evenings && stage.gold > 0; ++evening) {
    Prefs::SetInt(keys::money, Prefs::GetInt(keys::money) + stage.gold / evenings);
    errands::build(hero);
  }
}

// Returns a row of the table for each stage.
std::string playRaids(CharacterClasses hero, std::uint64_t seed, int tries) {
  constexpr const char* places[] = {"catacombs",   "cryptEndless", "prison",
                                    "tombEndless", "waterDung",    "ruins"};
  constexpr const char* bosses[] = {"SlimeBoss", "GhostBoss", "PaladinBoss"};
  const auto count = [](const auto& keys, int from) {
    return std::ranges::count_if(keys, [&](const char* key) { return Prefs::GetInt(key) >= from; });
  };
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = seed});
  begin(game, hero);
  std::string rows;
  double hours = 0;
  int earned = 0, raid = 0;
  for (const Stage& stage : stages) {
    std::map<std::string, int> ends;  // number of runs by the scene in which they ended
    for (; raid < stage.raids; ++raid) {
      game.reseed(100 * seed + std::uint64_t(raid));  // new floors
      const int gold = Prefs::GetInt(keys::money);
      hours += Journey{.seed = seed,
                       .hero = hero,
                       .isNew = true,
                       .style = styles::beginner,
                       .lastFloor = 12,
                       .endsRun = true,
                       .draws = false,
                       .prepare = [&] { errands::equip(hero); }}
                   .play(game)
                   .minutes /
               60;
      Visitor(Visitor::With::Mouse).use("ButLeave");
      if (!arrivesAt("Base")) return rows + "never came home";
      ++ends[Prefs::GetString(keys::loc, "")];
      earned += Prefs::GetInt(keys::money) - gold;
      errands::build(hero);
    }
    std::string lands;
    for (const auto& [land, raids] : ends) lands += fmt::format("{} {} ", land, raids);
    const std::string row =
        fmt::format("| {} | {} | {:.1f} | {} | {} | {} | {}| {} | {} of {} |\n",
                    engine::enumName(hero), raid, hours, earned, count(places, 1), count(bosses, 2),
                    lands, std::max(Prefs::GetInt("SlimeBoss"), 1),
                    victories(game, hero, styles::beginner, tries), tries);
    std::fputs(row.c_str(), stderr);  // shows the progress, because the test takes half an hour
    rows += row;
  }
  return rows;
}

}  // namespace

TEST(Growing, carriesABeginnerPastTheSlimeKingAndNobodyWhoOnlyStrikes) {
  constexpr int tries = 4, count = int(std::size(stages)) * classes;
  const auto results = doTogether(2 * count, 600, [&](int i) {
    const auto hero = CharacterClasses(i % classes);
    const Stage& stage = stages[i % count / classes];
    engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 1});
    begin(game, hero);
    imagineRaids(hero, stage);
    return std::to_string(
        victories(game, hero, i < count ? styles::beginner : styles::masher, tries));
  });
  float won[2][std::size(stages)] = {};  // share of all fights
  for (int i = 0; i < 2 * count; ++i) {
    ASSERT_EQ(results[std::size_t(i)].size(), 1) << results[std::size_t(i)];
    const int stage = i % count / classes, victories = results[std::size_t(i)][0] - '0';
    won[i / count][stage] += float(victories) / (tries * classes);
    std::printf("%s after %d raids, %s: %d of %d\n",
                std::string(engine::enumName(CharacterClasses(i % classes))).c_str(),
                stages[stage].raids, i < count ? "beginner" : "holding the button", victories,
                tries);
  }
  EXPECT_LE(won[0][0], 0.1f);
  EXPECT_GE(won[0][1], 0.08f);
  EXPECT_LE(won[0][1], 0.75f);  // the purchases from one run must not be enough
  EXPECT_GE(won[0][2], 0.5f);
  EXPECT_GE(won[0][3], 0.8f);
  for (const float held : won[1]) EXPECT_LE(held, 0.25f);
}

TEST(Growing, isSeenInThirtyRaids) {
  if (amount(0, 1) == 0) GTEST_SKIP() << "plays for half an hour, with FULL=1";
  const auto results = doTogether(classes, 7200, [](int i) {
    return playRaids(CharacterClasses(i), std::uint64_t(i + 1), 10);
  });
  std::printf(
      "| hero | raids | hours | gold | places | bosses | ended in | slime's level | beaten |\n"
      "|-|-|-|-|-|-|-|-|-|\n");
  for (const std::string& rows : results) std::printf("%s", rows.c_str());
}
