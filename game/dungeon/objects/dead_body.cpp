/*
 * Turns the saved record of a fallen hero into the loot of the container on the same object, and
 * reacts when that loot is released. LoadItems finds the record through charIndex, fills the
 * container and subscribes markAsFound to the opening event. That handler notes the hero as found,
 * then leaves the delayed save note and the notice to GameManager.
 */
#include "game/dungeon/objects/dead_body.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/lids.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/persistence/dungeon_saving.h"

COMPONENT(SavingObject_CharacterDeadBody, charIndex)

std::string SavingObject_CharacterDeadBody::key() const {
  return keys::DeadCharacterData_ + std::to_string(charIndex);
}

void SavingObject_CharacterDeadBody::LoadItems() {
  if (!GameManager::Instance || GameManager::isOnPlayersMap()) return;
  DeadCharacterData record;
  // A record that cannot be read leaves the container as it was, since the changes to it start
  // below.
  if (std::string error; !engine::json::load(record, FileBasedPrefs::GetString(key(), ""), &error))
    return;
  Container& container = *get<Container>();
  container.canBeDestroyedByTrap = false;
  container.hp = 999999;
  // Both lists are cleared, so the container holds the hero's things alone and has nothing left to
  // roll from.
  container.droped.clear();
  container.itemsList.clear();
  for (const auto& item : DungeonSaving::GetDeadCharacterDropsList(record)) {
    container.droped.push_back(item->CreateDrop());
    container.droped.back()->get<ItemDrop>()->isPlayerDrop = true;
  }
  object().getInChildren<UO_OpenContainer>()->OnDestroyOrActivateEvent.add(
      this, &SavingObject_CharacterDeadBody::markAsFound);
}

namespace {

// Things are dropped one per frame, so a save before the last one would miss some.
engine::Routine saveOnceLaidDown() {
  constexpr int most = 6;
  // Counts from 0 to 6 inclusive, so it waits seven frames, one more than the six things allowed
  // for.
  for (int frame = 0; frame <= most; ++frame) co_await engine::nextFrame();
  DungeonSaving::noteExchange();
}

}  // namespace

void SavingObject_CharacterDeadBody::markAsFound() {
  DungeonSaving::noteFoundHero(charIndex);
  // Started on GameManager, so the wait does not depend on this object.
  GameManager::Instance->start(saveOnceLaidDown());
  announce(replaceAll(engine::texts::translate("Tips/PopupMessages/DeadChar_loot"), "{[CHARACTER]}",
                      GameManager::charClass(charIndex)));
}

// Runs on GameManager: in the notifications, any other notice, such as that of a victory, would
// cancel one that is still waiting.
void SavingObject_CharacterDeadBody::announce(const std::string& text) {
  constexpr engine::Colour yellow{1, 0.92156863f, 0.015686275f, 1};
  // The text is captured by copy, because the call runs after this function has returned.
  GameManager::Instance->later(text, 1, [=] { show::notice(text, yellow, {}, 3); });
}
