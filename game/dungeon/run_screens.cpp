#include "game/dungeon/game_manager.h"

#include "engine/core/unbuilt.h"

void GameManager::ShowInventory(bool show, int playerID, bool ignoreWarning) { UNBUILT(); }

void GameManager::ShowInventory(int playerID) { UNBUILT(); }

void GameManager::ShowInventory_SelectItem(bool forge) { UNBUILT(); }

void GameManager::DisplaySell(engine::Ref<UO_Shop> shopObject, bool onlyTrade) { UNBUILT(); }

void GameManager::DisplayChestInventory() { UNBUILT(); }

void GameManager::ShowChestScreen(const std::string& chestCustomID, int playerID) { UNBUILT(); }

void GameManager::OpenDoor() { UNBUILT(); }

void GameManager::ShowPauseMenu(bool show) { UNBUILT(); }

void GameManager::ShowPauseMenu(int playerID) { UNBUILT(); }

void GameManager::ShowSettings(bool show) { UNBUILT(); }

void GameManager::ShowHiringScreen(bool show) { UNBUILT(); }

void GameManager::SelectHiringPet(engine::Ref<Creature> pet) { UNBUILT(); }

void GameManager::HiringBuy() { UNBUILT(); }

void GameManager::HiringBuyForGems() { UNBUILT(); }

void GameManager::ShowGetSkillsScreen(engine::Ref<Character> player) { UNBUILT(); }

void GameManager::ShowGetSkillsScreen(const std::vector<engine::Ref<PassiveSkill>>& skills,
                                      const std::vector<int>& skillsLvls,
                                      engine::Ref<Character> player) {
  UNBUILT();
}

void GameManager::ResetPlayerInputSkills(int playerID) { UNBUILT(); }

void GameManager::CantUpgradePerks(engine::Ref<Character> player) { UNBUILT(); }

engine::Routine GameManager::AddAllPerksCoroutine() { return UNBUILT(); }

engine::Routine GameManager::AddAllPerksCoroutine(int count) { return UNBUILT(); }

void GameManager::HelpShow(const std::string& text) { UNBUILT(); }

void GameManager::HelpShowCustom(const std::string& text) { UNBUILT(); }

void GameManager::HelpShow(engine::Ref<engine::Picture> image) { UNBUILT(); }

void GameManager::HelpClose() { UNBUILT(); }

void GameManager::ShowCustomButton() { UNBUILT(); }

void GameManager::HideCustomButton() { UNBUILT(); }

void GameManager::UseCustomButton() { UNBUILT(); }

void GameManager::CheckPetsUiRightButton() { UNBUILT(); }

void GameManager::ChangeLang(int index) { UNBUILT(); }
