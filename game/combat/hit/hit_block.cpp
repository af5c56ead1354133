// Stages of a hit: the shield, and perks that take effect before it.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/hit/hit.h"
#include "game/combat/hit/shield_flash.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/objects/spawners.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/skill_slots.h"
#include "game/heroes/perks/perk.h"
#include "game/monsters/bosses/boss_paladin.h"
#include "game/monsters/champions/boss_officer.h"
#include "game/monsters/companion.h"
#include "game/skills/caster.h"
#include "game/skills/effects/spawn.h"
#include "game/skills/effects/traces.h"

namespace {

using engine::as;
using engine::Ref;
using engine::Vec2;
using Assets = AssetsContainerManager;
using Perks = PerkEffectTypes;
using Skill = CharacterSkill;

bool isBlocking(const Creature& creature) {
  const auto animator = creature.ctrl ? creature.ctrl->anim : Ref<engine::Animator>();
  return animator && animator->getBool("Block");
}

CharacterSkillHolder* specialSkill(const Character& hero) {
  const auto player = as<PlayerController>(hero.ctrl);
  CharacterSkillHolder* holder = player ? player->GetSkill(SkillType::SpecialSkill) : nullptr;
  return holder && holder->skill ? holder : nullptr;
}

void shakeCamera(const Character& hero) {
  const auto player = as<PlayerController>(hero.ctrl);
  if (player && CameraController::Instance)
    CameraController::Instance->Shake(player->playerID(), 0.14f, 0.12f, false);
}

// --- Perks that raise the shield ---

// Gives the hero the bonuses of the blocking skill for a single hit.
class BorrowedBlockSkill {
 public:
  ~BorrowedBlockSkill() { apply(-1); }
  void borrow(Character& hero) {
    hero_ = &hero;
    const CharacterSkillHolder* holder = specialSkill(hero);
    if (!holder || holder->skill->animationID != Skill::AnimationTriggers::Block) return;
    for (const SkillState& state : holder->skill->skillStates)
      if (state.stateType == SkillState::StateTypes::CustomEffectWhileActive)
        given_.emplace_back(state.customEffect,
                            engine::toIntTowardZero(state.GetResult(std::max(holder->lvl, 1))));
    apply(1);
  }

