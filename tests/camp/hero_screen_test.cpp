// The hero screen. Whatever is clicked there, no points may be lost or gained.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/input/devices.h"
#include "engine/platform/web.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/preparation/hero_select.h"
#include "game/camp/preparation/hero_stats.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/flow/rest.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/variable.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_values.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/items/items_data_base.h"
#include "game/persistence/snapshot.h"
#include "game/skills/character_skill.h"
#include "game/skills/upgrades.h"
#include "game/ui/rows/statistics_row.h"
#include "game/ui/sheet/attributes.h"
#include "game/ui/sheet/sheet.h"
#include "game/ui/sheet/skill_panel.h"
#include "tests/start.h"
#include "tests/visitor.h"

using engine::Ref;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

namespace {

int points(int hero) { return Prefs::GetInt("curPoints" + std::to_string(hero)); }

}  // namespace

class HeroScreen : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<ChoseCharsManager> screen;

  HeroScreen() {
    Prefs::SetInt("resetSkillPoints_137", 1);
    Prefs::SetInt("bld_war", 4);
    Prefs::SetInt("bld_arch", 4);
    Prefs::SetInt("bld_attributes", 1);
  }
  ~HeroScreen() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  void enter() {
    engine::scenes::load("characters");
    game.run(1.5);  // until the curtain is open
    screen = engine::findFirst<ChoseCharsManager>();
  }
  // A hero's free points plus the cost of everything bought with points.
  int worth(int hero) {
    int sum = points(hero);
    for (const AttributeKind& kind : attributeKinds)
      sum += ChoseCharsManager::GetSkillPointsSum(Prefs::GetInt(kind.key(CharacterClasses(hero))));
    if (screen->classIndex != hero) screen->SelectClass(hero);
    for (const Ref<Skill>& skill : screen->skillsUI)
      if (skill->lvl() > 0)
        sum += ChoseCharsManager::GetSkillPointsSum(skill->lvl()) - skill->IsDefault();
    return sum;
  }
};

TEST_F(HeroScreen, namesWhatASkillCostsInTheRaid) {
  enter();
  screen->ChoseSkillButton(0);
  const std::string price = screen->skillDetails->label_skillState_mp->text();
  EXPECT_NE(price.find("  2.5<"), std::string::npos) << price;
}

TEST_F(HeroScreen, losesAndDoublesNoPointsWhateverIsClicked) {
  Prefs::SetInt("curPoints0", 60);
  Prefs::SetInt("curPoints1", 25);
  enter();
  engine::Random dice(7);
  for (int round = 0; round < 6; ++round) {
    for (int press = 0; press < 60; ++press) {
      const int place = dice.range(0, 9);
      switch (dice.range(0, 7)) {
        case 0:
          screen->characterButtons[std::size_t(dice.range(0, 2))]->click();
          break;
        case 1:
        case 2:
          screen->atr_buttons[std::size_t(place % 4)]->click();
          break;
        case 3:
          screen->skillsUI[std::size_t(place)]->get<engine::Button>()->click();
          break;
        case 4:  // a skill at its limit would lead to the fortress
          if (const int shown = screen->Skill_Index();
              shown >= 0 && screen->skillsUI[std::size_t(shown)]->lvl() < 4)
            screen->BuyButton->click();
          break;
        case 5:
          screen->SelectButton->click();
          break;
        default:
          if (place == 0) screen->ResetSkills({}, true);
          game.frame();
      }
    }
    EXPECT_EQ(worth(0), 60);
    EXPECT_EQ(worth(1), 25);
    if (round % 2 == 1) enter();  // as if the game had been killed: leaving must not be what saves
  }
}

TEST_F(HeroScreen, saysWhereAFallenHeroLeftHisGear) {
  Prefs::SetString("DeadCharacterData_0", R"({"location": 0, "floor": 2, "equipment": ["{}"]})");
  Prefs::SetString("DeadCharacterData_1", R"({"location": 0, "floor": 2, "equipment": []})");
  enter();
  const auto names = [](const char* place) {
    const auto panel = engine::findFirst<CharacterStats_CharsScreen>();
    return panel->description_text->text().find(place) != std::string::npos;
  };
  EXPECT_TRUE(names("Catacombs\u00A0lv.2"));
  screen->SelectClass(1);
  EXPECT_FALSE(names("Catacombs")) << "she had none";
}

