#include "game/net/arrow_net_controller.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/scene/scene_object.h"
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
  if (!instantiateOnAwake) return sharing::attach(object());
  if (net::isHost()) {
    const std::string path = object().name.substr(0, object().name.find(' '));
    Ref<SceneObject> made;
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
    followGleam();
    followDamage();
    state().changed("IsStrong").add(this, [this](int) { followGleam(); });
    state().changed("Damage").add(this, [this](int) { followDamage(); });
  }
  state().changed("Enabled").add(this, [this](int) { object().setActive(state().Enabled()); });
}

// Whoever throws it says how hard it strikes only when it is made already. Spheres come and go, and
// strike in their bearer's game alone.
void ArrowNetController::SimulateOwner() {
  const auto thrown = get<ArrowForTrap>();
  if (!thrown) return;
  state().Enabled(object().isActive());
  state().Damage(thrown->ParentCircleOfSpheresController ? 0 : thrown->damage);
}

void ArrowNetController::followDamage() {
  if (const auto thrown = get<ArrowForTrap>()) thrown->damage = state().Damage();
}

void ArrowNetController::ChangeEnableState(bool enabled) {
  if (isOwner()) state().Enabled(enabled);
}

void ArrowNetController::gleam() {
  gleams_ = true;
  if (isAttached() && isOwner()) state().IsStrong(true);
}

void ArrowNetController::followGleam() {
  if (gleams_ || !state().IsStrong()) return;
  if (const auto arrow = object().getInChildren<ArrowController>()) arrow->addPowerTrail();
}

void ArrowNetController::stayHere() {
  if (isAttached()) state().ArrowTransform.bind({});
}

engine::Routine ArrowNetController::SetParentWithDelay(float delay, Ref<SceneObject> parent) {
  co_await engine::realSeconds(delay);
  const auto arrow = flying();
  constexpr float stuck = 0.8f;  // cells: it may have gone through
  if (!parent || !arrow || (arrow->position() - parent->position()).length() >= stuck) co_return;
  fasten(*arrow);
  arrow->setParent(parent);
}
