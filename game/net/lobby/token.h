#pragma once

#include <string>

#include "engine/net/session.h"

// Data about a room that the host sends to everyone looking for rooms. All versions of the game
// rely on the order of fields in `Write`.
class RoomProtocolToken : public engine::net::Token {
 public:
  std::string roomTitle;  // empty: named after the host
  bool hasPassword = false;
  std::string hostNickname;
  int hostLvlBase = 0, hostLvlCharacter = 0;
  int startFloor = 0;
  int currentPlayers = 0, maxPlayers = 0;  // including the host
  int hostClassIndex = 0;
  int locationIndex = 0;  // index in WorldManager's list
  bool gameWasStarted = false;
  std::string gameVersion;  // empty: an early version
  std::string playerID;     // account of the host. Public, so it proves nothing
  int difficulty = 0;       // one of DifficultySettings::Levels, for all players

  void Write(engine::net::Packet& packet) const override;
  void Read(engine::net::Packet& packet) override;
  // Only changes are sent.
  void SetPlayersCount(int n);

  // The token of the current session. Null without one.
  static std::shared_ptr<RoomProtocolToken> current();
  static std::shared_ptr<RoomProtocolToken> of(const engine::net::Session& session);
};

// Sent by guests to join. Only the host can read it.
class RoomJoinToken : public engine::net::Token {
 public:
  std::string password;

  void Write(engine::net::Packet& packet) const override;
  void Read(engine::net::Packet& packet) override;
};
