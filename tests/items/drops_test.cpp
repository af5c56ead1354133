// What is dropped on the floor, and who gets it.
#include "engine/physics/layers.h"
#include "engine/physics/path.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "game/items/drop.h"
#include "game/items/rules.h"
#include "tests/heroes/heroes.h"

struct Drops : HeroArena {
  engine::Ref<engine::SceneObject> make(const char* model) {
    const auto object = engine::spawn(engine::resources::find<engine::SceneObject>(model));
    object->setActive(false);
    return object;
  }
  Character& heroAt(engine::Vec2 place) {
    Character& hero = this->hero();
    hero.object().position(place);
    run.Player_Add(&hero);
    return hero;
  }
  void wall(engine::Vec2 place, engine::Vec2 size) {
    const auto object = engine::createObject("wall");
    object->layer = engine::layers::number("Walls");
    object->position(place);
    object->add<engine::BoxCollider>().size(size);
  }
  int gold() const { return run.curMoney + run.moneyMod; }
  static void touch(Character& hero, const engine::Ref<engine::SceneObject>& drop) {
    drop->get<ItemDrop>()->OnPickupEnter(*hero.get<engine::Collider>());
  }
  static int taken(const std::vector<engine::Ref<engine::SceneObject>>& loot) {
    return int(std::ranges::count_if(loot, [](const auto& drop) { return !drop->isActive(); }));
  }
};

TEST_F(Drops, aHeroWalksOverLootAndHasIt) {
  Character& warrior = heroAt({5, 0});
  auto sword = item("gladius")->CreateDrop();
  sword->setActive(false);
  const std::vector loot = {make("Drop_Coins"), make("Drop_Gems"), make("Drop_EatST"), sword};
  loot[0]->get<ItemDrop>()->UpgradeCoinsState(40);
  warrior.ST = 5;
  run.CreateLoot(loot, engine::Vec2{}, true);
  frames(60);
  EXPECT_EQ(taken(loot), 0);
  EXPECT_EQ(run.activeLoot, 4);
  const int before = gold(), gems = run.curGems + run.GemsMod;

  run.autoSaveEnabled = false;  // the hero is leaving, and the floor is saved with all of this
  for (const auto& drop : loot) touch(warrior, drop);
  EXPECT_EQ(taken(loot), 0);
  run.autoSaveEnabled = true;
  for (const auto& drop : loot) {
    EXPECT_LT(drop->position().length(), 0.8f);
    warrior.object().position(drop->position());
    frames(3);
  }
  EXPECT_EQ(taken(loot), 4);
  EXPECT_EQ(run.activeLoot, 0);
  EXPECT_EQ(gold(), before + 40);
  EXPECT_EQ(run.curGems + run.GemsMod, gems + 1);
  EXPECT_GE(warrior.ST, 11);
  ASSERT_TRUE(warrior.Weapon) << "put on at once";
  EXPECT_EQ(warrior.Weapon->Name, "gladius");
}

TEST_F(Drops, monstersThatDieInAWallLeaveTheirLootBesideIt) {
  heroAt({-5, 0});
  wall({0, 0}, {3, 6});
  auto& paths = services->add<engine::PathGrid>();
  paths.obstacles = engine::LayerMask::of({8});
  paths.resize({0, 0}, {12, 12});
  paths.scan();
  const auto coins = make("Drop_Coins");
  run.CreateLoot({coins}, engine::Vec2{0.2f, 0}, false);
  frames(60);
  EXPECT_GT(std::abs(coins->position().x), 1.5f);
}

TEST_F(Drops, monstersLeaveCoinsAndSometimesMore) {
  heroAt({30, 0});
  for (int i = 0; i < 80; ++i) {
    const auto body = engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/Skeleton"));
    body->get<Mob>()->minLoot = i % 4 == 0;  // as for stronger monsters
    frames(2);
    body->get<Mob>()->OnDie({});
    frames(8);
  }
  std::map<DropEffect, int> found;
  for (const auto& drop : run.allItems)
    if (drop && drop->object().isActive()) ++found[drop->effect];
  EXPECT_GT(found[DropEffect::ADD_GOLD], 40);
  EXPECT_GT(found[DropEffect::ADD_HP] + found[DropEffect::ADD_ST], 0);
  const int items = found[DropEffect::ITEM_EQUIP] + found[DropEffect::ITEM_USABLE];
  EXPECT_GE(items, 10);
  EXPECT_LE(items, 35);
}

