#include "game/dungeon/generation/generation.h"
#include "game/dungeon/usables/lids.h"
#include "game/flow/notes.h"
#include "game/flow/places.h"
#include "game/foundation/prefs.h"
#include "game/maps/file/map_file.h"
#include "game/maps/placed/placed_settings.h"
#include "game/monsters/saveable.h"
#include "tests/dungeon/cellar.h"

using engine::Ref;
using engine::Vec2;
using Names = std::vector<std::string>;
using Utility = QD_ContainerGuaranteedLootUtility;

using Containers = Cellar;

TEST_F(Containers, shakeCrackBreakAndSpillExactlyWhatTheyRolled) {
  const auto chest = put("Chest2", {10, 10}, 90);
  pass(0.1);
  const auto body = chest->altReactionTransform;
  const Loot held = heldBy(*chest);
  EXPECT_EQ(body->angle(), 0);
  EXPECT_EQ(lying(), Loot());
  EXPECT_GE(held.items.size(), 2u);
  int broken = 0;
  run.OnEveryChestDestroy.add(&run, [&] { ++broken; });

  chest->SetDamage(2, false, false, {});
  EXPECT_EQ(body->get<engine::Sprite>()->picture, picture("container_chestIron_cracked_1"));
  EXPECT_NE(Vec2(body->position()), Vec2(10, 10));
  pass(0.2);
  EXPECT_EQ(Vec2(body->position()), Vec2(10, 10));
  chest->SetDamage(1, false, true, {});  // does triple damage
  EXPECT_EQ(chest->hp, 1);
  EXPECT_EQ(body->get<engine::Sprite>()->picture, picture("container_chestIron_cracked_2"));

  chest->SetDamage(1, false, false, {});
  EXPECT_FALSE(chest);
  pass(0.5);
  EXPECT_EQ(lying(), held);
  EXPECT_EQ(broken, 1);
  EXPECT_EQ(
      std::ranges::count(engine::findAll<engine::Sprite>(), picture("container_chestIron_wreck"),
                         [](const auto& sprite) { return sprite->picture; }),
      1);
}

// Explosions can break hundreds, so updating the neighbouring cells each time would be too slow.
TEST_F(Containers, leaveTheWayRoundADeadHeroWhenTheyBreakBesideHim) {
  put("FallenWarrior", {10, 10});
  const auto barrel = put("Barrel", {10.6f, 10});
  pass(0.1);
  ASSERT_FALSE(paths.isWalkable({10, 10}));
  barrel->SetDamage(9, false, false, {});
  pass(0.1);
  EXPECT_FALSE(barrel);
  EXPECT_FALSE(paths.isWalkable({10, 10}));
}

static float gapBetween(const engine::CircleCollider& one, const engine::CircleCollider& other,
                        Vec2 way) {
  const Vec2 places = other.object().position() - one.object().position();
  return (way + places + other.offset() - one.offset()).length() - one.radius() - other.radius();
}

// Heroes get stuck in gaps of exactly their own width, here between two containers at a wall.
TEST_F(Containers, leaveNoGapsAsWideAsAHero) {
  const auto hero = engine::resources::find<engine::CircleCollider>("Heroes/CharacterWarrior");
  std::vector<engine::Ref<engine::CircleCollider>> bodies;
  for (const auto& thing : engine::resources::all<Container>())
    if (const auto body = thing->get<engine::CircleCollider>(); body && !body->isTrigger())
      bodies.push_back(body);
  for (const auto& one : bodies)
    for (const auto& other : bodies)
      EXPECT_GT(std::abs(gapBetween(*one, *other, {0, 1}) - 2 * hero->radius()), 0.02f)
          << engine::resources::pathOf(one->object()) << ", "
          << engine::resources::pathOf(other->object());
}

// The same for gaps between a container that fills a corner and one diagonally across from it.
TEST_F(Containers, leaveNoSuchGapsBesideCorners) {
  const auto hero = engine::resources::find<engine::CircleCollider>("Heroes/CharacterWarrior");
  int pairs = 0;
  for (const WorldPlace& place : WorldPlace::all()) {
    const std::string name = "Floors/" + engine::enumName(place.location);
    const auto floor =
        engine::resources::find<engine::SceneObject>(name)->getInChildren<Generation>();
    for (const auto& corner : floor->destrCorners)
      for (const auto* things :
           {&floor->destrObjects1, &floor->destrObjects2, &floor->destrObjects3})
        for (const auto& thing : *things)
          for (const auto& one : corner->getAllInChildren<engine::CircleCollider>())
            if (const auto other = thing->get<engine::CircleCollider>(); other && ++pairs)
              EXPECT_GT(std::abs(gapBetween(*one, *other, {1, -1}) - 2 * hero->radius()), 0.02f)
                  << engine::resources::pathOf(*corner) << ", "
                  << engine::resources::pathOf(*thing);
  }
  EXPECT_GT(pairs, 300);
}

