// Player: escaping from monsters' holds, fire, charges and slow projectiles.
#include "engine/core/time.h"
#include "engine/physics/body.h"
#include "engine/physics/path.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/monsters/wind_up.h"
#include "tests/play/player/player.h"

using engine::Vec2;

namespace {

// Positive if a part of the hero's body would be inside.
float depthIn(const WindUp::Circle& area, Vec2 place) {
  return area.radius + 0.5f - distance(place, area.nearestCentre(place));
}

// A beetle that only glows is no danger, and can be attacked.
bool threatens(const Mob& foe) {
  const AIController& ai = *foe.get<AIController>();
  return foe.get<WindUp>()->outlastsRoll() &&
         (ai.fireEffect || !ai.HasBehavior(BEHAVIORS::FIRE_ON_DISTANCE));
}

// Slow projectiles can be seen in time and avoided by walking.
bool isSlow(const ArrowController& missile) {
  const float pace = missile.rigid ? missile.rigid->velocity().length() : 0;
  return pace > 0.5f && pace < 9;
}

}  // namespace

// A roll shortens the burning by two seconds.
bool Player::rollFlamesOut() {
  const auto flames = hero_->BuffsGet(DebuffTypes::FireEffect);
  if (!style.isCareful || !flames || flames->timeReal() < 1 || hero_->ST < 8) return false;
  const double now = engine::time::now();
  if (now > burningUntil_) burningSince_ = now;
  burningUntil_ = now + 0.1;
  if (now < burningSince_ + style.reaction || chargingSince_ >= 0) return false;
  hands_.hold(Hands::Deed::Run, false);
  hands_.hold(Hands::Deed::Attack, false);
  hands_.walk(traps_.steer(escapeDirection()));
  roll();
  return true;
}

bool Player::stepOut() {
  std::vector<WindUp::Circle> areas;
  for (const auto& [mob, warning] : warnings_)
    if (engine::time::now() >= warning.answerAt && threatens(*mob))
      areas.push_back(mob->get<WindUp>()->area());
  if (style.hasTactics) {
    for (const auto& missile : engine::findAll<ArrowController>())
      if (isSlow(*missile) && missile->parent != hero_->faction)
        areas.push_back({missile->object().position(), 0.25f, missile->rigid->velocity() * 0.7f});
    // The floor's own traps are left to TrapSense, because some block the only way.
    for (const auto& flame : engine::findAll<TrapDamageContinus>())
      if (!flame->object().getInParents<Creature>() &&
          !flame->object().getInParents<SavingObject>())
        areas.push_back({flame->object().position(), 0.2f});
  }
  const auto depth = [&](Vec2 place) {
    float deepest = -1;
    for (const WindUp::Circle& area : areas) deepest = std::max(deepest, depthIn(area, place));
    return deepest;
  };
  const Vec2 here = hero()->object().position();
  if (depth(here) <= 0) return false;

  const auto isFree = [&](Vec2 place) {
    return engine::PathGrid::Instance->isClear(here, place) &&
           std::ranges::none_of(foes_,
                                [&](const Foe& foe) { return distance(place, foe.at) < 0.7f; });
  };
  Vec2 best;
  for (int i = 0; i < 16; ++i)
    if (const Vec2 step = Vec2::fromAngle(float(i) * 22.5f) * 0.6f;
        isFree(here + step) && depth(here + step) < depth(here + best))
      best = step;
  if (best == Vec2{}) return false;
  doing_ = "stepping out";
  hands_.hold(Hands::Deed::Attack, false);
  hands_.walk(best.unit());
  if (depth(here) > 0.7f && engine::time::now() > rollUntil_ + 0.5) roll();
  return true;
}
