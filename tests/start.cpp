#include "tests/start.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <stdexcept>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/json.h"
#include "engine/storage/store.h"
#include "game/camp/preparation/shelves.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/tutorials.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/items/items_data_base.h"
#include "tests/visitor.h"

using Prefs = FileBasedPrefs;

bool arrivesAt(const std::string& scene) {
  bool isThere = false;
  for (int i = 0; i < 80 && !isThere; ++i) {
    engine::Game::current()->run(0.25);
    isThere = engine::scenes::active()->name() == scene && Fading::GameStarted();
  }
  EXPECT_EQ(missingScene(), "");
  return isThere;
}

std::string missingScene() {
  for (const engine::log::Line& line : engine::log::recent())
    if (line.level == engine::log::Level::Warning && line.text.starts_with("[LoadingManager]"))
      return line.text;
  return {};
}

void skipLessons() {
  for (const char* lesson : {keys::tut_base, keys::tut_charScreen}) Prefs::SetInt(lesson, 1);
}

void startNewGame(bool hearsLessons) {
  setenv("LANGUAGE", "en", 1);
  if (!hearsLessons) skipLessons();
  engine::scenes::load("launch");
  // The game starts loading the first dungeon, but turns back, as for players who have finished it.
  for (int i = 0; i < 200 && Prefs::GetInt(keys::bld_base) == 0; ++i)
    engine::Game::current()->run(0.1);
  Prefs::SetInt(keys::tutorialCheck, 1);
  engine::scenes::load("mainMenu");
  if (!arrivesAt("Base")) throw std::runtime_error("the menu does not lead to the fortress");
  engine::Game::current()->run(0.5);  // until the curtain lets clicks through
}

void beginRaid(const Raid& raid) {
  constexpr const char* cards[] = {"WarriorButton", "ArcherButton",    "WizardButton",
                                   "HunterButton",  "BerserkerButton", "NecromButton"};
  const auto arrive = [](const char* scene) {
    if (!arrivesAt(scene)) throw std::runtime_error(std::string("no way leads to ") + scene);
    engine::Game::current()->run(0.3);
  };
  if (Prefs::GetInt(keys::tut_arsenal) == 1) Prefs::SetInt(keys::tut_arsenal, 2);  // as if finished
  Visitor visitor(Visitor::With::Mouse);
  visitor.use("btn_next");
  arrive("characters");
  if (raid.second.has_value() != KeyBinding::isSplitScreen()) visitor.use("secondPlayer");
  if (raid.prepare) raid.prepare();
  visitor.use(cards[int(raid.hero)]);
  visitor.use("NextButton");
  if (raid.second) {
    visitor.use(cards[int(*raid.second)]);
    visitor.use("NextButton");
  }
  // The map opens at a new place, so the button is visible without scrolling.
  if (!raid.place.empty()) Prefs::SetString(keys::newPlace, raid.place);
  arrive("world");
  if (!raid.place.empty()) visitor.use(raid.place);
  visitor.use("Btn_Start");
}

void storeProgress() {
  constexpr std::pair<const char*, int> buildings[] = {
      {"bld_war", 25},
      {"bld_arch", 25},
      {"bld_wzrd", 25},
      {"bld_hunt", 25},
      {"bld_bers", 25},
      {"bld_necr", 25},
      {"bld_veterans", 1},            // rolling
      {"bld_pockets", 5},             // quick slots
      {"bld_map", 3},                 // the minimap, with monsters and chests
      {"bld_jeweler", 2},             // rings
      {"bld_arts", 2},                // more artifacts
      {"bld_shopUnlocks", 2},         // locking items, and the quick sale
      {"bld_trader", 4},              // the trader in the camp, with goods
      {"bld_campForge", 4},           // the smith, and every quality
      {"bld_campForgeAlchemist", 4},  // potions
      {"bld_campForgeEnchanter", 3},  // gems
      {"bld_landfill", 1},            // the loot filter
      {"bld_perkSlots", 5},           // eight perks, and skipping
      {"bld_perkLvls", 4},            // all their levels, bonuses and new cards
      {"bld_attributes", 5},          // fifty points in each
  };
  for (const auto& [building, level] : buildings) Prefs::SetInt(building, level);
  constexpr int two = 3;  // stored as the number plus one
  const ItemsDataBase& db = *engine::resources::find<ItemsDataBase>("ItemsDB");
  const auto wearFirst = [&](const auto& shelf) {
    constexpr int runs = 50;
    if (shelf.sold) shelves::record(*(db.*shelf.sold).front(), shelves::worn + runs);
  };
  for (const auto& shelf : shelves::weapons) wearFirst(shelf);
  for (const auto& shelf : shelves::secondHands) wearFirst(shelf);
  for (const auto& item : db.defaultItems)
    if (engine::is<SO_ItemUsable>(item) && !item->unique) Prefs::SetInt(item->Name, two);
}

void storeValuesOf(const char* file) {
  std::ifstream in(file);
  const std::string text(std::istreambuf_iterator<char>(in), {});
  FileBasedPrefsSaveFileModel values;
  ASSERT_TRUE(engine::json::load(values, text)) << file;
  const auto store = [](const auto& items) {
    for (const auto& [key, value] : items) engine::store::set(key, value);
  };
  store(values.StringData);
  store(values.IntData);
  store(values.FloatData);
}
