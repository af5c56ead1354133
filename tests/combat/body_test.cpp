/*
 * Checks what a creature's body carries for a while: arrows stuck in it, a shake, immortality,
 * other footstep particles and the visuals of perks and equipment. The tests call the creature's
 * methods directly on the bare monsters and heroes of Arena and then let frames pass. Durations
 * are given in seconds and waits in frames of 0.02 s, so a different frame length would shift the
 * expectations. Besides the change itself, they check that it ends once, completely, and without
 * undoing what something else has set.
 */
#include "arena.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/monsters/companion.h"

using engine::Ref;
using engine::SceneObject;

// Its arrows are in flight, at a speed of 10, when they hit.
class OnTheBody : public Arena {
 protected:
  static Ref<SceneObject> arrow() {
    const auto object = engine::createObject("arrow");
    object->add<engine::Body>().velocity({10, 0});
    object->add<engine::CircleCollider>();
    return object;
  }
};

TEST_F(OnTheBody, arrowsStickAndSlowDownUntilTheyFallOut) {
  Mob& mob = monster();
  const auto body = engine::createObject("Hero_warrior", &mob.object());
  Character& archer = hero({5, 0});
  // Each stuck arrow of this archer takes 10 percent of the speed, so three leave 0.7.
  archer.PassiveSkills().AddParams(PerkEffectTypes::stats_arrowStuckCount_slowdown, 10);
  const auto first = arrow();
  first->position({0.2f, 0});
  // This arrow stays for 0.1 s, the others for 1 s. After 2 + 6 frames, or 0.16 s, only the first
  // has fallen out and the speed is back at 0.8.
  mob.AddArrowStuck(first, 0.1f, archer.ctrl);
  mob.AddArrowStuck(arrow(), 1, archer.ctrl);
  mob.AddArrowStuck(arrow(), 1, archer.ctrl);
  EXPECT_EQ(first->parent(), body);
  EXPECT_FLOAT_EQ(mob.ctrl->speedMod_arrowStucks, 0.7f);
  // Still flying, it would have moved by 0.4 in these two frames.
  frames(2);
  EXPECT_FLOAT_EQ(first->position().x, 0.2f);  // it no longer flies
  frames(6);
  EXPECT_FALSE(first);
  EXPECT_FLOAT_EQ(mob.ctrl->speedMod_arrowStucks, 0.8f);
  mob.DestroyArrows();
  EXPECT_EQ(mob.GetArrowsStuckCount(), 0);
  EXPECT_EQ(mob.ctrl->speedMod_arrowStucks, 1);
  // 1.2 s is longer than the arrows would have stayed. Their end must not give back speed that
  // DestroyArrows() has already returned.
  frames(60);
  EXPECT_EQ(mob.ctrl->speedMod_arrowStucks, 1);

  // Twelve arrows would take 120 percent, but the speed stops at 0 instead of -0.2.
  for (int i = 0; i < 12; ++i) mob.AddArrowStuck(arrow(), 1, archer.ctrl);
  EXPECT_EQ(mob.ctrl->speedMod_arrowStucks, 0);  // no creature walks backwards
  mob.DestroyArrows();
  mob.alive = false;
  mob.AddArrowStuck(arrow(), 1, archer.ctrl);
  EXPECT_EQ(mob.GetArrowsStuckCount(), 0);
}

TEST_F(OnTheBody, temporaryChangesEnd) {
  Mob& mob = monster();
  const auto body = engine::createObject("Hero_warrior", &mob.object());
  mob.start(mob.ShakeCoroutine(0.2f, 0.1f));
  bool moved = false;
  // Eight frames, 0.16 s, lie within the shake of 0.2 s. Five more pass its end, and the body has
  // to be back at exactly zero.
  for (int i = 0; i < 8; ++i) {
    frames(1);
    const engine::Vec2 at = body->localPosition();
    moved = moved || at != engine::Vec2();
    EXPECT_LE(std::max(std::abs(at.x), std::abs(at.y)), 0.1f);
  }
  EXPECT_TRUE(moved);
  frames(5);
  EXPECT_EQ(engine::Vec2(body->localPosition()), engine::Vec2());

  const auto immortality = mob.start(mob.ImmortalCoroutine());
  EXPECT_TRUE(mob.Immortal);
  // Stopping the coroutine early has to undo its change just as its normal end does.
  mob.stop(immortality);
  EXPECT_FALSE(mob.Immortal);
  // The coroutine now finds the flag already set, so it must not clear it when it ends.
  mob.Immortal = true;  // as if set by something else
  mob.start(mob.ImmortalCoroutine());
  frames(60);
  EXPECT_TRUE(mob.Immortal);

  mob.TempChangeFootsteps({body}, 0.1f);
  // The second call replaces the particles of the first, giving 2 and not 3. The end of the first
  // after 0.1 s must not remove them either; they go after 0.2 s.
  mob.TempChangeFootsteps({body, body}, 0.2f);
  EXPECT_EQ(mob.StepsParticles.size(), 2);
  frames(8);
  EXPECT_EQ(mob.StepsParticles.size(), 2);
  frames(8);
  EXPECT_TRUE(mob.StepsParticles.empty());
}

TEST_F(OnTheBody, onlyLastingCompanionsShowPerks) {
  const auto glow = engine::createTemplate("glow");
  std::vector<PassiveVisualEffect> effects(3);
  for (auto& effect : effects)
    effect.effectPrefab = glow, effect.target = VisualEffectTarget::MercenariesAndPets;
  effects[1].requiredLevel = 3;
  effects[2].target = VisualEffectTarget::Weapon;
  MobPet& pet = engine::createObject("pet")->add<MobPet>();
  const struct {
    MobPet::companionTypes kind;
    int level, shown;
  } cases[] = {{MobPet::companionTypes::summon, 5, 0},
               {MobPet::companionTypes::mercenary, 1, 1},
               {MobPet::companionTypes::constantPet, 3, 2}};
  // All cases use the same pet, so its children add up. The last case expects 2 because the effect
  // shown before isn't added again; the third effect is for weapons and never counts.
  for (auto [kind, level, shown] : cases) {
    pet.companionType = kind;
    pet.AddPerkVisualEffect(PassiveSkillTypes::TemperedFlesh, level, effects);
    EXPECT_EQ(pet.object().childCount(), shown) << engine::enumName(kind);
  }
  // Asking twice for the same visual adds one child, 2 + 1 = 3. Clearing removes that one and
  // leaves the two of the perks.
  pet.EnsureCompanionEquipmentVisual(ArmorEffect{1}, glow);
  pet.EnsureCompanionEquipmentVisual(ArmorEffect{1}, glow);
  EXPECT_EQ(pet.object().childCount(), 3);
  pet.ClearCompanionEquipmentVisuals();
  EXPECT_EQ(pet.object().childCount(), 2);
}
