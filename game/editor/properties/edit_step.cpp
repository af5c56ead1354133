/*
 * Makes edits in the property windows undoable. PlacedProperties records the values of things as a
 * list of functions that write them back. PropertiesVisit holds the latest record, takes a new one
 * after each change on the map and gives both to a Command_EditProperties, or just the new one if
 * the current step belongs to the same visit. Undo and redo write one of the two records back and
 * then refresh the open windows, which record the values again.
 */
#include "game/editor/properties/edit_step.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/props.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/teleports.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/zone_ids.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/properties/creature_window.h"
#include "game/editor/properties/object_window.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/colours.h"
#include "game/maps/placed/death_loot.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/placed/obstacle_zone.h"
#include "game/maps/placed/placed_settings.h"
#include "game/monsters/mob.h"
#include "game/scenario/model/creature_tags.h"
#include "game/scenario/runtime/zone.h"

using engine::Ref;
using engine::SceneObject;
using Inactive = SceneObject::Inactive;

// --- Stored values ---

template <class Part, class Value>
void PlacedProperties::keep(const Ref<Part>& part, Value Part::*field) {
  // A missing part stores nothing, so results of get can be passed in directly. The part is tested
  // again on writing because it may be destroyed in between.
  if (part)
    values_.push_back([part, field, value = (*part).*field] {
      if (part) (*part).*field = value;
    });
}

PlacedProperties::PlacedProperties(const Things& things) {
  for (const auto& thing : things) {
    if (!thing) continue;
    if (thing->get<EditorProperties_Creature>()) {
      keepCreature(thing);
      continue;
    }
    keepObject(thing);
    keepTrap(thing);
    keepLooks(thing);
  }
}

// Ids are created when events or links first use a thing, and must be kept then. So they are only
// restored if the author has changed them.
void PlacedProperties::putBack(const PlacedProperties& present) const {
  // Runs in the order of storing, which matters: some later writes read fields that earlier ones
  // have just restored.
  for (const auto& write : values_) write();
  for (const auto& [thing, id] : ids_) {
    // If neither state had an id and a link has since created one, both entries are empty, so undo
    // skips the thing and the new id stays. If the author changed "a" to "b", undo finds "b" in
    // present and writes "a".
    const auto known = present.ids_.find(thing);
    if (!thing || known == present.ids_.end() || known->second == id) continue;
    const auto now = thing->get<UniqueObjOnScene>();
    if (id)
      (now ? *now : thing->add<UniqueObjOnScene>()).persistedScenarioId = *id;
    else if (now)
      thing->remove(*now);
  }
}

void PlacedProperties::keepId(const Ref<SceneObject>& thing) {
  const auto id = thing->get<UniqueObjOnScene>();
  // Empty means that there is no id component, a state that putBack restores by removing it.
  ids_[thing] = id ? std::optional(id->persistedScenarioId) : std::nullopt;
}

