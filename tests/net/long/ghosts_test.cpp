// Heroes who die in a shared run with slow messages.
#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/kept_raid.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "game/ui/result/death_screen.h"
#include "tests/meeting.h"
#include "tests/party.h"

namespace {

const engine::GameOptions options{.content = "content", .baked = "baked", .headless = true};
constexpr Distance far{.delay = 75, .lost = 5};

GameManager& run() { return *GameManager::Instance; }
Character& mine() { return *GameManager::localHero(); }

void goDown(Partner& partner, int players) {
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) FileBasedPrefs::SetInt(key, 1);
  meetInRoom(partner, players);
  goDownTogether(partner, "floor_catacombs");
  partner.run(2);
}

void die(Partner& partner) {
  mine().Immortal = false;
  while (mine().alive) {
    mine().SetDamage(DamageStruct(10000));
    partner.frame();
  }
}

// The equipment stays with the body, so it must not be at home, too.
void loseAll(Partner& partner) {
  partner.until(
      "the run is lost", [] { return DeathScreenNew::isOpen(); }, 30);
  if (KeptRaid::of(0).isWaiting()) throw std::runtime_error("after a crash now he would live");
  comeHome(partner, 30);
}

// A cleared floor revives heroes. Then all die at once, and each game thinks the others live.
void dieTogether(Partner& partner) {
  goDown(partner, 3);
  if (partner.number == 1) die(partner);
  partner.until("one is a ghost", [] { return run().Players_Died().size() == 1; });
  partner.meet("one is a ghost");
  if (partner.number != 1)
    partner.until("the news of it goes again",
                  [] { return FloorMessages::Instance->messageText->colour.a == 0; });
  partner.until("all live", [&] {
    // Slimes that come out of others must die before the other games know of them.
    for (int wave = 0; partner.number == 0 && wave < 2; ++wave)
      for (const auto& monster : engine::findAll<Mob>()) monster->SetDamage(DamageStruct(10000));
    return run().Players_Alived().size() == 3;
  });
  partner.meet("all live");
  die(partner);
  loseAll(partner);
}

// The only living player disappears, so nobody can revive the ghosts.
void loseTheLiving(Partner& partner) {
  goDown(partner, 3);
  if (partner.number != 2) die(partner);
  partner.until("two are ghosts", [] { return run().Players_Died().size() == 2; });
  partner.meet("two are ghosts");
  if (partner.number == 2) partner.die();
  loseAll(partner);
}

}  // namespace

TEST(Ghosts, comeBackOrEndTheRunTogether) {
  EXPECT_EQ(playInStep(options, {dieTogether, dieTogether, dieTogether}, far), "");
}

TEST(Ghosts, doNotWaitForLostPlayers) {
  EXPECT_EQ(playInStep(options, {loseTheLiving, loseTheLiving, loseTheLiving}), "");
}
