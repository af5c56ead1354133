#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "game/combat/hit/hit_stop_service.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/control/player_controller.h"
#include "tests/fight.h"

using engine::Ref;

class HitStop : public Fight {
 protected:
  Ref<Controller> hero = enter<PlayerController>({.faction = c::Factions::Human}),
                  monster = enter({.at = {1, 0}});
  engine::Animator &own = hero->object().add<engine::Animator>(),
                   &theirs = monster->object().add<engine::Animator>();

  HitStop() { GameManager::Instance = &engine::createObject("run")->add<GameManager>(); }

  void hit(const HitTerms& terms = {}, bool critical = false) {
    HitTerms with = terms;
    with.source = hero;
    HitStopService::TryFromPlayerMeleeHit(monster->_creature, with, critical);
  }
};

TEST_F(HitStop, freezesBothForAMomentAndNotTooOften) {
  theirs.speed = 0.5f;
  hit();
  EXPECT_EQ(own.speed, 0);
  EXPECT_TRUE(HitStopService::IsFreezing(&theirs));
  theirs.speed = 2;  // set by other code meanwhile
  steps(2);
  EXPECT_EQ(theirs.speed, 0);
  steps(2);
  EXPECT_EQ(own.speed, 1);
  EXPECT_EQ(theirs.speed, 0.5f);
  hit();
  EXPECT_EQ(own.speed, 1);
  steps(4);
  hit();
  EXPECT_EQ(own.speed, 0);

  destroy(Ref(&HitStopService::Instance->object()));
  steps(1);
  EXPECT_EQ(own.speed, 1);
}

TEST_F(HitStop, isOnlyForBlowsOfAPlayerAtNormalSpeed) {
  hit({.notPlayerDamage = true});
  engine::time::scale(0.5f);
  hit();
  engine::time::scale(1);
  GameManager::Instance->_isConnected = true;
  hit();
  EXPECT_EQ(own.speed, 1);
  GameManager::Instance->_isConnected = false;
  HitStopService::TryFromPlayerContainerHit(as<PlayerController>(hero));
  EXPECT_EQ(own.speed, 0);
  EXPECT_EQ(theirs.speed, 1);
}
