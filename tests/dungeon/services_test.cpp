// Merchants who sell from their own equipment, and the camp's fires.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/hiring.h"
#include "game/dungeon/usables/ressurect_creature.h"
#include "game/dungeon/usables/services.h"
#include "game/dungeon/usables/smelting.h"
#include "game/dungeon/usables/stairs.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/companion.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/visitor.h"

using engine::as, engine::is, engine::Ref;
using Prefs = FileBasedPrefs;
using Hiring = MercenaryController;

// A headless game in the shop scene. The fixed seed makes random choices repeat from run to run;
// where a test needs one certain outcome, it also sets the chance itself to 0 or 1.
class Services : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<Character> hero;

  Services() {
    SettingsManager::StaticResetAllSettings();
    // The scene gets 1.5 seconds before the hero is looked up. His bag is emptied afterwards, so
    // that index 0 is the first item a test puts in.
    engine::scenes::load("_shop");
    game.run(1.5);
    hero = GameManager::localHero();
    hero->inventory.clear();
  }
  // Turns an error logged during a test into a failure. This body runs before the members are
  // destroyed, so game still exists here.
  ~Services() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  static Ref<engine::SceneObject> put(const char* path, engine::Vec2 at) {
    return engine::spawn(engine::resources::find<engine::SceneObject>(path), {at});
  }
  // Sets the count on a copy, not on the asset that was found. For an item that is no
  // SO_ItemUsable, the count is ignored.
  static Ref<SO_Item> make(const char* name, int count = 1) {
    const auto item = Character::ItemCopy(engine::resources::find<SO_Item>(name));
    if (const auto stack = as<SO_ItemUsable>(item)) stack->count = count;
    return item;
  }
  static int lying(const std::string& name) {
    int count = 0;
    for (const auto& drop : engine::findAll<ItemDrop>())
      count += drop->item && drop->item->Name == name;
    return count;
  }
};

TEST_F(Services, roundToFractionsWithHalvesToTheEven) {
  // 12.5 / 5 is 2.5 and goes down to 2, giving 10, while 17.5 / 5 is 3.5 and goes up to 4, giving
  // 20. Likewise 1125 / 250 is 4.5 and gives 1000.
  for (const auto& [value, fraction, rounded] :
       {std::tuple{12.5f, 5.f, 10.f}, {17.5f, 5.f, 20.f}, {7.f, 5.f, 5.f}, {1125.f, 250.f, 1000.f}})
    EXPECT_EQ(Hiring::RoundToFraction(value, fraction), rounded);
}

TEST_F(Services, aSellswordComesLateIsPaidAndFollows) {
  Prefs::SetInt(keys::curDeep, 3);
  Prefs::SetInt(keys::realDeep, 3);
  // The returned handle tests false if the man is gone after half a second. His chance is set
  // before the first step, or he could stay by luck.
  const auto offer = [&] {
    const auto man = put("People/Hire_Warrior", {9, -9});
    man->get<Hiring>()->chanceBeforeMinFloor = 0;
    game.run(0.5);
    return man;
  };
  // These four refusals are counted under his own key. The fifth offer still fails because
  // waterDung is not set, and the next one succeeds once it is.
  for (int i = 0; i < 4; ++i) EXPECT_FALSE(offer());
  EXPECT_EQ(Prefs::GetInt("mercenary_mercenaryWarrior"), 4);
  EXPECT_FALSE(offer()) << "nobody knows the sunken halls yet";
  Prefs::SetInt("waterDung", 1);
  const auto man = offer();
  ASSERT_TRUE(man);
  const auto pet = man->get<MobPet>();
  EXPECT_EQ(pet->lvl, 5);
  EXPECT_EQ(pet->mobPrice, 500);
  EXPECT_EQ(Hiring::GetHiringGemsPrice(pet), 30);

  GameManager& run = *GameManager::Instance;
  run.AddMoney(500, false, true, false);
  hero->object().position({8.2f, -9});
  game.run(0.3);
  Visitor visitor(Visitor::With::Mouse);
  visitor.press("E");
  game.run(0.5);
  visitor.use("hireForGold");
  game.run(0.5);
  EXPECT_FALSE(Visitor::find("hiringPanel"));
  // Gold can be in curMoney or still wait in moneyMod, so only the sum tells that the 500 were
  // paid.
  EXPECT_EQ(run.curMoney + run.moneyMod, 0);
  EXPECT_EQ(Hiring::countHiredBy(*hero), 1);
  EXPECT_TRUE(Visitor::find("petsTab")) << "he can be given orders at once";
}

