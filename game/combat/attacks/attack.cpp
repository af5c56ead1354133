// Controller: how an attack begins.
#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/attacks/attack_numbers.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/nouns.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/net/creature_net_controller.h"
#include "game/skills/upgrades.h"

using engine::Ref;

namespace {

// An attack that is being prepared.
struct Start {
  Controller& c;
  Creature& creature;
  AIController* ai;          // null: not controlled by the AI
  PlayerController* player;  // null: not controlled by a player
  bool around = false;       // the trail surrounds the creature instead of lying ahead

  // The comparison is strict: with ST equal to GetAttackPrice(1), canAfford(1) is false.
  bool canAfford(float price) const { return creature.ST > creature.GetAttackPrice(price); }
  // For attacks that a tired creature may still make: the bonus from its level shrinks to 65 %
  // instead of the attack being refused. At huntSpAtck1 = 10, the bonus of 0.5 becomes 0.325.
  float staminaFactor() const { return canAfford(1) ? 1 : 0.65f; }
  void play(const char* trigger) const { c.anim->trigger(trigger); }
  // The result replaces the rangeMod that resetModifiers has set, it is not multiplied into it.
  // With a creature's rangeMod of 0.2, a factor of 1.15 gives 1.15 * 1.2 = 1.38.
  float withRangeBonus(float factor) const { return factor * (creature.rangeMod + 1); }

