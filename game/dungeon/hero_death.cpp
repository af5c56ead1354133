/*
 * Holds the run manager's methods for the death, revival and healing of heroes. The healing
 * methods change HP and ST on the hero directly and do nothing if there is no hero. `HealIfCan`
 * goes through the local heroes and gives a full heal to those whose stats panel has healing
 * active.
 */
#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/controller.h"
#include "game/combat/effect_asset.h"
#include "game/combat/show.h"
#include "game/dungeon/dead_character.h"
#include "game/dungeon/game_manager.h"
#include "game/heroes/character.h"
#include "game/input/player_controller.h"
#include "game/input/player_input_manager.h"
#include "game/ui/character_stats_ui.h"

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

// --- Healing ---

void GameManager::HealMe(engine::Ref<Character> character) {
  // Without a given hero, the player's own is healed.
  const auto hero = character ? character : Player_Mine();
  if (!hero) return;
  // The fraction of HP is dropped before subtracting, so a positive HP never gets too little: at
  // 40.6 of 100 it adds 60.
  hero->AddHP(hero->HP_max() - static_cast<float>(engine::toIntTowardZero(hero->HP)));
  hero->ST = hero->ST_max();
  // The qualified name calls the version in `Creature`, even if `Character` overrides it.
  hero->Creature::RemoveEffect(DebuffTypes::Poison);
  if (hero->ctrl) hero->ctrl->HealPets();
}

void GameManager::HealMe(int value) {
  if (const auto hero = Player_Mine()) hero->Creature::AddHP(static_cast<float>(value));
}

void GameManager::HealIfCan() {
  if (!PIM) return;
  for (const auto& hero : Player_Local()) {
    const auto controller = hero->get<PlayerController>();
    // A hero without a controller counts as player 0.
    const auto player = static_cast<std::size_t>(controller ? controller->playerID() : 0);
    // The size is checked first, because there may be fewer panels than players.
    if (player < PIM->characterStatsUI.size() && PIM->characterStatsUI[player]->IsHealActive())
      HealMe(hero);
  }
}

void GameManager::HealMeMana(int value) {
  const auto hero = Player_Mine();
  if (!hero) return;
  // ST stops at its maximum, but the text shows the whole value: 20 added to 95 of 100 gives 100
  // and shows 20.
  hero->ST = std::min(hero->ST + static_cast<float>(value), hero->ST_max());
  show::text(hero->object().position(), engine::texts::number(value, "F1"), {0, 0, 1, 1});
}
