// Choosing and removing perks, by events of devices.
#include "game/heroes/perks/perk_screen.h"

#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_card.h"
#include "game/monsters/mob.h"
#include "game/ui/sheet/perk_removal.h"
#include "tests/visitor.h"

using engine::Ref;
using With = Visitor::With;

class PerkChoice : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};

  PerkChoice() {
    engine::scenes::load("sandbox");
    game.frame();
    for (const Ref<Mob>& monster : engine::findAll<Mob>()) destroy(Ref(&monster->object()));
    for (const Ref<Character>& other : engine::findAll<Character>())
      if (other != hero()) destroy(Ref(&other->object()));
    game.run(0.2);
  }
  ~PerkChoice() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  static GameManager& run() { return *GameManager::Instance; }
  static PassiveSkillsUI& screen() { return *PassiveSkillsUI::Instance; }
  static Ref<Character> hero() { return GameManager::localHero(); }
  static const auto& held() { return hero()->PassiveSkills().skills(); }
  static int gems() { return FileBasedPrefs::GetInt(keys::gems); }
  static void setGems(int count) { run().AddCrystall(count - gems(), true, true); }
  static void give(const char* perk) {
    hero()->AddPassiveSkill(engine::resources::find<PassiveSkill>(perk));
  }
  void offer() {
    run().ShowGetSkillsScreen(hero());
    game.run(2.5);
  }
  void expectTheGameToGoOn() {
    game.run(1.5);
    EXPECT_FALSE(Visitor::find("choice"));
    EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
    EXPECT_EQ(engine::time::scale(), 1);
  }
};

class PerkScreen : public PerkChoice, public testing::WithParamInterface<With> {};
INSTANTIATE_TEST_SUITE_P(Devices, PerkScreen, testing::ValuesIn(Visitor::everyDevice));

TEST_P(PerkScreen, valorDealsThreeCardsAndTheSecondPressTakesOne) {
  Visitor visitor(GetParam());
  run().ClearProgressIncrement(1);
  game.run(4);
  ASSERT_TRUE(PassiveSkillsUI::isActive());
  EXPECT_EQ(engine::time::scale(), 0);
  EXPECT_FALSE(Visitor::find("btn_reroll") || Visitor::find("btn_skip"));
  const auto wanted = screen()._skillsArray.at(2);

  const bool steers = GetParam() == With::Gamepad;  // which selects
  steers ? visitor.reach("card3/btn_activateSkill") : visitor.use("card3/btn_activateSkill");
  ASSERT_TRUE(held().empty());
  EXPECT_EQ(screen()._selected, 2);
  if (!steers) {
    visitor.use("card3/btn_nextDescr");
    EXPECT_EQ(screen().skillsUI[2]->text_curLvl->text(), "II");
  }
  visitor.use("card3/btn_activateSkill");
  ASSERT_EQ(held().size(), 1u);
  EXPECT_EQ(held()[0]->GetTitle(), wanted->GetTitle());
  EXPECT_EQ(held()[0]->lvl(), 0);
  expectTheGameToGoOn();
  EXPECT_EQ(hero()->PerksCounter(), 1);
}

TEST_P(PerkScreen, heLooksAtHisOwnPerkPaysForNewCardsAndSkipsThem) {
  Visitor visitor(GetParam());
  FileBasedPrefs::SetInt(keys::bld_perkLvls, 4);
  FileBasedPrefs::SetInt(keys::bld_perkSlots, 5);
  setGems(250);
  give("Perks/Sprint");
  offer();
  visitor.use("ownedPerks/perk1");
  ASSERT_TRUE(Visitor::find("actualSkillCard"));
  visitor.use("actualSkillCard/btn_activateSkill");
  game.run(1);

  const auto first = screen().GetShowedPerks();
  visitor.use("btn_reroll");
  visitor.back();
  EXPECT_EQ(gems(), 250);
  visitor.use("btn_reroll");
  const auto confirm = [&] {
    GetParam() == With::Gamepad ? visitor.press("a") : visitor.use("perkQuestion/btn_confirm");
  };
  confirm();
  game.run(3.2);
  EXPECT_EQ(gems(), 150);
  EXPECT_NE(screen().GetShowedPerks(), first);
  EXPECT_EQ(engine::time::scale(), 0);
  screen().Button_RefreshSkillsList();  // now for 200
  EXPECT_FALSE(Visitor::find("perkQuestion"));

  visitor.use("btn_skip");
  confirm();
  expectTheGameToGoOn();
  EXPECT_EQ(held().size(), 1u);
  EXPECT_EQ(hero()->PerksCounter(), 2);
}

TEST_P(PerkScreen, removingAPerkCostsAHundredGemsOnce) {
  Visitor visitor(GetParam());
  give("Perks/Sprint");
  give("Perks/Alchemist");
  setGems(99);
  const auto window =
      engine::spawn(engine::resources::find<engine::SceneObject>("ui/perks/perk_removal"))
          ->get<PerksRemoveScreen>();
  window->Initialize(hero());
  game.run(0.5);
  visitor.use("list/perk_row");
  visitor.use("perkCard/btn_activateSkill");
  EXPECT_EQ(held().size(), 2u);
  setGems(200);
  visitor.use("perkCard/btn_activateSkill");
  window->Btn_RemovePerk();  // the card is still leaving
  ASSERT_EQ(held().size(), 1u);
  EXPECT_EQ(held()[0]->type, PassiveSkillTypes::Alchemist);
  EXPECT_EQ(gems(), 100);
  game.run(0.5);
  visitor.use("img_uiMain/btn_close");
  expectTheGameToGoOn();
  EXPECT_FALSE(window);
}

TEST_F(PerkChoice, hastyPressesTakeOneCardAndRandomOnesBreakNothing) {
  run().ShowGetSkillsScreen(hero());
  for (int press = 0; press < 40; ++press) {
    screen().ActivateSkill(0);
    game.run(0.1);
  }
  EXPECT_EQ(hero()->PerksCounter(), 1);
  expectTheGameToGoOn();

  FileBasedPrefs::SetInt(keys::bld_perkLvls, 4);
  FileBasedPrefs::SetInt(keys::bld_perkSlots, 5);
  setGems(1000);
  offer();
  Visitor visitor(With::Mouse);
  for (int round = 0; round < 60 && PassiveSkillsUI::isActive(); ++round) visitor.mash(3, round);
  EXPECT_LE(hero()->PerksCounter(), 2);
}

TEST_F(PerkChoice, whoCanLearnNothingIsToldSoAndKeepsNobodyWaiting) {
  for (const char* name : {"Sprint", "Alchemist", "StoneFlesh", "Charisma"}) {
    const auto perk =
        engine::clone(engine::resources::find<PassiveSkill>(std::string("Perks/") + name));
    perk->SetLvl(2);
    hero()->PassiveSkills().AddSkill(perk);
  }
  run().ClearProgressIncrement(1);
  game.run(2);
  EXPECT_FALSE(run().perkShowProcess() || PassiveSkillsUI::isActive());
  EXPECT_TRUE(run().rich_clearProgress->text().starts_with("To learn more"));
}
