// The character sheet, tested in the sandbox.
#include "game/ui/sheet/sheet.h"

#include "engine/core/time.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk_card.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/monsters/mob.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/kit/empty_list_note.h"
#include "game/ui/rows/creature_card.h"
#include "game/ui/sheet/skill_lines.h"
#include "game/ui/sheet/skill_panel.h"
#include "tests/ui/rows_support.h"
#include "tests/ui/victim.h"
#include "tests/visitor.h"

using engine::Ref;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

// Puts the local hero into a quiet sandbox with 20 points to spend. hero->lvl counts the points
// that are still free, while realLvl is the level shown to the player. The preference "curPoints0"
// holds the saved count, which lags behind hero->lvl as long as purchases are open, that is,
// neither applied nor reset.
class Sheet : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<Character> hero;
  Ref<PlayerController> player;
  Ref<CharacterStatsManager> sheet;

  // The first frame comes before the search so that the monsters and traps of the scene can be
  // found. They are removed because a fight or an arrow would change the health and the timing
  // that tests measure. The building is set to 1, since at 0 the attributes are locked.
  Sheet() {
    engine::scenes::load("sandbox");
    game.frame();
    for (const Ref<Mob>& monster : engine::findAll<Mob>()) destroy(Ref(&monster->object()));
    for (const auto& trap : engine::findAll<TrapArrow>()) destroy(Ref(&trap->object()));
    game.run(0.3);
    hero = GameManager::localHero();
    player = hero->get<PlayerController>();
    sheet = GameManager::Instance->CSM;
    Prefs::SetInt("bld_attributes", 1);
    givePoints(20);
  }
  ~Sheet() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // Sets the free and the saved points together, as they are when no purchase is open.
  void givePoints(int points) { Prefs::SetInt("curPoints0", hero->lvl = points); }
  void open() {
    GameManager::Instance->ShowInventory(true, 0, false);
    GameManager::Instance->InvTabs->ChangeTab(2);
    game.run(0.3);
  }
  int level(SkillType slot) { return player->GetSkill(slot)->lvl; }
  // Takes the number after the slash, so "12/30" gives 30, but the one in front for a rate such as
  // "4.2/s". Without a slash find returns npos, and npos + 1 wraps to 0, so the whole text is
  // read.
  static float numberIn(const Ref<engine::Label>& label) {
    const std::string& text = label->text();
    return std::stof(text.substr(text.ends_with("/s") ? 0 : text.find('/') + 1));
  }
  // The frame lets the note notice a list that has just changed. What counts is whether its label
  // is enabled, as the note itself stays in the list.
  bool isCalledEmpty(const char* list) {
    game.frame();
    const auto note = engine::findByName(list)->getInChildren<EmptyListNote>();
    return note->get<engine::Label>()->isEnabled();
  }
  // Returns the cost of all bought points, outside the camp.
  int worth() {
    // The nth point of an attribute costs n, so an attribute at 3 has cost 1 + 2 + 3 = 3 * 4 / 2 =
    // 6.
    int sum = 0;
    for (const int points :
         {hero->_attEndurance, hero->_attStrength, hero->_attAgility, hero->_attIntelegence})
      sum += points * (points + 1) / 2;
    // A skill starts at level 1 for free. Going on from level lvl costs lvl * 3 / 2 + 1 in whole
    // numbers: 2 for the second level and 4 for the third, 6 together.
    for (int slot = 0; slot < 3; ++slot)
      for (int lvl = 1; lvl < level(SkillType(slot)); ++lvl) sum += lvl * 3 / 2 + 1;
    return sum;
  }
};

class SheetWith : public Sheet, public testing::WithParamInterface<With> {};
INSTANTIATE_TEST_SUITE_P(EveryDevice, SheetWith, testing::ValuesIn(Visitor::everyDevice));

