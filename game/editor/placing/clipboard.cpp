#include "game/editor/placing/clipboard.h"

#include <algorithm>
#include <utility>

#include "engine/core/maths.h"
#include "engine/input/devices.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"
#include "game/camp/people/npc.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/furnishing/sprite_variants.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/usables/teleports.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/drawing/markers.h"
#include "game/editor/drawing/object_commands.h"
#include "game/foundation/cell_at.h"
#include "game/items/drop.h"
#include "game/maps/lists/catalogues.h"
#include "game/scenario/runtime/zone.h"

using engine::Ref;
using engine::Vec2;
using Thing = ObjectCopyData::Thing;
using Things = std::vector<Thing>;
using Copies = std::vector<std::pair<Thing, Thing>>;  // pairs of original and copy

std::vector<ObjectCopyData> EditorClipboard::Clipboard;
std::weak_ptr<const Command_DeleteObjects> EditorClipboard::cut;

// --- Single things ---

ObjectCopyData::ObjectCopyData(const Thing& thing)
    : prefab(thing),
      position(thing->position()),
      rotation(thing->angle()),
      scale(thing->localScale()),
      objectName(thing->name),
      isActive(thing->isActiveInHierarchy()) {
  for (const auto& sprite : thing->getAllInChildren<engine::Sprite>())
    spriteColors.push_back(sprite->colour);
  for (const auto& collider : thing->getAllInChildren<engine::Collider>())
    colliderStates.push_back(collider->isEnabled());
}

static Thing parentFor(const engine::SceneObject& thing) {
  const auto editor = InEditor_Manager::Instance;
  if (thing.get<Creature>()) return editor->CreaturesParent;
  return thing.get<ItemDrop>() ? editor->ItemsParent : editor->ObjectsParent;
}

static Thing clone(const Thing& thing, engine::Place place, const Thing& parent) {
  const Thing copy = engine::spawn(thing, place, parent);
  if (const auto drop = copy->get<ItemDrop>(); drop && drop->item)
    drop->item = ItemDrop::ItemCopy(drop->item);
  return copy;
}

// Returns an empty reference if the copied thing no longer exists.
static Thing makeCopy(const ObjectCopyData& record, Vec2 offset, const std::string& nameEnd) {
  if (!record.prefab) return {};
  const engine::Vec3 at = record.position;
  const Thing copy =
      clone(record.prefab, {{at.x + offset.x, at.y + offset.y, at.z}, record.rotation},
            parentFor(*record.prefab));
  copy->setActive(record.isActive);
  copy->localScale(record.scale);
  copy->name = record.objectName + nameEnd;
  const auto sprites = copy->getAllInChildren<engine::Sprite>();
  for (std::size_t i = 0; i < std::min(sprites.size(), record.spriteColors.size()); ++i)
    sprites[i]->colour = record.spriteColors[i];
  const auto colliders = copy->getAllInChildren<engine::Collider>();
  for (std::size_t i = 0; i < std::min(colliders.size(), record.colliderStates.size()); ++i)
    colliders[i]->setEnabled(record.colliderStates[i]);
  if (const auto chance = copy->get<RandomRotationOnStart>()) chance->setEnabled(false);
  setUpPlaced(copy, PlacedIds::MakeNew);
  return copy;
}

template <class Part>
static void follow(Ref<Part>& partner, const Copies& copies) {
  for (const auto& [original, copy] : copies)
    if (partner && original == &partner->object()) {
      partner = copy->get<Part>();
      return;
    }
}

// Links between things that are copied together also exist between the copies.
static void linkCopies(const Copies& copies) {
  for (const auto& [original, copy] : copies) {
    if (const auto teleport = copy->get<UO_ManualTeleport>())
      follow(teleport->targetTeleport, copies);
    if (const auto container = copy->get<Container>()) follow(container->Master, copies);
  }
}

// --- Steps of the history ---

// Returns whether the cut thing itself can be restored. Not if another zone has its id by now, and
// not for start positions: new ones remove others, which only works with copies.
static bool reusesOriginal(const ObjectCopyData& record) {
  const auto cut = EditorClipboard::cut.lock();
  const Thing& thing = record.original;
  if (!cut || !cut->isDone() || !thing || thing->isActive() || thing->get<InEditor_Object>())
    return false;
  const auto zone = thing->get<QD_ScenarioZone>();
  const auto named =
      zone ? QD_ScenarioZone::FindStableInstanceForZoneId(zone->GetZoneId()) : nullptr;
  return !named || !named->object().isActiveInHierarchy();
}

