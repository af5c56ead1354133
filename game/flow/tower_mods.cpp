/*
 * Lists the members of the tower modifiers, of their database and of the component that displays
 * them in the ASSET and COMPONENT macros, and defines their functions. The body of each function
 * is a single UNBUILT() call, so no state passes between them here.
 */
#include "game/flow/tower_mods.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

// The names in these lists have to match the members of the classes, so a renamed member must be
// changed here too.
ASSET(TowerMod, modType, modIcon, modScoreValue, defaultAvailable, incompatibleMods, debugState)
ASSET(TowerModsDB, towerMods)
COMPONENT(TowerGame_ModsManager, modifiersList, pauseText, deathText, pauseModsRoot, deathModsRoot,
          modPrefab, UpdateUI_Pause, ClearDeathScreen)

engine::Ref<TowerModsDB> TowerModsDB::_instance;

bool TowerMod::isActive(ModTypes type) { return UNBUILT(); }

bool TowerMod::isActive(bool temp) const { return UNBUILT(); }

bool TowerMod::IsBuyed() const { return UNBUILT(); }

bool TowerMod::IsOpened() const { return UNBUILT(); }

bool TowerMod::CanBuy() const { return UNBUILT(); }

void TowerMod::Buy() { UNBUILT(); }

void TowerMod::ChangeStateTemp(bool newState, bool& needListRefresh) { UNBUILT(); }

engine::Ref<TowerModsDB> TowerModsDB::Instance() { return UNBUILT(); }

void TowerModsDB::Load() { UNBUILT(); }

engine::Ref<TowerMod> TowerModsDB::GetTowerMod(TowerMod::ModTypes type) const { return UNBUILT(); }

void TowerGame_ModsManager::started() { UNBUILT(); }

void TowerGame_ModsManager::RefreshList() { UNBUILT(); }

void TowerGame_ModsManager::UpdateUI(engine::Ref<engine::SceneObject> root,
                                     engine::Ref<engine::Label> text) {
  UNBUILT();
}

void TowerGame_ModsManager::UpdateUI_Pause() { UNBUILT(); }

void TowerGame_ModsManager::ClearDeathScreen() { UNBUILT(); }

int TowerGame_ModsManager::GetModifiersBonus() const { return UNBUILT(); }
