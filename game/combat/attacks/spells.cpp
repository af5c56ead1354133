// Controller: the spells of monsters, wizards and necromancers.
#include "game/combat/controller/controller.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/controller/summons.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/floor/blood.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/zones.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/hero_values.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/net/blood_net_controller.h"
#include "game/net/creature_net_controller.h"
#include "game/skills/upgrades.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

constexpr engine::Colour red{1, 0, 0, 1};

void castMagic(AIController& ai) {
  if (!harm::isRemote(*ai._creature)) ai.MagicEvent();
  show::effect(ai.healParticles, ai.object().position(), 2);
  const Creature& own = *ai._creature;
  show::soundInView(ai.object().position(), own.MagicCastSounds.empty()
                                                ? std::vector{own.WizHealSound}
                                                : own.MagicCastSounds);
}

void throwFireball(AIController& ai) {
  if (harm::isRemote(*ai._creature)) return;
  // The fallback is stored, so later throws find arrowGo in fireball straight away.
  if (!ai.fireball) ai.fireball = ai.arrowGo;
  const Vec2 front = ai.object().forward();
  const auto made = blow::makeProjectile(
      ai.fireball, Vec2(ai.object().position()) + front * ai.arrowSpawnPosOffset);
  // A necrSpAtck1 of 10 raises the damage by a factor of 1.2. If no projectile was made, or it
  // carries no ArrowController, Init is skipped.
  if (const auto ball = made ? made->get<ArrowController>() : nullptr)
    ball->Init(ai._creature->Damage() * (ai.attackDamageMod * (ai.necrSpAtck1 * 0.02f + 1)),
               {.parent = ai._creature->faction,
                .direction = front,
                .source = &ai,
                .stunMod = ai.attackStunningMod,
                .criticalMod = ai.stealthDamageMod});
}

// --- Heroes with a plain controller, without the skill system ---

// A shield makes spells cheaper.
float shieldFactor(const Creature& caster) {
  // A DamageDefence of 0.3 gives 0.7, so spells cost 70 percent. Creatures that are no heroes pay
  // the full price.
  const auto* hero = dynamic_cast<const Character*>(&caster);
  return hero && hero->Shield ? 1 - hero->Shield->DamageDefence : 1;
}

// Gathers what one cast needs, with the values as they were when it began. Since strength reads ST
// at that time, paying stamina later in the same cast does not weaken the missile. It holds
// references, so it must not outlive the controller and the hero. cheaper, strength and here are
// computed from c and hero, which therefore have to be declared first.
struct Cast {
  Controller& c;
  Character& hero;
  float cheaper = shieldFactor(hero);
  float strength = c.attackDamageMod * (hero.ST < 1.5f ? 0.4f : 1);  // for missiles
  Vec2 here = c.object().position();

  float price(float modifier) const { return cheaper * hero.GetAttackPrice(modifier); }
  void refuse() const {
    if (c.controlled) c.NoMana();
  }
};

// damage comes without Cast::strength, which launch applies; multiplying it in beforehand would
// count it twice.
struct Missile {
  Ref<SceneObject> model;
  DamageStruct damage;
  float radius = 0;
  int targets = 1;
  int neighbours = 1;
  float aside = 0;                  // sideways cells per cell forward
  std::optional<float> ahead = {};  // distance at which it appears; empty: as in the template
  float push = 0.1f;                // for each percent of push bonus from rings
};

