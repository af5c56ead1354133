// Items must do what their descriptions promise.
#include <set>

#include "engine/physics/layers.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/usables/stairs.h"
#include "game/items/drop.h"
#include "tests/heroes/heroes.h"

struct Finds : HeroArena {
  Character& warrior = hero();

  Finds() {
    run.Player_Add(&warrior);
    FileBasedPrefs::SetInt("bld_arts", 3);
  }
  void use(const char* name) { warrior.AddEffect(item<SO_ItemUsable>(name)->effect); }
};

TEST_F(Finds, carriedAndWornItemsChangeTheirNumber) {
  const struct {
    const char *item, *number;
    double gain;
  } cases[] = {{"luckyCoin", "getGoldModEffect", 15},
               {"bag", "inv_mod", 5},
               {"lantern", "torch", 30},
               {"bootsCharm", "moveSpeedMod", 6},
               {"tome", "xpMod", 0.1},
               {"swiftFeather", "moveSpeedMod", 5},
               {"herbPouch", "healthEffectsMod", 20},
               {"pendant", "hpMod", 15},
               {"necklace", "mpMod", 10},
               {"toothChain", "damageMod_Value", 2},
               {"horseshoe", "art_moveSpeed", 8},
               {"clover", "art_itemDropChanceMod", 1},
               {"crystalEye", "ViewMod", 8},
               {"compass", "art_compass", 1},
               {"oldMap", "art_Minimap", 1}};
  for (const auto& c : cases) {
    Character& owner = hero();
    const double before = numbersOf(owner).at(c.number);
    owner.AddItem(item(c.item), {}, false, false);
    EXPECT_NEAR(numbersOf(owner).at(c.number) - before, c.gain, 1e-4) << c.item;
  }
}

TEST_F(Finds, aBlueprintMarksThePageThatSellsItAsNew) {
  const struct {
    const char* item;
    std::set<std::string> marks;
  } cases[] = {{"gladius", {"NewWeaponWARRIOR"}},
               {"healthPotion", {"NewUsable"}},
               {"luckyCoin", {"NewUsable"}},
               {"necklace", {"NewUsable", "NewArts"}}};
  for (const auto& [name, marks] : cases) {
    FileBasedPrefs::DeleteAll();
    ItemDrop::GetRecipe(item(name));
    for (const char* mark : {"NewWeaponWARRIOR", "NewUsable", "NewArts"})
      EXPECT_EQ(FileBasedPrefs::GetInt(mark, 0), int(marks.contains(mark))) << name << " " << mark;
  }
}

TEST_F(Finds, potionsAndBlessingsChangeTheirNumberForAWhile) {
  const struct {
    const char *effect, *number;
    double gain;
  } cases[] = {{"Usables/FireOil", "damageMod_fire", 0.15},
               {"Usables/FrostOil", "damageMod_ice", 0.15},
               {"Usables/StormOil", "damageMod_electr", 0.15},
               {"Usables/HolyWater", "replaceDmg_Holy", 50},
               {"Usables/SnakeOil", "buff_poisonResist", 20},
               {"Usables/SoftSalve", "buff_stoneResist", 20},
               {"Usables/VeteransAle", "armorMod_phys", 30},
               {"Usables/BloodWine", "damageMod", 0.25},
               {"Altars/BlessingEye", "critChanceMod", 15},
               {"Altars/BlessingFortune", "skills_ignoreDmgChance", 12},
               {"Altars/BlessingResolve", "lessMpOnLowHp", 2},
               {"Altars/BlessingHarmony", "mpRegIfFullHP", 100},
               {"Altars/BlessingPurity", "debuffTimerReduce", 40},
               {"Altars/BlessingThrift", "skillDiscountMod", 25},
               {"Altars/BlessingMagnet", "GetGoldNow", 1},
               {"Altars/BlessingMight", "damageMod", 0.4},
               {"Altars/BlessingSoldier", "damageMod_Value", 3},
               {"Altars/BlessingLife", "hpReg_mod", 1}};
  const auto before = numbersOf(warrior);
  const auto grown = [&](const char* number) {
    const auto now = numbersOf(warrior);
    const auto value = [&](const auto& numbers) {
      const auto found = numbers.find(number);
      return found == numbers.end() ? 0 : found->second;
    };
    return value(now) - value(before);
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.effect);
    const auto effect = engine::resources::find<Buff>(std::string("Effects/") + c.effect);
    ASSERT_TRUE(effect && effect->time() >= 60);
    EXPECT_NE(effect->GetTitle(), " ");
    warrior.AddEffect(effect);
    EXPECT_NEAR(grown(c.number), c.gain, 1e-4);
    EXPECT_EQ(warrior.buffsList.size(), 1u);
    warrior.buffsList.back()->timeReal(0.01f);
    game.run(0.2);
    EXPECT_NEAR(grown(c.number), 0, 1e-4);
    EXPECT_TRUE(warrior.buffsList.empty());
  }
}

