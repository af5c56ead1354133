/*
 * Sets up a monster in front of the hero for tests of combat, wiring its controller and collider
 * by hand.
 */
#include "tests/ui/victim.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/heroes/character.h"

engine::Ref<Creature> standBefore(Character& hero, engine::Game& game) {
  const auto object = engine::createObject("victim");
  // Angle 0 turns the hero towards +x, where the victim is placed one unit away.
  hero.object().angle(0);
  object->position(engine::Vec2(hero.object().position()) + engine::Vec2{1, 0});
  object->angle(180);
  object->layer = 10;
  object->add<engine::Body>();
  object->add<engine::CircleCollider>().radius(0.28f);
  Creature& victim = object->add<Creature>();
  victim.ctrl = &object->add<Controller>();
  victim.coll = object->get<engine::CircleCollider>();
  victim.faction = c::Factions::Monster;
  victim.hpMax = victim.HP = 1000;
  // Lets the new components take their first steps before the caller strikes.
  game.run(0.1);
  return &victim;
}
