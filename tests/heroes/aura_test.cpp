// Effects around a hero: auras, the pictures of perks, and the pulse of cursed armour.
#include "engine/core/time.h"
#include "game/combat/effects/aura_manager.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "perk_cards.h"
#include "tests/input/duel.h"

using engine::Ref;
using engine::resources::find;

class AuraTest : public Duel {
 protected:
  AuraManager& auras = services->add<AuraManager>();
  Ref<PlayerController> player = enter("CharacterWarrior");
  Ref<Character> hero = engine::as<Character>(player->_creature);

  Ref<Mob> other(engine::Vec2 at, c::Factions faction) {
    const Ref<Mob> mob = dummy(at);
    mob->faction = faction;
    mob->ctrl = mob->get<Controller>();
    auras.RegisterCreature(mob);
    return mob;
  }
  void waitForAuras(const Ref<Mob>& mob = {}) {
    for (int i = 0; i < 3; ++i) {
      frames(30);
      if (mob) mob->UpdateBuffs();
    }
  }
  static float wallOn(const Ref<Creature>& creature) {
    const auto buff = creature->BuffsGet(BuffTypes::ArmorDefence_Mod);
    return buff ? buff->value() : 0;
  }
  std::string shown() const {
    std::string names;
    for (const auto& [key, object] : hero->effectManager->activeEffects)
      if (object) names += object->templateName();
    return names;
  }
};

TEST_F(AuraTest, auraReachesAlliesInItsRingAndEndsOnlyItsOwnEffects) {
  auras.maxCreaturesPerFrame = 1;
  const auto ally = other({2.9f, 0}, hero->faction), far = other({0, 3.1f}, hero->faction);
  const auto enemy = other({-2, 0}, c::Factions::Monster);
  const auto slow = engine::clone(find<Debuff>("eff_d_onAttack_slowdown"));
  slow->source(player);
  slow->time(100);
  enemy->AddEffect(slow);
  hero->AddPassiveSkill(perkCard(PassiveSkillTypes::Warrior_GroupBlock));
  waitForAuras(enemy);
  EXPECT_EQ(shown(), "AuraRing");
  EXPECT_EQ(std::tuple(wallOn(hero), wallOn(ally), wallOn(far), wallOn(enemy)),
            std::tuple(4, 4, 0, 0));
  EXPECT_TRUE(enemy->BuffsContainsType(DebuffTypes::Slowly));

  hero->AddPassiveSkill(perkCard(PassiveSkillTypes::Warrior_GroupBlock, 1));
  ally->object().position({3.2f, 0});
  waitForAuras(ally);
  EXPECT_EQ(std::pair(wallOn(hero), wallOn(ally)), std::pair(7.f, 0.f));
  EXPECT_EQ(shown(), "AuraRing");

  hero->OnDie();
  engine::time::scale(1);  // death slows down time; no run ends it here
  hero->object().setActive(true);
  hero->alive = true;
  hero->SetGhostState();
  waitForAuras();
  EXPECT_EQ(wallOn(hero), 7) << "who comes back has his aura again";

  hero->AddEffect(find<Buff>("eff_b_altarDefence"));
  waitForAuras();
  auras.RegisterAuraSource(hero);  // called for each new perk
  waitForAuras();
  EXPECT_EQ(hero->buffsList.size(), 2u) << "a blessing of the same kind lasts beside it";
  auras.setEnabled(false);
  EXPECT_EQ(hero->buffsList.size(), 1u);
}

TEST_F(AuraTest, perkShowsWhenReadyAlsoAfterANewLevelAndFlashesWhenUsed) {
  const auto type = PassiveSkillTypes::Warrior_BlockThunder;
  hero->Shield = find<SO_ItemShield>("roundShield");
  for (const int lvl : {0, 1}) {
    hero->AddPassiveSkill(perkCard(type, lvl));
    frames(2);
    EXPECT_EQ(shown(), "Crackle") << lvl;
  }
  player->OnAcitvateSkill(player->characterSkillHolder_Spec.skill);
  EXPECT_EQ(shown(), "Thunder");
  frames(60);
  EXPECT_EQ(shown(), "");

  hero->AddPassiveSkill(perkCard(PassiveSkillTypes::DamagePain));
  for (const auto& [share, looks] : {std::pair(0.3f, "Fury"), {1.f, ""}}) {
    hero->HP = share * hero->HP_max();
    frames(2);
    EXPECT_EQ(shown(), looks);
  }
}

TEST_F(AuraTest, cursedArmourAnswersDebuffsAgainstMonstersInSight) {
  const auto curse = engine::makeAsset<ItemEffectArmor>();
  curse->effect = ArmorEffect::cursePulseDamageOnDebuff;
  curse->customLvlValues = {25};
  curse->customValue = 40;
  hero->Body = engine::clone(find<SO_ItemBody>("breastplate"));
  hero->Body->effects = {curse};
  hero->RecalculateCursePulseOnDebuffFromEquipment();
  hero->criticalChance = -100;
  const auto near = dummy({3.5f, 0}), far = dummy({0, 5}), hidden = dummy({-3, 0});
  wall({-1.5f, 0}, {1, 1});
  for (const auto& mob : {near, far, hidden}) {
    mob->get<AIController>()->_creature = mob;
    mob->get<AIController>()->_target = &hero->object();
    mob->object().angle(180);
    mob->mobClass = MobClassess::animal;
    run.mobsAI.push_back(mob->get<AIController>());
  }
  const auto pulse = [&](int pause) {
    frames(pause);
    near->HP = 1000;
    near->_defenceAfterDamage = false;
    hero->AddEffect(find<Debuff>("eff_d_onAttack_slowdown"));
    return 1000 - near->HP;
  };
  // The living take 25 % more darkness damage.
  const float quarter = 1.25f * (float(hero->Damage()) + hero->WeaponDamageNormalized()) / 4;
  EXPECT_NEAR(pulse(0), quarter, 0.1f);
  EXPECT_EQ(pulse(10), 0);
  EXPECT_NEAR(pulse(10), quarter, 0.1f);
  EXPECT_EQ(far->HP + hidden->HP, 20000);
}
