#pragma once

#include "engine/core/component.h"
#include "game/dungeon/forward.h"

// Doors are in dungeon/usables/doors.cpp. The run toggles one in which a hero stands.
class Door : public engine::Component {
 public:
  bool opened = false;
  bool needKey = false;  // it does not answer at all
  engine::Ref<engine::SceneObject> Opened;
  engine::Ref<engine::SceneObject> Closed;
  engine::Ref<engine::Sound> UseDoorSound;

  // Caches
  engine::Ref<GameManager> gm;

  void created() override;
  void triggerEntered(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;
  void UseDoor();
  void UpdateDoor();
};