 private:
  void apply(int sign) {
    if (!hero_) return;
    for (auto [type, value] : given_) hero_->PassiveSkills().AddParams(type, sign * value);
  }
  Ref<Character> hero_;
  std::vector<std::pair<Perks, int>> given_;
};

bool tryAutoBlock(Character& hero, const Hit& hit) {
  if (hero.ST > 1.5f &&
      engine::random().percentChance(valueOf(Ref(&hero), Perks::perk_war_autoBlockChance)))
    return true;
  int pause = 0;
  if (hero.charClass != CharacterClasses::WARRIOR || totalOf(hit.damage) < 1.2f * hero.HP ||
      !hero.HasPassiveParam(Perks::perk_war_autoBlockDeathDamageTimer, pause) ||
      engine::time::nowSeconds() <= hero.perk_autoBlockDeathDmgTimer)
    return false;
  hero.perk_autoBlockDeathDmgTimer = engine::time::nowSeconds() + static_cast<float>(pause);
  return true;
}

// --- Perks that take effect when a hero is hit ---

void tryTemperedFlesh(Character& hero, Hit& hit) {
  if (!engine::random().percentChance(valueOf(hit.hero, Perks::special_chanceReduceGetDamageTwice)))
    return;
  hit.damage.Multiply(0.5f);
  if (const auto perk = hero.PassiveSkills().GetSkill(PassiveSkillTypes::TemperedFlesh))
    perk->TriggerVisualEffect(VisualEffectTrigger::OnManual, hero);
}

bool rages(const Character& hero) {
  return hero.BuffsContainsType(BuffTypes::Rage) || hero.BuffsContainsType(BuffTypes::BattleMad) ||
         hero.BuffsContainsType(BuffTypes::RaptureOfBattle);
}

// Sends the visuals to other players' games. They would not notice it otherwise, because this rage
// has no animation.
void sendFuryLook(const CharacterSkill& fury, const Character& hero) {
  for (const SkillEffectContainer& entry : fury.skillLvls.effectsList)
    if (const auto look = as<SE_SpawnObject>(entry.effect))
      if (const auto shown = placedBy(*look, hero.ctrl))
        traces::tell(*look->spawnPrefab, *shown, look->autoDestroyTimer);
}

void rage(Character& hero, Hit& hit) {
  if (hero.charClass != CharacterClasses::BERSERKER) return;
  if (!rages(hero) &&
      engine::random().percentChance(valueOf(hit.hero, Perks::perk_bers_autoRage_chance)))
    if (const CharacterSkillHolder* holder = specialSkill(hero);
        holder && holder->skill->mainClass == CharacterClasses::BERSERKER &&
        holder->skill->animationID == Skill::AnimationTriggers::t_berserkSpec) {
      holder->skill->Activate(holder->skill->skillLvls, hero.DamageFull(), hero.ctrl,
                              slots::nextLevel(*as<PlayerController>(hero.ctrl), *holder), true,
                              true);  // free of charge
      sendFuryLook(*holder->skill, hero);
    }
  if (hero.HP_persent() <= 30 && rages(hero))
    hit.damage.Multiply(1 - 0.01f * valueOf(hit.hero, Perks::perk_bers_autoRage_reduceDmgLowHp));
}

std::vector<Ref<Creature>> painSharers(const Character& hero, bool allKinds) {
  std::vector<Ref<Creature>> sharers;
  for (const auto& object : hero.ctrl->SpawnedMobs) {
    const auto summon = object ? object->get<MobPet>() : Ref<MobPet>();
    if (summon && (summon->companionType == MobPet::companionTypes::summon ||
                   (allKinds && summon->companionType == MobPet::companionTypes::temp)))
      sharers.push_back(summon);
  }
  if (!allKinds) return sharers;
  for (const auto& object : hero.ctrl->Pets) {  // also contains companions summoned by items
    const auto pet = object && object->isActiveInHierarchy() ? object->get<MobPet>() : nullptr;
    const auto ai = pet ? pet->get<AIController>() : nullptr;
    const bool isRaised = pet && pet->companionType == MobPet::companionTypes::summon;
    if (ai && pet->alive && (isRaised || ai->isSummoned)) sharers.push_back(pet);
  }
  if (!hero.tempSpawner || !hero.tempSpawner->object().isActiveInHierarchy()) return sharers;
  for (const auto& ai : hero.tempSpawner->mobsFriendly)
    if (ai && ai->object().isActiveInHierarchy() && ai->_creature && ai->_creature->alive)
      sharers.push_back(ai->_creature);
  return sharers;
}

// A necromancer's summons take a share of the damage.
void sharePain(Character& hero, Hit& hit) {
  const float percent = valueOf(hit.hero, Perks::perk_necr_painFlow);
  if (percent == 0 || !hero.ctrl) return;
  const auto sharers = painSharers(hero, hero.HasPassiveParam(Perks::perk_necr_painFlowAllTypes));
  if (sharers.empty()) return;
  const DamageStruct part = hit.damage * (0.01f * percent);
  hit.damage = hit.damage - part;
  const float relief = 0.01f * valueOf(hit.hero, Perks::perk_necr_painFlowReduce);
  const DamageStruct each = part * ((1 - relief) / static_cast<float>(sharers.size()));
  engine::Random& random = engine::cosmeticRandom();
  for (const auto& sharer : sharers) {
    if (!sharer) continue;
    const Vec2 at = sharer->object().position();
    sharer->SetDamage(each, {.critical = 0, .source = harm::localSource(hit.source)});
    show::lightning(hero.object().position(), at,
                    {2, random.range(0.7f, 0.9f), {1, 0, random.range(0.f, 0.5f), 0.4f}});
  }
}

// --- Blocking ---

// The paladin is the only boss that can block.
bool neverBlocks(const Creature& creature) {
  const auto* monster = dynamic_cast<const Mob*>(&creature);
  return monster && monster->mobPriority == MobPriority::boss &&
         !engine::is<BossAI_Paladin>(creature.ctrl);
}

float blockCost(const Hit& hit) {
  const float relief = 0.01f * valueOf(hit.hero, Perks::stats_blockShieldPriceReducePercent);
  const float cost = (1 - relief) * totalOf(hit.damage);
  const float most = valueOf(hit.hero, Perks::stats_blockShieldMaxPrice);
  return most > 0 && cost > most ? most : std::max(cost, 3.f);
}

// --- Magic shields that reflect hits ---

void flashShield(const Character& hero) {
  const engine::Vec3 at = hero.object().position();
  shakeCamera(hero);
  show::effect(Assets::shared(&Assets::particles_getBuff_dmgMod), at, 2);
  show::sound(at, Assets::shared(&Assets::sfx_getBuff_dmgMod));
}

// A copy of the projectile that flies back, not launched yet.
struct Return {
  Ref<ArrowController> arrow;
  ArrowLaunch launch;
};
Return turnBack(const Character& hero, const Hit& hit) {
  if (harm::isRemote(hero)) return {};  // created and shared by the hero's own game
  const auto copy = engine::spawn(Ref(&hit.arrowSource->object()),
                                  {hero.object().position(), hero.object().angle()});
  Return back;
  back.arrow = copy ? copy->get<ArrowController>() : Ref<ArrowController>();
  if (!back.arrow) return back;
  if (back.arrow->speedMod == 0) back.arrow->speedMod = 1;
  copy->layer = engine::layers::number("HeroProjectile");
  back.launch = {
      .parent = hero.faction, .direction = directionToShooter(hero, hit), .source = hero.ctrl};
  return back;
}

void mirrorShot(const Character& hero, const Hit& hit, float share) {
  DamageStruct reflected = hit.incoming * share;
  if (totalOf(reflected) < 0.1f) reflected = hero.DamageFull();
  if (const Return back = turnBack(hero, hit); back.arrow) back.arrow->Init(reflected, back.launch);
}

void mirrorAround(const Character& hero, const Hit& hit, float share) {
  auto near = engine::physics::inCircle(hero.object().position(), 2, hero.ctrl->targets);
  if (!hit.arrowSource)  // the attacker already got a share
    std::erase_if(near, [&](const Ref<engine::Collider>& collider) {
      return &collider->object() == &hit.attacker->object();
    });
  hero.ctrl->OverlapAttackEvent(near, hit.incoming * share, false);
}

bool mirror(Character& hero, Hit& hit) {
  const auto single = hero.BuffsGet(BuffTypes::DamageMirror);
  const auto wide = hero.BuffsGet(BuffTypes::DamageMirrorExpl);
  if (!single && !wide) return false;
  const float share = 0.01f * ((single ? single->value() : 0) + (wide ? wide->value() : 0));
  if (share > 0) {
    if (hit.arrowSource)
      mirrorShot(hero, hit, share);
    else if (hit.attackerCreature)
      hit.attackerCreature->SetDamage(hit.incoming * share, {.critical = 0, .source = hero.ctrl});
    if (wide) mirrorAround(hero, hit, share);
    flashShield(hero);
  }
  return true;
}

// Returns true if the hit has no effect.
bool useShieldBuffs(Character& hero, Hit& hit) {
  if (!hit.attackerCreature) return false;
  bool undone = false;
  if (const auto strength = hero.BuffsGet(BuffTypes::ShieldOnBlock_AddDmg)) {
    hit.attacker->PushMe(50);
    addTimedEffect(*hit.attackerCreature, Assets::shared(&Assets::eff_d_hunterSign), 8,
                   strength->value());
    flashShield(hero);
    undone = true;
  }
  if (hero.BuffsContainsType(BuffTypes::UndeadStunOnAttack)) {
    addTimedEffect(*hit.attackerCreature, Assets::shared(&Assets::eff_d_stun), 3);
    flashShield(hero);
    undone = true;
  }
  if (mirror(hero, hit)) undone = true;
  if (!undone) return false;
  hit.damage.Multiply(0);
  hero.lastHitNegatedForEffects = true;
  if (const auto boss = as<BossAI>(hit.source)) boss->ActivateParry();
  return true;
}

// An item of the hero reflects part of the damage of projectiles.
void mirrorArrow(const Character& hero, const Hit& hit) {
  if (hero.eff_arrow_mirror < 1 || !hit.arrowSource) return;
  if (const Return back = turnBack(hero, hit); back.arrow)
    back.arrow->Init(0.01f * static_cast<float>(hero.eff_arrow_mirror) * totalOf(hit.damage),
                     back.launch);
}

// --- Damage prevented by the shield ---

void lowerShield(Creature& victim, const Hit& hit) {
  if (hit.hero) {
    for (int* counter : {&hit.hero->blockAttacksCounter, &hit.hero->blockAttacksCounterExpl})
      if (*counter <= 1000) *counter = 0;
    victim.RemoveEffect(BuffTypes::ShieldGetDamage_CounterAddDmg);
    victim.RemoveEffect(BuffTypes::ShieldGetDamage_CounterAddDmgAndExpl);
  }
  if (victim.ctrl) victim.ctrl->Block(false);
}

GroupFactors heroShield(Character& hero, const Hit& hit) {
  float defence = hero.BlockDefence();
  if (hit.player && hit.attackerHero && hit.attackerHero->eff_ignoreShield >= 1)
    defence *= 1 - 0.01f * static_cast<float>(hit.attackerHero->eff_ignoreShield);
  defence *= 1 - 0.01f * hit.ignoreDefencePersent;
  const auto rest = [&](float share) { return 1 - std::clamp(share, 0.f, 1.f); };
  return {rest(defence + 0.01f * valueOf(hit.hero, Perks::stats_blockShieldPhysDmg)),
          rest(0.01f * valueOf(hit.hero, Perks::stats_blockShieldMagicDmg)),
          rest(0.01f * valueOf(hit.hero, Perks::stats_blockShieldElemDmg))};
}

void countBlocked(Character& hero) {
  if (hero.blockAttacksCounter < 0) return;
  ++hero.blockAttacksCounter;
  ++hero.blockAttacksCounterExpl;
  const engine::Vec3 at = hero.object().position();
  show::pooled(&Assets::pool_fx_sparksOnHitWall, hero, at, 0.6f);
  if (engine::cosmeticRandom().percentChance(50))
    show::sound(at, Assets::shared(&Assets::sfx_env_hitWallMelee));
}

// A monster's shield costs stamina but does not reduce the damage.
void applyShield(Hit& hit) {
  if (hit.hero) {
    multiply(hit.damage, heroShield(*hit.hero, hit));
    if (const auto player = as<PlayerController>(hit.hero->ctrl); player && hit.attacker)
      player->InvokeTarget(&hit.attacker->object());
    countBlocked(*hit.hero);
  }
  hit.blocked = true;
}

void breakGuard(Creature& victim, const Hit& hit) {
  if (!hit.strAttack || (hit.hero && victim.ST >= 2) ||
      !harm::rollChance(victim, hit.hero ? 8 : 35))
    return;
  if (victim.ctrl) victim.ctrl->Block(false);
  if (const auto ai = as<AIController>(victim.ctrl)) ai->shieldCD = engine::time::nowSeconds() + 4;
  if (const auto officer = as<BossAI_H_GoblinOfficer>(victim.ctrl)) officer->SetBlockState(false);
  if (victim.stuning) victim.AddEffect(victim.stuning);
}

void block(Creature& victim, Hit& hit, float costFactor) {
  if (SFXController::Instance && victim.ctrl && victim.ctrl->anim)
    show::sound(SFXController::Instance->object().position(), victim.ShieldHit);
  float cost = costFactor * blockCost(hit);
  if (hit.hero) {
    if (useShieldBuffs(*hit.hero, hit)) cost = 1;
    mirrorArrow(*hit.hero, hit);
  }
  victim.ST_cur(victim.ST - cost);
  if (victim.ST > 0 || hit.autoBlocked)
    applyShield(hit);
  else
    lowerShield(victim, hit);
  if (const auto flash = victim.get<ShieldFlash>(); flash && hit.blocked) flash->show();
  breakGuard(victim, hit);
}

void showAutoBlock(const Creature& victim) {
  const Vec2 at = victim.object().position();
  show::text(at + Vec2(0.3f, 0.3f), engine::texts::translate("UI/Words/Block"),
             {0.5f, 0.5f, 0.5f, 1});
}

}  // namespace

HitStep shieldBlock(Creature& victim, Hit& hit) {
  BorrowedBlockSkill skill;
  float costFactor = 1;
  hit.blocking = isBlocking(victim);
  if (hit.hero) {
    Character& hero = *hit.hero;
    tryTemperedFlesh(hero, hit);
    if (!hit.blocking && tryAutoBlock(hero, hit)) {
      costFactor = 1 - 0.01f * valueOf(hit.hero, Perks::perk_war_autoBlockPriceMP);
      hit.blocking = hit.autoBlocked = true;
      skill.borrow(hero);
    }
    rage(hero, hit);
    sharePain(hero, hit);
  }
  if (hit.blocking && !hit.ignoreShield && !neverBlocks(victim)) block(victim, hit, costFactor);
  if (hit.autoBlocked) showAutoBlock(victim);
  return HitStep::Go;
}
