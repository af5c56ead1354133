#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/combat/creature/creature.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"
#include "game/heroes/kinds.h"
#include "game/heroes/perks/perk_set.h"
#include "game/items/forward.h"
#include "game/items/kinds.h"
#include "game/monsters/forward.h"
#include "game/skills/forward.h"

class CharacterNetController;
class ItemsDataBase;
class PassiveVisualEffectManager;
class SO_ItemRing;
class UO_RessurectCreature;
enum class UnlocksTypes : int;

// A hero. Each local player has one; in a session, each game also has copies of the others' heroes.
class Character : public Creature {
 public:
  NESTED_ENUM(customRollTypes, _default = 0, cloak_shadow = 1, cloak_fire = 2)
  NESTED_ENUM(AnimationLayers, Default = 0, Bast_Sword = 1, Bast_Staff = 2, TH_Spear = 3,
              TH_Hammer = 4, _endValue = 5)

  static constexpr float xp_max_normal = 150;
  static constexpr float CursePulseOnDebuffCooldown = 0.35f;  // seconds

  Character();
  ~Character() override;

  // Looks, alive and as a ghost
  engine::Ref<UO_RessurectCreature> uo_ressurectChar;  // lets another local player revive this hero
  engine::Ref<engine::SceneObject> charLvlUpParticles;
  engine::Ref<engine::Material> defaultPlayerMaterial;
  engine::Ref<engine::Material> ghostPlayerMaterial;
  engine::Colour defaultPlayerColor;
  engine::Colour ghostPlayerColor;
  engine::Ref<engine::AnimatorGraph> animatorNotRoot;  // not read
  int realLvl = 0;            // shown to players, and used to scale monsters; see shownLevel
  bool colorsInited = false;  // not read
  float criticalChance = 1;   // percent, without weapon and bonuses
  bool ImEffects = true;      // not read
  engine::Ref<engine::CameraEffects> contrStretch;

  // Attributes: the hero's own points, and those added by artifacts and curses
  int _attEndurance = 0;
  int _attStrength = 0;
  int _attAgility = 0;
  int _attIntelegence = 0;
  int Att_Endurance_Mod = 0;
  int Att_Strength_Mod = 0;
  int Att_Agility_Mod = 0;
  int Att_Intelegence_Mod = 0;
  engine::Ref<CharacterNetController> _netCharEntity;

  // Body parts
  engine::Ref<engine::Sprite> HeadSprite;
  engine::Ref<engine::Sprite> HeadSprite_Hair;
  engine::Ref<engine::Sprite> HeadSprite_Helmet;
  engine::Ref<engine::Sprite> BodySprite;
  engine::Ref<engine::Sprite> BodySprite_Armor;
  engine::Ref<engine::Sprite> UpperArm_R;
  engine::Ref<engine::Sprite> UpperArm_Equip_R;
  engine::Ref<engine::Sprite> UpperArm_L;
  engine::Ref<engine::Sprite> UpperArm_Equip_L;
  engine::Ref<engine::Sprite> ForeArm_R;
  engine::Ref<engine::Sprite> ForeArm_L;
  engine::Ref<engine::Sprite> Hand_R;
  engine::Ref<engine::Sprite> Hand_L;
  engine::Ref<engine::Sprite> RightHandSprite;  // weapon
  engine::Ref<engine::Sprite> LeftHandSprite;   // shield or second weapon
  engine::Ref<engine::Sprite> Leg_R;
  engine::Ref<engine::Sprite> Leg_L;
  engine::Ref<engine::Line> LegLine_R;
  engine::Ref<engine::Line> LegLine_L;
  engine::Ref<engine::Sprite> _bodyParts_ArcherQuiver;
  engine::Ref<engine::Sprite> _bodyParts_ArcherArrowInHand;
  engine::Ref<engine::SceneObject> _bodyParts_bowstring;
  engine::Ref<engine::Picture> _archerArrowSpriteDefault;
  engine::Ref<engine::Picture> HeadDefault;  // not read
  engine::Ref<engine::Picture> BodyDefault;  // this and the next four: shown without equipment
  engine::Ref<engine::Picture> UpperArmR_Default;
  engine::Ref<engine::Picture> UpperArmL_Default;
  engine::Ref<engine::Picture> RightHandDefault;
  engine::Ref<engine::Picture> LeftHandDefault;

