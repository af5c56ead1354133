/*
 * Closes the account of a floor when the hero leaves it. It raises the depth, extends or breaks
 * the row of cleared floors and gives companions their revivals back, reading the floor's state
 * from GameManager, which must therefore still exist.
 */
#include "game/dungeon/run/floor_count.h"

#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/scores.h"
#include "game/dungeon/usables/stairs.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/companion.h"

using Prefs = FileBasedPrefs;

// Companions can be revived a limited number of times per floor. Below 0, this is not counted.
static void resetCompanionRevivals(const GameManager& run) {
  for (const auto& hero : run.playerList) {
    if (!hero || !hero->ctrl) continue;
    for (const auto& object : hero->ctrl->GetPets())
      if (const auto pet = object ? object->get<MobPet>() : nullptr;
          pet && pet->ressurectionCounter > 0)
        pet->ChangeRessurectionCounter(0);
  }
}

void countFloor() {
  const GameManager& run = *GameManager::Instance;
  // Outside endless mode, leaving floor 5 does not raise the depth.
  const bool lastOfStory = Prefs::GetInt(keys::Endless) == 0 && run.curDungLvl == 5;
  if (!lastOfStory && run.location != Locations::_shop && run.location != Locations::_ambush)
    Prefs::Increment(keys::realDeep);
  const bool isBeside =
      UO_Stairs::CheckSpecialFloor() || run.locationType == LocationTypes::generatedSublocation;
  if (!isBeside && !run.BossArena && AchievementsManager::IsSignedIn() &&
      !engine::findFirst<Container>())
    AchievementsManager::SendAchievement("nothing_left_whole");
  // A floor that had no monsters counts as cleared too, so it does not break the row.
  const bool cleared = Prefs::GetInt(keys::thisIsClear) == 1 || run.mobsCount == 0;
  // With 4 floors in a row, a cleared one gives 5, and one left uncleared gives 0.
  Prefs::SetInt(keys::clearsList, cleared ? Prefs::GetInt(keys::clearsList) + 1 : 0);
  resetCompanionRevivals(run);
}
