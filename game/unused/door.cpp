/*
 * Shows one of two scene objects for the open and closed state of a door. A door entered by the
 * player stores itself in the doorObj of the GameManager, through which the run can reach it;
 * leaving empties that field.
 */
#include "game/unused/door.h"

#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"

COMPONENT(Door, opened, needKey, Opened, Closed, UseDoorSound, UseDoor)

void Door::created() {
  // Brings both objects in line with the initial value of opened.
  UpdateDoor();
  gm = GameManager::Instance ? GameManager::Instance : engine::findFirst<GameManager>();
}

void Door::triggerEntered(engine::Collider& other) {
  if (gm && other.object().tag == "Player" && !needKey) gm->doorObj = this;
}

void Door::triggerLeft(engine::Collider& other) {
  if (gm && other.object().tag == "Player") gm->doorObj = {};
}

void Door::UseDoor() {
  if (needKey) return;
  opened = !opened;
  UpdateDoor();
  if (UseDoorSound) show::soundEverywhere({UseDoorSound});
}

void Door::UpdateDoor() {
  Opened->setActive(opened);
  Closed->setActive(!opened);
}
