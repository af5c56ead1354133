// The perks of wizards and necromancers at their first and last level, measured in fights.
#include "engine/core/random.h"
#include "game/items/equipment.h"
#include "game/monsters/companion.h"
#include "perk_cards.h"
#include "tests/input/duel.h"

using engine::Ref;
using engine::Vec2;
using engine::resources::find;
using Perks = PassiveSkillTypes;

// Measures perks by comparing a hero without the perk to one with it, at level 0 and level 4.
// enterWith starts each measurement afresh; then cast or press uses a skill, and loss, firstHit,
// kill or summon gives the value to compare.
class CasterPerks : public Duel {
 protected:
  Ref<PlayerController> player;
  Ref<Character> hero;

  CasterPerks() { engine::random().seed(4); }

  // A negative level means no perk, which gives the baseline. All monsters and the former hero are
  // removed first, so values of an earlier summon must be read before this is called again. Mana
  // doesn't regenerate, so that tests control it themselves.
  void enterWith(const char* who, Perks perk, int lvl) {
    if (player) destroy(Ref(&player->object()));
    for (const auto& mob : engine::findAll<Mob>()) destroy(Ref(&mob->object()));
    run.playerList.clear();
    player = enter(who);
    player->object().angle(0);
    hero = engine::as<Character>(player->_creature);
    hero->criticalChance = -100;
    hero->HP = hero->hpMax = 1000;
    hero->ST = hero->stMax = 1000;
    hero->st_reg = 0;
    if (lvl >= 0) hero->AddPassiveSkill(perkCard(perk, lvl));
    frames(2);
  }
  Ref<Mob> foe(Vec2 at) {
    const auto mob = dummy(at);
    mob->get<AIController>()->_creature = mob;
    return mob;
  }
  // A monster that already has the hero as its target and faces him, so that the first hit isn't
  // counted as a surprise attack.
  Ref<Mob> watcher(Vec2 at) {
    const auto mob = foe(at);
    mob->get<AIController>()->_target = &hero->object();
    mob->object().angle((place(player) - at).angle());
    return mob;
  }
  // Activates the skill directly, without a button; tests about pressing and refusing use press or
  // the mouse instead.
  void cast(SkillType slot) { player->GetSkill(slot)->Activate(hero->DamageFull(), player, true); }
  void press(int button, int heldFrames) {
    fake::mouseButton(button, true);
    frames(heldFrames);
    fake::mouseButton(button, false);
  }
  // Waits for the first change of health, for at most 60 frames, and returns 0 if nothing hits.
  // Later damage of the same spell is not included.
  float loss(const Ref<Mob>& victim) {
    const float before = victim->HP;
    for (int i = 0; i < 60 && victim->HP == before; ++i) frames();
    return before - victim->HP;
  }
  float firstHit() {
    const auto victim = watcher({1.2f, 0});
    cast(SkillType::SpeedAttack);
    const float lost = loss(victim);
    // Lets the spell finish before the victim goes, so that its rest can't reach the next one.
    frames(40);
    destroy(Ref(&victim->object()));
    return lost;
  }
  // One point of health against 500 damage makes the death certain, and the source credits it to
  // the hero. The place is away from the other monsters of the tests.
  void kill(c::DamageTypes type) {
    const auto victim = foe({3, 3});
    victim->mobClass = MobClassess::humanoid;
    victim->HP = 1;
    victim->SetDamage({type, 500}, {.source = player});
    frames(3);
  }
  Ref<Mob> summon() {
    cast(SkillType::SpecialSkill);
    frames(2);
    return player->SpawnedMobs.back()->get<Mob>();
  }
};

TEST_F(CasterPerks, manaPowerMakesSpellsAsStrongAsTheyAreDear) {
  enterWith("CharacterWizard", Perks::Wizard_ManaPower, -1);
  const float usual = firstHit();
  for (const auto& [lvl, percent] : {std::pair{0, 1.f}, {4, 5.f}}) {
    enterWith("CharacterWizard", Perks::Wizard_ManaPower, lvl);
    const CharacterSkill& skill = *player->characterSkillHolder_Spd.skill;
    const float price = skill.stPrice.GetPrice(player, skill.skillLvls, 1);
    // The last level also brings 3 to this bonus, which is taken off again so that the price
    // effect alone is measured. A spell for 10 mana then gains 10 % at level 0 and 50 % at level
    // 4.
    hero->PassiveSkills().AddParams(PerkEffectTypes::stats_INT_dmgBonus, lvl > 0 ? -3 : 0);
    EXPECT_NEAR(firstHit(), usual * (1 + price * percent / 100), 0.02f * usual);
  }
  int free = 0;
  // A chance of 40 % gives 160 of 400. The standard deviation is about 10, so 30 leaves room for
  // three of them. Mana and damage are set anew each time, so that the tries don't influence one
  // another.
  for (int i = 0; i < 400; ++i) {
    hero->ST = 0;
    DamageStruct damage = 10;
    free += player->characterSkillHolder_Str.skill->TryUseSt(damage, player, 1, true).first;
  }
  EXPECT_NEAR(free, 160, 30) << "casts without mana";
}

