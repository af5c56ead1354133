/*
 * Builds the fighters and walls of the arena. A fighter gets its body and collider in place()
 * first, then its creature and controller, and prepare() connects them last.
 */
#include "tests/fight.h"

using engine::LayerMask;
using engine::Ref;
using engine::SceneObject;

Ref<SceneObject> Fight::place(const Fighter& fighter) {
  Ref<SceneObject> object = engine::createObject("fighter");
  object->position(fighter.at);
  object->angle(fighter.angle);
  object->layer = fighter.layer;
  object->add<engine::Body>();
  object->add<engine::CircleCollider>().radius(0.28f);
  return object;
}

void Fight::prepare(Creature& creature, Controller& controller, const Fighter& fighter) {
  creature.faction = fighter.faction;
  creature.ctrl = &controller;
  // Needs the collider that place() has added.
  creature.coll = creature.get<engine::CircleCollider>();
  creature.hpMax = creature.HP = creature.stMax = creature.ST = 100;
  // Includes a fighter's default layer 10, so two default fighters can be each other's targets.
  controller.targets = LayerMask::of({10, 11, 13, 19, 25});
  controller.obstaclesLayer = LayerMask::of({8});
}

Ref<SceneObject> Fight::wall(engine::Vec2 at, engine::Vec2 size) {
  Ref<SceneObject> object = engine::createObject("wall");
  object->position(at);
  // Has to match obstaclesLayer in prepare(), or controllers wouldn't count walls as obstacles.
  object->layer = 8;
  object->tag = "Wall";
  object->add<engine::BoxCollider>().size(size);
  return object;
}
