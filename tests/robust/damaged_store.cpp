/*
 * Checks how the game copes with damaged saves. storeOfAPlayer plays briefly in a scratch folder
 * and reads the stored values back from disk. playDamaged changes some of these, sets them in a
 * new game and sends it through its scenes. The helpers report trouble by throwing; playDamaged
 * catches this, adds the errors in the log and returns it all as text.
 */
#include "tests/robust/damaged_store.h"

#include <algorithm>
#include <filesystem>
#include <limits>
#include <stdexcept>

#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/store.h"
#include "engine/storage/store_file.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/flow/main_menu.h"
#include "game/foundation/keys/buildings.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "tests/scratch.h"
#include "tests/start.h"

using engine::store::Value;
using engine::store::Values;

// The short test takes the first four entries by index, so their order decides what it covers. The
// functions capture nothing, because Damage holds plain function pointers.
const std::vector<Damage> damages{
    {"greatest", [](const Value&) { return Value(std::numeric_limits<int>::max()); }},
    {"least", [](const Value&) { return Value(std::numeric_limits<int>::min()); }},
    {"wrong type",
     [](const Value& sound) {
       return std::holds_alternative<std::string>(sound) ? Value(7) : Value("seven");
     }},
    {"cut text",
     [](const Value& sound) {
       // "abcdef" becomes "abc". Texts with fewer than two characters, and values of other types,
       // become a list that breaks off inside its first record.
       const auto* text = std::get_if<std::string>(&sound);
       return Value(text && text->size() > 1 ? text->substr(0, text->size() / 2)
                                             : R"({"Items":[{"a":)");
     }},
    {"empty records", [](const Value&) { return Value(R"({"Items":[{},{}]})"); }},
    {"empty text", [](const Value&) { return Value(""); }},
    {"only marks", [](const Value&) { return Value("|:*~;,_"); }},
    {"nothing", [](const Value&) { return Value(0); }},
    {"minus one", [](const Value&) { return Value(-1); }},
    {"thousand", [](const Value&) { return Value(1000); }},
    {"endless", [](const Value&) { return Value(std::numeric_limits<float>::infinity()); }},
};

Values storeOfAPlayer() {
  const std::string folder = newScratchFolder();
  {
    // The inner block ends the game before its folder is read and removed.
    engine::Game game(
        {.content = "content", .baked = "baked", .data = folder, .headless = true, .seed = 1});
    startNewGame();
    storeProgress();
    beginRaid();
    arrivesAt("floor_catacombs");
    game.run(1);
    game.quit();
    game.frame();
  }
  Values values;
  engine::store::File(folder, values);
  std::filesystem::remove_all(folder);
  return values;
}

namespace {

// Turns a failed arrival into an exception, so that play stops at the first scene it cannot reach.
void arrive(const char* scene) {
  if (!arrivesAt(scene)) throw std::runtime_error(std::string("no way leads to ") + scene);
}

void press(engine::Game& game, const char* key) {
  engine::input::fake::key(key, true);
  game.run(0.25);
  engine::input::fake::key(key, false);
  game.run(0.05);
}

// Also selects a perk if the game offers some.
void walk(engine::Game& game) {
  const auto hero = GameManager::localHero();
  if (!hero) throw std::runtime_error("no hero stands on the floor");
  // Each round takes 0.55 seconds, 0.3 of them in press, so the choice of perks gets at most 22
  // seconds.
  for (int i = 0; i < 40 && PassiveSkillsUI::isActive(); ++i) {
    press(game, "Return");
    game.run(0.25);
  }
  const engine::Vec3 start = hero->object().position();
  constexpr const char* ways[] = {"W", "D", "S", "A"};
  // Tries each direction up to six times, since a wall may block some. The hero is tested again
  // each time because he may vanish while the game runs.
  for (int i = 0; i < 24 && hero && hero->object().position() == start; ++i)
    press(game, ways[i % 4]);
  if (hero && hero->object().position() == start) throw std::runtime_error("he cannot walk");
}

void play(engine::Game& game) {
  engine::scenes::load("launch");
  game.run(1);
  // Without a fortress, the game sends the player into the first dungeon, but then turns back.
  for (int i = 0; i < 80 && engine::store::getInt(keys::bld_base) == 0; ++i) game.run(0.25);
  game.run(1.5);  // until the curtain is open
  // Leaves the tutorial scene if the game is there, and runs for a second in either case. It is
  // needed again after the saved floor is confirmed, as that may lead there too.
  const auto turnRound = [&] {
    if (engine::scenes::active()->name() == "_tutorial_light") engine::scenes::load("mainMenu");
    game.run(1);
  };
  turnRound();
  const auto menu = engine::findFirst<MainMenuManager>();
  if (menu && menu->LoadDungWarn->isActive()) {
    menu->LoadDungConfirm();
    game.run(4);
    turnRound();
  }
  for (const char* scene : {"Base", "characters", "world"}) {
    engine::scenes::load(scene);
    arrive(scene);
  }
  engine::scenes::load("floor_catacombs");
  arrive("floor_catacombs");
  walk(game);
}

}  // namespace

std::string playDamaged(Values values, const Damage& damage, const std::vector<std::string>& keys) {
  // values is a copy, so the caller's stay sound. A key that it lacks is first created with a
  // default value, which is then damaged.
  for (const std::string& key : keys) values[key] = damage.done(values[key]);
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 1});
  // visit calls set with the type that the value now holds, so a changed type reaches the store as
  // well. This comes before play loads the first scene.
  for (const auto& [key, value] : values)
    std::visit([&](const auto& plain) { engine::store::set(key, plain); }, value);
  std::string wrong;
  try {
    play(game);
  } catch (const std::exception& e) {
    wrong = std::string(e.what()) + "\n";
  }
  // The log may report saves that cannot be read.
  constexpr const char* complaints[] = {"exception parsing data", "the saved floor",
                                        "the saved links", "the text holds no list"};
  // Each error counts unless it contains one of these complaints. Errors are collected even after
  // an exception, whose text then comes first.
  for (const engine::log::Line& line : engine::log::recent())
    if (line.level == engine::log::Level::Error &&
        std::ranges::none_of(complaints,
                             [&](auto* text) { return line.text.find(text) != line.text.npos; }))
      wrong += line.text + "\n";
  return wrong;
}