// Walks through one visit to the sheet with each kind of input. The steps build on each other: the
// points left by one part are what the next one expects.
TEST_P(SheetWith, heSpendsResetsAndAppliesPointsWhileTimeStandsStill) {
  const bool pad = GetParam() == With::Gamepad;
  Visitor visitor(GetParam());
  // With a gamepad the row itself is pressed, while the mouse and touch need the button inside it.
  const auto raise = [&](const std::string& row) { visitor.use(pad ? row : row + "/raise"); };
  pad ? visitor.press("back") : visitor.use("openBag");
  visitor.use("sheetTab");
  EXPECT_EQ(engine::time::scale(), 0);

  raise("agility");
  EXPECT_EQ(hero->lvl, 19);
  EXPECT_EQ(GameManager::Instance->InvTabs->freePoints->text(), "19") << "on the tab";
  pad ? visitor.back() : visitor.use("ButtonReset");
  EXPECT_EQ(hero->lvl, 20);
  EXPECT_EQ(hero->_attAgility, 0);

  raise("strength");
  raise("strength");
  // The x button acts on the selected slot, so the gamepad has to move there first.
  if (pad) visitor.reach("fastSkill");
  pad ? visitor.press("x") : visitor.use("fastSkill/btn_upgrade");
  visitor.use("powerSkill");
  visitor.use("btnChargeToggle");
  EXPECT_TRUE(sheet->charSkill_selected->showCharge);
  visitor.use("BuyButton");
  visitor.use("BuyButton");
  EXPECT_FALSE(Visitor::find("BuyButton")) << "the third level is the last without the building";
  if (pad) visitor.press("x");
  // Two strength points cost 1 + 2, the second level of the fast skill 2, and two levels of the
  // power skill 2 + 4, which leaves 20 - 11 = 9. The extra x on the gamepad must not buy anything
  // beyond the last level.
  EXPECT_EQ(hero->lvl, 20 - (1 + 2) - 2 - (2 + 4));
  pad ? visitor.back() : visitor.use("powerSkill");
  EXPECT_FALSE(Visitor::find("charSkill_selected"));
  if (pad) EXPECT_EQ(Visitor::selected(), "powerSkill");
  // Purchases that are still open must not reach the saved count. It drops to 9 when they are
  // applied below.
  EXPECT_EQ(Prefs::GetInt("curPoints0"), 20);

  pad ? visitor.press("y") : visitor.use("ButtonApply");
  EXPECT_EQ(Prefs::GetInt("curPoints0"), 9);
  EXPECT_EQ(Prefs::GetInt("WARRIOR_strength"), 2);
  EXPECT_EQ(Prefs::GetInt("skill_strAtck"), 3);
  // Two strength points and the skill levels 2, 3 and 1 are added up, less 2, which gives 6. The 2
  // makes a hero who has bought nothing begin at 3 - 2 = 1.
  EXPECT_EQ(hero->realLvl, 2 + (2 + 3 + 1) - 2);

  hero->AddPassiveSkill(hero->GetRandomPerks(1).at(0));
  visitor.use("perksTab");
  // The perk is a random one, so its row gets a fixed name by which the visitor can find it.
  sheet->passivesContainer_main->child(0)->name = "firstPerk";
  visitor.use("firstPerk");
  EXPECT_TRUE(PassiveSkillsUI::Instance->actualSkillCard->object().isActiveInHierarchy());
  // Closing the card goes back to the sheet, which is still open, so time must not start again.
  visitor.back();
  game.run(0.5);
  EXPECT_EQ(engine::time::scale(), 0);
  for (const char* control : {"effectsTab", "overviewTab", "damageSum", "defenceSum"})
    visitor.use(control);
  EXPECT_TRUE(Visitor::find("damageSlash"));
  // This purchase is left open on purpose. Changing to the bag then asks for confirmation, and
  // confirming drops it: the points return to 9 and endurance to 0.
  raise("endurance");
  visitor.use("bagTab");
  pad ? visitor.press("a") : visitor.use("WarningPopup/btn_confirm");
  EXPECT_TRUE(Visitor::find("bagPanel"));
  EXPECT_EQ(hero->lvl, 9);
  EXPECT_EQ(hero->_attEndurance, 0);
  EXPECT_EQ(Visitor::find("heroLevel")->get<engine::Label>()->text(),
            "Level " + std::to_string(hero->realLvl));
}