  // Worn and carried items; always copies, not the assets
  engine::Ref<SO_ItemHead> Head;
  engine::Ref<SO_ItemBody> Body;
  engine::Ref<SO_ItemShield> Shield;      // also quivers and books
  engine::Ref<SO_ItemShield> ShieldTemp;  // put away while holding a two-handed weapon
  engine::Ref<SO_ItemWeapon> Weapon;
  engine::Ref<SO_ItemWeapon> ShieldWeapon;  // second weapon of a berserker
  engine::Ref<SO_ItemRing> Ring1;
  engine::Ref<SO_ItemRing> Ring2;
  std::vector<engine::Ref<SO_Item>> inventory;
  std::vector<engine::Ref<SO_ItemEquip>> equiped;
  bool bonusChestActive = false;
  engine::Ref<SO_ItemTrash> Art1;
  engine::Ref<SO_ItemTrash> Art2;
  engine::Ref<SO_ItemTrash> Art3;
  std::vector<engine::Ref<SO_ItemUsable>> usables;  // quick slots; entries of `inventory`, or empty
  InventorySize invSize = InventorySize::small;
  int usablesSize = 0;
  int inv_mod = 0;  // slots in addition to invSize
  engine::Ref<ItemsDataBase> ItemsDB;

  // Class
  std::vector<engine::Ref<Creature>> targetSources;  // not read
  CharacterClasses charClass{};
  WeaponTypes weaponType = WeaponTypes::melee;
  engine::Ref<engine::Object> DamageSource;
  int specialClassPoins = 0;  // adrenaline, arcane charges or dark energy
  int specialClassPoinsMax = 0;
  float specialClassPointsTimer = 0;
  float stayTimer = 0;                          // seconds since the last movement
  engine::Event<> OnSceneLoaded;                // a camera now follows the hero
  std::vector<std::string> _serializedUnlocks;  // gained in this run
  int ViewMod = 0;                              // each point widens the view by up to 0.1 cells
  float ViewModReducePercent = 0;               // 0 to 1: lifts the helmet's limit on the view
  bool PC = false;

  // Experience and kills
  float xp_cur = 0;
  float xp_max = xp_max_normal;
  float xp_localCounter = 0;  // not added to the bar yet
  float defaultMP = 0;
  std::string helpID;
  int killedMobs_normal = 0;
  int killedMobs_upper = 0;
  int killedMobs_elite = 0;
  int killedMobs_champions = 0;
  int killedMobs_bosses = 0;

  // Perks and companions
  CharacterPassiveSkills _passiveSkills;
  std::vector<engine::Ref<OneTimeBonus>> availableOneTimeBonuses;
  std::shared_ptr<PassiveVisualEffectManager> effectManager;
  int perksRerollCounter = 0;
  int _perksCounter = 0;  // number of perks chosen
  int _clearCounterProgress = 0;
  std::map<engine::Ref<CharacterSkill>, int> skillsModifiers;
  std::vector<engine::Ref<IEffect>> effectsForAllPets;
  float defAttackDamage = 0;  // before bonuses from buildings
  int curUsableIndex = -1;    // selected quick slot, or -1
  std::map<ArmorEffect, int> companionEquipmentVisualRefCounts;
  std::map<ArmorEffect, int> playerEquipmentVisualRefCounts;
  engine::Vec3 coinsVel;  // not read

  // Visuals of rings and artifacts, auras, curse pulse
  engine::Ref<engine::SceneObject> ringAuraOnMe_antiUndead;
  engine::Ref<engine::SceneObject> ringAuraOnMe_antiHumanoid;
  engine::Ref<engine::SceneObject> ringEff_smokeSpheres1;
  engine::Ref<engine::SceneObject> ringEff_smokeSpheres2;
  engine::Ref<Debuff> zombieStenchDebuff;  // like the next two, loaded when first needed
  engine::Ref<Debuff> terrorDebuff;
  engine::Ref<Debuff> slowDebuff;
  float nextFireAura = 0;
  int cursePulseOnDebuffPercent = 0;
  float cursePulseOnDebuffRadius = 3;
  float cursePulseOnDebuffNextProcTime = 0;
  engine::Ref<engine::SceneObject> ringEff_fireAuraMirrorGo;
  engine::Ref<engine::SceneObject> ringEff_shieldAddHP_Go;
  engine::Ref<engine::SceneObject> OnDestroyShieldParticles;
  engine::Ref<engine::SceneObject> rollCustomParticle;
  engine::Ref<engine::SceneObject> eff_bloodsucker_visual;
  engine::Ref<engine::Sound> ringEff_fireAuraMirrorSound;

