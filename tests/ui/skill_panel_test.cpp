// Descriptions of skills, and the rows that show them.
#include "game/ui/sheet/skill_panel.h"

#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "game/combat/effects/effect_asset.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "game/skills/character_skill.h"
#include "game/skills/upgrades.h"
#include "game/ui/rows/creature_card.h"
#include "game/ui/sheet/skill_stat.h"
#include "tests/ui/rows_support.h"

using engine::Ref;
using Injector = SkillDamageInjectContainer;
using Kinds = Injector::InjectTypes;
using Conditions = ConditionClass::ConditionType;
using Lines = std::vector<std::string>;

namespace {

// The value is `first` up to level 1 and grows by `step` with each level after it, so 110 with a
// step of 2 gives 110 + 2 * 2 = 114 at level 3. The upgrade applies from level 1 to 50.
Injector growing(Kinds kind, float first, float step, std::vector<ConditionClass> conditions = {}) {
  return {.injectType = kind, .defaultValue = {first, step, {1, 50}}, .conditions = conditions};
}

}  // namespace

// Fills one panel with skill after skill and reads its rows back as text. The panel and the holder
// are shared by all calls in a test, so each call replaces what the one before has shown.
class SkillPanel : public RowsTest {
 protected:
  Ref<Character> hero = engine::spawn(find("CharacterWarrior"))->get<Character>();
  CharSkillDetails& panel = make<CharSkillDetails>("ui/sheet/skill_details");
  // A member, because the panel is given its address and tests go on reading the panel after
  // linesOf has returned.
  SkillHolder holder;

  ~SkillPanel() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // maxLvl is the level up to which the building allows purchases. Hidden rows are skipped, as the
  // player does not see them.
  Lines linesOf(const Ref<CharacterSkill>& skill, int lvl, int maxLvl = 25) {
    holder = {skill, lvl, CharacterStats::_null};
    panel.Initialize(hero, &holder, 99, maxLvl);
    Lines lines;
    for (const auto* row : panel.upgradesRoot->children())
      if (row->isActive()) lines.push_back(read(*row));
    return lines;
  }
  // Wraps the upgrades in a skill that has nothing else. linesOf is called to fill the panel and
  // its result is dropped, because just the upgrade lines inside the rows are wanted, without the
  // cards of summoned creatures.
  Lines upgradesOf(const std::vector<Injector>& injectors, int lvl) {
    const auto skill = engine::makeAsset<CharacterSkill>();
    skill->skillLvls.damageInjectors = injectors;
    linesOf(skill, lvl);
    Lines lines;
    for (const auto& line : panel.upgradesRoot->getAllInChildren<CraftingForgeUI_SkillStat>())
      lines.push_back(read(line->object()));
    return lines;
  }
};

TEST_F(SkillPanel, wordsAnUpgradeByItsKindLevelAndConditions) {
  const Injector range = growing(Kinds::MultiplyRange, 110, 2);
  // The chance starts at 30% and gains 1 per level, so level 2 compares 31 with 32%.
  Injector stun = growing(Kinds::AddTargetDebuff, 0, 0,
                          {{.condition = Conditions::Chance, .condValue = 30, .condPerLvlMod = 1}});
  stun.addDebuffsToTarget = {find<Debuff>("skillStun")};
  // A line shows the present value and the next one. A single value is left at level 0, where
  // nothing is owned yet, at level 25, after which nothing follows, and where the step is 0.
  const struct {
    Injector injector;
    int lvl;
    const char* text;
  } cases[] = {
      {range, 0, "Reach: 110%"},
      {range, 3, "Reach: 114% 116%"},
      {range, 24, "Reach: 156% 158%"},
      {range, 25, "Reach: 158%"},
      {growing(Kinds::AddDamagePercent, 5, 0), 1, "Share of your damage: 100%"},
      {growing(Kinds::Vampire_HP, 2, 0.5f), 2, "A hit steals health: 2.5 > 3"},
      {growing(Kinds::Vampire_HP, 2, 0, {{.condition = Conditions::KillsCount, .condValue = 1}}), 1,
       "A hit steals health: 2 on a kill"},
      {growing(Kinds::Explosion, 40, 0, {{.condition = Conditions::KillsCount, .condValue = 3}}), 1,
       "Explodes for 40% of the damage when it kills 3 or more"},
      {growing(Kinds::AddDamagePercent, 30, 0,
               {{.condition = Conditions::MonsterType,
                 .mobClasses = {MobClassess::animal, MobClassess::undead, MobClassess::demon}}}),
       1, "Damage (animal, undead or demon): +30%"},
      {growing(Kinds::InstantKill, 0, 0,
               {{.condition = Conditions::HP_percent, .condValue = 10, .lessValue = true}}),
       1, "Kills at once, if the target is below 10% health"},
      {stun, 2,
       "The target suffers an effect for 1.0 s with a chance of 31 > 32%: STUNNED Can neither move "
       "nor strike."},
  };
  for (const auto& [injector, lvl, text] : cases)
    EXPECT_EQ(upgradesOf({injector}, lvl), Lines{text}) << "level " << lvl;
}

