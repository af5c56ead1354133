#pragma once

#include <string>

#include "game/heroes/forward.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/scenario/model/enums.h"

class QD_ScenarioZone;

// Orders that the scenario of a map gives to a creature.

// Goes after a hero wherever he is; a creature on his side follows him.
class AI_Tag_ScenarioMoveToCharacter : public AI_Tag {
 public:
  using TargetModes = QD_SpawnBehaviorCharacterTargetModes;

  float _retargetIntervalSeconds = 0.25f;
  float _fallbackRetargetIntervalSeconds = 0.5f;  // while there is no hero
  TargetModes _targetMode = TargetModes::NearestPlayerCharacter;
  int _playerIndex = 0;  // for PlayerCharacterByIndex

  void Initialize(engine::Ref<AIController> aiController) override;
  void Configure(TargetModes targetMode, int playerIndex);
  bool ShouldIgnorePursuitDistanceLimit() override;
  void frame() override;

 private:
  engine::Ref<Character> choose() const;  // or none
  void bind(const engine::Ref<Character>& hero);

  float _nextRetargetAt = 0;
  engine::Ref<Character> _cachedTarget;
  bool _ownsFollowTargetBinding = false;
};

// Marches to a zone.
class AI_Tag_ScenarioMoveToZone : public AI_Tag {
 public:
  std::string _zoneId;
  float _arriveDistance = 0.5f;
  bool _untilHasTarget = true;  // a target interrupts the march
  float _zoneLookupInterval = 0.75f;
  float _deferAggroInterruptSeconds = 0.35f;  // at first none does

  void Initialize(engine::Ref<AIController> aiController) override;
  void Configure(const std::string& zoneId, float arriveDistance, bool untilHasTarget);
  const std::string& ZoneId() const { return _zoneId; }
  bool ShouldSuppressNoTargetMidRangeFreeze() override;
  bool leadsPastEnemies() override;
  void frame() override;

 private:
  engine::Ref<QD_ScenarioZone> findZone();  // or none
  bool fights() const;
  float squaredWay(const QD_ScenarioZone& zone) const;  // 0: it has arrived

  engine::Ref<QD_ScenarioZone> _cachedZone;
  float _nextLookupAt = 0;
  float _aggroInterruptAllowedAfter = 0;
};
