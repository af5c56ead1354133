#pragma once

#include <vector>

// The classes that the players on this screen have chosen, as the numbers by which the store knows
// what belongs to a hero.
int classOfPlayer(int player);
std::vector<int> classesHere();  // of all who play

// Two on one screen go where the first one's hero leads: his are the map with its floors, the level
// of bosses, the statistics and the companion from the camp.
int classOfLeader();

// New players choose one of the first classes. It is free, and only that one.
constexpr int firstClasses = 3;
void takeFirstClass(int heroClass);

// Whoever plays with others over the net has his screen for himself.
constexpr int onlyPlayer = 0;
