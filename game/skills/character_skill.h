#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/core/asset.h"
#include "game/camp/forward.h"
#include "game/items/kinds.h"
#include "game/skills/effects/charge_particles.h"
#include "game/skills/kinds.h"
#include "game/skills/level.h"
#include "game/skills/price.h"

// An active skill. All heroes share the asset, which never changes. The state of a use is in their
// `CharacterSkillHolder`.
class CharacterSkill : public engine::Asset {
 public:
  // How the button works: once per press; repeated while held; on and off; another action when
  // held; power that grows while held.
  NESTED_ENUM(SkillTypes, Normal = 0, LongPress = 1, Switch = 2, CustomLongPress = 3, Charged = 4)

  // The names are those of the animator's parameters.
  NESTED_ENUM(AnimationTriggers, _none = 0, Attack = 1, AttackStr = 2, Block = 3, t_throwShield = 4,
              charge_shieldThrow = 5, Arch = 9, ArchStr = 10, DarkOn = 11, ArchExpl = 12,
              charge_bowShoot = 13, WizAtckSpd = 18, WizHeal = 19, WizStr = 20, WizSpecial = 21,
              charge_wizPower = 22, attackForward = 27, knives360 = 28, hunterSpec = 29,
              t_crossbowLH = 30, t_crossbowVolley = 31, charge_crossbow = 32,
              charge_crossbowVolley = 33, bersRotateLoop = 36, t_berserkSpec = 37,
              charge_meleePower = 38, bersJump = 39, t_spawnCreature = 45, charge_wizSpd = 46)

  engine::Ref<engine::Picture> skillIcon;
  engine::LocalText localizedTitle;
  engine::LocalText localizedDescription;
  bool isDef = false;  // the first skill of its slot, known from the start
  engine::Ref<SerializedVariable> serializedVariable;  // stores the level
  SkillTypes skillType = SkillTypes::Normal;
  SkillSTPrice stPrice;
  bool stRequired = true;  // false: without mana, half the damage

  // Animation and time
  AnimationTriggers animationID = AnimationTriggers::_none;
  int randomIndexMax = 0;  // highest index of the attack animations, used in turn
  AnimationTriggers animationID_charge = AnimationTriggers::_none;
  std::vector<engine::Vec2> chargeParticlesPos_start;  // one per particle object
  std::vector<engine::Vec2> chargeParticlesPos_end;
  bool ignoreAutoCharge = false;
  float altActionDelay = 0.75f;       // seconds until the long press, or per charge step
  float animationDelay = 0.1f;        // seconds until the next attack
  float animDelayAfterInvoke = 0.2f;  // seconds
  float animationSpeedMod = 1;
  float animationSpeedAgilityMultiplier = 1;
  bool animationSpeedUseWeaponMod = true;

  // Shown in the hands while it is active
  WeaponTypes useIfOtherWeaponType = WeaponTypes::_NONE;  // heroes with this type keep theirs
  engine::Ref<engine::Picture> customSprite_RightHand;
  engine::Ref<engine::Picture> customSprite_LeftHand;

  // Effects
  std::vector<SkillState> skillStates;
  SkillLvl skillLvls;
  std::vector<SkillLvl> skillCharges;  // one per charge step
  std::vector<ChargeParticles> chargeParticles;
  engine::Ref<engine::SceneObject> spawnOnEnable;
  engine::Ref<engine::SceneObject> spawnOnDisable;
  SkillLvl onDeactivate;

  // Sounds: a random one of each list, after a delay in seconds
  float sfx_onEnter_volume = 1;
  float sfx_onEnter_delay = 0;
  std::vector<engine::Ref<engine::Sound>> sfx_onEnter;
  float sfx_onInvoke_volume = 1;
  float sfx_onInvoke_delay = 0;
  std::vector<engine::Ref<engine::Sound>> sfx_onInvoke;

  CharacterClasses mainClass{};
  SkillType mainSkillSlot = SkillType::SpeedAttack;

  engine::Ref<engine::Picture> Icon() const { return skillIcon; }
  std::string Title() const;
  std::string Description() const;
  std::string GetID() const;
  std::string GetID_Short() const;
  bool IsDefault() const { return isDef; }

  // One use: press, activation by the animation, release
  bool PlayAnimation(engine::Ref<Controller> source, int lvl, bool switchState) const;
  void ActivateSkillStates(engine::Ref<Controller> source, int lvl, bool switchState) const;
  void Activate(const SkillLvl& skillLvl, const DamageStruct& damage,
                engine::Ref<Controller> source, int lvl, bool state, bool ignoreST) const;
  void InvokeTarget(engine::Ref<engine::SceneObject> target, int lvl) const;
  void CustomLongPress(engine::Ref<Controller> source, int lvl) const;

  // Charge steps
  int MaxChargeLvl(engine::Ref<Controller> source, int lvl) const;
  std::vector<const SkillLvl*> GetCharges(engine::Ref<Controller> source, int lvl) const;
  void ActivateCharge(const DamageStruct& damage, engine::Ref<Controller> source, int lvl,
                      int chargeLvl, bool state) const;

  // Pays for a use or a charge step. Returns whether the skill works, and the price paid. If a
  // skill needs no mana and the hero has too little, it does half the damage.
  std::pair<bool, float> TryUseSt(DamageStruct& damage, engine::Ref<Controller> source, int lvl,
                                  bool ignoreMessage) const;
  std::pair<bool, float> TryUseSt(engine::Ref<Controller> source, int lvl) const;
};