void Command_MakeCopies::make(const std::vector<ObjectCopyData>& records, Vec2 offset,
                              const std::string& nameEnd) {
  Copies copies;
  Things selected;
  for (const auto& record : records) {
    const bool wasCut = reusesOriginal(record);
    const Thing thing = wasCut ? record.original : makeCopy(record, offset, nameEnd);
    if (!thing) continue;
    const engine::Vec3 from = thing->position();  // may have been moved after cutting
    made.push_back({thing, wasCut, from, wasCut ? record.position + engine::Vec3(offset) : from});
    copies.emplace_back(record.prefab, thing);
    selected.push_back(thing);
  }
  linkCopies(copies);
  switchAll(true);
  const auto editor = InEditor_Manager::Instance;
  if (!selected.empty() && editor->CursorMod()) editor->SelectOnly(selected);
  isDone(true);
}

void Command_MakeCopies::Redo() { switchAll(true); }

// In reverse order, because later things may have removed earlier ones.
void Command_MakeCopies::Undo() {
  std::ranges::reverse(made);
  switchAll(false);
  std::ranges::reverse(made);
}

void Command_MakeCopies::switchAll(bool on) {
  for (const auto& one : made) {
    if (one.thing) one.thing->position(on ? one.after : one.before);
    switchPlaced(one.thing, on);
  }
}

void Command_MakeCopies::OnRemove() {
  for (const auto& one : std::exchange(made, {}))
    if (one.thing && !one.wasCut) engine::destroy(one.thing);
}

void Command_PasteObjects::Execute() {
  if (!isDone()) make(EditorClipboard::Clipboard, _pasteOffset, "");
}

Command_DuplicateObjects::Command_DuplicateObjects(const Things& things, Vec2 offset)
    : _duplicateOffset(offset) {
  for (const auto& thing : things)
    if (thing) _originalObjectsData.emplace_back(thing);
}

void Command_DuplicateObjects::Execute() {
  if (!isDone()) make(_originalObjectsData, _duplicateOffset, std::string(copyMark));
}

// --- InEditor_Manager ---

void InEditor_Manager::Command_Copy() {
  if (SelectedObjects.empty()) return;
  static Thing shelf;  // inactive parent of the copies
  if (shelf) engine::destroy(shelf);
  shelf = engine::createObject("Clipboard");
  shelf->setActive(false);
  shelf->setIsolated(true);
  engine::scenes::keep(shelf);
  EditorClipboard::Clipboard.clear();
  EditorClipboard::cut.reset();
  Copies copies;
  for (const auto& [thing, marker] : SelectedObjects) {
    if (!thing) continue;
    auto& record = EditorClipboard::Clipboard.emplace_back(thing);
    record.original = thing;
    record.prefab = clone(thing, {record.position, record.rotation}, shelf);
    copies.emplace_back(thing, record.prefab);
  }
  linkCopies(copies);
  RefreshClipboardActionButtonsState();
}

void InEditor_Manager::Command_Cut() {
  if (SelectedObjects.empty()) return;
  Command_Copy();
  DestroyAllSelectedObjects();
  EditorClipboard::cut = dynamic_cast<const Command_DeleteObjects&>(*Command_Current()).handle();
}

void InEditor_Manager::Command_Paste() {
  if (EditorClipboard::Clipboard.empty()) return;
  const auto view = engine::CameraView::main();
  // After a click on a button, things are pasted at the centre: they would be hidden below it.
  const Vec2 at = engine::pointer::isOverInterface() ? Vec2(view->object().position())
                                                     : view->toWorld(engine::input::mouse());
  Vec2 sum;
  for (const auto& record : EditorClipboard::Clipboard) sum += Vec2(record.position);
  const Vec2 offset = Vec2(cellAt(at)) - sum / float(EditorClipboard::Clipboard.size());
  for (const auto& record : EditorClipboard::Clipboard)
    if (!isInside(Vec2(record.position) + offset)) return showPlacingError("AtTheEdge");
  Command_Push(std::make_unique<Command_PasteObjects>(offset));
  RefreshClipboardActionButtonsState();
}

void InEditor_Manager::Command_Duplicate() {
  if (SelectedObjects.empty()) return;
  constexpr Vec2 aside{1, 1};
  Things selected;
  for (const auto& [thing, marker] : SelectedObjects) {
    if (thing && !isInside(Vec2(thing->position()) + aside)) return showPlacingError("AtTheEdge");
    selected.push_back(thing);
  }
  Command_Push(std::make_unique<Command_DuplicateObjects>(selected, aside));
}