TEST_F(Services, aFireCooksWhatItKnowsAndThrowsOutTheRest) {
  const auto fire = put("Usables/CampPot", {14, -9})->get<UO_ItemSmelting>();
  game.run(0.2);
  hero->inventory = {make("meat", 5), make("mace")};
  // Hands over 3 of the 5 pieces at index 0. While they cook, Condition is false and a hit drops
  // nothing; after 4.5 seconds the same hit drops 3 roasts.
  fire->HandleInventorySelection(hero, 0, 3);
  EXPECT_EQ(as<SO_ItemUsable>(hero->inventory[0])->count, 2);
  EXPECT_FALSE(fire->Condition(hero));
  fire->_container->EventOnHit();
  EXPECT_EQ(lying("roast"), 0);
  game.run(4.5);
  fire->_container->EventOnHit();
  EXPECT_EQ(lying("roast"), 3);
  // This fire has no use for a mace and throws it on the ground, so the bag keeps just the
  // remaining stack of meat.
  fire->HandleInventorySelection(hero, 1, 1);
  EXPECT_EQ(lying("mace"), 1);
  EXPECT_EQ(hero->inventory.size(), 1u);
}

TEST_F(Services, aFireDropsNothingOutOfReach) {
  constexpr int pieces = 9;
  const engine::Vec2 place{14, -9}, side{0, -0.9f};
  const auto fire = put("Usables/Furnace", place)->getInChildren<UO_ItemSmelting>();
  game.run(0.2);
  // He stands 0.9 below the furnace. The meat it refuses must land on his side, and the count at
  // the end makes sure that no piece is missing.
  hero->object().position(place + side);
  hero->inventory = {make("meat", pieces)};
  fire->target(hero);
  fire->HandleInventorySelection(hero, 0, pieces);
  int thrown = 0;
  for (const auto& drop : engine::findAll<ItemDrop>()) {
    if (!drop->item || drop->item->Name != "meat") continue;
    ++thrown;
    EXPECT_LT(drop->object().position().y, place.y);
  }
  EXPECT_EQ(thrown, pieces);
}

TEST_F(Services, aFireMayHoldAMealAlready) {
  const auto light = [this](const std::string& saved) {
    const auto fire = put("Usables/CampPot", {14, -9})->get<UO_ItemSmelting>();
    fire->_chanceStartReady = 1;
    fire->_startReadyRecipeIndex = 0;
    fire->restoreState(saved);
    game.run(0.2);
    return fire;
  };
  const auto fire = light("");
  hero->inventory.clear();
  fire->returnContents();
  EXPECT_TRUE(hero->inventory.empty()) << "he has not even seen it";
  fire->target(hero);
  fire->OnUse();
  EXPECT_EQ(lying("roast"), 1);
  // The emptied fire's saved state outweighs the start chance of 1; otherwise each reload would
  // hand out a new meal.
  EXPECT_EQ(light(fire->savedState())->_state, UO_ItemSmelting::SmeltingState::Empty);
}

TEST_F(Services, aFireTakesNothingThatHeWears) {
  const auto fire = put("Usables/CampPot", {14, -9})->get<UO_ItemSmelting>();
  game.run(0.2);
  hero->inventory = {make("meat")};
  hero->Weapon = as<SO_ItemWeapon>(make("mace"));
  fire->target(hero);
  fire->OnUse();
  game.run(0.3);
  const auto bag = GameManager::Instance->Inventory;
  // Place 0 holds the meat and may be given to the fire. The worn mace has a slot that can be
  // pressed too, but the button must stay unusable for it.
  for (const auto& [place, isOffered] : {std::pair{0, true}, {worn::Weapon, false}}) {
    bag->OnSlotDown(place);
    EXPECT_EQ(bag->butSell->isUsable(), isOffered) << place;
  }
}