  // Bonuses from artifacts and rings; 0 without any.
  int eff_bloodsucker = 0;  // health per second for each puddle of blood below the hero
  int art_spheresMod_hp = 0;
  int art_spheresMod_mp = 0;
  int art_armorSpeedAnti = 0;
  int art_moveSpeed = 0;
  int art_rangeMod = 0;
  int art_fightSpeed = 0;
  int ringEff_coinsMagnetCount = 0;
  int ringEff_qualityChance = 0;
  int ringEff_hpShieldsCount = 0;
  int armor_defGhost = 0;
  int followTargetProjectilesPower = 0;
  int summonsLvlModifier = 0;
  float art_itemDropChanceMod = 0;
  float art_hpRegMod = 0;
  float art_mpRegMod = 0;
  float attackDistanceMod = 0;
  float critChanceMod = 0;
  float mpRegIfFullHP = 0;
  float debuffTimerReduce = 0;
  float lessMpOnLowHp = 0;
  float healthEffectsMod = 0;
  float perk_dmgDelayTimer = 0;  // game time when delayed damage is available again
  bool art_Minimap = false;
  bool art_compass = false;
  bool art_autoCharge = false;

  // Bonuses from effects and curses, mostly in percent
  int eff_ignoreShield = 0;
  int eff_devouring = 0;
  int eff_murderer = 0;
  int eff_paralysis = 0;
  int eff_bum = 0;
  int eff_speedOutOfBattle = 0;
  int eff_speedInBattle = 0;
  int eff_arrow_protection = 0;
  int eff_arrow_mirror = 0;
  int eff_weaponTypeDmg_dagger = 0;
  int eff_weaponTypeDmg_sword = 0;
  int eff_weaponTypeDmg_axe = 0;
  int eff_weaponTypeDmg_bow = 0;
  int eff_weaponTypeDmg_staff = 0;
  int eff_weaponTypeDmg_wand = 0;
  int skillDiscountMod = 0;
  int debuff_missAttackChance = 0;
  int debuff_stunChanceOnDmg = 0;
  int debuff_getCritChance = 0;
  int debuff_shadowChance = 0;
  int debuff_bleedOnDamage = 0;
  int blockAttacksCounter = -1;  // -1: off; also for the next one
  int blockAttacksCounterExpl = -1;
  bool ringEff_ignoreMechanisms = false;
  bool ringEff_disableMinMaxWeapDamage = false;  // the weapon always deals its average damage
  engine::Ref<Spawner> tempSpawner;
  customRollTypes rollType = customRollTypes::_default;

  // Bonuses from rings (in percent unless noted), and timers of perks
  float ring_chanceToIgnoreDamage = 0;
  float ring_chanceToRessurectShadow = 0;
  float ring_chanceToRessurectShadowLive = 0;
  float ring_additionalHP = 0;  // points; if negative, seconds until the shield starts to refill
  float ring_additionalHP_max = 0;
  float ring_shieldRestoreTime = 0;
  float perk_autoBlockDeathDmgTimer = 0;
  float perk_bersAdrenalineSurviveTimer = 0;
  float perk_bonusHP = 0;
  float perk_bonusHP_bonesCloak = 0;
  float perk_war_blockThunderTimer = 0;
  float ring_xpPercentMod = 0;
  float ring_restoreHpPercentMod = 0;
  float ring_restoreMpPercentMod = 0;
  float ring_pushAttackPercentMod = 0;
  float ring_maxWeaponDmgChance = 0;
  float ring_maxHpPercentMod = 0;
  float ring_maxMpPercentMod = 0;
  float ring_maxDamagePercentMod = 0;
  float ring_resistPoisAndPert = 0;
  float ring_mirrorFireDamage = 0;
  float ring_statBonus_STR = 0;
  float ring_statBonus_INT = 0;
  float ring_statBonus_END = 0;
  float ring_defMod = 0;
  float ring_slowModForArmor = 0;
  float ring_dmgModForSkillPoint = 0;
  float ring_defModForSkillPoint = 0;
  float ring_minAndMaxWeapDmgMod = 0;
  float ring_Aura_enemiesSlow = 0;
  float ring_defModForArmor = 0;
  float ring_Aura_dmgPercentForUndead = 0;
  float ring_Aura_dmgPercentForHumanoid = 0;
  float nextAuraTick = 0;
  engine::RoutineHandle tempWaitHost;
  engine::RoutineHandle xpRoutine;
  bool wasUsedBastardGrip = false;  // not read

