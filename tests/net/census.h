#pragma once

#include <string>
#include <vector>

class Partner;

// What there is to meet on a floor, as the game in this process knows it.
std::string census();

std::string sortedLines(std::vector<std::string> lines);

// All players see the same, once everything has arrived that is on its way.
void agree(Partner& partner, const std::string& what, std::string (*view)());
