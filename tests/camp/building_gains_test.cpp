// What the last level of a building promises in the fortress is what a hero gets below.
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/camp/preparation/shelves.h"
#include "game/flow/fading.h"
#include "game/heroes/carried.h"
#include "tests/heroes/heroes.h"
#include "tests/heroes/perk_cards.h"
#include "tests/start.h"

namespace {

struct Promise {
  int level = 0;
  float value = 0;
};

// By the key of the building. The fortress has a game of its own, that ends before the fight
// begins.
struct Promises {
  std::map<std::string, Promise> promises;

  Promises() {
    engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
    skipLessons();
    engine::scenes::load("Base");
    EXPECT_TRUE(arrivesAt("Base"));
    for (const auto& building : BaseManager::Instance->buildingsDB) {
      Promise& promise = promises["bld_" + building->nameID];
      promise = {building->highestLevel(),
                 building->autoLvl_lvlBonusStep * float(building->highestLevel())};
      if (building->updType == Building::UpdTypes::auto_) continue;
      for (const auto& level : building->levels)
        if (!level.upgradeValue.empty()) promise.value = std::stof(level.upgradeValue);
    }
  }
};

struct BuildingGains : Promises, HeroArena {
  struct Criticals {
    float chance = 0, damage = 0;  // in percent
  };
  Criticals criticalBlows() {
    constexpr int count = 2000;
    std::vector<float> blows;
    Character& attacker = Arena::hero({1, 0}, 200);
    Mob& victim = monster({}, 1e5f);  // a float of more loses parts of a blow
    HitTerms terms;
    terms.source = attacker.ctrl;
    for (int i = 0; i < count; ++i) blows.push_back(taken(victim, 10, terms));
    const auto [plain, critical] = std::ranges::minmax(blows);
    const auto isCritical = [&](float blow) { return blow > 1.2f * plain; };
    return {100 * float(std::ranges::count_if(blows, isCritical)) / count, 100 * critical / plain};
  }
};

}  // namespace

TEST_F(BuildingGains, areWhatTheFortressPromises) {
  const auto price = [] {
    const auto sword = engine::makeAsset<SO_ItemWeapon>();
    sword->PriceNormal = 1000;
    return float(sword->Price());
  };
  constexpr bool share = true;  // of what it was: the promise is in percent
  const struct {
    const char* building;
    std::function<float()> measure;
    bool isShare;
    float tolerance = 0.1f;
  } gains[] = {
      {"bld_hsptl", [&] { return hero().hpMax; }, share},
      {"bld_crit", [&] { return hero().stMax; }, share},
      {"bld_fght", [&, bare = hero().attackDamage] { return hero().attackDamage - bare; }, false},
      {"bld_shop", price, share},
      {"bld_landfill", [&] { return bag.GetLandfillBonus(); }, share},
      {"bld_defence", [&, bare = hero().armorMod_phys] { return hero().armorMod_phys - bare; },
       false},
      {"bld_critChance",
       [&, bare = criticalBlows().chance] { return criticalBlows().chance - bare; }, false, 2},
      {"bld_critDmg", [&, bare = criticalBlows().damage] { return criticalBlows().damage - bare; },
       false},
      {"bld_blacksmith",
       [sword = item<SO_ItemEquip>("winSword")] {
         return float(shelves::durability(*sword) - sword->maxDurability);
       },
       false},
      {"bld_boat", [&] { return float(hero().invSize); }, false},
      {"bld_pockets", [&] { return float(hero().usablesSize); }, false},
      {"bld_stacks", [] { return float(carried::stackLimit()); }, false},
      {"bld_perkSlots", [&] { return float(hero().GetAvailablePassiveSlotsCount()); }, false},
      {"bld_perkLvls",
       [&] {  // the highest that is ever offered
         int highest = 0;
         for (int lvl = 0; lvl < 4; ++lvl) {
           Character& student = hero();
           student.AddPassiveSkill(perkCard(PassiveSkillTypes::AttackDamage, lvl));
           for (int draw = 0; draw < 40; ++draw)
             for (const auto& card : student.GetRandomPerks(3))
               if (const auto perk = engine::as<PassiveSkill>(card);
                   perk && perk->type == PassiveSkillTypes::AttackDamage)
                 highest = std::max(highest, perk->lvl() + 1);
         }
         return float(highest);
       },
       false},
      {"bld_campChance",
       [] {
         FileBasedPrefs::SetInt("lastShopFloor", -3);
         return 100 * Fading::TraderChance(FileBasedPrefs::GetInt("bld_campChance"));
       },
       false},
  };
  for (const auto& gain : gains) {
    const Promise& promise = promises.at(gain.building);
    const float before = gain.measure();
    FileBasedPrefs::SetInt(gain.building, promise.level);
    const float after = gain.measure();
    EXPECT_NEAR(gain.isShare ? 100 * (after / before - 1) : after, promise.value, gain.tolerance)
        << gain.building;
  }
}