Ref<ArrowController> launch(const Cast& cast, const Missile& missile) {
  Controller& c = cast.c;
  const Vec2 front = c.object().forward();
  const auto made = blow::makeProjectile(
      missile.model, cast.here + front * missile.ahead.value_or(c.arrowSpawnPosOffset));
  // The ArrowController may sit on a child of the model. The result is empty when none is found,
  // so callers have to test it before use.
  const Ref<ArrowController> spell = made ? made->getInChildren<ArrowController>() : nullptr;
  if (!spell) return {};
  spell->Init(missile.damage * cast.strength,
              {.parent = cast.hero.faction,
               .direction = front + front.turned(90) * missile.aside,
               .maxTargets = missile.targets,
               .maxNeighbours = missile.neighbours,
               .source = &c,
               .stunMod = c.attackStunningMod,
               .criticalChance = cast.hero.CriticalChance(),
               .criticalMod = c.stealthDamageMod,
               .explRadius = missile.radius,
               .effects = blow::mainWeaponEffects(cast.hero)});
  // With a ring bonus of 10, the default push of 0.1 adds 1, and the wizard's 0.02 adds 0.2.
  spell->addPushOnHit = cast.hero.ring_pushAttackPercentMod * missile.push;
  spell->missChance = cast.hero.debuff_missAttackChance;
  return spell;
}

void launchDarkSphere(const Cast& cast) {
  const float level = cast.c.necrSpAtck1;
  // Below level 10 the first model is used, below 20 the second, and from there on the third;
  // necroArrows needs an entry for the tier.
  const std::size_t tier = level >= 20 ? 2 : level >= 10 ? 1 : 0;
  if (const auto sphere =
          launch(cast, {cast.c.necroArrows.at(tier), cast.hero.Damage() * (level * 0.02f + 1)}))
    sphere->debuffChance = level * 0.5f + 3;
}

void launchSouls(const Cast& cast) {
  const float level = cast.c.necrSpAtck3;
  const DamageStruct damage = cast.hero.Damage() * (level * 0.03f + 1);
  const auto send = [&](float share, float radius, float aside) {
    launch(cast,
           {.model = cast.c.necroSoul, .damage = damage * share, .radius = radius, .aside = aside});
  };
  send(1, 1.4f, 0);
  // One soul goes straight in either case. From level 25, two at 0.4 fly beside it, 1.8 shares in
  // total; from level 12, one at 0.65 joins it, up to 0.3 to either side at random, 1.65 in total.
  if (level >= 25) {
    send(0.4f, 1, 0.15f);
    send(0.4f, 1, -0.15f);
  } else if (level >= 12) {
    send(0.65f, 1.3f, 3 * engine::random().range(-0.1f, 0.1f));
  }
}

void necromancerSpeedSpell(const Cast& cast) {
  if (cast.c.NecroSPD == NecromSkillSpeed::necrSpdDarkSphere) launchDarkSphere(cast);
  if (cast.c.NecroSPD == NecromSkillSpeed::necrSpdSoul) launchSouls(cast);
  blow::payStamina(cast.hero, 1, cast.cheaper);
}

void wizardSpeedSpell(const Cast& cast, WizardSkillsSpeed choice) {
  Controller& own = cast.c;
  if (cast.hero.ST <= 1) return own.NoMana();
  blow::payStamina(cast.hero, 0.5f, cast.cheaper);
  // The element is worked in before the level scales the sum of hero and weapon damage, so it
  // grows along: level 10 gives a factor of 1.5.
  const auto damageOf = [&](c::DamageTypes element, float level) {
    DamageStruct damage = cast.hero.Damage() + cast.hero.WeaponDamage();
    damage.SpreadDamagePart(element, 0.3f);
    return damage * (level * 0.05f + 1);
  };
  Missile missile;
  switch (choice) {
    case WizardSkillsSpeed::speedWizFireball:
      missile = {own.fireball, damageOf(c::DamageTypes::Fire, own.wizSpAtck1), 1.5f};
      break;
    case WizardSkillsSpeed::speedWizLightball:
      missile = {own.lightball, damageOf(c::DamageTypes::Electricity, own.wizSpAtck2), 2};
      // Set after the braces, which fill just model, damage and radius. wizSpAtck2 = 5 gives
      // floor(2.5) + 2 = 4 for both.
      missile.targets = missile.neighbours = engine::toIntFloor(own.wizSpAtck2 / 2) + 2;
      break;
    // ahead is given here, so the blade appears 0.25 in front of the hero instead of at
    // arrowSpawnPosOffset.
    case WizardSkillsSpeed::speedWizLightblade:
      missile = {.model = own.lightsword,
                 .damage = damageOf(c::DamageTypes::Light, own.wizSpAtck3),
                 .targets = 10,
                 .ahead = 0.25f};
  }
  // Has to follow the switch: the cases assign a whole new Missile, which would put push back to
  // 0.1.
  missile.push = 0.02f;
  launch(cast, missile);
}

