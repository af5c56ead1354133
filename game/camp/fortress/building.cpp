#include "game/camp/fortress/building.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(Building)

void Building::created() { LoadBuildingPrefs(); }
void Building::destroyed() {}
int Building::highestLevel() const { return UNBUILT(1); }
int Building::price() const { return UNBUILT(); }
bool Building::isAffordable() const { return UNBUILT(); }
void Building::LoadBuildingPrefs() { UNBUILT(); }
void Building::SaveBuildingPrefs() { UNBUILT(); }
void Building::LoadBuilding() { UNBUILT(); }
void Building::UpBuilding() { UNBUILT(); }
void Building::TryShowUnlock() { UNBUILT(); }
std::string Building::GetLocalizedTitle() const { return UNBUILT(); }
std::string Building::GetLocalizedDescription() const { return UNBUILT(); }
std::string Building::GetLocalizedUpgrade(int level, const std::string& altUpgradeValue) const {
  return UNBUILT();
}
bool Building::HasAvailableDialogue(bool onlyImportant) const { return UNBUILT(); }
bool Building::hasBuildDialogue() const { return UNBUILT(); }
void Building::UpdateDialogueIcon() { UNBUILT(); }
void Building::StartDialogueBtnAnimation() { UNBUILT(); }
void Building::StopDialogueBtnAnimation() { UNBUILT(); }
void Building::SizeOfIcon() { UNBUILT(); }
void Building::TestLvl_Minus() { UNBUILT(); }
void Building::TestLvl_Plus() { UNBUILT(); }
