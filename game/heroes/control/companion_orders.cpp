#include "game/heroes/control/companion_orders.h"

#include "engine/core/type.h"
#include "engine/input/devices.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/net/chat.h"

COMPONENT(CompanionOrders, key)

void CompanionOrders::frame() {
  const auto run = GameManager::Instance;
  if (!engine::input::keyPressed(key) || !run || ChatSystem::IsFocused() ||
      run->screenState != GameManager::ScreenStates::GAME)
    return;
  const auto hero = GameManager::localHero();
  if (const auto player = hero ? as<PlayerController>(hero->ctrl) : nullptr)
    player->GiveNextOrder();
}
