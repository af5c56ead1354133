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

struct UsableRows : Usables {
  std::vector<Case> all() {
    std::vector<Case> all;
    for (const auto& row : rows()) all.push_back({row.item, [=, this] { check(row); }});
    return all;
  }
  void TestBody() override {}
};

// One row for each kind of effect, tested with the first perk that has it.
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

// Messages may arrive a frame late, which can add a blow. Only real faults fail three times.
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
void checkRows(const std::set<std::string>& sample, auto... which) {
  Rows rows;
  for (const Case& row : rows.all(which...))
    if (sample.empty() || sample.contains(row.name)) checkThrice(row);
}

}  // namespace

void guests::check(Table table, const std::set<std::string>& sample) {
  using enum Table;
  if (table == Usables) checkRows<UsableRows>(sample);
  if (table == Perks) checkRows<PerkRows>(sample);
  if (table == Weapons) checkRows<GearRows>(sample, "Weapon Effect");
  if (table == Armour) checkRows<GearRows>(sample, "Armor Effect");
  if (table == Rings) checkRows<GearRows>(sample, "Ring Effect");
  if (table == Artifacts) checkRows<GearRows>(sample, "Artifact Effect");
  if (table == Curses) checkRows<GearRows>(sample, "Curse");
  if (table == Skills) checkRows<SkillRows>(sample);
  if (table == Companions) checkRows<CompanionRows>(sample);
}
