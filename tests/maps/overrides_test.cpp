#include <set>

#include "engine/core/log.h"
#include "engine/physics/path.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/teleports.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/maps/lists/dropdowns.h"
#include "game/maps/placed/creature_override.h"
#include "game/maps/placed/object_override.h"
#include "game/maps/placed/placed_settings.h"
#include "game/maps/placed/spawn_entry.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/scenario/model/creature_tags.h"
#include "tests/maps/editor_scene.h"

using engine::Colour;
using engine::Ref;
using engine::SceneObject;
using Creatures = QD_CreatureScenarioPropertiesSnapshotUtility;
using Objects = QD_ObjectScenarioPropertiesSnapshotUtility;
using Levels = EditorProperties_Creature::LevelingTypes;

namespace {

constexpr Colour red{1, 0, 0, 1};

Ref<SceneObject> placed(const std::string& path, const Ref<SceneObject>& parent = {}) {
  return engine::spawn(SavingObject::LoadPrefabFromStoredPath(path), {{11, 16, 0}}, parent);
}

QD_CreatureScenarioPropertiesSnapshot champion() {
  return {.creaturePropertiesConfigured = true,
          .creatureLevelingType = int(Levels::Fixed),
          .creatureLevelVar1 = 40,
          .creatureMobPriority = int(MobPriority::elite),
          .creatureMobUpper = int(MobUppers::big),
          .creatureFaction = int(c::Factions::Demons),
          .creatureCustomColor = red,
          .creatureGuaranteedDeathLootEnabled = true,
          .creatureGuaranteedDeathLootEntries = {{.itemName = "keyGold"}}};
}

// The sample map, being played.
class Overrides : public testing::Test {
 protected:
  Overrides() {
    engine::log::forget();
    engine::scenes::load("sandbox_map");
    frames(30);
  }
  ~Overrides() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  void frames(int count) {
    while (count--) game.frame();
  }

  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
};

}  // namespace

TEST_F(Overrides, aSpawnedCreatureIsWhatItsRowSays) {
  QD_SpawnCreatureEntryData row;
  Creatures::CopyToEntry(champion(), row);
  const auto plain = placed("Mobs/Rat"), chosen = placed("Mobs/Rat");
  QD_ScenarioSpawnCreatureEntryPropertiesUtility::ApplyEntryToSpawnedCreature(chosen, row);
  QD_ScenarioSpawnCreatureEntryLootUtility::ApplyEntryToMob(chosen->get<Mob>(), row);
  frames(3);
  const auto rat = plain->get<Mob>(), king = chosen->get<Mob>();
  EXPECT_EQ(king->lvl, 40);
  EXPECT_GT(king->HP_max(), 2 * rat->HP_max());
  EXPECT_EQ(king->upper, MobUppers::big);
  EXPECT_EQ(king->faction, c::Factions::Demons);
  EXPECT_EQ(Colour(king->_defColor), red);
  ASSERT_FALSE(king->dropedGo.empty());  // its special power adds other loot
  EXPECT_EQ(king->dropedGo[0]->get<ItemDrop>()->item->Name, "keyGold");
}

// Ordinary creatures grow with their level, by a fifth at first.
TEST_F(Overrides, aCreatureKeepsTheSizeThatItsAuthorSet) {
  const struct {
    const char* path;
    int stored;
    float least, most;
  } cases[] = {{"Mobs/Rat", 100, 1.12f, 1.24f},
               {"Mobs/SlimeSmall", 60, 0.74f, 0.82f},
               {"Mobs/Rat", 300, 2.99f, 3.01f},
               {"Mobs/Rat", 40, 0.39f, 0.41f}};
  QuarrydeepMap map;
  for (const auto& one : cases) {
    DungMob& record = map.savingMobs.emplace_back();
    record.path = one.path;
    record.scenarioDisplayLabel = std::to_string(one.stored);
    record.posInt = {1100, 1600};
    record.szInt = {one.stored, one.stored};
    record.levelingType = 2;
    record.leveling_var_1 = 1;
  }
  map.LoadCreatures(false);
  frames(3);
  for (const int level : {1, 2}) {
    int met = 0;
    for (const auto& mob : engine::findAll<Mob>())
      for (const auto& one : cases) {
        if (mob->object().name != std::to_string(one.stored)) continue;
        ++met;
        EXPECT_GE(mob->object().localScale().x, one.least) << one.stored << " at " << level;
        EXPECT_LE(mob->object().localScale().x, one.most) << one.stored << " at " << level;
        Creatures::ApplyToSpawnedCreature(&mob->object(),
                                          {.creaturePropertiesConfigured = true,
                                           .creatureLevelingType = int(Levels::Fixed),
                                           .creatureLevelVar1 = 2});
      }
    EXPECT_EQ(met, 4);
  }
}

