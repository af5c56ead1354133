// Takes pictures of two players on one screen.
#include "engine/assets/resources.h"
#include "engine/input/devices.h"
#include "engine/scene/scene.h"
#include "game/camp/people/dialogue_system.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/start.h"
#include "tests/visitor.h"

TEST_F(Pictures, ofTwoOnOneScreen) {
  FileBasedPrefs::SetInt("helloWorld", 1);
  FileBasedPrefs::SetInt("besty_count_rat", 60);
  startNewGame();
  storeProgress();
  FileBasedPrefs::SetInt(keys::bld_bestiary, 5);
  engine::input::fake::connectPad();
  game.run(0.5);
  // The picture of the hero screen has to be taken from inside beginRaid, through the prepare
  // callback, because the code after this call goes on to the dungeon floor.
  beginRaid({.second = CharacterClasses::ARCHER, .prepare = [&] { take("hero screen of two"); }});
  // A failed ASSERT leaves the test here, so the steps below don't run in a scene other than the
  // floor they need.
  ASSERT_TRUE(arrivesAt("floor_catacombs"));
  game.run(2);
  const auto hud = PlayerInputManager::Instance;
  hud->CharacterStats_ShowHeal(true);
  hud->CharacterStats_ShowPortal(true);
  hud->GetDamageScreen(1, 0.3f);
  game.run(0.25);
  take("two share a view, one is hurt");

  // A static flag of the class, which would outlast this test. It is set before the inventory
  // opens and put back once the inventory has been closed.
  KeyBinding::_splitScreenHalfInventory = true;
  GameManager::Instance->ShowInventory(true, 1, false);
  GameManager::Instance->InvTabs->ChangeTab(3);
  game.run(0.5);
  take("bestiary on half a screen");
  GameManager::Instance->ShowInventory(false, 1, false);
  KeyBinding::_splitScreenHalfInventory = false;

  engine::scenes::load("_shop");
  game.run(3);
  const auto trader = engine::findByName("_Trader")->get<NPC>();
  // The two heroes swap places. For talker 0, hero 0 stands one unit below the trader and hero 1
  // goes 13 units to the left of that spot; for talker 1 it is the other way round.
  for (const int talker : {0, 1}) {
    const engine::Vec3 beside = trader->object().position() - engine::Vec3{0, 1, 0};
    GameManager::localHero(talker)->object().position(beside);
    GameManager::localHero(1 - talker)->object().position(beside - engine::Vec3{13, 0, 0});
    game.run(2);
    // The offer is picked by the same index as the hero beside the trader, so the player who
    // stands there is the one who talks.
    PlayerInputManager::Instance->offers[talker].pressKey(true);
    game.run(4);
    take("player " + std::to_string(talker + 1) + " talks");
    // Closed at the end of each round, so that the second player doesn't press the key while the
    // first one's dialogue is still open.
    DialogueSystem::Instance->CloseDialog();
  }
  engine::scenes::load("floor_catacombsBoss");
  game.run(4);
  take("boss of two");
}
