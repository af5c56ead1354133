// BossAI_H_GiantRat: its lair, and calling rats.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/champions/boss_giant_rat.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/net/custom_network.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::time::nowSeconds;

// --- Its lair ---

bool BossAI_H_GiantRat::IsRatLairLocation() const {
  return GameManager::Instance && GameManager::Instance->location == Locations::subLocMini_ratLair;
}

bool BossAI_H_GiantRat::HasInactiveRoomSpawners() const {
  return std::ranges::any_of(roomSpawners,
                             [](const Ref<Spawner>& den) { return den && !den->isEnabled(); });
}

void BossAI_H_GiantRat::ActivateRoomSpawners(bool on) {
  for (const Ref<Spawner>& den : roomSpawners)
    if (den) den->setEnabled(on);
  spawnersActive = on;
}

// If this returns true, the spawners of the lair have answered the call, and CallRats() summons
// nothing itself.
bool BossAI_H_GiantRat::tryWakeLair() {
  if (!WillActivateRoomSpawnersOnCallRats()) return false;
  ActivateRoomSpawners(true);
  GameManager::Instance->TriggerRatLairEntranceAmbush();
  return true;
}

void BossAI_H_GiantRat::ActivatePendingRatLairContentIfNeeded() { tryWakeLair(); }

// Watches the hero who comes in, then screams. Returns whether its turn is over.
bool BossAI_H_GiantRat::tryOpenFight(float distance, bool isBlocked) {
  // Waits for the leap to end, unless a stun has interrupted it.
  if (ratLairOpeningWaitingForJump && nowSeconds() <= nextJump180) return true;
  // A delay that has already begun keeps running here, unlike when the target leaves the range
  // below.
  if (isBlocked) return false;
  // The distance is squared, so the limit must be too.
  if (distance > ratLairOpeningMaxDistance * ratLairOpeningMaxDistance) {
    ratLairOpeningScreamAt = -1;
    return false;
  }
  // A negative time means that the delay has not begun.
  if (ratLairOpeningScreamAt < 0) ratLairOpeningScreamAt = nowSeconds() + ratLairOpeningDelay;
  if (nowSeconds() >= ratLairOpeningScreamAt) {
    if (!IsTargetBehind()) {
      if (!TriggerCallRats()) return false;
      ratLairOpeningDone = true;
      ratLairOpeningWaitingForJump = false;
      ratLairOpeningScreamAt = -1;
      return true;
    }
    // With the target behind it, it leaps first, and land() makes the call. If the leap is
    // refused, it turns below and tries again next time, since the delay is already over.
    if (TryJump180OpeningAttack(distance)) return ratLairOpeningWaitingForJump = true;
  }
  RotateToTarget(GlobalDirection::Right, 1);
  return true;
}

// --- Its call ---

bool BossAI_H_GiantRat::TriggerCallRats() {
  // Only starts the attack and its cooldown. The rats themselves come from CallRats(). Once the
  // uses of this fight are spent, nothing changes and the caller has to choose something else.
  if (callRatsUsesCount >= callRatsMaxUsesPerFight) return false;
  ++callRatsUsesCount;
  strike(AttackType::CallRats, "CallRats");
  nextCallRats = nowSeconds() + callRatsCooldown;
  return true;
}

// The point found here is only a test and is thrown away. CallRats() searches again at random, so
// it may still find fewer places than it wants.
bool BossAI_H_GiantRat::CanPerformCallRatsAttack() {
  if (WillActivateRoomSpawnersOnCallRats()) return true;
  return ShouldSpawnCallRatsSummons() && summonedRatTemplate && TryGetRandomCallRatsSpawnPoint();
}

// Rats that are still announced by a marker are not in the list yet, so they do not count. With a
// maximum of 6 and 4 in the list, 2 places are free.
int BossAI_H_GiantRat::freePlaces() {
  UpdateList();
  return callRatsMaxSummoned - int(spawned.size());
}

void BossAI_H_GiantRat::CallRats() {
  if (!NetConfirm() || tryWakeLair() || !summonedRatTemplate || !ShouldSpawnCallRatsSummons())
    return;
  const int count = std::min(callRatsCountPerCast, freePlaces());
  if (count <= 0) return;
  std::vector<Vec2> points;
  // Collects the points before starting the routines, so that rats of the same call keep their
  // distance from one another. If no further point is found, fewer rats come.
  while (std::ssize(points) < count) {
    const auto point = TryGetRandomCallRatsSpawnPoint(points);
    if (!point) break;
    points.push_back(*point);
  }
  for (const Vec2 point : points) start(SpawnRatAtPointRoutine(point));
  show::sound(object().position(), callRatsScream_SFX);
  ShakeSceneLong(1.5f);
}

