#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "tests/start.h"
#include "tests/visitor.h"

TEST(Points, thatANewHeroEarnsAndSpendsAreHisInTheNextRun) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  startNewGame();
  storeProgress();
  FileBasedPrefs::SetInt("helloWorld", 1);
  Visitor visitor(Visitor::With::Mouse);
  const auto setOut = [&] {
    beginRaid();
    EXPECT_TRUE(arrivesAt("floor_catacombs"));
    game.run(1);
    return GameManager::localHero();
  };
  auto hero = setOut();
  for (int i = 0; i < 20 && hero->lvl < 3; ++i) {
    hero->AddXP(100, false, {}, true);
    game.run(0.6);
  }
  ASSERT_EQ(hero->lvl, 3);
  const float health = hero->HP_max();
  for (const char* control : {"openBag", "sheetTab", "endurance/raise", "fastSkill/btn_upgrade",
                              "ButtonApply", "closeBag"})
    visitor.use(control);
  EXPECT_TRUE(GameManager::isInGame());

  GameManager::Instance->SavePrefs();
  Fading::LoadScene("Base");
  ASSERT_TRUE(arrivesAt("Base"));
  if (hero) destroy(engine::Ref(&hero->object()));
  hero = setOut();
  EXPECT_EQ(hero->lvl, 0);
  EXPECT_EQ(hero->realLvl, 3);
  EXPECT_FLOAT_EQ(hero->HP_max(), health + 1.5f);
  EXPECT_EQ(hero->get<PlayerController>()->GetSkill(SkillType::SpeedAttack)->lvl, 2);

  // In the tower, a modifier gives him random skills that he may not know.
  FileBasedPrefs::SetInt("ObsidianTowerMode", 1);
  FileBasedPrefs::SetInt("towerMods_RandomSkillsEachFloor", 3);
  for (int i = 0; i < 4; ++i) {
    hero->get<PlayerController>()->LoadDefault(true);
    for (const char* control : {"openBag", "sheetTab", "closeBag"}) visitor.use(control);
    EXPECT_EQ(FileBasedPrefs::GetInt("realLvl_0"), 3);
  }
  hero->lvl = 2;
  for (const char* control : {"openBag", "sheetTab", "endurance/raise", "ButtonApply", "closeBag"})
    visitor.use(control);
  EXPECT_EQ(hero->realLvl, 4);
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}
