/*
 * Reads and changes the speeds and damage of a trap by collecting its parts below a root object.
 * ReadValues merges the parts into one value and a flag for differences, using First, and
 * ReadPrefabBaseline does the same for the trap's prefab. The matching methods compare the two
 * results, which tells a changed trap from one that is still like its prefab. In the other
 * direction, ApplyMapSaveData hands saved numbers to the Apply methods if they are marked as
 * configured, and these limit the numbers before writing them to the parts.
 */
#include "game/maps/placed/trap_values.h"

#include "engine/animation/animator.h"
#include "engine/core/types/enums.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/objects/props.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/maps/placed/approximately.h"
#include "game/monsters/saveable.h"

using engine::Animator;
using engine::ClipPlayer;
using engine::Ref;

using Motion = QD_TrapAnimationEditorUtility;
using Harm = QD_TrapDamageEditorUtility;

namespace {

template <class Part>
std::vector<Ref<Part>> partsOf(const Motion::Root& root) {
  using Inactive = engine::SceneObject::Inactive;
  // An empty root gives an empty list, so the counting, reading and applying methods need no check
  // of their own. Inactive parts are included.
  return root ? root->getAllInChildren<Part>(Inactive::Include) : std::vector<Ref<Part>>();
}

std::vector<Ref<TrapSpikesTrigger>> spikesWithAnimator(const Motion::Root& root) {
  auto spikes = partsOf<TrapSpikesTrigger>(root);
  // Spikes that do not drive an animator are dropped here, so their customSpeed is neither shown
  // nor changed.
  std::erase_if(spikes, [](const auto& spike) { return !Motion::UsesSpikeAnimatorSpeed(*spike); });
  return spikes;
}

// Keeps the first value, and remembers whether others differ.
template <class Value>
struct First {
  // Both are references into the caller's values, so consider writes its result straight there. If
  // no part is considered, the caller's defaults remain.
  Value& value;
  bool& isMixed;
  bool isTaken = false;

  void consider(Value next) {
    // The exchange returns false on the first call only. Later values are compared with the first
    // one, not with their predecessor: 2, 2, 3 leaves 2 and sets the flag, which then stays set.
    if (!std::exchange(isTaken, true))
      value = next;
    else if constexpr (std::is_same_v<Value, float>)
      isMixed |= !approximately(value, next);
    else
      isMixed |= value != next;
  }
};

// Different values of the parts do not count as a change if the template has them as well.
bool matches(int count, float value, bool isMixed, int baseCount, float baseValue, bool baseMixed) {
  // A trap without such parts matches anything, as there is nothing to change. Otherwise the
  // template needs parts as well. With speeds 1 and 2 in both, the first values are 1 and both are
  // mixed, which matches; if the template has 1 and 1, the flags differ and the trap counts as
  // changed.
  return count == 0 || (baseCount > 0 && isMixed == baseMixed && approximately(value, baseValue));
}

}  // namespace

// --- Motion ---

bool Motion::HasEditableTrapAnimationSpeed(const Root& root) {
  return CountPlaybackSources(root) > 0;
}

bool Motion::HasEditableTrapRotationSpeed(const Root& root) {
  return CountRotationSources(root) > 0;
}

bool Motion::HasAnyEditableTrapMotion(const Root& root) {
  return HasEditableTrapAnimationSpeed(root) || HasEditableTrapRotationSpeed(root);
}

int Motion::CountPlaybackSources(const Root& root) {
  // A spike that drives an animator counts in addition to that animator, so the number is one of
  // values to edit, not of objects.
  return int(partsOf<ClipPlayer>(root).size() + partsOf<Animator>(root).size() +
             spikesWithAnimator(root).size());
}

int Motion::CountRotationSources(const Root& root) {
  return int(partsOf<AutoRotator>(root).size());
}

bool Motion::UsesSpikeAnimatorSpeed(const TrapSpikesTrigger& spike) {
  // The spike's own reference is not enough: an animator must also be found by searching upwards,
  // because ApplyPlaybackSpeed writes to that one.
  return spike.animator && spike.object().getInParents<Animator>();
}

