// Player: where he goes when he is hurt and nobody is near.
#include "engine/core/types/type.h"
#include "engine/physics/path.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/usables/altars.h"
#include "game/dungeon/usables/services.h"
#include "game/heroes/character.h"
#include "tests/play/player/player.h"

using engine::Ref, engine::Vec2;

namespace {

// And was not emptied before.
bool heals(const Ref<Altar>& thing) {
  const auto ready = thing->object().child("ready");
  if (ready && !ready->isActive()) return false;
  const auto altar = engine::as<UO_Altar>(thing);
  return engine::is<UO_HealMe>(thing) ||
         (altar && altar->effect && altar->effect->buffType == BuffTypes::HP_reg);
}

}  // namespace

bool Player::drinkFromWell() {
  if (!style.isCareful || hero_->HP > hero_->HP_max() * 0.6f) return false;
  Ref<Altar> nearest;
  for (const Ref<Altar>& thing : engine::findAll<Altar>()) {
    const Vec2 at = thing->object().position();
    if (!heals(thing) || dry_.contains(thing) ||
        !engine::PathGrid::Instance->connected(here_, at - Vec2{0, 0.65f}) ||
        (nearest && distance(here_, at) > distance(here_, Vec2(nearest->object().position()))))
      continue;
    nearest = thing;
  }
  if (!nearest) return false;
  if (distance(here_, Vec2(nearest->object().position())) < 1 && ++sips_ > 600 / 6) {
    dry_.insert(nearest);  // it does not want him
    sips_ = 0;
  }
  useThere(nearest, "drinking from a well");
  return true;
}