// Tries random points in a ring around the boss. The number of attempts is limited, because in a
// narrow room there may be no suitable point at all, and then the result is empty.
std::optional<Vec2> BossAI_H_GiantRat::TryGetRandomCallRatsSpawnPoint(
    const std::vector<Vec2>& taken) {
  for (int i = 0; i < callRatsSpawnAttempts; ++i) {
    const Vec2 point = Vec2(object().position()) +
                       Vec2::fromAngle(engine::random().range(0.f, 360.f)) *
                           engine::random().range(callRatsSpawnMinRadius, callRatsSpawnMaxRadius);
    const auto isNear = [&](Vec2 other) {
      return engine::distance(point, other) < callRatsSpawnMinSeparation;
    };
    if (!ObstacleToTarget(point, true) && std::ranges::none_of(taken, isNear)) return point;
  }
  return {};
}

// Shows a marker, waits, and then checks everything again, because the boss, the free places and
// the point itself may have changed during the delay.
engine::Routine BossAI_H_GiantRat::SpawnRatAtPointRoutine(Vec2 point) {
  if (ObstacleToTarget(point, true)) co_return;
  Ref<SceneObject> marker;
  if (callRatsWarningEffectTemplate) {
    marker = engine::spawn(callRatsWarningEffectTemplate, {point});
    // Lets disabled() remove the marker if this routine is stopped while it waits.
    callRatsPendingCleanup.push_back(marker);
  }
  show::sound(point, callRatsDig_SFX);
  co_await engine::seconds(engine::random().range(callRatsMinDelay, callRatsMaxDelay));

  std::erase(callRatsPendingCleanup, marker);
  if (marker) engine::destroy(marker);
  if (!isActiveAndEnabled() || !_creature || !_creature->alive) co_return;
  // Another rat may have taken the last place in the meantime, as the count in CallRats() does not
  // include waiting rats.
  if (freePlaces() <= 0 || ObstacleToTarget(point, true)) co_return;
  const Ref<SceneObject> rat = CustomNetwork::Instantiate(summonedRatTemplate, point);
  if (!rat) co_return;
  if (callRatsDugGroundTemplate)
    engine::spawn(callRatsDugGroundTemplate, {point, engine::random().range(0.f, 360.f)});
  show::effect(callRatsDugEffectTemplate, point, 12);
  ConfigureSummonedRat(*rat);
  spawned.push_back(rat);
}

void BossAI_H_GiantRat::ConfigureSummonedRat(SceneObject& rat) {
  // Without a target, the rat turns towards the boss.
  const Vec2 way = (_target ? *_target : object()).position() - rat.position();
  if (way.length() > 0.01f) rat.angle(way.angle());
  const auto mob = rat.get<Mob>();
  mob->lvl = Generation::GetRandomMobLvl(true);
  // Summoned rats are worth nothing, however often the boss calls them.
  mob->mobPrice = mob->XP_price = mob->maxLoot = 0;
  mob->isSummoned = mob->uncheckInGM = true;
  mob->faction = _creature->faction;
  mob->Init();
  if (const auto saving = rat.get<SavingObject>())
    saving->active = false;  // or it would give rewards when restored
  show::sound(rat.position(), callRatsSpawn_SFX);

  const auto run = GameManager::Instance;
  const auto ai = rat.get<AIController>();
  // A rat without an AIController is only recorded in the other list, since all the steps below
  // need one.
  if (!ai) {
    if (run) run->mobsGoAlt.push_back(&rat);
    return;
  }
  // The rat starts with the target of the boss, before it looks around for itself.
  if (_target) ai->_target = _target;
  ai->OverlapTargets(false);
  brain::leaveRun(*ai);
  if (run) run->AddMob(ai, true);
}

// Otherwise, the markers of rats that have not appeared yet would remain.
void BossAI_H_GiantRat::disabled() {
  for (const Ref<SceneObject>& marker : callRatsPendingCleanup)
    if (marker) engine::destroy(marker);
  callRatsPendingCleanup.clear();
  jump180Active = false;  // its routine has been stopped
  BossAI::disabled();
}