Motion::TrapAnimationSpeedValues Motion::ReadValues(const Root& root) {
  // Starts at 1, the normal speed, which remains if there is no source. The counts let callers
  // tell this from a speed of 1 that was really read.
  TrapAnimationSpeedValues values{.playbackSpeed = 1,
                                  .playbackSourceCount = CountPlaybackSources(root),
                                  .rotationSourceCount = CountRotationSources(root)};
  // The order of the three loops decides which value is shown if the parts differ: clip players
  // come first, then animators, then spikes.
  First<float> playback{values.playbackSpeed, values.hasMixedPlaybackSpeed};
  for (const auto& player : partsOf<ClipPlayer>(root))
    playback.consider(ReadLegacyAnimationSpeed(player));
  for (const auto& animator : partsOf<Animator>(root)) playback.consider(animator->speed);
  for (const auto& spike : spikesWithAnimator(root)) playback.consider(spike->customSpeed);
  First<float> rotation{values.rotationSpeed, values.hasMixedRotationSpeed};
  for (const auto& rotator : partsOf<AutoRotator>(root)) rotation.consider(rotator->speed);
  return values;
}

float Motion::ReadLegacyAnimationSpeed(const Ref<ClipPlayer>& animation) {
  return animation ? animation->speed : 1;
}

Motion::TrapAnimationSpeedValues Motion::ReadPrefabBaseline(const std::string& path) {
  const auto model = SavingObject::LoadPrefabFromStoredPath(path);
  // Without a prefab the counts are 0, so a trap that has parts does not match this baseline and
  // is treated as changed.
  return model ? ReadValues(model) : TrapAnimationSpeedValues();
}

bool Motion::PlaybackSpeedMatchesBaseline(const TrapAnimationSpeedValues& current,
                                          const TrapAnimationSpeedValues& baseline) {
  return matches(current.playbackSourceCount, current.playbackSpeed, current.hasMixedPlaybackSpeed,
                 baseline.playbackSourceCount, baseline.playbackSpeed,
                 baseline.hasMixedPlaybackSpeed);
}

bool Motion::RotationSpeedMatchesBaseline(const TrapAnimationSpeedValues& current,
                                          const TrapAnimationSpeedValues& baseline) {
  return matches(current.rotationSourceCount, current.rotationSpeed, current.hasMixedRotationSpeed,
                 baseline.rotationSourceCount, baseline.rotationSpeed,
                 baseline.hasMixedRotationSpeed);
}

// Limited, because maps can contain any number, and an animation that repeats a billion times per
// frame would never end.
void Motion::ApplyPlaybackSpeed(const Root& root, float wanted) {
  constexpr float fastest = 1000;
  // Negative speeds are kept down to the same limit: 5000 becomes 1000 and -5000 becomes -1000.
  const float speed = std::clamp(wanted, -fastest, fastest);
  for (const auto& player : partsOf<ClipPlayer>(root)) ApplyLegacyAnimationSpeed(player, speed);
  for (const auto& animator : partsOf<Animator>(root)) animator->speed = speed;
  for (const auto& spike : spikesWithAnimator(root)) {
    // The spike's own speed has to be set along with the animator's, since ReadValues considers
    // both and would report mixed speeds if just one changed.
    spike->customSpeed = speed;
    // Needs no check for null, because spikesWithAnimator has kept only spikes for which this
    // search succeeds. The animator may be above the root, where the loop before does not reach.
    spike->object().getInParents<Animator>()->speed = speed;
  }
}

void Motion::ApplyLegacyAnimationSpeed(const Ref<ClipPlayer>& animation, float speed) {
  if (animation) animation->speed = speed;
}

void Motion::ApplyRotationSpeed(const Root& root, float wanted) {
  constexpr float fastest = 36'000;
  const float speed = std::clamp(wanted, -fastest, fastest);
  for (const auto& rotator : partsOf<AutoRotator>(root)) rotator->speed = speed;
}

void Motion::ApplyMapSaveData(const Root& root, bool animationSpeedConfigured, float animationSpeed,
                              bool rotationSpeedConfigured, float rotationSpeed) {
  // The two speeds are configured separately. One that is not configured leaves its parts with the
  // values of the prefab.
  if (animationSpeedConfigured) ApplyPlaybackSpeed(root, animationSpeed);
  if (rotationSpeedConfigured) ApplyRotationSpeed(root, rotationSpeed);
}

