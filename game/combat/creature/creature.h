#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/combat/damage.h"
#include "game/combat/effects/effect_modifiers.h"
#include "game/combat/forward.h"
#include "game/combat/kinds.h"
#include "game/heroes/forward.h"
#include "game/input/forward.h"
#include "game/items/forward.h"
#include "game/monsters/forward.h"

class CreatureNetController;
enum class ArmorEffect : int;
enum class BuffTypes : int;
enum class DebuffTypes : int;
enum class MobPriority : int;
struct Hit;
struct PassiveVisualEffect;

// Describes a hit beyond its damage: `victim->SetDamage(5, {.critical = 0, .source = ctrl});`
struct HitTerms {
  float critical = 1;                  // percent points added to the critical chance
  bool notPlayerDamage = false;        // by a monster, reflected, shared or from objects
  engine::Ref<engine::Object> source;  // a Controller, an effect or a trap; may be empty
  bool strAttack = false;              // a power attack: may break a guard
  bool ignoreShield = false;
  engine::Ref<ArrowController> arrowSource;            // the projectile that carries the hit
  std::vector<engine::Ref<ItemEffectWeapon>> effects;  // of the attacker's weapon
  float ignoreDefencePersent = 0;                      // of the armour, 0 to 100
  engine::Vec2 customPopupPosition;                    // of the damage text; zero: at the creature
  bool sendPopup = false;                              // other players see the text too
};

// How to add an effect.
struct EffectTerms {
  bool pop = true;        // shows its title above the creature
  bool fromNet = false;   // received from another player's game, so not sent again
  float customValue = 0;  // strength; 0: the effect's own
};

// A living thing: hero, monster, companion or talking character. Its Controller moves it.
class Creature : public engine::Component {
 public:
  // Equipment in which an armour effect is looked up.
  NESTED_ENUM(EquipmentTypes, _none = 0, Body = 1, Head = 2, Shield = 3, Weapon = 4)

  // Identity
  std::string creatureID;  // of its kind; used in preference keys and description terms
  engine::LocalText creatureLocalizedName;
  int lvl = 0;
  int normalLvl = 0;            // as authored; a monster's level starts from it
  engine::Ref<Debuff> stuning;  // for itself and those it stuns
  engine::Ref<engine::SceneObject> stuningParticles;  // a template before Init
  bool lockAsTarget = true;                           // can be targeted by players and AI
  engine::Ref<engine::Picture> icon;
  c::Factions faction = c::Factions::Human;
  int mobPrice = 0;      // score for killing it
  bool FullHP = true;    // Init fills up health and stamina
  bool checkPet = true;  // a saved hero gets this companion back
  int checkPetTempResCounter = 0;
  engine::Ref<Controller> ctrl;
  engine::Ref<CreatureNetController> _netEntity;

  // Events
  engine::Event<> OnDamageEvent;                        // a hit was accepted
  engine::Event<DamageStruct> OnDamageWithParamsEvent;  // a hit got through, even without damage
  engine::Event<> OnDieEvent;
  engine::Event<> OnGetCritEvent;
  engine::Event<engine::Ref<Creature>> OnKillCreature;  // with the victim
  // With the killer, which may be empty.
  static engine::Event<engine::Ref<Creature>, engine::Ref<engine::Object>> OnAnyCreatureDiedEvent;

  // Health and stamina. Stamina is also mana.
  float hpMax = 0;  // before modifiers
  float HP = 0;
  float stMax = 0;
  float ST = 0;
  float hp_reg = 0;
  float hp_reg_maxPercent = 0;  // of the maximum, on top of hp_reg
  float _def_hp_reg = 0;        // value at Init
  float st_reg = 3;
  float _def_st_reg = 0;
  float hpRegModSkills = 1;
  float stRegModSkills = 1;
  bool canRegen = true;              // false: no healing of any kind
  int regenSuppressPercent = 0;      // 0 to 100, while a torch bearer targets it
  float hpDamagePerSecond = 0;       // share of the maximum lost by a shadow
  float hpDamagePerSecond_temp = 0;  // lifetime of a shadow raised from it, in seconds

