/*
 * Pictures what a new player is shown: the lessons of the tutorials, the first dungeon and the
 * choice of a class. In the lessons a Pupil does what is asked and calls back at each look, where
 * a picture is taken. In the dungeon a Recruit is led from state to state, with a picture after
 * each. The last test opens the choice by itself, which is quicker than playing up to it.
 */
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/tutorials.h"
#include "game/heroes/perks/perk_screen.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/play/runs/recruit.h"
#include "tests/pupil.h"
#include "tests/start.h"

// Shows each thing that the tutorials ask for.
TEST_F(Pictures, ofTheTutorials) {
  Pupil pupil(Visitor::With::Mouse);
  const auto learn = [&](const char* scene, const std::string& lesson) {
    int step = 0;
    // The callback is replaced for each lesson, so the numbers start again at 1. It holds step by
    // reference and must therefore only run while this lambda does.
    pupil.look = [&] {
      game.run(1.5);
      take("tutorial, " + lesson + " " + std::to_string(++step));
    };
    engine::scenes::load(scene);
    arrivesAt(scene);
    // The button is pressed only where it is found; other lessons go straight on.
    if (Visitor::find("startTutorial")) Visitor(Visitor::With::Mouse).use("startTutorial");
    pupil.learn();
  };
  // Each group of keys is set before the lesson that needs it, as learn loads the scene anew.
  for (const char* key : {"bld_base", "bld_war", "bld_arch"}) FileBasedPrefs::SetInt(key, 1);
  learn("Base", "fortress");
  learn("characters", "heroes");
  for (const char* key : {"bld_blacksmith", keys::tut_arsenal}) FileBasedPrefs::SetInt(key, 1);
  learn("characters", "arsenal");
  FileBasedPrefs::SetInt("catacombsBoss", 1);
  learn("world", "map");
}

// Shows the first dungeon, and the selection of a class. DEVICE can be touch (a phone) or gamepad.
TEST_F(Pictures, ofTheFirstDungeon) {
  using States = Recruit::States;
  engine::scenes::load("launch");
  ASSERT_TRUE(arrivesAt("_tutorial_light"));
  using enum Visitor::With;
  Recruit recruit(screen.device == "touch" ? Touch : screen.device == "gamepad" ? Gamepad : Mouse);
  for (int i = int(States::Initialize); i <= int(States::RUN); ++i) {
    ASSERT_TRUE(recruit.reach(States(i))) << recruit.doing;
    game.run(1.5);
    // The name comes from the state after the wait, not from i. If the recruit has moved on by
    // then, the picture bears the later state, and take skips a name that it already has.
    take("first dungeon, " + std::string(engine::enumName(Recruit::state())));
  }
  const auto isChoosing = [] {
    // isActive is asked first, so Instance is not read without an active screen.
    return PassiveSkillsUI::isActive() && PassiveSkillsUI::Instance->_isShowed;
  };
  ASSERT_TRUE(recruit.playUntil(isChoosing)) << recruit.doing;
  game.run(1);
  take("first dungeon, choice of a class");
  ASSERT_TRUE(recruit.playUntil([] {
    return engine::scenes::active()->name() == "floor_catacombs";
  })) << recruit.doing;
  arrivesAt("floor_catacombs");
  game.run(2);
  take("first dungeon, below");
}

// Shows the first decision without the way to it.
TEST_F(Pictures, ofTheChoiceOfAClass) {
  engine::scenes::load("_tutorial_light");
  game.run(3);
  PassiveSkillsUI& choice = *PassiveSkillsUI::Instance;
  // The screen gets its hero, cards and texts before it is shown.
  choice.SetData(GameManager::localHero(), choice.customCards_characters,
                 engine::texts::translate("PassiveSkills/UI/ChoseYourClass"),
                 engine::texts::translate("PassiveSkills/UI/ChoseYourClass_descr"));
  choice.ShowUI();
  game.run(3.5);
  take("choice of a class");
  choice.OnSelectSkill(0);
  // This wait picks the moment of the strike, so a change to the animation may need another value.
  game.run(1.6);
  take("choice of a class, the warrior strikes");
}
