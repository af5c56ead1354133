#include "game/net/dungeon_network_manager.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "engine/scene/scene.h"

COMPONENT(DungeonNetworkManager, gameStateIcons_WaitingReconnect, gameStateIcons_Inventory,
          gameStateIcons_Quests, gameStateIcons_Skills, gameStateIcons_Bestiary,
          gameStateIcons_Pause, gameStateIcons_Chat)

engine::Ref<DungeonNetworkManager> DungeonNetworkManager::Instance;

void DungeonNetworkManager::created() {
  const engine::Ref<engine::SceneObject> root(&object());
  if (Instance) return engine::destroy(root);
  Instance = this;
  engine::scenes::keep(root);
}

engine::Ref<LobbyPlayer> DungeonNetworkManager::Player_Mine() { return UNBUILT(); }

void DungeonNetworkManager::NormalizeLobbyPlayers() { UNBUILT(); }

void DungeonNetworkManager::Attached() { UNBUILT(); }

void DungeonNetworkManager::ChangeDungState(bool active) { UNBUILT(); }

bool DungeonNetworkManager::DungIsActive() const { return UNBUILT(); }

void DungeonNetworkManager::ChangeNetworkFloorDeep(int newFloor) { UNBUILT(); }

void DungeonNetworkManager::GetCurDeepFromNetwork() { UNBUILT(); }

void DungeonNetworkManager::TryChangeStartFloor() { UNBUILT(); }

void DungeonNetworkManager::NextFloor() { UNBUILT(); }

void DungeonNetworkManager::ClientConfirmNextFloor() { UNBUILT(); }

void DungeonNetworkManager::StopNextFloor() { UNBUILT(); }

void DungeonNetworkManager::LoadNextFloor() { UNBUILT(); }

void DungeonNetworkManager::OnUpdateNextFloorTimer() { UNBUILT(); }

void DungeonNetworkManager::OnUpdatePerksTimer() { UNBUILT(); }

void DungeonNetworkManager::SendDungeon() { UNBUILT(); }

void DungeonNetworkManager::SetSpawnPosition(engine::Vec2 position) { UNBUILT(); }

void DungeonNetworkManager::ResetMapParams() { UNBUILT(); }

int DungeonNetworkManager::FloorDeep() const { return UNBUILT(1); }

int DungeonNetworkManager::MapSizeX() const { return UNBUILT(); }

engine::Vec2 DungeonNetworkManager::SpawnPosition() const { return UNBUILT(engine::Vec2{999, 0}); }

engine::Routine DungeonNetworkManager::WaitForHeroes(engine::Vec2 start) { return UNBUILT(); }
