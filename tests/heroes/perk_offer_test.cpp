#include <set>

#include "engine/core/log.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/variable.h"
#include "game/heroes/perks/custom_card.h"
#include "heroes.h"
#include "perk_cards.h"

namespace {

using engine::Ref;
using Catalogue = PassiveSkillsDatabase;
using Types = PassiveSkillTypes;
using Bonuses = OneTimeBonus::Types;

struct PerkOffers : HeroArena {
  struct Count {
    int fresh = 0, upgrades = 0, bonuses = 0;
    bool operator==(const Count&) const = default;
  };

  // Counts offers of three cards, none of which may be offered twice at once.
  static Count draw(Character& hero) {
    Count count;
    std::set<std::string> names;
    for (const auto& card : hero.GetRandomPerks(3)) {
      EXPECT_TRUE(names.insert(card->name).second) << card->name;
      const auto skill = engine::as<PassiveSkill>(card);
      ++(!skill ? count.bonuses : skill->lvl() == 0 ? count.fresh : count.upgrades);
      if (skill) EXPECT_EQ(skill->lvl(), hero.PassiveSkills().GetSkillLvl(*skill) + 1);
    }
    return count;
  }

  static bool isAvailable(const Character& hero, Types type) {
    return std::ranges::any_of(Catalogue::GetAvailablePerksList(hero),
                               [&](const auto& skill) { return skill->type == type; });
  }
};

}  // namespace

TEST_F(PerkOffers, catalogueKeepsThePositionsThatSavesStore) {
  std::vector<Types> stored;
  for (const auto& member : engine::enumTable<Types>().members)
    if (member.value > 0 && !member.name.starts_with("Synergy"))
      stored.push_back(Types(member.value));
  ASSERT_EQ(stored.size(), 42u);
  for (int id = 0; id < 42; ++id) {
    const auto skill = Catalogue::GetPassiveSkill(id);
    EXPECT_EQ(skill->type, stored[std::size_t(id)]) << id;
    EXPECT_EQ(skill->maxLvl(), 4) << skill->name;
    EXPECT_EQ(Catalogue::GetSkillID(*perkCard(skill->type, 3)), id) << "a copy is found too";
  }
  for (int id = 0; id < 7; ++id) EXPECT_EQ(Catalogue::GetOneTimeBonus(id)->type, Bonuses(id));

  EXPECT_FALSE(Catalogue::GetPassiveSkill(-1));
  EXPECT_FALSE(Catalogue::GetOneTimeBonus(99));
  EXPECT_EQ(Catalogue::GetSkillID(*engine::makeAsset<PassiveSkill>()), -1);
  EXPECT_EQ(engine::log::recent().back().text, "Skill not founded! [_Null]");
}

TEST_F(PerkOffers, perkThatIsSwitchedOffKeepsItsPosition) {
  const Character& warrior = hero();
  const auto catalogue = Catalogue::Instance();
  catalogue->skillsDB = Catalogue::GetSkillsArray();
  catalogue->skillsDBWrapped.clear();
  catalogue->migrationCompleted = false;
  Catalogue::SetSkillEnabled(0, false);
  EXPECT_TRUE(isAvailable(warrior, Types::Alchemist)) << "the plain list has no switches";

  catalogue->MigrateToWrappedArrays();
  Catalogue::SetSkillEnabled(0, false);
  EXPECT_FALSE(Catalogue::IsSkillEnabled(0));
  EXPECT_FALSE(isAvailable(warrior, Types::Alchemist));
  EXPECT_EQ(Catalogue::GetSkillID(*perkCard(Types::UndeadKiller)), 1);
}

