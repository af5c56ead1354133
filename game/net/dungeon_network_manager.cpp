#include "game/net/dungeon_network_manager.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/floor_count.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/network_connect_manager.h"

COMPONENT(DungeonNetworkManager, gameStateIcons_WaitingReconnect, gameStateIcons_Inventory,
          gameStateIcons_Quests, gameStateIcons_Skills, gameStateIcons_Bestiary,
          gameStateIcons_Pause, gameStateIcons_Chat)

using engine::Ref;

Ref<DungeonNetworkManager> DungeonNetworkManager::Instance;

void DungeonNetworkManager::created() {
  const Ref<engine::SceneObject> root(&object());
  if (Instance) return engine::destroy(root);
  Instance = this;
  engine::scenes::keep(root);
  engine::scenes::onLoaded.add(this, &DungeonNetworkManager::endVote);
}

void DungeonNetworkManager::endVote(Ref<engine::Scene>) { stop(vote); }

// --- Players ---

Ref<LobbyPlayer> DungeonNetworkManager::Player_Mine() {
  for (const Ref<LobbyPlayer>& player : lobbyPlayers)
    if (player && player->isOwner()) return player;
  return {};
}

void DungeonNetworkManager::NormalizeLobbyPlayers() {
  std::erase_if(lobbyPlayers, [](const Ref<LobbyPlayer>& player) {
    return !player || !player->object().isActiveInHierarchy();
  });
}

// --- Shared state ---

// Guests need this for their own records, perks and saved raid.
static void rememberDepth(int floor) {
  if (net::isClient()) FileBasedPrefs::SetInt(keys::curDeep, floor);
}

void DungeonNetworkManager::Attached() {
  const auto when = [&](const char* property, void (DungeonNetworkManager::*reaction)()) {
    state().changed(property).add(
        this, std::function<void(int)>([this, reaction](int) { (this->*reaction)(); }));
  };
  state().changed("FloorDeep").add(this, std::function<void(int)>([this](int) {
                                     GameManager::SetCurDungLvlIfCan(FloorDeep());
                                     rememberDepth(FloorDeep());
                                   }));
  when("NextFloorTimer", &DungeonNetworkManager::OnUpdateNextFloorTimer);
  when("PerksTimer", &DungeonNetworkManager::OnUpdatePerksTimer);
  state().ReturnFortress_Complete.raised.add(this, std::function<void()>([] {
                                               if (GameManager::Instance)
                                                 GameManager::Instance->ReturnToTheFortress();
                                             }));

  const auto run = GameManager::Instance;
  if (isOwner()) {
    if (NetworkConnectManager::Instance)
      state().StartFloorIndex(NetworkConnectManager::Instance->startFloorIndex);
    state().DungIsActive(false);
    state().FloorDeep(run ? run->curDungLvl : 1);
    return;
  }
  state().DungeonUpdated.raised.add(this, std::function<void()>([this] { OnGetDungeon(); }));
  when("DungIsActive", &DungeonNetworkManager::leaveWithHost);
  when("StartFloorIndex", &DungeonNetworkManager::TryChangeStartFloor);
  GameManager::SetCurDungLvlIfCan(FloorDeep());
}

void DungeonNetworkManager::leaveWithHost() {
  if (state().DungIsActive() || !GameManager::Instance) return;
  left_ = GameManager::Instance;
  if (left_->locationType == LocationTypes::generatedDungeon) ownSide_ = {};
  countFloor();
  GameManager::Instance->OnUseStairs();  // keeps items that lie in a fire or forge
}

void DungeonNetworkManager::ChangeDungState(bool active) {
  if (net::isHost() && isAttached()) state().DungIsActive(active);
}

// The host may already be on the next floor while a guest is still on the last one. That floor's
// objects are then removed with it, not killed or broken.
bool DungeonNetworkManager::DungIsActive() const {
  const bool isLeft = left_ && left_ == GameManager::Instance;
  return isAttached() && state().DungIsActive() && !isLeft;
}

void DungeonNetworkManager::ChangeNetworkFloorDeep(int newFloor) {
  if (net::isHost() && isAttached()) state().FloorDeep(newFloor);
}

int DungeonNetworkManager::FloorDeep() const { return isAttached() ? state().FloorDeep() : 1; }

void DungeonNetworkManager::GetCurDeepFromNetwork() {
  if (!net::isClient() || !isAttached()) return;
  GameManager::SetCurDungLvlIfCan(FloorDeep());
  rememberDepth(FloorDeep());
}

void DungeonNetworkManager::TryChangeStartFloor() {
  const auto lobby = NetworkConnectManager::Instance;
  if (lobby && lobby->startFloorIndex != state().StartFloorIndex())
    lobby->UpdateStartFloorButtons(state().StartFloorIndex());
}
