#pragma once

#include <string>

#include "engine/net/session.h"

// What a room's host tells all who look for rooms. Its fields travel in the order of `Write`, which
// games of all versions know.
class RoomProtocolToken : public engine::net::Token {
 public:
  std::string roomTitle;  // empty: the room is called after its host
  bool hasPassword = false;
  std::string hostNickname;
  int hostLvlBase = 0, hostLvlCharacter = 0;
  int startFloor = 0;
  int currentPlayers = 0, maxPlayers = 0;  // the host included
  int hostClassIndex = 0;
  int locationIndex = 0;  // in WorldManager's list
  bool gameWasStarted = false;
  std::string gameVersion;  // empty: of the first games that could be shared
  std::string playerID;     // of the host's account. Everybody reads it, so it proves nothing
  int difficulty = 0;       // of DifficultySettings::Levels; all play by it

  void Write(engine::net::Packet& packet) const override;
  void Read(engine::net::Packet& packet) override;
  // A new one is told to everybody.
  void SetPlayersCount(int n);

  // Of the session that this program hosts or has joined. None: it is in none.
  static std::shared_ptr<RoomProtocolToken> current();
  static std::shared_ptr<RoomProtocolToken> of(const engine::net::Session& session);
};

// What a guest tells the host, and nobody else, to be let in.
class RoomJoinToken : public engine::net::Token {
 public:
  std::string password;

  void Write(engine::net::Packet& packet) const override;
  void Read(engine::net::Packet& packet) override;
};
