/*
 * Pairs each boss with a scene and a hero's strength, and turns such a case into an Arena that is
 * ready for the fight. The Arena loads the scene and strengthens the hero; enter() then leaves
 * only the wanted boss.
 */
#pragma once

#include "tests/play/runs/arena.h"

// Bosses with their scenes, and the strength that a hero needs to beat them.
struct BossCase {
  // The boss is named by its template, because several cases share one sandbox scene.
  const char *scene, *boss;
  Arena::Strength hero;
};
// The Arena scales by these numbers: {130, 15} multiplies health by 130 / 80 and damage by 15 / 6,
// so a hero with 80 health gets 130, and one with 60 gets 97.5.
constexpr BossCase bossCases[] = {{"floor_prisonBoss", "Boss_Ghost", {90, 13}},
                                  {"floor_waterDungBoss", "Boss_Paladin", {150, 20}},
                                  {"_miniBoss_DARK_WIZ", "MiniBoss_DARK_WIZARD", {130, 15}},
                                  {"_miniBoss_BUTCHER", "MiniBoss_BUTCHER", {130, 15}},
                                  {"_miniBoss_GIANT_SPIDER", "MiniBoss_GIANT_SPIDER", {130, 14}},
                                  {"_miniBoss_JACK", "MiniBoss_JACK_KILLER", {130, 15}},
                                  {"_miniBoss_JACK_Hunter", "MiniBoss_JACK_HUNTER", {130, 15}},
                                  {"sandbox_bosses", "H_GoblinOfficer", {110, 13}},
                                  {"sandbox_bosses", "H_DeadEater", {110, 13}},
                                  {"sandbox_bosses", "H_ChainedOne", {110, 13}},
                                  {"sandbox_beasts", "H_GiantRat", {110, 13}},
                                  {"sandbox_beasts", "H_SkeletonGiant", {110, 13}},
                                  {"sandbox_beasts", "H_ZombieGuardian", {110, 13}},
                                  {"sandbox_masters", "Hero_Butcher", {120, 14}},
                                  {"sandbox_masters", "Hero_JackKiller", {120, 14}},
                                  {"sandbox_masters", "Hero_JackHunter", {120, 13}},
                                  {"sandbox_masters", "H_SunMonk", {110, 13}},
                                  {"_miniBoss_SUN_MONK", "MiniBoss_SUN_MONK", {130, 15}}};

// Enters the boss's place, and removes all other bosses.
inline Arena enter(engine::Game& game, const BossCase& c, CharacterClasses hero) {
  Arena arena(game, c.scene, hero, c.hero);
  // The Arena took the first boss it found, which may be the wrong one. The name must occur in the
  // scene, or every boss is removed.
  for (const engine::Ref<BossAI>& one : engine::findAll<BossAI>())
    if (one->object().templateName() == c.boss)
      arena.boss = one;
    else
      engine::destroy(engine::Ref(&one->object()));
  return arena;
}