TEST_F(HeroScreen, hintsThatUnspentPointsRaiseThePriceOfTheNext) {
  Prefs::SetInt("curPoints0", 1);
  enter();
  EXPECT_TRUE(Visitor::find("experienceHint"));
  screen->UpgradeAttribute(0);
  game.run(0.1);
  EXPECT_EQ(points(0), 0);
  EXPECT_FALSE(Visitor::find("experienceHint"));
}

TEST_F(HeroScreen, tellsPlayersWithoutAWeaponWhereToGetOne) {
  for (const bool isArmed : {false, true}) {
    if (isArmed) Prefs::SetInt("rustySword", 103);
    enter();
    const std::string text =
        engine::findFirst<CharacterStats_CharsScreen>()->description_text->text();
    EXPECT_EQ(text.find("Unarmed") == std::string::npos, isArmed) << text;
  }
}

TEST_F(HeroScreen, teachesEverySkillOfEveryClass) {
  std::set<std::string> learned;
  for (int hero = 0; hero < ChoseCharsManager::CHARACTERS_COUNT; ++hero) {
    Prefs::SetInt(CharacterStatsManager::CharactersBuidings[hero], 5);
    Prefs::SetInt("curPoints" + std::to_string(hero), 200);
  }
  enter();
  for (const auto& card : screen->characterButtons) {
    card->click();
    for (int i = 0; i < int(screen->skillsUI.size()); ++i) {
      const Skill& skill = *screen->skillsUI[std::size_t(i)];
      SCOPED_TRACE(skill.GetID());
      skill.get<engine::Button>()->click();
      const int before = skill.lvl();
      screen->BuyButton->click();
      EXPECT_EQ(skill.lvl(), before + 1);
      EXPECT_EQ(skill.GetSkill()->serializedVariable->GetValueInt(), before + 1);
      EXPECT_TRUE(screen->IsSkillSelected(i));
      EXPECT_TRUE(skill.GetIcon());
      learned.insert(skill.GetID());
    }
  }
  EXPECT_EQ(learned.size(), 54);
}

TEST_F(HeroScreen, leavesTheSkillsOfALoadedSaveAlone) {
  Prefs::SetInt("skill_strAtckSniper", 5);
  Prefs::SetInt("curPoints1", 3);
  const std::string save = SavingData::fresh()->GameDataToString();
  Prefs::DeleteAll();  // a fresh installation
  SavingData::fresh()->LoadConfirm(SavingDataClass::LoadFromCloud(save).value());
  enter();
  EXPECT_EQ(Prefs::GetInt("skill_strAtckSniper"), 5);
  EXPECT_EQ(points(1), 3);
}

TEST_F(HeroScreen, asksForAttributesWhatTheyCost) {
  const struct {
    int value, points, halls, valueAfter, pointsAfter;
  } cases[] = {
      {0, 1, 0, 1, 0},     {9, 9, 0, 9, 9},    {9, 10, 0, 10, 0},   {10, 99, 0, 10, 99},
      {10, 99, 2, 11, 88}, {49, 50, 5, 50, 0}, {50, 99, 9, 50, 99},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.value);
    Prefs::SetInt("WARRIOR_agility", c.value);
    Prefs::SetInt("curPoints0", c.points);
    Prefs::SetInt("bld_attributes", c.halls);
    enter();
    screen->atr_buttons[2]->click();
    EXPECT_EQ(Prefs::GetInt("WARRIOR_agility"), c.valueAfter);
    EXPECT_EQ(points(0), c.pointsAfter);
  }
}

TEST_F(HeroScreen, growsWithTheBuildingsOfTheFortress) {
  constexpr std::pair<const char*, const char*> steps[] = {
      {"bld_war", "WarriorButton"},  {"bld_arch", "ArcherButton"},    {"bld_wzrd", "WizardButton"},
      {"bld_hunt", "HunterButton"},  {"bld_bers", "BerserkerButton"}, {"bld_necr", "NecromButton"},
      {"bld_blacksmith", "gearTab"}, {"bld_animals", "companionsTab"}};
  for (const auto& [key, comes] : steps) Prefs::SetInt(key, 0);
  enter();
  for (const auto& [key, comes] : steps) {
    EXPECT_FALSE(Visitor::find(comes)) << comes;
    Prefs::SetInt(key, 1);
    enter();
    EXPECT_TRUE(Visitor::find(comes)) << comes;
  }
}

