#include "game/net/lobby_rules.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "engine/scene/scene.h"

COMPONENT(LobbyManager, colors, otherPlayersColors)
COMPONENT(LobbyInGameManager, lobbyGo, ShowLobby)

engine::Ref<LobbyManager> LobbyManager::Instance;

namespace {

// Places that are the same for everybody, so that no floor has to be sent.
constexpr std::string_view fixedPlaces[] = {"world",
                                            "_shop",
                                            "_miniBoss_JACK_Hunter",
                                            "_miniBoss_JACK",
                                            "_miniBoss_BUTCHER",
                                            "_miniBoss_DARK_WIZ",
                                            "_treasury1",
                                            "_treasury3",
                                            "_treasury4",
                                            "_treasury5",
                                            "_ambush",
                                            "_ambush2"};

}  // namespace

void LobbyManager::created() { UNBUILT(); }

int LobbyManager::CheckSelectedColor(engine::Ref<engine::SceneObject> entity, int index) {
  return UNBUILT(std::clamp(index, 0, 12));
}

std::vector<int> LobbyManager::GetOtherPlayersColor(engine::Ref<engine::SceneObject> entity) {
  return UNBUILT();
}

int LobbyManager::GetEntityIndex(engine::Ref<engine::SceneObject> entity) { return UNBUILT(); }

bool LobbyManager::CheckStaticLocation(const std::string& sceneID) {
  return std::ranges::find(fixedPlaces, sceneID) != std::end(fixedPlaces);
}

bool LobbyManager::CheckStaticLocation() {
  return CheckStaticLocation(engine::scenes::active()->name());
}

void LobbyInGameManager::created() { UNBUILT(); }

void LobbyInGameManager::ShowLobby() { UNBUILT(); }