  void swing() const {
    // All four conditions must hold. Players, bosses, humans and creatures with
    // defaultAttackAnimation use the normal trigger.
    bool slow = ai && !dynamic_cast<BossAI*>(ai) && !ai->defaultAttackAnimation &&
                creature.faction != c::Factions::Human;
    play(slow ? "AttackSlow" : "Attack");
  }
  // Creatures that are drawn for each direction lack some animations.
  void shoot(const char* usual) const {
    auto mob = dynamic_cast<Mob*>(&creature);
    // Heroes are not mobs, so they get the usual trigger, as do directional mobs of the classes
    // not named here.
    if (c.anim_directionalMove && mob) {
      if (mob->customClassIndex == CharacterClasses::WIZARD) return play("WizAtckSpd");
      if (mob->customClassIndex == CharacterClasses::WARRIOR ||
          mob->customClassIndex == CharacterClasses::BERSERKER)
        return play("knives360");
    }
    play(usual);
  }
};

// Stamina is only compared here, never taken. A refused attack ends in NoMana without a trigger.
// The branches for the AI skip the comparison.
void warriorStrengthAttack(Start& s, int skill) {
  Controller& c = s.c;
  if (skill == 0) {
    if (!s.canAfford(1)) return c.NoMana();
    // Level 10 gives 0.5 + 1.85 = 2.35 times the damage.
    c.attackDamageMod = c.warStrAtck1 * 0.05f + 1.85f;
    c.rangeMod = s.withRangeBonus(1);
    s.play("AttackStr");
  } else if (skill == 1 && s.ai) {
    c.attackSpeedMod = 1.4f;
    c.attackDamageMod = 1.5f;
    c.rangeMod = s.withRangeBonus(1.15f);
    s.play("AttackStr");
  } else if (skill == 1) {
    s.canAfford(1.4f) ? s.play("ArchExpl") : c.NoMana();
  } else if (s.ai) {
    // Zero cancels the forward share that resetModifiers has just set, and around does the same
    // for the trail, so that this attack is centred on the creature.
    c.attackDistanceMod = 0;
    c.attackDamageMod = c.warStrAtck3 * 0.05f + 1.6f;
    c.rangeMod = s.withRangeBonus(c.warStrAtck3 * 0.03f + 1.27f);
    // The stun modifier falls while damage and range grow: from level 0 to level 10 it goes from
    // 0.6 to 0.5, and the damage from 1.6 to 2.1.
    c.attackStunningMod = 0.6f - c.warStrAtck3 * 0.01f;
    s.around = true;
    s.play("Attack360");
  } else if (!c.HasShieldToThrow()) {
    // The same skill both throws the shield and calls it back. Calling it back needs no stamina.
    c.ShieldThrowReturns();
  } else {
    s.canAfford(1) ? s.play("t_throwShield") : c.NoMana();
  }
}

void archerSpeedAttack(Start& s, int skill) {
  Controller& c = s.c;
  if (skill == 1) {
    float level = c.archSpAtck2;
    // Unlike canAfford, this accepts stamina that exactly equals the price.
    float fresh = s.creature.ST >= s.creature.GetAttackPrice(1) ? 1 : 0.65f;
    // The gain per level drops from 0.05 to 0.03 at level 15, where both formulas give 1.85 for a
    // fresh archer. Level 20 gives 2.0 when fresh. When tired, the level itself is scaled there:
    // (13 - 15) * 0.03 + 1.85 = 1.79.
    c.attackSpeedMod =
        level < 15 ? level * 0.05f * fresh + 1.1f : (level * fresh - 15) * 0.03f + 1.85f;
  } else if (skill == 2 && s.player) {
    // Only players get more arrows, and pay for them with a slower attack. Level 9 gives 3, level
    // 10 gives 5 and level 20 gives 7. Others make a plain shot with the values from
    // resetModifiers.
    c.attackSpeedMod = 0.75f;
    c.multiArch = c.archSpAtck3 < 10 ? 3 : c.archSpAtck3 < 20 ? 5 : 7;
  }
  s.shoot("Arch");
}

void archerStrengthAttack(Start& s, int skill) {
  Controller& c = s.c;
  // The first skill may use up the last of the stamina, the other two need more than the price.
  // This comes before any modifier is changed.
  bool enough = skill == 0 ? s.creature.ST >= s.creature.GetAttackPrice(2) : s.canAfford(2);
  if (!enough) return c.NoMana();
  if (skill == 0) c.attackSpeedMod = 1.15f;
  if (skill == 1) {
    // Adds to the 1 from resetModifiers, so level 10 gives 1.5 when attacking from stealth.
    if (c.stealth) c.attackDamageMod += c.archStrAtck2 * 0.05f;
    c.attackSpeedMod = 0.7f;
    c.attackStunningMod = 1.3f;
    c.stealthDamageMod = 2;
  }
  if (skill == 2) c.arrowThroughs = 2;
  s.shoot("ArchStr");
}

void hunterSpeedAttack(Start& s, int skill) {
  Controller& c = s.c;
  // Indexing by skill is within bounds because dispatch passes a remainder of 3 and has turned
  // away negative numbers.
  const float levels[] = {c.huntSpAtck1 * 0.05f, c.huntSpAtck2 * 0.03f, c.huntSpAtck3 * 0.05f};
  c.attackDamageMod = levels[skill] * s.staminaFactor() + 1;
  if (skill == 2) c.rangeMod = s.withRangeBonus(c.huntSpAtck3 * 0.03f + 1.15f);
  s.play(skill == 2 ? "AttackStr" : "attackForward");
}

void hunterStrengthAttack(Start& s, int skill) {
  // The first and third skills share one trigger and are not refused for lack of stamina.
  if (skill != 1) return s.play("t_crossbowLH");
  if (!s.canAfford(1.5f)) return s.c.NoMana();
  // AI creatures that are not drawn for each direction go on to the slower bow animation below
  // instead.
  if (!s.ai || s.c.anim_directionalMove) return s.play("t_crossbowVolley");
  s.c.attackSpeedMod = 0.8f;
  s.play("ArchStr");
}

void berserkerSpeedAttack(Start& s, int skill) {
  Controller& c = s.c;
  const float fresh = s.staminaFactor();
  const float levels[] = {c.bersSpAtck1 * 0.05f, c.bersSpAtck2 * 0.04f, c.bersSpAtck3 * 0.06f};
  c.attackDamageMod = levels[skill] * fresh + 1;
  // Tiredness reduces only the part that comes from the level, not the base of 0.15. Level 10
  // gives 0.45 when fresh and 0.3 * 0.65 + 0.15 = 0.345 when tired.
  if (skill == 0) c.slowlyChance = c.bersSpAtck1 * 0.03f * fresh + 0.15f;
  if (skill == 1) c.defenceDebuffChance = c.bersSpAtck2 * 0.03f * fresh + 0.15f;
  s.swing();
}

void berserkerStrengthAttack(Start& s, int skill) {
  Controller& c = s.c;
  if (skill == 0) {
    s.around = true;
    // No trigger is set here: the loop checks stamina itself and then repeats its blows until it
    // is stopped, the stamina runs out or the creature dies.
    return c.BersRotateAttackLoop(true);
  }
  if (skill == 1) return s.play("DarkOn");
  c.attackSpeedMod = 0.8f;
  c.attackDamageMod = c.bersStrAtck3 * 0.05f + 1.25f;
  c.rangeMod = s.withRangeBonus(c.bersStrAtck3 * 0.02f + 1.08f);
  s.play("AttackStr");
}

void dispatch(Start& s, int index) {
  // A negative number would give a negative remainder, and so an index before the start of the
  // levels arrays.
  if (index < 0) return;
  Controller& c = s.c;
  const int skill = index % 3;
  // Splits the number into branch and skill: 41 has skill 2 and branch 39, which is
  // berserkerStrength. A number without a case, such as 48, plays nothing, yet AttackRPC still
  // sets the cooldown of an AI creature.
  switch (index - skill) {
    case attacks::warriorSpeed: {
      const float levels[] = {c.warSpAtck1, c.warSpAtck2, c.warSpAtck3};
      c.attackDamageMod = levels[skill] * 0.03f + 1;
      return s.swing();
    }
    case attacks::warriorStrength:
      return warriorStrengthAttack(s, skill);
    case attacks::archerSpeed:
      return archerSpeedAttack(s, skill);
    case attacks::archerStrength:
      return archerStrengthAttack(s, skill);
    case attacks::wizardSpeed:
      return s.play("WizAtckSpd");
    case attacks::wizardStrength:
      return s.play("WizStr");
    case attacks::hunterSpeed:
      return hunterSpeedAttack(s, skill);
    case attacks::hunterStrength:
      return hunterStrengthAttack(s, skill);
    case attacks::berserkerSpeed:
      return berserkerSpeedAttack(s, skill);
    case attacks::berserkerStrength:
      return berserkerStrengthAttack(s, skill);
    case attacks::necromancerSpeed:  // skill 1, the breath, is held and not handled here
      if (skill == 0) c.attackDamageMod = c.necrSpAtck1 * 0.02f * s.staminaFactor() + 1;
      if (skill == 2) c.attackDamageMod = c.necrSpAtck3 * 0.03f * s.staminaFactor() + 1;
      if (skill != 1) s.play("WizAtckSpd");
  }
}

// Decides which attacks a lunge may replace and which ones vary their animation.
bool isOrdinaryBlow(int index) {
  const int branch = index - index % 3;
  return branch == attacks::warriorSpeed || branch == attacks::hunterSpeed ||
         branch == attacks::berserkerSpeed;
}

// Attack asks this before it tells other games, and AttackRPC asks again because it can be called
// without Attack.
bool canAttack(const Controller& c) {
  return c.anim && !c._lockAttacks && c.staing > 0 && c.nextAttack < engine::time::nowSeconds();
}

bool usesLunge(const PlayerController* player) {
  return player && player->customSkill_Spd &&
         player->customSkill_Spd->skillEffect == SO_Skill::SkillEffects::spdAttack_Lunge;
}

// Must run before dispatch: the attacks set only the modifiers they change, so the rest would
// otherwise carry over from the previous attack.
void resetModifiers(Controller& c) {
  Ref<Character> hero = as<Character>(c._creature);
  c.attackDamageMod = c.attackStunningMod = c.attackSpeedMod = 1;
  c.multiArch = c.arrowThroughs = 1;
  // A hero with a bonus of 0.2 gets 1.2 * 0.6 = 0.72, everyone else 0.6.
  c.attackDistanceMod = (hero ? hero->attackDistanceMod + 1 : 1) * 0.6f;
  c.rangeMod = c._creature->rangeMod;
  c.stunAttack = false;
}

void placeTrail(const Start& s) {
  const Controller& c = s.c;
  if (!c.attackTrail || !s.creature.coll) return;
  // With a radius of 0.5, an attackDistance of 1 and a modifier of 0.6, the trail lies 1.1 ahead.
  float ahead = s.creature.coll->radius() + s.creature.attackDistance * c.attackDistanceMod;
  c.attackTrail->localPosition({s.around ? 0 : ahead, 0, 0});
  c.attackTrail->localAngle(-90);
  c.attackTrail->localScale(std::clamp(s.creature.attackRange * c.rangeMod * 1.5f, 1.f, 5.f));
}

}  // namespace

