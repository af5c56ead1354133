// The bestiary: what it lists at each level of the library, what ranks pay, and the hunter's prey.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/recycling_list.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/camp/fortress/creature_details.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/bestiary.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/monsters/affix.h"
#include "game/monsters/mob.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/pages/bestiary_list.h"
#include "game/ui/rows/bestiary_row.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/start.h"
#include "tests/visitor.h"

using engine::Ref;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

class Bestiary : public testing::TestWithParam<With> {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};

  Bestiary() {
    SettingsManager::StaticResetAllSettings();
    Prefs::SetInt("catacombs", 1);
    Prefs::SetInt("bld_base", 1);
  }
  ~Bestiary() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  static void slay(const std::string& id, int count) {
    Prefs::SetInt(keys::besty_count_ + id, count);
  }
  void comeHome(int library) {
    Prefs::SetInt(keys::bld_bestiary, library);
    skipLessons();
    engine::scenes::load("Base");
    game.run(2);
  }
  static BasicListAdapterBestiary& list() { return *BasicListAdapterBestiary::Instance; }
  static BestiaryDetailsManager& details() { return *BestiaryDetailsManager::Instance; }
  static std::vector<std::string> rows() {
    std::vector<std::string> ids;
    for (const auto& mob : list().SortedMobs) ids.push_back(mob->creatureID);
    return ids;
  }
  static bool isOpen() { return BestiaryUI::Instance->UI->isActive(); }
};
INSTANTIATE_TEST_SUITE_P(EveryDevice, Bestiary, testing::ValuesIn(Visitor::everyDevice));

TEST_P(Bestiary, paysARankOnceAndShowsACreature) {
  slay("rat", 250);
  slay("skeleton", 3);
  comeHome(1);
  const auto fortress = BaseManager::Instance;
  EXPECT_EQ(fortress->bestiaryButtonText->text(), "1");
  const auto& buildings = fortress->buildingsDB;
  const auto isTooDear = [](const auto& one) { return one->canBeBuilt() && !one->isAffordable(); };
  fortress->ButtBuilding(int(std::ranges::find_if(buildings, isTooDear) - buildings.begin()));
  EXPECT_FALSE(fortress->butUpgradeBuilding->interactable());
  Visitor visitor(GetParam());
  visitor.use("bestiaryButton");
  game.run(1);
  ASSERT_TRUE(isOpen());
  EXPECT_EQ(rows(), (std::vector<std::string>{"rat", "skeleton"}));  // those with a reward first

  const int due = list().SortedMobs[0]->GetRankRewardPayout(), before = Prefs::GetInt(keys::money);
  EXPECT_GT(due, 0);
  visitor.use("Btn_GetReward");
  EXPECT_EQ(Prefs::GetInt(keys::money), before + due);
  game.run(1);
  list().OnRankRewardButtonClick(0);
  EXPECT_EQ(Prefs::GetInt(keys::money), before + due);

  visitor.use("SelectButton");
  game.run(0.5);
  ASSERT_TRUE(details().isShowed);
  EXPECT_EQ(details().txt_score->text(), "250");
  visitor.back();
  game.run(0.5);
  EXPECT_FALSE(details().isShowed);
  ASSERT_TRUE(isOpen());
  visitor.back();
  game.run(1);
  EXPECT_FALSE(isOpen());
  EXPECT_TRUE(fortress->butUpgradeBuilding->interactable());  // with the reward
  comeHome(1);
  EXPECT_FALSE(fortress &&
               BaseManager::Instance->bestiaryButtonText->object().isActiveInHierarchy());
}

TEST_P(Bestiary, listsThePlacesThatAreChosen) {
  slay("rat", 1);
  comeHome(2);
  Visitor visitor(GetParam());
  visitor.use("bestiaryButton");
  game.run(1);
  if (GetParam() == With::Gamepad) {
    visitor.press("x");
    game.run(0.5);
    visitor.press("a");
  } else {
    visitor.use("choosePlaces");
    game.run(0.5);
    visitor.use("place_choice");
  }
  visitor.back();
  game.run(0.5);
  EXPECT_TRUE(isOpen());
  EXPECT_TRUE(rows().empty());
  comeHome(2);
  BaseManager::Instance->ShowBestiary(true);
  game.run(0.5);
  EXPECT_TRUE(rows().empty());
}