TEST_F(HeroScreen, showsTheBuildingThatASkillNeeds) {
  const struct {
    int building, skill, reached;
  } cases[] = {{1, 0, 3},  // a default skill, which can be raised to level 3 at once
               {1, 1, -1},
               {2, 1, 2},
               {3, 1, 3},
               {25, 1, 25}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.building);
    Prefs::SetInt("bld_war", c.building);
    Prefs::SetInt("curPoints0", 500);
    Prefs::DeleteKey("showBuildForced");
    enter();
    screen->ChoseSkillButton(c.skill);
    const auto shown = [&] { return screen->skillsUI[std::size_t(c.skill)]->lvl(); };
    while (shown() < c.reached) {
      const int before = shown();
      screen->BuyButton->click();
      ASSERT_EQ(shown(), before + 1);
    }
    if (c.reached == 25) continue;  // there is no building for more
    const int left = points(0);
    screen->BuyButton->click();
    EXPECT_EQ(points(0), left);
    EXPECT_EQ(Prefs::GetInt("showBuildForced"), 1);
    game.run(2);
    EXPECT_EQ(engine::scenes::active()->name(), "Base");
  }
}

TEST_F(HeroScreen, showsItToTheSecondPlayerAsWell) {
  Prefs::SetInt("bld_arch", 1);
  const Visitor pad(With::Gamepad);
  enter();
  screen->SetGamepadAsSecondPlayer();
  screen->NextButton->click();
  screen->ChoseSkillButton(1);
  screen->BuyButton->click();
  game.run(2);
  EXPECT_EQ(engine::scenes::active()->name(), "Base");
}

TEST_F(HeroScreen, givesBackThePointsOfChangedSkillsOnce) {
  Prefs::SetInt("resetSkillPoints_137", 0);
  Prefs::SetInt("skill_strAtckSniper", 2);
  Prefs::SetInt("skill_wizPoison", 1);
  Prefs::SetInt("curSkill1_str", 1);
  Prefs::SetInt(keys::curChar, 1);
  enter();
  EXPECT_EQ(points(1), 3);
  EXPECT_EQ(points(2), 1);
  EXPECT_TRUE(Visitor::find("popupUnlockScreen")) << "nobody tells the player";
  EXPECT_EQ(Prefs::GetInt("curSkill1_str"), 0) << "he would go down with a skill that he forgot";
  EXPECT_EQ(screen->skillsUI[4]->lvl(), 0) << "its next level would cost what came back for it";
  enter();
  EXPECT_EQ(points(1), 3);
}

