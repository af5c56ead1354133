/*
 * Checks that objects which were gone when a place was left are gone again on the return. A
 * TempSavingManager stores the state of its list when it is destroyed and applies it when the
 * place is built again, both depending on the flag keys::helloFromGates. The second test sets such
 * stored marks by hand and loads a real scene.
 */
#include "game/flow/object_memory.h"

#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"

using Prefs = FileBasedPrefs;

// A chest that is destroyed, a lever that is only disabled, a statue, and an empty entry.
static TempSavingManager& buildPlace() {
  const auto root = engine::createObject("place");
  // The place stays inactive until its list is filled, so that the manager does not wake with an
  // empty one.
  root->setActive(false);
  auto& memory = root->add<TempSavingManager>();
  memory.objects = {{"chest", engine::createObject("chest")},
                    {"lever", engine::createObject("lever"), true},
                    {"statue", engine::createObject("statue")},
                    {"nothing", {}}};
  root->setActive(true);
  return memory;
}

TEST(ObjectMemory, removesWhatWasGoneOnlyForAReturn) {
  // The flag counts twice, on leaving and on coming back, and only 1 at both times brings the
  // state back.
  const struct {
    int leftByGate, returns;
    bool remembered;
  } cases[] = {{1, 1, true}, {0, 1, false}, {1, 0, false}};
  for (const auto& [leftByGate, returns, remembered] : cases) {
    engine::Game game({.content = "content", .baked = "baked", .headless = true});
    auto& left = buildPlace();
    engine::destroy(left.objects[0].go);
    left.objects[1].go->setActive(false);
    Prefs::SetInt(keys::helloFromGates, leftByGate);
    left.OnDestroyFunction();

    Prefs::SetInt(keys::helloFromGates, returns);
    const auto& again = buildPlace().objects;
    EXPECT_EQ(!again[0].go, remembered);
    EXPECT_EQ(!again[1].go->isActive(), remembered);
    EXPECT_TRUE(again[2].go->isActive());
    EXPECT_EQ(Prefs::GetInt("tso_chest"), remembered ? -1 : 0);
    // The list of names is there on any return, even if nothing was remembered, and includes the
    // entry without an object.
    EXPECT_EQ(Prefs::GetString(keys::tso__LIST, ""), returns ? "chest:lever:statue:nothing:" : "");
  }
}

TEST(ObjectMemory, leavesTheHeroesPrizeAsTheyLeftIt) {
  const struct { bool isWon, isTaken; } cases[] = {{false, false}, {true, false}, {true, true}};
  engine::Game game({.content = "content", .baked = "baked", .headless = true});
  for (const auto& [isWon, isTaken] : cases) {
    // A mark of -1 means gone. With unwon gone the chest appears, unless its own mark says that it
    // was taken.
    Prefs::SetInt(keys::helloFromGates, 1);
    Prefs::SetInt("tso_subLocMini_goblinKitchen_unwon", isWon ? -1 : 0);
    Prefs::SetInt("tso_subLocMini_goblinKitchen_secretChest", isTaken ? -1 : 0);
    engine::scenes::load("subLocMini_goblinKitchen");
    game.run(0.3);
    const auto prize = engine::findByName("secretChest");
    EXPECT_EQ(prize && prize->isActive(), isWon && !isTaken) << isWon << isTaken;
  }
}
