// Selecting and removing perks with every input device.
#include "game/heroes/perks/perk_screen.h"

#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/camp/kinds.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/touch_layout.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_card.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/monsters/mob.h"
#include "game/ui/settings/settings_manager.h"
#include "game/ui/sheet/perk_removal.h"
#include "tests/visitor.h"

using engine::Ref;
using With = Visitor::With;

// gtest builds a fresh fixture for every test, so each one starts with its own game and a hero who
// is alone in the sandbox. The fixed seed keeps the random deals repeatable.
class PerkChoice : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};

  // Monsters and all characters but the local hero are destroyed, so nobody else can fight him or
  // change the health, effects and perks that the tests count. The short run lets the scene settle
  // before anything is measured.
  PerkChoice() {
    engine::scenes::load("sandbox");
    game.frame();
    for (const Ref<Mob>& monster : engine::findAll<Mob>()) destroy(Ref(&monster->object()));
    for (const Ref<Character>& other : engine::findAll<Character>())
      if (other != hero()) destroy(Ref(&other->object()));
    game.run(0.2);
  }
  // Runs after each test body, so an error logged at any moment fails the test even when all its
  // own expectations hold.
  ~PerkChoice() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  static GameManager& run() { return *GameManager::Instance; }
  static PassiveSkillsUI& screen() { return *PassiveSkillsUI::Instance; }
  static Ref<Character> hero() { return GameManager::localHero(); }
  static const auto& held() { return hero()->PassiveSkills().skills(); }
  static int gems() { return FileBasedPrefs::GetInt(keys::gems); }
  // AddCrystall takes a difference, so the wanted total is turned into one: with 250 gems in the
  // prefs, setGems(99) adds -151.
  static void setGems(int count) { run().AddCrystall(count - gems(), true, true); }
  static void give(const char* perk) {
    hero()->AddPassiveSkill(engine::resources::find<PassiveSkill>(perk));
  }
  static float hudAlpha() { return Visitor::find("heroes")->get<engine::CanvasGroup>()->alpha; }
  // SetLvl is called on a clone, because raising the found resource itself would change the perk
  // for whoever looks it up next. The clones go straight into the skill list and leave
  // PerksCounter alone: the bonus test masters four perks and still counts only its seven bonuses.
  static void master(std::initializer_list<const char*> perks, int lvl) {
    for (const std::string name : perks) {
      const auto perk = engine::clone(engine::resources::find<PassiveSkill>("Perks/" + name));
      perk->SetLvl(lvl);
      hero()->PassiveSkills().AddSkill(perk);
    }
  }
  // Runs on until the cards have landed, since presses made while they fall are not taken as a
  // choice. The game stands still meanwhile, but the screen moves on.
  void offer() {
    run().ShowGetSkillsScreen(hero());
    game.run(2.5);
  }
  // Waits for the screen to close before it looks. A choice has ended properly only if the state,
  // the time scale and the HUD have all come back, so every way of ending one is checked here.
  void expectTheGameToGoOn() {
    game.run(1.5);
    EXPECT_FALSE(Visitor::find("choice"));
    EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
    EXPECT_EQ(engine::time::scale(), 1);
    EXPECT_EQ(hudAlpha(), 1);
  }
};

// Runs each TEST_P below once for every entry of Visitor::everyDevice.
class PerkScreen : public PerkChoice, public testing::WithParamInterface<With> {};
INSTANTIATE_TEST_SUITE_P(Devices, PerkScreen, testing::ValuesIn(Visitor::everyDevice));

// Filling the progress bar must bring up the screen without any further call. The first press on a
// card only selects it and the second takes it, so a single stray press costs nothing.
TEST_P(PerkScreen, valorDealsThreeCardsAndTheSecondPressTakesOne) {
  Visitor visitor(GetParam());
  run().ClearProgressIncrement(1);
  game.run(4);
  ASSERT_TRUE(PassiveSkillsUI::isActive());
  EXPECT_EQ(engine::time::scale(), 0);
  EXPECT_EQ(hudAlpha(), 0);
  EXPECT_FALSE(Visitor::find("btn_reroll") || Visitor::find("btn_skip"));
  // Object names count from one and the arrays from zero, so card3 is index 2. The perk is kept
  // now, because its title is compared after the screen has gone.
  const auto wanted = screen()._skillsArray.at(2);

  const auto caption = [&] {
    const auto& button = screen().skillsUI[2]->btn_activateSkill;
    return button->object().getInChildren<engine::Label>()->text();
  };
  EXPECT_EQ(caption(), "View");
  const bool steers = GetParam() == With::Gamepad;  // moving there selects the card
  // A gamepad selects the card just by arriving there. Using the button as the other devices do
  // would press it as well, and that would already be the second step.
  steers ? visitor.reach("card3/btn_activateSkill") : visitor.use("card3/btn_activateSkill");
  ASSERT_TRUE(held().empty());
  EXPECT_EQ(screen()._selected, 2);
  EXPECT_EQ(caption(), "Choose");
  steers ? visitor.press("righttrigger") : visitor.use("card3/btn_nextDescr");
  EXPECT_EQ(screen().skillsUI[2]->text_curLvl->text(), "II");
  // Leafing through the descriptions changes only what is shown. The card displays level II, but
  // the hero will get level 1, which lvl() reports as 0.
  EXPECT_EQ(caption(), "Choose level 1");
  visitor.use("card3/btn_activateSkill");
  ASSERT_EQ(held().size(), 1u);
  EXPECT_EQ(held()[0]->GetTitle(), wanted->GetTitle());
  EXPECT_EQ(held()[0]->lvl(), 0);
  expectTheGameToGoOn();
  EXPECT_EQ(hero()->PerksCounter(), 1);
}

