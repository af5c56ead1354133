// Two players on one screen: what they use and what opens there serves whoever has pressed.
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/ui/companions/companion_choice.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/action_key.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/popups/warning_popup.h"
#include "tests/play/runs/sofa.h"

using engine::SceneObject;

TEST_F(Sofa, whatBothStandAtServesWhoeverPresses) {
  goDownTogether();
  const engine::Vec3 farOff = engine::findByTag("Stairs").at(0)->position(),
                     here = hero(0).object().position();
  const auto pot = engine::spawn(engine::resources::find<SceneObject>("Usables/CampPot"), {here});
  const auto use = [&](int player) {
    player == 0 ? press("E") : padPress("a");
    EXPECT_EQ(run().screenState, GameManager::ScreenStates::INVENTORY);
    EXPECT_EQ(run().Inventory->playerID(), player);
    player == 0 ? press("Escape") : padPress("b");
    EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
  };
  for (const int first : {0, 1}) {
    SCOPED_TRACE(first);
    for (const int player : {0, 1}) hero(player).object().position(farOff);
    game.run(0.3);
    for (const int player : {first, 1 - first}) {
      hero(player).object().position(here + engine::Vec3{0, -0.5f, 0});
      game.run(0.3);
      use(player);
    }
    hero(1 - first).object().position(farOff);
    game.run(0.3);
    use(first);
  }

  engine::destroy(pot);
  engine::spawn(engine::resources::find<SceneObject>("Usables/UsableEnvr_SleepingBag"), {here});
  for (const int player : {0, 1}) {
    SCOPED_TRACE(player);
    for (const auto& place : {farOff, here}) {
      hero(player).object().position(place);
      game.run(0.3);
    }
    player == 0 ? press("E") : padPress("a");
    for (const int one : {0, 1}) hero(one).HP_cur(10);
    game.run(1);
    EXPECT_GT(hero(player).HP_cur(), hero(1 - player).HP_cur() + 3) << "the other one sleeps";
  }
}

TEST_F(Sofa, atTheTrapperBothServeTheFirstPlayersCompanion) {
  for (const auto& [key, value] : std::map<std::string, int>{{"bld_petTrapper", 1},
                                                             {"bld_animals", 4},
                                                             {"metTrapper", 1},
                                                             {"dog0", -1},
                                                             {"dog1", -1}})
    Prefs::SetInt(key, value);
  goDownTogether();
  for (const int player : {0, 1})
    Prefs::SetInt("curPoints" + std::to_string(player), hero(player).lvl = 40);
  engine::spawn(engine::resources::find<SceneObject>("People/NPC_Trapper"),
                {hero(1).object().position() + engine::Vec3{0, 0.6f, 0}});
  game.run(0.5);
  padPress("a");
  padUse(Visitor::find("btn_showPetsList"));
  padUse(engine::findFirst<SelectCompanionUI>()->root_petsList->child(0));
  EXPECT_EQ(companions(0), 1u);
  EXPECT_EQ(companions(1), 0u);
  padUse(Visitor::find("raiseDamage/raise"));
  EXPECT_EQ(hero(0).lvl, 39);
  EXPECT_EQ(Prefs::GetInt("curPoints1"), 40);
  EXPECT_FALSE(Prefs::HasKey("all_1_dog")) << "what it has learnt went to the second one's class";
}

TEST_F(Sofa, theRestlessBagRestsWhileTheOtherOneHasNothingToPress) {
  goDownTogether();
  Prefs::SetInt("ObsidianTowerMode", 1);
  Prefs::SetInt("towerMods_DisableInvPause", 3);
  for (const int player : {1, 0}) {
    player == 1 ? padPress("back") : press("Tab");
    EXPECT_EQ(run().screenState, GameManager::ScreenStates::INVENTORY);
    EXPECT_EQ(engine::time::scale(), 0) << player;
    player == 1 ? padPress("b") : press("Escape");
    EXPECT_EQ(engine::time::scale(), 1) << player;
  }
}

TEST_F(Sofa, messagesAndQuestionsSayWhomTheyConcern) {
  goDownTogether();
  const engine::Vec3 here = hero(0).object().position(),
                     farOff = engine::findByTag("Stairs").at(0)->position();
  engine::spawn(engine::resources::find<SceneObject>("Usables/SacrificeStatue"),
                {here + engine::Vec3{0, 0.9f, 0}});
  for (const int player : {1, 0}) {
    hero(player).object().position(here);
    hero(1 - player).object().position(farOff);
    game.run(0.5);
    player == 1 ? padPress("a") : press("E");
    const auto messages = NotificationsManager::Instance->contentRoot->children();
    ASSERT_FALSE(messages.empty());
    const std::string text = messages.back()->getInChildren<engine::Label>()->text();
    EXPECT_TRUE(text.starts_with(player == 1 ? "P2 – " : "P1 – ")) << text;
  }

  padPress("start");
  EXPECT_TRUE(run().locationName->text().starts_with("P2 – "));
  padUse(Visitor::find("BtnLeave"));
  EXPECT_NE(run().WarningPopup->_txt_message->text().find(
                engine::texts::translate("UI/Pause/BothGoHomeWithout")),
            std::string::npos);
  padPress("b");
  switchOff();
  game.run(0.3);
  pad = fake::connectPad();
  game.run(0.3);
  EXPECT_TRUE(run().locationName->text().starts_with("P2 – "));
  EXPECT_EQ(run().PauseGO->getInChildren<ActionKey>()->player, 1)
      << "it lists the other one's keys";
}
