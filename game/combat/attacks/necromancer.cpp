// Controller: the necromancer's attacks.
#include "game/combat/controller/controller.h"

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/equipment.h"

using engine::Ref;

namespace {

constexpr int breakableLayer = 25;

// Keeps the flag, the flame and the animation in step. Necr_AttackSpd_Health compares the button
// with this flag, so changing one without the others could make it ignore a press or a release.
void showBreath(Controller& c, bool on) {
  c.necrBreathActive = on;
  if (c.necroFire) c.necroFire->setActive(on);
  if (c.anim) c.anim->set("WizSpecial", on);
}

DamageStruct breathDamage(Controller& c) {
  DamageStruct damage = c._creature->Damage();
  if (const Ref<Character> hero = as<Character>(c._creature)) {
    if (dynamic_cast<PlayerController*>(&c)) damage = damage + hero->WeaponDamage() * 0.35f;
    damage = damage - DamageStruct(float(hero->Att_Strength()) * 0.25f);
  }
  // A necrSpAtck2 of 20 gives 1.5 times attackDamageMod.
  return damage * (c.attackDamageMod * (1 + c.necrSpAtck2 * 0.025f));
}

// Drains life from the victim. At full health, the caster deals less damage and gains nothing.
void drain(Controller& c, const Ref<Creature>& victim, float growth) {
  Creature& own = *c._creature;
  const DamageStruct damage = breathDamage(c) * growth;
  // The reduced hit also leaves out the weapon effects and the push.
  if (own.HP >= own.HP_max()) return victim->SetDamage(damage * 0.6f, {.source = &c});
  victim->SetDamage(damage, {.source = &c, .effects = blow::mainWeaponEffects(own)});
  // At necrSpAtck2 = 10, 100 damage returns 100 * 0.06 = 6 HP, or 1.5 under NoLifeSpheres.
  const float life = float(damage) * (c.necrSpAtck2 * 0.005f + 0.01f);
  own.AddHP(TowerMod::isActive(TowerMod::ModTypes::NoLifeSpheres) ? life / 4 : life);
  if (const float push = blow::pushBonus(own); push > 0 && victim && victim->ctrl)
    victim->ctrl->PushMeFromPoint(c.object().position(), push);
}

// Returns true if it was a creature, which was then drained.
bool breatheOn(Controller& c, const engine::Collider& thing, float growth) {
  Creature& own = *c._creature;
  const engine::SceneObject& object = thing.object();
  const engine::Vec3 here = c.object().position();
  const Ref<Container> container = thing.get<Container>();
  // Measured to the collider's offset point, which may lie away from the object's origin. Behind
  // an obstacle, the breath reaches destroyable walls and, closer than about 1.4, containers on
  // the breakable layer.
  if (c.ObstacleToTarget(object.pointToWorld(thing.offset()), true)) {
    if (const auto wall = thing.get<DestroyableWall>())
      wall->strike(c.object(), 0.6f, false);
    else if (container && object.layer == breakableLayer &&
             (object.position() - here).squaredLength() < 2)
      blow::damageContainer(own, *container, own.attackDamageContainers);
  } else if (const Ref<Creature> other = thing.get<Creature>()) {
    // Returning false here keeps allies and missed attacks from raising the growth in
    // NecroHealCoroutine.
    if (other->faction == own.faction || c.CheckAttackMiss(other)) return false;
    drain(c, other, growth);
    return true;
  } else if (container) {
    blow::damageContainer(own, *container, own.attackDamageContainers);
  } else if (const auto lever = thing.get<ActivateOnAttack>()) {
    lever->SetDamage(&own);
  }
  return false;
}

}  // namespace

void Controller::Necr_AttackSpd_Health(bool press) {
  // Also swallows the release that follows a breath which has ended by itself, because the
  // routine's exit handler has already cleared the flag.
  if (press == necrBreathActive) return;
  const bool on = press && _creature->ST >= _creature->GetAttackPrice(0.2f) && !IsLockAttacks();
  EnsureAnim();
  showBreath(*this, on);
  if (!on) return stop(_necroHealCoroutine);
  blow::payStamina(*_creature, 0.4f);
  speed_mod = 0.4f;
  // Speed and regeneration are changed before the routine starts, because its exit handler sets
  // them to 1 and 4 and must have the last word.
  _creature->ST_reg(0);
  _necroHealCoroutine = start(NecroHealCoroutine(0.35f));
}

engine::Routine Controller::NecroHealCoroutine(float cooldown) {
  const engine::OnExit end([this] {
    showBreath(*this, false);
    speed_mod = 1;
    if (_creature) _creature->ST_reg(4);
  });
  // A faster weapon shortens the pause: a SpeedAttack of 0.6 gives 0.35 * 0.8 = 0.28 seconds. From
  // 3 upwards the result is no longer positive, and the loop below does not start.
  if (const Ref<Character> hero = as<Character>(_creature); hero && hero->Weapon)
    cooldown *= 1 - hero->Weapon->SpeedAttack() / 3;
  float growth = 0.3f;  // increases with every creature that is drained
  while (cooldown > 0 && necroFire && necroFire->isActiveInHierarchy() && _creature->HP > 0) {
    blow::payStamina(*_creature, 0.2f);
    const auto hits = engine::physics::rayAll(object().position(), object().forward(), 4, targets);
    Staing(1);
    // growth rises within the same tick, so creatures later in the list are hit harder. It goes
    // 0.3, 0.45, 0.6, 0.75, 0.9, 1.05, then by 0.08 until about 1.4, and by 0.03 after that,
    // without an upper limit.
    for (const engine::physics::Hit& hit : hits)
      if (hit.collider && breatheOn(*this, *hit.collider, growth))
        growth += growth < 1 ? 0.15f : growth < 1.4f ? 0.08f : 0.03f;
    show::sound(object().position(), _creature->FireCoroutineSound);
    co_await engine::seconds(cooldown);
    if (_creature->ST < _creature->GetAttackPrice(0.2f) || _creature->HP <= 0) co_return NoMana();
  }
}

// The creature is summoned when the button is released.
void Controller::NecrSpecial(bool press) {
  specPressed = press && GameManager::isInGame();
  if (specPressed) return;
  // specTimeDestroyed suppresses the summoning for one release and is then cleared.
  if (!specTimeDestroyed && EnsureAnim()) anim->trigger("t_spawnCreature");
  specTimePress = 0;
  specTimeDestroyed = false;
}

void Controller::Necr_StrAttack_RUNES() {
  _creature->ST >= _creature->GetAttackPrice(4) ? Necr_CreateRune() : NoMana();
}
