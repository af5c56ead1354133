#pragma once

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "game/foundation/asset_holder.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "tests/input/table.h"

// Heroes in an open place, controlled only by input events.
class Duel : public Table {
 protected:
  AssetsContainerManager& assets = service<AssetsContainerManager>();

  explicit Duel(Device device = Device::PC, double frameSeconds = 0.02)
      : Table(device, frameSeconds) {
    if (isAmongFriends) return;
    run.started();
    run.veterans = 1;
    frames(10);  // presses are ignored for some time after a change of the screen
  }

  engine::Ref<PlayerController> enter(const char* name, engine::Vec2 at = {}, int player = 0) {
    const auto model = engine::resources::find<engine::SceneObject>(std::string("Heroes/") + name);
    const auto hero = CustomNetwork::Instantiate(model, at);
    const auto controller = hero->get<PlayerController>();
    controller->SetPlayerID(player);
    run.Player_Add(hero->get<Character>());
    frames(2);
    return controller;
  }

  // Removes the hero and the target before the next case.
  void leave(engine::Ref<PlayerController> hero, engine::Ref<Mob> target = {}) {
    run.playerList.clear();
    destroy(engine::Ref(&hero->object()));
    if (target) destroy(engine::Ref(&target->object()));
    frames(2);
  }

  engine::Ref<Mob> dummy(engine::Vec2 at) {
    const auto object = engine::createObject("dummy");
    object->position(at);
    object->layer = engine::layers::number("Mobs");
    object->add<engine::Body>().kind(engine::Body::Kind::Static);
    object->add<engine::CircleCollider>().radius(0.3f);
    object->add<AIController>()._enableAI = false;
    Mob& mob = object->add<Mob>();
    mob.faction = c::Factions::Monster;
    mob.hpMax = 10000;
    mob.ArmorType = c::ArmorTypes::None;
    frames(2);
    mob.HP = mob.hpMax = 10000;
    return &mob;
  }

  engine::Ref<engine::SceneObject> wall(engine::Vec2 at, engine::Vec2 size) {
    const auto object = engine::createObject("wall");
    object->position(at);
    object->layer = engine::layers::number("Walls");
    object->add<engine::BoxCollider>().size(size);
    return object;
  }

  static engine::Vec2 place(const engine::Ref<PlayerController>& c) {
    return c->object().position();
  }
};
