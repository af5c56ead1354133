#pragma once

#include <vector>

#include "game/input/forward.h"
#include "game/items/forward.h"
#include "game/monsters/ai/ai_addons.h"

// Eats what heroes drop. After some bites it follows the one who is nearest; a friend eats to heal.
class AI_DropItemFriend : public AI_Tag {
 public:
  // Authored
  std::vector<engine::Ref<SO_Item>> targetItems;
  bool canBeFriendly = true;
  engine::Int2 itemsCount{1, 1};       // bites to make a friend; the second number is excluded
  bool friendOnlyIfPlayerDrop = true;  // other food does not count
  float itemDistance = 0.3f;           // squared, from which it eats
  float itemEatTimer = 1;              // seconds of eating, of which half its steps count
  engine::Ref<engine::SceneObject> particles_onSeeEat, particles_onEat, particles_onFriend;
  bool angryOnlyIfStartEating = true;  // else also when food goes before it arrives
  bool addItemToInventory = false;     // what it eats falls out of it again
  int slowdownOnGetItem = 0;           // percent, each bite
  int chanceOnActivateEffect = 0;      // percent; for what heroes drink
  engine::Ref<engine::Sound> sfx_onSeeEat;
  std::vector<engine::Ref<engine::Sound>> sfx_onEat;
  engine::Ref<engine::Sound> sfx_onFriend;
  float healPersent_onEat = 0;  // share of its health
  engine::Ref<Buff> buff_onEatStopped;

  // State
  float eatProgress = 0;  // seconds; -1: it cannot eat
  int eatCount = 0;
  int resultItemsCount = 1;  // of itemsCount
  float nextAudioTimer = 0;
  std::vector<engine::Ref<engine::SceneObject>> held;  // drops that wait in it until it falls

  AI_DropItemFriend() { _beh = BEHAVIORS_INVOKABLE::DROP_ITEM_FRIEND; }
  void Initialize(engine::Ref<AIController> aiController) override;
  // Walks to food or eats it. False: it has none. The distance is squared, to its target.
  bool goForFood(float distance);

  void OnSeeEat();
  void OnLooseEat();
  bool EatProcess();  // true: it has finished
  void EatDone(engine::Ref<engine::SceneObject> food);
  void hold(const engine::Ref<SO_Item>& item, bool isPlayerDrop);

 private:
  bool isFriend() const;
  bool isHungry() const;
  void lookForFood();
  void swallow(const ItemDrop& drop);
  void SetAsFriendly();
};

// It follows the hero from now on, fed or set free. That may be before it has started: it comes
// from a save.
void befriend(AIController& ai, PlayerController& master);

// Nobody has to slay him to clear the floor. He may have been the last.
void uncountFriend(AIController& ai);
