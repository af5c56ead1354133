/*
 * Keeps a projectile alike in all connected games. started() attaches the object to the session or
 * has the host replace it with a shared one; Attached() then splits the roles. The owner writes
 * activity, damage, thrower and victim into the shared state, and the other games copy these to
 * their own projectile through callbacks.
 */
#include "game/net/arrow_net_controller.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/combat/projectiles/stuck_arrows.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/net/scene_copies.h"

COMPONENT(ArrowNetController, instantiateOnAwake, customObject)

using engine::Ref;
using engine::SceneObject;

Ref<SceneObject> ArrowNetController::flying() const {
  return customObject ? customObject : Ref<SceneObject>(&object());
}

void ArrowNetController::started() {
  if (!net::connected() || isAttached()) return;
  // With instantiateOnAwake set, only the host makes the shared projectile, and every game
  // destroys its local one below, so no duplicates remain.
  if (!instantiateOnAwake) return sharing::attach(object());
  if (net::isHost()) {
    // The resource name ends at the first space: "Arrow (Clone)" gives "Arrow". A name without a
    // space is used whole.
    const std::string path = object().name.substr(0, object().name.find(' '));
    Ref<SceneObject> made;
    // An exception leaves made null, so it ends in the same warning as a null result.
    try {
      made = sharing::replace(object(), engine::resources::find<SceneObject>(path));
    } catch (const std::exception&) {
    }
    if (!made) engine::log::warning("Resources load waring: " + path);
  }
  engine::destroy(Ref(&object()));
}

void ArrowNetController::Attached() {
  state().ArrowTransform.bind(flying());
  if (isOwner()) {
    state().Enabled(object().isActive());
    state().IsStrong(gleams_);
    SimulateOwner();
  } else {
    // Reads the values once, because they may have been set before the callbacks below were added.
    followPowerTrail();
    followDamage();
    followThrower();
    state().changed("IsStrong").add(this, [this](int) { followPowerTrail(); });
    state().changed("Damage").add(this, [this](int) { followDamage(); });
    state().changed("ThrownBy").add(this, [this](int) { followThrower(); });
    state().changed("StuckIn").add(this, [this](int) { followVictim(); });
  }
  // Added in the owner's game as well, so its object also follows the shared value.
  state().changed("Enabled").add(this, [this](int) { object().setActive(state().Enabled()); });
}

// Sends the damage continuously, because it is only set after the projectile is created. Spheres
// around a creature only do damage in its owner's game.
void ArrowNetController::SimulateOwner() {
  const auto thrown = get<ArrowForTrap>();
  if (!thrown) return;
  state().Enabled(object().isActive());
  state().Damage(thrown->ParentCircleOfSpheresController ? 0 : thrown->damage);
  if (const auto& thrower = thrown->ParentController) state().ThrownBy(thrower->get<net::Entity>());
}

void ArrowNetController::followDamage() {
  if (const auto thrown = get<ArrowForTrap>()) thrown->damage = state().Damage();
}

void ArrowNetController::followThrower() {
  const auto thrown = get<ArrowForTrap>();
  if (const auto thrower = state().ThrownBy(); thrown && thrower)
    thrown->ParentController = thrower->get<Controller>();
}

void ArrowNetController::ChangeEnableState(bool enabled) {
  if (isOwner()) state().Enabled(enabled);
}

void ArrowNetController::showPowerTrail() {
  // Remembered even before the object is attached; Attached() sends it then.
  gleams_ = true;
  if (isAttached() && isOwner()) state().IsStrong(true);
}

void ArrowNetController::followPowerTrail() {
  // A projectile that already gleams must not get a second trail.
  if (gleams_ || !state().IsStrong()) return;
  if (const auto arrow = object().getInChildren<ArrowController>()) arrow->addPowerTrail();
}

void ArrowNetController::stopSendingPlace() {
  if (isAttached()) state().ArrowTransform.bind({});
}

void ArrowNetController::stickIn(const Creature& victim) {
  if (!isAttached() || !isOwner()) return;
  state().StuckIn(victim.get<net::Entity>());
  // From here on each game places the arrow itself in followVictim(), so the owner's positions
  // must no longer move it.
  stopSendingPlace();
}

// Moves the arrow to the victim's body, because the victim may have moved on in this game.
void ArrowNetController::followVictim() {
  const auto shared = state().StuckIn();
  const auto victim = shared ? shared->get<Creature>() : Ref<Creature>();
  const auto arrow = flying();
  // The arrow becomes a child of the victim's first child, so a victim without children can't take
  // it.
  if (!victim || !arrow || victim->object().childCount() == 0) return;
  stopSendingPlace();
  const auto body = victim->get<engine::CircleCollider>();
  const engine::Vec2 middle = victim->object().position();
  const engine::Vec2 away = engine::Vec2(arrow->position()) - middle;
  // Pulls the arrow in only if it is outside the body, keeping its direction: with a radius of
  // 0.4, an arrow 1 cell away ends 0.4 from the middle. This also rules out a zero-length
  // direction.
  if (body && away.length() > body->radius())
    arrow->position(middle + away.unit() * body->radius());
  attachToBody(*arrow);
  arrow->setParent(victim->object().child(0));
}
