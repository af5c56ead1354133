/*
 * Gives GameManager its shared instance, its registered fields and its engine callbacks. created()
 * publishes the object through Instance, which is how other code, such as the tutorial and the
 * veiled chest, reaches the current run. Until then Instance is empty, so code that may run
 * earlier has to check it. inputType() and QM() keep nothing of their own and pass on what
 * SettingsManager and QuestManager hold at that moment.
 */
#include "game/dungeon/game_manager.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/camp/quests.h"
#include "game/ui/settings_manager.h"

// The names repeat the members exactly, including spellings such as helpTalbe_Image and
// debuff_PertDeafult. Correcting one only here would break the match with the class.
COMPONENT(GameManager, location, locationType, BossArena, BossArenaViewDistanceMod,
          bossArenaMinPosition, bossArenaGridSize, ShowLocationTitle, petsCanTeleport,
          customTitleID, customTitleIDLocalized, customOnClearLocalized, customTitleShowedDelay,
          locationManager, curDungLvl, curBossLvl, _towerModifier, veterans, timeFloorStart, timer,
          WG, playerList, mouseWorldPosition, mobsAI, mobsGo, mobsGoAlt, mobsCount,
          activeAiSwitcher, mobCountText, dropCoins, dropOnThisFloor, chanceGenerate, allItems,
          activeLoot, floorWasCleared, autoClearFloor, ratLairEntranceAmbushFired, StairsArrow,
          BluePortal_Template, sfx_openPortal, ShowLevelClearedSound, screenState, setState,
          stateChangeDelay, pauseMenuDelay, _lockGamepadInput, tempUiLayers, _crystalShop, PauseGO,
          PauseMenuContainer, DefPause, InventoryGO, SettingsGO, TextBox, TextBoxText,
          helpTalbe_Image, ChestScreen, HiringScreen, WarningPopup, WarningConsumable,
          popup_NewUnlocked, canvas_menu, BlackScreen, ButLeave, ButRes, ButtonExitAndSave,
          locationName, locationCleared, rightBar, PetUI, Inventory, InvTabs, CSM, passiveSkillsUI,
          questManagerUI, PIM, curMoney, moneyMod, moneyDefault, curGems, GemsMod, gemsDefault,
          nextMoney, showGems, gemGo, gemsIcon, curMoneyText, moneyModText, moneyModAnim,
          curGemsText, gemsModText, gemsModAnim, coinsCounter, gemsCounter, skillPointsCounter,
          collect_gold_counter, collect_gems_counter, spend_gold_counter, spend_gems_counter,
          HelloWorldGo, messageText, messageAnim, rich_messageText, rich_clearProgress,
          rich_clears_prev, rich_clears_next, clearProgress_bg, clearProgress_fill,
          showCustomTxtButton, CustomTextButton, CustomButtonText, CustomButtonTextTip, deathOnce,
          isCrossReviving, returnToTheFortressMode, autoSaveEnabled, autoSaveEDITOR, deleteKey,
          exitSaveDone, finishGameConfirmed, needShowPerksScreen, _perkShowProcess, hiringPet,
          oldTab, skillsButtonsSize, skillsButtonsAlpha, skillButtonsLoaded, skillsButtonsSizeText,
          skillsButtonsAlphaText, stickSetComplete, useButton, skillsButtons, skillsButtonsIcons,
          defaultSkillScale, defaultSkillAlpha, sensChangeTargetButton, inputGO, UseStairsSFX,
          ShowFloorNameSound, ShowQuestNameSound, sfx_showUI, sfx_OnClearProgress,
          sfx_OnClearProgressNotFull, CAMERA, AttackDebuff, debuff_PoisonDeafult,
          debuff_PertDeafult, deadBodyCounter, BonusChestBuff, doorObj, DarknessTemplate,
          DarknessObject, showFPS, fpsText, updateInterval, accum, frames, timeleft, format,
          ButtonLeave, ButtonLeaveWarning, ButtonRestartDungeon, ButtonResurrect, Ressurect,
          ButtonSaveAndExitWarning, ButtonSaveAndExit, Continue, ClearAllPrefs, HelloWorldClose,
          HiringBuy, HiringBuyForGems, HelpClose, UseCustomButton, StickSettings,
          StickSettingsReset, ButtonsSkillsChange, ShowSettings, ShowHiringScreen, ChangeLang,
          OpenDoor)

