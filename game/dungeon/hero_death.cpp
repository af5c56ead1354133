#include "game/dungeon/game_manager.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/dungeon/dead_character.h"

RECORD(DeadCharacterData, location, endlessDung, floor, equipment, artifacts)

void GameManager::CharacterDeath(engine::Ref<Character> character) { UNBUILT(); }

bool GameManager::TryConsumeLifeCrossAndRevive(engine::Ref<Character> deadCharacter) {
  return UNBUILT();
}

engine::Routine GameManager::RessurectionCoroutine(engine::Ref<Character> character) {
  return UNBUILT();
}

void GameManager::SaveDeadCharacterItems(engine::Ref<Character> character) { UNBUILT(); }

void GameManager::Ressurect() { UNBUILT(); }

void GameManager::ResurrectPlayer() { UNBUILT(); }

void GameManager::ButtonResurrect() { UNBUILT(); }

std::string GameManager::charClass(int index) { return UNBUILT(); }

void GameManager::HealMe(engine::Ref<Character> character) { UNBUILT(); }

void GameManager::HealMe(int value) { UNBUILT(); }

void GameManager::HealIfCan() { UNBUILT(); }

void GameManager::HealMeMana(int value) { UNBUILT(); }