  // Status meters
  float bleed = 0;
  float pois = 0;
  float pert = 0;
  float bleedResistLevelBonus = 0;
  float poisonResistLevelBonus = 0;
  float petrifResistLevelBonus = 0;
  float BleedMax = 15;
  float PoisonMax = 10;
  float poisonDamageMod = 1;
  float PertificationMax = 8;
  static constexpr float StatusResistLevelK_Normal = 0.03f;  // increase per level
  static constexpr float StatusResistLevelK_Boss = 0.12f;
  float nextPoison = 0;  // game time of the next damage tick
  float nextBleeding = 0;

  // Attack
  float attackDistance = 0.3f;  // distance at which a melee attack starts
  float attackRange = 0.6f;
  float attackCD = 0.2f;  // seconds between attacks
  float attackDamage = 3;
  c::DamageTypes attackDamageType = c::DamageTypes::Phys_slash;
  float attackDamageContainers = 1;
  float attackSTPrice = 5;
  float stunningMod = 1;  // not read
  float blockMod = 0.3f;  // not read

  // Defence
  ::ResistStruct ResistStruct;
  ArmorStruct _armor;  // not read
  bool Immortal = false;
  float immortalCD = 0.2f;                // not read
  bool lastHitNegatedForEffects = false;  // the last hit was dodged, blocked or ignored
  engine::Ref<Buff> DefenceOnStart;       // not read
  engine::RoutineHandle DefenceAfterDamage;
  bool _defenceAfterDamage = false;  // a recent hit weakens the next one
  float nextAliveMiracle = 0;        // game time from which luck may save it again
  float nextTargetChange = 0;        // game time from which it may turn to its attacker

  // State
  bool initialed = false;
  bool alive = true;
  bool isSleeping = false;
  bool isSummoned = false;
  bool isShadow = false;        // raised from a dead creature
  bool wasCheckedInGM = false;  // its death has been counted
  FloorSurfaceTypes currentFloorType = FloorSurfaceTypes::Ground;

  // Death
  engine::Ref<engine::SceneObject> dieAltParticles;  // replace the blood of a dying monster
  engine::Ref<engine::SceneObject> deadParticles;
  engine::Ref<engine::SceneObject> ressurectedSekeltonOnDie;
  DamageStruct explDamage;                                    // when it explodes; empty: DamageFull
  std::vector<engine::Ref<engine::Picture>> deadBodySprites;  // empty: no corpse
  bool deadBody_randomFlip = false;
  bool deadBodyStunParticles = false;
  engine::Vec2 deadBodyStunParticlesOffset;

  // Floating damage texts
  static constexpr engine::Colour popupGetDamage_Effective{1, 0, 0, 1};
  static constexpr engine::Colour popupGetDamage_Normal{0.7f, 0.1f, 0.1f, 0.8f};
  static constexpr engine::Colour popupGetDamage_NotEffective{0.64f, 0.1f, 0.3f, 0.8f};
  static constexpr engine::Colour popupGetDamage_Purple{0.85f, 0.2f, 0.85f, 1};

  // Blood
  BloodType bloodType = BloodType::normal;
  engine::Ref<engine::SceneObject> bloodParticle;
  engine::Ref<engine::SceneObject> bloodParticleDirected;
  engine::Ref<engine::SceneObject> cachedBloodParticle;  // reused copy
  engine::Ref<engine::SceneObject> cachedBloodParticleDirected;
  float bloodTimer = 0;  // game time until which no more blood is shown

