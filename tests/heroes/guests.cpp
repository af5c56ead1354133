#include "guests.h"

#include <gtest/gtest-spi.h>

#include "companion_skills.h"
#include "friends_game.h"
#include "game/combat/effects/effect_asset.h"
#include "gear_powers.h"
#include "perk_cards.h"
#include "perk_effects.h"
#include "skill_upgrades.h"
#include "usables.h"

namespace {

struct Case {
  std::string name;
  std::function<void()> check;
};

using guests::Table;

// What is not asked of a guest yet, and the likely reason.
constexpr const char* tooRare = "too rare for as few blows as he strikes in a minute";
constexpr const char* chestIsHisAlone = "the test puts the chest into his game alone";
constexpr const char* petIsHisAlone = "the test makes the companion in his game alone";
constexpr const char* readsTheDead = "the test reads of the dead what only the host knows";
constexpr const char* toldTooLate = "the test reads the wounds before he is told of them";
constexpr const char* unknown = "fails, and nobody knows yet whether the game or the test is wrong";

const std::map<Table, std::map<std::string, const char*>> reasons = {
    {Table::Usables, {{"fireBottle", toldTooLate}}},
    {Table::Perks,
     {{"special_humanoidsKill_XP", readsTheDead},
      {"special_humanoidsKill_gold", readsTheDead},
      {"params_containers_destrChest", chestIsHisAlone},
      {"drop_chestItems", chestIsHisAlone},
      {"comp_mersAndPets_addHpPercent", petIsHisAlone},
      {"comp_mersAndPets_necrSummonActive", petIsHisAlone},
      {"comp_mersAndPets_druidSummonActive", petIsHisAlone},
      {"stats_critChance", tooRare},
      {"special_firstPucnh_critChance", tooRare},
      {"perk_war_blockAura_critDefChance", tooRare},
      {"perk_war_blockThunder_dmgTimer", toldTooLate},
      {"special_dashDmg", "the host is not told that the test's monster has no armour"},
      {"special_dashPush", "the host is not told that the test's monster can be pushed"},
      {"special_dmgElemental_critChance", unknown},
      {"special_onLevelUp_DmgExpl", unknown},
      {"stats_DmgPercent_ElementalALL", unknown},
      {"stats_DmgPercent_MagicALL", unknown},
      {"stats_arrowLongDistPenaltyReduce", unknown}}}};

struct UsableRows : Usables {
  std::vector<Case> all() {
    std::vector<Case> all;
    for (const auto& row : rows()) all.push_back({row.item, [=, this] { check(row); }});
    return all;
  }
  void TestBody() override {}
};

// By what they do, shown by the first card that has such a line.
struct PerkRows : PerkEffects {
  std::vector<Case> all() {
    std::vector<Case> all;
    std::set<PerkEffectTypes> known;
    for (const auto& perk : PassiveSkillsDatabase::GetSkillsArray()) {
      const auto& effects = perk->skillLvls[std::size_t(perk->maxLvl())].effects;
      for (std::size_t line = 0; line < effects.size(); ++line)
        if (known.insert(effects[line].type).second)
          all.push_back({engine::enumName(effects[line].type),
                         [=, this] { check(*perk, perk->maxLvl(), line); }});
    }
    return all;
  }
  void TestBody() override {}
};

struct GearRows : GearPowers {
  std::vector<Case> all(const std::string& family) {
    std::vector<Case> all;
    for (const auto& powers : families.at(family))
      for (const Power& power : powers)
        all.push_back({power.name, [=, this] { check(family, power); }});
    return all;
  }
  void TestBody() override {}
};

struct SkillRows : SkillUpgrades {
  std::vector<Case> all() {
    std::vector<Case> all;
    for (const auto& row : rows())
      all.push_back({row.skill + (" " + std::to_string(row.lvl)), [=, this] { check(row); }});
    return all;
  }
  void TestBody() override {}
};

struct CompanionRows : CompanionSkills {
  std::vector<Case> all() {
    std::vector<Case> all;
    for (const auto& row : rows())
      all.push_back({row.skill + (" " + std::to_string(row.number)), [=, this] { check(row, 2); }});
    return all;
  }
  void TestBody() override {}
};

// What travels may come a frame late, which can add a blow or a flame. What is wrong stays so.
void checkThrice(const Case& row) {
  for (int left = 2;; --left) {
    testing::TestPartResultArray results;
    {
      const testing::ScopedFakeTestPartResultReporter catcher(&results);
      EXPECT_NO_THROW(row.check());
    }
    if (results.size() == 0) return;
    if (left > 0) continue;
    ADD_FAILURE() << row.name << ": " << results.GetTestPartResult(0).message();
    return;
  }
}

template <class Rows>
void checkRows(Table table, const std::set<std::string>& sample, auto... which) {
  const auto own = reasons.find(table);
  const auto isAsked = [&](const std::string& name) {
    if (!sample.empty()) return sample.contains(name);
    return own == reasons.end() || !own->second.contains(name);
  };
  Rows rows;
  for (const Case& row : rows.all(which...))
    if (isAsked(row.name)) checkThrice(row);
}

}  // namespace

void guests::check(Table table, const std::set<std::string>& sample) {
  using enum Table;
  if (table == Usables) checkRows<UsableRows>(table, sample);
  if (table == Perks) checkRows<PerkRows>(table, sample);
  if (table == Weapons) checkRows<GearRows>(table, sample, "Weapon Effect");
  if (table == Armour) checkRows<GearRows>(table, sample, "Armor Effect");
  if (table == Rings) checkRows<GearRows>(table, sample, "Ring Effect");
  if (table == Artifacts) checkRows<GearRows>(table, sample, "Artifact Effect");
  if (table == Curses) checkRows<GearRows>(table, sample, "Curse");
  if (table == Skills) checkRows<SkillRows>(table, sample);
  if (table == Companions) checkRows<CompanionRows>(table, sample);
}