engine::Colour puddleColour(bool poison) {
  engine::Random& dice = engine::random();
  // The ranges keep the subtractions below positive: the green of poison stays at 0.5 or more, and
  // the 0.3 of blood at 0.1 or more.
  const float pale = dice.range(0.f, 0.5f), tint = dice.range(0.f, 0.2f);
  if (poison) return {tint, 1 - pale, tint, dice.range(0.75f, 1.f)};
  return {1 - tint, 0.3f - tint, 0.3f - tint, dice.range(0.6f, 1.f)};
}

// Turns puddles of blood into poison, and back at the next use.
void toggleBloodPoison(const Cast& cast) {
  blow::payStamina(cast.hero, 3);
  // exchange flips wizPoison and returns the value from before. wizPoison therefore tells what the
  // next use will do: true turns puddles to poison, false turns them back.
  const bool poison = std::exchange(cast.c.wizPoison, !cast.c.wizPoison);
  if (!BloodManager::Instance) return;
  for (const Ref<SceneObject>& puddle : BloodManager::Instance->bloodsPool) {
    const auto trigger = puddle && puddle->isActive() ? puddle->get<PoisonTrigger>() : nullptr;
    // Compares squares: wizStrAtck2 = 2 gives 16, so puddles closer than 4 change.
    if (!trigger ||
        (Vec2(puddle->position()) - cast.here).squaredLength() >= cast.c.wizStrAtck2 * 2 + 12)
      continue;
    if (const auto sprite = puddle->getInChildren<engine::Sprite>())
      sprite->colour = puddleColour(poison);
    trigger->UsePoisoning = poison;
    if (const auto shared = puddle->get<BloodNetController>(); shared && GameManager::isOnline())
      shared->SendChangeBloodEvent(poison);
  }
}

// Returns the creature that can be taken over with the highest level; among equals, the nearest.
Ref<AIController> strongestWeakMind(const Cast& cast) {
  const float skill = cast.c.wizStrAtck1;
  Ref<AIController> best;
  // Pairs compare by level first. The squared distance is stored negated, so the nearer mob ranks
  // higher: at equal level, -1 beats -9.
  std::pair<int, float> bestRank;
  for (const auto& near : engine::physics::inCircle(cast.here, 4, engine::LayerMask::all())) {
    const Ref<Mob> mob = as<Mob>(blow::enemyOf(cast.hero, near));
    const Ref<AIController> mind = mob ? near->get<AIController>() : nullptr;
    if (!mind) continue;
    // With skill 5 and a shown level of 10, mobs up to level 20 yield for certain. The dice are
    // rolled just for higher ones, here with a chance of 0.08.
    const bool yields = float(mob->lvl) <= skill * 2 + float(shownLevel(cast.hero)) ||
                        engine::random().shareChance(skill * 0.01f + 0.03f);
    const Vec2 there = mob->object().position();
    if (!yields || mob->mobPriority != MobPriority::normal || cast.c.ObstacleToTarget(there, true))
      continue;
    const std::pair<int, float> rank{mob->lvl, -(there - cast.here).squaredLength()};
    // The first candidate is taken whatever its rank, because the initial bestRank of zeros would
    // beat a level 0 mob standing some distance away.
    if (best && rank <= bestRank) continue;
    best = mind;
    bestRank = rank;
  }
  return best;
}

