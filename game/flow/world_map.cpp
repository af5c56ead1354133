#include "game/flow/world_map.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(WorldManager, CameraPrefab, skipIfCatacombsOnly, locationsList, locationIndex,
          worldMap_Tabs, worldBackground, worldMap_default, worldMap_withTower,
          worldMap_towerOffset, worldMap_scrollContent, hideLocationsButton, locationsButtonsRoot,
          deadCharPrefab, showLocations, btn_Back, btn_Next, btn_Continue, TutorialWarning,
          TutButton, CoopButton, locationsCounter, bestiaryButton1, worldButtons, Icon,
          locationTitle, locationDesc, locationPrice, Icon2, locationTitle2, maxCoins, maxGems,
          TowerManager, Tutorial, DialogueSystem, VerticalMap, scrollView_locationDescription,
          sfx_selectLocation, sfx_nextCharacters, sfx_startGame, sfx_openTower, sfx_closeTower,
          but_rating, leadsGO, ButtonLocation, GamepadSelectLocation, ButStartGame, ButContinue,
          ButtonStartDeep, ButBack, ShowBestiary, ToggleHideLocations, ShowLocationRating,
          LoadScoreGP, HideLocationRation, StartObisidianTower, HideObsidianTower,
          ButtonShowTutWarning, ButtonSkipTutorial, ButtonStartTutorial)

engine::Ref<WorldManager> WorldManager::Instance;

WorldManager::WorldManager() = default;

WorldManager::~WorldManager() = default;

void WorldManager::created() { Instance = this; }

void WorldManager::started() { UNBUILT(); }

void WorldManager::frame() { UNBUILT(); }

void WorldManager::ButtonLocation(int index) { UNBUILT(); }

void WorldManager::GamepadShowLocation(int index) { UNBUILT(); }

void WorldManager::UpdateGamepadSettings() { UNBUILT(); }

void WorldManager::GamepadSelectLocation(float yPos) { UNBUILT(); }

void WorldManager::ButStartGame() { UNBUILT(); }

void WorldManager::ButContinue() { UNBUILT(); }

void WorldManager::ButtonStartDeep(int floor) { UNBUILT(); }

void WorldManager::StartLocation(int index, bool endless, int floor) { UNBUILT(); }

void WorldManager::ButBack() { UNBUILT(); }

void WorldManager::ShowBestiary(bool show) { UNBUILT(); }

void WorldManager::ToggleHideLocations() { UNBUILT(); }

void WorldManager::ShowLocationRating() { UNBUILT(); }

void WorldManager::LoadScoreGP() { UNBUILT(); }

void WorldManager::HideLocationRation() { UNBUILT(); }

void WorldManager::StartObisidianTower() { UNBUILT(); }

void WorldManager::HideObsidianTower() { UNBUILT(); }

void WorldManager::ButtonShowTutWarning() { UNBUILT(); }

void WorldManager::ButtonSkipTutorial() { UNBUILT(); }

void WorldManager::ButtonStartTutorial() { UNBUILT(); }

void WorldManager::UpdateMoney() { UNBUILT(); }

void WorldManager::UpdateTranslation() { UNBUILT(); }

void WorldManager::LoadCharacters(int curChar) { UNBUILT(); }

void WorldManager::LoadDeadCharacters() { UNBUILT(); }

void WorldManager::UpdateWorld() { UNBUILT(); }

void WorldManager::DrawDetails() { UNBUILT(); }

engine::Ref<LocationsClass> WorldManager::GetLocationsClass(const DeadCharacterData& data) {
  return UNBUILT();
}

void WorldManager::CreateChildImage(engine::Ref<engine::SceneObject> parent,
                                    engine::Ref<engine::Picture> icon) {
  UNBUILT();
}

engine::Routine WorldManager::VerticalLerp(float yPos) { return UNBUILT(); }
