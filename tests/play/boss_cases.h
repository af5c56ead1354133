/*
 * Lists which boss stands in which scene and how strong a hero must be for it, and opens an arena
 * where only the chosen boss is left. A test picks an entry, or writes its own, and passes it to
 * enter() together with a class.
 */
#pragma once

#include "tests/play/arena.h"

// The bosses whom a hero of this strength can beat, and where they stand.
struct BossCase {
  // The boss is given by the name of its template, which must match exactly to be found in the
  // scene.
  const char *scene, *boss;
  Arena::Strength hero;
};
// Some tests take the first two entries by index and others search by boss, so these two must keep
// their places and a boss should appear only once.
constexpr BossCase bossCases[] = {{"floor_prisonBoss", "Boss_Ghost", {90, 13}},
                                  {"floor_waterDungBoss", "Boss_Paladin", {110, 15}},
                                  {"_miniBoss_DARK_WIZ", "MiniBoss_DARK_WIZARD", {420, 17}},
                                  {"_miniBoss_BUTCHER", "MiniBoss_BUTCHER", {420, 17}},
                                  {"_miniBoss_GIANT_SPIDER", "MiniBoss_GIANT_SPIDER", {420, 17}},
                                  {"_miniBoss_JACK", "MiniBoss_JACK_KILLER", {420, 17}},
                                  {"_miniBoss_JACK_Hunter", "MiniBoss_JACK_HUNTER", {420, 17}},
                                  {"sandbox_bosses", "H_GoblinOfficer", {200, 12}},
                                  {"sandbox_bosses", "H_DeadEater", {200, 12}},
                                  {"sandbox_bosses", "H_ChainedOne", {200, 12}},
                                  {"sandbox_beasts", "H_GiantRat", {200, 12}},
                                  {"sandbox_beasts", "H_SkeletonGiant", {240, 12}},
                                  {"sandbox_beasts", "H_ZombieGuardian", {240, 12}},
                                  {"sandbox_masters", "Hero_Butcher", {240, 12}},
                                  {"sandbox_masters", "Hero_JackKiller", {240, 12}},
                                  {"sandbox_masters", "Hero_JackHunter", {240, 12}},
                                  {"_miniBoss_SUN_MONK", "MiniBoss_SUN_MONK", {345, 16}}};

// With that one alone.
inline Arena enter(engine::Game& game, const BossCase& c, CharacterClasses hero) {
  Arena arena(game, c.scene, hero, c.hero);
  // A scene such as sandbox_bosses holds several bosses, which would otherwise join the fight.
  // With a misspelt name all of them are destroyed and arena.boss isn't set here.
  for (const engine::Ref<BossAI>& one : engine::findAll<BossAI>())
    if (one->object().templateName() == c.boss)
      arena.boss = one;
    else
      engine::destroy(engine::Ref(&one->object()));
  return arena;
}
