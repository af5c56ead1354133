#include "game/dungeon/furnishing/object_aids.h"

#include "tests/dungeon/cellar.h"

using ObjectAids = Cellar;

TEST_F(ObjectAids, aCompassShowsLooseWallsWhileItIsCarried) {
  warrior->art_compass = true;
  const auto look = put<HiddenObjectAltSprite>("DestrWall_Catacombs");
  pass(0.1);
  const engine::Colour& colour = look->get<engine::Sprite>()->colour;
  EXPECT_EQ(colour, look->customColor);
  look->ChangeSpriteType(false);
  EXPECT_EQ(colour, engine::Colour());
}

TEST_F(ObjectAids, detachedChildrenOutliveTheirParent) {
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
