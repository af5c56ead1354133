/*
 * Drives a shared run frame by frame, with healing and voting before the player acts and the
 * partner's frame last, until a condition such as isOnFloor() holds.
 */
#include "tests/play/runs/friends.h"

#include <stdexcept>

#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "tests/friend.h"
#include "tests/party.h"
#include "tests/play/player/player.h"

void playUntil(Partner& partner, Friend& me, double patience, const std::function<bool()>& isDone) {
  // 43,200 frames are twelve minutes at 60 per second. After that, the exception tells the scene
  // and what he was doing, so a stuck run doesn't hang.
  constexpr long frames = 12 * 3600;
  Player player;
  player.patience = patience;
  for (long frame = 0; !isDone(); ++frame) {
    if (frame > frames)
      throw std::runtime_error("he is still in " + engine::scenes::active()->name() + ", " +
                               player.doing());
    if (const auto hero = player.hero(); hero && hero->alive) {
      hero->Immortal = true;         // the curtain makes him vulnerable again
      hero->HP_cur(hero->HP_max());  // poison would kill him anyway
    }
    if (PlayerInputManager::Instance && PlayerInputManager::Instance->offers[0].isVoteOffered())
      me.use("btn_useObject");
    player.play();
    partner.frame();
  }
}

bool isOnFloor(int floor) {
  return GameManager::Instance && GameManager::Instance->curDungLvl == floor &&
         Fading::GameStarted();
}