TEST_F(CasterPerks, laterLevelsGiveMore) {
  enterWith("CharacterWizard", Perks::Wizard_ManaPower, -1);
  const int cleverness = hero->Att_Intelegence();
  enterWith("CharacterWizard", Perks::Wizard_ManaPower, 4);
  EXPECT_EQ(hero->Att_Intelegence(), cleverness + 2);
  // The perk adds 2 to the 18 set here, and with its factor of 3 the bonus is 3 * 20 / 10 = 6.
  hero->Att_Intelegence(18);
  EXPECT_NEAR(hero->Damage().dmg_magic_main, 3 * 20 / 10, 0.01f);

  const auto darkness = [&] {
    // Health is put back before the blow, so both measurements start from 500.
    hero->HP = 500;
    hero->SetDamage({c::DamageTypes::Dark, 100}, {.critical = 0, .notPlayerDamage = true});
    return 500 - hero->HP;
  };
  enterWith("CharacterNecromancer", Perks::Necr_DarkEnergy, -1);
  const float usual = darkness();
  enterWith("CharacterNecromancer", Perks::Necr_DarkEnergy, 4);
  EXPECT_NEAR(darkness(), 0.8f * usual, 0.1f);
  const float weak = firstHit();
  hero->specialClassPoins = hero->specialClassPoinsMax;
  EXPECT_NEAR(firstHit(), 1.4f * weak, 0.03f * weak);
}

TEST_F(CasterPerks, arcaneOverloadTurnsSpareManaIntoLevels) {
  for (const auto& [lvl, most, ofKill] : {std::tuple{0, 10, 0}, {4, 30, 3}}) {
    enterWith("CharacterWizard", Perks::Wizard_ArcaneOverload, lvl);
    EXPECT_EQ(hero->specialClassPoinsMax, most);
    // The kill comes before the long wait, while there is still room for charges; on a full bar
    // its gain would not show.
    const int before = hero->specialClassPoins;
    kill(c::DamageTypes::Magic);
    EXPECT_EQ(hero->specialClassPoins - before, ofKill);
    frames(50 * 30);
    EXPECT_EQ(hero->specialClassPoins, most);
    // Five charges make one level: 10 give level 3, and 30 give level 7.
    EXPECT_EQ(player->characterSkillHolder_Spd.GetLvlFull(hero, SkillType::SpeedAttack),
              1 + most / 5);
  }
}

TEST_F(CasterPerks, arcaneChargesRaiseTheNextSpellAlone) {
  const auto hits = [&](int level, int charges) {
    enterWith("CharacterWizard", Perks::Wizard_ArcaneOverload, 4);
    player->characterSkillHolder_Spd.lvl = level;
    hero->specialClassPoins = charges;
    // Full mana would be turned into new charges and spoil the count, and without mana the spell
    // might be refused.
    hero->ST = 900;  // neither full nor empty
    const auto victim = watcher({1.2f, 0});
    std::vector<float> losses;
    for (int i = 0; i < 2; ++i) {
      press(0, 1);
      losses.push_back(loss(victim));
      frames(40);
    }
    EXPECT_EQ(hero->specialClassPoins, charges % 5);
    return losses;
  };
  const float weak = hits(1, 0).at(1), strong = hits(4, 0).at(1);
  EXPECT_GT(strong, 1.05f * weak);
  // 17 charges give three levels and leave 2. The first spell thus rises from level 1 to 4 and
  // hits as hard as a real level 4; the second is back at level 1.
  const auto charged = hits(1, 17);
  EXPECT_NEAR(charged.at(0), strong, 0.01f * strong);
  EXPECT_NEAR(charged.at(1), weak, 0.01f * weak);
}

