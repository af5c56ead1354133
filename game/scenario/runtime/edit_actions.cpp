// QD_ScenarioRuntime: actions that change creatures and objects on the map.
#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/heroes/character.h"
#include "game/maps/lists/dropdowns.h"
#include "game/maps/placed/creature_override.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/placed/object_override.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/zone.h"

using Runtime = QD_ScenarioRuntime;
using engine::Ref;
using engine::SceneObject;
using CreatureRef = Ref<Creature>;
using Inactive = SceneObject::Inactive;
using OfCreature = QD_EditCreatureOperations;
using OfObject = QD_EditObjectOperation;

namespace {

void warn(const std::string& text) { engine::log::warning("[SCENARIO] " + text); }

std::string inQuotes(const std::string& text) { return "'" + text + "'"; }

}  // namespace

// --- Objects ---

std::string Runtime::ResolveScenarioObjectId(const Trigger& trigger,
                                             QD_ObjectSelectionSource source,
                                             const std::string& mapObjectId,
                                             QD_VariableScopes variableScope,
                                             const std::string& variableId) const {
  // The id from the map is used unless the source is a variable. The result of the variable lookup
  // is not checked here; findObjectToEdit tests the id for being empty.
  if (source != QD_ObjectSelectionSource::Variable) return mapObjectId;
  QD_ScenarioValue value;
  TryGetVariableValue(trigger, variableScope, variableId, value);
  return textOf(value);
}

// Logs a warning for the action if there is no such object.
Ref<SceneObject> Runtime::findObjectToEdit(const Trigger& trigger, const QD_ActionData& action,
                                           const std::string& name, std::string& id) {
  // The id is handed back even if no object is found. Callers need it for their own messages and
  // to remove the object from the cache.
  id = ResolveScenarioObjectId(trigger, action.editObjectSource, action.editObjectUniqueId,
                               action.editObjectVariableScope, action.editObjectVariableId);
  Ref<UniqueObjOnScene> found;
  if (id.empty())
    warn(name + " skipped: empty object id.");
  else if (!TryGetUniqueObjectForScenario(id, found))
    warn(name + " skipped: object id not found in runtime cache: " + inQuotes(id) + ".");
  return found ? &found->object() : nullptr;
}

void Runtime::ExecuteEditObjectAction(const Trigger& trigger, const Action& action) {
  if (!action) return;
  // Branches off before the lookup, because that method first checks its snapshot and warns under
  // its own name.
  if (action->editObjectOperation == OfObject::EditProperties)
    return ExecuteEditObjectEditPropertiesAction(trigger, action);
  std::string id;
  const Ref<SceneObject> host = findObjectToEdit(trigger, *action, "EditObject", id);
  if (!host) return;
  switch (action->editObjectOperation) {
    case OfObject::SetActive: {
      bool active;
      // Active has no value until this call succeeds, so a failure has to end the action.
      if (!TryResolveEditObjectSetActive(trigger, *action, *host, active)) return;
      // The area is regenerated on both sides of the switch, because the host may be active only
      // before it or only after it.
      WorldGrid::RegenerateArea(*host);
      host->setActive(active);
      return WorldGrid::RegenerateArea(*host);
    }
    case OfObject::DestroyObject:
      return destroyObject(host, id);
    case OfObject::SetUsableObjectEnabled: {
      // The search includes inactive objects, so a usable part that is switched off can be changed
      // as well.
      const auto usable = host->getInChildren<UsableObject>(Inactive::Include);
      if (usable) return usable->SetScenarioInteractionEnabled(action->editObjectBoolParam);
      return warn("EditObject SetUsableObjectEnabled: no UsableObject for id " + inQuotes(id) +
                  " on " + inQuotes(host->name) + ".");
    }
    case OfObject::RunObjectCommand: {
      const std::string& command = action->editObjectCommandId;
      if (command.empty())
        return warn("EditObject RunObjectCommand: empty command id for object " + inQuotes(id) +
                    ".");
      if (!QD_ScenarioObjectCommandDiscovery::TryExecuteCommand(host, command))
        warn("EditObject RunObjectCommand: no provider handled command " + inQuotes(command) +
             " for object " + inQuotes(id) + " (" + inQuotes(host->name) + ").");
      return;
    }
    default:
      warn("EditObject unsupported operation: " + engine::enumName(action->editObjectOperation));
  }
}

