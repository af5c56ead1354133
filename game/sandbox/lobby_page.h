#pragma once

#include "engine/core/component.h"

// Shows rooms and their players as the network sees them.
class LobbyPage : public engine::Component {
 public:
  engine::Ref<engine::Label> rooms, players;

  void frame() override;
  void Open();
  void Look();
  void Join();
  void Lock();
  void Leave();
  void ToggleReady();
  void NextStartFloor();
  void KickLast();
};