// --- Damage ---

const std::vector<c::DamageTypes>& Harm::EditableDamageTypes() {
  // Built once, on first use, in the order of the enum's table. The positions in this list are the
  // indices of the drop-down, so labels and conversions have to go through it.
  static const auto types = [] {
    std::vector<DamageTypes> all;
    for (const auto& member : engine::enumTable<DamageTypes>().members)
      if (DamageTypes(member.value) != DamageTypes::_none) all.push_back(DamageTypes(member.value));
    return all;
  }();
  return types;
}

bool Harm::HasSpikeTriggers(const Root& root) { return !partsOf<TrapSpikesTrigger>(root).empty(); }

bool Harm::HasContinuousDamage(const Root& root) {
  return !partsOf<TrapDamageContinus>(root).empty();
}

bool Harm::HasEditableTrapDamage(const Root& root) {
  return HasSpikeTriggers(root) || HasContinuousDamage(root);
}

Harm::TrapDamageValues Harm::ReadValues(const Root& root) {
  const auto spikes = partsOf<TrapSpikesTrigger>(root);
  const auto fires = partsOf<TrapDamageContinus>(root);
  TrapDamageValues values{.sourceCount = int(spikes.size() + fires.size())};
  // Spikes and continuous damage share one pair of First objects, so a spike with 10 and a fire
  // with 20 show 10 and are reported as mixed.
  First<float> damage{values.damage, values.hasMixedDamage};
  First<DamageTypes> type{values.damageType, values.hasMixedDamageType};
  for (const auto& spike : spikes) {
    damage.consider(spike->damage);
    type.consider(spike->damageType);
  }
  for (const auto& fire : fires) {
    damage.consider(fire->damage);
    type.consider(fire->_damageType);
  }
  return values;
}

Harm::TrapDamageValues Harm::ReadPrefabBaseline(const std::string& path) {
  const auto model = SavingObject::LoadPrefabFromStoredPath(path);
  return model ? ReadValues(model) : TrapDamageValues();
}

bool Harm::ValuesMatchBaseline(const TrapDamageValues& current, const TrapDamageValues& baseline) {
  return matches(current.sourceCount, current.damage, current.hasMixedDamage, baseline.sourceCount,
                 baseline.damage, baseline.hasMixedDamage) &&
         (current.sourceCount == 0 || (current.damageType == baseline.damageType &&
                                       current.hasMixedDamageType == baseline.hasMixedDamageType));
}

void Harm::ApplyValues(const Root& root, float damage, DamageTypes damageType) {
  // Damage below zero becomes 0, so a trap cannot heal through a negative number.
  const float amount = std::max(damage, 0.f);
  for (const auto& spike : partsOf<TrapSpikesTrigger>(root)) {
    spike->damage = amount;
    spike->damageType = damageType;
  }
  for (const auto& fire : partsOf<TrapDamageContinus>(root)) {
    fire->damage = amount;
    fire->_damageType = damageType;
  }
}

void Harm::ApplyMapSaveData(const Root& root, bool configured, float damage, int damageTypeInt) {
  // The saved number is the value of the enum, not a position in the drop-down. It is limited
  // before the cast: 12 becomes 8 and -3 becomes 0.
  if (configured) ApplyValues(root, damage, DamageTypes(std::clamp(damageTypeInt, 0, 8)));
}

// --- The list of damage types ---

const std::vector<std::string>& Harm::GetDamageTypeDropdownLabels() {
  static const auto labels = [] {
    std::vector<std::string> names;
    for (const DamageTypes type : EditableDamageTypes()) names.push_back(engine::enumName(type));
    return names;
  }();
  return labels;
}

int Harm::DamageTypeToDropdownIndex(DamageTypes damageType) {
  const auto& types = EditableDamageTypes();
  const auto found = std::ranges::find(types, damageType);
  // A type that is not in the list, such as _none, selects the first entry.
  return found == types.end() ? 0 : int(found - types.begin());
}

c::DamageTypes Harm::DamageTypeFromDropdownIndex(int index) {
  // The index is limited as well, so -1, which means no selection in many lists, gives the first
  // type. The list has to hold at least nine types for index 8.
  return EditableDamageTypes()[std::size_t(std::clamp(index, 0, 8))];
}