TEST_F(Containers, spendTheirPriceWithinTheirLimits) {
  const auto chest = put("Chest0");
  pass(0.1);
  const auto roll = [&](float price, const std::vector<Ref<SO_Item>>& items) {
    chest->price = price;
    chest->itemsList = items;
    chest->RegenerateRuntimeLoot();
    return heldBy(*chest);
  };
  chest->coinsDrop = {model("Drop_Coins8")};
  chest->minDropItems = 0;
  chest->minGems = 2;
  std::set<int> gold, gems;
  for (int i = 0; i < 40; ++i) {
    const Loot loot = roll(0, {});
    gold.insert(loot.gold);
    gems.insert(loot.gems);
  }
  EXPECT_EQ(gold, std::set({16, 24, 32}));
  EXPECT_EQ(gems, std::set({2, 3}));

  chest->containerType = Container::ContainerType::Box;
  chest->itemDropMod = -1;  // always coins
  chest->maxCoins = 5;
  EXPECT_EQ(roll(5, {}).gold, 8);  // the first pile costs more than that

  chest->itemDropMod = 1;  // always an item
  EXPECT_EQ(roll(10, {item("bread"), item("bread")}).items, Names{"bread"});
  EXPECT_EQ(roll(154, {item("chainMail")}).items, Names{});  // a quarter of its price is 155
  EXPECT_EQ(roll(155, {item("chainMail")}).items, Names{"chainMail"});
  EXPECT_EQ(roll(9000, {item("hood"), item("robe"), item("barbute")}).items.size(), 1u);
  // One small item, and another in place of the equipment.
  EXPECT_EQ(roll(9000, {item("bread"), item("meat"), item("fruit"), item("honey")}).items.size(),
            2u);
  chest->maxSumDrop = 1;
  EXPECT_EQ(roll(9000, {item("bread"), item("meat"), item("hood")}).items.size(), 1u);
  EXPECT_EQ(engine::findAll<ItemDrop>(engine::SceneObject::Inactive::Include).size(), 1u);
}

TEST_F(Containers, areWorthMoreWithDepthUpToALimit) {
  const struct {
    int depth;
    float least, most;
  } cases[] = {{1, 50, 150}, {10, 500, 1500}, {500, 25000, 25000}};
  for (const auto& [depth, least, most] : cases) {
    run.curDungLvl = depth;
    const auto box = put("Box");
    box->price = 100;
    box->itemsList.clear();
    game.frame();
    EXPECT_GE(box->price, least) << depth;
    EXPECT_LE(box->price, most) << depth;
  }
}

TEST_F(Containers, aSmashingBlowSometimesShakesOneMoreItemLoose) {
  const auto itemsOf = [&](int boxes, float damage, bool smashes) {
    int items = 0;
    for (int i = 0; i < boxes; ++i) {
      const auto box = put("Box");
      box->price = 0;
      box->itemsList = {item("bread")};
      box->ActionOnDestroy.add(&run, [&] { items += int(heldBy(*box).items.size()); });
      box->SetDamage(damage, false, smashes, {});
      if (box) box->SetDamage(9, false, false, {});
    }
    return items;
  };
  EXPECT_NEAR(itemsOf(200, 1, true), 30, 15);
  EXPECT_EQ(itemsOf(40, 0.5f, true), 0) << "it must break the box";
  EXPECT_EQ(itemsOf(40, 9, false), 0);
}

TEST_F(Containers, onTheFirstFloorEveryChestHoldsGoodGearAndBarrelsLittle) {
  int barrelGold = 0, barrelItems = 0;
  for (int i = 0; i < 60; ++i) {
    const auto chest = put("Chest0"), barrel = put("Barrel");
    game.frame();
    barrelGold += heldBy(*barrel).gold;
    barrelItems += int(heldBy(*barrel).items.size());
    EXPECT_GE(heldBy(*chest).gold, 6);
    EXPECT_LE(heldBy(*chest).gold, 48);
    ASSERT_EQ(heldBy(*chest).items.size(), 1u);
    for (const auto& thing : chest->droped)
      if (const auto gear = thing->get<ItemDrop>()->item)
        EXPECT_GE(qualityOf(gear), Qualities::UNCOMMON2);
  }
  EXPECT_NEAR(barrelGold / 60., 4, 1);
  EXPECT_LE(barrelItems, 12);
}