// Follows the price through 250 gems: backing out of the question costs nothing, the first new
// deal costs 100 and leaves 150, and the next one is too dear, so its question does not even open.
TEST_P(PerkScreen, heLooksAtHisOwnPerkPaysForNewCardsAndSkipsThem) {
  Visitor visitor(GetParam());
  // With these two prefs untouched, as in the test before, the buttons for new cards and for
  // skipping are not on the screen.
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
  EXPECT_EQ(screen().txt_gems->text(), "150");
  EXPECT_NE(screen().GetShowedPerks(), first);
  EXPECT_EQ(engine::time::scale(), 0);
  screen().Button_RefreshSkillsList();  // would cost 200 now
  EXPECT_FALSE(Visitor::find("perkQuestion"));

  visitor.use("btn_skip");
  confirm();
  expectTheGameToGoOn();
  EXPECT_EQ(held().size(), 1u);
  // The counter is not the number of perks held: it stands at two here while he owns one.
  EXPECT_EQ(hero()->PerksCounter(), 2);
}

// With 99 gems the press must do nothing. With 200 the first press takes 100 and the second, made
// before the card has gone, must neither charge again nor remove the next perk, so Alchemist and
// 100 gems remain.
TEST_P(PerkScreen, removingAPerkCostsAHundredGemsOnce) {
  Visitor visitor(GetParam());
  give("Perks/Warrior_GroupBlock");
  give("Perks/Alchemist");
  // Pairs the armour buff with the number of active effects. The second half shows that the
  // removal leaves no effect behind, which the buff alone would not tell.
  const auto aura = [] {
    return std::pair(hero()->BuffsContainsType(BuffTypes::ArmorDefence_Mod),
                     hero()->effectManager->activeEffects.size());
  };
  game.run(1);
  ASSERT_EQ(aura(), std::pair(true, std::size_t(1)));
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
  window->Btn_RemovePerk();  // pressed again while the card disappears
  ASSERT_EQ(held().size(), 1u);
  EXPECT_EQ(held()[0]->type, PassiveSkillTypes::Alchemist);
  EXPECT_EQ(gems(), 100);
  game.run(0.5);
  visitor.use("img_uiMain/btn_close");
  expectTheGameToGoOn();
  // The handle itself turns false, so the close button has to destroy the window and not merely
  // hide it.
  EXPECT_FALSE(window);
  EXPECT_EQ(aura(), std::pair(false, std::size_t(0)));
}

// Each of the four perks leaves its mark in a different place: on the pet, in the class points, in
// the sprint trails and in the prefs. The dog's own health is read before Leadership raises it, so
// that there is a value to return to.
TEST_F(PerkChoice, aRemovedPerkTakesBackWhatItGave) {
  engine::as<PlayerController>(hero()->ctrl)->BringPet(Pets::dog);
  game.run(0.2);
  const auto dog = hero()->ctrl->Pets.at(0)->get<Mob>();
  const float own = dog->HP_max();
  give("Perks/Leadership");
  give("Perks/Berserk_Adrenaline");
  give("Perks/Sprint");
  give("Perks/Hunter_MarkPrey");
  hero()->SpecialClassPoinsAdd(5);
  ASSERT_GT(dog->HP, own);
  ASSERT_GT(hero()->specialClassPoins, 0);
  const auto window =
      engine::spawn(engine::resources::find<engine::SceneObject>("ui/perks/perk_removal"))
          ->get<PerksRemoveScreen>();
  setGems(400);
  window->Initialize(hero());
  for (int perk = 0; perk < 4; ++perk) {
    // Always takes row 0, as the remaining perks move up after each removal. Four removals at 100
    // gems use up the 400.
    window->Btn_ShowPerkPreview(0);
    window->Btn_RemovePerk();
    game.run(1);
  }
  ASSERT_TRUE(held().empty());
  // Health is compared along with its maximum, because lowering only the maximum would leave the
  // dog with more health than it can have.
  EXPECT_EQ(std::pair(dog->HP, dog->HP_max()), std::pair(own, own));
  EXPECT_EQ(hero()->specialClassPoins + hero()->specialClassPoinsMax, 0);
  EXPECT_FALSE(engine::as<PlayerController>(hero()->ctrl)->sprintTrailsActive);
  EXPECT_EQ(FileBasedPrefs::GetInt(keys::hunterPreyMax), 0);
}

