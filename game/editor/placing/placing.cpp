// InEditor_Manager: things on the brush, and placing them on the map.
#include <algorithm>
#include <cmath>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/input/letters.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/object_setup.h"
#include "game/editor/drawing/object_commands.h"
#include "game/editor/placing/held_keys.h"
#include "game/foundation/cell_at.h"
#include "game/foundation/lists.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/maps/model/map_model.h"
#include "game/monsters/mob.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/scenario/runtime/zone.h"
#include "game/ui/kit/tooltip.h"

namespace input = engine::input;
using engine::Ref;
using engine::Vec2;

namespace {

constexpr float gap = 0.1f;  // allowed overlap of things

engine::LayerMask obstacles() {
  using engine::layers::number;
  return engine::LayerMask::of(
      {number("Walls"), number("Mobs"), number("MoveObstacle"), number("DestrObstacle")});
}

// Makes a thing passive, so that nothing in it moves, fights or breaks.
void makePassive(engine::SceneObject& thing) {
  for (const auto& body : thing.getAllInChildren<engine::Body>())
    body->kind(engine::Body::Kind::Kinematic);
  for (const auto& container : thing.getAllInChildren<Container>()) container->EDITOR_OBJECT = true;
  for (const auto& usable : thing.getAllInChildren<UsableObject>()) usable->EDITOR_OBJECT = true;
  InEditor_MapObjectEditorSetup::StopClips(&thing);
  if (const auto agent = thing.getInChildren<engine::PathAgent>()) agent->setEnabled(false);
  if (const auto mob = thing.getInChildren<Mob>()) {
    mob->EnableShadows(InEditor_System::Instance->autoupdateShadows);
    mob->initialed = false;
  }
  if (const auto drop = thing.get<ItemDrop>()) {
    if (drop->item) {
      drop->item = ItemDrop::ItemCopy(drop->item);  // own copy, which the author can change
      if (const auto gear = engine::as<SO_ItemEquip>(drop->item))  // with its effects in the game
        DungeonSaving::GetEffects(gear, DungeonSaving::wornRecord(gear));
      if (drop->itemSprite) drop->itemSprite->picture = drop->item->Icon;
    }
    drop->wasLoaded = true;
  }
}

// Things may be inside scenario zones, and zones may overlap. But two zones at the same position
// would look like one.
bool isInTheWay(const engine::Collider& hit, const engine::SceneObject& thing) {
  if (hit.isTrigger() || hit.object().isBelow(thing)) return false;
  const bool isZone = bool(thing.get<QD_ScenarioZone>());
  if (hit.get<QD_ScenarioZone>())
    return isZone && (Vec2(hit.object().position()) - Vec2(thing.position())).length() < gap;
  return !isZone || hit.object().layer == engine::layers::number("Walls");
}

// Only logs each obstacle once per position.
void logObstacle(const engine::Collider& hit, const engine::SceneObject& thing,
                 const Ref<engine::Collider>& probe, Vec2 at) {
  static const engine::Collider* lastHit = nullptr;
  static Vec2 lastPlace;
  if (lastHit == &hit && (at - lastPlace).length() < 0.01f) return;
  lastHit = &hit;
  lastPlace = at;
  const auto& other = hit.object();
  engine::log::info(engine::texts::format(
      "[CheckColls] BLOCK | mode={0} | placing='{1}' @ ({2}, {3}) | probe={4} | hit='{5}' on "
      "'{6}' | layer={7}({8}) | trigger=False | selfHierarchy=False | isRootObject=False",
      {probe ? "object" : "defRadius", thing.name, engine::texts::plainNumber(at.x, "F2"),
       engine::texts::plainNumber(at.y, "F2"), probe ? probe->object().name : "defRadius",
       std::string(hit.type().name), other.name, std::string(engine::layers::name(other.layer)),
       other.layer}));
}

}  // namespace

float editorWheelTurn() {
  const float wheel = input::wheel();
  const float step = wheel > 0.01f ? 1.f : wheel < -0.01f ? -1.f : 0.f;
  if (input::keyHeld("Left Shift") || input::keyHeld("Left GUI"))
    return step * InEditor_Manager::angleByShift;
  return input::keyHeld("Left Ctrl") ? step * InEditor_Manager::angleByCtrl : 0;
}

bool editorWheelTurns() {
  return input::keyHeld("Left Shift") || input::keyHeld("Left GUI") || input::keyHeld("Left Ctrl");
}

bool editorCtrlHeld() {
  constexpr const char* keys[] = {"Left Ctrl", "Right Ctrl", "Left GUI", "Right GUI"};
  return std::ranges::any_of(
      keys, [](const char* key) { return input::keyHeld(key) || input::keyReleased(key); });
}

static std::vector<std::string> shortcutKeys;  // pressed with Ctrl, and not again since

