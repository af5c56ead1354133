#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/objects/container.h"
#include "game/editor/actions/binding.h"
#include "game/editor/actions/edit_properties.h"
#include "game/editor/actions/previews.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/properties/creature_window.h"
#include "game/editor/properties/object_window.h"
#include "game/editor/spawns/spawn_identity.h"
#include "game/editor/spawns/spawn_previews.h"
#include "game/maps/placed/placed_settings.h"
#include "game/maps/placed/trap_values.h"
#include "game/monsters/saveable.h"
#include "tests/forms.h"
#include "tests/maps/editor_scene.h"

using engine::createObject;
using Creatures = QD_ScenarioSpawnCreatureEntryPreviewSession;
using Objects = QD_ScenarioSpawnObjectEntryPreviewSession;
using Identity = QD_ScenarioSpawnCreatureEntryIdentityFormBuilder;

namespace {

class SpawnRows : public EditorScene {
 protected:
  SpawnRows() {
    system->object().setActive(false);  // has no scene to start
    InEditor_System::Instance = system;
    system->CreaturePreferences = creatures;
    system->Window_ObjectPreferences = objects;
  }

  // Returns the open preview, which searches don't find.
  static engine::Ref<engine::SceneObject> preview() {
    for (const engine::SceneObject* root : engine::scenes::active()->roots())
      if (root->isIsolated() && root->childCount()) return root->child(0);
    throw std::logic_error("no preview");
  }
  template <class Settings>
  static Settings& settings() {
    return *preview()->getInChildren<Settings>(engine::SceneObject::Inactive::Include);
  }
  static EditorProperties_Container& settingsOfContainer() {
    return settings<EditorProperties_Container>();
  }
  static EditorProperties_Creature& settingsOfCreature() {
    return settings<EditorProperties_Creature>();
  }

