#include "game/editor/drawing/object_commands.h"

#include <cmath>

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/editor/core/editor_log.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/object_setup.h"
#include "game/editor/drawing/markers.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/placed/placed_settings.h"
#include "game/monsters/mob.h"
#include "game/scenario/model/creature_tags.h"
#include "game/scenario/runtime/zone.h"

using engine::Ref;
using engine::SceneObject;

// --- Preparing new objects ---

static void setUpCreature(const Ref<SceneObject>& object, PlacedIds ids) {
  const auto known = object->get<EditorProperties_Creature>();
  if (!known) object->add<EditorProperties_Creature>().OnAddInScene();
  const auto identity = QD_ScenarioMapCreatureIdentity::GetOrCreate(object);
  if (ids == PlacedIds::MakeNew)
    identity->GenerateScenarioMapCreatureId();
  else
    identity->EnsureScenarioMapCreatureId();
}

static void setUpThing(const Ref<SceneObject>& object) {
  const auto editor = InEditor_Manager::Instance;
  // Maps only save the positions of decorations, so other settings would be lost.
  if (editor && object->parent() == editor->PrefabsParent) return;
  const auto known = object->get<DoubleClickHandler>();
  auto& clicks = known ? *known : object->add<DoubleClickHandler>();
  clicks.OnDoubleClickEvent = {};
  clicks.OnDoubleClickEvent.add(object.get(), std::function<void()>([object] {
                                  if (const auto system = InEditor_System::Instance)
                                    system->ShowProperties(object);
                                }));
  if (const auto id = object->get<UniqueObjOnScene>()) id->GenerateID();
  if (const auto zone = object->get<QD_ScenarioZone>()) zone->EnsureZoneIdIsUniqueInScene();
}

void setUpPlaced(const Ref<SceneObject>& object, PlacedIds ids) {
  using Setup = InEditor_MapObjectEditorSetup;
  Setup::DisableChildColliders(object);
  Setup::EnsureRootPickableColliderAndLayer(object);
  Setup::EnsureSpriteRendererLayer(object);
  object->get<Creature>() ? setUpCreature(object, ids) : setUpThing(object);
  const auto system = InEditor_System::Instance;
  if (const auto mob = object->get<Mob>()) mob->EnableShadows(system && system->autoupdateShadows);
  if (const auto marker = object->get<InEditor_Object>()) marker->EditorEnable();
}

void switchPlaced(const Ref<SceneObject>& object, bool on) {
  if (!object) return;
  object->setActive(on);
  if (const auto start = object->get<InEditor_SpawnPosition>()) start->showOtherStarts(!on);
}

// --- Deleting ---

void Command_DeleteObjects::switchAll(bool on) {
  if (isDone() != on) return;
  for (const auto& object : objects)
    if (object) object->setActive(on);
  isDone(!on);
}

std::string Command_DeleteObjects::label() const {
  return "<Delete> Removed [" + std::to_string(objCount()) + "] objects";
}

// --- Placing ---

Command_PlaceObject::Command_PlaceObject(Object object, engine::Vec2 position, float rotation_z,
                                         Object root, std::vector<engine::Colour> defColors)
    : _tempGo(std::move(object)),
      _instanceRoot(std::move(root)),
      _position(position),
      _rotation(rotation_z),
      _defColors(std::move(defColors)) {}

void Command_PlaceObject::Execute() {
  if (!_tempGo) return;
  _tempGo->setParent(_instanceRoot);
  _tempGo->position(engine::Vec3(_position));
  _tempGo->angle(_rotation);
  InEditor_MapObjectEditorSetup::ApplyBrushSpriteColors(_tempGo, _defColors);
  setUpPlaced(_tempGo, PlacedIds::KeepKnown);
  if (const auto editor = InEditor_Manager::Instance) editor->UpdateBrush(_rotation);
}

void Command_PlaceObject::Redo() { switchPlaced(_tempGo, true); }

void Command_PlaceObject::Undo() { switchPlaced(_tempGo, false); }

void Command_PlaceObject::OnRemove() {
  if (_tempGo) engine::destroy(_tempGo);
}

std::string Command_PlaceObject::label() const {
  const auto whole = [](float value) { return std::to_string(std::lround(value)); };
  return "<Place object>  -  " + whole(_position.x) + ":" + whole(_position.y) + " (" +
         (_tempGo ? readableName(_tempGo) : "?") + ")";
}

// --- Moving, rotating and scaling ---

Command_UpdateTransform::Command_UpdateTransform(Objects objects)
    : objectsArray(std::move(objects)), before(current()), after(before) {}

Command_UpdateTransform::Transforms Command_UpdateTransform::current() const {
  Transforms all;
  for (const auto& object : objectsArray)
    all.push_back(
        object ? Transform{engine::Vec2(object->position()), object->angle(), object->localScale()}
               : Transform{});
  return all;
}

void Command_UpdateTransform::SetTransformsData(OperationTypes operation) {
  after = current();
  type = operation;
}

void Command_UpdateTransform::apply(const Transforms& transforms, const char* task) {
  for (std::size_t i = 0; i < objectsArray.size(); ++i) {
    const auto& object = objectsArray[i];
    if (!object) {
      QD_Editor::LogWarning(std::string("Can't ") + task + "! Element #" + std::to_string(i) +
                            " is NULL");
      continue;
    }
    const Transform& to = transforms[i];
    object->position({to.position.x, to.position.y, object->position().z});
    object->angle(to.rotation);
    object->localScale(to.scale);
    InEditor_MapObjectEditorSetup::SetUpright(object);
  }
}

void Command_UpdateTransform::Execute() {
  apply(after, "update objects");
  isDone(true);
}

void Command_UpdateTransform::Undo() {
  apply(before, "undo objects update");
  isDone(false);
  if (const auto editor = InEditor_Manager::Instance) {
    editor->UpdateSelectedObjects();
    editor->UpdateAxisPosition();
  }
}

void Command_UpdateTransform::Redo() {
  Execute();
  if (const auto editor = InEditor_Manager::Instance) {
    editor->UpdateSelectedObjects();
    editor->UpdateAxisPosition();
  }
}

void Command_UpdateTransform::OnRemove() {
  if (isDone()) Undo();
  objectsArray.clear();
}

std::string Command_UpdateTransform::label() const {
  return "<Update transforms>  -  " + std::string(engine::enumName(type));
}