  // Start-up
  void created() override;
  void started() override;
  void destroyed() override;
  void OnSceneLoadedHandler();
  void InitializeStats(int end, int str, int agl, int intel, int lvl, float hp, float st,
                       float damage, float defence);

  // Attributes with all bonuses. Setting them only changes the hero's own points.
  int Att_Endurance() const;
  void Att_Endurance(int value) { _attEndurance = value; }
  int Att_Strength() const;
  void Att_Strength(int value) { _attStrength = value; }
  int Att_Agility() const;
  void Att_Agility(int value) { _attAgility = value; }
  int Att_Intelegence() const;
  void Att_Intelegence(int value) { _attIntelegence = value; }

  // Simple queries
  CharacterPassiveSkills& PassiveSkills() { return _passiveSkills; }
  const CharacterPassiveSkills& PassiveSkills() const { return _passiveSkills; }
  void PassiveSkills(CharacterPassiveSkills skills) { _passiveSkills = std::move(skills); }
  int GetPassiveParam(PerkEffectTypes type) const { return _passiveSkills.GetValue(type); }
  bool HasPassiveParam(PerkEffectTypes type) const { return GetPassiveParam(type) != 0; }
  bool HasPassiveParam(PerkEffectTypes type, int& value) const {
    return _passiveSkills.HasValue(type, value);
  }
  int playerID() const;  // of the hero's local player
  engine::Ref<CharacterNetController> NetEntityCharacter();
  void NetEntityCharacter(engine::Ref<CharacterNetController> entity) { _netCharEntity = entity; }
  engine::Ref<engine::Picture> ArrowSpriteDefault() const { return _archerArrowSpriteDefault; }
  bool IsBerserkerAdrenalineActive() const;
  bool isStaying() const { return stayTimer >= 0.5f; }
  const std::vector<std::string>& GetUnlocksProgress() const { return _serializedUnlocks; }
  int CurrentQuickSlotIndex() const { return curUsableIndex; }

  // Damage. Includes new random values at every call; the average ones are for stat screens.
  DamageStruct Damage() const override;
  DamageStruct DamageMiddle() const;
  DamageStruct DamageFull() const override;
  DamageStruct WeaponDamage() const;
  DamageStruct WeaponDamage_Middle() const;
  float WeaponDamageNormalized() const;
  float WeaponTypeDamageMod() const;  // share added for the weapon's type and grip
  static void AddWeaponElementalDamage(const engine::Ref<SO_ItemWeapon>& weapon,
                                       DamageStruct& damage);
  DamageStruct MultiplyWithDamageMods(DamageStruct damage) const;
  void CalculateMagicDmgFromPassives(DamageStruct& damage, int value) const;
  void CalculateDmgFromEffects(DamageStruct& damage, int value) const;
  void UpdateDamage(DamageStruct& damage) const;  // adds the percentages of perks
  float CriticalChance() const;                   // percent

  // Speed, defence, view
  float AttackSpeed(float aglMiltiplier, bool useWeaponMod) const;
  float AttackSpeedLongPressDelay(const CharacterSkill& skill) const;  // seconds
  ArmorStruct ArmorDefence() const;
  float BlockDefence() const;
  float FOV_normal() const;
  float FOV_mod() const;
  float FOV_perkMod() const;
  int GetSkillLvlsModifiers(bool activateSkill);  // activateSkill: spends the wizard's charges

  // The source of the last hit, for the death screen
  std::string DamageSourceString() const;
  std::string DamageSourceStringNormalized() const;
  std::string DamageSourceUpper() const;
  int DamageSourceLvl() const;

  // Experience, levels, points, unlocks
  void UpdateXPmax();
  static int GetXPmax(int lvl);
  void AddXP(int value, bool fromCloud, engine::Ref<engine::SceneObject> xpSource,
             bool ignoreModifiers);
  engine::Routine XPCoroutine();
  void AddHP(float value);
  void AddMP(float value, bool showPopup);
  void SpecialClassPoinsAdd(int value);
  void OnSpecialClassPointsChanged();
  void AddUnlockProgress(UnlocksTypes type, const std::string& id);
  void AddUnlockProgress(const std::string& fullID);