TEST_F(Drops, aFullBagLosesNothing) {
  Character& warrior = heroAt({});
  for (int i = 0; i < int(warrior.invSize); ++i)
    warrior.inventory.push_back(Character::ItemCopy(item("silver")));
  const auto found = engine::as<SO_ItemUsable>(Character::ItemCopy(item("bread")));
  found->count = 2;
  warrior.AddItem(found, {}, false, false);
  frames(60);
  ASSERT_EQ(run.allItems.size(), 1u);
  const ItemDrop& thrown = *run.allItems[0];
  EXPECT_TRUE(thrown.isPlayerDrop);
  EXPECT_EQ(engine::as<SO_ItemUsable>(thrown.item)->count, 2);

  warrior.object().position(thrown.object().position());
  frames(3);
  EXPECT_TRUE(thrown.object().isActive()) << "still no room";
  warrior.object().position({9, 9});
  frames(3);
  warrior.inventory.pop_back();
  warrior.object().position(thrown.object().position());
  frames(3);
  EXPECT_FALSE(thrown.object().isActive());
  EXPECT_TRUE(warrior.HasItem("bread"));
}

TEST_F(Drops, lootStaysOnThisSideOfWalls) {
  heroAt({9, 9});
  for (const float side : {-1.f, 1.f}) {
    wall({side * 0.7f, 0}, {0.4f, 2});
    wall({0, side * 0.7f}, {2, 0.4f});
  }
  std::vector<engine::Ref<engine::SceneObject>> loot;
  for (int i = 0; i < 20; ++i) loot.push_back(make("Drop_Coins"));
  run.CreateLoot(loot, engine::Vec2{}, true);
  frames(80);
  for (const auto& drop : loot) {
    EXPECT_TRUE(drop->isActive());
    EXPECT_LT(std::max(std::abs(drop->position().x), std::abs(drop->position().y)), 0.5f);
  }
}

TEST_F(Drops, rankAndKindOfAMonsterDecideOnItsGems) {
  heroAt({9, 9});
  assets.pool_drop_gems.template_ = engine::resources::find<engine::SceneObject>("Drop_Gems");
  const struct {
    MobPriority rank;
    int level;
    MobUppers affix;
    c::Factions faction;
    int least, most;
  } cases[] = {
      {MobPriority::normal, 9, MobUppers::normal, c::Factions::Monster, 0, 0},
      {MobPriority::elite, 9, MobUppers::normal, c::Factions::Monster, 0, 6},
      {MobPriority::elite, 9, MobUppers::demonic, c::Factions::Monster, 0, 2},
      {MobPriority::miniBoss, 6, MobUppers::normal, c::Factions::Monster, 10, 10},
      {MobPriority::boss, 30, MobUppers::normal, c::Factions::Monster, 10, 19},
      {MobPriority::boss, 30, MobUppers::normal, c::Factions::Human, 0, 0},
  };
  Mob& mob = monster();
  for (const auto& c : cases) {
    mob.mobPriority = c.rank;
    mob.lvl = c.level;
    mob.upper = c.affix;
    mob.faction = c.faction;
    for (int i = 0; i < 20; ++i) {
      run.CreateLoot({}, &mob, true);
      frames(25);
      const auto& gems = assets.pool_drop_gems.GetAll();
      const int count = int(std::ranges::count_if(gems, [](auto& g) { return g->isActive(); }));
      EXPECT_GE(count, c.least) << engine::enumName(c.rank);
      EXPECT_LE(count, c.most) << engine::enumName(c.rank);
      for (const auto& gem : gems) gem->setActive(false);
    }
  }
}