TEST_F(SkillPanel, anUpgradeThatTakesOverSharesItsLineAndItsSummonIsCompared) {
  Injector rat{.injectSummon = Injector::InjectSummonTypes::SummonCreature,
               .mainType = Injector::InjectGlobalType::Summon};
  // Copied before the levels and the creature are set, so the two share just their kind.
  Injector ghoul = rat;
  rat.defaultValue.lvlsInterval = {1, 4};
  rat.spawnObjData.spawnedPrefab = find("Mobs/Rat");
  ghoul.defaultValue.lvlsInterval = {5, 50};
  ghoul.spawnObjData.spawnedPrefab = find("Mobs/ZombieGhoul");
  // The rat serves levels 1 to 4 and the ghoul takes over at 5. At 3 the next level still brings
  // the rat, and at 5 just the ghoul is left, so one card is enough. At 4 both are compared. That
  // level comes last because the checks after the loop read the panel it leaves behind.
  for (const auto& [lvl, cards] : {std::pair{3, 1u}, {5, 1u}, {4, 2u}}) {
    ASSERT_EQ(upgradesOf({rat, ghoul}, lvl).size(), 1u) << "level " << lvl;
    ASSERT_EQ(panel.upgradesRoot->getAllInChildren<CreaturePreview_Simple>().size(), cards);
  }
  const auto next = panel.upgradesRoot->getAllInChildren<CreaturePreview_Simple>()[1];
  EXPECT_TRUE(read(next->object()).starts_with("[Next level]: GHOUL"));
  EXPECT_TRUE(next->img_statUpgrArrow_HP->object().isActive());
}

TEST_F(SkillPanel, tellsStatesAndCharges) {
  EXPECT_EQ(
      linesOf(find<CharacterSkill>("skill_block"), 2),
      (Lines{"Mana regeneration -40.0%", "Speed -45%", "Damage blocked (physical): 51% 52%"}));
  EXPECT_EQ(linesOf(find<CharacterSkill>("skill_spcArchHide"), 1),
            (Lines{"Mana regeneration -4.2/s > -4.1/s", "Speed -25% > -24%"}));
  const Lines hiding = linesOf(find<CharacterSkill>("skill_spcArchHide"), 12);
  EXPECT_EQ(std::ranges::count_if(
                hiding, [](const auto& line) { return line.starts_with("[When it ends]"); }),
            2);

  // The second charge is available from the third level.
  const auto heavyBlow = find<CharacterSkill>("skill_strAtck");
  const auto marked = [](const std::string& line) { return line.starts_with("[Charge (II)] "); };
  panel.showCharge = true;
  EXPECT_EQ(std::ranges::count_if(linesOf(heavyBlow, 1), marked), 0);
  // Has to be read now, since the next call of linesOf overwrites the label.
  const float firstCharge = std::stof(panel.label_skillState_damage->text());
  EXPECT_EQ(std::ranges::count_if(linesOf(heavyBlow, 3), marked), 4);
  panel.showCharge = false;
  linesOf(heavyBlow, 1);
  // At level 1 the first charge deals 300 / 205, about 1.46 times the damage of the plain blow.
  EXPECT_NEAR(firstCharge / std::stof(panel.label_skillState_damage->text()), 300. / 205, 0.02);
}

TEST_F(SkillPanel, sellsLevelsUpToTheBuildingAndForLessInACamp) {
  // The price follows from the level: 4 * 3 / 2 + 1 = 7 outside, and 5 in the camp. An empty price
  // means that nothing can be bought, and `needs` names the level the player is told about. At
  // level 25 both are empty, as there is nothing left to buy.
  const struct {
    const char* skill;
    int lvl, building;
    Locations place;
    const char *price, *needs;
  } cases[] = {
      {"skill_spdAtckStun", 0, 0, Locations::catacombs, "1", ""},
      {"skill_spdAtck", 4, 5, Locations::catacombs, "7", ""},
      {"skill_spdAtck", 4, 5, Locations::_shop, "5", ""},
      {"skill_spdAtck", 2, 1, Locations::_shop, "3", ""},
      {"skill_spdAtck", 3, 1, Locations::_shop, "", "level 4"},
      {"skill_spdAtckStun", -1, 9, Locations::_shop, "", "level 2"},
      {"skill_spdAtck", 25, 30, Locations::_shop, "", ""},
  };
  for (const auto& [skill, lvl, building, place, price, needs] : cases) {
    // The place is set before the panel is filled, because the price is worked out then.
    run.location = place;
    linesOf(find<CharacterSkill>(skill), lvl, building);
    // A button that cannot be used counts as having no price, whatever its label still says.
    EXPECT_EQ(panel.BuyButton->isUsable() ? panel.buyButText_price->text() : "", price)
        << skill << lvl;
    EXPECT_EQ(panel.upgrade->object().isActive(), *needs != 0) << skill << lvl;
    EXPECT_NE(panel.upgrade->text().find(needs), std::string::npos) << skill << lvl;
  }
}

