// Each level of a building must give exactly what the fortress promises.
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/camp/preparation/shelves.h"
#include "game/flow/fading.h"
#include "game/flow/rest.h"
#include "game/heroes/carried.h"
#include "game/heroes/hero_values.h"
#include "tests/heroes/heroes.h"
#include "tests/heroes/perk_cards.h"
#include "tests/start.h"

namespace {

// Returns the highlighted number in a line of the window.
std::optional<float> figureIn(const std::string& line) {
  const auto marked = line.find("<color=yellow>");
  if (marked == std::string::npos) return {};
  return std::stof(line.substr(line.find_first_of("0123456789", marked)));
}

// The numbers that the window shows for each level, by the building's key. They are read in a game
// of their own, which ends before the fight starts.
struct Promises {
  std::map<std::string, std::vector<std::optional<float>>> promises;

  Promises() {
    engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
    skipLessons();
    engine::scenes::load("Base");
    EXPECT_TRUE(arrivesAt("Base"));
    BaseManager& fortress = *BaseManager::Instance;
    for (const auto& building : fortress.buildingsDB) {
      fortress.temp = building;
      for (int level = 0; level < building->highestLevel(); ++level) {
        fortress.tempLvl = level;
        fortress.UpdateUpgText();
        promises["bld_" + building->nameID].push_back(figureIn(fortress.updText->text()));
      }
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
    Mob& victim = monster({}, 1e5f);  // with more health, floats would be too inexact
    HitTerms terms;
    terms.source = attacker.ctrl;
    for (int i = 0; i < count; ++i) blows.push_back(taken(victim, 10, terms));
    const auto [plain, critical] = std::ranges::minmax(blows);
    const auto isCritical = [&](float blow) { return blow > 1.2f * plain; };
    return {100 * float(std::ranges::count_if(blows, isCritical)) / count, 100 * critical / plain};
  }

  // Gold for destroying an item, with the same random numbers each time.
  float scrap() {
    Character& owner = hero();
    bag.character = &owner;
    const auto ware = itemWorth(100000);
    owner.inventory = {ware};
    run.moneyMod = 0;
    engine::random().seed(1);
    bag.DestroyThis(ware, 0);
    return float(run.moneyMod);
  }
  static engine::Ref<SO_Item> itemWorth(int gold) {
    const auto sword = engine::makeAsset<SO_ItemWeapon>();
    sword->PriceNormal = gold;
    return sword;
  }
  // The highest level of a perk that is offered again and again.
  int highestPerkLevel() {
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
    return highest;
  }
};

}  // namespace

TEST_F(BuildingGains, areWhatTheFortressPromises) {
  // Players who can afford the higher levels have some attribute points by then.
  for (const char* attribute : {"WARRIOR_endurance", "WARRIOR_intelegence", "WARRIOR_strength"})
    FileBasedPrefs::SetInt(attribute, 20);
  FileBasedPrefs::SetInt("bld_trader", 6);
  FileBasedPrefs::SetInt("lastShopFloor", -3);
  enum Kind { Whole, More, Percent };
  const struct {
    const char* building;
    Kind kind;
    std::function<float()> measure;
    int step = 1;  // levels between two measurements
    float tolerance = 0.1f;
  } gains[] = {
      {"bld_hsptl", More, [&] { return hero().HP_max(); }},
      {"bld_crit", More, [&] { return hero().ST_max(); }},
      {"bld_fght", More, [&] { return float(blowDamage(hero())); }},
      {"bld_defence", More, [&] { return float(armourAgainstHits(hero())); }},
      {"bld_critChance", More, [&] { return criticalBlows().chance; }, 35, 2},
      {"bld_critDmg", More, [&] { return criticalBlows().damage; }, 35},
      {"bld_shop", Percent, [&] { return float(itemWorth(100000)->PriceSell()); }},
      {"bld_landfill", Percent, [&] { return scrap(); }},
      {"bld_blacksmith", More,
       [sword = item<SO_ItemEquip>("winSword")] {
         return float(std::max(shelves::durability(*sword), sword->maxDurability));
       }},
      {"bld_boat", Whole, [&] { return float(hero().invSize); }},
      {"bld_pockets", Whole, [&] { return float(hero().usablesSize); }},
      {"bld_stacks", Whole, [] { return float(carried::stackLimit()); }},
      {"bld_perkSlots", Whole, [&] { return float(hero().GetAvailablePassiveSlotsCount()); }},
      {"bld_perkLvls", Whole, [&] { return float(highestPerkLevel()); }},
      {"bld_campChance", Whole,
       [] { return 100 * Fading::TraderChance(FileBasedPrefs::GetInt("bld_campChance")); }},
  };
  for (const auto& gain : gains) {
    const auto& promised = promises.at(gain.building);
    const float before = gain.measure();
    for (int level = gain.step; level <= int(promised.size()); level += gain.step) {
      const auto figure = promised[std::size_t(level - 1)];
      if (!figure) continue;
      FileBasedPrefs::SetInt(gain.building, level);
      const float after = gain.measure();
      EXPECT_NEAR(gain.kind == Whole  ? after
                  : gain.kind == More ? after - before
                                      : 100 * (after / before - 1),
                  *figure, gain.tolerance)
          << gain.building << " " << level;
    }
  }
}

TEST_F(BuildingGains, restedHeroesLearnAsTheTavernSays) {
  auto& clock = services->add<TimeService>();
  clock.setEnabled(false);  // keeps it from asking the internet
  clock.IsInitialized = clock.IsOnline = true;
  assets.eff_b_xpModRest = engine::resources::find<Buff>("eff_b_xpModRest");
  const struct {
    int tavern;
    bool restedAtHome;  // false: stayed away while the run was paused
    float experience, minutes;
  } cases[] = {{1, true, 140, 10},  {2, true, 170, 10}, {4, true, 170, 15}, {4, false, 100, 0},
               {5, false, 170, 15}, {6, true, 200, 15}, {8, true, 200, 20}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.tavern);
    FileBasedPrefs::SetInt("bld_tavern", c.tavern);
    TimePrefs::SaveRestBuffRemaining(0, c.restedAtHome ? TimePrefs::RestBuffMinutes() : 0);
    TimePrefs::SaveLastPlayedTime(0, clock.UtcNow() + 10 * ticksPerHour);
    Character& rested = hero();
    frames(10);
    const auto rest = rested.BuffsGet(BuffTypes::XP_mod_rest);
    EXPECT_NEAR(rest ? rest->timeReal() / 60 : 0, c.minutes, 0.1);
    rested.AddXP(100, false, {}, false);
    EXPECT_NEAR(rested.xp_cur + rested.xp_localCounter, c.experience, 0.1);
  }
}
