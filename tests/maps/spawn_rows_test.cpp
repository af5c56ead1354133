#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/rect_transform.h"
#include "game/dungeon/objects/container.h"
#include "game/editor/actions/spawn_identity.h"
#include "game/editor/actions/spawn_previews.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/properties/creature_window.h"
#include "game/editor/properties/object_window.h"
#include "game/maps/placed/placed_settings.h"
#include "tests/maps/editor_scene.h"

using engine::createObject;
using Creatures = QD_ScenarioSpawnCreatureEntryPreviewSession;
using Objects = QD_ScenarioSpawnObjectEntryPreviewSession;
using Identity = QD_ScenarioSpawnCreatureEntryIdentityFormBuilder;

namespace {

class SpawnRows : public EditorScene {
 protected:
  SpawnRows() {
    system->object().setActive(false);  // it has no scene to start
    InEditor_System::Instance = system;
    system->CreaturePreferences = creatures;
    system->Window_ObjectPreferences = objects;
  }

  static EditorProperties_Container& settingsOfContainer() {
    return *engine::findAll<EditorProperties_Container>()[0];
  }
  static EditorProperties_Creature& settingsOfCreature() {
    return *engine::findAll<EditorProperties_Creature>(engine::SceneObject::Inactive::Include)[0];
  }

  engine::Ref<InEditor_System> system = &createObject("system")->add<InEditor_System>();
  template <class Window>
  static engine::Ref<Window> window() {
    return &createObject("window")->add<Window>();
  }
  engine::Ref<InEditor_UI_CreatureProperties> creatures = window<InEditor_UI_CreatureProperties>();
  engine::Ref<InEditor_UI_ObjectProperties> objects = window<InEditor_UI_ObjectProperties>();
  Creatures::Row rat = std::make_shared<QD_SpawnCreatureEntryData>(
      QD_SpawnCreatureEntryData{.prefabPath = " Mobs/Rat "});
  Objects::Row barrel = std::make_shared<QD_SpawnObjectEntryData>(
      QD_SpawnObjectEntryData{.prefabPath = "Objects/Barrel"});
};

}  // namespace

TEST_F(SpawnRows, areEditedOnAPreview) {
  int changes = 0;
  const auto count = [&] { ++changes; };
  ASSERT_TRUE(Creatures::TryOpen(rat, count));
  EXPECT_TRUE(creatures->CloseInterceptor()());  // its close button, with nothing changed
  EXPECT_FALSE(rat->creaturePropertiesConfigured || Creatures::IsActive());
  ASSERT_TRUE(Creatures::TryOpen(rat, count));
  settingsOfCreature().levelingType = EditorProperties_Creature::LevelingTypes::Fixed;
  settingsOfCreature().level_variable_fixed = 8;

  EXPECT_FALSE(Objects::TryOpen(std::make_shared<QD_SpawnObjectEntryData>(), count));
  EXPECT_TRUE(Creatures::IsActive());
  ASSERT_TRUE(Objects::TryOpen(barrel, count));  // closes the other one
  EXPECT_FALSE(Creatures::IsActive() || creatures->CloseInterceptor());
  EXPECT_TRUE(rat->creaturePropertiesConfigured);
  EXPECT_EQ(rat->creatureLevelVar1, 8);

  settingsOfContainer().useGuaranteedLootOverride = true;
  settingsOfContainer().guaranteedLootEntries = {{.itemName = "keyGold"}};
  Objects::CloseAndSyncIfNotTarget(&settingsOfContainer().object());
  EXPECT_TRUE(Objects::IsActive());
  Objects::CloseAndSyncIfNotTarget({});
  EXPECT_TRUE(barrel->hasLoot());
  EXPECT_FALSE(barrel->containerHpConfigured);
  EXPECT_EQ(changes, 3);
}

TEST_F(SpawnRows, giveTheirCreatureToAVariable) {
  engine::log::forget();
  int refreshed = 0;
  const auto refresh = [&] { ++refreshed; };
  Identity::State state;
  Identity::Context context;
  const auto link = [&](const std::string& id, bool create) {
    Identity::TryApplyVariableLink(rat, context, id, create, {}, state, refresh);
    return rat->savedCreatureVariableId;
  };
  EXPECT_EQ(link("boss", true), "");  // no map
  context.map = map;
  EXPECT_EQ(link("boss", true), "");  // local, but of no trigger
  rat->savedCreatureVariableScope = QD_VariableScopes::Global;
  EXPECT_EQ(link(" ", true), "");
  EXPECT_EQ(link("boss", false), "");
  EXPECT_EQ(engine::log::count(engine::log::Level::Warning), 4);
  EXPECT_EQ(link(" boss ", true), "boss");
  EXPECT_EQ(refreshed, 1);
  EXPECT_TRUE(map->EditorSessionDirty);
  ASSERT_EQ(map->scenarioData.variables.size(), 1u);
  const auto& variable = *map->scenarioData.variables[0];
  EXPECT_EQ(variable.valueType, QD_ScenarioVariable::ValueTypes::Creature);
  EXPECT_EQ(variable.defaultValue, rat->scenarioSpawnMapCreatureId);
  EXPECT_EQ(variable.defaultValue.size(), 36u);
}

TEST_F(SpawnRows, offerTheirVariablesInAForm) {
  const auto canvas = createObject("canvas");
  canvas->add<engine::RectTransform>();
  canvas->add<engine::Canvas>();
  const auto form =
      engine::spawn(engine::resources::find<engine::SceneObject>("ui/forms/form_window"), canvas)
          ->get<InEditor_UI_DynamicEditorFormWindow>();
  Identity::State state;
  Identity::Build(form, {}, rat, state, [] {});
  std::string texts;
  for (const auto& label : form->FormRowsRoot()->getAllInChildren<engine::Label>())
    texts += label->text() + "\n";
  for (const char* text : {"Scenario map creature ID", "Variable scope", "Save as variable"})
    EXPECT_NE(texts.find(text), texts.npos) << text;
}