  // Sounds
  std::vector<engine::Ref<engine::Sound>> StepsSound;
  std::vector<engine::Ref<engine::Sound>> AltStepsSounds_water;
  std::vector<engine::Ref<engine::Sound>> AltStepsSounds_bones;
  std::vector<engine::Ref<engine::Sound>> AltStepsSounds_snow;
  std::vector<engine::Ref<engine::Sound>> HitSound;  // when it hits something
  engine::Ref<engine::Sound> BowSound;
  std::vector<engine::Ref<engine::Sound>> GetDamageSound;
  engine::Ref<engine::Sound> DeathSound;
  float deathSFX_volume = 1;
  engine::Ref<engine::Sound> ExplosionSound;
  engine::Ref<engine::Sound> ShieldHit;
  engine::Ref<engine::Sound> WizShieldSound;
  engine::Ref<engine::Sound> WizHealSound;
  std::vector<engine::Ref<engine::Sound>> MagicCastSounds;
  engine::Ref<engine::Sound> WizCntrlSound;
  std::vector<engine::Ref<engine::Sound>> FireCoroutineSound;
  engine::Ref<engine::Sound> LevelUpSFX;

  // Body
  engine::Ref<engine::CircleCollider> coll;
  engine::Ref<engine::Sprite> _heroSprite;
  bool heroSpriteIsNull = false;  // not found
  engine::Ref<engine::SceneObject> _heroSpriteTransform;
  bool heroSpriteTransformIsNull = false;
  std::vector<engine::Ref<engine::Sprite>> customBodySprites;  // tinted with the body
  std::vector<engine::Ref<engine::Sprite>> underWater_spritesHide;
  engine::Ref<engine::Sprite> headSprite;
  engine::Ref<engine::Line> archer_bowstring;
  engine::Ref<engine::Material> NormalMaterial;
  engine::Ref<engine::Material> DamagedMaterial;
  engine::Colour32 _defColor{0, 0, 0, 0};    // tint; clear: taken from the body at Init
  engine::Colour32 activeColor{0, 0, 0, 0};  // not read
  bool colorChangedEffect = false;           // an effect tints the body
  // Colours of the sprites without the tint. Hidden sprites are left out.
  std::map<engine::Ref<engine::Sprite>, engine::Colour> coloursBelowTint;
  engine::Ref<engine::SceneObject> ShieldEffectTemplate;
  engine::Ref<engine::SceneObject> tempParticleChild;  // particles of an effect
  std::vector<engine::Ref<engine::SceneObject>> arrowsStuck;
  engine::RoutineHandle temp_GetDamageChangeColor;
  engine::RoutineHandle temp_ShakeCoroutine;

  // Footsteps
  std::vector<engine::Ref<engine::SceneObject>> StepsParticles;
  int _stepParticlesCounter = 0;  // index of the next one
  engine::RoutineHandle _tempChangeFootstepsCoroutine;

  // Light
  engine::Ref<engine::Light> _light;             // a hero's own
  engine::Ref<engine::Light> _lightAlternative;  // from a light buff
  int torch = 0;                                 // strength; 100 with a torch in hand
  bool hasTorchWeapon = false;
  engine::Ref<engine::SceneObject> _torchHandVisual;
  static constexpr engine::Colour DefaultLightColor{0.95f, 0.85f, 0.83f, 1};
  static constexpr engine::Vec2 DefaultLightSize{13, 13};
  static constexpr engine::Vec2 BoostedLightSize{20, 20};  // with a torch or a light buff
  static constexpr engine::Vec2 DualLightSize{17, 17};     // with both of these lights
  static constexpr float BoostedLightIntensity = 1;
  static constexpr float DualMainLightIntensity = 0.82f;
  static constexpr float DualAltLightIntensity = 0.55f;

  // Visuals of a hero's perks and equipment
  std::map<PassiveSkillTypes, std::vector<engine::Ref<engine::SceneObject>>>
      activePerkVisualEffects;
  std::map<ArmorEffect, engine::Ref<engine::SceneObject>> activeCompanionEquipVisuals;
  std::map<ArmorEffect, engine::Ref<engine::SceneObject>> activePlayerEquipVisuals;

  // Previews. Rotations in degrees.
  engine::Ref<engine::Picture> customPreviewSprite;  // empty: the body itself
  int preview_deadScreen_rot = 180;
  float preview_deadScreen_size = 1;
  int preview_bestiary_rot = 135;
  float preview_bestiary_size = 1;
  int preview_bestiaryDet_rot = 180;
  float preview_bestiaryDet_size = 1;