TEST_F(HeroScreen, showsTheValuesThatAFightUses) {
  Prefs::SetInt("WARRIOR_endurance", 9);
  Prefs::SetInt("curPoints0", 10);
  enter();
  const auto panel = screen->CharacterStats;
  panel->ChangeTab(int(CharacterStats_CharsScreen::Tabs::Attributes));
  const float before = panel->character->HP_max();
  screen->atr_buttons[0]->click();
  EXPECT_FLOAT_EQ(panel->character->HP_max(), before + 1.5f);
  EXPECT_EQ(panel->txt_hpValue->text(), std::to_string(int(std::ceil(before + 1.5f))));

  // The page scales with the window, but the hall behind it doesn't.
  const engine::Vec3 place = panel->character->object().position();
  const auto page = screen->object().getInParents<engine::Canvas>();
  for (const float scale : {2.f, 0.5f}) {
    page->referenceHeight *= scale;
    page->referenceWidth *= scale;
    EXPECT_EQ(panel->character->object().position(), place);
  }

  // Equipment chosen for the next run is included.
  const float bare = float(ownDamage(*panel->character));
  Prefs::SetInt("rustySword", 101);
  screen->SelectClass(0);
  const float armed = float(blowDamage(*panel->character));
  EXPECT_GT(armed, bare);
  EXPECT_EQ(panel->txt_damageValue->text(),
            engine::texts::number(bare, "F1") + "/" + engine::texts::number(armed, "F1"));
  const auto manaOfWizard = [&] {
    screen->SelectClass(2);
    return panel->character->ST_max();
  };
  const float mana = manaOfWizard();
  Prefs::SetInt("waterBook", 101);
  EXPECT_FLOAT_EQ(manaOfWizard(), mana + 8);

  // A hero who came home in the middle of a run.
  Prefs::SetString("NeedLoading_ReturnToTheFortress_0", R"({"hp_cur":33,"mp_cur":7,"xp_cur":60})");
  screen->SelectClass(0);
  EXPECT_EQ(panel->txt_hpValue->text(), std::to_string(int(std::ceil(before + 1.5f))))
      << "he will arrive unhurt";
  EXPECT_TRUE(panel->txt_mpValue->text().starts_with("7 / ")) << panel->txt_mpValue->text();
  EXPECT_EQ(panel->txt_xpValue->text(), "60/150");
  EXPECT_EQ(screen->characterButtons[0]->get<engine::Image>()->picture,
            screen->ui_classBg_Sel_hasChar);
}

TEST_F(HeroScreen, wearsNothingOutByShowingHeroes) {
  constexpr int chosen = 105;  // selected, with 5 runs left
  Prefs::SetInt("winSword", chosen);
  enter();
  EXPECT_EQ(Prefs::GetInt("winSword"), chosen);
  const auto figure =
      engine::spawn(Ref(&screen->CharacterStats->characters[0]->object()))->get<Character>();
  game.run(0.1);
  EXPECT_TRUE(figure->Weapon);
  EXPECT_EQ(Prefs::GetInt("winSword"), chosen);
}

TEST_F(HeroScreen, restsHeroesByTrustedTimeAlone) {
  using engine::Date;
  const Date noon = Date::of(2026, 1, 2, 12);
  const struct {
    int hoursAway;
    double minutes;  // of rest left
    bool online;
    const char *label, *timer;
    bool hasIcon;
    double minutesAfter;
  } cases[] = {{9, 0, true, "", "59:5", false, 0},
               {9, 4, true, "+70% XP", "04:00", true, 4},
               {11, 0, true, "70%", "", true, 10},
               {-9000, 0, true, "70%", "", true, 10},  // the computer's clock was a year ahead
               {11, 0, false, "grey", "", false, 0}};
  Prefs::SetInt(keys::bld_tavern, 3);
  Date::pretend(noon);
  for (const auto& c : cases) {
    SCOPED_TRACE(c.label);
    engine::web::useStandIn([&](const engine::web::Request&) {
      return std::optional(c.online ? engine::web::Answer{{}, "", {{"date", noon.toHttp()}}}
                                    : engine::web::Answer{});
    });
    const DateTime left = noon.plusSeconds(-3600. * c.hoursAway).ticks;
    TimePrefs::SaveLastPlayedTime(0, left);
    TimePrefs::SaveRestBuffRemaining(0, c.minutes);
    if (!TimeService::Instance) enter();
    TimeService::Instance->RefreshServerTime();
    game.run(0.1);
    enter();
    const auto& panel = *screen->CharacterStats;
    EXPECT_NE(panel.xpMod_label->text().find(c.label), std::string::npos)
        << panel.xpMod_label->text();
    EXPECT_TRUE(panel.xpMod_timer->text().starts_with(c.timer)) << panel.xpMod_timer->text();
    EXPECT_EQ(screen->character_restIcons[0]->object().isActive(), c.hasIcon);
    EXPECT_EQ(TimePrefs::LoadRestBuffRemaining(0), c.minutesAfter);
    EXPECT_EQ(TimePrefs::LoadLastPlayedTime(0) == left, c.minutesAfter == c.minutes);
  }
  Date::pretend({});
}

TEST_F(HeroScreen, survivesRandomInput) {
  Prefs::SetInt("curPoints0", 40);
  enter();
  for (const auto& way : {screen->BackButton, screen->NextButton}) way->interactable(false);
  for (const With device : Visitor::everyDevice) Visitor(device).mash(150, 5);
  EXPECT_EQ(worth(0), 40);
}

