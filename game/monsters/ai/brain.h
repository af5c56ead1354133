#pragma once

#include "engine/core/maths.h"
#include "game/monsters/forward.h"

// What all files of the creatures' AI ask. Distances are squared.
namespace brain {

bool hasPaths();           // the scene has a grid on which agents find their way
bool isFloorUnfinished();  // it is being generated

float squaredTo(const AIController& ai, engine::Vec2 point);
float angleTo(const AIController& ai, engine::Vec2 point);  // degrees off its facing
engine::Vec2 left(const AIController& ai);                  // of its facing
bool sees(AIController& ai, engine::Vec2 point);
float strikingRange(const AIController& ai);                // how near its prey must be, in cells
bool standsTooFar(const AIController& ai, float distance);  // and takes no archer's steps there

bool usesAgent(const AIController& ai);  // else it steers itself
void halt(AIController& ai);             // no goal, no speed

bool byChance(float share);
float soon(float least, float most);  // game time; least and most seconds from now

// Most templates join the run by themselves; who spawns one says how it counts and who leads it.
void leaveRun(AIController& ai);
void followMaster(AIController& ai);  // who lets its time pass; it need not fall

constexpr float chargeSpeedMod = 10;

// What other players see of it, too.
void hide(AIController& ai, bool hidden);                    // below the ground
bool facesWall(const AIController& ai, float cells = 0.5f);  // so near that a charge ends
void showCrash(const AIController& ai);                      // into that wall
void makeBurst(AIController& ai);  // when it dies: nobody gets anything for that

}  // namespace brain
