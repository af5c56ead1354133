/*
 * Puts a boss next to a blocking warrior under a damage-mirroring buff, and expects the blow to
 * cost no health and to leave the boss in its parried animation state.
 */
#include "game/combat/effects/effect_asset.h"
#include "game/monsters/bosses/boss_ai.h"
#include "tests/input/duel.h"

class Parry : public Duel {};

TEST_F(Parry, stopsABossWhoseBlowIsThrownBack) {
  using engine::resources::find;
  const auto player = enter("CharacterWarrior");
  Creature& hero = *player->_creature;
  const auto officer = find<engine::SceneObject>("Bosses/H_GoblinOfficer");
  const auto boss = engine::spawn(officer, engine::Place{{1.2f, 0}, 180})->get<BossAI>();
  frames(5);
  // Switched off, so that no move of its own interferes with the blow below.
  boss->setEnabled(false);
  const auto mirror = engine::makeAsset<Buff>();
  mirror->buffType = BuffTypes::DamageMirror;
  mirror->_time = mirror->_timeReal = 1;
  hero.AddEffect(mirror);
  player->anim->set("Block", true);
  const float health = hero.HP;
  hero.SetDamage(20, {.source = boss});
  EXPECT_EQ(hero.HP, health);
  frames(3);
  EXPECT_EQ(boss->anim->state(), "Parried");
}