TEST_F(HeroScreen, letsEachPlayerChooseAHeroOfHisOwn) {
  Prefs::SetInt("bld_animals", 1);
  Visitor pad(With::Gamepad);
  enter();
  game.run(0.2);
  ASSERT_TRUE(screen->GetSplitScreenCoop()->isActive());
  for (const bool joins : {true, false}) {  // the first player has no other device
    pad.press("back");
    EXPECT_EQ(KeyBinding::isSplitScreen(), joins);
  }
  pad.use("secondPlayer");
  pad.press("a");
  EXPECT_TRUE(KeyBinding::isSplitScreen()) << "he has left again";
  Prefs::SetInt("skill_spdAtckStun", 1);
  Prefs::SetInt("curPoints0", 1);
  screen->SelectClass(0);
  screen->ChoseSkillButton(1);
  screen->SelectButton->click();
  screen->atr_buttons[0]->click();
  screen->NextButton->click();
  EXPECT_EQ(Prefs::GetInt("realLvl_0"), 2) << "the level that the raid reads";
  EXPECT_EQ(Prefs::GetInt(keys::curChar), 0);
  EXPECT_EQ(screen->classIndex, 1);
  EXPECT_FALSE(screen->characterButtons[0]->interactable());
  for (const int page : {1, 0}) {
    screen->CharacterStats->ChangeTab(page);
    EXPECT_EQ(int(screen->CharacterStats->character->charClass), 1) << "it shows the other's hero";
  }
  using Tabs = ItemsShopManager::ShopTabs;
  for (const Tabs firstPlayers : {Tabs::Items, Tabs::Pets})
    EXPECT_FALSE(ItemsShopManager::Instance->tabs[std::size_t(firstPlayers)]->object().isActive());
  screen->BackButton->click();
  EXPECT_EQ(screen->classIndex, 0);
  EXPECT_TRUE(screen->characterButtons[0]->interactable());
  EXPECT_EQ(Prefs::GetInt(keys::curCharAlt), 1);
  EXPECT_TRUE(screen->IsSkillSelected(1)) << "what the first player chose is lost";

  screen->NextButton->click();
  screen->SetGamepadAsSecondPlayer();  // the second player leaves while choosing
  EXPECT_EQ(screen->classIndex, 0);
  EXPECT_EQ(Prefs::GetInt(keys::curChar), 0);
}

// Heroes without their building are only available on players' maps.
TEST_F(HeroScreen, offersOnlyHeroesWhoseBuildingStands) {
  Prefs::SetInt("bld_war", 0);
  Prefs::SetInt("bld_hunt", 1);
  Visitor pad(With::Gamepad);
  for (const auto& [chosen, offered] : {std::pair{3, 3}, {5, 1}}) {
    Prefs::SetInt(keys::curChar, chosen);
    enter();
    EXPECT_EQ(screen->classIndex, offered);
  }
  game.run(0.2);
  screen->SetGamepadAsSecondPlayer();
  Prefs::SetInt(keys::curCharAlt, 2);
  screen->NextButton->click();
  EXPECT_EQ(screen->classIndex, 3);
  EXPECT_EQ(Prefs::GetInt(keys::curChar), 1);
}

TEST_F(HeroScreen, doesNotWaitForASecondPlayerWhoseGamepadIsGone) {
  for (const bool isHisTurn : {false, true}) {
    SCOPED_TRACE(isHisTurn);
    const int pad = engine::input::fake::connectPad();
    enter();
    screen->SetGamepadAsSecondPlayer();
    ASSERT_TRUE(KeyBinding::isSplitScreen());
    screen->SelectClass(0);
    const auto shop = ItemsShopManager::Instance;
    if (isHisTurn) {
      screen->NextButton->click();
      EXPECT_EQ(screen->classIndex, 1);
      shop->ShowWarning("Does he want it?");
    }
    engine::input::fake::disconnectPad(pad);
    game.run(0.2);
    EXPECT_FALSE(KeyBinding::isSplitScreen());
    EXPECT_FALSE(shop->BuyWarning->isActive());
    EXPECT_EQ(screen->classIndex, 0);
    EXPECT_EQ(Prefs::GetInt(keys::curChar), 0);
    EXPECT_TRUE(screen->characterButtons[0]->interactable());
    screen->NextButton->click();
    EXPECT_TRUE(arrivesAt("world"));
  }
}

