#include "game/heroes/prey.h"

#include <algorithm>

#include "game/camp/people/quests.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"

namespace {

bool isHunted(const std::string& creatureID) {
  if (!QuestManager::Instance) return false;
  const auto quests = QuestManager::Instance->GetRadiantQuestsList();
  return std::ranges::any_of(quests, [&](const engine::Ref<Quest>& quest) {
    return quest && quest->QType == QuestTypes::KILLING_MONSTERS &&
           quest->conditionString == creatureID;
  });
}

}  // namespace

bool isPrey(const std::string& creatureID, const Character& hero) {
  const int marks = hero.GetPassiveParam(PerkEffectTypes::perk_hunter_setAsPrey);
  if (hero.charClass != CharacterClasses::HUNTER || marks < 1) return false;
  for (int i = 0; i < marks; ++i)
    if (FileBasedPrefs::GetString(keys::besty_prey_ + std::to_string(i), "") == creatureID)
      return true;
  return hero.HasPassiveParam(PerkEffectTypes::perk_hunter_preyAllQuests) && isHunted(creatureID);
}
