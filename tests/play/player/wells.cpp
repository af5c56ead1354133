// Player: where to heal when no enemy is near.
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

// Whether it can heal, and has not been used up.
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
  const auto isOpen = [this](const Ref<Altar>& thing) {
    return heals(thing) && !dry_.contains(thing) &&
           engine::PathGrid::Instance->connected(here_,
                                                 Vec2(thing->object().position()) - Vec2{0, 0.65f});
  };
  const auto far = [this](const Ref<Altar>& thing) {
    return distance(here_, Vec2(thing->object().position()));
  };
  // He keeps to the one that he has chosen, or he might turn back and forth between two.
  if (!well_ || !isOpen(well_)) {
    well_ = {};
    for (const Ref<Altar>& thing : engine::findAll<Altar>())
      if (isOpen(thing) && (!well_ || far(thing) < far(well_))) well_ = thing;
  }
  if (!well_) return false;
  if (far(well_) < 1 && ++sips_ > 600 / 6) {
    dry_.insert(well_);  // it doesn't heal him
    sips_ = 0;
  }
  useThere(well_, "drinking from a well");
  return true;
}
