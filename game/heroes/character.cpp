/*
 * Prepares a hero from saved progress and the levels of the fortress buildings, and answers
 * queries about attributes and adrenaline. created() fills the base values, and started() builds
 * on them when it registers the hero for auras, reports achievements and loads items.
 * InitializeStats replaces some of these values with given ones, without the bonuses from
 * buildings. Aura registration happens in started() and again when OnSceneLoaded fires, as the
 * manager or other creatures may not have been there before. The attribute queries add modifiers
 * and perks at each call, so the stored points stay free of them.
 */
#include "game/heroes/character.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/aura_manager.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/scores.h"
#include "game/dungeon/usables/ressurect_creature.h"
#include "game/flow/raid.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/heroes/quick_slots.h"
#include "game/input/key_binding.h"
#include "game/net/character_net_controller.h"

COMPONENT(Character, uo_ressurectChar, charLvlUpParticles, defaultPlayerMaterial,
          ghostPlayerMaterial, defaultPlayerColor, ghostPlayerColor, animatorNotRoot, realLvl,
          colorsInited, criticalChance, ImEffects, _attEndurance, _attStrength, _attAgility,
          _attIntelegence, Att_Endurance_Mod, Att_Strength_Mod, Att_Agility_Mod,
          Att_Intelegence_Mod, HeadSprite, HeadSprite_Hair, HeadSprite_Helmet, BodySprite,
          BodySprite_Armor, UpperArm_R, UpperArm_Equip_R, UpperArm_L, UpperArm_Equip_L, ForeArm_R,
          ForeArm_L, Hand_R, Hand_L, RightHandSprite, LeftHandSprite, Leg_R, Leg_L, LegLine_R,
          LegLine_L, _bodyParts_ArcherQuiver, _bodyParts_ArcherArrowInHand, _bodyParts_bowstring,
          _archerArrowSpriteDefault, HeadDefault, BodyDefault, UpperArmR_Default, UpperArmL_Default,
          RightHandDefault, LeftHandDefault, Head, Body, Shield, ShieldTemp, Weapon, ShieldWeapon,
          Ring1, Ring2, inventory, equiped, bonusChestActive, Art1, Art2, Art3, usables, invSize,
          usablesSize, inv_mod, targetSources, charClass, weaponType, specialClassPoins,
          specialClassPoinsMax, specialClassPointsTimer, stayTimer, _serializedUnlocks, ViewMod,
          ViewModReducePercent, PC, xp_cur, xp_max, xp_localCounter, defaultMP, helpID,
          killedMobs_normal, killedMobs_upper, killedMobs_elite, killedMobs_champions,
          killedMobs_bosses, availableOneTimeBonuses, perksRerollCounter, _perksCounter,
          _clearCounterProgress, defAttackDamage, curUsableIndex, coinsVel, ringAuraOnMe_antiUndead,
          ringAuraOnMe_antiHumanoid, ringEff_smokeSpheres1, ringEff_smokeSpheres2,
          zombieStenchDebuff, terrorDebuff, slowDebuff, nextFireAura, cursePulseOnDebuffPercent,
          cursePulseOnDebuffRadius, cursePulseOnDebuffNextProcTime, ringEff_fireAuraMirrorGo,
          ringEff_shieldAddHP_Go, OnDestroyShieldParticles, rollCustomParticle,
          eff_bloodsucker_visual, ringEff_fireAuraMirrorSound, eff_bloodsucker, art_spheresMod_hp,
          art_spheresMod_mp, art_armorSpeedAnti, art_moveSpeed, art_rangeMod, art_fightSpeed,
          ringEff_coinsMagnetCount, ringEff_qualityChance, ringEff_hpShieldsCount, armor_defGhost,
          followTargetProjectilesPower, summonsLvlModifier, art_itemDropChanceMod, art_hpRegMod,
          art_mpRegMod, attackDistanceMod, critChanceMod, mpRegIfFullHP, debuffTimerReduce,
          lessMpOnLowHp, healthEffectsMod, perk_dmgDelayTimer, art_Minimap, art_compass,
          art_autoCharge, eff_ignoreShield, eff_devouring, eff_murderer, eff_paralysis, eff_bum,
          eff_speedOutOfBattle, eff_speedInBattle, eff_arrow_protection, eff_arrow_mirror,
          eff_weaponTypeDmg_dagger, eff_weaponTypeDmg_sword, eff_weaponTypeDmg_axe,
          eff_weaponTypeDmg_bow, eff_weaponTypeDmg_staff, eff_weaponTypeDmg_wand, skillDiscountMod,
          debuff_missAttackChance, debuff_stunChanceOnDmg, debuff_getCritChance,
          debuff_shadowChance, debuff_bleedOnDamage, blockAttacksCounter, blockAttacksCounterExpl,
          ringEff_ignoreMechanisms, ringEff_disableMinMaxWeapDamage, tempSpawner, rollType,
          ring_chanceToIgnoreDamage, ring_chanceToRessurectShadow, ring_chanceToRessurectShadowLive,
          ring_additionalHP, ring_additionalHP_max, ring_shieldRestoreTime,
          perk_autoBlockDeathDmgTimer, perk_bersAdrenalineSurviveTimer, perk_bonusHP,
          perk_bonusHP_bonesCloak, perk_war_blockThunderTimer, ring_xpPercentMod,
          ring_restoreHpPercentMod, ring_restoreMpPercentMod, ring_pushAttackPercentMod,
          ring_maxWeaponDmgChance, ring_maxHpPercentMod, ring_maxMpPercentMod,
          ring_maxDamagePercentMod, ring_resistPoisAndPert, ring_mirrorFireDamage,
          ring_statBonus_STR, ring_statBonus_INT, ring_statBonus_END, ring_defMod,
          ring_slowModForArmor, ring_dmgModForSkillPoint, ring_defModForSkillPoint,
          ring_minAndMaxWeapDmgMod, ring_Aura_enemiesSlow, ring_defModForArmor,
          ring_Aura_dmgPercentForUndead, ring_Aura_dmgPercentForHumanoid, nextAuraTick,
          wasUsedBastardGrip)

