#pragma once

#include <memory>
#include <string>

#include "game/combat/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

struct Hit;

// Shares a creature with the other games, and decides which game controls it.
class CreatureNetController : public EntityEventListener<CreatureState> {
 public:
  bool instantiateOnAwake = false;  // the host replaces the scene's object
  engine::Ref<engine::SceneObject> customTemplate;

  // Caches
  engine::Ref<Controller> ctrl;
  engine::Ref<Creature> creature;
  bool maxStatsWasUpdated = false;
  bool networkState_skill_spd = false;
  bool networkState_skill_str = false;
  bool networkState_skill_spec = false;
  float nextSkillDelay = 0;
  // Of the last attacker from another game, in case the hit is deadly
  int strikersGold = 0;        // coins that he gets, in percent of the monster's
  bool strikerHaunts = false;  // the victim returns as a shadow

  CreatureNetController();
  ~CreatureNetController() override;

  void started() override;
  void Attached() override;
  void Detached() override;
  void physicsStep() override;
  void SimulateOwner() override;
  void forcePosition();  // makes copies jump to the current position
  void GetHealthFromNetwork();
  void followDeath();  // called when its owner reports its death
  void OnGetMobStats();

  // Sent to the other games
  void SendEvent_GetDamage(const Hit& hit);
  void SendEvent_MobStats();
  void SendEvent_Attack(int index, bool pressed);
  void SendEvent_AttackStrength(int index, bool pressed);
  void SendEvent_AttackSpecial(bool pressed);
  void SendEvent_GetBuff(bool buff, int type, float time, const std::string& path, float value);
  void SendEvent_SetAsControlled(bool controlled, float time,
                                 engine::Ref<engine::SceneObject> wizard);
  // Remembers this game's last hit on another game's creature, in case it was deadly.
  void noteOwnHit(const Hit& hit);

  using AnyEvent::OnEvent;
  void OnEvent(Event_OnGetDamage& event) override;
  void OnEvent(Event_SendMobStats& event) override;
  void OnEvent(AttackEvent_Spd& event) override;
  void OnEvent(AttackEvent_Strength& event) override;
  void OnEvent(AttackEvent_Special& event) override;
  void OnEvent(Event_CreatureAddEffect& event) override;
  void OnEvent(Event_CreatureSetAsControlled& event) override;
  void OnEvent(Event_OnUseUO& event) override;

 private:
  void findParts();
  void sendFaction();
  void takeStats(int level, float damage, int upgrade);
  bool suppressRepeat(bool pressed, bool last);
  void followTarget();

  engine::Ref<Controller> lastStriker_;
  std::unique_ptr<Hit> ownHit_;
  float ownHitTime_ = -1;
  engine::Vec2 before_;  // position of a copy in the last step
};
