/*
 * Prepares a creature for play and answers basic questions about its kind, its network ownership
 * and its body parts. The start-up hook makes reusable blood objects and then runs the set-up,
 * except where a boss AI does so itself. Set-up finds the controller first, because the shield and
 * animator steps rely on it, and collects the body sprites before it reads the default tint from
 * them. It takes effect once, guarded by a flag. Lookups of the network entity and hero body are
 * done on demand and kept in fields for later calls.
 */
#include "game/combat/creature/creature.h"

#include "engine/animation/animator.h"
#include "engine/core/colour32.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/companion.h"
#include "game/net/creature_net_controller.h"
#include "game/ui/hud/minimap.h"

// Refers to members by name, so renaming or removing one in the class must be followed here.
COMPONENT(Creature, creatureID, creatureLocalizedName, lvl, normalLvl, stuning, stuningParticles,
          lockAsTarget, icon, hpMax, HP, stMax, ST, bleed, pois, pert, bleedResistLevelBonus,
          poisonResistLevelBonus, petrifResistLevelBonus, BleedMax, PoisonMax, poisonDamageMod,
          PertificationMax, faction, hp_reg, hp_reg_maxPercent, _def_hp_reg, st_reg, _def_st_reg,
          hpRegModSkills, stRegModSkills, StepsParticles, _stepParticlesCounter, ResistStruct,
          mobPrice, FullHP, checkPet, checkPetTempResCounter, attackDistance, attackRange, attackCD,
          attackDamage, attackDamageType, attackDamageContainers, immortalCD, blockMod,
          attackSTPrice, Immortal, lastHitNegatedForEffects, bloodType, bloodParticle,
          bloodParticleDirected, dieAltParticles, deadParticles, ctrl, NormalMaterial,
          DamagedMaterial, ressurectedSekeltonOnDie, _armor, stunningMod, DefenceOnStart,
          hpDamagePerSecond, hpDamagePerSecond_temp, currentFloorType, StepsSound,
          AltStepsSounds_water, AltStepsSounds_bones, AltStepsSounds_snow, HitSound, BowSound,
          GetDamageSound, DeathSound, deathSFX_volume, ExplosionSound, ShieldHit, WizShieldSound,
          WizHealSound, MagicCastSounds, WizCntrlSound, FireCoroutineSound, LevelUpSFX, _light,
          _lightAlternative, torch, hasTorchWeapon, _torchHandVisual, canRegen,
          regenSuppressPercent, ShieldEffectTemplate, coll, customPreviewSprite,
          preview_deadScreen_rot, preview_deadScreen_size, preview_bestiary_rot,
          preview_bestiary_size, preview_bestiaryDet_rot, preview_bestiaryDet_size, deadBodySprites,
          deadBody_randomFlip, deadBodyStunParticles, deadBodyStunParticlesOffset,
          underWater_spritesHide, headSprite, customBodySprites, archer_bowstring, _defColor,
          explDamage, warSpec1, warSpec2, warSpec3, wizSpec3, initialed, isSleeping, isSummoned,
          nextAliveMiracle, nextTargetChange, wasCheckedInGM, activeColor, colorChangedEffect,
          _defenceAfterDamage, alive, bloodTimer, isShadow, nextPoison, nextBleeding, hpMod,
          damageMod, mpMod, xpMod, debuffDamagePoison, debuffDamageBleeding, debuffGetDamageMod,
          necrBloodHpRes, armorMod_phys, armorMod_magic, armorMod_elem, damageResist,
          reduceDefenceOnHitPersent, antiRegen, debuffDamage_isPoison, maxDefence, rageDamageMod,
          combatMadness, battleHPonKill, necroLife, necroRessurection, monsterRessurection,
          explOnDie, zombieStench, rageKilledCount, combatMadKilledCount, terrorValue,
          terrorHitsCount, damageModPersent, getDamageModPersent, critChanceDefenceMod,
          chanceInvertDamage, reduceTrapsDmg, emptyBowl_max, emptyBowl_count, emptyBowl_mod,
          emptyBowl_dmgCounter, fightSpeedMod, hpMod_companion, hpReg_mod, stReg_mod,
          getGoldModEffect, defenceMod, rangeMod, mirrorDamageMod, damageMod_Value,
          mirrorDamageArrows, buff_itemsPriceMod, buff_poisonResist, buff_stoneResist,
          ignoreDefence_phys, ignoreDefence_magic, ignoreDefence_elemental, moveSpeedMod,
          damageMod_fire, damageMod_ice, damageMod_electr, damageMod_magic, damageMod_dark,
          damageMod_light, damageMod_companion, getDamageMod_companion, defenceMod_companion,
          coinsPrice, bonfireRegEffects, armorDamage, replaceDmg_Holy, chargeSpeedMod, GetGoldNow,
          shield_AddDamage, shield_heal, ghostIgnore, Debug_Kill)