TEST_F(Overrides, aLivingCreatureIsChangedAtOnce) {
  const auto rat = placed("Mobs/Rat")->get<Mob>(), born = placed("Mobs/Rat")->get<Mob>();
  auto changes = champion();
  changes.creatureUseAutoSize = false;
  changes.creatureFaction = -1;
  Creatures::ApplyToSpawnedCreature(&born->object(), changes);
  frames(3);
  rat->HP = rat->HP_max() / 2;
  const auto strength = [](const Mob& mob) {
    return std::tuple(mob.HP_max(), mob.attackDamage, mob.Armor, mob.ctrl->speed_move,
                      mob.object().localScale().x);
  };
  for (const MobUppers affix : {MobUppers::vampire, MobUppers::big}) {
    changes.creatureMobUpper = int(affix);
    Creatures::ApplyToSpawnedCreature(&rat->object(), changes);
  }
  EXPECT_EQ(strength(*rat), strength(*born));
  EXPECT_FLOAT_EQ(rat->HP, rat->HP_max() / 2);
  EXPECT_EQ(rat->CreatureNameFull(true), born->CreatureNameFull(true));
  EXPECT_FALSE(rat->get<AIController>()->HasBehavior(BEHAVIORS::VAMPIRE));
  rat->object().localScale(2);
  ++changes.creatureLevelVar1;
  Creatures::ApplyToSpawnedCreature(&rat->object(), changes);
  EXPECT_EQ(rat->object().localScale().x, 2) << "it does not grow by itself";
  const auto runner = placed("Mobs/Rat")->get<Mob>();
  frames(3);
  runner->ctrl->speed_move = 12;
  Creatures::ApplyToSpawnedCreature(&runner->object(), {.creaturePropertiesConfigured = true,
                                                        .creatureLevelingType = int(Levels::Fixed),
                                                        .creatureLevelVar1 = 7});
  EXPECT_EQ(std::pair(runner->lvl, runner->ctrl->speed_move), std::pair(7, 12.f));
  changes.creatureCustomColor = {0, 0, 0, 0};
  Creatures::ApplyToSpawnedCreature(&rat->object(), changes);
  Creatures::ApplyLootToMobAtRuntime(rat, changes);
  EXPECT_EQ(rat->lvl, 41);
  EXPECT_EQ(rat->faction, c::Factions::Monster);
  EXPECT_EQ(Colour(rat->_defColor), Colour());
  ASSERT_EQ(rat->dropedGo.size(), 1u);

  const struct {
    Levels rule;
    int first, second, least, most;
  } cases[] = {{Levels::Fixed, -3, 0, 1, 1},      {Levels::RandomRange, 0, 0, 1, 1},
               {Levels::RandomRange, 5, 3, 5, 5}, {Levels::RandomRange, 2, 4, 2, 4},
               {Levels(9), 7, 7, 7, 7},           {Levels::Auto, 1, 0, 12, 12}};
  rat->normalLvl = 12;
  for (const auto& one : cases) {
    changes.creatureLevelingType = int(one.rule);
    changes.creatureLevelVar1 = one.first;
    changes.creatureLevelVar2 = one.second;
    Creatures::ApplyLevelToCreature(*rat, changes);
    EXPECT_GE(rat->lvl, one.least);
    EXPECT_LE(rat->lvl, one.most);
  }
}

