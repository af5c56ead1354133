// Creature: healing, and everything that happens to it in each physics step.
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/creature/creature.h"
#include "game/combat/creature/regeneration.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/followers.h"
#include "game/foundation/percent.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/popup_text_manager.h"
#include "game/ui/settings/settings_manager.h"

namespace {

using Perks = PerkEffectTypes;
using ModTypes = TowerMod::ModTypes;

constexpr engine::Colour healthText{0, 1, 0, 1};
constexpr engine::Colour staminaText{0, 0, 1, 1};

// For heroes; 0 for all others.
float perkShare(const Character* hero, Perks type) {
  return hero ? shareOf(hero->GetPassiveParam(type)) : 0;
}

void showAmount(const Creature& creature, float value, engine::Colour colour) {
  if (harm::isRemote(creature)) return;  // shown to all players by its owner's game
  if (!PopupTextManager::Instance || !CameraController::Instance ||
      !CameraController::Instance->cam())
    return;
  const engine::Vec2 at = creature.object().position();
  const std::string text = engine::texts::number(value, "F1");
  if (text == engine::texts::number(0, "F1")) return;
  show::text(at, text, colour);
  show::textForPeers(at, text, colour);
}

// Spheres fly from the victim to the creature that gets its health or mana.
void showLifeSteal(Creature& thief, engine::Vec2 from, InstancePool AssetsContainerManager::*pool) {
  if (!SettingsManager::Instance || !SettingsManager::vid_otherEffects()) return;
  const engine::Vec2 at = thief.object().position();
  if ((from - at).squaredLength() > 36) from = at + (from - at).unit();
  const auto spheres = show::pooled(pool, thief, from, 0.6f);
  if (!spheres) return;
  if (const auto flight = spheres->get<ParticleToTarget>()) flight->Target = &thief.object();
}

float withStealBonus(const Creature& thief, float value) {
  return value * (1 + perkShare(dynamic_cast<const Character*>(&thief),
                                Perks::params_vampirePowerMultiplier));
}

}  // namespace

// --- Healing ---

void Creature::AddHP(float value, bool showPopup) {
  if (!canRegen) return;
  if (antiRegen > 0) return SetDamage(antiRegen * value / 100);
  HP_cur(HP + value);
  if (showPopup) showAmount(*this, value, healthText);
}

void Creature::AddST(float value) {
  const float most = ST_max();
  if (ST == most) return;
  ST = std::clamp(ST + value, 0.f, most);
  showAmount(*this, value, staminaText);
}

void Creature::VampireHP(float value, engine::Vec2 sourcePosition) {
  if (HP == HP_max()) return;
  value = withStealBonus(*this, value);
  AddHP(TowerMod::isActive(ModTypes::NoLifeSpheres) ? value / 2 : value);
  showLifeSteal(*this, sourcePosition, &AssetsContainerManager::pool_fx_vampireHP);
}

void Creature::VampireST(float value, engine::Vec2 sourcePosition) {
  AddST(withStealBonus(*this, value));
  showLifeSteal(*this, sourcePosition, &AssetsContainerManager::pool_fx_vampireMP);
}

// --- The tick ---