// The menu opens after the bar is full but before the cards are dealt. Four seconds, enough for
// the screen in the first test, must not push it over the pause menu; it comes once the menu is
// closed.
TEST_F(PerkChoice, waitsForAPlayerWhoHasOpenedAMenu) {
  Visitor visitor(With::Mouse);
  run().ClearProgressIncrement(1);
  game.run(0.5);
  visitor.back();
  game.run(4);
  EXPECT_EQ(run().screenState, GameManager::ScreenStates::PAUSE);
  visitor.back();
  game.run(1);
  EXPECT_TRUE(PassiveSkillsUI::isActive());
}

// Here nobody closes the pause, yet the cards must come. What differs from the test before is that
// saving is switched off and the state is set directly.
TEST_F(PerkChoice, isNotLostByPausingOnTheStairs) {
  run().ClearProgressIncrement(1);
  game.run(0.5);
  run().ChangeState(GameManager::ScreenStates::PAUSE);
  run().autoSaveEnabled = false;  // as after requesting the next floor
  game.run(4);
  EXPECT_TRUE(PassiveSkillsUI::isActive());
}

// Five perks are at their top level and three can still rise, so those three are the whole deal.
// New cards could only be the same ones, and the button is missing even with 500 gems.
TEST_F(PerkChoice, nobodyIsOfferedCardsThatLieThereAlready) {
  FileBasedPrefs::SetInt(keys::bld_perkLvls, 4);
  FileBasedPrefs::SetInt(keys::bld_perkSlots, 4);
  master({"Sprint", "Alchemist", "StoneFlesh", "IronWill", "Concentration"}, 4);
  for (const char* perk : {"Perks/Charisma", "Perks/Leadership", "Perks/GoldCollect"}) give(perk);
  setGems(500);
  offer();
  ASSERT_EQ(screen()._skillsArray.size(), 3u) << "all that can still rise";
  EXPECT_FALSE(Visitor::find("btn_reroll"));
}

// Charisma is added last, so held().back() is the perk on the card. The first press leaves it at
// level 0 and the second raises it to 1.
TEST_F(PerkChoice, loneCardIsTakenByTwoPresses) {
  master({"Sprint", "Alchemist", "StoneFlesh"}, 2);
  give("Perks/Charisma");
  Visitor visitor(With::Gamepad);
  offer();
  ASSERT_EQ(screen()._skillsArray.size(), 1u);
  visitor.press("a");
  EXPECT_EQ(held().back()->lvl(), 0);
  visitor.press("a");
  EXPECT_EQ(held().back()->lvl(), 1);
  expectTheGameToGoOn();
}

TEST_F(PerkChoice, aHeroWhoHasMasteredAllTakesBonusesInstead) {
  using enum OneTimeBonus::Types;
  FileBasedPrefs::SetInt(keys::bld_perkSlots, 0);
  FileBasedPrefs::SetInt(keys::bld_perkLvls, 3);
  master({"Sprint", "Alchemist", "StoneFlesh", "Charisma"}, 4);
  hero()->xp_max = 1000;
  const struct {
    OneTimeBonus::Types type;
    std::function<float()> measure;
    float gain;
  } bonuses[] = {{AddGold, [] { return float(run().curMoney + run().moneyMod); }, 500},
                 {AddGems, [] { return float(gems()); }, 5},
                 {AddXP, [] { return hero()->xp_cur + hero()->xp_localCounter; }, 400},
                 {AddHP, [] { return hero()->HP_max(); }, 1},
                 {AddMP, [] { return hero()->ST_max(); }, 1},
                 {AddDmg, [] { return float(hero()->Damage()); }, 1},
                 {SpawnRandomChest, [] { return float(engine::findAll<Container>().size()); }, 1}};
  Visitor visitor(With::Mouse);
  for (const auto& [type, measure, gain] : bonuses) {
    SCOPED_TRACE(engine::enumName(type));
    const auto isDealt = [&] {
      const auto first = engine::as<OneTimeBonus>(screen()._skillsArray.at(0));
      return first && first->type == type;
    };
    // Deals again until the wanted bonus lies first. The test for deal 0 comes before isDealt, so
    // the cards of the previous round are never mistaken for a new deal. The limit of 200 turns
    // endless bad luck into a failed assertion.
    for (int deal = 0; deal < 200 && (deal == 0 || !isDealt()); ++deal)
      run().ShowGetSkillsScreen(hero());
    ASSERT_TRUE(isDealt());
    game.run(2.5);
    const float before = measure();
    for (int press = 0; press < 2; ++press) visitor.use("card1/btn_activateSkill");
    expectTheGameToGoOn();
    EXPECT_FLOAT_EQ(measure() - before, gain);
  }
  // Seven choices were finished, however many deals it took to reach them, so being dealt cards
  // does not count by itself.
  EXPECT_EQ(hero()->PerksCounter(), 7);
}

