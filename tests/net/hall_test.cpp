// A hall whose doors close behind the first one who enters.
#include <gtest/gtest.h>

#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/monsters/bosses/boss_ai.h"
#include "tests/meeting.h"
#include "tests/party.h"

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};

void enterLast(Partner& partner) {
  constexpr engine::Vec3 threshold{18, 7.2f, 0};
  meetInRoom(partner, 2);
  goDownTogether(partner, "floor_waterDungBoss", 5);
  engine::SceneObject& hero = GameManager::localHero()->object();
  partner.run(1);
  if (partner.number == 1) hero.position(threshold);
  partner.until(
      "he faces the boss",
      [&] {
        const auto boss = BossAI::InstanceOnFloor;
        return hero.position().y > threshold.y && boss->hp1->object().isActiveInHierarchy() &&
               boss->_creature->lockAsTarget;
      },
      10);
  partner.meet("all face the boss");
  const auto bar = BossAI::InstanceOnFloor->hp1;
  if (partner.number == 0) BossAI::InstanceOnFloor->_creature->SetDamage(DamageStruct(1e6f));
  partner.until("his bar goes with him", [&] { return !bar->object().isActiveInHierarchy(); });
  partner.meet("all have seen him fall");
}

}  // namespace

TEST(SharedHall, leavesNobodyOutside) {
  EXPECT_EQ(playInStep(options, {enterLast, enterLast}), "");
}