namespace {

// Restores health, or takes it during anti-regeneration.
void regenerate(Creature& creature, Character* hero, float amount) {
  if (creature.antiRegen > 0 && creature.HP > 1)
    return creature.HP_cur(creature.HP - amount * creature.antiRegen / 100);
  if (amount <= 0 || !creature.canRegen || creature.hpDamagePerSecond != 0 ||
      creature.HP >= creature.HP_max())
    return;
  amount *= 1 - shareOf(std::clamp(creature.regenSuppressPercent, 0, 100));
  if (amount <= 0) return;
  if (hero) {
    const auto fireside = static_cast<float>(hero->bonfireRegEffects);
    if (hero->hasTorchWeapon) amount += fireside / 2500;
    if (hero->_lightAlternative) amount += fireside / 5000;
    if (TowerMod::isActive(ModTypes::NoLifeSpheres)) amount /= 4;
  }
  creature.AddHP(amount, false);
}

// Shadows lose a share of their health every second, but less when little is left.
void drainShadow(Creature& creature) {
  if (creature.hpDamagePerSecond <= 0) return;
  const float loss = creature.HP_max() * creature.hpDamagePerSecond * engine::time::step();
  creature.HP_cur(creature.HP - (creature.HP < 10 ? 0.4f * loss : loss));
}

bool isControlledByPlayer(const Creature& creature) {
  return engine::is<PlayerController>(creature.ctrl);
}

// The Iron Will perk prevents death by status damage. `share` is its value, or 0 without it.
struct IronWill {
  float share;
  bool preventsDeath(const Creature& creature, float damage) const {
    return share != 0 && damage + 3 >= creature.HP;
  }
};

void bleedTick(Creature& creature, IronWill will) {
  if (creature.debuffDamageBleeding <= 0 || engine::time::nowSeconds() <= creature.nextBleeding)
    return;
  creature.nextBleeding = engine::time::nowSeconds() + 1;
  const float damage = creature.debuffDamageBleeding * (1 - will.share);
  if (will.preventsDeath(creature, damage)) return;

  const auto assets = AssetsContainerManager::Instance();
  const engine::Vec3 at = creature.object().position();
  HitTerms terms{.critical = 0, .notPlayerDamage = !isControlledByPlayer(creature)};
  terms.ignoreShield = true;
  terms.ignoreDefencePersent = 100;
  if (assets) terms.source = assets->eff_d_damageBleeding;
  creature.SetDamage(damage, terms);
  show::blood(creature, at, 1);
  if (assets) show::sound(at, assets->sfx_dmg_bleed);
}

float poisonDamage(const Creature& creature, IronWill will) {
  float damage = creature.debuffDamagePoison * creature.poisonDamageMod;
  if (dynamic_cast<const Character*>(&creature)) damage *= 0.7f;
  damage = std::min(damage, creature.HP_max() * 0.15f) * (1 - will.share);
  return damage * (1 - std::min(creature.PoisonMaxFull() * 0.0035f, 0.9f));
}

// Poison heals mutants.
DamageStruct poisonHit(const Creature& creature, float damage) {
  const auto* monster = dynamic_cast<const Mob*>(&creature);
  const bool hurts = monster ? monster->mobClass != MobClassess::mutant
                             : dynamic_cast<const Character*>(&creature) != nullptr;
  return hurts ? DamageStruct(c::DamageTypes::Dark, damage) : DamageStruct(-damage);
}

void poisonTick(Creature& creature, IronWill will) {
  if (engine::time::nowSeconds() <= creature.nextPoison) return;
  creature.nextPoison = engine::time::nowSeconds() + 1;
  HitTerms terms{.critical = 0, .notPlayerDamage = !isControlledByPlayer(creature)};
  terms.ignoreShield = true;
  if (const auto assets = AssetsContainerManager::Instance()) {
    const engine::Vec3 at = creature.object().position();
    const bool poison = creature.debuffDamage_isPoison;
    show::pooled(&AssetsContainerManager::pool_eff_dmg_poison, creature, at, 1);
    show::sound(at, poison ? assets->sfx_dmg_poison : assets->sfx_dmg_bleed);
    terms.source = poison ? assets->eff_d_damagePoison : assets->eff_d_damageBleeding;
  }
  const float damage = poisonDamage(creature, will);
  if (!will.preventsDeath(creature, damage)) creature.SetDamage(poisonHit(creature, damage), terms);
}

// Deals the damage of status debuffs and lowers the status meters.
void tickStatus(Creature& creature, const Character* hero) {
  const IronWill will{perkShare(hero, Perks::stats_resist_StatusDmgReduce_CantKill)};
  const float decay =
      engine::time::step() * (1 + perkShare(hero, Perks::stats_resist_ALL_clearSpeed));
  bleedTick(creature, will);
  if (!creature.alive) return;
  if (creature.debuffDamagePoison > 0)
    poisonTick(creature, will);
  else if (creature.pois > 0)
    creature.PoisonCur(creature.pois - decay);
  if (creature.bleed > 0) creature.BleedCur(creature.bleed - decay);
  if (creature.pert > 0) creature.PertificationCur(creature.pert - decay);
}

float staminaOf(const Creature& creature, const Character* hero, float healthAmount) {
  float amount = creature.ST_reg();
  if (hero) {
    if (creature.ctrl->run)
      amount = std::min(amount, 0.f) - 1.5f * (1 - perkShare(hero, Perks::params_sprintPriceMP));
    else
      amount += creature.stReg_mod;
  } else if (const auto* ai = dynamic_cast<const AIController*>(creature.ctrl.get())) {
    if (ai->run)
      amount = std::min(amount, 0.f) - 1;
    else if (ai->IsDistanceSprinting())
      amount = std::min(amount, 0.f) - 0.4f;
  }
  amount *= staminaPerTick;
  if (!hero) return amount;
  if (hero->mpRegIfFullHP > 0 && hero->HP == hero->HP_max())
    amount += healthAmount * hero->mpRegIfFullHP / 100;
  if (hero->Direction().squaredLength() < 0.1f)
    amount *= 1 + perkShare(hero, Perks::special_onStay_mpReg);
  return amount;
}

// Adrenaline decreases when the hero stops fighting.
void loseAdrenaline(Character& hero) {
  if (hero.charClass != CharacterClasses::BERSERKER ||
      !hero.HasPassiveParam(Perks::perk_bers_adrenalineSpecial))
    return;
  if (hero.specialClassPoins < 1) {
    hero.specialClassPointsTimer = 0;
  } else if (hero.specialClassPointsTimer > 2.8f) {
    hero.SpecialClassPoinsAdd(-1);
    hero.specialClassPointsTimer = 0;
  } else {
    hero.specialClassPointsTimer += engine::time::step();
  }
}

// Excess mana is stored as charges.
void gatherArcaneCharges(Character& hero) {
  if (hero.ST < hero.ST_max() || hero.charClass != CharacterClasses::WIZARD ||
      hero.specialClassPoins >= hero.specialClassPoinsMax ||
      !hero.HasPassiveParam(Perks::perk_wiz_arcaneOverload))
    return;
  if (hero.specialClassPointsTimer > 0.7f) {
    hero.SpecialClassPoinsAdd(1);
    hero.specialClassPointsTimer = 0;
  } else {
    hero.specialClassPointsTimer += engine::time::step();
  }
}

void stopSkillsWithoutMana(const Character& hero) {
  const auto controller = engine::as<PlayerController>(hero.ctrl);
  if (hero.ST > 0 || !controller) return;
  CharacterSkillHolder* last = controller->GetLastActiveSkill();
  const bool continues = last && last->skill->skillType != CharacterSkill::SkillTypes::Switch &&
                         last->GoesWithoutMana(hero);
  if (!continues && controller->StopAllSkills(true, false)) controller->NoMana();
}

}  // namespace

void Creature::FixedUpdateTick() {
  if (engine::time::scale() == 0) return;
  if (!alive) return ST_cur(ST + engine::time::step());
  if (!GameManager::Instance || !initialed) return;

  auto* hero = dynamic_cast<Character*>(this);
  const float health =
      (HP_reg() + hpReg_mod) * healthPerTick * (1 + perkShare(hero, Perks::stats_regenHP_percent));
  regenerate(*this, hero, health);
  drainShadow(*this);
  if (HP <= 0) return OnDie();
  tickStatus(*this, hero);
  if (!alive) return;

  const float stamina = staminaOf(*this, hero, health);
  if (hero) loseAdrenaline(*hero);
  ST_cur(ST + stamina);
  if (hero) {
    gatherArcaneCharges(*hero);
    stopSkillsWithoutMana(*hero);
  }
  UpdateBuffs();
}
