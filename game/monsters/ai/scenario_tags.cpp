#include "game/monsters/ai/scenario_tags.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/scenario/runtime/zone.h"

COMPONENT(AI_Tag_ScenarioMoveToCharacter, _retargetIntervalSeconds,
          _fallbackRetargetIntervalSeconds, _targetMode, _playerIndex)
COMPONENT(AI_Tag_ScenarioMoveToZone, _zoneId, _arriveDistance, _untilHasTarget, _zoneLookupInterval,
          _deferAggroInterruptSeconds)

using engine::Ref;
using engine::time::nowSeconds;
using ToHero = AI_Tag_ScenarioMoveToCharacter;
using ToZone = AI_Tag_ScenarioMoveToZone;

namespace {

bool obeys(const AI_Tag& tag) {
  const auto& ai = tag._aiController;
  return ai && ai->isActiveAndEnabled() && tag.isEnabled() && ai->_creature && ai->_creature->alive;
}

bool IsValidCharacterTarget(const Ref<Character>& hero) {
  return hero && hero->object().isActiveInHierarchy() && hero->alive && hero->lockAsTarget &&
         !hero->isSleeping;
}

}  // namespace

// --- To a hero ---

void ToHero::Initialize(Ref<AIController> aiController) {
  AI_Tag::Initialize(aiController);
  _beh = BEHAVIORS_INVOKABLE::_DEF;
}

void ToHero::Configure(TargetModes targetMode, int playerIndex) {
  _cachedTarget = {};
  _targetMode = targetMode;
  _playerIndex = std::max(playerIndex, 0);
  _nextRetargetAt = 0;
  _ownsFollowTargetBinding = false;
}

bool ToHero::ShouldIgnorePursuitDistanceLimit() {
  return isActiveAndEnabled() && _aiController && _aiController->isEnabled();
}

void ToHero::frame() {
  if (!obeys(*this)) return;
  if (!IsValidCharacterTarget(_cachedTarget) || nowSeconds() >= _nextRetargetAt) {
    _cachedTarget = choose();
    _nextRetargetAt =
        nowSeconds() + (_cachedTarget ? std::max(0.05f, _retargetIntervalSeconds)
                                      : std::max(0.1f, _fallbackRetargetIntervalSeconds));
  }
  if (_cachedTarget) bind(_cachedTarget);
}

Ref<Character> ToHero::choose() const {
  const auto heroes = GameManager::Instance ? GameManager::Instance->Players_Alived()
                                            : std::vector<Ref<Character>>();
  if (heroes.empty()) return {};
  if (_targetMode == TargetModes::RandomPlayerCharacter) return engine::random().pick(heroes);
  if (_targetMode == TargetModes::PlayerCharacterByIndex)
    return heroes[_playerIndex < int(heroes.size()) ? std::size_t(_playerIndex) : 0];
  return *std::ranges::min_element(heroes, {}, [&](const Ref<Character>& hero) {
    return brain::squaredDistanceTo(*_aiController, hero->object().position());
  });
}

void ToHero::bind(const Ref<Character>& hero) {
  AIController& ai = *_aiController;
  const Ref<engine::SceneObject> object = &hero->object();
  if (ai._creature->faction == hero->faction) {
    ai._target = nullptr;
    ai.followTarget = object;
    _ownsFollowTargetBinding = true;
    return;
  }
  if (std::exchange(_ownsFollowTargetBinding, false) && ai.followTarget == object)
    ai.followTarget = nullptr;
  ai._target = object;
  ai.OnFirstTargetFounded();
}

// --- To a zone ---

void ToZone::Initialize(Ref<AIController> aiController) {
  AI_Tag::Initialize(aiController);
  _beh = BEHAVIORS_INVOKABLE::_DEF;
}

void ToZone::Configure(const std::string& zoneId, float arriveDistance, bool untilHasTarget) {
  _zoneId = zoneId;
  _cachedZone = {};
  _arriveDistance = std::max(0.05f, arriveDistance);
  _untilHasTarget = untilHasTarget;
  _nextLookupAt = 0;
  _aggroInterruptAllowedAfter = nowSeconds() + std::max(0.f, _deferAggroInterruptSeconds);
}

Ref<QD_ScenarioZone> ToZone::findZone() {
  if (_cachedZone && _cachedZone->GetZoneId() == _zoneId) return _cachedZone;
  if (nowSeconds() < _nextLookupAt) return {};
  _nextLookupAt = nowSeconds() + std::max(0.1f, _zoneLookupInterval);
  return _cachedZone = QD_ScenarioZone::FindStableInstanceForZoneId(_zoneId);
}

bool ToZone::isFighting() const {
  return _untilHasTarget && nowSeconds() >= _aggroInterruptAllowedAfter &&
         _aiController->HasTarget();
}

float ToZone::squaredDistanceLeft(const QD_ScenarioZone& zone) const {
  const float way = brain::squaredDistanceTo(*_aiController, zone.GetMarchDestinationWorld());
  return way > _arriveDistance * _arriveDistance ? way : 0;
}

bool ToZone::leadsPastEnemies() {
  if (!obeys(*this) || isFighting()) return false;
  const auto zone = findZone();
  return zone && squaredDistanceLeft(*zone) > 0;
}

void ToZone::frame() {
  if (!leadsPastEnemies()) return;
  _aiController->startPosition = object().position();  // so that it does not return home
  _aiController->MoveMain(_cachedZone->GetMarchDestinationWorld(),
                          squaredDistanceLeft(*_cachedZone), true, false);
}

bool ToZone::ShouldSuppressNoTargetMidRangeFreeze() {
  if (!isActiveAndEnabled() || !obeys(*this) || _zoneId.empty() || isFighting()) return false;
  const auto zone = findZone();
  return !zone || squaredDistanceLeft(*zone) > 0;
}
