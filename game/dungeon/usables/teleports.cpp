#include "game/dungeon/usables/teleports.h"

#include <cmath>

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/lists.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"

COMPONENT(UO_ManualTeleport, targetTeleport, forwardOffset, teleportCamera)
COMPONENT(UO_RandomTeleport, portalIndex, particles, forwardOffset, useAlpha, SR, canUse,
          DestroyIfAlone, teleportArrows, autoTeleportCompanions)

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

std::map<UO_RandomTeleport::portalIndexes, UO_RandomTeleport::Portals>
    UO_RandomTeleport::s_remainingInCycle;
std::map<UO_RandomTeleport::portalIndexes, Ref<UO_RandomTeleport>>
    UO_RandomTeleport::s_lastDestination;

namespace {

constexpr engine::Colour drained{0.5f, 0.5f, 0.5f, 0.2f};  // multiplied with its own colour

Vec2 pointBefore(const SceneObject& exit, float cells) {
  return Vec2(exit.position()) + exit.forward() * cells;
}

void forgetDestroyed(UO_RandomTeleport::Portals& portals) {
  std::erase_if(portals, [](const auto& portal) { return !portal; });
}

float distanceToStairs(const SceneObject& thing) {
  float least = engine::infinity;
  for (const auto& stairs : engine::findByTag("Stairs"))
    least = std::min(least, distance(Vec2(stairs->position()), Vec2(thing.position())));
  return least;
}

bool isAtStairs(const UO_RandomTeleport& portal) {
  constexpr float near = 1.6f;
  return distanceToStairs(portal.object()) < near;
}

// On a cleared floor, each hero can open a way to the stairs. No other portals there are blue.
bool leadsToStairs(const UO_RandomTeleport& portal) {
  return portal.portalIndex == UO_RandomTeleport::portalIndexes::Portal_Blue &&
         !GameManager::isOnPlayersMap();
}

}  // namespace

// --- Fixed ways ---

namespace {

// `hero` is passed, because the one who used it may leave the area during the fade.
engine::Routine teleportTo(Ref<Creature> hero, Ref<UO_ManualTeleport> exit, float forwardOffset,
                           bool teleportCamera) {
  if (Fading::Instance) co_await Fading::Instance->FadeToBlack_Simple(1.2f);
  co_await engine::realSeconds(0.1);
  if (hero && exit) hero->object().position(pointBefore(exit->object(), forwardOffset));
  if (teleportCamera && CameraController::Instance)
    CameraController::Instance->HardUpdatePosition();
  if (Fading::Instance) co_await Fading::Instance->FadeToClear(2);
}

}  // namespace

// Runs elsewhere, because a scenario may react by stopping the time or removing the ladder.
void UO_ManualTeleport::OnUse() {
  UO->OverlapTarget();
  engine::Routine way = teleportTo(target(), targetTeleport, forwardOffset, teleportCamera);
  carrying_ = Fading::Instance ? Fading::Instance->start(std::move(way)) : start(std::move(way));
}

// --- Portals ---

void UO_RandomTeleport::Initialize() {
  SR = object().getInChildren<engine::Sprite>();
  canUse = true;
  teleports.clear();
  const auto all = engine::findByTag("Portals");
  for (auto each = all.rbegin(); each != all.rend(); ++each) {
    const auto other = (*each)->get<UO_RandomTeleport>();
    if (!other || other == this || other->portalIndex != portalIndex) continue;
    if (!contains(other->teleports, Ref(this))) other->teleports.push_back(this);
    teleports.push_back(other);
  }
  noteColour();
  if (useAlpha) SR->colour = shown_ = Condition({}) ? charged_ : charged_ * drained;
  // In another player's game, the second portal may not have arrived yet.
  if (teleports.empty() && DestroyIfAlone && engine::net::decides(object()))
    engine::destroy(Ref(&object()));
}

// The colour can be changed by a map's author, and by its scenario at any time.
void UO_RandomTeleport::noteColour() {
  if (SR->colour != shown_) charged_ = SR->colour;
}