Character::Character() = default;

Character::~Character() = default;

namespace {

using Perks = PerkEffectTypes;

// Levels 4 to 6 share the largest size. Any value outside 1 to 6, including 0 and negative ones,
// gives the small bag.
InventorySize sizeOfBag(int boat) {
  switch (boat) {
    case 1:
      return InventorySize::middle;
    case 2:
      return InventorySize::large;
    case 3:
      return InventorySize::veryLarge;
    case 4:
    case 5:
    case 6:
      return InventorySize::giant;
    default:
      return InventorySize::small;
  }
}

// Limits the hero's own points only: 130 becomes 100, and -5 becomes 0. Modifiers and perks are
// added later, without this limit.
int attribute(int points) { return std::clamp(points, 0, 100); }

// Each level of the building adds three percent.
float factorOfBuilding(const char* building) {
  // Linear in the level, not compounded: level 0 gives 1 and leaves the stat as it is, level 5
  // gives 1.15.
  return 1 + 0.03f * static_cast<float>(FileBasedPrefs::GetInt(building));
}

void reportAchievements(Character& hero) {
  // Nothing is kept for later here. The checks below look at current values, so a goal reached
  // while signed out is reported at a later start if it still holds.
  if (!AchievementsManager::IsSignedIn()) return;
  const auto report = [](bool reached, const char* id) {
    if (reached) AchievementsManager::SendAchievement(id);
  };
  // The thresholds are independent: a hero of level 120 reports both level_50 and level_100, and
  // does so again at each start.
  report(hero.HP_max() >= 200, "health_200");
  report(hero.ST_max() >= 200, "mana_200");
  report(hero.attackDamage >= 200, "damage_200");
  report(hero.realLvl >= 50, "level_50");
  report(hero.realLvl >= 100, "level_100");
  report(hero.realLvl >= 200, "level_200");
}

// Creatures of all kinds are registered, but only heroes also become sources of auras.
void registerForAuras(AuraManager& auras, engine::Ref<Creature> creature) {
  auras.RegisterCreature(creature);
  if (const auto hero = engine::as<Character>(creature)) auras.RegisterAuraSource(hero);
}

}  // namespace

// --- Start-up ---

void Character::created() {
  PC = false;
  invSize = sizeOfBag(FileBasedPrefs::GetInt("bld_boat"));
  // Added as points rather than as a factor: level 4 gives 6 more.
  armorMod_phys += 1.5f * static_cast<float>(FileBasedPrefs::GetInt("bld_defence"));
  // Must come before attackDamage is multiplied below, or the bonus from the building would end up
  // in the base value.
  defAttackDamage = attackDamage;

  // The enumerator's name is part of the keys for the attributes, so renaming a class would detach
  // it from its saved points. The keys for lvl and realLvl use its number instead, so reordering
  // the classes would mix those up.
  const std::string className = engine::enumName(charClass);
  _attEndurance = attribute(FileBasedPrefs::GetInt(className + "_endurance"));
  _attStrength = attribute(FileBasedPrefs::GetInt(className + "_strength"));
  _attAgility = attribute(FileBasedPrefs::GetInt(className + "_agility"));
  _attIntelegence = attribute(FileBasedPrefs::GetInt(className + "_intelegence"));
  lvl = std::max(
      FileBasedPrefs::GetInt(keys::curPoints + std::to_string(static_cast<int>(charClass))), 0);
  // These two scale the field in place, so a second run would apply the bonus twice. attackDamage
  // is computed from defAttackDamage and would not grow.
  hpMax *= factorOfBuilding("bld_hsptl");
  stMax *= factorOfBuilding("bld_crit");
  attackDamage = defAttackDamage * factorOfBuilding("bld_fght");

  usablesSize = quickSlotsOfFortress();
  // A list that already has entries keeps them and its length, even if usablesSize differs.
  if (usables.empty()) usables.resize(static_cast<std::size_t>(usablesSize));
  UpdateXPmax();
  _passiveSkills = {};
  effectManager = std::make_shared<PassiveVisualEffectManager>(this);

  const auto keys = KeyBinding::Instance;
  // True only without a network session and with more than one player on this machine; if there is
  // no KeyBinding, it counts as a single player.
  const bool sharedScreen = keys && !Controller::IsConnected() && keys->playersCount() > 1;
  if (uo_ressurectChar) uo_ressurectChar->object().setActive(sharedScreen);
}

