/*
 * Sets up an editor from bare parent objects and sends `map` through it. load() turns the records
 * into scene objects, saved() collects the scene back into the records and writes them as JSON,
 * and afterRound() joins both with a clearing before and some frames between.
 */
#include "tests/maps/editor_scene.h"

#include "engine/scene/scene_object.h"
#include "game/editor/drawing/markers.h"
#include "game/maps/file/map_io.h"

using engine::createObject;

EditorScene::EditorScene() : editor(&createObject("editor")->add<InEditor_Manager>()) {
  editor->ObjectsParent = createObject("objects");
  editor->CreaturesParent = createObject("creatures");
  editor->ItemsParent = createObject("items");
  // Takes place 0 among the items, which clear() spares by starting at child 1.
  createObject("the editor's own", editor->ItemsParent);
  editor->PrefabsParent = createObject("prefabs");
  editor->PrefabsParent->add<EditorPrefabsLoadManager>();
  using Start = InEditor_SpawnPosition;
  for (const bool random : {false, true}) {
    const auto marker = engine::createTemplate(random ? Start::RandomSpawnPrefabName
                                                      : Start::PlayerSpawnPrefabName);
    marker->add<Start>().RandomSpawnPosition = random;
    editor->ObjectsSystem.push_back(marker);
  }
}

// Instance is static and would otherwise outlast the fixture.
EditorScene::~EditorScene() { InEditor_Manager::Instance = {}; }

std::string EditorScene::saved() {
  map->PrepareToSaveObjects();
  map->PrepareToSaveSpawnPositions();
  map->PrepareToSaveNormalizeObjects();
  map->connectionsData.PrepareToSave();
  return engine::json::saveMap(QDMapFileSerialization::BuildPayload(*map));
}

void EditorScene::clear() {
  // Both loops rely on destroy() taking the child from its parent at once; otherwise childCount()
  // would never fall.
  for (const auto& parent : {editor->ObjectsParent, editor->CreaturesParent})
    while (parent->childCount()) engine::destroy(parent->child(0));
  while (editor->ItemsParent->childCount() > 1) engine::destroy(editor->ItemsParent->child(1));
}

void EditorScene::load() {
  map->LoadObjects(true);
  map->LoadCreatures(true);
  map->LoadPrefabs(true);
  map->LoadSpawnPositions();
  map->connectionsData.LoadConnections();
}

std::string EditorScene::afterRound() {
  clear();
  load();
  for (int i = 0; i < 3; ++i) game.frame();
  return saved();
}