void controlMind(const Cast& cast) {
  Controller& c = cast.c;
  const Ref<AIController> mind = strongestWeakMind(cast);
  // Failure costs no stamina. The peers are sent the key of the text, while the local answer is
  // translated here.
  if (!mind) {
    show::answer(cast.here, engine::texts::translate("UI/Words/Fail"), red);
    return show::textForPeers(cast.here, "UI/Words/Fail", red);
  }
  blow::payStamina(cast.hero, 3, cast.cheaper);
  SceneObject& target = mind->object();
  const Ref<SceneObject> mark =
      c.controlParticles ? engine::spawn(c.controlParticles, {target.position()}, &target)
                         : nullptr;
  show::soundEverywhere({cast.hero.WizCntrlSound});
  // One mob is held at a time. The former one is released, by network event and locally, before
  // controlledMob is overwritten, since afterwards this pointer no longer leads to it.
  if (c.controlledMob) {
    if (const auto entity = c.controlledMob->_creature->NetEntityCreature())
      entity->SendEvent_SetAsControlled(false, 0, {});
    c.controlledMob->ControllOff();
  }
  c.controlledMob = mind;
  // wizStrAtck1 = 4 gives 12 seconds. The network event, the mob and the hero's buff get the same
  // number, so that they run out together.
  const float seconds = c.wizStrAtck1 + 8;
  if (const auto entity = GameManager::isOnline() ? mind->_creature->NetEntityCreature() : nullptr)
    entity->SendEvent_SetAsControlled(true, seconds, &c.object());
  mind->Control(mark, seconds, &c.object());
  summons::showInHud(mind->_creature, c.ctrl_icon);
  if (!c.ctrl_effect) return;
  // Cloned, because the times would otherwise be written into the template ctrl_effect.
  const Ref<Buff> effect = engine::clone(c.ctrl_effect);
  effect->time(seconds);
  effect->timeReal(seconds);
  cast.hero.AddEffect(effect);
}

void wizardStrengthSpell(const Cast& cast) {
  Controller& c = cast.c;
  // Switching the magic shield is free and comes before the stamina check, so it can be turned on
  // or off with no stamina left.
  if (c.wizardSkill_Strength == WizardSkillsStrength::strengthWizMagicShield) {
    if (c.wizShield) c.wizShield->setActive(!c.wizShield->isActive());
    return show::soundEverywhere({cast.hero.WizShieldSound});
  }
  if (cast.hero.ST <= cast.price(3)) return cast.refuse();
  if (!c.controlled) return;
  c.wizardSkill_Strength == WizardSkillsStrength::strengthWizControl ? controlMind(cast)
                                                                     : toggleBloodPoison(cast);
}

void heal(const Cast& cast) {
  Character& hero = cast.hero;
  if (hero.ST < cast.price(4)) return cast.c.NoMana();
  // Checked before paying, so a heal at full health costs nothing.
  if (hero.HP >= hero.HP_max()) return;
  show::effect(cast.c.healParticles, cast.here, 2);
  show::soundEverywhere({hero.WizHealSound});
  blow::payStamina(hero, 4);
  const float amount = hero.GetAttackPrice(1.5f) + cast.c.wizStrAtck3;
  const float share = TowerMod::isActive(TowerMod::ModTypes::NoLifeSpheres) ? 0.25f : 1;
  hero.HP_cur(hero.HP + amount * share);
  // The text drops the fraction: at a share of 1, 12.7 is added and +12HP is shown.
  show::text(cast.here, "+" + engine::texts::number(std::trunc(amount) * share) + "HP",
             {0, 1, 0, 1});
}