TEST_F(Finds, anElixirAndABitterRootActAtOnce) {
  warrior.HP = 1;
  warrior.ST = 0;
  use("elixir");
  EXPECT_EQ(warrior.HP, warrior.HP_max());
  EXPECT_EQ(warrior.ST, warrior.ST_max());

  warrior.AddEffect(item<Debuff>("Effects/Skills/weakened"), {.customValue = 10});
  const float left = warrior.buffsList.back()->timeReal();
  use("bitterRoot");
  EXPECT_LT(warrior.buffsList.empty() ? 0 : warrior.buffsList.back()->timeReal(), left);
}

TEST_F(Finds, aTorchBurnsDownAndSummonedBeastsLeaveAgain) {
  use("torch");
  for (const char* item : {"wolfTotem", "slimeJar"}) {
    SCOPED_TRACE(item);
    use(item);
    game.run(55);
    const auto beast = engine::findFirst<Mob>();
    EXPECT_TRUE(beast && beast->alive && beast->faction == warrior.faction);
    EXPECT_EQ(warrior.hasTorchWeapon, item == std::string("wolfTotem"));
    game.run(40);
    EXPECT_FALSE(warrior.hasTorchWeapon);
    EXPECT_FALSE(beast);
  }
}

TEST_F(Finds, aFireBottleHitsAndLeavesFlames) {
  Mob& foe = monster(warrior.object().forward() * 3, 500);
  foe.object().layer = engine::layers::number("Mobs");
  use("fireBottle");
  game.run(0.6);
  EXPECT_LE(foe.HP, 500 - 16);
  EXPECT_EQ(std::ranges::count_if(
                engine::findAll<engine::Collider>(),
                [](const auto& c) { return c->object().templateName() == "bottleFlames"; }),
            3);
}

TEST_F(Finds, aRuneOpensTheWayToTheCamp) {
  use("RunePortal_Camp");
  const auto portals = engine::findAll<UO_Move_to_Location>();
  ASSERT_EQ(portals.size(), 1u);
  EXPECT_EQ(portals[0]->targetSceneID, "_shop");
}

TEST_F(Finds, theWarlocksHoodIsFoundWithItsPulse) {
  const auto hood = item("warlockHood")->CreateDrop({9, 9}, false)->get<ItemDrop>();
  hood->Init(0);
  warrior.AddItem(hood->item, {}, false, false);
  EXPECT_GE(warrior.cursePulseOnDebuffPercent, 60);
}

TEST_F(Finds, aCursedChestHoldsRareGearAndAllOfItIsCursed) {
  const auto model = engine::resources::find<engine::SceneObject>("Objects/Chest6_Cursed");
  for (int i = 0; i < 10; ++i) {
    const auto chest = engine::spawn(model, {engine::Vec2{float(5 + i), 5}})->get<Container>();
    game.run(0.5);
    int pieces = 0;
    for (const auto& thing : chest->droped)
      if (const auto gear = engine::as<SO_ItemEquip>(thing->get<ItemDrop>()->item)) {
        ++pieces;
        EXPECT_GE(gear->Quality, Qualities::RARE3) << gear->Name;
        EXPECT_EQ(gear->curseEffects.size(), 1u) << gear->Name;
      }
    EXPECT_GE(pieces, 1);
  }
}