void Character::started() {
  Creature::started();
  // Taken before LoadItems, so it does not include what the items loaded below add.
  defaultMP = ST_max();
  if (AuraManager::Instance) registerForAuras(*AuraManager::Instance, this);
  OnSceneLoaded.add(this, &Character::OnSceneLoadedHandler);

  // For a hero whose health belongs to another game, this block would read the level saved here
  // and report achievements for the wrong player.
  if (OwnsHealth()) {
    realLvl = FileBasedPrefs::GetInt(keys::realLvl_ + std::to_string(static_cast<int>(charClass)));
    reportAchievements(*this);
    if (FullHP) LoadItems(true);  // a restored hero already has items
    if (engine::is<PlayerController>(ctrl)) RaidSessionTracker::TryCaptureFromCharacterSpawn(this);
    if (GameManager::Instance) start(WaitTimeServices_RestEffect());
  }
  // Runs for all heroes, including copies, and after LoadItems, so that it sees the equipment
  // loaded above.
  EquipCheckDefaults();
  // The call to NetEntityCharacter also fills _netCharEntity, which the next line uses directly.
  // It has to stay in the condition.
  if (Controller::IsConnected() && OwnsHealth() && NetEntityCharacter())
    _netCharEntity->UpdateCharacterStats();
}

void Character::destroyed() {
  // Done before the base class tears down the creature, while the hero is still intact.
  _passiveSkills.destroyEffectObjects();
  Creature::destroyed();
}

void Character::OnSceneLoadedHandler() {
  const auto auras = AuraManager::Instance;
  // A dead hero is not registered again, and its camera effects are not refreshed either.
  if (!auras || !alive) return;
  registerForAuras(*auras, this);
  RefreshCameraScreenEffects();
  if (!ClustersManager::Instance) return;
  for (const auto& target : ClustersManager::Instance->TargetObjects()) {
    const auto creature = target ? target->get<Creature>() : engine::Ref<Creature>();
    // The hero itself was registered above. Targets that are gone, are not creatures or are dead
    // are left out.
    if (creature && creature != this && creature->alive) registerForAuras(*auras, creature);
  }
}

// Overwrites what created() read from the saved progress. defAttackDamage and realLvl keep their
// values, and the current health and mana are not touched here.
void Character::InitializeStats(int end, int str, int agl, int intel, int lvl, float hp, float st,
                                float damage, float defence) {
  _attEndurance = attribute(end);
  _attStrength = attribute(str);
  _attAgility = attribute(agl);
  _attIntelegence = attribute(intel);
  this->lvl = lvl;
  hpMax = hp;
  stMax = st;
  attackDamage = damage;
  armorMod_phys = defence;
}

// --- Attributes and simple queries ---

int Character::Att_Endurance() const {
  // The sum is not limited: 100 own points, 5 from artifacts and 3 from perks give 108, and a
  // strong curse can make it negative.
  return _attEndurance + Att_Endurance_Mod + GetPassiveParam(Perks::stats_END);
}

int Character::Att_Strength() const {
  return _attStrength + Att_Strength_Mod + GetPassiveParam(Perks::stats_STR);
}

int Character::Att_Agility() const {
  return _attAgility + Att_Agility_Mod + GetPassiveParam(Perks::stats_AGL);
}

int Character::Att_Intelegence() const {
  return _attIntelegence + Att_Intelegence_Mod + GetPassiveParam(Perks::stats_INT);
}

engine::Ref<CharacterNetController> Character::NetEntityCharacter() {
  // Looked up on first use and then kept. While nothing is found, each call searches again, so the
  // result can be empty.
  if (!_netCharEntity) _netCharEntity = get<CharacterNetController>();
  return _netCharEntity;
}

bool Character::IsBerserkerAdrenalineActive() const {
  // Needs at least half of the maximum. Doubling avoids rounding: with a maximum of 5, 2 points
  // give 4 and fail, 3 give 6 and pass, whereas 5 / 2 would already let 2 through. Without the
  // check for a positive maximum, 0 of 0 would count as half full.
  return charClass == CharacterClasses::BERSERKER && specialClassPoinsMax > 0 &&
         2 * specialClassPoins >= specialClassPoinsMax &&
         HasPassiveParam(Perks::perk_bers_adrenaline_dmgBonus);
}