TEST_F(PerkOffers, heroIsOfferedOnlyWhatHeMayLearn) {
  Character& archer = hero("Heroes/CharacterArcher");
  EXPECT_EQ(Catalogue::GetAvailablePerksList(archer).size(), 27u);
  EXPECT_FALSE(isAvailable(archer, Types::DashPush)) << "nobody has taught him to roll";
  FileBasedPrefs::SetInt(keys::bld_veterans, 1);
  EXPECT_TRUE(isAvailable(archer, Types::DashPush));
  EXPECT_TRUE(isAvailable(archer, Types::Archer_ArrowMods));
  EXPECT_FALSE(isAvailable(archer, Types::Warrior_AutoBlock));
  archer.AddPassiveSkill(perkCard(Types::MagicDamage, 3));
  EXPECT_FALSE(isAvailable(archer, Types::MagicDamage)) << "he has it";
  EXPECT_FALSE(isAvailable(archer, Types::ElementalDamage)) << "its rival";

  PerkRequirements needs{.requiredSkills = {perkCard(Types::MagicDamage)}};
  const PassiveSkillSynergy synergy{needs.requiredSkills, 4, perkCard(Types::Sprint)};
  EXPECT_FALSE(needs.IsValid(archer));
  EXPECT_FALSE(synergy.GetSynergyResult(archer.PassiveSkills().skills()));
  archer.AddPassiveSkill(perkCard(Types::MagicDamage, 4));
  EXPECT_TRUE(needs.IsValid(archer));
  EXPECT_EQ(synergy.GetSynergyResult(archer.PassiveSkills().skills()), synergy.resultPerks);

  const auto flag = engine::makeAsset<SerializedVariable>();
  flag->variableID = "metTheMentor";
  flag->valueINT = 1;
  needs.varialbeConditions = {flag};
  EXPECT_FALSE(needs.IsValid(archer));

  Character& hunter = hero("Heroes/CharacterHunter");
  EXPECT_FALSE(isAvailable(hunter, Types::Hunter_MarkPrey)) << "he marks it in the bestiary";
  FileBasedPrefs::SetInt(keys::bld_bestiary, 1);
  EXPECT_TRUE(isAvailable(hunter, Types::Hunter_MarkPrey));
}

TEST_F(PerkOffers, buildingsDecideSlotsLevelsAndBonuses) {
  const struct {
    const char* what;
    int slotsBuilding, levelsBuilding;
    std::vector<int> held;  // levels of the perks that the hero has
    Count offer;
  } cases[] = {
      {"the first choice", 0, 0, {}, {3, 0, 0}},
      {"four slots are full", 0, 0, {0, 0, 1, 1}, {0, 3, 0}},
      {"the third level is the last", 0, 0, {2, 2, 2, 1}, {0, 1, 0}},
      {"a fifth slot", 1, 0, {2, 2, 2, 2}, {3, 0, 0}},
      {"a fourth level", 0, 1, {2, 3, 3, 3}, {0, 1, 0}},
      {"nothing left", 0, 2, {4, 4, 4, 4}, {0, 0, 0}},
      {"bonuses fill up", 0, 3, {3, 4, 4, 4}, {0, 1, 2}},
      {"eight slots at most", 9, 9, {4, 4, 4, 4, 4, 4, 4, 4}, {0, 0, 3}},
  };
  Character& warrior = hero();
  for (const auto& [what, slots, levels, held, offer] : cases) {
    FileBasedPrefs::SetInt(keys::bld_perkSlots, slots);
    FileBasedPrefs::SetInt(keys::bld_perkLvls, levels);
    warrior.RemovePerksProgress();
    for (int type = 1; const int level : held)
      warrior.AddPassiveSkill(perkCard(Types(type++), level));
    EXPECT_EQ(draw(warrior), offer) << what;
  }
}

TEST_F(PerkOffers, nobodyConjuresAChestOnAFloorThatHeLeaves) {
  FileBasedPrefs::SetInt(keys::bld_perkLvls, 3);
  Character& warrior = hero();
  for (int type = 1; type <= 4; ++type) warrior.AddPassiveSkill(perkCard(Types(type), 4));
  for (const bool stays : {true, false}) {
    run.autoSaveEnabled = stays;
    int chests = 0;
    for (int i = 0; i < 100; ++i)
      for (const auto& card : warrior.GetRandomPerks(3))
        if (const auto bonus = engine::as<OneTimeBonus>(card))
          chests += bonus->type == Bonuses::SpawnRandomChest;
    EXPECT_EQ(chests > 0, stays);
  }
}

TEST_F(PerkOffers, upgradesTakeThePlaceOfNewPerksInTwoOffersOfThree) {
  Character& warrior = hero();
  warrior.AddPassiveSkill(Catalogue::GetPassiveSkill(0));
  warrior.AddPassiveSkill(Catalogue::GetPassiveSkill(1));
  int offersByUpgrades[3] = {};
  for (int i = 0; i < 1000; ++i) ++offersByUpgrades[draw(warrior).upgrades];
  EXPECT_NEAR(offersByUpgrades[0], 350, 50);
  EXPECT_NEAR(offersByUpgrades[1], 260, 50);
  EXPECT_NEAR(offersByUpgrades[2], 390, 50);
  EXPECT_EQ(Catalogue::GetPassiveSkill(0)->lvl(), 0) << "only copies are raised";
}

