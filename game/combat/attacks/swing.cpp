// Controller: what a swing or thrust does to everything it hits.
#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/hit/hit_stop_service.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/hero_values.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"

using engine::Ref;
using engine::Vec2;

namespace {

// One swing and its attacker. Hits can change the controller's attackDamageMod, so it is reset for
// each victim.
struct Swing {
  // References, not Refs: a Swing lives within one attack and must not outlive the controller and
  // its creature.
  Controller& c;
  Creature& own;
  Character* hero;   // null: a monster
  AIController* ai;  // null: controlled by a player or a test
  PlayerController* player;
  // hitCreature multiplies attackDamageMod in for each victim; pierce does not, so HunterAttack
  // puts it in beforehand.
  DamageStruct damage;
  bool power;
  float crowd = 1;  // factor of weapons that hit harder among many enemies
};

constexpr engine::Colour blue{0, 0, 1, 1};

// A creature that is not a Mob belongs to no class, so heroes never match.
bool isOfClass(const Creature& creature, std::initializer_list<MobClassess> classes) {
  auto mob = dynamic_cast<const Mob*>(&creature);
  return mob && std::find(classes.begin(), classes.end(), mob->mobClass) != classes.end();
}
void give(Creature& victim, const Ref<IEffect>& effect) {
  if (effect) victim.AddEffect(effect);
}

// --- Creatures ---

void drainMana(Swing& s, Creature& victim) {
  // With full mana nothing moves, and the victim keeps its own. Otherwise the share is half the
  // attacker's damage: 15 gives 7.5, which the text rounds up to +8.
  if (s.own.ST >= s.own.ST_max()) return;
  const float share = float(s.own.Damage()) * 0.5f;
  s.own.ST_cur(s.own.ST + share);
  show::text(s.c.object().position(), "+" + engine::texts::number(std::ceil(share)), blue);
  victim.ST_cur(victim.ST - share);
}

void poisonAndCut(AIController& ai, Creature& victim) {
  const auto level = float(shownLevel(victim));
  // A single spider hardly poisons a hero of any level, but a pack does.
  const bool isHero = dynamic_cast<const Character*>(&victim);
  // A mob's poison grows by 4 a level: level 10 gets 40, and from level 25 on it stays at 100.
  const float poison = isHero ? 8 : std::clamp(level * 4, 4.f, 100.f);
  if (ai.HasBehavior(BEHAVIORS::POISON_ATTACK)) victim.AddPoison(poison);
  // Bleeding follows the level for heroes too: 4 up to level 20, 7 at level 35, 10 from level 50
  // on.
  if (ai.HasBehavior(BEHAVIORS::BLEED_ATTACK)) victim.AddBleed(std::clamp(level * 0.2f, 4.f, 10.f));
}

// These effects are also sent to the other players.
void weaken(AIController& ai, Creature& victim) {
  // The chance is drawn before the behaviour is checked, so the random sequence moves on even for
  // monsters without the debuff.
  if (engine::random().shareChance(0.05f) && ai.HasBehavior(BEHAVIORS::MELEE_ATTACK_DEBUFF))
    give(victim, ai.AttackDebuff);
  if (engine::random().shareChance(0.2f) &&
      ai.HasAdditionalBehavior(ADDITIONAL_BEHAVIORS::ATTACK_SLOWDOWN))
    if (Ref<AssetsContainerManager> shared = AssetsContainerManager::Instance())
      give(victim, shared->eff_d_onAttack_slowdown);
}

void addMonsterHitEffects(Swing& s, Creature& victim) {
  Controller& c = s.c;
  auto hero = dynamic_cast<Character*>(&victim);
  if (s.ai->HasBehavior(BEHAVIORS::ADD_DAMAGE_IF_ENEMY_WEAPON) && hero && hero->Weapon)
    c.attackDamageMod += 0.4f;
  poisonAndCut(*s.ai, victim);
  // Rolled only where the attacker is not remote: the effects are sent on from there, and a second
  // roll elsewhere could add them again.
  if (!harm::isRemote(*c._creature)) weaken(*s.ai, victim);
  if (s.ai->HasBehavior(BEHAVIORS::VAMPIRE_MP)) drainMana(s, victim);
  // A boss hits any Mob 2.25 times as hard, even one that is a boss itself; the 0.7 is for other
  // monsters that strike a boss.
  if (dynamic_cast<BossAI*>(s.ai) && dynamic_cast<Mob*>(&victim))
    c.attackDamageMod *= 2.25f;
  else if (is<BossAI>(victim.ctrl))
    c.attackDamageMod *= 0.7f;
}

void addWarriorHitEffects(Swing& s, Creature& victim) {
  Controller& c = s.c;
  using enum MobClassess;
  // Values without a case add nothing. The class bonuses are added, not multiplied: 1 becomes 1.25
  // against a humanoid.
  switch (c.warriorSkill_Speed) {
    case WarriorSkillsSpeed::spd1_Gumanoid:
      if (isOfClass(victim, {humanoid})) c.attackDamageMod += 0.25f;
      break;
    case WarriorSkillsSpeed::spd2_Undead:
      if (isOfClass(victim, {undead, demon})) c.attackDamageMod += 0.1f;
      break;
    case WarriorSkillsSpeed::spd3_Blood:
      // The chance is 15% plus 1% per point of warSpAtck3, so 5 points give 20%. The undead and
      // mechanisms do not bleed.
      if (!engine::random().shareChance(c.warSpAtck3 * 0.01f + 0.15f) ||
          isOfClass(victim, {undead, mechanism}) || !c.BloodDebuff)
        break;
      // Each wound gets its own asset, because its value depends on the attacker's damage now;
      // writing it into c.BloodDebuff would change the template for later wounds.
      Ref<Debuff> wound = engine::makeAsset<Debuff>();
      wound->CopyEffect(*c.BloodDebuff);
      wound->value(float(s.own.Damage()) * 0.25f);
      victim.AddEffect(wound);
  }
}

// Gives mana if the blow kills.
void drinkBlood(Swing& s, const Creature& victim) {
  // Must run before SetDamage, as it compares the expected damage with the HP still left. With
  // damage 20, weapon 10 and a modifier of 1, a player's blow counts as a kill up to 31 HP. s.hero
  // must not be null.
  Controller& c = s.c;
  const float damage = float(s.own.Damage()), weapon = float(s.hero->WeaponDamage());
  if ((damage + (s.player ? weapon : 0)) * c.attackDamageMod < victim.HP - 1) return;
  // 5% plus 2% per point of bersSpAtck3: 5 points return 15%.
  const float share = c.bersSpAtck3 * 0.02f + 0.05f;
  show::text(
      c.object().position(),
      "+" + engine::texts::number(std::ceil((damage * c.attackDamageMod + weapon) * share), "F1"),
      blue);
  s.own.ST_cur(s.own.ST + std::ceil((damage + weapon) * c.attackDamageMod * share));
}

void addHeroHitEffects(Swing& s, Creature& victim) {
  Controller& c = s.c;
  // The penalty for low mana comes first, so a warrior's class bonus is still added in full: 0.6 +
  // 0.25 = 0.85, not 0.75.
  if (s.hero->ST < 1.5f) c.attackDamageMod *= 0.6f;
  if (s.hero->charClass == CharacterClasses::WARRIOR) addWarriorHitEffects(s, victim);
  if (s.hero->charClass != CharacterClasses::BERSERKER) return;
  if (c.bersSkill_Speed == BerserkerSkillsSpeed::bersAtckStun &&
      engine::random().shareChance(c.slowlyChance))
    give(victim, c.SlowlyDebuff);
  if (c.bersSkill_Speed == BerserkerSkillsSpeed::bersAtckDefence &&
      engine::random().shareChance(c.defenceDebuffChance))
    give(victim, c.hunterSignDebuff);
  if (c.bersSkill_Speed == BerserkerSkillsSpeed::bersAtckBloodMP) drinkBlood(s, victim);
}

float pushStrength(const Swing& s) {
  if (s.power) return 1.5f;
  // The bonus counts twice, as a factor and as an addition: 0 gives 0.8, and 0.1 gives 0.88 + 0.1
  // = 0.98.
  const float ring = blow::pushBonus(s.own);
  return 0.8f * (1 + ring) + ring;
}

// Returns false if the victim dodged: the routine then needs no frame for it.
bool hitCreature(Swing& s, Creature& victim) {
  // The order matters: the effects settle attackDamageMod before SetDamage delivers the blow, and
  // push and stun follow it. A victim that cannot be struck returns true just like a hit.
  Controller& c = s.c;
  if (victim.Immortal || victim.faction == s.own.faction ||
      c.ObstacleToTarget(victim.object().position(), true))
    return true;
  if (c.CheckAttackMiss(&victim)) return false;
  victim.stunningMod = c.attackStunningMod;
  if (s.ai) addMonsterHitEffects(s, victim);
  if (!s.power && s.hero) addHeroHitEffects(s, victim);

  HitTerms terms{.critical = blow::criticalChance(s.own),
                 .source = &c,
                 .strAttack = s.power,
                 .effects = blow::weaponEffects(s.own)};
  // A hunter with this skill strikes harder at victims with 30% of their HP or less, so 30 of 100
  // qualifies. The blow gains 20 critical plus huntSpAtck3 and does not push.
  const bool executes = s.hero && s.hero->charClass == CharacterClasses::HUNTER &&
                        c.hunterSkill_Speed == HunterSkillsSpeed::huntAtckRange &&
                        victim.HP <= 0.3f * victim.HP_max();
  if (executes) terms.critical += 20 + c.huntSpAtck3;
  victim.SetDamage(s.damage * (c.attackDamageMod * s.crowd), terms);
  if (!executes && victim.ctrl)
    victim.ctrl->PushMeFromPoint(c.object().position(), pushStrength(s));
  if (c.stunAttack && !blow::isBoss(victim)) give(victim, s.own.stuning);
  return true;
}

// --- Things ---

void hitThing(Swing& s, const engine::Collider& coll) {
  // Containers are kept apart because a hidden one must not be struck, and a player's hit on a
  // visible one also goes to HitStopService.
  const Ref<Container> container = coll.get<Container>();
  if (!container) {
    blow::hitThing(s.c, coll);
  } else if (!blow::isHidden(s.c, coll)) {
    blow::hitContainer(s.c, coll, *container);
    if (s.player) HitStopService::TryFromPlayerContainerHit(s.player);
  }
}

// --- In a line ---

void pierce(Swing& s, Creature& victim) {
  // The thrust's counterpart of hitCreature. It leaves attackDamageMod alone, so one damage value
  // serves everyone on the line.
  Controller& c = s.c;
  victim.stunningMod = c.attackStunningMod;
  if (s.ai) poisonAndCut(*s.ai, victim);
  if (c.stunAttack && !blow::isBoss(victim)) give(victim, s.own.stuning);
  victim.SetDamage(s.damage, {.critical = s.hero ? s.hero->CriticalChance() : 1,
                              .source = &c,
                              .effects = blow::weaponEffects(s.own)});
  // As in pushStrength the bonus counts twice, here from a base of 0.75: 0.1 gives 0.825 + 0.1 =
  // 0.925.
  const float ring = blow::pushBonus(s.own);
  if (victim.ctrl) victim.ctrl->PushMeFromPoint(c.object().position(), (ring + 1) * 0.75f + ring);
}

void pierce(Swing& s, const engine::Collider& coll) {
  const Ref<Creature> victim = coll.get<Creature>();
  if (!victim) return hitThing(s, coll);
  // Sight is tested to the collider's own offset point, which may lie away from the object's
  // position.
  if (victim->faction != s.own.faction &&
      !s.c.ObstacleToTarget(coll.object().pointToWorld(coll.offset()), true) &&
      !s.c.CheckAttackMiss(victim))
    pierce(s, *victim);
}

// The values follow the order of Swing's fields, so the two must change together; crowd keeps its
// 1. The controller must already have its creature, which is dereferenced here.
Swing makeSwing(Controller& c, const DamageStruct& damage, bool power) {
  return {c,
          *c._creature,
          dynamic_cast<Character*>(c._creature.get()),
          dynamic_cast<AIController*>(&c),
          dynamic_cast<PlayerController*>(&c),
          damage,
          power};
}

}  // namespace