  engine::Ref<InEditor_System> system = &createObject("system")->add<InEditor_System>();
  template <class Window>
  static engine::Ref<Window> window(const char* model) {
    return engine::spawn(engine::resources::find<engine::SceneObject>(model))->get<Window>();
  }
  engine::Ref<InEditor_UI_CreatureProperties> creatures =
      window<InEditor_UI_CreatureProperties>("ui/editor/properties/creature_properties");
  engine::Ref<InEditor_UI_ObjectProperties> objects =
      window<InEditor_UI_ObjectProperties>("ui/editor/properties/object_properties");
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
  EXPECT_TRUE(creatures->CloseInterceptor()());  // closed without any change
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

// Opening the properties of an object must not change it.
TEST_F(SpawnRows, leaveEveryThingAsItWas) {
  using Preview = QD_ScenarioEditObjectPropertiesPreviewSession;
  const auto coloursOf = [](const engine::SceneObject& thing) {
    std::vector<engine::Colour> all;
    for (const auto& part : thing.getAllInChildren<engine::Sprite>()) all.push_back(part->colour);
    return all;
  };
  int things = 0;
  for (const auto& model : engine::resources::all<SavingObject>()) {
    const std::string& path = model->path;
    if (model->get<Creature>() || !SavingObject::LoadPrefabFromStoredPath(path)) continue;
    const auto thing = engine::spawn(&model->object(), editor->ObjectsParent);
    const auto changes = std::make_shared<QD_ObjectScenarioPropertiesSnapshot>();
    ASSERT_TRUE(Preview::TryOpen(path, changes, {}, thing)) << path;
    EXPECT_FALSE(objects->_linkedObjectPickerRow->isActive()) << path;
    Preview::CloseAndSync();
    EXPECT_FALSE(changes->HasAnyConfigured()) << path;

    const auto colours = coloursOf(*thing);
    objects->ShowProperties(thing);
    objects->CopyPropertiesToClipboard();
    objects->PastePropertiesFromClipboard();
    EXPECT_TRUE(coloursOf(*thing) == colours) << path;
    engine::destroy(thing);
    ++things;
  }
  EXPECT_GT(things, 50);
}

TEST_F(SpawnRows, offerOnlyWhatTheyKeep) {
  using Preview = QD_ScenarioEditObjectPropertiesPreviewSession;
  using Damage = QD_TrapDamageEditorUtility;
  const std::string path = "Traps/TrapSpikes";
  const auto spikes =
      engine::spawn(SavingObject::LoadPrefabFromStoredPath(path), editor->ObjectsParent);
  Damage::ApplyValues(spikes, 20, c::DamageTypes::Magic);
  const auto changes = std::make_shared<QD_ObjectScenarioPropertiesSnapshot>();
  for (const float damage : {20.f, 30.f}) {  // first the object's own, then the action's
    ASSERT_TRUE(Preview::TryOpen(path, changes, {}, spikes));
    EXPECT_EQ(Damage::ReadValues(preview()).damage, damage);
    Damage::ApplyValues(preview(), 30, c::DamageTypes::Magic);
    Preview::CloseAndSync();
    EXPECT_EQ(changes->trapDamage, 30);
  }
  ASSERT_TRUE(Objects::TryOpen(barrel, {}));
  EXPECT_FALSE(Forms::has("Sprite color"));
}

TEST_F(SpawnRows, areFoundByActionsThatEditWhatTheyMake) {
  using Edits = QD_ScenarioEditCreaturePropertiesUtility;
  using Preview = QD_ScenarioEditCreaturePropertiesPreviewSession;
  const auto spawning = std::make_shared<QD_ActionNode>(), loop = std::make_shared<QD_ActionNode>();
  spawning->leafAction = std::make_shared<QD_ActionData>();
  spawning->leafAction->type = QD_ActionData::ActionTypes::SpawnCreature;
  spawning->leafAction->spawnCreatureEntries = {nullptr, rat};
  loop->kind = QD_ActionNodeKind::Loop;
  loop->loopBody = {spawning};
  map->scenarioData.triggers = {std::make_shared<QD_TriggerData>()};
  map->scenarioData.triggers[0]->actionFlowRoots = {loop};
  rat->scenarioSpawnMapCreatureId = "r1";

  const auto action = std::make_shared<QD_ActionData>();
  action->type = QD_ActionData::ActionTypes::EditCreature;
  action->editCreatureOperation = QD_EditCreatureOperations::EditProperties;
  action->editCreatureMapCreatureId = " r1 ";
  int changes = 0;
  const auto opens = [&] {
    return Edits::TryOpenEditorProperties(action, &map->scenarioData, {}, [&] { ++changes; });
  };
  action->editCreatureSource = QD_CreatureSelectionSource::PlayerPet;
  EXPECT_FALSE(opens());
  action->editCreatureSource = QD_CreatureSelectionSource::MapCreature;
  ASSERT_TRUE(opens());
  Preview::CloseAndSyncIfNotTarget(&settingsOfCreature());
  EXPECT_TRUE(Preview::IsActive());
  EXPECT_TRUE(creatures->CloseInterceptor()());  // without any change
  EXPECT_FALSE(action->editCreaturePropertiesSnapshot.creaturePropertiesConfigured);

  ASSERT_TRUE(opens());
  settingsOfCreature().levelingType = EditorProperties_Creature::LevelingTypes::Fixed;
  settingsOfCreature().level_variable_fixed = 8;
  ASSERT_TRUE(Objects::TryOpen(barrel, {}));  // closes the other one
  EXPECT_EQ(action->editCreaturePropertiesSnapshot.creatureLevelVar1, 8);
  EXPECT_EQ(changes, 2);
  EXPECT_FALSE(Preview::IsActive());
  Objects::CloseAndSync();

  rat->prefabPath = "Objects/Barrel";
  EXPECT_FALSE(Edits::CanOpenEditorProperties(action, &map->scenarioData, {}));

  rat->prefabPath = "Mobs/Rat";
  rat->savedCreatureVariableId = "guard";
  action->editCreatureSource = QD_CreatureSelectionSource::Variable;
  action->editCreatureVariableId = " guard ";
  EXPECT_TRUE(opens());
  Preview::CloseAndSync();
  action->editCreatureVariableId = "thief";
  EXPECT_FALSE(opens());

  // An action that only changes the level keeps what the creature's row and other actions have set.
  action->editCreatureVariableId = "guard";
  rat->creaturePropertiesConfigured = true;
  rat->creatureFaction = int(c::Factions::Demons);
  rat->creatureMobPriority = int(MobPriority::elite);
  const auto& changed = action->editCreaturePropertiesSnapshot;
  for (const auto side : {c::Factions::Demons, c::Factions::Human}) {
    action->editCreaturePropertiesSnapshot = {};
    ASSERT_TRUE(opens());
    settingsOfCreature().levelingType = EditorProperties_Creature::LevelingTypes::Fixed;
    Preview::CloseAndSync();
    EXPECT_TRUE(changed.creaturePropertiesConfigured);
    EXPECT_EQ(changed.creatureFaction, int(side));
    EXPECT_EQ(changed.creatureMobPriority, int(MobPriority::elite));
    const auto follow = std::make_shared<QD_SpawnBehaviorData>();
    follow->type = QD_SpawnBehaviorTypes::SetAsFollower;
    spawning->leafAction->spawnBehaviors = {follow};
  }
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
  EXPECT_EQ(link("boss", true), "");  // empty, because there is no map
  context.map = map;
  EXPECT_EQ(link("boss", true), "");  // empty: a local variable needs a trigger
  state.scope = QD_VariableScopes::Global;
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

  // Variables that are set by events are not offered.
  const auto offered = [&] {
    return QD_ScenarioCreatureVariableEditorUtility::GetCreatureVariableIds(
        &map->scenarioData, nullptr, QD_VariableScopes::Global);
  };
  EXPECT_EQ(offered().size(), 1u);
  map->scenarioData.variables[0]->editorIsScenarioEventContextVar = true;
  EXPECT_TRUE(offered().empty());
}

TEST_F(SpawnRows, offerTheirVariablesInAForm) {
  const auto canvas = createObject("canvas");
  canvas->add<engine::RectTransform>();
  canvas->add<engine::Canvas>();
  const auto form =
      engine::spawn(engine::resources::find<engine::SceneObject>("ui/forms/form_window"), canvas)
          ->get<InEditor_UI_DynamicEditorFormWindow>();
  Identity::State state;
  int refreshed = 0;
  const auto expect = [&](const std::vector<const char*>& expected) {
    form->ClearDynamicRows();
    Identity::Build(form, {}, rat, state, [&] { ++refreshed; });
    std::string texts;
    for (const auto& label : form->FormRowsRoot()->getAllInChildren<engine::Label>())
      texts += label->text() + "\n";
    for (const char* text : expected) EXPECT_NE(texts.find(text), texts.npos) << text;
  };
  expect({"Scenario map creature ID", "Variable scope", "Save as variable"});
  rat->savedCreatureVariableId = "nobody";  // an unknown variable
  state = {.VariableTargetMode = 1, .DraftVariableId = "nobody", .row = rat};
  expect({"Linked variable", "Update variable link"});
  for (const auto& field : form->FormRowsRoot()->getAllInChildren<engine::TextInput>())
    if (!field->readOnly) field->onEndEdit("boss");
  EXPECT_EQ(refreshed, 1);  // otherwise, the button for it would not appear
}
