#pragma once

#include "game/dungeon/forward.h"
#include "game/flow/analytics.h"
#include "game/ui/result/death_screen.h"

// Shared by all ways to end a run.
namespace run_end {

void showResult(GameManager& run, DeathScreenNew::GameOverType outcome);
void report(const GameManager& run, ProgressionStatus status);
void countRaid();
void bankExperience(GameManager& run);  // from the last kills; before saving the heroes
void saveRestBonus(GameManager& run);   // the remaining rest bonus from the tavern

// Whether heroes who give up here come home alive: at the trader's, and where there is no way on.
bool leadsHome(const GameManager& run);
void confirmGoingHome(GameManager& run);          // for the player who uses a way home
std::string formatNote(const std::string& text);  // formats it for a question about leaving
// Tells, in such a question, that friends may have to go home as well.
std::string friendsNote(bool canGoOn);
// Whether all heroes are dead, and no friend can revive one with a Cross of Life. Also true if the
// local hero carries one: `CharacterDeath` then uses it.
bool isLost(GameManager& run);
bool isTestPlay();  // an author tests a map, and then returns to the editor

void leaveGear(GameManager& run);        // of the local players, with their bodies
void takeBackItemsInWork();              // gives back things from fires and the smith
void keepSharedRaid(GameManager& run);   // so that it survives a crash
void leaveSharedRaid(GameManager& run);  // the player keeps everything
void forgetKeptRaids(GameManager& run);  // of the local players
void forgetSharedBag();
int bringSharedBagHome();  // for a run that was cut off; returns the gold for the bag

}  // namespace run_end
