#include "game/maps/lists/catalogues.h"

#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/dungeon/usables/doors.h"
#include "game/items/item.h"
#include "game/maps/lists/dropdowns.h"
#include "game/maps/lists/prefabs.h"
#include "game/maps/placed/object_id.h"
#include "game/monsters/saveable.h"
#include "game/scenario/model/creature_tags.h"
#include "game/scenario/runtime/zone.h"
#include "tests/maps/editor_scene.h"

using engine::Ref;
using engine::SceneObject;
using Items = InEditor_EditorItemCatalog;
using Creatures = InEditor_ScenarioCreatureCatalog;
using Objects = InEditor_ScenarioObjectCatalog;

namespace {

// A scene with the palettes of the game's map editor.
class Catalogues : public EditorScene {
 protected:
  Ref<InEditor_Manager> palettes = engine::resources::find<InEditor_Manager>("DB/MapPalettes");

  static Ref<SceneObject> placed(const std::string& path, const std::string& name) {
    const auto made = engine::spawn(SavingObject::LoadPrefabFromStoredPath(path));
    made->name = name;
    return made;
  }
};

bool has(const std::vector<Ref<SceneObject>>& models, const std::string& path) {
  return std::ranges::count(models, engine::resources::find<SceneObject>(path)) == 1;
}

}  // namespace

TEST_F(Catalogues, everyCreatureHasItsHeading) {
  using enum QD_ScenarioCreatureCategory;
  const struct {
    const char* path;
    QD_ScenarioCreatureCategory category;
  } cases[] = {{"Mobs/Rat", Catacombs},
               {"Bosses/Boss_Slime", Champions},
               {"People/NPC_Mystic", NPCs},
               {"Mobs/LairBear", BeastLair}};
  for (const auto& one : cases)
    for (int i = 0; i <= int(All); ++i) {
      const auto category = QD_ScenarioCreatureCategory(i);
      EXPECT_EQ(has(Creatures::GetTemplates(palettes, category), one.path),
                category == one.category || category == All)
          << one.path << " under " << QD_ScenarioCreatureCategoryUi::GetLabel(category);
    }
  EXPECT_TRUE(Creatures::GetTemplates({}, All).empty());
}

TEST_F(Catalogues, findWhatOtherVersionsStored) {
  const struct {
    const char *stored, *path;
  } cases[] = {{"Assets/Game/Resources/Mobs/Rat.prefab", "Mobs/Rat"},
               {" \\Mobs\\Rat.Prefab ", "Mobs/Rat"},
               {"//Mobs/Rat", "Mobs/Rat"},
               {"Resources/Mobs/Rat", "Resources/Mobs/Rat"},
               {"/", ""}};
  for (const auto& one : cases)
    EXPECT_EQ(Creatures::NormalizeStoredPrefabPath(one.stored), one.path);
  const auto rat = engine::resources::find<SceneObject>("Mobs/Rat");
  EXPECT_EQ(Creatures::TryGetTemplateByStoredPath(palettes, "/Mobs/Rat.prefab"), rat);
  EXPECT_EQ(Creatures::TryGetTemplateByStoredPath(palettes, "Elsewhere/Rat"), rat);
  EXPECT_FALSE(Creatures::TryGetTemplateByStoredPath(palettes, "Objects/Barrel"));
  EXPECT_TRUE(Objects::TryGetTemplateByStoredPath(palettes, "Objects/Barrel"));
}

TEST_F(Catalogues, itemsAreFoundByTheirNames) {
  const auto keys = Items::GetItems(palettes, QD_EditorItemCategory::Keys);
  ASSERT_FALSE(keys.empty());
  EXPECT_TRUE(std::ranges::is_sorted(keys, {}, Items::GetDisplayName));
  EXPECT_GT(Items::GetItems(palettes, QD_EditorItemCategory::All).size(), 10 * keys.size());
  EXPECT_EQ(Items::TryGetItemByName(" keyGold ")->Name, "keyGold");
  for (const char* unknown : {"", "  ", "Mobs/Rat", "no such thing"})
    EXPECT_FALSE(Items::TryGetItemByName(unknown)) << unknown;
}

