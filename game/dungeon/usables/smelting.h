#pragma once

#include <string>
#include <vector>

#include "game/dungeon/usables/usable_object.h"
#include "game/items/forward.h"

// A fire on which heroes make one thing of another. What is done waits until somebody takes it, or
// knocks it off. In a shared run each player has his own meal or metal in it.
class UO_ItemSmelting : public IUO {
 public:
  NESTED_ENUM(SmeltingState, Empty = 0, Cooking = 1, Ready = 2)

  // Counts only with both items.
  struct SmeltingRecipe {
    engine::Ref<SO_Item> inputItem, outputItem;
    bool secretRecipe = false;  // the bag does not tell of it
    engine::Ref<engine::Picture> spriteRaw, spriteCooked;
    float cookTime = 1;  // seconds
    engine::Ref<engine::Sound> sfxOnReady;
  };

  std::vector<SmeltingRecipe> _recipes;  // the first that fits counts
  engine::Ref<engine::Sprite> _productRenderer;
  engine::Ref<Container> _container;  // takes the blows
  engine::Ref<engine::Collider> _containerCollider;
  bool _bindContainerOnHitEvent = true;
  bool _makeContainerSafe = true;  // it never breaks
  float _containerHpSafeValue = 999999;
  bool _stripContainerLoot = true;
  engine::Ref<engine::SceneObject> _fxCooking, _fxReady;
  engine::Ref<engine::Sound> _sfxCookingStart;
  float _chanceStartReady = 0;  // 0 to 1
  int _startReadyRecipeIndex = -1;

  // State
  SmeltingState _state = SmeltingState::Empty;
  int _activeRecipe = -1;
  int _pendingOutputCount = 0;  // of what a hero put in; 0 for a meal that was there before him

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override { return _state != SmeltingState::Cooking; }
  void OnUse() override;

  // For the bag
  bool ShouldHighlightItem(const engine::Ref<SO_Item>& item) const;
  bool CanAcceptItem(const engine::Ref<SO_Item>& item) const { return FindRecipe(item) >= 0; }
  void HandleInventorySelection(engine::Ref<Character> hero, int inventoryIndex, int count);
  void RefreshSmeltingInventoryUI();

  std::vector<engine::Ref<SO_Item>> content() const;  // what will become of what a hero put in
  void handOver();  // whoever leaves takes along what is on the fire

  // For saves
  std::string savedState() const;
  void restoreState(const std::string& text);

 private:
  int FindRecipe(const engine::Ref<SO_Item>& item) const;  // -1: none
  const SmeltingRecipe* activeRecipe() const;
  void prepareContainer();
  void cook();
  engine::Routine CookRoutine(float seconds);
  void DropReadyProduct();
  void OnContainerHit();
  void SpawnDrop(const engine::Ref<SO_Item>& item);
  void SetReadyVisual();
  void clear();
  void SetContainerActive(bool active);
  void SetFxActive(const engine::Ref<engine::SceneObject>& effect, bool active);

  engine::RoutineHandle _cookRoutine;
};
