// Two players on one screen: both keep what is theirs, also when the second one's gamepad goes off.
#include "engine/assets/resources.h"
#include "engine/storage/json.h"
#include "game/dungeon/run/dead_character.h"
#include "game/foundation/keys/progress.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/monsters/mob.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/result/unlocks.h"
#include "tests/play/runs/whole_run.h"

using engine::Ref;
using engine::SceneObject;

class Sofa : public RunEnd {
 protected:
  Character& hero(int player) { return *run().Player_Mine(player); }
  std::size_t companions(int player) { return hero(player).ctrl->Pets.size(); }
  void switchOff() { fake::disconnectPad(std::exchange(pad, -1)); }
};

TEST_F(Sofa, noScreenWaitsForAPlayerWhoseGamepadIsGone) {
  pad = fake::connectPad();
  game.run(0.1);
  beginRaid({.second = CharacterClasses::ARCHER});
  switchOff();  // while the curtain falls
  goDown();
  EXPECT_EQ(heroes(), 1);
  EXPECT_FALSE(KeyBinding::isSplitScreen());
  kill(0);
  ASSERT_TRUE(goesHome());

  goDownTogether();
  run().ShowInventory(1);
  switchOff();
  press("Escape");
  EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
  run().ShowGetSkillsScreen(&hero(1));
  game.run(4);
  press("Return");
  EXPECT_EQ(hero(1).PerksCounter(), 1);
  game.run(4);
  kill(1);
  kill(0);
  ASSERT_TRUE(goesHome());
  goDown();
  EXPECT_EQ(heroes(), 1);
}

TEST_F(Sofa, eachLeavesHisGearWithABodyOfHisOwn) {
  for (const bool givesUp : {false, true}) {
    SCOPED_TRACE(givesUp);
    goDownTogether();
    if (givesUp)
      run().FinishGame();
    else
      kill(0), kill(1);
    for (const char* key : {"DeadCharacterData_0", "DeadCharacterData_1"}) {
      DeadCharacterData body;
      ASSERT_TRUE(engine::json::load(body, Prefs::GetString(key, ""))) << key;
      EXPECT_FALSE(body.equipment.empty());
      Prefs::DeleteKey(key);
    }
    ASSERT_TRUE(goesHome());
  }
}