TEST_F(HeroScreen, unfoldsTheStatisticsAndLeadsThroughThem) {
  using Statistics = CharacterStatisticDatabase;
  using Types = Statistics::StatisticTypes;
  using Parts = Statistics::StatisticTypesChilds;
  for (const auto& type : engine::enumTable<Types>().members)
    Statistics::UpdateValue_Main(Types(type.value), 1, false);
  for (const auto hero : {CharacterClasses::WARRIOR, CharacterClasses::ARCHER}) {
    Statistics::UpdateValue_Main(Types::killedCreatures, hero, 12, false);
    Statistics::UpdateValue_Main(Parts::killed_normal, hero, 9, false);
    Statistics::UpdateValue_Main(Parts::killed_bosses, hero, 3, false);
    Statistics::UpdateValue_Main(Types::maxFloor, hero, 5 + int(hero), false);
  }
  Statistics::UpdateValue_Main(Types::timeInGame, 125, false);
  enter();
  const auto panel = screen->CharacterStats;
  panel->ChangeTab(int(CharacterStats_CharsScreen::Tabs::Stats));
  game.frame();
  EXPECT_EQ(panel->statsRoot->childCount(), 17);
  const auto line = [&](const char* type) {
    return panel->statsRoot->child(type)->get<CharacterStatisticLine>();
  };
  EXPECT_EQ(line("timeInGame")->text_value_all->text(), "2h 5min");
  EXPECT_EQ(line("killedCreatures")->text_value_all->text(), "24");
  EXPECT_EQ(line("maxFloor")->text_value_all->text(), "6") << "the best hero's";

  const auto kills = line("killedCreatures");
  const auto next = line("floorsCleared")->get<engine::Control>();
  kills->ToggleExpanded();
  game.frame();
  ASSERT_EQ(kills->childsRoot->childCount(), 2);
  const auto lastPart = kills->childsRoot->child(1)->get<engine::Control>();
  EXPECT_EQ(lastPart->down, next);
  EXPECT_EQ(next->up, lastPart);
  kills->ToggleExpanded();
  game.run(0.1);
  EXPECT_EQ(next->navigation, engine::Control::Navigation::Automatic);
  EXPECT_TRUE(kills->get<engine::Control>()->isSelected());
}

TEST_F(HeroScreen, isWorkedByEveryDevice) {
  using Statistics = CharacterStatisticDatabase;
  Statistics::UpdateValue_Main(Statistics::StatisticTypes::killedCreatures, 5, false);
  Statistics::UpdateValue_Main(Statistics::StatisticTypesChilds::killed_normal, 5, false);
  for (const With device : Visitor::everyDevice) {
    SCOPED_TRACE(int(device));
    Prefs::SetInt("curPoints0", 10);
    Prefs::SetInt("WARRIOR_strength", 0);
    Prefs::SetInt("skill_spdAtckStun", 0);
    Visitor visitor(device);
    enter();
    visitor.use("ArcherButton");
    visitor.use("WarriorButton");
    visitor.use(device == With::Gamepad ? "strength" : "strength/raise");
    EXPECT_EQ(Prefs::GetInt("WARRIOR_strength"), 1);
    visitor.use("valuesTab");
    visitor.use("deedsTab");
    visitor.use("killedCreatures");
    EXPECT_TRUE(Visitor::find("killedCreatures/childsRoot/stats_part"));
    visitor.use("stats_toggle_allCharacters");
    visitor.use("skill2");
    visitor.use("BuyButton");
    EXPECT_EQ(Prefs::GetInt("skill_spdAtckStun"), 1);
    EXPECT_EQ(Prefs::GetInt("curSkill0_spd"), 1);
    visitor.back();
    EXPECT_TRUE(arrivesAt("Base"));
    enter();
    visitor.use("NextButton");
    EXPECT_TRUE(arrivesAt("world"));
  }
}