TEST_F(Overrides, aContainerIsFilledAndPaintedAnew) {
  const auto chest = placed("Objects/Chest1");
  frames(3);
  const auto container = chest->getInChildren<Container>();
  const auto sprite = chest->getInChildren<engine::Sprite>();
  const auto before = container->droped;
  QD_ObjectScenarioPropertiesSnapshot changes{.containerGuaranteedLootEnabled = true,
                                              .objectSpriteColorConfigured = true,
                                              .objectSpriteColorR = 255,
                                              .objectSpriteColorG = -1,
                                              .objectSpriteColorB = 0,
                                              .objectSpriteColorA = 255};
  // An empty list and an incomplete colour must not change anything.
  Objects::ApplyToContainerAtRuntime(container, changes);
  EXPECT_EQ(container->droped, before);
  EXPECT_EQ(sprite->colour, Colour());

  changes.containerGuaranteedLootEntries = {{.itemName = "bread", .usableStackCount = 4}};
  changes.containerHpConfigured = true;
  changes.containerHp = 77;
  changes.objectSpriteColorG = 0;
  Objects::ApplyToContainerAtRuntime(container, changes);
  ASSERT_EQ(container->droped.size(), 1u);
  EXPECT_EQ(container->droped[0]->get<ItemDrop>()->item->Name, "bread");
  EXPECT_EQ(container->hp, 77);
  EXPECT_EQ(sprite->colour, red);
}

// Settings that were not changed in a preview must not be stored.
TEST_F(EditorScene, previewsGiveBackOnlyWhatWasChanged) {
  const auto rat = placed("Mobs/Rat", editor->CreaturesParent);
  QD_EditorCreaturePreviewUtility::PrepareInstance(rat);
  EXPECT_FALSE(rat->getInChildren<engine::PathAgent>());
  QD_CreatureScenarioPropertiesSnapshot snapshot;
  const auto settings = Creatures::PreparePreviewEditorProperties(rat, snapshot);
  Creatures::AtOpen creatureThen{.propertyBaseline = Creatures::ReadPropertyBaseline(settings),
                                 .mapBaseline = snapshot};
  settings->customColor.r -= 1e-6f;
  Creatures::CaptureFromPreview(rat, snapshot, creatureThen);
  EXPECT_FALSE(snapshot.HasAnyConfigured());
  settings->customColor.r -= 0.001f;
  settings->useGuaranteedDeathLootOverride = true;
  settings->guaranteedDeathLootEntries = {{.itemName = "bread"}};
  Creatures::CaptureFromPreview(rat, snapshot, creatureThen);
  EXPECT_TRUE(snapshot.creaturePropertiesConfigured);
  EXPECT_TRUE(snapshot.hasLoot());
  settings->guaranteedDeathLootEntries.push_back({.itemName = "mace"});
  Creatures::CaptureFromPreview(rat, snapshot, creatureThen);
  creatureThen.mapBaseline = snapshot;
  settings->guaranteedDeathLootFixedCount = 2;
  Creatures::CaptureFromPreview(rat, snapshot, creatureThen);
  EXPECT_EQ(snapshot.creatureGuaranteedDeathLootFixedCount, 2);

  const auto barrel = placed("Objects/Barrel", editor->ObjectsParent);
  const auto container = barrel->getInChildren<Container>();
  QD_ObjectScenarioPropertiesSnapshot changes;
  Objects::CopyFromMapHost(barrel, changes);
  Objects::AtOpen then{.propertyBaseline = Objects::ReadPropertyBaseline(container),
                       .mapBaseline = changes,
                       .visualBaseline = Objects::ReadVisualPropertyBaseline(barrel)};
  Objects::CaptureFromPreview(barrel, changes, then);
  EXPECT_FALSE(changes.HasAnyConfigured());
  ++container->hp;
  QD_ObjectSpriteColorEditorUtility::ApplyColor(barrel, {1, 0.5f, 0, 2});
  Objects::CaptureFromPreview(barrel, changes, then);
  EXPECT_EQ(changes.containerHp, 4);
  EXPECT_EQ(std::tuple(changes.objectSpriteColorR, changes.objectSpriteColorG,
                       changes.objectSpriteColorB, changes.objectSpriteColorA),
            std::tuple(255, 128, 0, 255));
  EXPECT_FALSE(changes.objectLightColorConfigured || changes.hasLoot());
}

