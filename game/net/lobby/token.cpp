#include "game/net/lobby/token.h"

#include "engine/net/packet.h"

namespace net = engine::net;

void RoomProtocolToken::Write(net::Packet& packet) const {
  packet.write(roomTitle);
  packet.write(hasPassword);
  packet.write(hostNickname);
  packet.write(hostLvlBase);
  packet.write(hostLvlCharacter);
  packet.write(startFloor);
  packet.write(maxPlayers);
  packet.write(hostClassIndex);
  packet.write(locationIndex);
  packet.write(gameWasStarted);
  packet.write(gameVersion);
  packet.write(currentPlayers);
  packet.write(playerID);
  packet.write(difficulty);
}

void RoomProtocolToken::Read(net::Packet& packet) {
  roomTitle = packet.readText();
  hasPassword = packet.readBool();
  hostNickname = packet.readText();
  hostLvlBase = packet.readInt();
  hostLvlCharacter = packet.readInt();
  startFloor = packet.readInt();
  maxPlayers = packet.readInt();
  hostClassIndex = packet.readInt();
  locationIndex = packet.readInt();
  gameWasStarted = packet.readBool();
  try {
    gameVersion = packet.readText();
    currentPlayers = packet.readInt();
    playerID = packet.readText();
    difficulty = packet.readInt();
  } catch (const net::Nonsense&) {
    // Older versions do not send the rest.
  }
}

void RoomProtocolToken::SetPlayersCount(int n) {
  if (n == currentPlayers) return;
  currentPlayers = n;
  if (const auto own = current(); own.get() == this) net::updateSession(own);
}

std::shared_ptr<RoomProtocolToken> RoomProtocolToken::current() {
  const net::Session* session = net::session();
  return session ? of(*session) : nullptr;
}

std::shared_ptr<RoomProtocolToken> RoomProtocolToken::of(const net::Session& session) {
  return std::dynamic_pointer_cast<RoomProtocolToken>(session.token);
}

void RoomJoinToken::Write(net::Packet& packet) const { packet.write(password); }
void RoomJoinToken::Read(net::Packet& packet) { password = packet.readText(); }