TEST_F(Drops, thePlayersFilterSellsWhatIsWorse) {
  Character& warrior = hero();
  warrior.AddItem(item("gladius"), {}, false, false);
  FileBasedPrefs::SetInt("set_destrFilters", 1);
  FileBasedPrefs::SetInt("set_destrFiltEquip", 1);
  const struct {
    const char* item;
    Qualities quality;
    bool sold;
  } cases[] = {{"rustySword", Qualities::COMMON1, true},
               {"rustySword", Qualities::LEGENDARY5, false},
               {"runeSword", Qualities::COMMON1, false},  // worth more than the hero's own
               {"hood", Qualities::COMMON1, false},       // the hero wears no helmet
               {"bread", Qualities::COMMON1, false}};
  for (const auto& c : cases) {
    const auto found = Character::ItemCopy(item(c.item));
    if (const auto gear = engine::as<SO_ItemEquip>(found)) gear->Quality = c.quality;
    EXPECT_EQ(ItemDrop::CheckIfAutodestroy(found, &warrior), c.sold) << c.item;
  }
}

TEST_F(Drops, eachSwitchOfTheFilterSellsOrSparesWhatItNames) {
  Character& warrior = hero();
  warrior.AddItem(item("gladius"), {}, false, false);
  for (const char* key : {"set_destrFilters", "set_destrFiltEquip", "set_destrFiltUnused"})
    FileBasedPrefs::SetInt(key, 1);
  FileBasedPrefs::SetInt("destr_filtEquipIfBad", 0);
  const auto ring = engine::resources::all<SO_ItemRing>().at(0);
  const auto gems = engine::resources::all<SO_ItemTrash>();
  const auto gem = *std::ranges::find_if(
      gems, [](const auto& g) { return !g->Artifact && !g->GemEffects.empty(); });
  const struct {
    const char* switchedOn;  // stays on for the next cases
    engine::Ref<SO_Item> item;
    int price;
    bool sold;
  } cases[] = {{nullptr, item("gladius"), 150, true},  // sells for 48; the limit is 50
               {nullptr, item("gladius"), 160, false},
               {"destr_filtEquipIfNotDuplicate", item("gladius"), 150, false},
               {nullptr, ring, 60, false},
               {"destr_equipRings", ring, 60, true},
               {nullptr, ring, 150, false},
               {nullptr, item("silver"), 10, false},
               {"destrUnusedIngots", item("silver"), 10, true},
               {nullptr, item("goldBar"), 10, false},  // goldBar: a treasure
               {nullptr, item("keyIron"), 10, false},
               {nullptr, gem, 10, false},
               {"destrUnusedGems", gem, 10, true}};
  for (const auto& c : cases) {
    if (c.switchedOn) FileBasedPrefs::SetInt(c.switchedOn, 1);
    const auto found = Character::ItemCopy(c.item);
    if (const auto gear = engine::as<SO_ItemEquip>(found)) gear->Quality = Qualities::COMMON1;
    if (const auto trash = engine::as<SO_ItemTrash>(found)) trash->Quality = Qualities::COMMON1;
    found->PriceNormal = c.price;
    EXPECT_EQ(ItemDrop::CheckIfAutodestroy(found, &warrior), c.sold) << &c - cases;
  }
}

