/*
 * Holds GameManager functions on messages, money, crystals and progress, each of which consists of
 * one UNBUILT call; those that return a bool, a string or a routine pass on what it yields.
 */
#include "game/dungeon/game_manager.h"

#include "engine/core/unbuilt.h"

void GameManager::ShowMessage(const std::string& message, engine::Ref<engine::Sound> sound,
                              float delay) {
  UNBUILT();
}

void GameManager::ShowMessage(const std::string& message, MessageAnimations animation,
                              engine::Colour targetColor, engine::Ref<engine::Sound> sound,
                              float delay, int fontSize) {
  UNBUILT();
}

void GameManager::DismissMessage(float delay) { UNBUILT(); }

void GameManager::ScheduleMessageHide(float delay) { UNBUILT(); }

void GameManager::KillMessageTweens() { UNBUILT(); }

bool GameManager::IsMessageDisplayed() { return UNBUILT(); }

std::string GameManager::FormatRichMessageText(const std::string& message, int fontSize) {
  return UNBUILT();
}

void GameManager::ShowMessageFunction(const std::string& message,
                                      engine::Ref<engine::Sound> sound) {
  UNBUILT();
}

void GameManager::ShowMessageColor(const std::string& message, engine::Colour colour,
                                   engine::Ref<engine::Sound> sound) {
  UNBUILT();
}

void GameManager::ShowMessageStatic(const std::string& message, const std::string& colour,
                                    float size) {
  UNBUILT();
}

void GameManager::ShowHelloMessage() { UNBUILT(); }

void GameManager::HelloWorldClose() { UNBUILT(); }

void GameManager::StartInv1() { UNBUILT(); }

void GameManager::StartInv2() { UNBUILT(); }

void GameManager::AddMoney(int count, bool useMod, bool fromCloud, bool ignoreStatistics) {
  UNBUILT();
}

void GameManager::AddCrystall(int count, bool fromCloud, bool ignoreStatistics) { UNBUILT(); }

void GameManager::ShowGoldAndGems(bool show) { UNBUILT(); }

void GameManager::ForceUpdateGoldAndGems() { UNBUILT(); }

void GameManager::ClearProgressUI() { UNBUILT(); }

void GameManager::ClearProgressIncrement(int value) { UNBUILT(); }

engine::Routine GameManager::ClearProgressIncrementCoroutine(int value) { return UNBUILT(); }

void GameManager::ClearProgressFunction(engine::Ref<Character> player, int value) { UNBUILT(); }