  // Levels of a hero's skills
  int warSpec1 = 0;
  int warSpec2 = 0;
  int warSpec3 = 0;
  int wizSpec3 = 0;

  // Effects
  std::vector<engine::Ref<IEffect>> buffsList;  // own copies, oldest first
  EffectModifiers modifiers;
  std::map<BuffTypes, engine::Ref<engine::SceneObject>> activeEffectsGo_Buffs;
  std::map<DebuffTypes, engine::Ref<engine::SceneObject>> activeEffectsGo_Debuffs;
  std::map<BuffTypes, int> effectModificationCounters;  // steps of growing buffs
  engine::Ref<IEffect> tempEffectOnDieHandler;          // listens to OnDieEvent
  engine::RoutineHandle tempFireCoroutine;
  engine::Ref<Debuff> tempDebuff_PoisonWeapon;  // created at the first hit by a poisoned weapon

  // Changed by effects, items and perks, which also undo it. Whole numbers are percentages.
  float hpMod = 0;
  float damageMod = 0;  // share added to the attack damage
  float mpMod = 0;
  float xpMod = 0;               // share added to the experience
  float debuffDamagePoison = 0;  // per tick; above 0: poisoned
  float debuffDamageBleeding = 0;
  float debuffGetDamageMod = 0;  // percent
  float necrBloodHpRes = 0;      // health that its death gives to others
  float armorMod_phys = 0;
  float armorMod_magic = 0;
  float armorMod_elem = 0;
  float damageResist = 0;               // percent
  float reduceDefenceOnHitPersent = 0;  // share of the armour lost with each hit
  float antiRegen = 0;                  // percentage of healing that hurts instead
  bool debuffDamage_isPoison = false;   // false: ticks look like bleeding
  bool maxDefence = false;
  bool rageDamageMod = false;  // hits on the creature raise damageMod
  bool combatMadness = false;  // kills raise damageMod
  bool battleHPonKill = false;
  bool necroLife = false;            // its death heals its enemies nearby
  bool necroRessurection = false;    // its death raises a friendly shadow
  bool monsterRessurection = false;  // its death raises a hostile shadow
  bool explOnDie = false;
  bool zombieStench = false;
  int rageKilledCount = 0;
  int combatMadKilledCount = 0;
  int terrorValue = 0;
  int terrorHitsCount = 0;
  int damageModPersent = 0;
  int getDamageModPersent = 0;
  int critChanceDefenceMod = 0;
  int chanceInvertDamage = 0;  // chance that a hit heals instead
  int reduceTrapsDmg = 0;
  int emptyBowl_max = 0;  // number of hits that the bowl can store; 0: no bowl
  int emptyBowl_count = 0;
  int emptyBowl_mod = 0;
  int emptyBowl_dmgCounter = 0;
  int fightSpeedMod = 0;
  float hpMod_companion = 0;
  float hpReg_mod = 0;  // per tick
  float stReg_mod = 0;
  float getGoldModEffect = 0;
  float defenceMod = 0;       // share by which damage is reduced
  float rangeMod = 1;         // factor
  float mirrorDamageMod = 0;  // share of melee damage reflected to the attacker
  float damageMod_Value = 0;  // flat
  float mirrorDamageArrows = 0;
  float buff_itemsPriceMod = 0;
  float buff_poisonResist = 0;
  float buff_stoneResist = 0;
  float ignoreDefence_phys = 0;  // percentage of armour ignored by its hits
  float ignoreDefence_magic = 0;
  float ignoreDefence_elemental = 0;
  float moveSpeedMod = 0;
  float damageMod_fire = 0;
  float damageMod_ice = 0;
  float damageMod_electr = 0;
  float damageMod_magic = 0;
  float damageMod_dark = 0;
  float damageMod_light = 0;
  int damageMod_companion = 0;
  int getDamageMod_companion = 0;
  int defenceMod_companion = 0;
  int coinsPrice = 0;
  int bonfireRegEffects = 0;
  int armorDamage = 0;      // armour points ignored by hits on it
  int replaceDmg_Holy = 0;  // percentage of the damage that becomes Light
  int chargeSpeedMod = 0;
  bool GetGoldNow = false;        // coins fly to the hero
  bool shield_AddDamage = false;  // not read
  bool shield_heal = false;       // not read
  bool ghostIgnore = false;       // as long as a hero has it, monsters cannot see through walls