void PlacedProperties::keepObject(const Ref<SceneObject>& thing) {
  values_.push_back([thing, name = thing->name] { thing->name = name; });
  keepId(thing);
  if (const auto zone = thing->get<QD_NotMovementZone>()) {
    keep(zone, &QD_NotMovementZone::_destroyProjectiles);
    values_.push_back([zone, mode = zone->ObstacleMode()] { zone->SetObstacleMode(mode); });
  }
  if (const auto zone = thing->get<QD_ScenarioZone>()) {
    // Everything that uses the zone's id follows the change, unless the later id was already in use
    // before, perhaps for a deleted zone.
    values_.push_back([zone, id = zone->_zoneId, named = QD_MapEditorZoneIds::named()] {
      if (!zone) return;
      // Puts the stored id back and takes the one in use. After a change from "A" to an unused
      // "C", the zone gets "A" again, "C" is missing from named, and its references follow. Had
      // the zone taken an existing "B", references to "B" would be left alone.
      const std::string later = std::exchange(zone->_zoneId, id);
      if (!named.contains(later)) QD_MapEditorZoneIds::follow(*zone, later);
    });
    keep(zone, &QD_ScenarioZone::_zoneIdUserAssigned);
    values_.push_back([zone, colour = zone->GetZoneColor(), on = zone->IsTriggerColliderEnabled()] {
      zone->SetZoneColor(colour);
      zone->SetTriggerColliderEnabled(on);
    });
  }
  keep(thing->get<UO_Door>(), &UO_Door::keyID);
  if (const auto drop = thing->get<ItemDrop>())
    keep(engine::as<SO_ItemUsable>(drop->item), &SO_ItemUsable::count);
  if (thing->get<UO_ManualTeleport>())  // linking also changes the other end
    for (const auto& teleport : engine::findAll<UO_ManualTeleport>()) {
      keep(teleport, &UO_ManualTeleport::targetTeleport);
      keepId(&teleport->object());
    }

  const auto container = thing->getInChildren<Container>(Inactive::Include);
  const auto loot = thing->get<EditorProperties_Container>();
  keep(container, &Container::hp);
  keep(container, &Container::Master);
  keep(loot, &EditorProperties_Container::useGuaranteedLootOverride);
  keep(loot, &EditorProperties_Container::guaranteedLootPickMode);
  keep(loot, &EditorProperties_Container::guaranteedLootFixedCount);
  keep(loot, &EditorProperties_Container::guaranteedLootEntries);
  // Stored after the loot fields, so that the container is synchronised with values already
  // restored.
  if (container && loot)
    values_.push_back([container, loot] {
      QD_ContainerGuaranteedLootUtility::SyncEditorToContainer(container, loot);
    });
}

void PlacedProperties::keepTrap(const Ref<SceneObject>& thing) {
  for (const auto& spikes : thing->getAllInChildren<TrapSpikesTrigger>(Inactive::Include)) {
    keep(spikes, &TrapSpikesTrigger::damage);
    keep(spikes, &TrapSpikesTrigger::damageType);
    keep(spikes, &TrapSpikesTrigger::customSpeed);
    // This animator can sit above the thing, where the search through its children below would
    // miss it.
    keep(spikes->object().getInParents<engine::Animator>(), &engine::Animator::speed);
  }
  for (const auto& fire : thing->getAllInChildren<TrapDamageContinus>(Inactive::Include)) {
    keep(fire, &TrapDamageContinus::damage);
    keep(fire, &TrapDamageContinus::_damageType);
  }
  for (const auto& clip : thing->getAllInChildren<engine::ClipPlayer>(Inactive::Include))
    keep(clip, &engine::ClipPlayer::speed);
  for (const auto& animator : thing->getAllInChildren<engine::Animator>(Inactive::Include))
    keep(animator, &engine::Animator::speed);
  for (const auto& rotator : thing->getAllInChildren<AutoRotator>(Inactive::Include))
    keep(rotator, &AutoRotator::speed);
}

void PlacedProperties::keepLooks(const Ref<SceneObject>& thing) {
  // A scenario zone's colour is stored in keepObject and set through the zone itself.
  if (thing->get<QD_ScenarioZone>() || thing->get<QD_NotMovementZone>()) return;
  for (const auto& sprite : thing->getAllInChildren<engine::Sprite>(Inactive::Include))
    keep(sprite, &engine::Sprite::colour);
  for (const auto& light : thing->getAllInChildren<engine::Light>(Inactive::Include)) {
    keep(light, &engine::Light::colour);
    keep(light, &engine::Light::intensity);
  }
  // Comes after the colours and lights, whose values are back when the session is cleared.
  values_.push_back([thing] { QD_ObjectVisualColorEditorUtility::ClearSession(thing); });
}