engine::Event<engine::Ref<Creature>, engine::Ref<engine::Object>> Creature::OnAnyCreatureDiedEvent;

Creature::Creature() = default;

Creature::~Creature() = default;

// --- Set-up ---

namespace {

constexpr engine::Vec3 outOfSight{-100, -100, 0};

// The first child serves as the pivot that carries the stun stars and the shield effect. Without
// children the result is empty, and both are skipped.
engine::Ref<engine::SceneObject> bodyPivot(const Creature& creature) {
  const engine::SceneObject& object = creature.object();
  return object.childCount() ? object.child(0) : engine::Ref<engine::SceneObject>();
}

// Spawns one copy far from the origin, to be reused instead of spawning blood for each hit. An
// existing copy is kept, and without a model nothing is cached.
void cacheBlood(const engine::Ref<engine::SceneObject>& model,
                engine::Ref<engine::SceneObject>& cached) {
  if (model && !cached) cached = engine::spawn(model, {outOfSight, 0});
}

// Turns stuningParticles from a template into the creature's own hidden copy. Running it twice
// would copy the copy, so it relies on Init working only once. Bosses, and creatures without a
// pivot, keep the template in the field.
void addStunStars(Creature& creature) {
  const auto pivot = bodyPivot(creature);
  if (!creature.stuningParticles || !pivot) return;
  const auto* monster = dynamic_cast<const Mob*>(&creature);
  if (monster && monster->mobPriority == MobPriority::boss) return;
  const auto stars = engine::spawn(creature.stuningParticles, pivot);
  stars->localPosition(engine::Vec2{0, 0.15f});
  stars->setActive(false);
  creature.stuningParticles = stars;
}

void addShieldEffect(Creature& creature) {
  const auto pivot = bodyPivot(creature);
  if (!creature.ShieldEffectTemplate || !pivot) return;
  // The effect may already be part of the object, either under the pivot or directly under the
  // creature. The name given below is what this check looks for, and GetCustomBodySprites leaves
  // sprites out by the same name.
  if (pivot->child("ShieldEffect") || creature.object().child("ShieldEffect")) return;
  engine::spawn(creature.ShieldEffectTemplate, pivot)->name = "ShieldEffect";
}

void setUpAnimator(const Creature& creature) {
  const auto animator =
      creature.ctrl ? creature.ctrl->EnsureAnim() : engine::Ref<engine::Animator>();
  // An animator can only come from a controller, so past this line ctrl is known to be set.
  if (!animator) return;
  animator->rebind();
  animator->set("speed", creature.ctrl->animSpeed);
  animator->set("speedAttack", creature.AttackSpeed());
  if (dynamic_cast<const Character*>(&creature)) animator->set("speedSkills", 1.f);
}

}  // namespace

// Routines started before the creature is enabled do not survive this, so start them afterwards.
void Creature::enabled() { stopAllRoutines(); }

void Creature::started() {
  cacheBlood(bloodParticle, cachedBloodParticle);
  cacheBlood(bloodParticleDirected, cachedBloodParticleDirected);
  if (!get<BossAI>()) Init();  // boss AIs call Init themselves
}

void Creature::Init() {
  if (initialed) return;
  const bool isHero = dynamic_cast<Character*>(this);
  ctrl = get<Controller>();
  // The entity may sit on a parent object. If none is found, one assigned earlier through the
  // setter is kept.
  if (const auto entity = object().getInParents<CreatureNetController>()) _netEntity = entity;
  addStunStars(*this);
  // These two classes override the authored blood type; other monsters keep theirs.
  if (const auto* monster = dynamic_cast<const Mob*>(this)) {
    if (monster->mobClass == MobClassess::elemental) bloodType = BloodType::plasma;
    if (monster->mobClass == MobClassess::mutant) bloodType = BloodType::poison;
  }

  // Without FullHP, the health and stamina already in the fields are kept, such as values that
  // were loaded before.
  if (FullHP) {
    HP = HP_max();
    ST = ST_max();
  }
  // Must be recorded before effects start to change the regeneration, since these are the values
  // to compare with later.
  _def_hp_reg = hp_reg;
  _def_st_reg = st_reg;
  rangeMod = 1;
  if (ctrl && ctrl->wizShield) ctrl->wizShield->setActive(false);
  if (isHero) {
    // While connected, the skill levels are not read from this machine's preferences and stay as
    // they are.
    if (!Controller::IsConnected()) LoadPrefs();
    _light = object().getInChildren<engine::Light>();
  }

  GetCustomBodySprites();
  // Zero alpha means that no tint was authored, so the colour of the first body sprite is taken,
  // or of any sprite found if the list is empty. A colour with alpha above 0 is kept.
  if (_defColor.a == 0) {
    const auto body =
        customBodySprites.empty() ? object().getInChildren<engine::Sprite>() : customBodySprites[0];
    if (body) _defColor = engine::toEvenColour32(body->colour);
  }
  addShieldEffect(*this);
  setUpAnimator(*this);
  coll = get<engine::CircleCollider>();
  // Heroes, companions and creatures with a boss AI are not registered, nor is anything when there
  // is no clusters manager.
  if (ClustersManager::Instance && !isHero && !dynamic_cast<MobPet*>(this) && !get<BossAI>())
    ClustersManager::Instance->AddObject(&object());
  initialed = true;
}

