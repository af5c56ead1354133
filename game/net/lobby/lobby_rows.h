#pragma once

#include "engine/core/component.h"
#include "engine/net/session.h"
#include "game/net/forward.h"

class CustomDropdown;
class RoomProtocolToken;

namespace engine::net {
class Entity;
}

// A place in a room and its player.
class PlayerContainer : public engine::Component {
 public:
  engine::Ref<LobbyPlayer> lobbyPlayer;
  engine::Ref<engine::Label> Title, lvl_Base, lvl;
  engine::Ref<engine::Image> charIcon, readyIcon;
  engine::Ref<engine::Button> btn_kick, btn_lock, btn_unlock;
  engine::Ref<CustomDropdown> choseColorDD;
  bool initialized = false;  // a player has this place

  engine::LocalText strOpened{"UI/Opened"}, strClosed{"UI/Closed"};
  engine::LocalText strReady{"UI/Ready"}, strNotReady{"UI/NotReady"};

  // `playerInfo` is empty for a free place. An index of -1 means that the place is closed.
  void Initialize(const engine::Ref<engine::net::Entity>& playerInfo, int index, bool isMine,
                  bool isServer);
  void SelectGamepad(bool selected);
  void ChangeReadyState(bool ready);
  void SelectColor(int colorIndex, bool useNormalize);
  void KickPlayer();

  void destroyed() override;

 private:
  void showPlayer(bool isMine);
  void showNobody(bool isClosed);
  void placeColours(int index, bool isMine);
};

// A room in the list of rooms to join.
class RoomContainer : public engine::Component {
 public:
  engine::Ref<engine::Label> number, title, lvl, places, defFloor, locationTxt;
  engine::Ref<engine::Image> charIcon, lockIcon;
  engine::Ref<engine::Button> join;
  engine::Ref<class TipOnSelect> tip_playersInRoom;

  std::string session_id;
  engine::net::Session session;

  void Initialize(int index, const engine::net::Session& session, const std::string& session_id,
                  const RoomProtocolToken& token);
  void UpdateValues(const RoomProtocolToken& token);
  void JoinRoom();

 private:
  void showJoin(const RoomProtocolToken& token);
};
