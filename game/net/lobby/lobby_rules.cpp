/*
 * Keeps the one lobby manager and answers questions about colours, player indexes and places. The
 * static methods work on shared state: the player list of DungeonNetworkManager and the network's
 * entities. CheckSelectedColor goes through Instance and leaves the colours it compared with in
 * otherPlayersColors. The other methods change nothing and need no manager of this type.
 */
#include "game/net/lobby/lobby_rules.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"

COMPONENT(LobbyManager, colors, otherPlayersColors)

using engine::Ref;

Ref<LobbyManager> LobbyManager::Instance;

namespace {

// Colours count from 0, so this allows 12 of them.
constexpr int lastColour = 11;  // last one available to players

// Places that are the same in every game, so no floor has to be sent.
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

// A new manager replaces the old one.
void LobbyManager::created() {
  // Instance is set before the old object is destroyed, and a manager that is created again
  // doesn't destroy itself.
  if (const auto old = std::exchange(Instance, Ref(this)); old && old != Instance)
    engine::destroy(Ref(&old->object()));
  engine::scenes::keep(Ref(&object()));
}

int LobbyManager::CheckSelectedColor(const Ref<net::Entity>& entity, int index) {
  // 12 is one above lastColour, so for the owner a step past the end starts again at 0, while
  // other callers get the clamped index back.
  int colour = std::clamp(index, 0, 12);
  if (!Instance || !entity || !entity->isOwner()) return colour;
  Instance->otherPlayersColors = GetOtherPlayersColor(entity);
  for (const int taken : Instance->otherPlayersColors) colour += colour == taken;
  return colour > lastColour ? CheckSelectedColor(entity, 0) : colour;
}

std::vector<int> LobbyManager::GetOtherPlayersColor(const Ref<net::Entity>& exceptEntity) {
  std::vector<int> colours;
  if (!DungeonNetworkManager::Instance) return colours;
  // Empty and detached players are skipped, and entity() is only asked of attached ones.
  for (const Ref<LobbyPlayer>& player : DungeonNetworkManager::Instance->lobbyPlayers)
    if (player && player->isAttached() && player->entity() != exceptEntity)
      colours.push_back(player->playerColor());
  return colours;
}

int LobbyManager::GetEntityIndex(const Ref<net::Entity>& entity) {
  int index = 0;
  for (const Ref<net::Entity>& known : net::entities()) {
    // Only entities whose state is a PlayerInfo count: with player A, another object and player B,
    // B gets 1 and an unknown entity gets 2.
    if (!dynamic_cast<PlayerInfo*>(&known->state())) continue;
    if (known == entity) break;
    ++index;
  }
  return index;
}

bool LobbyManager::CheckStaticLocation(const std::string& sceneID) {
  return std::ranges::find(fixedPlaces, sceneID) != std::end(fixedPlaces);
}

bool LobbyManager::CheckStaticLocation() {
  return CheckStaticLocation(engine::scenes::active()->name());
}