// Places inside others cannot be selected, and where they lead is never saved.
TEST_P(Bestiary, keepsCreaturesOfInnerPlacesAsTheLibraryGrows) {
  slay("lairBear", 3);
  slay("rat", 250);
  comeHome(1);
  Visitor visitor(GetParam());
  visitor.use("bestiaryButton");
  game.run(1);
  EXPECT_EQ(rows().size(), 2u);
  visitor.back();
  game.run(1);
  slay("goblinButcher", 1);
  Prefs::SetInt(keys::bld_bestiary, 2);
  visitor.use("bestiaryButton");
  game.run(1);
  EXPECT_EQ(std::ranges::count(rows(), "lairBear") + std::ranges::count(rows(), "goblinButcher"),
            2);
  slay("rat", 1);  // gives it a row that another creature has used
  list().UpdateLocationsList();
  game.run(0.1);
  const auto fresh = list().list->rowTemplate->get<BestiaryObjectViewsHolder>();
  for (const auto& row : engine::findAll<BestiaryObjectViewsHolder>()) {
    EXPECT_GT(row->locationsContainer->childCount(), 0) << row->titleText->text();
    EXPECT_EQ(row->rankProgressBG->colour, fresh->rankProgressBG->colour) << row->titleText->text();
  }
}

// The list creates rows only for what is visible.
TEST_P(Bestiary, scrollsToTheLastCreature) {
  comeHome(1);
  BaseManager::Instance->ShowBestiary(true);
  for (const auto& mob : list().Mobs) slay(mob->creatureID, 1);
  list().UpdateLocationsList();
  game.run(0.5);
  const auto all = engine::findAll<BestiaryObjectViewsHolder>();
  EXPECT_LT(all.size(), 14u);
  Visitor visitor(GetParam());
  const int last = int(rows().size()) - 1;
  const engine::Vec2 middle = list().list->get<engine::RectTransform>()->onScreen().centre();
  if (GetParam() == With::Gamepad) {
    for (int i = 0; i < last; ++i) visitor.press("dpdown");
    visitor.press("a");
  } else {
    if (GetParam() == With::Mouse) {
      engine::input::fake::mouseMove(middle);
      engine::input::fake::wheel(-200);
      game.run(0.5);
    }
    for (int i = 0; GetParam() == With::Touch && i < 40; ++i) {
      visitor.drag(middle, middle + engine::Vec2{0, 200});
      game.run(0.5);
    }
    const auto row = list().list->rowAt(last);
    ASSERT_TRUE(row);
    visitor.point(row->get<BestiaryObjectViewsHolder>()
                      ->selectButton->get<engine::RectTransform>()
                      ->onScreen()
                      .centre());
  }
  game.run(0.5);
  ASSERT_TRUE(details().isShowed);
  EXPECT_EQ(details().tempCreature->creatureID, rows().back());
}

using BestiaryLevels = Bestiary;

TEST_F(BestiaryLevels, bearRandomInput) {
  for (const char* id : {"rat", "skeleton", "troll", "wolf", "bossSlime"}) slay(id, 500);
  Prefs::SetInt(keys::curChar, int(CharacterClasses::HUNTER));
  Prefs::SetInt(keys::hunterPreyMax, 1);
  comeHome(5);
  BaseManager::Instance->ShowBestiary(true);
  game.run(0.5);
  Visitor(With::Mouse).mash(250, 5);
}

TEST_F(BestiaryLevels, growWithTheLibrary) {
  slay("rat", 1);
  slay("skeleton", 1);
  slay("goblinSwordsman", 400);
  struct Case {
    int level, rows, homes;
    bool types, resistances;
  };
  for (const auto& [level, known, homes, types, resistances] : {Case{1, 2, 0, false, false},
                                                                {2, 2, 1, false, false},
                                                                {3, 2, 1, true, false},
                                                                {4, 2, 1, true, true}}) {
    SCOPED_TRACE(level);
    comeHome(level);
    BaseManager::Instance->ShowBestiary(true);
    game.run(1);
    EXPECT_EQ(rows().size(), 3u);
    const auto row = engine::findFirst<BestiaryObjectViewsHolder>();
    EXPECT_EQ(row->locationsContainer->childCount(), homes);
    for (const char* id : {"rat", "skeleton"}) {
      for (int i = 0; i < 3; ++i)
        if (rows()[std::size_t(i)] == id) list().CreatureSelect(i);
      // Tips whose terms have no text fail the test.
      for (const auto& tip : details().object().getAllInChildren<TipOnSelect>()) tip->GetText();
    }
    EXPECT_EQ(details().txtDet_damageType->object().parent()->isActive(), types);
    details().tempCreature->ResistStruct.fire = -20;
    details().SwitchShowResist();
    EXPECT_EQ(details().txtDet_resist_fire->object().parent()->isActive(), resistances);
    details().tempCreature->ResistStruct.fire = 0;
  }
  comeHome(5);
  BaseManager::Instance->ShowBestiary(true);
  game.run(1);
  EXPECT_GT(rows().size(), 20u);
  EXPECT_EQ(std::ranges::count(rows(), "slimeSmall"), 0);  // hidden until the first one is killed
}

