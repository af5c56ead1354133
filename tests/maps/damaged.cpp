/*
 * Feeds randomly altered map texts to the game and checks that it keeps running. playDamagedMaps()
 * takes one stored map, damagedMap() replaces up to 30 values in a copy of it with what
 * valueLike() picks, and the result reaches the custom map scene through the prefs. The damage
 * follows from the seed, which is printed on a failure so that the same text can be made again.
 */
#include "tests/maps/damaged.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/prefs.h"
#include "game/maps/play.h"

// Most replacements keep the type of the value, or the file would be refused at once.
static const char* valueLike(char first, engine::Random& dice) {
  static const std::vector<const char*> numbers = {"-2147483648", "2147483647", "0", "-1", "255"};
  static const std::vector<const char*> texts = {"\"Run/Controller\"", "\"Mobs/Rat\"", "\"\"",
                                                 "\"../x\"", "\"Traps/TrapSpikes\""};
  if (dice.percentChance(2)) return "[1e30";
  if (first == '"') return dice.pick(texts);
  if (first == 't' || first == 'f') return dice.percentChance(50) ? "true" : "false";
  // Null makes damagedMap() leave the start of an array or object alone; replacing it up to the
  // next comma would unbalance the brackets.
  return first == '[' || first == '{' ? nullptr : dice.pick(numbers);
}

static std::string damagedMap(const std::string& whole, std::uint64_t seed) {
  engine::Random dice(seed);
  std::string text = whole;
  // What stands before the list of objects stays whole.
  const int start = int(whole.find("\"objects\": ["));
  for (int changes = dice.range(1, 30); changes > 0; --changes) {
    const std::size_t from = text.find(": ", std::size_t(dice.range(start, int(text.size()))));
    const std::size_t to = text.find_first_of(",}\n", from);
    // If no ": " follows the chosen position, `from` is npos, the second search fails too, and
    // this change is skipped.
    if (to == std::string::npos) continue;
    if (const char* value = valueLike(text[from + 2], dice))
      text.replace(from + 2, to - from - 2, value);
  }
  return text;
}

void playDamagedMaps(engine::Game& game, std::uint64_t first, std::uint64_t last) {
  const std::string whole = engine::resources::find<engine::TextAsset>("Maps/FloodedWell")->text;
  int played = 0;
  for (std::uint64_t seed = first; seed <= last; ++seed) {
    FileBasedPrefs::SetString(keys::customMapDATA, damagedMap(whole, seed));
    engine::scenes::load("CUSTOM_MAP");
    for (int i = 0; i < 15; ++i) game.frame();
    // Without this count the test would also pass if no damaged text ever led to a running map.
    played += bool(CustomMapManager::Current());
    EXPECT_EQ(engine::findAll<GameManager>(engine::SceneObject::Inactive::Include).size(), 1u)
        << seed;
  }
  EXPECT_GT(played, 0);
}