void Controller::HunterAttack() {
  using T = CharacterSkill::AnimationTriggers;
  // A player's thrust ends here, handed to LastSkillAnimationEvent; the rest is for other
  // controllers.
  if (auto player = dynamic_cast<PlayerController*>(this))
    return player->LastSkillAnimationEvent({T::attackForward, T::Attack, T::AttackStr});
  show::sound(object().position(), _creature->HitSound);
  _creature->ST_cur(_creature->ST - _creature->GetAttackPrice(0.5f));
  Swing thrust = makeSwing(*this, _creature->Damage() * attackDamageMod, false);
  // An attackDistance of 2 with a modifier of 1 reaches 4.6. The ray collects everything within
  // that, so the first victim does not stop the thrust.
  const float reach = _creature->attackDistance * 2.3f * attackDistanceMod;
  for (const engine::physics::Hit& hit :
       engine::physics::rayAll(object().position(), object().forward(), reach, targets))
    if (hit.collider) pierce(thrust, *hit.collider);
  CheckWallSparks();
}

// One victim a frame, so that a crowd costs no hitch.
engine::Routine Controller::OverlapAttackEventCoroutine(std::vector<Ref<engine::Collider>> struck,
                                                        DamageStruct damage, bool powerAttack) {
  Swing swing = makeSwing(*this, damage, powerAttack);
  // Taken from the whole list before the first blow, so the factor stays the same as victims fall.
  swing.crowd = blow::crowdFactor(swing.own, struck);
  // Kept so that each victim starts afresh: 1.25 against a humanoid falls back to 1 for the next
  // one.
  const float default_attackDamageMod = attackDamageMod;
  for (auto one = struck.rbegin(); one != struck.rend(); ++one) {
    Ref<engine::Collider> coll = *one;
    // Frames pass between victims, so a collider may have gone or been switched off since the list
    // was made.
    if (!coll || !coll->object().isActiveInHierarchy()) continue;
    if (Ref<Creature> victim = coll->get<Creature>()) {
      attackDamageMod = default_attackDamageMod;
      if (!hitCreature(swing, *victim)) continue;
    } else {
      hitThing(swing, *coll);
    }
    co_await engine::nextGameFrame();
  }
}