void burnAround(const Cast& cast) {
  Controller& c = cast.c;
  Character& hero = cast.hero;
  const auto struck =
      engine::physics::inCircle(cast.here, c.wizSpec1 * 0.05f + 3, engine::LayerMask::all());
  // Computed once for all victims, from the whole list of struck colliders. Before attackDamageMod
  // and the crowd factor, wizSpec1 = 10 gives a factor of 1, and 0 gives no damage.
  const DamageStruct damage =
      hero.Damage() * (c.wizSpec1 * 0.1f * c.attackDamageMod * blow::crowdFactor(hero, struck));
  for (const Ref<engine::Collider>& thing : struck) {
    if (!thing) continue;
    const Vec2 there = thing->object().position();
    // CheckAttackMiss stands last because it shows the dodge popup: enemies behind an obstacle
    // must not show it.
    if (const Ref<Creature> enemy = blow::enemyOf(hero, thing);
        enemy && !c.ObstacleToTarget(there, true) && !c.CheckAttackMiss(enemy))
      enemy->SetDamage(damage, {.source = &c, .effects = blow::mainWeaponEffects(hero)});
    else if (const auto container = thing->get<Container>();
             container && !c.ObstacleToTarget(there))
      blow::damageContainer(hero, *container, hero.attackDamageContainers * 2);
    else if (const auto lever = thing->get<ActivateOnAttack>();
             lever && !c.ObstacleToTarget(there, true))
      lever->SetDamage(&hero);
  }
}

void castInferno(const Cast& cast) {
  if (cast.hero.ST <= cast.price(2)) return cast.refuse();
  blow::payStamina(cast.hero, 2, cast.cheaper);
  if (cast.c.fireExpl) destroy(engine::spawn(cast.c.fireExpl, {cast.here}, &cast.c.object()), 1);
  burnAround(cast);
  if (SettingsManager::NeedVibration(false))
    KeyBinding::Vibrate(0.5f, 0.1f, false, cast.hero.playerID());
  show::shake(0.2f, 0.35f);
  show::soundEverywhere({cast.hero.ExplosionSound});
}

// Returns the class whose spell is cast. A special skill can come from another class.
CharacterClasses classOf(const Character& hero, int branch) {
  const auto player = hero.get<PlayerController>();
  return branch == 2 && player && player->customSkill_Spec ? player->customSkill_Spec->defaultClass
                                                           : hero.charClass;
}

void castClassSpell(Controller& c, int branch) {
  const Ref<Character> hero = as<Character>(c._creature);
  if (!hero) return;
  const Cast cast{c, *hero};
  const CharacterClasses kind = classOf(*hero, branch);
  if (kind == CharacterClasses::NECROM) {
    if (branch == 0 && c.controlled) necromancerSpeedSpell(cast);
  } else if (branch == 0 && c.controlled) {
    wizardSpeedSpell(cast, kind == CharacterClasses::WIZARD ? c.wizardSkill_Speed
                                                            : WizardSkillsSpeed::speedWizFireball);
  } else if (branch == 1) {
    wizardStrengthSpell(cast);
  } else if (branch == 2) {
    // blackFire has no branch here, because WizSpecial starts it as a routine of its own.
    if (c.wizardSkill_Special == WizardSkillsSpecial::heal) heal(cast);
    if (c.wizardSkill_Special == WizardSkillsSpecial::inferno) castInferno(cast);
  }
}

// --- The dark flame ---

void showFlame(Controller& c, bool burns) {
  if (c.darkFlame) c.darkFlame->setActive(burns);
  if (c.anim) c.anim->set("WizSpecial", burns);
}

// Called on release and also by the exit handler of FireTimedDamage, so it has to give the same
// result when repeated.
void putOutFlame(Controller& c) {
  showFlame(c, false);
  if (c._creature) c._creature->ST_reg(4);
}

