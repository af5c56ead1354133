/*
 * A barrel is destroyed, and its ordinary body child goes with it. A child that detached itself on
 * spawning and a shadow released just before the destruction both live on.
 */
#include "game/dungeon/objects/detaching.h"

#include "tests/dungeon/cellar.h"

using Detaching = Cellar;

TEST_F(Detaching, letsChildrenOutliveTheirParent) {
  const auto barrel = engine::spawn(model("Barrel"), {{10, 10}});
  const auto shadow = barrel->child("_shadow"), body = barrel->child("body");
  const auto loose = engine::createObject("loose");
  loose->setParent(barrel);
  loose->add<DetachOnSpawn>();
  barrel->add<DetachBeforeDestroy>().objects = {shadow};
  pass(0.1);
  engine::destroy(barrel);
  pass(0.1);
  EXPECT_FALSE(body);
  EXPECT_TRUE(loose);
  ASSERT_TRUE(shadow);
  EXPECT_FALSE(shadow->parent());
}