TEST_F(Sheet, pointsAddUpWhateverIsPressed) {
  Prefs::SetInt("bld_war", 6);
  givePoints(300);
  Visitor visitor(With::Mouse);
  // Whatever is pressed, the free points and the worth of all purchases must add up to the 300
  // given at the start. The round serves as the seed, so a failing round can be repeated.
  for (int round = 0; round < 12; ++round) {
    // The random presses may have closed the sheet.
    if (!sheet->object().isActiveInHierarchy()) open();
    visitor.mash(25, round);
    ASSERT_EQ(hero->lvl + worth(), 300) << "round " << round;
    // When nothing can be reset, no purchase is open, and the saved count has to match the free
    // points.
    if (!sheet->canReset()) ASSERT_EQ(Prefs::GetInt("curPoints0"), hero->lvl) << "round " << round;
    // Applying in every third round mixes paid purchases with open ones, so that a reset has to
    // tell them apart.
    if (round % 3 == 0) sheet->ApplyUpgrades();
  }
  // Without this the test would also pass if the presses had bought next to nothing.
  EXPECT_GT(worth(), 5);
}

TEST_F(Sheet, theBuildingCapsAttributes) {
  givePoints(100);
  open();
  // Ten of the twelve clicks count. They cost 1 + 2 + ... + 10 = 55 of the 100 points, and the
  // last two must take nothing.
  for (int i = 0; i < 12; ++i) sheet->stats_EndButton->click();
  EXPECT_EQ(hero->_attEndurance, 10);
  EXPECT_EQ(hero->lvl, 45);
  EXPECT_EQ(sheet->stats_EndPrice->text(), "-");
  EXPECT_FALSE(sheet->lockscreen_stats->isActive());

  Prefs::SetInt("bld_attributes", 0);
  // The reset pays back all 55 points. The click after it meets a locked attribute, so the count
  // stays at 100.
  sheet->ResetUpgrades();
  sheet->stats_EndButton->click();
  EXPECT_EQ(hero->lvl, 100);
  EXPECT_TRUE(sheet->lockscreen_stats->isActive());

  // The badge is the parent of the label. With the attributes locked, the cheapest purchase left
  // is a skill level for 2 points, so a single point must hide it.
  const auto badge = GameManager::Instance->InvTabs->freePoints->object().parent();
  EXPECT_TRUE(badge->isActive());
  hero->lvl = 1;  // not enough for a skill
  game.frame();
  EXPECT_FALSE(badge->isActive());
}

TEST_F(Sheet, openPointsSurviveASaveALevelAndASecondPressOnTheTab) {
  open();
  sheet->UpgradeAttribute(0);
  GameManager::Instance->InvTabs->ChangeTab(2);
  EXPECT_TRUE(sheet->canReset());
  // One point is in an open purchase, so 19 are free. Saving has to write 20, as if the purchase
  // had not been made, or quitting the game now would lose the point.
  GameManager::Instance->SavePrefs();
  EXPECT_EQ(Prefs::GetInt("curPoints0"), 20);

  engine::time::scale(1);  // as in games with friends
  // The bar is full, so the next experience brings a level and with it a point: 19 + 1 = 20. The
  // reset then returns the open one, which makes 21.
  hero->xp_cur = hero->xp_max;
  hero->AddXP(30, false, {}, true);
  game.run(1);
  EXPECT_EQ(sheet->txt_PointsValue->text(), "20") << "shown at once";
  sheet->ResetUpgrades();
  EXPECT_EQ(hero->lvl, 21);
}