TEST_F(Drops, theFilterSellsForATenthToThreeTenths) {
  Character& warrior = heroAt({});
  for (const char* key : {"set_destrFilters", "set_destrFiltEquip", "destrUnusedArts"})
    FileBasedPrefs::SetInt(key, 1);
  FileBasedPrefs::SetInt("destr_filtEquipIfBad", 0);
  FileBasedPrefs::SetInt("set_destrFiltEquip_price", 1000);
  const struct {
    const char* item;
    int price, least, most, scrapyard = 0;
  } cases[] = {{"silver", 1000, 50, 150},  // as an artifact; a trader would pay 500
               {"hood", 2000, 13, 39},     // equipment only brings a fifth of the usual share
               {"hood", 10, 0, 0},
               {"silver", 1000, 60, 180, 5}};
  for (const auto& c : cases) {
    FileBasedPrefs::SetInt("bld_landfill", c.scrapyard);
    const auto found = Character::ItemCopy(item(c.item));
    found->PriceNormal = c.price;
    if (const auto trash = engine::as<SO_ItemTrash>(found)) trash->Artifact = true;
    for (int i = 0; i < 20; ++i) {
      const int before = gold();
      touch(warrior, found->CreateDrop());
      EXPECT_GE(gold() - before, c.least) << c.item;
      EXPECT_LE(gold() - before, c.most) << c.item;
    }
  }
  EXPECT_TRUE(warrior.inventory.empty());

  const auto gift = item("hood")->CreateDrop();
  gift->get<ItemDrop>()->isPlayerDrop = true;
  touch(warrior, gift);
  EXPECT_TRUE(warrior.Head) << "he puts it on";
}

