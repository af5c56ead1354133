#include "game/dungeon/traps/dying_fire.h"

#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/net/protocol/floor_events.h"

COMPONENT(DyingFire)

using engine::Ref;
using engine::SceneObject;

void DyingFire::burn(SceneObject& fire, float seconds) {
  fire.add<DyingFire>().end_ = engine::time::nowSeconds() + seconds;
  engine::destroy(Ref(&fire), seconds);
}

float DyingFire::timeLeft() const {
  return std::max(float(end_ - engine::time::nowSeconds()), 0.f);
}

void DyingFire::burnForAll(SceneObject& fire, float seconds) {
  burn(fire, seconds);
  if (!engine::net::connected()) return;
  Event_BurningGround event(net::GlobalTargets::Others);
  fire.get<DyingFire>()->writeTo(event);
  event.Send();
}

void DyingFire::writeTo(Event_BurningGround& event) const {
  const auto fire = get<TrapDamageContinus>();
  event.Fire(object().templateName());
  event.Position(object().position());
  event.Time(timeLeft());
  event.Damage(fire->damage);
  event.Size(object().localScale().x);
  event.Faction(int(fire->faction));
  if (fire->parent) event.Source(fire->parent->get<net::Entity>());
}

void DyingFire::sendTo(int newcomer) {
  for (const Ref<DyingFire>& one : engine::findAll<DyingFire>()) {
    Event_BurningGround event(newcomer);
    one->writeTo(event);
    event.Send();
  }
}

void DyingFire::hear(Event_BurningGround& event) {
  const auto model = engine::resources::find<SceneObject>("Traps/" + event.Fire());
  if (!model || !model->get<TrapDamageContinus>()) return;
  // Players who join while it starts are told twice.
  for (const Ref<DyingFire>& one : engine::findAll<DyingFire>())
    if (distance(engine::Vec2(one->object().position()), engine::Vec2(event.Position())) < 0.01f)
      return;
  const auto fire = engine::spawn(model, {event.Position()})->get<TrapDamageContinus>();
  fire->damage = event.Damage();
  fire->faction = c::Factions(event.Faction());
  fire->object().localScale({event.Size(), event.Size()});
  if (const auto source = event.Source()) fire->parent = &source->object();
  burn(fire->object(), event.Time());
}