// Returns false only if the bool variable can't be read; the object then stays as it is. Switch
// negates the current state, so running the action twice restores it.
bool Runtime::TryResolveEditObjectSetActive(const Trigger& trigger, const QD_ActionData& action,
                                            const SceneObject& host, bool& active) const {
  switch (action.editObjectSetActiveMode) {
    case QD_EditObjectSetActiveMode::Switch:
      active = !host.isActive();
      return true;
    case QD_EditObjectSetActiveMode::Variable:
      if (TryGetBoolVariableValue(trigger, action.editObjectBoolVariableScope,
                                  action.editObjectBoolVariableId, active))
        return true;
      warn("EditObject SetActive: bool variable " + inQuotes(action.editObjectBoolVariableId) +
           " (" + engine::enumName(action.editObjectBoolVariableScope) + ") not found or invalid.");
      return false;
    default:
      active = action.editObjectBoolParam;
      return true;
  }
}

// Destroys breakable objects as usual, with their loot. The host is removed in any case, because
// furnaces would otherwise remain without their fire.
void Runtime::destroyObject(const Ref<SceneObject>& host, const std::string& id) {
  // Comes first, because it needs a host that still exists.
  WorldGrid::RegenerateArea(*host);
  const auto container = host->getInChildren<Container>(Inactive::Include);
  // The hit is one point more than the container has left: 41 for 40 hp. A container that is
  // already broken or inactive is not hit, and the host is just removed.
  if (container && container->hp > 0 && container->object().isActiveInHierarchy())
    container->SetDamage(container->hp + 1, true, false, {});
  // Drops the id from the cache, so that later actions don't get the destroyed object from it.
  _uniqueObjectsById.erase(id);
  engine::destroy(host);
}

void Runtime::ExecuteEditObjectEditPropertiesAction(const Trigger& trigger, const Action& action) {
  const std::string name = "EditObject EditProperties";
  const auto& snapshot = action->editObjectPropertiesSnapshot;
  // Checked before the object is looked up, so an empty snapshot gives one warning and not a
  // second one about the id.
  if (!snapshot.HasAnyConfigured()) return warn(name + " skipped: snapshot is empty.");
  std::string id;
  const Ref<SceneObject> host = findObjectToEdit(trigger, *action, name, id);
  if (!host) return;
  QD_ObjectScenarioPropertiesSnapshotUtility::ApplyAtRuntime(host, snapshot);
}

// --- Creatures ---

namespace {

// In Percent mode the value is a share of the base: 25 with a base of 200 gives 50. In other modes
// the base is ignored and the value is the change itself. The sign is kept, so -25 gives -50.
float ResolveEditCreatureDelta(const QD_ActionData& action, float base) {
  const bool isShare = action.editCreatureValueMode == QD_EditCreatureValueModes::Percent;
  return isShare ? action.editCreatureValue * 0.01f * base : action.editCreatureValue;
}

}  // namespace

void Runtime::ExecuteEditCreatureAction(const Trigger& trigger, const Action& action) {
  if (!action) return;
  if (action->editCreatureOperation == OfCreature::EditProperties)
    return ExecuteEditCreatureEditPropertiesAction(trigger, action);
  // A creature that can't be found ends the action without a warning here, unlike in
  // EditProperties.
  const CreatureRef creature = findCreatureToEdit(trigger, *action);
  if (!creature) return;
  // Waits until the creature is initialised, which sets its strength and health.
  if (!creature->initialed && action->editCreatureOperation != OfCreature::TeleportToZone) {
    // Captures copies of the creature and action references, because the change may run after this
    // method has returned, when its parameters are gone.
    const std::function<void()> change = [=, this] { editCreature(creature, *action); };
    start(onceStarted(creature, change));
  } else {
    editCreature(creature, *action);
  }
}