TEST_F(Sheet, aHeroWhoOutlivesTheSceneGetsHisOpenPointsBack) {
  open();
  sheet->UpgradeAttribute(0);
  sheet->charSkillPreview_long_1->Btn_UpgradeSkill();
  ASSERT_EQ(hero->lvl, 17);
  // The hero is kept while the sheet that knows his open purchases goes with the old scene. The
  // attribute for 1 and the skill level for 2 must be refunded, which brings 17 back to 20.
  engine::scenes::keep(&hero->object());
  engine::scenes::load("sandbox");
  game.frame();
  EXPECT_EQ(hero->lvl, 20);
  EXPECT_EQ(worth(), 0);
  EXPECT_EQ(Prefs::GetInt("realLvl_0"), 1);
}

TEST_P(SheetWith, hisCompanionsHaveAPage) {
  const auto cards = [&] {
    return sheet->companionsContainer->getAllInChildren<CreaturePreview_Simple>();
  };
  open();
  Visitor visitor(GetParam());
  visitor.use("sheet/companionsTab");
  EXPECT_TRUE(cards().empty() && isCalledEmpty("company"));
  for (const char* kind : {"Mobs/Pet_Dog", "Mobs/Mercenary_Archer"})
    player->AddPet(engine::spawn(engine::resources::find<engine::SceneObject>(kind)), false, true);
  // The dead archer must not get a card, which leaves the dog alone on the page.
  player->Pets.back()->get<Creature>()->alive = false;
  // The page is filled when it is opened, so it has to be left and entered again to show the new
  // companions.
  visitor.use("sheet/overviewTab");
  visitor.use("sheet/companionsTab");
  ASSERT_EQ(cards().size(), 1u);
  EXPECT_FALSE(isCalledEmpty("company"));
  EXPECT_EQ(cards()[0]->label_stat_HP->text(), "45");
}

TEST_F(Sheet, applyingKeepsExperienceThatStaysBelowTheNextLevel) {
  open();
  // Both rounds use the same hero. The first purchase costs 1 and the second 2, so 17 points are
  // left at the second check. There 5000 is cut to (150 + 1785) / 2 = 967.5, while 100 was low
  // enough to stay.
  for (const auto& [before, after] : {std::pair{100.f, 100.f}, {5000.f, (150 + 105 * 17) / 2.f}}) {
    hero->xp_cur = before;
    sheet->UpgradeAttribute(0);
    sheet->ApplyUpgrades();
    EXPECT_FLOAT_EQ(hero->xp_cur, after);
  }
}

TEST_F(Sheet, showsWhatHeDealsRegainsAndWalks) {
  hero->damageMod_fire = 0.5f;
  hero->art_moveSpeed = 20;
  hero->eff_speedOutOfBattle = 10;
  hero->PassiveSkills().AddParams(PerkEffectTypes::stats_DmgWeaponPercent, 50);
  hero->Att_Endurance(10);
  hero->Att_Agility(4);
  // The sheet is opened after the values are set, so that its labels are worked out from them.
  open();
  sheet->Btn_ExpandStatLine(0);
  float dealt = 0;
  // Damage is rolled anew for each hit, so the label is compared with the average of 4000 rolls.
  for (int i = 0; i < 4000; ++i) dealt += float(hero->DamageFull()) / 4000;
  EXPECT_NEAR(numberIn(sheet->txt_damageValue), dealt, 0.15);
  EXPECT_TRUE(Visitor::find("damageFire"));
  EXPECT_FALSE(Visitor::find("damageIce"));
  // The two bonuses multiply: 1.2 * 1.1 = 1.32. Added up they would give 130%.
  EXPECT_EQ(sheet->txt_speedMove->text(), "132.0%");

  // Time stands still while the sheet is open, so nothing would regenerate.
  GameManager::Instance->ShowInventory(false, 0, false);
  game.run(0.3);
  // Starting at 1 leaves room to recover for the full two seconds. Half of the gain is then the
  // rate per second that the label shows.
  hero->HP = hero->ST = 1;
  game.run(2);
  EXPECT_NEAR((hero->HP - 1) / 2, numberIn(sheet->txt_hpRegValue), 0.02);
  EXPECT_NEAR((hero->ST - 1) / 2, numberIn(sheet->txt_mpRegValue), 0.1);
}

