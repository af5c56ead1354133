#include "game/sandbox/stand_ins.h"

#include "engine/animation/animator.h"
#include "engine/audio/sound.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/type.h"
#include "engine/input/devices.h"
#include "engine/physics/body.h"
#include "engine/physics/path.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature.h"
#include "game/dungeon/game_manager.h"
#include "game/foundation/asset_holder.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/ui/inventory_manager.h"

COMPONENT(SandboxHero, speed, blows, AttackEvent)
COMPONENT(SandboxWalker, places)
COMPONENT(SandboxPit, prey, damage, pause)
COMPONENT(SandboxWardrobe, things, pause)

using engine::Vec2;

void SandboxHero::physicsStep() {
  const engine::input::Player& player = engine::input::player(0);
  Vec2 way{player.axis("MoveHorizontal"), player.axis("MoveVertical")};
  if (way.length() > 1) way = way.unit();
  get<engine::Body>()->velocity(way * speed);
  get<engine::Animator>()->set("Move", way != Vec2{});
  get<engine::Animator>()->set("moveAnimSpeed", way.length());
}

void SandboxHero::frame() {
  if (engine::time::scale() == 0) return;
  if (Vec2 to = aim(); to != Vec2{}) object().angle(to.angle());
  if (engine::input::player(0).pressed("AttackMain")) get<engine::Animator>()->trigger("Attack");
}

// With the mouse towards the pointer, else where it walks.
Vec2 SandboxHero::aim() {
  const engine::input::Player& player = engine::input::player(0);
  auto camera = engine::CameraView::main();
  if (player.lastDevice() == engine::input::Device::Mouse && camera)
    return camera->toWorld(engine::input::mouse()) - Vec2(object().position());
  return {player.axis("MoveHorizontal"), player.axis("MoveVertical")};
}

void SandboxHero::AttackEvent(float) {
  ++blowsLanded;
  if (const auto assets = AssetsContainerManager::Instance())
    assets->pool_fx_sparksOnHitWall.Spawn(this, object().pointToWorld({0.7f, 0}), object().angle(),
                                          0.6f);
  if (!blows.empty()) get<engine::SoundSource>()->playOnce(engine::looksRandom().pick(blows));
}

void SandboxWalker::started() { get<engine::PathAgent>()->destination(places.at(0)); }

void SandboxWalker::frame() {
  auto agent = get<engine::PathAgent>();
  get<engine::Animator>()->set("Move", agent->velocity().length() > 0.1f);
  if (!agent->reachedEnd()) return;
  next_ = (next_ + 1) % places.size();
  agent->destination(places[next_]);
}

void SandboxPit::started() { start(feed()); }

engine::Routine SandboxPit::feed() {
  for (std::size_t i = 0;; ++i) {
    const float turned = object().angle() + 70 * float(i);  // so that the corpses lie about
    auto body = engine::spawn(prey.at(i % prey.size()), {object().position(), turned});
    auto victim = body->get<Creature>();
    do {
      co_await engine::seconds(pause);
      victim->SetDamage(damage, {.notPlayerDamage = true});
    } while (victim && victim->alive);
    if (body) body->setActive(false);
  }
}

void SandboxWardrobe::started() { start(dress()); }

engine::Routine SandboxWardrobe::dress() {
  co_await engine::nextFrame();  // the hero has started by then
  const auto bag = GameManager::Instance->Inventory;
  do {
    for (const auto& thing : things) {
      bag->SetCharacter(get<Character>());
      bag->EquipItem(thing);
      get<Character>()->inventory.clear();
      if (pause > 0) co_await engine::seconds(pause);
    }
  } while (pause > 0);
}