TEST_F(CasterPerks, manaPowerIsAskedOnceForEachPressWithoutMana) {
  constexpr int presses = 60;
  const struct {
    const char* skill;
    int button;
  } cases[] = {{"skill_wizBlackFire", 2}, {"skill_wizPoison", 1}, {"skill_wizInferno", 2}};
  for (const auto& [skill, button] : cases)
    for (const int percent : {0, 40}) {
      SCOPED_TRACE(testing::Message() << skill << " with " << percent << " %");
      enterWith("CharacterWizard", Perks::Wizard_ManaPower, percent > 0 ? 4 : -1);
      player->GetSkill(SkillType(button))->skill = find<CharacterSkill>(skill);
      hero->st_reg = -10;  // so that no mana comes back
      hero->ST = 0;
      const auto victim = watcher({1.2f, 0});
      int casts = 0;
      for (int i = 0; i < presses; ++i) {
        fake::mouseButton(button, true);
        frames(5);
        // Five frames after the press, a hero who is still idle was refused. Holding the button
        // for 40 more frames must not draw the chance again, or the rate would rise above 40 %.
        const bool isRefused = player->anim->state() == "Idle";
        frames(40);
        if (isRefused) EXPECT_EQ(player->anim->state(), "Idle") << "the button is still down";
        fake::mouseButton(button, false);
        frames(60);
        casts += !isRefused;
      }
      // 40 % of 60 presses are 24, with a standard deviation of nearly 4. Without the perk not a
      // single cast is allowed, so there is no tolerance.
      EXPECT_NEAR(casts, presses * percent / 100, percent > 0 ? 9 : 0);
      EXPECT_EQ(victim->HP<victim->HP_max(), percent> 0);
    }
}

TEST_F(CasterPerks, summonsAreStrongerAndGrowOnDarkEnergy) {
  enterWith("CharacterNecromancer", Perks::Necr_SummonUpper, -1);
  const auto plain = summon();
  // Copied now, because the next enterWith destroys this summon.
  const float health = plain->HP_max(), damage = plain->attackDamage;
  const int level = plain->lvl;
  for (const auto& [lvl, moreHealth, moreDamage] : {std::tuple{0, 1.15f, 1.1f}, {4, 1.6f, 1.45f}}) {
    enterWith("CharacterNecromancer", Perks::Necr_SummonUpper, lvl);
    const auto strong = summon();
    EXPECT_NEAR(strong->HP_max() / health, moreHealth, 0.05f);
    EXPECT_NEAR(strong->attackDamage / damage, moreDamage, 0.05f);
  }
  for (const auto& [lvl, ofKill, most] : {std::tuple{0, 1, 3}, {4, 3, 15}}) {
    enterWith("CharacterNecromancer", Perks::Necr_DarkEnergy, lvl);
    kill(c::DamageTypes::Dark);
    EXPECT_EQ(hero->specialClassPoins, ofKill);
    // Seven kills would bring 7 or 21 points, which the limit cuts to 3 or 15.
    for (int i = 0; i < 6; ++i) kill(c::DamageTypes::Dark);
    EXPECT_EQ(hero->specialClassPoins, most);
    // The summon takes all the energy at once: its level rises by at least that much, and nothing
    // is left.
    EXPECT_GE(summon()->lvl, level + most);
    EXPECT_EQ(hero->specialClassPoins, 0);
  }
}

TEST_F(CasterPerks, painFlowsToTheSummonsAndBonesGuardTheirMaster) {
  const auto taken = [&](float damage) {
    // Protection left over from an earlier blow would make this one look weaker.
    hero->_defenceAfterDamage = false;
    const float before = hero->HP;
    hero->SetDamage({c::DamageTypes::Dark, damage}, {.critical = 0, .notPlayerDamage = true});
    return before - hero->HP;
  };
  enterWith("CharacterNecromancer", Perks::Necr_PainFlow, -1);
  const float usual = taken(20);
  for (const auto& [lvl, share] : {std::pair{0, 0.15f}, {4, 0.4f}}) {
    enterWith("CharacterNecromancer", Perks::Necr_PainFlow, lvl);
    const auto sharer = summon();
    const float before = sharer->HP;
    // At a share of 0.4 the hero keeps 60 % of his usual loss, and the summon's health must fall
    // as well.
    EXPECT_NEAR(taken(20), usual * (1 - share), 0.03f * usual);
    EXPECT_LT(sharer->HP, before);
  }

  for (const auto& [lvl, most] : {std::pair{0, 5.f}, {4, 24.f}}) {
    enterWith("CharacterNecromancer", Perks::Necr_BoneCloak, lvl);
    // More kills than needed, so that the cloak reaches its limit at both levels.
    for (int i = 0; i < 30; ++i) kill(c::DamageTypes::Dark);
    EXPECT_EQ(hero->perk_bonusHP_bonesCloak, most);
    const auto near = watcher({1, 0});
    // A blow of 200 is far more than the cloak's 5 or 24 points, yet nothing gets through, and the
    // cloak is used up.
    EXPECT_EQ(taken(200), 0) << "the bones take a whole hit";
    EXPECT_EQ(hero->perk_bonusHP_bonesCloak, 0);
    frames(2);
    // The burst hurts a monster nearby at the last level, but not at the first.
    EXPECT_EQ(near->HP<near->HP_max(), lvl> 0) << "they burst";
  }
}