engine::Ref<GameManager> GameManager::Instance;

// Defaulted out of line, like the destructor, so the code that sets up and destroys the members is
// generated here, where the includes above are known.
GameManager::GameManager() = default;

GameManager::~GameManager() = default;

void GameManager::created() {
  // Comes first, so that whatever runs from here on can already find the manager. The assignment
  // is unconditional: if another GameManager is created, Instance refers to the newer one.
  Instance = this;
  UNBUILT();
}

void GameManager::started() { UNBUILT(); }

void GameManager::frame() { UNBUILT(); }

void GameManager::physicsStep() { UNBUILT(); }

// Asked anew on each call and not stored, so a change of input device shows at the next call.
GameManager::InputTypes GameManager::inputType() { return SettingsManager::input_type(); }

// Returns the reference as it is now, which may be empty. Callers should ask again when they need
// it and not keep the result.
engine::Ref<QuestManager> GameManager::QM() { return QuestManager::Instance; }

void GameManager::LoadPrefs() { UNBUILT(); }

void GameManager::InitializeMusic() { UNBUILT(); }

void GameManager::UpdateLighting() { UNBUILT(); }

void GameManager::UpdateTranslation() { UNBUILT(); }

void GameManager::InitializeMultiplayer() { UNBUILT(); }

engine::Routine GameManager::InitMultiplayerCoroutine() { return UNBUILT(); }

void GameManager::DestroyAllItems() { UNBUILT(); }

std::string GameManager::GetCurrentFloorName() { return UNBUILT(); }

void GameManager::AddLvl() { UNBUILT(); }

void GameManager::Player_Add(engine::Ref<Character> hero) { UNBUILT(); }

void GameManager::Player_Remove(engine::Ref<Character> hero) { UNBUILT(); }

void GameManager::Players_Normalize() { UNBUILT(); }

engine::Ref<Character> GameManager::Player_Mine(bool useCatch, int playerIndex) {
  return UNBUILT();
}

std::vector<engine::Ref<Character>> GameManager::Player_Local() { return UNBUILT(); }

engine::Ref<Character> GameManager::Player_Net(engine::Ref<engine::SceneObject> entity) {
  return UNBUILT();
}

engine::Ref<Character> GameManager::Player_Server() { return UNBUILT(); }

std::vector<engine::Ref<Character>> GameManager::Players_Alived() { return UNBUILT(); }

std::vector<engine::Ref<Character>> GameManager::Players_Died() { return UNBUILT(); }

std::vector<engine::Ref<Character>> GameManager::Players_Other() { return UNBUILT(); }

engine::Ref<Character> GameManager::Player_Nearest(engine::Vec3 position) { return UNBUILT(); }

bool GameManager::PlayersSplitScreen() { return UNBUILT(); }

int GameManager::PlayersGetPerkValue(PerkEffectTypes kind) { return UNBUILT(); }

void GameManager::RegisterPlayer(engine::Ref<engine::SceneObject> hero) { UNBUILT(); }

void GameManager::CoopActivatePlayer(bool playerOne, bool playerTwo) { UNBUILT(); }

void GameManager::ResetTargets(engine::Ref<engine::SceneObject> target) { UNBUILT(); }

bool GameManager::InBattle(engine::Ref<Creature> creature) { return UNBUILT(); }

void GameManager::CheckNewPlayers() { UNBUILT(); }

// The tutorial's beginBattle() calls this for each squad member that has an AIController, with
// useAI set to true, after switching on the member's own _enableAI.
void GameManager::AddMob(engine::Ref<AIController> ai, bool useAI) { UNBUILT(); }

void GameManager::RemoveMob(engine::Ref<AIController> ai) { UNBUILT(); }

void GameManager::NormalizeMobsList() { UNBUILT(); }

void GameManager::Recalculate_AI_Range() { UNBUILT(); }

void GameManager::ActivateSpawners(bool enable) { UNBUILT(); }

void GameManager::KillThemAll() { UNBUILT(); }
