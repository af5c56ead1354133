/*
 * Declares the generator that grows a floor by attaching copies of room templates to free doors.
 * Generate is the entry point; the other steps rely on the sizes, floor and room lists that it has
 * prepared through GeneratePalaceVoid.
 */
#pragma once

#include <vector>

#include "engine/core/types/values.h"
#include "game/dungeon/forward.h"
#include "game/dungeon/generation/generation.h"

// Hand-made rooms that are connected by their doors, without corridors.
class GeneratePalace : public Generation {
 public:
  // The values are used for arithmetic: neighbouring numbers are neighbouring sides, and opposite
  // sides differ by 2. Keep the order in step with the side tables.
  NESTED_ENUM(Directions, _None = 0, North = 1, Est = 2, South = 3, West = 4)

  std::vector<engine::Ref<PalaceRoom>> palaceRooms;  // templates
  // Must carry a UO_Door, which is set up right after spawning.
  engine::Ref<engine::SceneObject> doorTemplate;
  bool debug = false;  // logs each step

  // Caches
  std::vector<engine::Ref<PalaceRoom>> tempPalaceRooms;  // copies, in the order of placing

  void Generate() override;
  void GeneratePalaceVoid();
  void GenerateRooms();
  bool TryGenerateNeighbour(engine::Ref<PalaceRoom> sourceRoom, Directions targetDirection);
  void GenerateRoom(engine::Int2 pos, engine::Ref<PalaceRoom> sourceRoom,
                    engine::Ref<PalaceRoom> targetRoom, Directions targetDirection);
  void CreateDoor(engine::Int2 start, engine::Int2 end, float chanceToClosed, bool horizontal);
  static void PlaceRoom(engine::SceneObject& go, const Room& room);

 private:
  engine::Ref<PalaceRoom> add(engine::Ref<PalaceRoom> model, engine::Int2 corner);
  void placeDoor(engine::Int2 cell, float chanceToClosed, bool horizontal);
  void log(const std::string& text) const;
};
