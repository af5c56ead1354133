#pragma once

class QuarrydeepMap;

// Removes things that are piled up in unreasonable numbers. Otherwise, a small file could slow the
// game down so much that the player cannot even leave.
void leaveOutCrowds(QuarrydeepMap& map);