void Controller::Attack(int index) {
  if (dynamic_cast<PlayerController*>(this)) return;  // heroes attack through their skills
  if (GameManager::Instance && GameManager::Instance->_isConnected) {
    Ref<CreatureNetController> entity = _creature->NetEntityCreature();
    if (entity && engine::net::isShared(entity->object())) {
      // Only the game that decides about a shared creature goes on. Testing canAttack here keeps
      // it from announcing an attack that AttackRPC would then refuse.
      if (!engine::net::decides(entity->object()) || !canAttack(*this)) return;
      entity->SendEvent_Attack(index, true);
    }
  }
  // Also reached after the event was sent, so the deciding game carries out the attack itself.
  AttackRPC(index);
}

void Controller::AttackRPC(int index) {
  if (!canAttack(*this)) return;
  Start start{*this, *_creature, dynamic_cast<AIController*>(this),
              dynamic_cast<PlayerController*>(this)};
  // Must come before dispatch. Warrior's skill 2 becomes 27, for example, so the lunge takes its
  // damage from huntSpAtck1 and plays the forward attack.
  if (usesLunge(start.player) && isOrdinaryBlow(index)) index = attacks::hunterSpeed;
  resetModifiers(*this);
  if (anim_randomAttackIndexes >= 1 && isOrdinaryBlow(index))
    ChangeRandomAnimation(anim_randomAttackIndexes);
  dispatch(start, index);

  // Counts from now even if dispatch ended in NoMana, so a tired monster does not retry at once.
  // Players get no cooldown here.
  if (!start.player) nextAttack = engine::time::nowSeconds() + _creature->attackCD;
  Ref<Character> hero = as<Character>(_creature);
  if (start.player && hero) {
    anim->set("speedAttack", std::clamp(hero->AttackSpeed(1, true), 0.f, 2.8f));
    // Agility of 50 doubles the speed. From 120 on, it stays at 3.4.
    anim->set("speedSkills", 1 + std::clamp(float(hero->Att_Agility()) * 0.02f, 0.f, 2.4f));
  } else {
    anim->set("speedAttack", _creature->AttackSpeed());
    // Monsters of other players' games get no AI step, which would otherwise do this.
    if (start.ai && !dynamic_cast<BossAI*>(start.ai)) start.ai->applyAnimationSpeed();
  }
  // Comes last because it reads the range, the distance and the around flag that dispatch may have
  // changed.
  placeTrail(start);
}