TEST_F(Catalogues, listsOfPlacedThingsKeepAStoredChoice) {
  const auto rat = placed("Mobs/Rat", "Old Tom"), hidden = placed("Mobs/Rat", "Gone");
  hidden->setActive(false);
  auto lines = QD_ScenarioMapCreatureDropdown::Build("a creature that died");
  ASSERT_EQ(lines.ids.size(), 2u);
  EXPECT_EQ(lines.ids[0], rat->get<QD_ScenarioMapCreatureIdentity>()->scenarioMapCreatureId);
  EXPECT_EQ(lines.displayLines,
            (std::vector<std::string>{"Old Tom  [rat]",
                                      "a creatu…  (not on map — save or pick another creature)"}));

  const auto door = placed("Usables/Door_Wood", "Cellar door"),
             barrel = placed("Objects/Barrel", " ");
  door->add<UniqueObjOnScene>().SetID("door");
  barrel->add<UniqueObjOnScene>().SetID("barrel-with-gold");
  using Modes = QD_MapObjectDropdownMode;
  lines = QD_ScenarioMapObjectDropdown::Build(Modes::InteractableOnly, "door");
  EXPECT_EQ(lines.displayLines, std::vector<std::string>{"Cellar door"});
  lines = QD_ScenarioMapObjectDropdown::Build(Modes::AllUniqueOnScene, "");
  EXPECT_EQ(lines.displayLines, (std::vector<std::string>{"Cellar door", "Object  [barrel-w…]"}));

  using Commands = QD_ScenarioObjectCommandDiscovery;
  std::vector<std::string> commands;
  for (const auto& command : Commands::CollectCommands(door)) commands.push_back(command.commandId);
  EXPECT_EQ(commands, (std::vector<std::string>{"door.close", "door.open", "door.toggle"}));
  EXPECT_FALSE(Commands::TryExecuteCommand(barrel, "door.toggle"));
}

TEST_F(Catalogues, placedThingsAreCalledByTheirAuthorOrByTheirTitle) {
  const struct {
    const char *path, *name, *shown;
  } cases[] = {{"Objects/Chest1", "Chest1", "Brass-bound chest"},
               {"Objects/Chest1", "Chest1 (Copy) (Copy)", "Brass-bound chest"},
               {"Objects/Chest1", "Chest1 of Anna", "Chest1 of Anna"},
               {"Usables/DoorIron_Locked", "DoorIron_Locked (Clone)", "Gate with an iron lock"},
               {"Mobs/SkeletonWarrior", "SkeletonWarrior (Clone)", "Skeleton warrior"}};
  for (const auto& one : cases)
    EXPECT_EQ(readableName(placed(one.path, one.name)), one.shown) << one.name;
  EXPECT_EQ(readableNameAt("Mobs/OfAnotherVersion"), "OfAnotherVersion");

  const auto potion = Items::TryGetItemByName("healthPotion");
  const auto drop = potion->CreateDrop();
  EXPECT_EQ(readableName(drop), Items::GetDisplayName(potion));
  drop->name += copyMark;
  EXPECT_EQ(readableName(drop), Items::GetDisplayName(potion));
  drop->name = "Anna's potion";
  EXPECT_EQ(readableName(drop), "Anna's potion");
}

TEST_F(Catalogues, zonesAreCalledAsTheirObjects) {
  const auto zone = placed("Objects/ScenarioZone", "ScenarioZone")->get<QD_ScenarioZone>();
  EXPECT_EQ(zone->GetZoneTitle(), "Zone");
  zone->object().name = "Arena";
  EXPECT_EQ(zone->GetZoneTitle(), "Arena");
}

TEST_F(Catalogues, placedThingsThatReadAlikeTellTheirPlaces) {
  placed("Mobs/SkeletonWarrior", "Bob");
  for (const float x : {3.7f, 12.f})
    placed("Mobs/Rat", "Rat (Clone)")->position(engine::Vec2{x, 5});
  EXPECT_EQ(QD_ScenarioMapCreatureDropdown::Build("").displayLines,
            (std::vector<std::string>{"Bob  [skeletonWarrior]", "Rat  [rat] [12:5]",
                                      "Rat  [rat] [3:5]"}));
}
