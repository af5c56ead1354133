#pragma once

#include <string>
#include <vector>

#include "game/dungeon/usables/usable_object.h"
#include "game/items/forward.h"

// A fire where heroes turn one item into another. The result stays there until somebody takes it or
// knocks it off. In a shared run, each player has their own.
class UO_ItemSmelting : public IUO {
 public:
  NESTED_ENUM(SmeltingState, Empty = 0, Cooking = 1, Ready = 2)

  // Ignored if one of the items is missing.
  struct SmeltingRecipe {
    engine::Ref<SO_Item> inputItem, outputItem;
    bool secretRecipe = false;  // not marked in the bag
    engine::Ref<engine::Picture> spriteRaw, spriteCooked;
    float cookTime = 1;  // seconds
    engine::Ref<engine::Sound> sfxOnReady;
  };

  std::vector<SmeltingRecipe> _recipes;  // the first matching one is used
  engine::Ref<engine::Sprite> _productRenderer;
  engine::Ref<Container> _container;  // takes hits
  engine::Ref<engine::Collider> _containerCollider;
  bool _bindContainerOnHitEvent = true;
  bool _makeContainerSafe = true;  // cannot be broken
  float _containerHpSafeValue = 999999;
  bool _stripContainerLoot = true;
  engine::Ref<engine::SceneObject> _fxCooking, _fxReady;
  engine::Ref<engine::Sound> _sfxCookingStart;
  float _chanceStartReady = 0;  // 0 to 1
  int _startReadyRecipeIndex = -1;

  // State
  SmeltingState _state = SmeltingState::Empty;
  int _activeRecipe = -1;
  int _pendingOutputCount = 0;  // from a hero's items; 0 for a meal that was already there

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override { return _state != SmeltingState::Cooking; }
  void OnUse() override;

  // For the bag
  bool ShouldHighlightItem(const engine::Ref<SO_Item>& item) const;
  bool CanAcceptItem(const engine::Ref<SO_Item>& item) const { return FindRecipe(item) >= 0; }
  void HandleInventorySelection(engine::Ref<Character> hero, int inventoryIndex, int count);
  void RefreshSmeltingInventoryUI();

  std::vector<engine::Ref<SO_Item>> content() const;  // what the hero's items will become
  void returnContents();  // gives everything in the fire to a hero, because the heroes are leaving

  // For saves
  std::string savedState() const;
  void restoreState(const std::string& text);

 private:
  int FindRecipe(const engine::Ref<SO_Item>& item) const;  // -1: no recipe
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
