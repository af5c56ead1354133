/*
 * Loose walls take on their custom colour while a member of the party carries a compass, whether
 * they were placed before or after it was equipped, and turn plain again when the last one is put
 * away.
 */
#include "game/dungeon/furnishing/hidden_object.h"

#include "tests/dungeon/cellar.h"

using HiddenObject = Cellar;

TEST_F(HiddenObject, aCompassShowsLooseWallsWhileOneOfTwoCarriesIt) {
  const auto compass = engine::as<SO_ItemTrash>(item("compass"));
  const auto partner = put<Character>("CharacterWarrior", {2, 1});
  run.Player_Add(partner);
  const auto before = put<HiddenObjectAltSprite>("DestrWall_Ruins");
  pass(0.1);
  partner->EquipArtifact(compass);
  const auto after = put<HiddenObjectAltSprite>("DestrWall_Catacombs", {12, 10});
  pass(0.1);
  // The warrior's compass comes and goes while the partner keeps his, so the colour must stay.
  warrior->EquipArtifact(compass);
  warrior->UnequipArtifact(compass);
  for (const auto& look : {before, after})
    EXPECT_EQ(look->get<engine::Sprite>()->colour, look->customColor);
  partner->UnequipArtifact(compass);
  for (const auto& look : {before, after})
    EXPECT_EQ(look->get<engine::Sprite>()->colour, engine::Colour());
}