TEST_F(Sheet, aSkillOfAnItemCanBeExchangedForHisOwn) {
  // Remembered before LoadDefault puts the skill of the weapon into this slot.
  const auto own = player->GetSkill(SkillType::SpeedAttack)->skill;
  hero->Weapon->defaultSkill = engine::resources::find<CharacterSkill>("skill_spdAtckStun");
  hero->Weapon->defSkillStat = CharacterStats::STR;
  hero->Weapon->replaceSkillOnlyOtherClass = false;
  hero->_attStrength = 9;
  player->LoadDefault(false);
  open();
  EXPECT_EQ(Prefs::GetInt("realLvl_0"), 9 + 1) << "what the weapon brings is not learnt";
  hero->_attStrength = 0;
  Visitor visitor(With::Mouse);
  // A skill lent by the weapon cannot be raised, neither in its slot nor in its details.
  EXPECT_FALSE(Visitor::find("fastSkill/btn_upgrade"));
  visitor.use("fastSkill");
  EXPECT_FALSE(Visitor::find("BuyButton"));
  sheet->ShowReplaceSkills();
  // Going back closes the list of choices but must keep the details open, as the next step needs
  // their button.
  sheet->goBack();
  visitor.use("btn_replaceSkill");
  const auto choices = sheet->selectSkillRoot->getAllInChildren<SelectSkill_ListItem>();
  ASSERT_EQ(choices.size(), 2u);
  EXPECT_EQ(choices[1]->label_title->text(), "[STUNNING CUT (lv. 1)]");
  // The first choice is his own skill. Once it is back in the slot it can be bought again, here
  // from level 1 to 2.
  choices[0]->Btn_OnClick();
  game.frame();
  visitor.use("BuyButton");
  visitor.use("ButtonApply");
  EXPECT_EQ(player->GetSkill(SkillType::SpeedAttack)->skill, own);
  EXPECT_EQ(level(SkillType::SpeedAttack), 2);
}

TEST_F(Sheet, listsPerkSlotsAndSortsEffects) {
  // Passive effects are listed with the equipment and the others as active, which makes one and
  // two rows. The debuff added below has no title and must not appear in either list.
  for (const bool passive : {true, false, false}) {
    const auto buff = engine::makeAsset<Buff>();
    buff->titleLocalized = {"UI/Words/Heal"};
    buff->Passive = passive;
    hero->buffsList.push_back(buff);
  }
  hero->buffsList.push_back(engine::makeAsset<Debuff>());  // has no title
  open();
  sheet->ChangeTab(2);
  EXPECT_EQ(sheet->effectsContainer_equipment->childCount(), 1);
  EXPECT_EQ(sheet->effectsContainer_active->childCount(), 2);
  EXPECT_FALSE(isCalledEmpty("lasting"));

  // The ring is set directly on the hero, so the sheet learns of it when the tab is left and
  // opened again.
  hero->Ring1 = engine::makeAsset<SO_ItemRing>();
  hero->Ring1->curseEffects = {engine::resources::find<ItemEffectCurse>("Curse - Daze")};
  sheet->ChangeTab(1);
  sheet->ChangeTab(2);
  EXPECT_EQ(sheet->effectsContainer_equipment->childCount(), 2) << "the curse of a ring";
  sheet->ChangeTab(1);
  EXPECT_TRUE(isCalledEmpty("bonuses"));
  // The number of rows follows the building: 4 without it, 6 at 2 and 8 at 6. Tab 0 comes in
  // between so that the list is filled anew.
  for (const auto& [building, rows] : {std::pair{-1, 4}, {2, 6}, {6, 8}}) {
    Prefs::SetInt("bld_perkSlots", building);
    sheet->ChangeTab(0);
    sheet->ChangeTab(1);
    EXPECT_EQ(sheet->passivesContainer_main->childCount(), rows);
  }
}

