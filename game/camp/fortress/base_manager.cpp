#include "game/camp/fortress/base_manager.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/camp/fortress/base_screen_unlock.h"
#include "game/camp/fortress/building.h"

RECORD(BaseManager::BaseManager_StateObjects, go_HelpScreen, go_ChangelogScreen, go_SettingsScreen,
       go_StoreInvite, go_QuestsScreen, go_BestiaryScreen, go_CommunityScreen,
       go_BackendCloudWarning, go_BackendScreen, go_ExitWarning, go_UnlocksScreen)
COMPONENT(BaseManager)

BaseManager::BaseManager() = default;
BaseManager::~BaseManager() = default;

void BaseManager::created() { Instance = this; }
void BaseManager::started() { UNBUILT(); }
void BaseManager::frame() {}
void BaseManager::enabled() {}
void BaseManager::disabled() {}
void BaseManager::destroyed() {}
void BaseManager::focusChanged(bool hasFocus) {}
void BaseManager::quitting() {}
void BaseManager::ButtBuilding(int index) { UNBUILT(); }
void BaseManager::ButtBuildingAnimation(int index) { UNBUILT(); }
void BaseManager::ButBuy() { UNBUILT(); }
void BaseManager::UpdateBuildStates() { UNBUILT(); }
void BaseManager::InvokeUpdateBuildings() { UNBUILT(); }
void BaseManager::CalculateGuildLvl() { UNBUILT(); }
void BaseManager::UpdateUpgText() { UNBUILT(); }
void BaseManager::UpgText_Change(bool next) { UNBUILT(); }
void BaseManager::GamepadSelectBuilding(int index) { UNBUILT(); }
void BaseManager::Btn_DialogueActivate() { UNBUILT(); }
void BaseManager::DebugBuildingsUpgradeCost() const { UNBUILT(); }
void BaseManager::UpdateMoneyText() { UNBUILT(); }
void BaseManager::UpdateGold() { UNBUILT(); }
void BaseManager::GetCurGold() { UNBUILT(); }
void BaseManager::SetUI(int goldAmount) { UNBUILT(); }
DateTime BaseManager::LoadLastCollectTime() const { return UNBUILT(); }
void BaseManager::SaveLastCollectTime(DateTime time) { UNBUILT(); }
void BaseManager::CancelGoldCollectionAnimations() { UNBUILT(); }
void BaseManager::GemsSpawn(engine::Ref<engine::SceneObject> go, engine::Vec2 position, int times) {
  UNBUILT();
}
void BaseManager::ShowSettings(bool show) { UNBUILT(); }
void BaseManager::ButResetWarning(bool show) { UNBUILT(); }
void BaseManager::ButResetAll() { UNBUILT(); }
void BaseManager::ButtonShowExitWarning() { UNBUILT(); }
void BaseManager::ExitCancel() { UNBUILT(); }
void BaseManager::ExitButton() { UNBUILT(); }
void BaseManager::ButNext() { UNBUILT(); }
void BaseManager::ComunityConfirm(int index) { UNBUILT(); }
void BaseManager::ShowMessage(const std::string& text, engine::Colour colour) { UNBUILT(); }
void BaseManager::UpdateDefGamepad() { UNBUILT(); }
void BaseManager::SaveSelectedObject() { UNBUILT(); }
void BaseManager::LoadSelectedObject() { UNBUILT(); }
void BaseManager::ResetSelectedObject() { UNBUILT(); }
void BaseManager::ShowBestiary(bool show) { UNBUILT(); }
void BaseManager::RecalculateBestiaryButton() { UNBUILT(); }
