/*
 * Defines the reserved ids under which a trigger can read the details of its event, and the
 * operations that keep those variables in order. In the editor, the ids belonging to the trigger's
 * event type decide which locals exist and which are locked. In the game, values left by another
 * event type are purged, and respawn details are first computed as a snapshot and then copied into
 * the locals. All functions are static and work on the data passed in.
 */
#pragma once

#include <set>
#include <span>
#include <string>
#include <string_view>

#include "game/scenario/model/records.h"
#include "game/scenario/model/value.h"

class Controller;

// Local variables that contain the details of a trigger's event.
struct QD_ScenarioEventContextVars {
  // Each string is both the id of a declared local and the key of its runtime value, so the two
  // sides agree as long as both use these constants. They are plain character pointers: compare
  // them as text, not by address.
  static constexpr const char* EnteredCreature = "event_enteredCreature";
  static constexpr const char* EnteredZoneId = "event_enteredZoneId";
  static constexpr const char* DeadCreature = "event_deadCreature";
  static constexpr const char* KillerCreature = "event_killerCreature";
  static constexpr const char* DestroyedObjectId = "event_destroyedObjectId";
  static constexpr const char* CreatureGroupKey = "event_creatureGroupKey";
  static constexpr const char* ChangedVariableId = "event_changedVariableId";
  static constexpr const char* ChangedVariableScope = "event_changedVariableScope";
  static constexpr const char* OldValue = "event_oldValue";
  static constexpr const char* NewValue = "event_newValue";
  static constexpr const char* TimerId = "event_timerId";
  static constexpr const char* CustomEventName = "event_customEventName";
  static constexpr const char* PanelId = "event_panelId";
  static constexpr const char* ButtonId = "event_buttonId";
  static constexpr const char* ButtonIndex = "event_buttonIndex";
  static constexpr const char* ButtonText = "event_buttonText";
  static constexpr const char* SourceZoneId = "event_sourceZoneId";
  static constexpr const char* SourceObjectId = "event_sourceObjectId";
  // The ids from here down belong to the respawn event and are filled together from one Snapshot.
  static constexpr const char* DeathCount = "event_deathCount";
  static constexpr const char* RespawnCount = "event_respawnCount";
  static constexpr const char* DefeatAfterDeaths = "event_defeatAfterDeaths";
  static constexpr const char* RemainingRespawns = "event_remainingRespawns";
  static constexpr const char* HasInfiniteRespawns = "event_hasInfiniteRespawns";
  static constexpr const char* RespawnLocation = "event_respawnLocation";
};

// Computes the respawn numbers in one place, so that the locals and the trace line cannot
// disagree.
struct QD_CustomMapRulesRespawnEventValues {
  // The values of the event when a hero is revived.
  struct Snapshot {
    int DeathCount = 0;  // including this death
    int RespawnCount = 0;
    // Below 1 means there is no limit.
    int DefeatAfterDeaths = 0;
    // With a limit this is 0 or more, so -1 stays unambiguous.
    int RemainingRespawns = -1;  // -1: unlimited
    // The defaults agree with each other: no limit, -1 remaining and infinite respawns.
    bool HasInfiniteRespawns = true;
    std::string RespawnLocation;
  };

  // The caller must already have counted the current death in `deathCount`, or the remaining
  // respawns come out one too high.
  static Snapshot BuildSnapshot(int deathCount, int respawnCount, int defeatAfterDeaths,
                                QD_MapRespawnLocationMode respawnLocationMode);
  static std::string FormatTraceContext(const Snapshot& snapshot);
};

// Keeps these variables consistent with the trigger's event. Their ids are reserved: triggers
// cannot use them for other variables.
struct QD_ScenarioEventContext {
  using EventTypes = QD_EventData::EventTypes;
  using Ids = std::set<std::string, std::less<>>;

  struct VarDef {
    // Not owned: it must point to text that outlives the definition, such as the constants above.
    const char* Id;
    QD_ScenarioVariable::ValueTypes ValueType;
  };

  // In the editor
  static std::span<const VarDef> GetDefinitionsForEventType(EventTypes eventType);
  // Covers the ids of all event types, not just those of one trigger.
  static bool IsKnownManagedContextVariableId(std::string_view variableId);
  // Returns copies of the ids, so the set does not depend on the definitions afterwards.
  static Ids SnapshotManagedIdsForEventType(EventTypes eventType);
  // Call it after the event type has changed, since it reads the type from the trigger. Repeating
  // it with the same type resets the managed variables again.
  static void SyncLocalVariablesForTrigger(QD_TriggerData& trigger);
  static bool IsEventContextUiLocked(const QD_ScenarioVariable& variable,
                                     const QD_TriggerData& trigger);
  static std::string GetPreferredCreatureVariableIdForTrigger(const QD_TriggerData* trigger);

  // In the game
  static void ApplyPlayerRespawnContextToLocals(
      QD_ScenarioValues& local, const QD_CustomMapRulesRespawnEventValues::Snapshot& snapshot);
  // Removes variables that an earlier event of another type has set.
  static void PurgeStaleManagedRuntimeLocals(QD_ScenarioValues& local,
                                             EventTypes activeEventRuntimeType);
  // `valueType` is the declared type, which can differ from what `value` holds. If no conversion
  // fits, the plain text of the value is returned.
  static std::string FormatValueForContextString(QD_ScenarioVariable::ValueTypes valueType,
                                                 const QD_ScenarioValue& value);
  // `killerSource` can be a creature or its controller.
  static engine::Ref<Creature> TryResolveKillerCreature(
      const engine::Ref<engine::Object>& killerSource);
};