TEST_F(Sheet, aSkillDealsWhatItsDetailsSayAtItsFirstAndLastLevel) {
  // Without the spread of the weapon and without critical hits, each blow deals a fixed amount
  // that can be compared with the label.
  hero->ringEff_disableMinMaxWeapDamage = true;
  hero->criticalChance = -1000;
  hero->Att_Strength(6);
  hero->PassiveSkills().AddParams(PerkEffectTypes::stats_DmgPercent_AllTypes, 20);
  // The sheet is not opened here, so it has to be told whose skills it describes.
  sheet->SetCharacter(hero);
  constexpr float pointBlank = 1.15f;  // bonus for all projectiles at close range
  const std::pair<const char*, float> cases[] = {
      {"skill_spdAtck", 1},          {"skill_spdAtckStun", 1},
      {"skill_spdAtckDmg", 1},       {"skill_strAtck", 1},
      {"skill_strAtck360", 1},       {"skill_strAtckRange", pointBlank},
      {"skill_spdArch", pointBlank}, {"skill_spdArchSpeed", pointBlank},
      {"skill_strArch", pointBlank}, {"skill_strArchThrough", pointBlank}};
  for (const auto& [name, factor] : cases)
    for (const int lvl : {1, 25}) {
      const auto skill = engine::resources::find<CharacterSkill>(name);
      player->SetSkill(SkillType::SpeedAttack, skill, lvl, CharacterStats::_null);
      sheet->ShowDetails(player->GetSkill(SkillType::SpeedAttack));
      const float told = std::stof(sheet->charSkill_selected->label_skillState_damage->text());

      const auto victim = standBefore(*hero, game);
      skill->Activate(skill->skillLvls, hero->DamageFull(), player, lvl, true, true);
      // Arrows need some frames to arrive. The loop ends with the first loss of health, or after
      // 30 frames if nothing hits.
      for (int i = 0; i < 30 && victim->HP >= 1000; ++i) game.frame();
      // The label leaves out the bonus for close range, so it is divided out: a loss of 23 stands
      // for 23 / 1.15 = 20.
      EXPECT_NEAR((1000 - victim->HP) / factor, told, 0.06) << name << " at level " << lvl;
      destroy(Ref(&victim->object()));
      // Nothing may return and hit the next victim.
      for (const auto& arrow : engine::findAll<ArrowController>())
        arrow->returnToFather ? game.run(2) : destroy(Ref(&arrow->object()));
    }
}

TEST_F(Sheet, onHalfAScreenTheAttributesStayBesideValuesOrSkills) {
  KeyBinding::Instance->_splitScreenMod = KeyBinding::SplitScreenMod::TwoGamepads;
  KeyBinding::Instance->AddPlayer();
  KeyBinding::_splitScreenHalfInventory = true;
  // The flag is static and would outlive this test, even one that fails early.
  const engine::OnExit restore([] { KeyBinding::_splitScreenHalfInventory = false; });
  open();
  // Half a screen has room for two panels. The attributes stay in both rounds, beside the values
  // first and, after the switch below, beside the skills.
  for (const char* side : {"valuesPanel", "skillsPanel"}) {
    for (const char* name : {side, "attributesPanel"}) {
      const engine::Rect place = Visitor::find(name)->get<engine::RectTransform>()->onScreen();
      // Each panel must lie completely between 0 and 640, its own half of the width.
      EXPECT_TRUE(place.x >= 0 && place.max().x <= 640) << name;
    }
    GameManager::Instance->InvTabs->splitScreenHalfInvIsLeft = false;
    GameManager::Instance->InvTabs->UpdateSplitScreenState();
    game.frame();
  }
}