TEST_F(BestiaryLevels, markTheOpenCreatureOnItsOwnPage) {
  for (const char* id : {"rat", "bossSlime"}) slay(id, 1);
  comeHome(1);
  BaseManager::Instance->ShowBestiary(true);
  game.run(1);
  list().CreatureSelect(0);
  for (const int marked : {-1, 0}) {
    BestiaryUI::Instance->SwitchTab(marked == 0 ? 0 : 1);
    EXPECT_EQ(rows().size(), 1u);
    EXPECT_EQ(list().selectedIndex, marked);
  }
}

TEST_F(BestiaryLevels, lendTheGamepadsButtonsToTheOpenPage) {
  slay("bugFire", 1);
  comeHome(4);
  Visitor visitor(Visitor::With::Gamepad);
  visitor.use("bestiaryButton");
  game.run(1);
  const auto hasHint = [](const char* name) { return bool(Visitor::find(name)); };
  for (const bool isOpen : {false, true, false}) {
    EXPECT_EQ(details().isShowed, isOpen);
    for (const char* hint : {"headers/padR", "choosePlaces/pad"}) EXPECT_EQ(hasHint(hint), !isOpen);
    for (const char* hint : {"tabs/padR", "resistsListIndicator/pad"})
      EXPECT_EQ(hasHint(hint), isOpen) << hint;
    if (isOpen) {
      visitor.press("x");
      EXPECT_TRUE(hasHint("fireRow"));
      visitor.press("righttrigger");
      EXPECT_EQ(details().tab, BestiaryDetailsManager::DescrTabs::locations);
    }
    isOpen ? visitor.back() : visitor.press("a");
  }
}

TEST_F(BestiaryLevels, takeAndGiveSingleRows) {
  for (const char* id : {"rat", "skeleton", "wolf"}) slay(id, 1);
  comeHome(1);
  BaseManager::Instance->ShowBestiary(true);
  game.run(1);
  const auto all = list().Data;
  const auto titles = [] {
    std::vector<std::string> shown;
    for (const auto& row : list().list->rows())
      shown.push_back(row->get<BestiaryObjectViewsHolder>()->titleText->text());
    return shown;
  };
  const auto before = titles();
  ASSERT_EQ(before.size(), 3u);
  list().RemoveItemsFrom(0, 2);
  list().AddItemsAt(0, {all[1]});
  list().RetrieveDataAndUpdate(2);
  game.frame();
  EXPECT_EQ(titles(), (std::vector<std::string>{before[1], before[2], before[0], before[1]}));
}

TEST_F(BestiaryLevels, sortTheKnownOnesFirst) {
  comeHome(1);
  BaseManager::Instance->ShowBestiary(true);
  slay("rat", 9);
  slay("wolf", 70);
  slay("troll", 70);
  using Sort = BasicListAdapterBestiary::SortTypes;
  const auto first = [&](Sort sort, bool inverse) {
    std::vector<std::string> ids;
    for (const auto& mob : sortedForBestiary(list().Mobs, sort, inverse))
      if (ids.size() < 3) ids.push_back(mob->creatureID);
    return ids;
  };
  using Ids = std::vector<std::string>;
  EXPECT_EQ(first(Sort::score, false), (Ids{"rat", "troll", "wolf"}));
  EXPECT_EQ(first(Sort::rank, true), (Ids{"wolf", "troll", "rat"}));
  EXPECT_EQ(first(Sort::name, false), (Ids{"rat", "troll", "wolf"}));
}

TEST_F(BestiaryLevels, tellWhatARealMonsterOfThatLevelHas) {
  slay("skeleton", 60);
  slay("bossSlime", 60);
  comeHome(4);
  BaseManager::Instance->ShowBestiary(true);
  game.run(1);
  list().CreatureSelect(0);
  const auto model = engine::resources::find<Mob>("Mobs/Skeleton");
  ASSERT_EQ(details().tempCreature, model);
  for (const int level : {1, 8, 11}) {
    SCOPED_TRACE(level);
    details().detLvl_slider->value(float(level));
    const auto real = model->GetMobStatsAtLvl(level);
    EXPECT_EQ(details().txtDet_hp->text(), engine::texts::number(real.hpMax, "F1"));
    EXPECT_EQ(details().txtDet_damage->text(), engine::texts::number(real.attackDamage, "F1"));
    EXPECT_EQ(details().txtDet_xp->text(),
              std::to_string(Mob::ExperienceAtLevel(model->XP_price, level)));
  }
  details().detLvl_inputField->text("400");  // above the highest level met so far
  details().OnChangeInputFieldValue();
  EXPECT_EQ(details().selectedLvl, 11);
}