  Creature();
  ~Creature() override;
  void enabled() override;
  void started() override;

  // Identity
  virtual void Init();  // later calls do nothing
  void LoadPrefs();     // for heroes: skill levels
  static float GetStatusResistLevelBonus(float baseResist, MobPriority priority, int level);
  bool IsAlivedCreature() const;  // a living being, whose life can be drained
  engine::Ref<CreatureNetController> NetEntityCreature();
  void NetEntityCreature(engine::Ref<CreatureNetController> entity);
  bool NetConfirm();        // whether this game decides for it
  bool OwnsHealth() const;  // offline, or if other players' games get its health from here
  static engine::Ref<PlayerInputManager> PIM();
  engine::Vec2 Direction() const;  // velocity

  // Health and stamina
  float HP_max() const;
  void HP_max(float value);
  float hpMax_GetReal() const;
  float HP_cur() const;
  void HP_cur(float value);
  float HP_persent() const;
  float ST_max() const;
  void ST_max(float value);
  float stMax_GetReal() const;
  float ST_cur() const;
  void ST_cur(float value);
  float ST_persent() const;
  float HP_reg() const;
  void HP_reg(float value);
  float ST_reg() const;
  void ST_reg(float value);
  float GetDefHpRegen() const;
  float GetDefStRegen() const;
  void SetBaseStats(float hpMax, float stMax);
  void SetHP_afterLoad(float v);  // not limited, because the maximum may not be known yet
  void AddHP(float value, bool showPopup = true);
  void AddST(float value);
  void VampireHP(float value, engine::Vec2 sourcePosition);
  void VampireST(float value, engine::Vec2 sourcePosition);
  void FixedUpdateTick();  // called by its owner, at every or every other physics step

  // Status meters
  float BleedCur() const;
  void BleedCur(float value);
  float PoisonCur() const;
  void PoisonCur(float value);
  float PertificationCur() const;
  void PertificationCur(float value);
  float BleedMaxFull() const;
  float PoisonMaxFull() const;
  float PertificationMaxFull() const;
  void RefreshStatusResistLevelBonuses();
  // These return true if the meter was filled, which starts the debuff.
  bool AddBleed(engine::Ref<Debuff> effect, float scaleMod = 1);
  bool AddBleed(float value, float scaleMod = 1, engine::Ref<Debuff> bleed = {});
  bool AddPoison(engine::Ref<Debuff> effect, float scaleMod = 1);
  bool AddPoison(float value, float scaleMod = 1, engine::Ref<Debuff> poison = {});
  bool AddPetrification(engine::Ref<Debuff> effect, float scaleMod = 1);
  bool AddPetrification(float value, float scaleMod = 1, engine::Ref<Debuff> pertification = {});
  float GetPoisonDungLvl() const;
  float ResolvePoisonStrengthTier(float applyValue, float scaleMod,
                                  engine::Ref<Debuff> poison) const;
  float CalculatePoisonDoTDamage(float applyValue, float scaleMod,
                                 engine::Ref<Debuff> poison) const;
  void AddFireEffect(float damage, float count);  // damage per tick, number of ticks
  void WeaponEffect_FireDamage(float damage, float count);
  engine::Routine WE_FireCoroutine(float damage, float count);
  void ReduceFireTimer();  // a roll shortens burning
  engine::Routine CoroutineDamageZone(engine::Vec2 position, DamageStruct damage, float range,
                                      float ignoreDefPersent, c::Factions ignoreFaction);