  // Effects
  void UseEffect(engine::Ref<IEffect> effect, bool pop);
  int GetActiveEffectsCount() const;
  int GetDebuffsCount() const;

  // Step, death, ghost
  void physicsStep() override;
  std::vector<engine::Ref<Mob>> NearestMobs(float distance) const;
  float GetBonusHP() const;
  void AddBonusHP(float value);  // negative: drains the ring's shield first
  void Death() override;
  void SetGhostState();
  void CheckControlled(engine::Ref<Creature> creature);
  void ChangeFaction(c::Factions faction);
  void WaitHost(engine::Ref<engine::SceneObject> host);
  engine::Routine WaitTimeServices_RestEffect();
  void RefreshCameraScreenEffects();

  // Perk choices. Cleared floors count towards the next one.
  int ClearCounterProgress() const { return _clearCounterProgress; }
  void ClearCounterProgress(int value) { _clearCounterProgress = value; }
  int ClearCounterNextPerk() const { return _perksCounter + 1; }
  int PerksCounter() const { return _perksCounter; }
  void SetPerksCounter(int value) { _perksCounter = value; }
  void ResetPerkProgress(bool incrementCounter);
  void RemovePerksProgress();
  int GetPerksRerollPrice() const;
  int GetKilledMobsSum() const;
  std::vector<engine::Ref<Perk>> GetRandomPerks(int count);
  void AddPassiveSkill(engine::Ref<Perk> card);
  void AddCompanionPassiveSkillBonuses(engine::Ref<Mob> mob);
  int GetAvailablePassiveSlotsCount() const;
  void InitializePerks() {}
  void RemoveAvailablePerk(engine::Ref<Perk>) {}

  // Inventory
  void LoadItems(bool onlyEmptySlots);  // brings what the fortress has for the hero
  void AddItem(engine::Ref<SO_Item> item, engine::Ref<engine::Sound> SFX_OnGet, bool showPoput,
               bool wasCreatedInFortress);
  void AddRecipe(engine::Ref<SO_Item> item,
                 const std::vector<engine::Ref<engine::Sound>>& SFX_OnGet);
  static engine::Ref<SO_Item> ItemCopy(engine::Ref<SO_Item> item);
  bool CheckUniqueItem(engine::Ref<SO_Item> item) const;
  bool IsInventoryHasPlace() const { return int(inventory.size()) < int(invSize) + inv_mod; }
  bool InventoryContainsItem(engine::Ref<SO_Item> item);  // also removes destroyed entries
  bool HasItem(const std::string& keyID) const;
  void RemoveItem(engine::Ref<SO_Item> item, int count);
  // Afterwards, the list holds what the hero did not have.
  void RemoveFromInventory(std::vector<engine::Ref<SO_Item>>& itemsList);
  bool RemoveFromEquip(engine::Ref<SO_Item> itemEquip, engine::Ref<SO_Item> itemTarget);
  void UseItemCharacter(engine::Ref<SO_ItemUsable> item);
  void EquipCheckDefaults();

  // Equipment. The caller sets the item's field, or clears it afterwards.
  void EquipItem(engine::Ref<SO_ItemEquip> item);
  void UnequipItem(engine::Ref<SO_ItemEquip> item);
  void UpdateAnimationState();
  void OnEquipItem_AddEffect(engine::Ref<ItemEffectArmor> itemEff, int customLvl);
  void OnEquipItem_RemoveEffect(engine::Ref<ItemEffectArmor> itemEff, int customLvl);
  void BowstringChangeState(bool state);
  void AddCurses(const std::vector<engine::Ref<ItemEffectCurse>>& curses);
  void RemoveCurses(const std::vector<engine::Ref<ItemEffectCurse>>& curses);

  // Artifacts and rings. Their slots are only cleared after their effects have been removed.
  void EquipArtifact(engine::Ref<SO_ItemTrash> item);
  void EquipArtifact(engine::Ref<SO_ItemRing> item);
  void EquipArtifact(engine::Ref<ItemEffectArtifact> effect);
  void EquipArtifact(const std::vector<engine::Ref<ItemEffectArtifact>>& effectsList);
  void UnequipArtifact(engine::Ref<SO_ItemTrash> item);
  void UnequipArtifact(engine::Ref<SO_ItemRing> item);
  void UnequipArtifact(engine::Ref<ItemEffectArtifact> effect);
  void UnequipArtifact(const std::vector<engine::Ref<ItemEffectArtifact>>& effectsList);

