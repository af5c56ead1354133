#pragma once

#include "engine/core/maths.h"
#include "game/monsters/forward.h"

// Functions shared by the files of AIController. Distances are squared.
namespace brain {

bool hasPaths();           // the scene has a grid for finding paths
bool isFloorUnfinished();  // it is still being generated

float squaredDistanceTo(const AIController& ai, engine::Vec2 point);
float angleTo(const AIController& ai, engine::Vec2 point);  // degrees from its front
engine::Vec2 left(const AIController& ai);                  // direction to its left
bool sees(AIController& ai, engine::Vec2 point);
float strikingRange(const AIController& ai);                // in cells, not squared
bool standsTooFar(const AIController& ai, float distance);  // always false for archers

bool ignoresEnemies(const AIController& ai);  // a companion told to do so

bool usesAgent(const AIController& ai);  // otherwise, it steers itself
void halt(AIController& ai);             // clears its goal and stops

bool byChance(float share);
float randomTimeFromNow(float least,
                        float most);  // returns the game time in `least` to `most` seconds

// Removes the creature from the run's lists, which most templates join automatically.
void leaveRun(AIController& ai);
void followMaster(AIController& ai);  // updated by its master; not needed to clear the floor

constexpr float chargeSpeedMod = 10;

// Also called in other players' games, to show the same there.
void hide(AIController& ai, bool hidden);                    // underground
bool facesWall(const AIController& ai, float cells = 0.5f);  // near enough to end a charge
void showCrash(const AIController& ai);                      // shows the impact on that wall
void makeBurst(AIController& ai);  // lets it explode when it dies, without any rewards

}  // namespace brain
