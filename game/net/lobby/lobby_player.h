#pragma once

#include "game/net/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class CharacterNetController;
class PlayerContainer;

// A player in the session, known to all games from joining the room to the end of the run.
class LobbyPlayer : public EntityEventListener<PlayerInfo> {
 public:
  engine::Ref<PlayerContainer> PC;                   // his row; empty: no lobby is open
  engine::Ref<CharacterNetController> NetCharacter;  // empty before the run
  bool initialed = false;                            // his run has begun
  bool added = false;                                // his hero is known in this scene

  static std::vector<engine::Ref<LobbyPlayer>> all();  // in the order of their places

  int GetIndex() const;     // place in the room, from 0; -1: he has left
  bool isHost() const;      // judged by the owner, because the state could be false
  int playerColor() const;  // index in LobbyManager::colors; -1: he has left
  bool Ready() const;       // in a run: ready for the next floor
  void Ready(bool ready);
  bool PerkSelectDone() const;  // the player has no perk left to choose
  void PerkSelectDone(bool done);

  void Attached() override;
  void Detached() override;
  void ChangeColor();
  void OnReady();
  void drawRow();  // updates his whole row

  // Sent by the host, because the player is not wanted, or the host is leaving.
  void SendKickPlayerEvent(bool serverDisconnect);
  void SendMessageToChat(const std::string& message);
  using AnyEvent::OnEvent;
  void OnEvent(LobbyEvent_KickPlayer& event) override;
  void OnEvent(Chat_SendMessage& event) override;

 private:
  void introduce();
  void announceLeaving();
  std::string shownName() const;
  void listenTo(const char* property, void (LobbyPlayer::*reaction)());
  void drawName();
  void drawClass();
  void drawLevels();
  void updateList();
  engine::Routine WaitLobbyManager();
};

// The name that others see.
std::string ownNickname();