TEST_F(PerkOffers, eachChoiceAndRerollMakesTheNextDearer) {
  Character& warrior = hero();
  warrior.ClearCounterProgress(1);
  warrior.AddPassiveSkill(perkCard(Types::Sprint));
  EXPECT_EQ(warrior.ClearCounterProgress(), 0);
  EXPECT_EQ(warrior.ClearCounterNextPerk(), 2);
  warrior.ResetPerkProgress(false);
  EXPECT_EQ(warrior.ClearCounterNextPerk(), 2) << "skipping does not";
  for (const auto& [rerolls, price] : {std::pair{0, 100}, {3, 400}, {10, 500}}) {
    warrior.perksRerollCounter = rerolls;
    EXPECT_EQ(warrior.GetPerksRerollPrice(), price);
  }
}

TEST_F(PerkOffers, bonusesGiveWhatTheirCardsSay) {
  Character& warrior = hero();
  assets.template_container_chest_PERK_BONUS =
      engine::resources::find<engine::SceneObject>("Chest5_PERK_BONUS");
  const auto chests = [&] { return float(engine::findAll<Container>().size()); };
  const struct {
    Bonuses type;
    std::function<float()> measure;
    int onFloor1, onFloor3, onFloor200;
    int besides = 0;
  } cases[] = {
      {Bonuses::AddGold, [&] { return float(run.coinsCounter); }, 500, 750, 30000},
      {Bonuses::AddGems, [] { return float(FileBasedPrefs::GetInt(keys::gems)); }, 5, 15, 100},
      {Bonuses::AddHP, [&] { return warrior.HP_max(); }, 1, 1, 1},
      {Bonuses::AddMP, [&] { return warrior.ST_max(); }, 1, 1, 1},
      {Bonuses::AddDmg, [&] { return float(warrior.Damage()); }, 1, 1, 1},
      {Bonuses::SpawnRandomChest, chests, 0, 0, 0, 1},
      {Bonuses::AddXP, [&] { return warrior.xp_cur + warrior.xp_localCounter; }, 200, 600, 12000,
       20000},
  };
  warrior.xp_max = 100000;
  // Bonuses for found gold and experience don't apply to cards.
  run.Player_Add(&warrior);
  warrior.getGoldModEffect = 50;
  warrior.PassiveSkills().AddParams(PerkEffectTypes::params_xpMod, 50);
  for (const auto& [type, measure, first, third, deep, besides] : cases)
    for (const auto& [floor, value] : {std::pair{1, first}, {3, third}, {200, deep}}) {
      FileBasedPrefs::SetInt(keys::curDeep, floor);
      const auto card = warrior.availableOneTimeBonuses.at(std::size_t(type));
      const float before = measure();
      warrior.AddPassiveSkill(card);
      EXPECT_FLOAT_EQ(measure() - before, float(value + besides)) << card->name << " " << floor;
      if (value > 0)
        EXPECT_NE(card->GetDescription(false).find("+" + std::to_string(value) + " "),
                  std::string::npos);
    }
}

TEST_F(PerkOffers, choosingAnotherClassHandsOverBagAndExperience) {
  const Ref<Character> warrior = &hero();
  run.Player_Add(warrior);
  bag.SetCharacter(warrior);
  warrior->AddItem(item("rustySword"), {}, false, false);
  ASSERT_TRUE(warrior->Weapon);
  warrior->lvl = 2;
  warrior->xp_cur = 40;
  FileBasedPrefs::SetInt("bld_war", 1);
  const auto floor = engine::createObject("floor");
  floor->setActive(false);
  auto& manager = floor->add<GenerationManager>();
  GenerationManager::Instance = &manager;
  manager.GEN = &floor->add<Generation>();
  manager.GEN->characters = {
      {}, engine::resources::find<engine::SceneObject>("Heroes/CharacterArcher")};

  const auto card = engine::makeAsset<CustomCardDataSelectClass>();
  card->characterIndex = 1;
  card->OnActivate();
  frames(1);
  EXPECT_FALSE(warrior);
  const auto archer = engine::findAll<Character>().at(0);
  EXPECT_EQ(archer->charClass, CharacterClasses::ARCHER);
  EXPECT_TRUE(archer->HasItem("rustySword"));
  EXPECT_EQ(archer->lvl, 2);
  EXPECT_EQ(archer->xp_cur, 40);
  EXPECT_EQ(FileBasedPrefs::GetInt("bld_war"), 0);
  EXPECT_EQ(FileBasedPrefs::GetInt("bld_arch"), 1);
  EXPECT_EQ(FileBasedPrefs::GetInt(keys::curChar), 1);
}
