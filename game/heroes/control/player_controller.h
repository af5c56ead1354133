#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "game/camp/forward.h"
#include "game/combat/controller/controller.h"
#include "game/foundation/constants.h"
#include "game/heroes/forward.h"
#include "game/input/forward.h"
#include "game/items/forward.h"
#include "game/monsters/forward.h"
#include "game/skills/character_skill.h"
#include "game/skills/holder.h"
#include "game/skills/kinds.h"

class SE_StopOtherSkills;

namespace engine {
class TouchStick;
}

// Moves a hero and uses skills, according to the player's input.
class PlayerController : public Controller {
 public:
  static constexpr int frameOrder = 3;  // before monsters

  PlayerController();
  ~PlayerController() override;

  // Skill slots
  CharacterSkillHolder characterSkillHolder_Spd;
  CharacterSkillHolder characterSkillHolder_Str;
  CharacterSkillHolder characterSkillHolder_Spec;
  engine::Ref<::SE_StopOtherSkills> SE_StopOtherSkills;  // lists the skills that StopSkills ends
  std::vector<CharacterSkillHolder*> activeSkills;
  CharacterSkillHolder* lastActiveSkill = nullptr;
  bool lockLastSkill = false;  // ignores presses until a button is released
  std::map<CharacterSkill::AnimationTriggers, CharacterSkillHolder*> pendingAnimSkills;
  float pendingAnimExpireTime = 0;
  static inline bool debugSkillAnimRouting = false;  // see skill_trace.h

  // Charging
  engine::Ref<engine::SceneObject> chargeParticles_Template;
  std::vector<engine::Ref<engine::SceneObject>> chargeParticles_List;
  std::map<const ChargeParticles*, std::vector<engine::Ref<engine::SceneObject>>>
      spawnedBySkillCharge;

  // Movement
  engine::Vec2 _direction;
  bool canRunInStealth = false;
  bool canDushInStealth = false;
  engine::Ref<engine::TouchStick> moveStick;
  int score = 0;  // ten times the score that players see

  // Skills put into the slots by effects, with their attributes
  engine::Ref<SO_Skill> customSkill_Spd;
  engine::Ref<SO_Skill> customSkill_Str;
  engine::Ref<SO_Skill> customSkill_Spec;
  CharacterStats customSkill_Spd_stat{};
  CharacterStats customSkill_Str_stat{};
  CharacterStats customSkill_Spec_stat{};

  // Companions
  std::vector<engine::Ref<engine::SceneObject>> PetsFromAltars;
  std::vector<engine::Ref<engine::SceneObject>> RessurectedSkeletons;

  std::vector<engine::Ref<engine::Sound>> DushSounds;
  int _playerID = 0;
  bool runNeedReset = false;
  std::map<engine::Ref<SkillEffect>, engine::Ref<engine::SceneObject>> spawnedBySkillEffects;

  // The state of the slots' buttons when last checked
  bool spdPress = false;
  bool strPress = false;
  bool specPress = false;
  bool isSpecPressPending = false;  // a press on a gamepad that the slot has not accepted yet
  bool spdPressPrev = false;
  bool strPressPrev = false;
  bool specPressPrev = false;

  bool sprintTrailsActive = false;
  engine::Ref<engine::Trail> sprintTrails;
  bool skillOncePerUpdate = false;
  engine::Ref<CharacterSkill> def_skillsCached_spd;
  engine::Ref<CharacterSkill> def_skillsCached_str;
  engine::Ref<CharacterSkill> def_skillsCached_spec;
  // The skill that the player has selected for each slot, and the one that it replaces.
  struct SkillChoice {
    engine::Ref<CharacterSkill> skill, insteadOf;
  };
  std::array<SkillChoice, 3> skillChoices;
  float counterForResetTarget = 0;
  bool chargeWasEnabled = false;
  float changeMpCounter = 0;
  float nextRotate = 0;

  // A free position, to which a hero stuck in a wall returns
  engine::Vec2 lastStablePosition;
  float nextStablePos = 0;
  bool needResetPos = false;
  int notStableCounter = 0;

  int clearedFloors = 0;
  float _dash_perkPush = 0;
  float _dash_perkDmg = 0;
  bool needResetCharge = false;
  engine::Event<> OnRollDash;

  void created() override;
  void started() override;
  void frame() override;
  void physicsStep() override;
  void Init();
  void SetController(bool value);
  void SetPlayerID(int value) { _playerID = value; }
  int playerID() const { return _playerID; }

  // Score
  void AddScore(int value);
  int GetScore() const { return score / 10; }
  void ClearedFloorsIncrement() { ++clearedFloors; }
  void ClearedFloorsSet(int value);
  int GetClearedFloorsCount() const { return clearedFloors; }

  void ShakeCameraInstance(float time, float strength, bool ignoreControlled);

  // Skills: buttons and slots
  void UseSkill(SkillType slot, bool pressed, bool fromNetwork);
  // Returns false if the skill cannot start now.
  bool UseSkill(CharacterSkillHolder& holder, bool pressed, bool fromNetwork);
  CharacterSkillHolder* GetSkill(SkillType slot);
  CharacterSkillHolder* GetSkill(engine::Ref<CharacterSkill> skill);
  bool IsSkillActive(const CharacterSkillHolder* holder) const;
  bool IsSkillActive(SkillType slot) const;
  CharacterSkillHolder* GetLastActiveSkill() const;
  bool IsSkillContainsNotSwitch() const;
  void ActivateSkill(CharacterSkillHolder* holder);
  void ActivateSkill(SkillType slot);
  void DisableSkill(CharacterSkillHolder* holder);
  void DisableSkill(SkillType slot);
  void OnAcitvateSkill(engine::Ref<CharacterSkill> skill);
  void InvokeTarget(engine::Ref<engine::SceneObject> target);
  void LastSkillCustomLongPress();