void noteEditorShortcuts() {
  std::erase_if(shortcutKeys, input::keyPressed);
  if (!editorCtrlHeld()) return;
  for (const char* letter : {"Z", "Y", "C", "V", "X", "D", "B", "F"})
    if (const std::string key = input::keyPrinting(letter); input::keyPressed(key))
      shortcutKeys.push_back(key);
}

bool editorToolKeyReleased(const char* key) {
  return input::keyReleased(key) && !contains(shortcutKeys, key);
}

// --- Brush ---

void InEditor_Manager::showThingOnBrush(float customRotation) {
  DestroyChildsAfter(brushParent, 0);
  if (!DrawedObject) return;
  const Thing thing = engine::spawn(DrawedObject, brushParent);
  thing->name = DrawedObject->templateName();
  thing->localPosition({});
  if (customRotation != 0) thing->localAngle(customRotation);
  makePassive(*thing);
  InEditor_MapObjectEditorSetup::CaptureBrushSpriteColors(thing, defObjColors);
  InEditor_MapObjectEditorSetup::EnsureSpriteRendererLayer(thing);
}

void InEditor_Manager::placeThings(Vec2 mouse) {
  const bool snap = InEditor_System::Instance->snapToGrid || input::keyHeld("Left Ctrl");
  if (snap) mouse = cellAt(mouse);
  UpdateBrushPosition(mouse, true);
  const Thing thing = brushParent->child(0);
  if (const float turn = editorWheelTurn(); turn != 0)
    thing->localAngle(thing->localAngle() + turn);
  else if (input::keyReleased("R"))
    thing->localAngle(thing->localAngle() + angleByR);
  InEditor_MapObjectEditorSetup::SetUpright(thing);
  if (!input::mouseReleased(0) || !std::exchange(isPressed, false)) return;
  if (engine::pointer::isOverInterface()) return;
  const Vec2 at = thing->position();
  if (!isInside(at)) return showPlacingError("AtTheEdge");
  if (CheckColls(mouse, thing)) return showPlacingError("NoRoom");
  SpawnObject(at, thing->angle());
}

void InEditor_Manager::showPlacingError(const char* reason) {
  stop(hint);
  hint = start(showHint(engine::texts::translate(std::string("UI/MapEditor/") + reason)));
}

// Shown next to the pointer, unless another tooltip appears.
engine::Routine InEditor_Manager::showHint(std::string text) {
  const auto tips = TipsManager::Instance;
  constexpr Vec2 fromPointer{18, -18};
  tips->OnObjectSelected(input::mouse() + fromPointer, {}, text, false, false, true, {});
  co_await engine::realSeconds(2.5f);
  if (tips->tip->text() == text) tips->Disable();
}

// The border of a map must stay empty.
bool InEditor_Manager::isInside(Vec2 at) const {
  return CurrentMap && CurrentMap->CheckPoint(int(at.x), int(at.y), _tileFloorLayer, true, 0);
}

InEditor_Manager::Thing InEditor_Manager::rootOfPlaced() const {
  if (_currentTab == Tabs::Items) return ItemsParent;
  if (_currentTab == Tabs::Creatures) return CreaturesParent;
  return objTab == ObjectTabs::Decorations ? PrefabsParent : ObjectsParent;
}

void InEditor_Manager::SpawnObject(Vec2 position, float rotation) {
  Command_Push(std::make_unique<Command_PlaceObject>(brushParent->child(0), position, rotation,
                                                     rootOfPlaced(), defObjColors));
}

// --- Obstacles ---

bool InEditor_Manager::CheckColls(Vec2 position, const Thing& object) {
  if (!InEditor_System::Instance->checkObjColls) return false;
  const auto isBlocked = [&](const std::vector<Ref<engine::Collider>>& hits,
                             const Ref<engine::Collider>& probe) {
    for (const auto& hit : hits) {
      if (!isInTheWay(*hit, *object)) continue;
      if (debugCheckColls) logObstacle(*hit, *object, probe, position);
      return true;
    }
    return false;
  };
  bool isProbed = false;
  for (const auto& collider : object->getAllInChildren<engine::Collider>()) {
    // Doors overlap the walls beside them.
    if (collider->isTrigger() || collider->object().layer == engine::layers::number("Walls"))
      continue;
    isProbed = true;
    const auto circle = engine::as<engine::CircleCollider>(collider);
    const auto box = engine::as<engine::BoxCollider>(collider);
    if (circle && circle->radius() > gap &&
        isBlocked(engine::physics::inCircle(position, circle->radius() - gap, obstacles()), circle))
      return true;
    if (box && box->size().x > gap && box->size().y > gap &&
        isBlocked(engine::physics::inBox(position, box->size() - Vec2{gap, gap}, 0, obstacles()),
                  box))
      return true;
  }
  const float radius = 0.25f * std::abs(object->localScale().x);
  return !isProbed && isBlocked(engine::physics::inCircle(position, radius, obstacles()), {});
}
