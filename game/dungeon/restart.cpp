/*
 * Holds the Generation members for the scene name, restarting, waiting and a floor from the
 * server, where SetFloorFromServer() accepts either a size with positions or a block of bytes.
 */
#include "game/dungeon/generation.h"

#include "engine/core/unbuilt.h"

std::string Generation::GetActiveSceneName() { return UNBUILT(); }

void Generation::RestartGeneration() { UNBUILT(); }

engine::Routine Generation::WaitWhileFloorGenerate(bool waitFloor) { return UNBUILT(); }

void Generation::SetFloorFromServer(int width, int height,
                                    const std::vector<engine::Vec2>& positions) {
  UNBUILT();
}

void Generation::SetFloorFromServer(const std::vector<std::uint8_t>& bytes) { UNBUILT(); }