TEST_F(Containers, answerTheirAttacker) {
  const auto box = put("Chest3");
  Creature& attacker = hero({9, 10});
  pass(0.1);
  int events = 0;
  box->EventOnHit.add(&run, [&] { ++events; });
  box->hitCounter = box->hitCounterMax = 2;
  box->eventOnDamage = Container::EventOnDamage::SetDamage;
  box->SetDamage(1, true, false, &attacker.object());
  EXPECT_NEAR(attacker.HP, 850, 1);
  box->eventOnDamage = Container::EventOnDamage::AddHP;
  const float before = attacker.HP;
  box->SetDamage(1, true, false, &attacker.object());
  EXPECT_FLOAT_EQ(attacker.HP, before + 1);
  EXPECT_EQ(events, 0);  // only hits by heroes trigger the event
  box->SetDamage(1, false, false, {});
  box->SetDamage(1, false, false, {});
  EXPECT_EQ(events, 1);

  box->EDITOR_OBJECT = true;
  box->SetDamage(9, false, false, {});
  EXPECT_EQ(box->hp, 4);
}

TEST_F(Containers, aTremblingBoxLetsItsRatOutAtAHeroOnly) {
  const auto box = put("BoxWithRat");
  const auto rat = monster("Rat", {10.7f, 10});
  pass(0.1);
  EXPECT_TRUE(box);
  engine::destroy(Ref(&rat->object()));
  hero({9.2f, 10});
  pass(0.1);
  EXPECT_FALSE(box);
  ASSERT_EQ(engine::findAll<Mob>().size(), 1u);
  const auto hidden = engine::findFirst<Mob>();
  EXPECT_TRUE(hidden->uncheckInGM);
  EXPECT_EQ(std::ranges::count(run.mobsAI, hidden->get<AIController>()), 1);
  EXPECT_EQ(std::ranges::count(run.mobsGo, Ref(&hidden->object())), 0);
}

TEST_F(Containers, guaranteedLootReplacesTheRoll) {
  const auto chest = put("Chest3");
  chest->dropNotesChance = 1;
  Utility::ApplyMapSaveData(
      chest, true,
      {{" bread ", 1, 500}, {"  "}, {"no such thing"}, {"winSword", 1, 1, 0}, {"bread"}},
      GuaranteedLootPickMode::DropAll, 0);
  pass(0.1);
  chest->DestroyWithDelay(0.1f);
  pass(0.5);
  EXPECT_EQ(lying(), (Loot{.items = {"bread", "bread", "winSword"}}));
  EXPECT_EQ(engine::findAll<ItemDrop>().size(), 3u) << "no note besides";
  int loaves = 0;
  for (const auto& drop : engine::findAll<ItemDrop>())
    if (const auto food = engine::as<SO_ItemUsable>(drop->item))
      loaves += food->count;
    else
      EXPECT_EQ(qualityOf(drop->item), Qualities::COMMON1);  // the chest's own quality is not used
  EXPECT_EQ(loaves, 100);
}

TEST_F(Containers, tellNothingOfPlacesThatLieAhead) {
  const auto chest = put("Chest0");
  chest->dropNotes = {engine::resources::find<Note>("Notes/KingsLastNote")};
  chest->dropNotesChance = 1;
  for (const bool isOpen : {false, true}) {
    FileBasedPrefs::SetInt("tombEndless", isOpen);
    run.TrySpawnSpecialDrop(chest, false);
    pass(0.3);
    EXPECT_EQ(engine::findAll<ItemDrop>().size(), isOpen);
  }
}

TEST_F(Containers, guaranteedLootIsNeverABlueprint) {
  FileBasedPrefs::SetFloat("lastRecipeTime", -1000);
  const auto chest = put("Chest3");
  const std::vector<QD_ContainerGuaranteedLootEntryData> loaves(80, {"bread"});
  Utility::ApplyMapSaveData(chest, true, loaves, GuaranteedLootPickMode::DropAll, 0);
  pass(0.1);
  chest->DestroyWithDelay(0.1f);
  pass(3);
  EXPECT_EQ(lying().items.size(), loaves.size());
  for (const auto& drop : engine::findAll<ItemDrop>()) EXPECT_FALSE(drop->recipe);
}