  // Attack
  float AttackSpeed() const;
  virtual DamageStruct Damage() const;
  virtual DamageStruct DamageFull() const;
  float GetAttackPrice(float modifier) const;  // stamina
  float GetManaPrice(float value) const;
  struct StatsAtLvl {
    float hpMax = 0, stMax = 0, attackDamage = 0;
  };
  StatsAtLvl GetMobStatsAtLvl(int lvl, float healthShare = 1) const;
  void SetExplDamage(DamageStruct damage);

  // Damage. Call SetDamage: it decides which player's game calculates the hit.
  void SetDamage(DamageStruct damage, const HitTerms& terms = {});
  void SetDamageRPC(DamageStruct damage, const HitTerms& terms = {});
  bool CanReceiveDamage(engine::Ref<engine::Object> source) const;
  static bool DamageBypassesImmortal(engine::Ref<engine::Object> source);
  void DamageReaction(Hit& hit);  // reduces health
  void DamageReactionVisual(const HitTerms& terms, bool critDamage);
  void DodgePopup();
  void GetDamageState();  // plays its reaction to a hit
  engine::Routine DefenceAfterDamageCoroutine();
  engine::Routine GetDamageChangeColorCoroutine();
  void StopGetDamageChangeColor();
  void CheckDamageEffects(DamageStruct& damage, const ArmorStruct& armor,
                          engine::Ref<Controller> source);

  // Death
  void destroyed() override;
  void OnDie(engine::Ref<engine::Object> source = {});  // only has an effect once
  virtual void Death();
  void OnDeath_Root();
  void CreateDeadBody(engine::Ref<engine::Object> source);
  void CreateBlood(bool forced, engine::Vec2 sourcePosition = {});
  void SetAsShadow(engine::Ref<Mob> mob, bool friendly,
                   float hpDamagePerSecond_temp = -1);  // lifetime in seconds; -1: unlimited
  void Debug_Kill();
  void SetAsKilledByPlayer(engine::Ref<Character> character);
  void CheckDamageEffects_OnKill(const DamageStruct& damage, const ArmorStruct& armor,
                                 engine::Ref<Controller> source);

  // Body
  engine::Ref<engine::Sprite> heroSprite();
  engine::Ref<engine::SceneObject> heroSpriteTransform();
  void GetCustomBodySprites();
  void AddArrowStuck(engine::Ref<engine::SceneObject> arrow, float time,
                     engine::Ref<Controller> sourceController);
  int GetArrowsStuckCount() const;
  void DestroyArrows();
  void DestroyArrowsWithVisualEffect();
  engine::Routine ImmortalCoroutine();
  engine::Routine ShakeCoroutine(float duration, float magnitude);
  engine::Routine AnimatorReset();

  // Footsteps
  void TempChangeFootsteps(std::vector<engine::Ref<engine::SceneObject>> newFootsteps, float time);
  void TempChangeFootstepsStop();

  // Light
  void RefreshLightEffects();
  static float GetDefaultLightIntensity();
  static bool CanReceiveTorchSuppress(engine::Ref<Creature> target);

  // Visuals of a hero's perks and equipment
  void EnsurePlayerEquipmentVisual(ArmorEffect effectType,
                                   engine::Ref<engine::SceneObject> effectTemplate);
  void RemovePlayerEquipmentVisual(ArmorEffect effectType);
  void ClearPlayerEquipmentVisuals();
  void EnsureCompanionEquipmentVisual(ArmorEffect effectType,
                                      engine::Ref<engine::SceneObject> effectTemplate);
  void RemoveCompanionEquipmentVisual(ArmorEffect effectType);
  void ClearCompanionEquipmentVisuals();
  void AddPerkVisualEffect(PassiveSkillTypes perkType, int skillLvl,
                           const std::vector<PassiveVisualEffect>& visualEffects);