TEST_F(Services, aFireLeavesNothingBehindWhenTheBagIsFull) {
  const auto fire = put("Usables/CampPot", {14, -9})->get<UO_ItemSmelting>();
  game.run(0.2);
  hero->inventory = {make("meat", 3)};
  // The meat goes in before the bag is filled with maces, so no place is free for the roast when
  // he leaves. He must get it all the same, as one stack of 3 at the end of the list.
  fire->HandleInventorySelection(hero, 0, 3);
  while (hero->IsInventoryHasPlace()) hero->inventory.push_back(make("mace"));
  GameManager& run = *GameManager::Instance;
  run.location = Locations::catacombs;
  run.locationType = LocationTypes::generatedDungeon;
  run.BossArena = false;
  Prefs::SetInt(keys::ObsidianTowerMode, 1);
  Prefs::SetInt(keys::ObisidianTower_BossMod, 1);
  engine::findFirst<UO_Stairs>()->goDown();  // to a boss of the tower
  ASSERT_TRUE(hero->HasItem("roast"));
  EXPECT_EQ(as<SO_ItemUsable>(hero->inventory.back())->count, 3);
  EXPECT_TRUE(fire->content().empty()) << "it would be sold twice";
}

TEST_F(Services, aWellHealsHalfOnceAndABedrollSlowly) {
  const auto well = put("Usables/Well", {14, -9})->get<UO_HealMe>();
  well->randomEffectsChance = 0;
  game.run(0.2);
  const float most = hero->HP_max();
  well->target(hero);
  // At full health a use must not spend the well, so Condition stays true. At 0.3 of the maximum
  // the same use adds 0.5, leaving 0.8, and now the well is spent.
  hero->HP_cur(most);
  well->UO->OnUse();
  EXPECT_TRUE(well->Condition(hero)) << "nobody needed it";
  hero->HP_cur(most * 0.3f);
  well->UO->OnUse();
  EXPECT_NEAR(hero->HP_cur(), most * 0.8f, 0.01f);
  EXPECT_FALSE(well->Condition(hero));

  const auto bed = put("Usables/UsableEnvr_SleepingBag", {14, -7})->get<UO_SleepingBag>();
  game.run(0.2);
  hero->object().position({14, -7});
  game.run(0.3);
  // Health is lowered only once he is on the bedroll, so just the next second counts: from 10 to
  // about 15.
  hero->HP_cur(10);
  bed->target(hero);
  bed->OnUse();
  game.run(1);
  EXPECT_NEAR(hero->HP_cur(), 15, 1.5f);
}

TEST_F(Services, thatHealAtOnePressHurtNobodyWhateverWoundsHeHas) {
  const auto well = put("Usables/Well", {14, -9})->get<UO_HealMe>();
  well->randomEffectsChance = 0;
  hero->uo_ressurectChar->object().setActive(true);  // as in games for two
  game.run(0.2);
  const std::pair<const char*, std::function<void()>> services[] = {
      {"Heal", [&] { GameManager::Instance->HealMe(hero); }},
      {"well", [&] { well->HealCreature(hero); }},
      {"elixir", [&] { hero->AddEffect(engine::resources::find<Buff>("Effects/Usables/Elixir")); }},
      {"friend", [&] { hero->uo_ressurectChar->OnUse(); }}};
  as<PlayerController>(hero->ctrl)->BringPet(Pets::dog);
  const auto dog = hero->ctrl->Pets.at(0)->get<Creature>();
  for (const auto& wound : engine::resources::all<Debuff>())
    for (const auto& [service, use] : services) {
      SCOPED_TRACE(wound->name + ", " + service);
      for (const Ref<Creature>& patient : {Ref<Creature>(hero), dog}) {
        // Walks over a copy, because RemoveEffect changes buffsList.
        for (const auto& healed : std::vector(patient->buffsList))
          if (is<Debuff>(healed)) patient->RemoveEffect(healed);
        patient->HP_cur(patient->HP_max());
        patient->AddEffect(wound);
        // Set after the wound, so that the 0.12 refers to the maximum as the wound leaves it.
        patient->HP_cur(0.12f * patient->HP_max());
      }
      const float before = hero->HP, ofDog = dog->HP;
      use();
      EXPECT_GT(hero->HP, before);
      // The hero has to gain, but the dog only must not lose, since a service may pass him by.
      EXPECT_GE(dog->HP, ofDog);
    }
}