void Creature::LoadPrefs() {
  warSpec1 = FileBasedPrefs::GetInt("skill_block", 0);
  warSpec2 = FileBasedPrefs::GetInt("skill_blockIron", 0);
  warSpec3 = FileBasedPrefs::GetInt(keys::blockWalkable, 0);
  wizSpec3 = FileBasedPrefs::GetInt("skill_wizShield", 0);
}

// --- Identity ---

bool Creature::IsAlivedCreature() const {
  // Heroes always count. Monsters count by class only, so an elemental does not, and neither does
  // a creature that is neither hero nor monster.
  if (dynamic_cast<const Character*>(this)) return true;
  const auto* monster = dynamic_cast<const Mob*>(this);
  return monster &&
         (monster->mobClass == MobClassess::animal || monster->mobClass == MobClassess::humanoid ||
          monster->mobClass == MobClassess::demon);
}

engine::Ref<CreatureNetController> Creature::NetEntityCreature() {
  // Looks only on the creature's own object, while Init also searches the parents. A failed search
  // is not remembered, so each call tries again until an entity is found.
  if (!_netEntity) _netEntity = get<CreatureNetController>();
  return _netEntity;
}

void Creature::NetEntityCreature(engine::Ref<CreatureNetController> entity) { _netEntity = entity; }

// After a session, only this player's own creatures are left.
bool Creature::NetConfirm() {
  // With a game manager, being offline or disconnected is enough to decide for any creature.
  // Without a manager, or in a live session, the answer depends on owning the attached entity.
  if (GameManager::Instance && !(GameManager::isOnline() && engine::net::connected())) return true;
  const auto entity = NetEntityCreature();
  return entity && entity->isAttached() && entity->isOwner();
}

// Unlike NetConfirm, this only reads the stored entity and never searches for it. While connected,
// a creature whose entity is not yet known therefore gives false.
bool Creature::OwnsHealth() const {
  return !Controller::IsConnected() ||
         (_netEntity && _netEntity->isAttached() && _netEntity->isOwner());
}

engine::Ref<PlayerInputManager> Creature::PIM() {
  // The global instance wins; the game manager's reference is the fallback. If neither exists, the
  // result is empty.
  if (PlayerInputManager::Instance || !GameManager::Instance) return PlayerInputManager::Instance;
  return GameManager::Instance->PIM;
}

// Needs ctrl, so call it only after Init and on a creature that has a Controller.
engine::Vec2 Creature::Direction() const { return ctrl->Direction(); }

// --- Body ---

engine::Ref<engine::Sprite> Creature::heroSprite() {
  // Failure is remembered as well as success, so a creature without this body is searched only
  // once. A body added after a failed search is not noticed.
  if (_heroSprite || heroSpriteIsNull) return _heroSprite;
  if (const auto body = object().child("Hero_warrior"))
    _heroSprite = body->getInChildren<engine::Sprite>(engine::SceneObject::Inactive::Include);
  heroSpriteIsNull = !_heroSprite;
  return _heroSprite;
}

engine::Ref<engine::SceneObject> Creature::heroSpriteTransform() {
  // A failed sprite search ends this one too: once heroSprite() has found nothing, the child is no
  // longer looked up here.
  if (_heroSpriteTransform || heroSpriteTransformIsNull || heroSpriteIsNull)
    return _heroSpriteTransform;
  _heroSpriteTransform = object().child("Hero_warrior");
  heroSpriteTransformIsNull = !_heroSpriteTransform;
  return _heroSpriteTransform;
}

void Creature::GetCustomBodySprites() {
  // A list that is already filled, by hand or by an earlier call, is left untouched.
  if (!customBodySprites.empty()) return;
  using Inactive = engine::SceneObject::Inactive;
  for (const auto& sprite : object().getAllInChildren<engine::Sprite>(Inactive::Include)) {
    const engine::SceneObject& part = sprite->object();
    // Trails, shadows, the shield, lights and minimap markers are not part of the body and must
    // not be tinted with it. The order matters as well, since Init takes the default tint from the
    // first sprite kept.
    if (part.name != "AttackTrail" && part.name != "_shadow" && part.name != "ShieldEffect" &&
        part.tag != "OtherLight" && !MinimapTarget::isMarker(*sprite))
      customBodySprites.push_back(sprite);
  }
}
