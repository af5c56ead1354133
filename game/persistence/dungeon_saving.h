#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/dungeon/forward.h"

// Saves the floor of a run and restores it.
class DungeonSaving : public engine::Component {
 public:
  engine::Ref<GameManager> GM;
  engine::Ref<GenerationManager> Gen;

  void SaveFloor(bool fullSaving, int playerPosID, const std::string& pathPrefix);
  void SaveStaticLocation(const std::string& pathPrefix);
  static std::string NormalizeRoomName(const std::string& roomName);
  static bool IsSameManualRoom(engine::Ref<PalaceRoom> a, engine::Ref<PalaceRoom> b);
};