// A player who is still striking when the cards appear must not choose by accident, so the same
// spot on the screen is pressed quickly and then slowly.
TEST_F(PerkChoice, strikingOnTakesNothingAndRandomPressesBreakNothing) {
  Visitor visitor(With::Mouse);
  offer();
  const engine::Vec2 button =
      Visitor::find("card2/btn_activateSkill")->get<engine::RectTransform>()->onScreen().centre();
  screen().DecideAtRandom();
  expectTheGameToGoOn();
  run().ShowGetSkillsScreen(hero());
  const auto press = [&](int times, double pause) {
    for (; times > 0; --times) {
      visitor.point(button);
      game.run(pause);
    }
  };
  // Forty presses 0.07 seconds apart last 2.8 seconds, longer than the cards need to land, and
  // still none of them counts. After a break, two presses half a second apart do.
  press(40, 0.07);  // starts while the cards still fall
  EXPECT_EQ(hero()->PerksCounter(), 1);
  game.run(0.5);
  press(2, 0.5);
  EXPECT_EQ(hero()->PerksCounter(), 2);
  expectTheGameToGoOn();

  FileBasedPrefs::SetInt(keys::bld_perkLvls, 4);
  FileBasedPrefs::SetInt(keys::bld_perkSlots, 5);
  setGems(1000);
  offer();
  for (int round = 0; round < 60 && PassiveSkillsUI::isActive(); ++round) visitor.mash(3, round);
  EXPECT_LE(hero()->PerksCounter(), 3);
}

// Cards offered over an open settings window must close it together with the question that
// ResetAllSettings raised, or the question would be waiting when the settings open again. Losing
// and regaining the focus must not block the choice either.
TEST_F(PerkChoice, waitsForAPlayerWhoLooksElsewhere) {
  game.run(1);
  run().ShowPauseMenu(true);
  run().ShowSettings(true);
  SettingsManager::Instance->ResetAllSettings();
  ASSERT_TRUE(run().SettingsGO->isActiveInHierarchy());
  offer();  // as if friends had continued
  EXPECT_FALSE(run().SettingsGO->isActiveInHierarchy());
  run().focusChanged(false);
  run().focusChanged(true);
  game.run(0.5);
  Visitor visitor(With::Gamepad);
  visitor.press("a");
  EXPECT_EQ(held().size(), 1u);
  expectTheGameToGoOn();

  run().ShowPauseMenu(true);
  run().ShowSettings(true);
  EXPECT_TRUE(run().SettingsGO->isActiveInHierarchy());
  EXPECT_FALSE(SettingsManager::Instance->warningGo->isActiveInHierarchy());
  TouchLayout::Instance->StickSettings(true);
  offer();
  EXPECT_FALSE(TouchLayout::Instance->stickSetComplete->isActiveInHierarchy());
}

// In the lone card test these four perks leave only Charisma to raise, so with Charisma at level 2
// as well nothing is left. The full bar then has to end in a message, without a process that
// others would wait for.
TEST_F(PerkChoice, aHeroWhoCanLearnNothingIsToldSoAndKeepsNobodyWaiting) {
  master({"Sprint", "Alchemist", "StoneFlesh", "Charisma"}, 2);
  run().ClearProgressIncrement(1);
  game.run(2);
  EXPECT_FALSE(run().perkShowProcess() || PassiveSkillsUI::isActive());
  EXPECT_TRUE(run().rich_clearProgress->text().starts_with("To learn more"));
}

TEST_F(PerkChoice, aBarThatTwoGainsFillGivesOnePerk) {
  run().ClearProgressIncrement(1);
  game.run(0.5);
  run().ClearProgressIncrement(1);
  // Small steps stop the loop within 0.05 seconds of the screen opening, so the decision falls
  // while the cards are moving. A second perk from the second gain would show up in the four
  // seconds afterwards.
  for (int i = 0; i < 100 && !PassiveSkillsUI::isActive(); ++i) game.run(0.05);
  screen().DecideAtRandom();  // while the cards are still falling
  EXPECT_EQ(held().size(), 1u);
  game.run(4);
  EXPECT_FALSE(PassiveSkillsUI::isActive());
}