TEST_F(SkillPanel, noSkillShowsAPlaceholderOrABareNameInAnyLanguage) {
  // Levels 1 and 25 cover both forms of a line, with a next value and without one.
  for (const std::string& language : engine::texts::languages()) {
    engine::texts::language(language);
    for (const auto& skill : engine::resources::all<CharacterSkill>())
      for (const int lvl : {1, 25})
        for (const std::string& line : linesOf(skill, lvl)) {
          // A small letter followed by a capital, as in "spdAtck", gives away the name of an asset
          // or key. Just the letters a to z are compared, so words in other scripts cannot trigger
          // it.
          const auto camel = std::ranges::adjacent_find(
              line, [](char a, char b) { return a >= 'a' && a <= 'z' && b >= 'A' && b <= 'Z'; });
          // Braces, underscores and angle brackets would be left over from placeholders, keys and
          // tags. A line that starts with a colon has a value but no name.
          EXPECT_TRUE(line.find_first_of("{_<") == line.npos && camel == line.end() &&
                      !line.starts_with(":"))
              << skill->path() << ": " << line;
        }
  }
  // The language is global, and the other tests compare English text.
  engine::texts::language("en");
}

TEST_F(SkillPanel, aLineOfTheForgeComparesTwoValues) {
  using Stats = CraftingForgeUI::ItemStats;
  auto& line = make<CraftingForgeUI_ItemStat>("ui/rows/item_stat_line");
  // The stored speed is turned into a percentage: 0.5 is shown as 125% and 1 as 150%. The higher
  // next value gets the colour for better.
  line.SetValue(Stats::Speed_attack, 0.5f, 1, false);
  EXPECT_EQ(read(line.object()), "Speed: 125.0% 150%");
  EXPECT_EQ(line.statValue_next->colour, betterValueColour);
  // The next value is lower than the present one, so it turns red.
  line.SetValue(Stats::Damage_Fire, 30, 12, false);
  EXPECT_EQ(read(line.object()), "Damage (fire): 30 12");
  EXPECT_EQ(line.statValue_next->colour, (engine::Colour{1, 0, 0, 1}));
  // Without a next value the arrow is hidden and the label made transparent. This comes after two
  // comparisons, so it also shows that their colour and arrow do not stay.
  line.SetValue(Stats::Quality, 2, line.noNextValue, true);
  EXPECT_EQ(line.statValue_prev->text(), "Rare");
  EXPECT_EQ(line.statValue_next->colour.a, 0);
  EXPECT_FALSE(line.nextArrow->isActive());
  // The 14 is the length of the tag, which is skipped and left out of the result. The letter after
  // it takes two bytes in UTF-8, so changing a single byte would not be enough.
  EXPECT_EQ(line.ForceFirstUpper("<color=yellow>огонь", 14), "Огонь");
}

TEST_F(SkillPanel, aPlaceForPreyIsFilledEmptyOrClosed) {
  auto& card = make<BestiaryCreaturePreview>("ui/rows/prey_card");
  card.SetLocked();
  EXPECT_EQ(read(card.object()), "-Closed- ");
  EXPECT_FALSE(card.get<engine::Button>()->interactable());
  // The card was closed before, so filling it also has to make its button usable again.
  card.SetCreature(find("Mobs/Rat")->get<Mob>());
  EXPECT_EQ(read(card.object()), "Rat Killed: 0");
  EXPECT_TRUE(card.get<engine::Button>()->interactable());
  card.SetCreature({});
  EXPECT_FALSE(card.img_creaturePreview->object().isActiveInHierarchy());
}

TEST_F(SkillPanel, anOlderEntryTellsItsNextAndPresentValue) {
  const UpgradeClass percent{.valueDefault = 10,
                             .valuePerLvl = 5,
                             .percents = true,
                             .plus = true,
                             .translate = {"Characters/Stats/Damage"}};
  // The text tells the value of the next level: 10 + 5 * 1 = 15 at level 0. At level 2 it is 10 +
  // 5 * 3 = 25, with the present 10 + 5 * 2 = 20 in brackets.
  EXPECT_EQ(percent.GetTranslate(0, false), "+15% Damage");
  EXPECT_EQ(percent.GetTranslate(2, true), "+25% Damage (Now: +20%)");
  // Growth stops at level 25, so 40 gives 10 + 5 * 25 = 135.
  EXPECT_EQ(percent.GetTranslate(40, false), "+135% Damage");
  EXPECT_EQ(
      (UpgradeClass{.valueDefault = 4.6f, .onlyOdd = true, .notInt = true}.GetTranslate(0, true)),
      "3.6 ");
}