TEST_F(BestiaryLevels, markPreyInOnePlaceOnly) {
  slay("rat", 200);
  Prefs::SetInt(keys::besty_rankReward_ + std::string("rat"), 5);
  Prefs::SetInt(keys::curChar, int(CharacterClasses::HUNTER));
  Prefs::SetInt(keys::hunterPreyMax, 5);  // as after the perk's last level
  comeHome(1);
  BaseManager::Instance->ShowBestiary(true);
  game.run(1);
  list().CreatureSelect(0);
  const auto prey = [](int slot) {
    return Prefs::GetString(keys::besty_prey_ + std::to_string(slot), "");
  };
  const auto mark = [&](const char* card) {
    Visitor visitor(With::Gamepad);
    visitor.press("y");
    game.run(0.5);
    visitor.use(card);
    game.run(1);
    EXPECT_FALSE(details().Window_SetPrey->isActive());
  };
  mark("prey4");
  EXPECT_EQ(prey(4), "rat");
  mark("prey0");
  EXPECT_EQ(prey(0), "rat");
  EXPECT_EQ(prey(4), "");
  mark("prey0");
  EXPECT_EQ(prey(0), "");
}

TEST_F(BestiaryLevels, beginAtTheFirstAffixEachTime) {
  slay("skeleton", 60);
  for (const char* affix : {"big", "mad"})
    Prefs::SetInt(keys::besty_upper_ + std::string(affix) + "_skeleton", 1);
  comeHome(1);
  BaseManager::Instance->ShowBestiary(true);
  game.run(1);
  Visitor visitor(With::Gamepad);
  const auto open = [&] {
    list().CreatureSelect(0);
    details().SelectTab(int(BestiaryDetailsManager::DescrTabs::upgrades));
    visitor.press("dpdown");
    EXPECT_EQ(details().tempUpper, MobUppers::big);
  };
  open();
  visitor.press("dpdown");
  EXPECT_EQ(details().tempUpper, MobUppers::mad);
  visitor.back();
  open();
}

TEST_F(BestiaryLevels, payAllRewardsAtOnceIfThereAreThirteenOrMore) {
  comeHome(1);
  BaseManager::Instance->ShowBestiary(true);
  game.run(0.5);
  for (int i = 0; i < 12; ++i) slay(list().Mobs[std::size_t(i)]->creatureID, 50);
  list().UpdateLocationsList();
  EXPECT_FALSE(list().IsCollectAllAvailable());
  slay(list().Mobs[12]->creatureID, 500);
  list().UpdateLocationsList();
  EXPECT_TRUE(list().IsCollectAllAvailable());
  int sum = 0;
  for (const auto& [mob, rank] : list().mobRankRewards) sum += mob->GetRankRewardPayout();
  const int before = Prefs::GetInt(keys::money);
  Visitor(With::Mouse).use("btn_collectAllRankRewards");
  game.run(1);
  EXPECT_EQ(Prefs::GetInt(keys::money), before + sum);
  EXPECT_EQ(list().pendingRewards(), 0);
  EXPECT_TRUE(BaseManager::Instance->needSaving);  // also in the account
}

// A run counts gold on its own and saves it at its end.
TEST_F(BestiaryLevels, payInARunToo) {
  slay("rat", 50);
  Prefs::SetInt(keys::bld_bestiary, 1);
  engine::scenes::load("floor_catacombs");
  game.run(3);
  const auto run = GameManager::Instance;
  run->ShowInventory(true, 0, false);
  game.run(0.5);
  Visitor visitor(With::Gamepad);
  visitor.use("bestiaryTab");
  game.run(0.5);
  const int due = list().SortedMobs.at(0)->GetRankRewardPayout();
  visitor.use("Btn_GetReward");
  EXPECT_EQ(Prefs::GetInt(keys::money), due);  // saved at once, in case the game is killed
  EXPECT_EQ(run->Inventory->txt_Coins->text(), std::to_string(due));
  game.run(0.5);
  run->SavePrefs();
  EXPECT_EQ(Prefs::GetInt(keys::money), due);
  visitor.back();
  game.run(0.5);
  EXPECT_EQ(run->InvTabs->currentTab, InventoryTabs::Tabs::INVENTORY);
  EXPECT_TRUE(run->InvTabs->object().isActive());
}