void Controller::ChangeRandomAnimation(int randomIndexMax) {
  if (!object().isActiveInHierarchy()) return;
  stop(tempRandomAttack);
  // The numbers go round in order rather than by chance: with a maximum of 2, they run 0, 1, 2 and
  // then 0 again.
  tempRandomAttack =
      start(RandomAnimationCoroutine(randPrev + 1 > randomIndexMax ? 0 : randPrev + 1));
}

// Takes effect at once, because the attack that begins now chooses its animation by this value.
engine::Routine Controller::RandomAnimationCoroutine(int index) {
  randPrev = index;
  if (EnsureAnim()) anim->set("randomAttack", float(index));
  co_return;
}

void Controller::NoMana() {
  const auto now = engine::time::nowSeconds();
  if (now < nextNoManaDelay) return;
  // Repeated presses within 0.3 seconds stay silent and do not extend the pause. The time is set
  // before the player test, so it also moves for creatures that show no message.
  nextNoManaDelay = now + 0.3f;
  if (!dynamic_cast<PlayerController*>(this) || (IsConnected() && !_creature->NetConfirm())) return;
  show::answer(object().position(), nounInside(engine::texts::translate("UI/Words/NoMP")),
               {0, 1, 1, 1}, 1.1f);
  show::menuSound(AssetsContainerManager::shared(&AssetsContainerManager::sfx_noMana));
}

// Starts or ends a block. Warriors who start one get the buff of their chosen special skill.
void Controller::Block(bool press) {
  if (EnsureAnim()) anim->set("Block", press);
  Ref<Character> hero = as<Character>(_creature);
  // Everyone plays the block animation, but what follows is for warriors only.
  if (!hero || hero->charClass != CharacterClasses::WARRIOR) return;
  if (press) {
    const Ref<Buff> powers[] = {shield_Mirror, shield_PushOnDamage, shield_UndeadStun};
    auto chosen = std::size_t(warriorSkill_Special);
    // A negative value becomes a huge one in the cast, so this one comparison rules out both ends.
    // A power that is not set is skipped too.
    if (chosen < std::size(powers) && powers[chosen]) hero->AddEffect(powers[chosen]);
  } else if (auto player = dynamic_cast<PlayerController*>(this)) {
    CharacterSkillHolder* skill = player->GetLastActiveSkill();
    // Letting go of the block also ends a skill that still counts as pressed.
    if (skill && skill->wasPressed) player->LastSkillStop(true);
  }
  // Happens at the start and at the end of a block alike.
  if (!HasShieldToThrow()) ShieldThrowReturns();
}

void Controller::BlockWasPressed(bool value) { blockWasPressed = value; }

void Controller::AnimHyperArmorState(int state) { hyperArmor = state != 0; }