void burnAhead(Controller& c) {
  Creature& own = *c._creature;
  const Vec2 here = c.object().position();
  const auto struck =
      engine::physics::inCircle(here + c.object().forward() * 2, 2, engine::LayerMask::all());
  show::sound(here, own.FireCoroutineSound);
  c.Staing(1);
  for (const Ref<engine::Collider>& thing : struck) {
    if (!thing || c.ObstacleToTarget(thing->object().position(), true)) continue;
    if (const Ref<Creature> enemy = blow::enemyOf(own, thing); enemy && !c.CheckAttackMiss(enemy)) {
      enemy->SetDamage(own.Damage() * (c.wizSpec2 * 0.1f + 0.5f), {.source = &c});
      if (enemy && enemy->ctrl)
        enemy->ctrl->PushMeFromPoint(here, (1 + blow::pushBonus(own)) * 0.55f);
    } else if (const auto container = thing->get<Container>()) {
      blow::damageContainer(own, *container, own.attackDamageContainers * 0.75f);
    } else if (const auto lever = thing->get<ActivateOnAttack>()) {
      lever->SetDamage(&own);
    }
  }
}

}  // namespace

void Controller::WizEvent(int index) {
  using T = CharacterSkill::AnimationTriggers;
  // A PlayerController uses its skills, a plain controller the class spells, where index is the
  // branch: 0 speed, 1 strength, 2 special. For an AIController, index matters just for the magic
  // of buffs and debuffs.
  if (auto* player = dynamic_cast<PlayerController*>(this))
    return player->LastSkillAnimationEvent({T::WizAtckSpd, T::WizHeal, T::WizStr, T::WizSpecial});
  auto* ai = dynamic_cast<AIController*>(this);
  if (!ai) return castClassSpell(*this, index);
  if (index == 2 &&
      (ai->HasBehavior(BEHAVIORS::USE_MAGIC_DEBUFF) || ai->HasBehavior(BEHAVIORS::USE_MAGIC_BUFF)))
    castMagic(*ai);
  else if (ai->HasBehavior(BEHAVIORS::RUN_ATTACK))
    ai->RunAttackEvent();
  else
    throwFireball(*ai);
}

void Controller::WizSpecial(bool press) {
  // A staing of 0 blocks a press but not a release, so letting go still puts out a burning flame.
  if (press && staing == 0) return;
  Creature& own = *_creature;
  EnsureAnim();
  if (wizardSkill_Special != WizardSkillsSpecial::blackFire) {
    if (!press) return;
    // The same comparison as in castInferno, made before the animation starts, so that no gesture
    // is played for a spell that would be refused. The two have to stay alike.
    if (wizardSkill_Special == WizardSkillsSpecial::inferno &&
        own.ST <= shieldFactor(own) * own.GetAttackPrice(2))
      return NoMana();
    if (anim) anim->trigger("WizHeal");
    return;
  }
  stop(_wizFireCoroutine);  // otherwise, a second press would leave two flames burning
  if (!press) return putOutFlame(*this);
  // 0.7 matches the 0.4 paid here plus the 0.3 of a first tick.
  const bool enough = own.ST >= own.GetAttackPrice(0.7f);
  showFlame(*this, enough);
  if (!enough) return NoMana();
  blow::payStamina(own, 0.4f);
  own.ST_reg(0);
  _wizFireCoroutine = start(FireTimedDamage(0.35f));
}

engine::Routine Controller::FireTimedDamage(float cooldown) {
  const engine::OnExit end([this] { putOutFlame(*this); });
  // Measured once, so a shield changed while the flame burns does not alter its cost.
  const float stMod = shieldFactor(*_creature);
  co_await engine::seconds(0.2);
  // Hiding darkFlame from elsewhere also ends the routine. A cooldown of 0 does not enter the
  // loop, which would otherwise burn without a pause.
  while (cooldown > 0 && darkFlame && darkFlame->isActiveInHierarchy() &&
         _creature->ST > _creature->GetAttackPrice(0.3f) * stMod && _creature->HP > 0) {
    blow::payStamina(*_creature, 0.3f, stMod);
    burnAhead(*this);
    co_await engine::seconds(cooldown);
  }
  NoMana();
}
