#pragma once

// Places beside floors, played by the automatic player.
namespace sides {

void surviveAmbush(const char* scene);

// Uses a gate on a floor, comes back, and enters again. The floor must be unchanged, and everything
// killed or looted in the lair must stay gone.
void plunderLair(const char* scene);

// If the chest for the victory was left closed, it must be there again.
void leaveReward(const char* scene);

}  // namespace sides
