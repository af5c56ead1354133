#include "game/dungeon/generation/generation.h"

#include "engine/core/unbuilt.h"

void Generation::BuildEnvironment(Room& room, engine::Ref<engine::SceneObject>& rootObject) {
  UNBUILT();
}

void Generation::BuildAltars(Room& room) { UNBUILT(); }

void Generation::GetGoodWall(const Room& room, engine::Vec2& position, float& angle, float offset) {
  UNBUILT();
}

engine::Ref<engine::SceneObject> Generation::CreateOnWall(
    const std::vector<engine::Ref<engine::SceneObject>>& array, engine::Vec2 position, float angle,
    bool onWallObject, int arrayIndex) {
  return UNBUILT();
}

void Generation::TryAddObjectToPosCache(engine::Vec2 position,
                                        engine::Ref<engine::SceneObject> object) {
  UNBUILT();
}

void Generation::CreateDeadEndChestFunction(Room& room, bool secret) { UNBUILT(); }

void Generation::CreateChestFromWall(Room& room, RoomSides dir, bool secret) { UNBUILT(); }

void Generation::CreateChestFromWall(int x, int y, engine::Ref<engine::SceneObject> chest,
                                     RoomSides dir, bool secret) {
  UNBUILT();
}

void Generation::TryBuildCharacterDeadBody() { UNBUILT(); }

engine::Routine Generation::ShowDeadBodyMessage(int charIndex) { return UNBUILT(); }

engine::Routine Generation::WaitBossInitialize(std::vector<std::string> items,
                                               std::vector<int> charIndexes) {
  return UNBUILT();
}
