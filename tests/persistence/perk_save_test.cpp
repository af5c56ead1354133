#include <climits>

#include "engine/core/random.h"
#include "support.h"
#include "tests/heroes/heroes.h"
#include "tests/heroes/perk_cards.h"

namespace {

using engine::log::Level;
using Catalogue = PassiveSkillsDatabase;
using Numbers = std::vector<int>;
using Types = PassiveSkillTypes;

struct PerkSave : HeroArena {
  DungeonSaving& saving = services->add<DungeonSaving>();

  static std::string textOf(Character& hero) {
    Dung record;
    DungeonSaving::SaveCharacter_Perks(record, &hero);
    return engine::json::save(record);
  }

  Character& restored(std::string_view text) {
    Character& fresh = hero();
    engine::log::forget();
    saving.LoadCharacter_Perks(recordFrom<Dung>(text), &fresh);
    return fresh;
  }
};

}  // namespace

TEST_F(PerkSave, anySetOfPerksComesBackEqual) {
  auto perks = Catalogue::GetSkillsArray();
  auto& dice = engine::random();
  dice.shuffle(perks);
  while (!perks.empty()) {
    Character& before = hero();
    for (int i = 0; i < 7 && !perks.empty(); ++i, perks.pop_back())
      for (int level = 0, last = dice.range(0, perks.back()->maxLvl() + 1); level <= last;
           ++level) {
        const auto card = engine::clone(perks.back());
        card->SetLvl(level);
        before.AddPassiveSkill(card);
      }
    for (int i = 0; i < 6; ++i)
      before.AddPassiveSkill(Catalogue::GetOneTimeBonus(dice.range(3, 6)));
    before.ClearCounterProgress(2);
    before.perksRerollCounter = 3;

    const std::string text = textOf(before);
    Character& after = restored(text);
    EXPECT_EQ(takeLog(Level::Warning), Texts{});
    EXPECT_EQ(textOf(after), text);
    for (const auto& [type, value] : before.PassiveSkills().perkParams)
      EXPECT_EQ(after.GetPassiveParam(type), value) << engine::enumName(type);
  }
  for (const auto& perk : Catalogue::GetSkillsArray()) EXPECT_EQ(perk->lvl(), 0) << perk->name;
}

TEST_F(PerkSave, textsWrittenByHandAreReadAsFarAsTheyMakeSense) {
  const struct {
    const char *saved, *kept;
    Texts warnings;
  } cases[] = {
      {R"({"perksCounter":5, "clearProgress":2, "passiveSkillsList":[5], "skillsLvlsList":[1],
           "oneTimeBonusesList":[3], "bonusesCountList":[7]})",
       R"({"perksCounter":5, "clearProgress":2, "passiveSkillsList":[5], "skillsLvlsList":[1],
           "oneTimeBonusesList":[3], "bonusesCountList":[3]})",
       {"one-time bonuses capped from 7 to 3 (permanent bonus budget)"}},
      {R"({"perksCounter":4, "passiveSkillsList":[-1,0,1], "skillsLvlsList":[0,99],
           "oneTimeBonusesList":[4,77,4,5], "bonusesCountList":[1,1,2,-8]})",
       R"({"perksCounter":4, "passiveSkillsList":[0], "skillsLvlsList":[4],
           "oneTimeBonusesList":[4], "bonusesCountList":[3]})",
       {"perk with ID -1 not found",
        "skill picks (6) exceed perksCounter (4), using perksCounter as bonus budget",
        "one-time bonus with ID 77 not found"}},
      {R"({"perksCounter":1, "passiveSkillsList":[0], "skillsLvlsList":[0],
           "oneTimeBonusesList":[3], "bonusesCountList":[2]})",
       R"({"perksCounter":1, "passiveSkillsList":[0], "skillsLvlsList":[0]})",
       {"one-time bonuses capped to 0 (requested 2, budget 0)"}},
      {R"({"clearProgress":2, "charRerollCounter":3, "passiveSkillsList":[0], "skillsLvlsList":[0]})",
       R"({"clearProgress":2, "charRerollCounter":3})",
       {}},
      {R"({"perksCounter":2147483647, "oneTimeBonusesList":[3,3],
           "bonusesCountList":[2147483647,2147483647]})",
       R"({"perksCounter":1000000, "oneTimeBonusesList":[3], "bonusesCountList":[999]})",
       {}},
      {R"({"perksCounter":1, "oneTimeBonusesList":[1], "bonusesCountList":[1]})",  // gems
       R"({"perksCounter":1, "oneTimeBonusesList":[1], "bonusesCountList":[1]})",
       {}},
  };
  for (auto c : cases) {
    Character& after = restored(c.saved);
    for (auto& warning : c.warnings) warning.insert(0, "LoadCharacter_Perks: ");
    EXPECT_EQ(takeLog(Level::Warning), c.warnings);
    EXPECT_EQ(textOf(after), engine::json::save(recordFrom<Dung>(c.kept))) << c.saved;
  }
}

TEST_F(PerkSave, aPerkCountsOnceAndAnUnknownOneAsFiveAtMost) {
  EXPECT_EQ(DungeonSaving::CountSavedSkillPicks({2, 2, 2}, {1, 3, 0}), 4);
  EXPECT_EQ(DungeonSaving::CountSavedSkillPicks({500, 1}, {70, -3}), 6);
}

TEST_F(PerkSave, openChoiceIsOfferedOneLevelAboveWhatHeHas) {
  Character& warrior = hero();
  warrior.AddPassiveSkill(perkCard(Types::Sprint, 1));
  std::vector<std::pair<Types, int>> offer;
  for (const auto& card :
       DungeonSaving::cardsOnOffer(recordFrom<Dung>(R"({"showedPerks":[5,500,0]})"), warrior))
    offer.emplace_back(engine::as<PassiveSkill>(card)->type, engine::as<PassiveSkill>(card)->lvl());
  EXPECT_THAT(offer,
              testing::ElementsAre(std::pair{Types::Sprint, 2}, std::pair{Types::Alchemist, 0}));
  EXPECT_EQ(warrior.PassiveSkills().GetSkill(Types::Sprint)->lvl(), 1);
}

TEST(BonusBudget, isSharedFairly) {
  const struct {
    Numbers asked;
    int budget;
    Numbers given;
  } cases[] = {{{1, 5, 9}, 7, {1, 3, 3}},        {{4, 4, 4}, 5, {2, 2, 1}},  {{3, 3}, 1, {1, 0}},
               {{9, 0, 4, 1}, 10, {5, 0, 4, 1}}, {{2, -1, 3}, 5, {2, 0, 3}}, {{2, 3}, -4, {0, 0}},
               {{INT_MAX, INT_MAX}, 5, {3, 2}}};
  for (auto c : cases) {
    DungeonSaving::ClampOneTimeBonusCountsToBudget(c.asked, 99, c.budget);
    EXPECT_EQ(c.asked, c.given) << "budget " << c.budget;
  }
}