// Changes must last after copying, saving and loading.
TEST_F(EditorScene, changedThingsStayChanged) {
  const auto settings =
      Creatures::ResolveEditorProperties(placed("Mobs/Rat", editor->CreaturesParent));
  Creatures::ApplySnapshotToEditorProperties(settings, champion());
  const auto barrel = placed("Objects/Barrel", editor->ObjectsParent);
  const auto container = barrel->getInChildren<Container>();
  const QD_ObjectScenarioPropertiesSnapshot changes{
      .containerGuaranteedLootEnabled = true,
      .containerGuaranteedLootEntries = {{.itemName = "keyGold"}},
      .containerHpConfigured = true,
      .containerHp = 9,
      .objectSpriteColorConfigured = true,
      .objectSpriteColorR = 0,
      .objectSpriteColorG = 255,
      .objectSpriteColorB = 0,
      .objectSpriteColorA = 255};
  const auto props = QD_ContainerGuaranteedLootUtility::EnsureEditorProperties(barrel, container);
  Objects::ApplySnapshotToEditorProperties(props, container, changes);
  Objects::ApplySnapshotObjectVisualColorsToEditor(barrel, changes);
  const std::string text = saved();
  for (const char* part : {"\"levelingVar1\":40", "keyGold", "\"containerHp\":9"})
    EXPECT_NE(text.find(part), std::string::npos) << part << " in " << text;
  EXPECT_EQ(afterRound(), text);
  EXPECT_EQ(afterRound(), text);

  QD_CreatureScenarioPropertiesSnapshot copy;
  Creatures::CopyFromMapHost(editor->CreaturesParent->child(0), copy);
  EXPECT_EQ(copy.creatureLevelVar1, 40);
  EXPECT_EQ(copy.creatureCustomColor, red);
  EXPECT_TRUE(copy.hasLoot());
}

// Tests everything that an author can change in placed objects, with the second sample map.
TEST(SampleMap, placedThingsAreAsTheirAuthorWantedThem) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  engine::log::forget();
  engine::scenes::load("sandbox_exhibits");
  for (int i = 0; i < 30; ++i) game.frame();
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);

  const auto warden = engine::findByName("Skeleton_Swordsman")->get<Mob>();
  EXPECT_EQ(std::pair(warden->lvl, warden->upper), std::pair(3, MobUppers::big));
  EXPECT_GT(Colour(warden->_defColor).r, 2 * Colour(warden->_defColor).g);
  EXPECT_TRUE(warden->useGuaranteedDeathLootOverride);
  EXPECT_EQ(engine::findByName("GoblinSwordsman")->get<Mob>()->faction, c::Factions::Human);
  int exhibits = 0;
  for (const auto& marker : engine::findAll<QD_ScenarioCreatureGroupMarker>())
    exhibits += marker->GroupKey() == "exhibits";
  EXPECT_EQ(exhibits, 2);

  EXPECT_EQ(engine::findByName("Iron barrel")->getInChildren<Container>()->hp, 60);
  const auto& hidden =
      engine::findByName("Barrel with the key")->getInChildren<Container>()->droped;
  ASSERT_EQ(hidden.size(), 1u);
  EXPECT_EQ(hidden[0]->get<ItemDrop>()->item->Name, "keyGold");
  EXPECT_EQ(engine::findByName("Vault door")->get<UO_Door>()->keyID, "keyGold");
  int loaves = 0;
  for (const auto& drop : engine::findAll<ItemDrop>())
    if (drop->item && drop->item->Name == "bread")
      loaves += engine::as<SO_ItemUsable>(drop->item)->count;
  EXPECT_EQ(loaves, 5);

  std::multiset<float> harm;
  for (const auto& spikes : engine::findAll<TrapSpikesTrigger>()) harm.insert(spikes->damage);
  EXPECT_EQ(harm.count(9), 1u);
  const auto ladder = [](const char* id) {
    Ref<SceneObject> host;
    QD_ScenarioObjectCommandDiscovery::TryFindHostByScenarioObjectId(id, host);
    return host->get<UO_ManualTeleport>();
  };
  EXPECT_EQ(ladder("ladder-hall")->targetTeleport, ladder("ladder-loft"));
  EXPECT_EQ(ladder("ladder-loft")->targetTeleport, ladder("ladder-hall"));
  EXPECT_EQ(ladder("ladder-back")->targetTeleport, ladder("ladder-end"));
  EXPECT_FALSE(ladder("ladder-end")->targetTeleport);  // one-way
}