  // Skills waiting for their animation
  bool IsPendingAnimSkill(const CharacterSkillHolder* holder);
  bool HasBlockingPendingAnim(const CharacterSkillHolder* holder);
  void RegisterPendingAnimSkill(CharacterSkillHolder* holder);
  CharacterSkillHolder* FindPendingAnimSkill(
      const std::vector<CharacterSkill::AnimationTriggers>& candidates);
  void ConsumePendingAnimSkill(const CharacterSkillHolder* holder);
  void ExpireStalePendingAnimSkills();
  void BreakOffClips();
  // Called at the moment of the blow: strikes with the skill that plays one of these animations.
  void LastSkillAnimationEvent(const std::vector<CharacterSkill::AnimationTriggers>& candidates);
  void ThrowShield();
  void Evnt_BerserkerAura();

  // Skills: ends
  void StopSkills();
  void SkillStop(engine::Ref<CharacterSkill> skill);
  void SkillStop(SkillType slot, bool useAnimation, bool activateSkill);
  bool StopAllSkills(bool includeSwitchSkills, bool forceIgnoreActivation);
  void LastSkillStop(bool lockBeforeRelease);

  // Roll, and return to a free position
  void Roll();
  float RollPrice() const;  // mana
  void RollEffect();
  engine::Routine RollCloudRoutine(engine::Vec2 position);
  float dash_perkPush() const { return _dash_perkPush; }
  float dash_perkDmg() const { return _dash_perkDmg; }
  void HurtInRoll(Creature& other);  // each creature only once
  void CheckStablePosition();
  void ResetLastStablePosition();

  // Companions
  void LoadPets();
  void BringPet(::Pets kind);  // the hero's own, with everything it has learnt
  void AddPet(engine::Ref<engine::SceneObject> pet, bool temporary, bool placeNearHero);
  void RemovePet(::Pets kind);
  void SetPetAsEnemy(engine::Ref<Creature> pet);
  void AddPetResSkeleton(engine::Ref<engine::SceneObject> skeletonTemplate, engine::Ref<Mob> slain);
  void KillAll_RessurectedSkeletons();
  bool GetPetSaveCharacter(engine::Ref<MobPet>& pet) const;
  bool HasOwnPet() const;
  int GetPetResCount() const;
  bool HasPets() const;
  bool HasPet(const std::string& creatureID) const;
  void ChangePetsFaction(c::Factions faction);

  // The skills in the slots. customLvl below 0: the stored level.
  void LoadDefault(bool initLoad);
  void LoadDefaultRPC(CharacterClasses characterClass, int spd, int str, int spec);
  void LoadRandomSkills(CharacterClasses characterClass);
  void LoadSkills_DrinkMaster();
  void LoadSkillsFromEquip();
  void SetSkill(SkillType slot, engine::Ref<CharacterSkill> skill, int customLvl,
                CharacterStats customStat);
  void AddCustomSkill(SkillType slot, engine::Ref<CharacterSkill> skill, int customLvl,
                      CharacterStats customStat);
  std::vector<SkillHolder> GetReplaceSkills(
      SkillType slot, std::vector<engine::Ref<SO_Item>>* items = nullptr) const;
  bool HasReplaceSkills(SkillType slot) const;
  void ChooseSkill(SkillType slot, engine::Ref<CharacterSkill> skill);  // for the rest of this run
  engine::Ref<CharacterSkill> GetSkillDefault(SkillType slot) const;
  int GetSkillLvlFromStat(CharacterStats stat) const;

  // Charged and held skills
  void ChargedSkill();
  void ActivateCharge(CharacterSkillHolder& holder);
  void StopCharges();

 private:
  engine::Ref<Character> Hero() const;
  engine::Routine WaitForRun();

  // Parts of a frame
  void ReadDirection();
  bool WantsToRun() const;
  void UpdateRun();
  void UpdateZoom();
  void Aim();
  bool AimsByMouse() const;
  void AimByMouse();
  void KeepTarget();
  void TickCompanions(const std::vector<engine::Ref<engine::SceneObject>>& companions);

  // Skills
  void RememberDefaults();
  bool CanStart(const CharacterSkillHolder& holder);
  void Release(CharacterSkillHolder& holder);
  void Strike(CharacterSkillHolder& holder);
  void DisableForgotten();
  CharacterSkillHolder* RouteAnimationEvent(
      const std::vector<CharacterSkill::AnimationTriggers>& candidates, const char*& route);
  void StrikeByThunder(const DamageStruct& damage, float stunChance, engine::Ref<Debuff> debuff);

  // Roll, and return to a free position
  std::vector<engine::Ref<Creature>> hurtInRoll;  // by the current roll
  void PushAndHurtNearby();
  void PayRoll();
  void FindWayBack();

  // Charging
  void ShowCharge(const CharacterSkillHolder& holder, float segment);
  void PlaceChargeParticles(const CharacterSkill& skill, float progress);
  void NextSegment(CharacterSkillHolder& holder, float segment);
  void HideCharge();

  engine::RoutineHandle waitForRun_;
};
