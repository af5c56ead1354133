/*
 * Describes a person as a Mob with two modes: at peace they offer lines or a service, and in a
 * fight neither. Most of the fields are set up as data, while NodesList, the bubble and the stolen
 * loot change during play. Conditions are not watched, so a change in them shows only after the
 * next RefreshDialogueNodes().
 */
#pragma once

#include <string>
#include <vector>

#include "game/camp/forward.h"
#include "game/camp/people/npc_conditions.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"
#include "game/input/forward.h"
#include "game/items/forward.h"
#include "game/monsters/forward.h"
#include "game/monsters/mob.h"

class DialogueGraph;
class DialogueNode;

// A line that a person offers while its conditions are met.
struct ContextDialogueNode {
  // A single line, despite the plural; if empty, the entry never applies.
  engine::Ref<DialogueNode> nodes;
  // Tested against the hero, while selfCondition is tested against the person who speaks.
  HardCondition condition;
  NpcCondition selfCondition;
  bool showAlert = true;

  bool CheckCondition(const NPC& npc, engine::Ref<Character> character) const;
};

// A person who talks, trades, and fights back when robbed.
class NPC : public Mob {
 public:
  NESTED_ENUM(NPC_Type, _default = 0, Mentor = 1, Trader = 2, Blacksmith = 3, Trapper = 4,
              StrangeMerchant = 5, Mystic = 6)

  static constexpr int createdOrder = 5;  // after AIController and UsableObject
  // Lies outside the 0 to 10 range of the anger, so one stored number can hold either meaning.
  static constexpr int killed = -1;       // stored instead of the anger

  NPC();
  ~NPC() override;

  // Talk
  NPC_Type Type = NPC_Type::_default;
  // Change it through UpdateAtFightState(), as weapons, sight, targets and offers are updated only
  // there.
  bool atFight = false;
  // Position in NodesList, limited at each refresh; 0 also when the list is empty.
  int dialogueIndex = 0;
  std::string Dialogue;
  engine::Ref<UsableObject> UO;
  std::vector<engine::Ref<DialogueGraph>> DialoguesList;
  std::vector<engine::Ref<DialogueNode>> NodesList;  // lines that can start a conversation
  std::vector<engine::Ref<DialogueNode>> RandomNodes;
  // When several entries apply, the last one ends up first in NodesList.
  std::vector<ContextDialogueNode> ContextNodes;
  engine::Ref<engine::SceneObject> RangeObj;
  engine::Ref<UsableObject> UO_Dialogue;
  engine::Ref<UsableObject> UO_Other;
  engine::Ref<engine::SceneObject> alertCloudTemplate;
  // Empty until the first alert, then reused for later ones.
  engine::Ref<engine::SceneObject> alertCloud;
  std::vector<engine::Ref<engine::Picture>> alertIcons;
  std::vector<engine::Ref<engine::Sound>> voice;  // while text appears; empty: the usual sounds

  // Fighting and idling
  engine::Ref<engine::SceneObject> WeaponRightHandSprite;
  engine::Ref<engine::SceneObject> WeaponLeftHandSprite;
  float npcRelaxChangeStateTime_min = 3;
  float npcRelaxChangeStateTime_max = 6;
  float npcRelaxTimer = 0;
  int maxNpcRelaxState = 0;  // number of idle poses
  int currentRelaxIndex = 0;
  float nextEndFightTimer = -1;  // -1: not set
  engine::Ref<PlayerController> PC;

  // What was stolen from this person
  std::vector<engine::Ref<SO_Item>> itsMyItemsList;
  // Counts as unresolved loot by itself, even when no item or drop is listed.
  int itsMyCoins = 0;
  // Holds no duplicates and no references that were empty when registered.
  std::vector<engine::Ref<engine::SceneObject>> itsMyDroppedObjects;
  // Gets one entry per registered theft, even if none of its drops were new.
  std::vector<engine::Vec2> itsMyDropOrigins;
  bool stolenLootReclaimHandled = false;
  engine::Ref<SO_Item> itemReward_onDialogueEvent;

  // Talk
  void created() override;
  void started() override;
  void disabled() override;
  void RefreshDialogueNodes();
  void CheckRandomNodes();
  void CheckContextNodes();
  void ShowAlert();
  void DisableAlert();
  void Event_ActivateCustomUO();
  void Event_FightStart();
  void Event_FightEnd();
  void Event_GiveItem();

  // Fight
  void frame() override;
  void physicsStep() override;
  void UpdateAtFightState(bool newState);
  void Trader_AngryPrices(bool increase);
  void RegisterStolenLoot(const std::vector<engine::Ref<engine::SceneObject>>& drops,
                          engine::Vec2 origin);
  bool HasUnresolvedStolenLoot() const;
  bool TryBeginStolenLootReclaim();
  void ClearStolenLootState();
  void Death() override;
  void Staing() {}

 private:
  void takeSides(c::Factions side, bool fights);
  void offerUse(bool isPeaceful);
  engine::Routine hideAlert();
  engine::Routine awaitHero();

  // Lets ShowAlert() cancel a hide under way, and keeps DisableAlert() from starting a second one.
  engine::RoutineHandle hidingAlert_;
};
