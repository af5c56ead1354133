#pragma once

#include "game/dungeon/forward.h"
#include "game/flow/analytics.h"
#include "game/ui/result/death_screen.h"

// What the ends of a run have in common.
namespace run_end {

void showResult(GameManager& run, DeathScreenNew::GameOverType outcome);
void report(const GameManager& run, ProgressionStatus status);
void countRaid();
void bankExperience(GameManager& run);  // of the last kills, before the heroes are saved
void saveRest(GameManager& run);        // what is left of the bonus that the tavern gave

// Whoever gives up here comes home alive: at the trader's, and where no way leads on.
bool leadsHome(const GameManager& run);
void askAtWayHome(GameManager& run);            // of whoever uses one
std::string addition(const std::string& text);  // to a question about leaving
// The one that tells of his friends, who may have to go home with him.
std::string fateOfFriends(bool canGoOn);
// Nobody lives, nor will rise by a Cross of Life. Whoever has one here uses it now.
bool isLost(GameManager& run);
bool isTestPlay();  // an author tries his map, and goes back to its editor

void leaveGear(GameManager& run);        // of those who play here, with their bodies
void takeBackAll();                      // from fires, and from the smith
void keepSharedRaid(GameManager& run);   // it outlives a crash
void leaveSharedRaid(GameManager& run);  // with all that is his
void forgetKeptRaids(GameManager& run);  // of those who play here
void forgetSharedBag();
void bringSharedBagHome();  // after a run that had no other end

}  // namespace run_end
