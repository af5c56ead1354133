/*
 * Declares stateless helpers that read the speeds and damage of a trap's parts, compare them with
 * the prefab and write them back. The usual path is ReadValues for the trap, ReadPrefabBaseline
 * for its template, one of the matching methods, and then an Apply method. In both sets of values
 * the source count decides whether the other fields mean anything: with 0 sources they hold
 * defaults.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/types/values.h"
#include "game/foundation/constants.h"

class TrapSpikesTrigger;

// Animation and rotation speed of a trap's parts. If parts differ, the first value is used.
struct QD_TrapAnimationEditorUtility {
  using Root = engine::Ref<engine::SceneObject>;

  // Playback and rotation are kept apart, each with its own value, flag and count, as a trap may
  // have parts of one kind and not of the other.
  struct TrapAnimationSpeedValues {
    // The default of 0 is seen if a prefab could not be loaded; ReadValues itself begins with 1.
    float playbackSpeed = 0;
    bool hasMixedPlaybackSpeed = false;
    int playbackSourceCount = 0;
    float rotationSpeed = 0;
    bool hasMixedRotationSpeed = false;
    int rotationSourceCount = 0;
  };

  static bool HasEditableTrapAnimationSpeed(const Root& root);
  static bool HasEditableTrapRotationSpeed(const Root& root);
  static bool HasAnyEditableTrapMotion(const Root& root);
  static int CountPlaybackSources(const Root& root);
  static int CountRotationSources(const Root& root);
  // Whether the spike controls the animator above it with its own speed.
  static bool UsesSpikeAnimatorSpeed(const TrapSpikesTrigger& spike);

  static TrapAnimationSpeedValues ReadValues(const Root& root);
  static float ReadLegacyAnimationSpeed(const engine::Ref<engine::ClipPlayer>& animation);
  // Returns default values, with counts of 0, if the prefab cannot be loaded.
  static TrapAnimationSpeedValues ReadPrefabBaseline(const std::string& path);
  static bool PlaybackSpeedMatchesBaseline(const TrapAnimationSpeedValues& current,
                                           const TrapAnimationSpeedValues& baseline);
  static bool RotationSpeedMatchesBaseline(const TrapAnimationSpeedValues& current,
                                           const TrapAnimationSpeedValues& baseline);

  static void ApplyPlaybackSpeed(const Root& root, float speed);
  // Does nothing for an empty reference, just as ReadLegacyAnimationSpeed then returns 1.
  static void ApplyLegacyAnimationSpeed(const engine::Ref<engine::ClipPlayer>& animation,
                                        float speed);
  static void ApplyRotationSpeed(const Root& root, float speed);
  static void ApplyMapSaveData(const Root& root, bool animationSpeedConfigured,
                               float animationSpeed, bool rotationSpeedConfigured,
                               float rotationSpeed);
};

// Damage done by a trap's parts.
struct QD_TrapDamageEditorUtility {
  using Root = engine::Ref<engine::SceneObject>;
  using DamageTypes = c::DamageTypes;

  struct TrapDamageValues {
    float damage = 0;
    // Describes a real type only if sourceCount is above 0.
    DamageTypes damageType = DamageTypes::Phys_slash;
    bool hasMixedDamage = false;
    bool hasMixedDamageType = false;
    int sourceCount = 0;
  };

  static const std::vector<DamageTypes>& EditableDamageTypes();  // all except `_none`
  static bool HasSpikeTriggers(const Root& root);
  static bool HasContinuousDamage(const Root& root);
  static bool HasEditableTrapDamage(const Root& root);

  static TrapDamageValues ReadValues(const Root& root);
  static TrapDamageValues ReadPrefabBaseline(const std::string& path);
  static bool ValuesMatchBaseline(const TrapDamageValues& current,
                                  const TrapDamageValues& baseline);
  static void ApplyValues(const Root& root, float damage, DamageTypes damageType);
  // Leaves the trap unchanged unless it is configured. The type arrives as the enum's number and
  // is limited to 0 to 8.
  static void ApplyMapSaveData(const Root& root, bool configured, float damage, int damageTypeInt);

  static const std::vector<std::string>& GetDamageTypeDropdownLabels();
  // Types that are not in the list give 0.
  static int DamageTypeToDropdownIndex(DamageTypes damageType);
  static DamageTypes DamageTypeFromDropdownIndex(int index);
};