void Runtime::editCreature(const CreatureRef& creature, const QD_ActionData& action) {
  const auto changeOf = [&](float base) { return ResolveEditCreatureDelta(action, base); };
  switch (action.editCreatureOperation) {
    // Restoring can't take health away: a change of zero or less does nothing. Dead creatures are
    // left alone, so this can't revive them.
    case OfCreature::RestoreHP:
      if (const float health = changeOf(creature->HP_max()); health > 0 && creature->alive)
        creature->AddHP(health);
      return;
    case OfCreature::RestoreMP:
      if (const float stamina = changeOf(creature->ST_max()); stamina > 0 && creature->alive)
        creature->AddST(stamina);
      return;
    // Changes the value without bonuses, which would otherwise count twice.
    case OfCreature::ModifyMaxHP:
      // The share is taken from the maximum with bonuses but added to the value without them.
      // Example: hpMax 100, HP_max() 150 and 20 percent give 100 + 30 = 130. The result never
      // falls below 1.
      creature->hpMax = std::max(1.f, creature->hpMax + changeOf(creature->HP_max()));
      // Sets the current health to itself through the setter, after the maximum has changed, so
      // that the setter works with the new maximum.
      return creature->HP_cur(creature->HP);
    case OfCreature::ModifyMaxMP:
      // Works like the health above, but the maximum may go down to 0.
      creature->stMax = std::max(0.f, creature->stMax + changeOf(creature->ST_max()));
      return creature->ST_cur(creature->ST);
    case OfCreature::ModifyDamage:
      // Here the share is taken from the plain value itself: 40 with -50 percent gives 20, and
      // with -150 percent 0 instead of -20.
      creature->attackDamage =
          std::max(0.f, creature->attackDamage + changeOf(creature->attackDamage));
      return;
    case OfCreature::SetPhysicalSize:
      // The value is the new scale itself, not a change, and the value mode plays no part. The
      // lower limit keeps the scale above zero, also for negative input.
      return creature->object().localScale(std::max(0.05f, action.editCreatureValue));
    case OfCreature::TeleportToZone:
      if (const auto zone = findZone(action.editCreatureZoneId)) {
        // Only x and y come from the zone; the creature keeps its own z. If the zone is unknown,
        // the creature stays where it is.
        const engine::Vec2 there = onGround(_map.get(), zone->object().position());
        creature->object().position({there.x, there.y, creature->object().position().z});
        // Without this, the AI would keep the old place as its start position.
        if (const auto ai = creature->get<AIController>()) ai->startPosition = there;  // its home
      }
      return;
    case OfCreature::KillInstantly:
      return kill(creature);
    default:
      return;
  }
}

CreatureRef Runtime::findCreatureToEdit(const Trigger& trigger, const QD_ActionData& action) const {
  return ResolveCreatureBySource(trigger, action.editCreatureSource,
                                 action.editCreatureVariableScope, action.editCreatureVariableId,
                                 action.editCreatureMapCreatureId);
}

void Runtime::ExecuteEditCreatureEditPropertiesAction(const Trigger& trigger,
                                                      const Action& action) {
  const auto& snapshot = action->editCreaturePropertiesSnapshot;
  if (!snapshot.HasAnyConfigured())
    return warn("EditCreature EditProperties skipped: snapshot is empty.");
  const CreatureRef creature = findCreatureToEdit(trigger, *action);
  if (!creature) return warn("EditCreature EditProperties skipped: creature not found.");
  // Comes before the snapshot is applied, so a hero is left entirely unchanged.
  if (engine::is<Character>(creature))  // a hero's level is earned by experience
    return warn("EditCreature EditProperties skipped: creature is a hero.");
  using Overrides = QD_CreatureScenarioPropertiesSnapshotUtility;
  Overrides::ApplyToSpawnedCreature(&creature->object(), snapshot);
  // Loot is applied in a separate step, as it goes to a Mob and not to creatures in general. A
  // snapshot without loot skips this step.
  const auto mob = creature->object().getInChildren<Mob>(Inactive::Include);
  if (mob && snapshot.hasLoot()) Overrides::ApplyLootToMobAtRuntime(mob, snapshot);
}