TEST_F(Drops, coinsBringTheHerosBonusesHoweverTheyArePickedUp) {
  Character& warrior = heroAt({9, 9});
  warrior.coinsPrice = 2;
  warrior.PassiveSkills().AddParams(PerkEffectTypes::params_coinsPrice, 3);
  const auto pile = [&] {
    const auto coins = make("Drop_Coins");
    coins->get<ItemDrop>()->Value = 10;
    run.CreateLoot({coins}, engine::Vec2{}, false);
    frames(50);
    return coins;
  };
  const int before = gold();
  touch(warrior, pile());
  EXPECT_EQ(gold(), before + 15);

  Mob& dog = monster({-9, 9});
  dog.object().tag = "ItemsColllect";
  pile()->get<ItemDrop>()->OnPickupEnter(*dog.get<engine::Collider>());
  EXPECT_EQ(gold(), before + 30);

  warrior.GetGoldNow = true;
  run.autoSaveEnabled = false;
  const auto late = pile();
  EXPECT_TRUE(late->isActive());
  run.autoSaveEnabled = true;
  late->setActive(false);
  run.dropCoins.clear();
  EXPECT_FALSE(pile()->isActive());
  EXPECT_EQ(gold(), before + 45);
  EXPECT_TRUE(run.dropCoins.empty());

  run.AddMoney(std::numeric_limits<int>::max(), true, false, false);
  EXPECT_GT(gold(), 2'000'000'000) << "too many to count are no debt";
}

TEST_F(Drops, spheresOfLifeHealByHalfTheirValueUnlessACurseTurnsThem) {
  Character& warrior = heroAt({});
  const struct {
    float health;
    int bonus;
    float after;
  } cases[] = {{10, 0, 12}, {10, 3, 15}, {3, -6, 0}};
  for (auto [health, bonus, after] : cases) {
    warrior.HP = health;
    warrior.art_spheresMod_hp = bonus;
    const auto sphere = make("Drop_EatHP");
    sphere->get<ItemDrop>()->Value = 5;
    touch(warrior, sphere);
    EXPECT_FLOAT_EQ(std::max(warrior.HP, 0.f), after) << bonus;
  }
}

TEST_F(Drops, aTraderPaysByHisMoodAndTheHerosGifts) {
  Character& warrior = heroAt({});
  FileBasedPrefs::SetInt("bld_trader", 1);
  const auto silver = Character::ItemCopy(item("silver"));
  silver->PriceNormal = 100;
  FileBasedPrefs::SetInt("tragerAngry", 6);
  warrior.PassiveSkills().AddParams(PerkEffectTypes::items_sellPricePercentMod, 50);
  warrior.PassiveSkills().AddParams(PerkEffectTypes::items_buyPricePercentMod, 25);
  EXPECT_EQ(silver->PriceSell(), 75);
  EXPECT_EQ(silver->PriceTrade(), 150);
  bag.CurrentState = InventoryManager::InventoryStates::buyback;  // his anger has no effect here
  EXPECT_EQ(silver->PriceTradeBuyback(), 180);
}

TEST_F(Drops, findsRollTheirQualityAndWhatAHeroThrewAwayDoesNot) {
  heroAt({9, 9});
  for (const bool thrown : {false, true}) {
    int better = 0;
    for (int i = 0; i < 200; ++i) {
      const auto object = item("hood")->CreateDrop();
      const auto drop = object->get<ItemDrop>();
      drop->isPlayerDrop = thrown;
      drop->Init(0);
      better += qualityOf(drop->item) != Qualities::COMMON1;
      destroy(object);
    }
    EXPECT_NEAR(better, thrown ? 0 : 35, thrown ? 0 : 16);
  }
}

TEST_F(Drops, blueprintsTurnUpOnceTheFortressCanUseThem) {
  heroAt({9, 9});
  run.curDungLvl = 30;
  FileBasedPrefs::SetInt("maxRaids", 13);
  const struct {
    const char *building, *find;
    int level;
  } cases[] = {{"bld_blacksmith", "hood", 1}, {"bld_arts", "spikedCollar", 3}};
  for (const auto& c : cases)
    for (const int level : {c.level - 1, c.level}) {
      FileBasedPrefs::SetInt(c.building, level);
      int blueprints = 0;
      for (int i = 0; i < 300; ++i) {
        FileBasedPrefs::SetFloat("lastRecipeTime", -1000);
        const auto object = item(c.find)->CreateDrop();
        object->get<ItemDrop>()->Init(0);
        blueprints += object->get<ItemDrop>()->recipe;
        destroy(object);
      }
      EXPECT_EQ(blueprints > 0, level == c.level) << c.building << " " << level;
    }
}

TEST_F(Drops, weaponsThatNoHeroUsesAreRare) {
  heroAt({});
  run.curDungLvl = 30;
  int swords = 0, bows = 0;
  for (int i = 0; i < 1000; ++i) {
    swords += item("rustySword")->CanGenerateItem();
    bows += item("shortBow")->CanGenerateItem();
  }
  EXPECT_EQ(swords, 1000);
  EXPECT_NEAR(bows, 35, 18);
}

TEST_F(Drops, biggerPilesLookBigger) {
  const auto coins = make("Drop_Coins")->get<ItemDrop>();
  const struct {
    int coins;
    const char* picture;
  } cases[] = {{34, "object_Drop_Coin"},        {35, "object_Drop_Coins"},
               {67, "object_Drop_Coins"},       {68, "object_Drop_CoinStacks"},
               {100, "object_Drop_CoinStacks"}, {101, "object_Drop_CoinHeap"}};
  for (const auto& c : cases) {
    coins->UpgradeCoinsState(c.coins);
    EXPECT_EQ(coins->itemSprite->picture->name, c.picture) << c.coins;
  }
}

TEST(Recipes, dearThingsTeachInDeepPlaces) {
  const struct {
    int price;
    LootPlace place;
    bool tooDear;
  } cases[] = {{601, {2, false, 0}, true},  {601, {3, false, 0}, false},
               {601, {2, true, 0}, false},  {1001, {4, true, 9}, true},
               {1401, {9, false, 0}, true}, {1401, {10, false, 0}, false},
               {1401, {10, true, 4}, true}, {1401, {10, true, 5}, false}};
  for (const auto& c : cases)
    EXPECT_EQ(isAboveRecipePrice(c.price, c.place, 0.5f), c.tooDear)
        << c.price << " at " << c.place.depth;
}

TEST(DropHop, beginsAndEndsOnTheGround) {
  for (const bool twice : {false, true}) {
    const DropHop hop{1, 0.8f, twice};
    EXPECT_EQ(hop.at(0).height, 0);
    EXPECT_EQ(hop.at(0).way, 0);
    EXPECT_NEAR(hop.at(0.15f * 0.8f).height, 0.4f, 1e-4f);
    EXPECT_NEAR(hop.at(hop.seconds()).height, 0, 1e-4f);
    EXPECT_NEAR(hop.at(hop.seconds()).scale, 1, 1e-4f);
    EXPECT_EQ(hop.at(hop.seconds()).way, 1);
  }
}
