#pragma once

#include <string>

#include "game/heroes/forward.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/scenario/model/enums.h"

class QD_ScenarioZone;

// Orders given to a creature by the scenario of a map.

// Chases a hero at any distance. Creatures on the heroes' side follow him.
class AI_Tag_ScenarioMoveToCharacter : public AI_Tag {
 public:
  using TargetModes = QD_SpawnBehaviorCharacterTargetModes;

  float _retargetIntervalSeconds = 0.25f;
  float _fallbackRetargetIntervalSeconds = 0.5f;  // while there is no hero
  TargetModes _targetMode = TargetModes::NearestPlayerCharacter;
  int _playerIndex = 0;  // used by PlayerCharacterByIndex

  void Initialize(engine::Ref<AIController> aiController) override;
  void Configure(TargetModes targetMode, int playerIndex);
  bool ShouldIgnorePursuitDistanceLimit() override;
  void frame() override;

 private:
  engine::Ref<Character> choose() const;  // may be empty
  void bind(const engine::Ref<Character>& hero);

  float _nextRetargetAt = 0;
  engine::Ref<Character> _cachedTarget;
  bool _ownsFollowTargetBinding = false;
};

// Walks to a zone.
class AI_Tag_ScenarioMoveToZone : public AI_Tag {
 public:
  std::string _zoneId;
  float _arriveDistance = 0.5f;
  bool _untilHasTarget = true;  // stops while it has a target
  float _zoneLookupInterval = 0.75f;
  float _deferAggroInterruptSeconds = 0.35f;  // ignores targets for this long after the start

  void Initialize(engine::Ref<AIController> aiController) override;
  void Configure(const std::string& zoneId, float arriveDistance, bool untilHasTarget);
  const std::string& ZoneId() const { return _zoneId; }
  bool ShouldSuppressNoTargetMidRangeFreeze() override;
  bool leadsPastEnemies() override;
  void frame() override;

 private:
  engine::Ref<QD_ScenarioZone> findZone();  // may be empty
  bool isFighting() const;
  // Returns 0 once the monster has arrived.
  float squaredDistanceLeft(const QD_ScenarioZone& zone) const;

  engine::Ref<QD_ScenarioZone> _cachedZone;
  float _nextLookupAt = 0;
  float _aggroInterruptAllowedAfter = 0;
};
