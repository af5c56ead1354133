/*
 * Two aids are covered: a compass that colours loose walls while either hero carries one, and
 * components that let chosen children survive the destruction of their parent.
 */
#include "game/dungeon/furnishing/object_aids.h"

#include "tests/dungeon/cellar.h"

using ObjectAids = Cellar;

TEST_F(ObjectAids, aCompassShowsLooseWallsWhileOneOfTwoCarriesIt) {
  const auto compass = engine::as<SO_ItemTrash>(item("compass"));
  const auto partner = put<Character>("CharacterWarrior", {2, 1});
  run.Player_Add(partner);
  const auto before = put<HiddenObjectAltSprite>("DestrWall_Ruins");
  pass(0.1);
  partner->EquipArtifact(compass);
  // This wall appears after the compass was equipped, so it must find out by itself that one is
  // carried.
  const auto after = put<HiddenObjectAltSprite>("DestrWall_Catacombs", {12, 10});
  pass(0.1);
  // Putting away one of two compasses must not end the effect.
  warrior->EquipArtifact(compass);
  warrior->UnequipArtifact(compass);
  for (const auto& look : {before, after})
    EXPECT_EQ(look->get<engine::Sprite>()->colour, look->customColor);
  partner->UnequipArtifact(compass);
  for (const auto& look : {before, after})
    EXPECT_EQ(look->get<engine::Sprite>()->colour, engine::Colour());
}

TEST_F(ObjectAids, detachedChildrenOutliveTheirParent) {
  const auto barrel = engine::spawn(model("Barrel"), {{10, 10}});
  const auto shadow = barrel->child("_shadow"), body = barrel->child("body");
  const auto loose = engine::createObject("loose");
  loose->setParent(barrel);
  loose->add<DetachOnSpawn>();
  // Only listed objects are released; the body is not listed and goes with the barrel.
  barrel->add<DetachBeforeDestroy>().objects = {shadow};
  pass(0.1);
  engine::destroy(barrel);
  pass(0.1);
  EXPECT_FALSE(body);
  EXPECT_TRUE(loose);
  ASSERT_TRUE(shadow);
  EXPECT_FALSE(shadow->parent());
}
