/*
 * Two heroes, a host's and a guest's, fight in one boss arena after another, in two games that run
 * in step and must agree about each fight. fightAll() goes down to the arena, lets provoke()
 * collect the boss's moves, compares these and its health, then has the guest strike it down and
 * compares what remains. Both sides run the same function, so steps that run frames or talk to the
 * partner must stay outside conditions that hold for one player only.
 */
#include <gtest/gtest.h>

#include <fmt/format.h>

#include <set>

#include "engine/animation/animator.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "tests/meeting.h"
#include "tests/party.h"

namespace {

const engine::GameOptions options{.content = "content", .baked = "baked", .headless = true};

constexpr const char* arenas[] = {
    "floor_catacombsBoss", "floor_prisonBoss",   "floor_waterDungBoss",
    "_miniBoss_BUTCHER",   "_miniBoss_DARK_WIZ", "_miniBoss_GIANT_SPIDER",
    "_miniBoss_JACK",      "_miniBoss_SUN_MONK", "_miniBoss_JACK_Hunter"};

using BossRef = engine::Ref<BossAI>;

// Shield and defence are ignored, so that the boss's armour does not soften the blow, and the
// local hero is named as its source.
void strike(BossAI& boss, float damage) {
  boss._creature->SetDamage(damage, {.source = GameManager::localHero()->ctrl,
                                     .ignoreShield = true,
                                     .ignoreDefencePersent = 100});
}

// The guest wakes the boss, and both stay within its reach. Returns everything that it did.
std::string provoke(Partner& partner, const BossRef& boss) {
  if (partner.number == 1) strike(*boss, 5);
  const auto animator = boss->get<engine::Animator>();
  // A set forgets order and repetition, so the two games only have to agree on which moves
  // occurred.
  std::set<std::string> blows;
  const auto watch = [&](int frames) {
    for (int frame = 0; frame < frames; ++frame) {
      // At frames 0, 120, 240 and so on the heroes return to their sides of the boss, 1.5 to the
      // left and to the right, since it may have moved away.
      if (frame % 120 == 0)
        GameManager::localHero()->object().position(
            boss->object().position() + engine::Vec3(partner.number ? 1.5f : -1.5f, 0, 0));
      partner.frame();
      if (const std::string& now = animator->state(); now != "Walk" && now != "Idle")
        blows.insert(now);
    }
  };
  watch(15 * 60);
  boss->setEnabled(false);  // starts nothing new, but everybody sees its last move end
  watch(4 * 60);
  boss->setEnabled(true);
  std::string all;
  for (const std::string& blow : blows) all += blow + " ";
  return all;
}

std::string remains() {
  return fmt::format("{} bosses, {} monsters, {} drops", engine::findAll<BossAI>().size(),
                     engine::findAll<Mob>().size(), engine::findAll<ItemDrop>().size());
}

void fightAll(Partner& partner) {
  meetInRoom(partner, 2);
  partner.pause = 2;
  for (const std::string arena : arenas) {
    goDownTogether(partner, arena, 5);
    partner.run(1);
    GameManager::localHero()->Immortal = true;
    const BossRef boss = BossAI::InstanceOnFloor;
    const std::string blows = provoke(partner, boss);
    partner.meet(arena + ": it did", blows);
    partner.meet(arena + ": its most health", fmt::format("{:.0f}", boss->_creature->HP_max()));
    // Health is exchanged as a number, not met as text, because a gap of up to 0.2 is accepted.
    const float health = boss->_creature->HP;
    for (const auto& [who, theirs] :
         partner.exchange(arena + ": its health", std::to_string(health)))
      if (std::abs(std::stof(theirs) - health) > 0.2f)
        throw std::runtime_error(fmt::format("{}: {} left, not {}", arena, health, theirs));
    // Up to ten blows of 1000. The reference is tested before each, as the boss may be gone after
    // an earlier one, but both games run on equally.
    for (int hits = 0; hits < 10; ++hits) {
      if (partner.number == 1 && boss && boss->_creature->alive) strike(*boss, 1000);
      partner.run(1);
    }
    partner.meet(arena + ": what is left", remains());
  }
}

}  // namespace

TEST(SharedBosses, areFoughtTogether) { EXPECT_EQ(playInStep(options, {fightAll, fightAll}), ""); }