  // Quick slots
  void refreshQuickSlots();  // updates the bar
  void InitUsableSlots();
  bool isQuickSlotFilled(int slot) const;
  int UsableGetNeighbour(int index, bool left, bool right) const;
  void UseQuickSlot(int index);
  void UsableMoveSelection(bool right);
  void UsableFoundNeighbour(int index);
  void UsableFoundNeighbour();
  void SaveCurUsableIndex();

  // Visible effects of equipment on the hero and on companions
  void RegisterArmorEffectVisuals(engine::Ref<ItemEffectArmor> itemEff, bool equip);
  void CompanionEquipmentVisual_AddRef(ArmorEffect effect);
  void CompanionEquipmentVisual_RemoveRef(ArmorEffect effect);
  void PlayerEquipmentVisual_AddRef(ArmorEffect effect);
  void PlayerEquipmentVisual_RemoveRef(ArmorEffect effect);
  void SetCompanionEquipmentVisualActive(ArmorEffect effect, bool active);
  void SetPlayerEquipmentVisualActive(ArmorEffect effect, bool active);
  void ApplyPlayerEquipmentVisualsToSelf();
  void ApplyCompanionEquipmentVisualsToMob(engine::Ref<Mob> mob);
  void ApplyCompanionEquipmentVisualToMob(engine::Ref<Mob> mob, ArmorEffect effect, bool active);
  static engine::Ref<engine::SceneObject> TryGetEffectVisualPrefabFromEquip(
      engine::Ref<SO_ItemEquip> item, ArmorEffect effect, bool forCompanion);
  static engine::Ref<engine::SceneObject> TryGetCompanionVisualPrefabFromEquip(
      engine::Ref<SO_ItemEquip> item, ArmorEffect effect);
  engine::Ref<engine::SceneObject> GetPlayerEquipmentVisualPrefab(ArmorEffect effect) const;
  engine::Ref<engine::SceneObject> GetCompanionEquipmentVisualPrefab(ArmorEffect effect) const;
  static engine::Ref<engine::SceneObject> TryGetArmorEffectProcVisualFromEquip(
      engine::Ref<SO_ItemEquip> item, ArmorEffect effect, bool forCompanion);
  static engine::Ref<engine::Sound> TryGetArmorEffectProcSoundFromEquip(
      engine::Ref<SO_ItemEquip> item, ArmorEffect effect);
  engine::Ref<engine::SceneObject> GetArmorEffectProcVisualFromEquipment(ArmorEffect effect,
                                                                         bool forCompanion) const;
  engine::Ref<engine::Sound> GetArmorEffectProcSoundFromEquipment(ArmorEffect effect) const;

  // Bonuses for companions from the hero's equipment
  int GetCompanionDealAndGetDamageFromEquipment() const;
  static void SumCompanionDealAndGetDamage(engine::Ref<SO_ItemEquip> item, int& sum);
  bool ShouldApplyCompanionPerkBonuses(engine::Ref<Mob> mob) const;
  void ApplyCompanionEquipmentBonuses(engine::Ref<Mob> mob);
  void RefreshAllCompanionEquipmentBonuses();
  bool HasPassiveParam(PerkEffectTypes type, int& value,
                       engine::Ref<engine::SceneObject>& goFromDictionary) const;
  bool CanProcLocalEquipmentEffects();

  // Curse pulse: cursed armour strikes back when the hero gets a debuff
  int GetCursePulseOnDebuffPercentFromEquipment() const;
  static void SumCursePulseOnDebuff(engine::Ref<SO_ItemEquip> item, int& sum);
  float GetCursePulseOnDebuffRadiusFromEquipment() const;
  static void MaxCursePulseRadius(engine::Ref<SO_ItemEquip> item, float& radius);
  void RecalculateCursePulseOnDebuffFromEquipment();
  void TryProcCursePulseOnDebuffReceived();

 protected:
  bool beginEffect(IEffect& effect) override;
  void endEffect(const IEffect& effect) override;
};
