#pragma once

#include <vector>

#include "game/input/forward.h"
#include "game/items/forward.h"
#include "game/monsters/ai/ai_addons.h"

// Eats items that heroes drop. After a few, it joins the nearest hero; then it eats to heal.
class AI_DropItemFriend : public AI_Tag {
 public:
  // Settings
  std::vector<engine::Ref<SO_Item>> targetItems;
  bool canBeFriendly = true;
  engine::Int2 itemsCount{1, 1};       // how many make it a companion; maximum exclusive
  bool friendOnlyIfPlayerDrop = true;  // it also eats other food, but that does not count
  float itemDistance = 0.3f;           // squared distance at which it starts to eat
  float itemEatTimer = 1;              // seconds, but only every other step counts
  engine::Ref<engine::SceneObject> particles_onSeeEat, particles_onEat, particles_onFriend;
  bool angryOnlyIfStartEating = true;  // false: also angry if food disappears before it arrives
  bool addItemToInventory = false;     // what it eats is dropped again when it dies
  int slowdownOnGetItem = 0;           // percent for each item eaten
  int chanceOnActivateEffect = 0;      // percent, for drinks
  engine::Ref<engine::Sound> sfx_onSeeEat;
  std::vector<engine::Ref<engine::Sound>> sfx_onEat;
  engine::Ref<engine::Sound> sfx_onFriend;
  float healPersent_onEat = 0;  // share of its maximum health
  engine::Ref<Buff> buff_onEatStopped;

  // State
  float eatProgress = 0;  // seconds; -1: cannot eat
  int eatCount = 0;
  int resultItemsCount = 1;  // chosen from itemsCount
  float nextAudioTimer = 0;
  std::vector<engine::Ref<engine::SceneObject>> held;  // items kept inside until it dies

  AI_DropItemFriend() { _beh = BEHAVIORS_INVOKABLE::DROP_ITEM_FRIEND; }
  void Initialize(engine::Ref<AIController> aiController) override;
  // Walks to food or eats it. Returns false if there is none. `distance` is to its target, squared.
  bool goForFood(float distance);

  void OnSeeEat();
  void OnLooseEat();
  bool EatProcess();  // returns true when it has finished
  void EatDone(engine::Ref<engine::SceneObject> food);
  void hold(const engine::Ref<SO_Item>& item, bool isPlayerDrop);

 private:
  bool isFriend() const;
  bool isHungry() const;
  void lookForFood();
  void swallow(const ItemDrop& drop);
  void SetAsFriendly();
};

// Makes a creature follow the hero. Also for creatures from a save, which have not started yet.
void befriend(AIController& ai, PlayerController& master);

// Stops counting the creature as an enemy. If it was the last one, the floor is cleared.
void uncountFriend(AIController& ai);
