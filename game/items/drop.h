#pragma once

#include <functional>
#include <limits>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/dungeon/forward.h"
#include "game/flow/forward.h"
#include "game/foundation/constants.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"
#include "game/items/kinds.h"
#include "game/monsters/forward.h"

class DropNetController;
class PopupTextManager;

// Something that lies on the floor until a hero touches it.
class ItemDrop : public engine::Component {
 public:
  using DropEffect = ::DropEffect;

  DropEffect effect = DropEffect::NONE;
  bool manualInstance = false;  // placed by hand: sets itself up
  int PricePerUnit = 1;
  int Value = 0;  // coins, or strength of a sphere
  engine::Ref<SO_Item> item;

  // Looks
  engine::Ref<engine::SceneObject> RecipeBackground;  // its child "icon" shows what it teaches
  engine::Ref<engine::SceneObject> recipeBgInstance;
  bool CanBeRecipe = true;
  engine::Ref<engine::Sprite>
      itemSprite;  // what moves; the drop itself stays. Its outline shows the quality
  std::vector<engine::Ref<engine::Picture>> coinsSprites;  // from the smallest pile

  // State
  bool recipe = false;
  bool isPlayerDrop = false;  // a hero threw it away
  bool wasLoaded = false;     // the item is final
  bool hasPendingContainerEquipQuality = false;
  Qualities pendingContainerEquipQuality = Qualities::COMMON1;

  // Picked up or lying about
  engine::Ref<engine::SceneObject> OnGetObject;
  engine::Ref<engine::SceneObject> OnGetObject_Quality_Epic;
  engine::Ref<engine::SceneObject> OnGetObject_Quality_Legendary;
  engine::Ref<engine::SceneObject> IdleLoop_Quality_Epic;
  engine::Ref<engine::SceneObject> IdleLoop_Quality_Legendary;
  engine::Ref<engine::SceneObject> NamePlate;
  bool OnGetIfRecipe = false;  // OnGetObject shows only for a recipe
  std::vector<engine::Ref<engine::Sound>> SFX_OnAutoDestroy;
  std::vector<engine::Ref<engine::Sound>> SFX_OnDrop;
  std::vector<engine::Ref<engine::Sound>> SFX_OnGet;

  engine::Vec2 customDir;  // the picture flies in from the other end of it
  engine::Ref<DropNetController> NetEntity;
  engine::Ref<TowerMod> mod;
  engine::Ref<PetSkill> petSkill;
  bool isActiveLoot = false;
  bool inited = false;
  bool recipeWasCreated = false;
  bool CoinsIgnoreDeepStone = false;  // coins that nobody collects from afar
  bool stoped = false;                // has landed

  void created() override;
  void started() override;
  void disabled() override;

  // Set-up
  void DefInit(bool useRandomVelocity);
  void Init(float str);
  void InitRPC(const std::string& itemPath, int value, DropEffect effect);
  void ResetObject();
  void ForgetPastLife();  // as a copy of a pool that somebody picked up before
  static std::string nameFor(const SO_Item& item);  // of the object, until its author renames it
  static engine::Ref<SO_Item> ItemCopy(engine::Ref<SO_Item> item);
  static bool IsSharedResourcesItemAsset(engine::Ref<SO_Item> item);
  // In a shared game: a copy that the other players see too takes the drop's place.
  static engine::Ref<engine::SceneObject> Share(engine::Ref<engine::SceneObject> local,
                                                engine::Vec2 place);
  // Nobody else sees it until then: what a monster or a chest holds.
  static void KeepPrivate(const engine::Ref<engine::SceneObject>& object);
  void SetPendingContainerEquipQuality(Qualities quality);
  void TryApplyPendingContainerEquipQuality();
  void SetAsRecipe();
  void UpgradeCoinsState(int newPrice);
  static engine::Ref<GameManager> GM();
  static engine::Ref<PopupTextManager> Popup();

  // Movement
  void PlayDropAnimation();
  void Stop();
  void EnableIdleAnimation();
  void PlayIdleAnimation();
  engine::Routine DrawOutline();
  void RigidUp(engine::Vec2, float) {}

  // Pickup
  static bool HeroesHaveLeft();  // and the floor is saved with all that lies there
  void OnPickupEnter(engine::Collider& other);
  // Takes it from everybody's floor. Friends can touch it in the same moment: only who really gets
  // it has the reward, and learns so from its owner.
  void GiveTo(engine::Ref<Character> picker, std::function<void()> reward);
  void GiveTo(engine::Ref<Character> hero);  // what it is for him
  bool WaitsFor(Character& hero);            // who stands on it and asks for whatever he takes
  void DisableMe(engine::Ref<Character> picker = {});
  void TeachFriend();  // what another player has found here
  void PrepareItemForPickup();
  // No finder: the first player. No bonus makes more than the most of it.
  void GetGoldEvent(int value, engine::Ref<Character> finder = {},
                    int most = std::numeric_limits<int>::max());
  void GetGemEvent();
  void ShowPopup(const std::string& text, DropEffect kind);
  static void GetRecipe(engine::Ref<SO_Item> item);
  static void GetRecipe(const std::string& itemPath);
  static void GetRecipeUsable(const std::string& itemName);
  void InventoryAddUsable(engine::Ref<Character> hero, bool& wasUsed, bool& success);
  static bool CheckIfAutodestroy(engine::Ref<SO_Item> item, engine::Ref<Character> hero);
  void LeaveCount();  // of active loot

 private:
  bool IsPile() const;  // coins that others collect from afar
  void stopMoving();
  void flyIntoPurse();
  void ShowItem();
  void ShowQuality();
  void PlayDropSound() const;
  void PlacePicture(float height, float way = 1);  // share of its flight

  engine::RoutineHandle outlining;
  engine::Vec2 rest;  // place of the picture when it lies
  void ShowName(engine::Colour colour);
  engine::Ref<engine::SceneObject> glow;   // round precious things
  engine::Ref<engine::SceneObject> plate;  // over rare ones
  bool prepared = false, falling = false;
};

Qualities qualityOf(const engine::Ref<SO_Item>& item);  // COMMON1 where there is none

// A picture that hops to its place: cells above it, size, and share of the way that it has flown.
struct DropPose {
  float height = 0, scale = 1, way = 1;
};
struct DropHop {
  float strength = 1, pace = 1;
  bool twice = true;

  float seconds() const;
  DropPose at(float second) const;
};

// The circle around a drop in which it is taken.
class ItemDrop_Trigger : public engine::Component {
 public:
  engine::Ref<ItemDrop> ID;

  void enabled() override;
  void triggerEntered(engine::Collider& other) override;
};

// Removes its drop when the hero already has the item.
class ItemDrop_IfPlayerHavent : public engine::Component {
 public:
  void enabled() override;
};

// Gives a monster more to drop.
class AddParentLoot : public engine::Component {
 public:
  engine::Ref<Mob> targetMob;  // none: the one above this object
  float eachItemChance = 1;    // of 1
  std::vector<engine::Ref<SO_Item>> items;
  int addGems = 0;

  void started() override;
};