void UO_RandomTeleport::RefillCycleQueue() {
  Portals& queue = GetRemainingQueue();
  queue = teleports;
  queue.push_back(this);
  engine::random().shuffle(queue);
  const auto last = s_lastDestination[portalIndex];
  if (queue.size() >= 3 && last && queue[0] == last)
    std::swap(queue[0], queue[std::size_t(engine::random().range(1, int(queue.size())))]);
}

Ref<UO_RandomTeleport> UO_RandomTeleport::GetNextDestinationFromQueue() {
  Portals& queue = GetRemainingQueue();
  const auto isOtherEnd = [here = isAtStairs(*this)](const auto& portal) {
    return isAtStairs(*portal) != here;
  };
  const bool skipsFriends = leadsToStairs(*this) && std::ranges::any_of(teleports, isOtherEnd);
  for (int draw = 0; draw < 100; ++draw) {
    if (queue.empty()) RefillCycleQueue();
    const auto next = queue.front();
    queue.erase(queue.begin());
    if (next && next != this && next->object().isActiveInHierarchy() &&
        (!skipsFriends || isOtherEnd(next)))
      return s_lastDestination[portalIndex] = next;
  }
  return {};
}

bool UO_RandomTeleport::leadsBack() const { return leadsToStairs(*this) && isAtStairs(*this); }

bool UO_RandomTeleport::standsBetweenStairsAnd(const Creature& hero) const {
  constexpr float margin = 0.15f;  // heroes arrive almost at the portal's own place
  return distanceToStairs(hero.object()) > distanceToStairs(object()) + margin;
}

void UO_RandomTeleport::OnUse() {
  UO->OverlapTarget();
  forgetDestroyed(teleports);
  const auto traveller = target();
  const auto destination = traveller ? GetNextDestinationFromQueue() : nullptr;
  if (!destination) return;
  const auto controller = traveller->ctrl;
  if (controller && controller->anim) controller->anim->trigger("Reset");
  // At the same height, the portal may be drawn over the hero. Positions are sent to friends in
  // steps of 0.05 cells.
  constexpr Vec2 inFront{0, -0.1f};
  traveller->object().position(pointBefore(destination->object(), forwardOffset) + inFront);
  if (engine::is<Character>(traveller) && destination->autoTeleportCompanions &&
      GameManager::Instance->petsCanTeleport)
    controller->SetSpawnedMobsPositions(false, false);
  destination->ResetTeleport();
  show::effect(particles, traveller->object().position(), 3);
  ResetTeleport();
}

void UO_RandomTeleport::ResetTeleport() {
  stopAllRoutines();
  start(Activation());
}

engine::Routine UO_RandomTeleport::Activation() {
  canUse = !useAlpha;
  if (canUse) co_return;
  noteColour();
  SR->colour = shown_ = charged_ * drained;
  while (SR->colour.a < 0.7f * charged_.a) {
    co_await engine::nextGameFrame();
    constexpr float keptInSecond = 0.914f;  // share of the missing colour
    noteColour();
    const float share = 1 - std::pow(keptInSecond, engine::time::delta());
    SR->colour = shown_ = lerp(SR->colour, charged_, share);
  }
  canUse = true;
}

void UO_RandomTeleport::OnEnter(Ref<SceneObject> thing) {
  if (!teleportArrows) return;
  const auto projectile = thing->get<ArrowController>();
  const auto body = thing->get<engine::Body>();
  forgetDestroyed(teleports);
  if (teleports.empty() || !projectile || !body || body->velocity() == Vec2()) return;
  const bool meetsItsFace = dot(thing->forward(), object().forward()) < Vec2::fromAngle(140).x;
  if (!meetsItsFace) return;
  const SceneObject& exit = engine::random().pick(teleports)->object();
  thing->position(exit.position());
  thing->angle(exit.angle());
  body->velocity(exit.forward() * 12 * projectile->speedMod);
  projectile->start(TeleportArrowDelay(projectile));
}

engine::Routine UO_RandomTeleport::TeleportArrowDelay(Ref<ArrowController> projectile) {
  projectile->dmg /= 2;
  projectile->damageStruct = projectile->damageStruct * 0.5f;  // used for the hit itself
  co_await engine::nextPhysicsStep();
  projectile->parent = c::Factions::_NoFaction;
}
