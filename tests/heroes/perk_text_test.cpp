#include "engine/storage/texts.h"
#include "game/foundation/keys/buildings.h"
#include "heroes.h"
#include "perk_cards.h"

using PerkTexts = HeroArena;
using Types = PassiveSkillTypes;

TEST_F(PerkTexts, cardTellsWhatIsNewWhatChangesAndWhatIsMissing) {
  const std::string percent = "<color=yellow>%</color>";
  const std::string to = "\u00A0<sprite name=\"Arrows_Right\">\u00A0";
  const std::string up = "\u00A0<sprite name=\"Arrows_Up\">";
  EXPECT_EQ(perkCard(Types::MagicDamage)->GetDescription(true),
            "<color=yellow>[NEW]</color>\n<color=orange>Free slots: {[SLOTS]}</color>\n\n"
            "• <color=yellow>+15</color>" +
                percent +
                " magic, light and dark damage"
                "\n\n<color=red>RULES OUT:\n• Elementalist</color>");
  const auto second = perkCard(Types::AttackDamage, 1);
  EXPECT_EQ(second->GetDescription(true),
            "<color=yellow>level 2</color>\n\n"
            "• <color=yellow>+15" +
                to + "25</color>" + percent + " weapon damage" + up +
                "\n\n• <color=yellow>+1</color> base damage");

  const std::string locked = "<color=red>Requires Hall of Valour level 1</color>\n\n• ";
  EXPECT_TRUE(second->GetDescription(3, false, true)
                  .starts_with("<color=orange>level 4</color>\n" + locked));
  FileBasedPrefs::SetInt(keys::bld_perkLvls, 1);
  EXPECT_TRUE(
      second->GetDescription(3, false, true).starts_with("<color=orange>level 4</color>\n\n• "));
  EXPECT_TRUE(
      second->GetDescription(13, false, true).ends_with("level 10</color>\n\n--- < EMPTY > ---"));

  const PassiveSkillEffect push{
      .type = PerkEffectTypes::special_dashPush, .value = 35, .tenths = true};
  EXPECT_EQ(push.GetString(25, true, 2),
            "<color=yellow>+2.5" + to + "3.5</color> to the push of a roll" + up);
  EXPECT_EQ(push.GetString(35, true, 3), "<color=yellow>+3.5</color> to the push of a roll");
  EXPECT_EQ(perkCard(Types::StoneFlesh)->GetPenaltyDescription(), "Sprinting is 10% slower");
  EXPECT_EQ(second->GetPenaltyDescription(), "");
}

TEST_F(PerkTexts, everyLineSaysItsNumberInEveryLanguage) {
  for (const std::string& language : engine::texts::languages()) {
    engine::texts::language(language);
    for (const auto& skill : PassiveSkillsDatabase::GetSkillsArray()) {
      SCOPED_TRACE(language + " " + skill->name);
      EXPECT_NE(skill->GetTitle(), "");
      EXPECT_EQ(skill->GetPenaltyDescription().empty(), skill->penaltyValue.effects.empty());
      const auto& last = skill->skillLvls.back().effects;
      for (const PassiveSkillLvl& level : skill->skillLvls)
        for (std::size_t i = 0; i < level.effects.size(); ++i) {
          const PassiveSkillEffect& line = level.effects[i];
          EXPECT_EQ(line.type, last.at(i).type) << "arrows compare lines by their place";
          const std::string text = line.GetString(0, false);
          EXPECT_NE(text, " ... ");
          const bool grows = !line.hideEffect && line.value != last.at(i).value;
          if (grows) EXPECT_NE(text, last[i].GetString(0, false));
        }
    }
    for (const auto& bonus : PassiveSkillsDatabase::GetBonusesArray()) {
      EXPECT_NE(bonus->GetTitle(), "") << bonus->name;
      EXPECT_FALSE(bonus->GetDescription(false).ends_with("• ")) << bonus->name;
    }
  }
}
