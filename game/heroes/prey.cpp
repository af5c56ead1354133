/*
 * Decides whether a monster counts as prey for a hero, first by the creatures saved in the
 * preferences and then, with the right perk, by the current radiant quests.
 */
#include "game/heroes/prey.h"

#include <algorithm>

#include "engine/core/types/enums.h"
#include "game/camp/people/quests.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"

namespace {

bool isHunted(const Mob& monster) {
  if (!QuestManager::Instance) return false;
  const auto quests = QuestManager::Instance->GetRadiantQuestsList();
  // A quest matches by the exact creature or by the name of its class, depending on its type.
  return std::ranges::any_of(quests, [&](const engine::Ref<Quest>& quest) {
    return quest && ((quest->QType == QuestTypes::KILLING_MONSTERS &&
                      quest->conditionString == monster.creatureID) ||
                     (quest->QType == QuestTypes::KILLING_MONSTERS_CLASS &&
                      quest->conditionString == engine::enumName(monster.mobClass)));
  });
}

}  // namespace

bool isPrey(const Mob& monster, const Character& hero) {
  const int marks = hero.GetPassiveParam(PerkEffectTypes::perk_hunter_setAsPrey);
  if (hero.charClass != CharacterClasses::HUNTER || marks < 1) return false;
  // The perk's value is the number of saved places: with 2, the keys ending in 0 and 1 are read.
  for (int i = 0; i < marks; ++i)
    if (FileBasedPrefs::GetString(keys::besty_prey_ + std::to_string(i), "") == monster.creatureID)
      return true;
  // Quest targets count only for a hunter with at least one mark, because of the return above.
  return hero.HasPassiveParam(PerkEffectTypes::perk_hunter_preyAllQuests) && isHunted(monster);
}