  // Effects
  void AddEffect(engine::Ref<IEffect> effect, const EffectTerms& terms = {});
  void UseEffect(engine::Ref<IEffect> effect, bool pop,
                 float popSizeModifier = 1);  // for a copy prepared by AddEffect
  void ModifyEffect(BuffTypes originalEffect, BuffTypes effectType);  // one step of a growing buff
  void ActivateEffectVisuals(engine::Ref<IEffect> effect);
  void ResetWeaponEffectVisual();
  engine::Ref<Buff> InventoryGetBuffs(BuffTypes type) const;
  // Removes the creature's own copy of an effect. If given an asset, it removes the copy of that
  // kind with the closest name and value. Does nothing if there is no such copy.
  void RemoveEffect(engine::Ref<IEffect> effect, float customValue = 0);
  void RemoveEffect(BuffTypes buffType);
  void RemoveEffect(DebuffTypes debuffType);
  void RemoveEffectType(engine::Ref<IEffect> effect);  // only from the list, without undoing it
  void NormalizeEffects(engine::Ref<IEffect> effect);  // removes all of its kind but passive ones
  void UpdateBuffs();                                  // removes expired effects
  engine::Routine BuffCoroutine(engine::Ref<IEffect> effect);
  void DeactivateEffectVisuals(engine::Ref<IEffect> effect);
  void DeactivateEffectVisuals(BuffTypes type);
  void DeactivateEffectVisuals(DebuffTypes type);
  void ResetOnEventBuffModifier(BuffTypes type);
  void UseAnitdote();
  void CheckBerserkerSpecials(float hp_Max);

  // Queries about effects. BuffsGet returns the first effect of a kind, or an empty reference.
  bool BuffsContainsType(BuffTypes type) const;
  bool BuffsContainsType(DebuffTypes type) const;
  bool BuffsContainsType(DebuffTypes type1, DebuffTypes type2, DebuffTypes type3,
                         DebuffTypes type4) const;
  bool BuffsContains(engine::Ref<IEffect> effect, bool checkPassive = false) const;
  engine::Ref<IEffect> BuffsGet(engine::Ref<IEffect> effect) const;
  engine::Ref<Buff> BuffsGet(BuffTypes type) const;
  engine::Ref<Debuff> BuffsGet(DebuffTypes type) const;
  // Returns all effects of the same kind.
  std::vector<engine::Ref<IEffect>> ContainsEffects(engine::Ref<IEffect> effect) const;
  bool ContainsEffectAndValue(engine::Ref<IEffect> effect) const;  // with the same strength
  bool HasDebuffDamage() const;

  // Effects of weapons and armour
  void UseWeaponEffects(Hit& hit);          // from the attacker's weapon, on this creature
  void ArmorEffect_CheckEffects(Hit& hit);  // from the hero's own armour
  void WeaponEffect_Reaper(Hit& hit);
  void WeaponEffect_PoisonDamage(float damage);
  void WeaponEffect_UndeadDamage(DamageStruct& damage);
  void WeaponEffect_DemonDamage(DamageStruct& damage);
  void WeaponEffect_BossDamage(DamageStruct& damage);
  static int WeaponEffects_Contains(const std::vector<engine::Ref<ItemEffectWeapon>>& effects,
                                    WeaponEffects eff);  // number of such effects
  static float WeaponEffects_Contains(const Character& character,
                                      WeaponEffects eff);  // sum of their values
  void OnGetDamage_Rage();
  void OnGetDamage_RageFightSpeed();
  void OnKillCreature_BersAuraVamp(engine::Ref<Creature> target);
  void OnKillCreature_BersAura_RegHP(engine::Ref<Creature> target);
  void OnKillCreature_BersAura_OnFullHP_Crit(engine::Ref<Creature> target);
  void OnKillCreature_BersMad_AddDmg(engine::Ref<Creature> target);
  void OnKIllCreature_BersMad_AddDodgeChance(engine::Ref<Creature> target);
  void OnKIllCreature_BersMad_AddRange(engine::Ref<Creature> target);

 protected:
  // Apply and undo a listed effect. endEffect must undo exactly what beginEffect did.
  virtual bool beginEffect(IEffect& effect);  // false: nothing changed, so the effect is not listed
  virtual void endEffect(const IEffect& effect);

 private:
  engine::Ref<IEffect> findOwnEffect(const IEffect& model, float value) const;
  void undoEffect(const engine::Ref<IEffect>& own);
  void healKiller();
};