void PlacedProperties::keepCreature(const Ref<SceneObject>& thing) {
  using Settings = EditorProperties_Creature;
  const auto settings = thing->get<Settings>();
  const auto keepAll = [&](auto... fields) { (keep(settings, fields), ...); };
  keepAll(&Settings::levelingType, &Settings::level_variable_auto, &Settings::level_variable_fixed,
          &Settings::level_variable_random_1, &Settings::level_variable_random_2,
          &Settings::useAutoSize, &Settings::faction, &Settings::mobPriority,
          &Settings::customUpper, &Settings::scenarioCreatureGroupKey,
          &Settings::useGuaranteedDeathLootOverride, &Settings::guaranteedDeathLootPickMode,
          &Settings::guaranteedDeathLootFixedCount, &Settings::guaranteedDeathLootEntries);
  // Stored last, because the marker and the mob are updated from the settings restored just
  // before. customColor is not among the plain fields since it goes through UpdateColor.
  values_.push_back([thing, settings, colour = settings->customColor] {
    settings->UpdateColor(colour);
    if (const auto marker = thing->getInChildren<QD_ScenarioCreatureGroupMarker>(Inactive::Include))
      marker->GroupKey(settings->scenarioCreatureGroupKey);
    QD_CreatureGuaranteedLootUtility::SyncEditorToMob(thing->getInChildren<Mob>(Inactive::Include),
                                                      settings);
  });
}

// --- Visits ---

void PropertiesVisit::show(const Things& things) {
  // Shared by all visits, so that two windows do not get the same number. Showing the same things
  // again keeps the number, and their edits can stay one step.
  static int visits = 0;
  if (things != things_) number_ = ++visits;
  things_ = things;
  // Taken anew even for the same things, as undo may have changed their values since.
  known_ = std::make_shared<PlacedProperties>(things);
}

// The scenario window's lists and checks read the saved data, so this is updated first.
static void tellScenarioWindow() {
  const auto system = InEditor_System::Instance;
  const auto window = system ? system->Window_Scenario : nullptr;
  if (!window || !window->object().isActiveInHierarchy() || !window->Scenario_GetMap()) return;
  window->Scenario_GetMap()->PrepareToSaveObjects();
  window->get<InEditor_ActionFlowPanel>()->renewEditors();
  window->RefreshScenarioVariableDependentUi();
}

void PropertiesVisit::changed() {
  const auto editor = InEditor_Manager::Instance;
  if (!editor || !editor->CurrentMap) return;
  editor->CurrentMap->MarkEditorSessionDirty();
  // Decided by the first thing alone, so a visit should not mix previews with things on the map.
  const bool isOnMap = !things_.empty() && things_[0] && !things_[0]->isIsolated();
  if (!isOnMap) return;  // previews belong to the step of the window that shows them
  tellScenarioWindow();
  // known_ still holds the values from before this change; the new record replaces it, ready for
  // the next one.
  const auto before = std::exchange(known_, std::make_shared<PlacedProperties>(things_));
  const auto step = dynamic_cast<Command_EditProperties*>(editor->Command_Current());
  // A level changed from 5 to 7 and then to 9 in one visit gives one step: before_ stays at 5 and
  // after_ moves on to 9.
  if (step && step->visit() == number_) return step->after(known_);
  editor->Command_Push(std::make_unique<Command_EditProperties>(number_, things_, before, known_));
}

bool PropertiesVisit::isOver() const {
  // A visit without things is not over. Isolated previews may be inactive without ending it.
  return std::ranges::any_of(things_, [](const auto& thing) {
    return !thing || !(thing->isActiveInHierarchy() || thing->isIsolated());
  });
}

// --- Step of the history ---

Command_EditProperties::Command_EditProperties(int visit, Things things, State before, State after)
    : visit_(visit),
      things_(std::move(things)),
      before_(std::move(before)),
      after_(std::move(after)) {}

void Command_EditProperties::apply(const State& state, bool done) {
  // The other state tells putBack which ids the author changed: undo writes before_ and compares
  // with after_, redo the reverse.
  state->putBack(done ? *before_ : *after_);
  isDone(done);
  tellScenarioWindow();
  const auto system = InEditor_System::Instance;
  if (!system) return;
  // Refreshing also makes an open window record the restored values, from which its next edit
  // starts.
  if (system->Window_ObjectPreferences) system->Window_ObjectPreferences->RefreshIfOpen();
  if (system->CreaturePreferences) system->CreaturePreferences->RefreshIfOpen();
}

std::string Command_EditProperties::label() const {
  // A single thing that no longer exists is counted instead of named, giving "1".
  const std::string who =
      things_.size() == 1 && things_[0] ? readableName(things_[0]) : std::to_string(things_.size());
  return "<Edit properties>  -  " + who;
}