TEST_F(Containers, guaranteedLootKeepsItsLimitsInMapsAndTheEditor) {
  EXPECT_TRUE(Utility::EntriesEqual(
      Utility::FromMapDtoList({{" hood", 0, 100, 7}, {" "}, {"mace", 10000, 0, 4}}),
      {{"hood", 1, 99, -1}, {"mace", 9999, 1, 4}}));
  constexpr int most = std::numeric_limits<int>::max();
  int index;
  EXPECT_TRUE(Utility::TryPickWeightedEntryIndex({{"hood", most}, {"mace", most}}, index));
  const auto chest = put("Chest0");
  auto& props = chest->object().add<EditorProperties_Container>();
  props.guaranteedLootItemNames = {" robe ", ""};
  chest->guaranteedLootEntries = {{"hood"}, {"mace"}};
  chest->guaranteedLootFixedCount = 2;
  chest->guaranteedLootPickMode = GuaranteedLootPickMode(9);
  Utility::SyncEditorToContainer(chest, Utility::EnsureEditorProperties(&chest->object(), chest));
  ASSERT_EQ(chest->guaranteedLootEntries.size(), 1u);
  EXPECT_EQ(chest->guaranteedLootEntries[0].itemName, "robe");
  EXPECT_EQ(chest->guaranteedLootFixedCount, 1);
  EXPECT_EQ(chest->guaranteedLootPickMode, GuaranteedLootPickMode::DropAll);

  const auto columns =
      Utility::ResolveTableColumnVisibility(GuaranteedLootPickMode::DropAll, {{"robe"}});
  EXPECT_TRUE(columns.ShowQualityColumn && !columns.ShowCountColumn && !columns.ShowWeightColumn);
  EXPECT_EQ(Utility::EquipQualityFromDropdownIndex(9), 4);
  EXPECT_EQ(Utility::FormatEquipQualityDropdownLabel(3, "Rare"), "<color=#FF2600FF>Rare</color>");
}

TEST_F(Containers, aLidGivesLootOrMonstersOnce) {
  const struct {
    float heroX, surprise;
    const char* slides;
  } cases[] = {{9.1f, 0, "Right"}, {10.9f, 1, "Left"}};
  for (const auto& [heroX, surprise, slides] : cases) {
    const auto tomb = put("SkeletonTombs");
    const auto lid = tomb->object().getInChildren<UO_OpenContainer>();
    tomb->minDropItems = 1;
    lid->altSpawn_chance = surprise;
    lid->altSpawn_objects = {{model("Slime"), 0}, {model("Rat"), 1, 2}};
    pass(0.1);
    const Loot held = heldBy(*tomb);
    lid->target(&hero({heroX, 10}));
    lid->UO->OnUse();
    lid->UO->OnUse();
    pass(0.2);
    EXPECT_EQ(tomb->get<SavingObject>()->path, "Objects/SkeletonTombs") << "it is still full";
    pass(0.8);
    EXPECT_EQ(lid->get<engine::Animator>()->state(), slides);
    EXPECT_EQ(tomb->get<SavingObject>()->path, "Objects/SkeletonTombs_Opened");
    tomb->SetDamage(9, false, false, {});
    pass(0.3);
    EXPECT_EQ(lying(), surprise > 0 ? Loot() : held);
    EXPECT_EQ(run.mobsGo.size(), surprise > 0 ? 1u : 0u);
    for (const auto& drop : engine::findAll<ItemDrop>()) engine::destroy(Ref(&drop->object()));
  }
  EXPECT_EQ(FileBasedPrefs::GetInt("coffins"), 2);
}

TEST_F(Containers, aSmashedTombKeepsOnlyItsCoins) {
  const auto tomb = put("SkeletonTombs");
  tomb->minDropItems = 1;
  pass(0.1);
  Loot held = heldBy(*tomb);
  ASSERT_FALSE(std::exchange(held.items, {}).empty());
  tomb->SetDamage(6, false, false, {});
  pass(0.3);
  EXPECT_EQ(lying(), held);
}

TEST_F(Containers, aTombAlwaysGivesWhatTheAuthorOfAMapHasPutIntoIt) {
  for (const bool isSmashed : {false, true}) {
    const auto tomb = put("SkeletonTombs");
    const auto lid = tomb->object().getInChildren<UO_OpenContainer>();
    lid->altSpawn_chance = 1;
    Utility::ApplyMapSaveData(tomb, true, {{"keyIron"}}, GuaranteedLootPickMode::DropAll, 0);
    pass(0.1);
    isSmashed ? tomb->SetDamage(6, false, false, {}) : lid->Anim_ActivateDrop(0);
    pass(0.3);
    EXPECT_EQ(lying().items, Names{"keyIron"}) << isSmashed;
    for (const auto& drop : engine::findAll<ItemDrop>()) engine::destroy(Ref(&drop->object()));
  }
}

TEST_F(Containers, aTableOfTipsTeachesTheNextOneOnce) {
  int fresh = 0;
  for (int i = 0; i < 20; ++i) {
    auto& table = engine::createObject("table")->add<UO_TableTutorial>();
    table.Initialize();
    table.OnUse();
    const std::string tip = table.textLocalized.term;
    if (!tip.starts_with("Tips/HelpTable_"))
      EXPECT_EQ(tip, "Tips/LoadingScreen_" + std::to_string(fresh++));
    table.OnUse();
    EXPECT_EQ(table.textLocalized.term, tip);
    EXPECT_EQ(FileBasedPrefs::GetInt("tutIndx"), fresh);
  }
  EXPECT_GT(fresh, 12);
}
