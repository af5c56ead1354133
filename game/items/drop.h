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

// An item, coins or the like on the floor, waiting to be picked up.
class ItemDrop : public engine::Component {
 public:
  using DropEffect = ::DropEffect;

  DropEffect effect = DropEffect::NONE;
  bool manualInstance = false;  // placed in the scene by hand, without a call of `Init`
  int PricePerUnit = 1;
  int Value = 0;  // number of coins, or strength of a sphere
  engine::Ref<SO_Item> item;

  // Looks
  engine::Ref<engine::SceneObject> RecipeBackground;  // its child "icon" shows the item
  engine::Ref<engine::SceneObject> recipeBgInstance;
  bool CanBeRecipe = true;
  engine::Ref<engine::Sprite>
      itemSprite;  // moves while the drop itself stays; its outline shows the quality
  std::vector<engine::Ref<engine::Picture>> coinsSprites;  // smallest pile first

  // State
  bool recipe = false;
  bool isPlayerDrop = false;  // thrown away by a hero
  bool wasLoaded = false;     // the item must not change any more
  bool hasPendingContainerEquipQuality = false;
  Qualities pendingContainerEquipQuality = Qualities::COMMON1;

  // Shown when it is picked up, or while it lies there
  engine::Ref<engine::SceneObject> OnGetObject;
  engine::Ref<engine::SceneObject> OnGetObject_Quality_Epic;
  engine::Ref<engine::SceneObject> OnGetObject_Quality_Legendary;
  engine::Ref<engine::SceneObject> IdleLoop_Quality_Epic;
  engine::Ref<engine::SceneObject> IdleLoop_Quality_Legendary;
  engine::Ref<engine::SceneObject> NamePlate;
  bool OnGetIfRecipe = false;  // only show OnGetObject for recipes
  std::vector<engine::Ref<engine::Sound>> SFX_OnAutoDestroy;
  std::vector<engine::Ref<engine::Sound>> SFX_OnDrop;
  std::vector<engine::Ref<engine::Sound>> SFX_OnGet;

  engine::Vec2 customDir;  // the picture flies in from the opposite direction
  engine::Ref<DropNetController> NetEntity;
  engine::Ref<TowerMod> mod;
  engine::Ref<PetSkill> petSkill;
  bool isActiveLoot = false;
  bool inited = false;
  bool recipeWasCreated = false;
  bool CoinsIgnoreDeepStone = false;  // no effect collects these coins from afar
  bool stoped = false;                // has landed

  void created() override;
  void started() override;
  void disabled() override;

  // Creation
  void DefInit(bool useRandomVelocity);
  void Init(float str);
  void InitRPC(const std::string& itemPath, int value, DropEffect effect);
  void ResetObject();
  void ForgetPastLife();  // for a copy from a pool that was picked up before
  static std::string nameFor(const SO_Item& item);  // of the object, unless renamed on a map
  static engine::Ref<SO_Item> ItemCopy(engine::Ref<SO_Item> item);
  static bool IsSharedResourcesItemAsset(engine::Ref<SO_Item> item);
  // For shared games. Replaces the drop by a copy that all players see.
  static engine::Ref<engine::SceneObject> Share(engine::Ref<engine::SceneObject> local,
                                                engine::Vec2 place);
  // Hides an item from other players until it drops. For loot in monsters and chests.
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
  static bool HeroesHaveLeft();  // when the floor is already saved, nothing may be taken
  void OnPickupEnter(engine::Collider& other);
  // Removes the drop for all players. If several touch it at once, its owner decides who gets it,
  // and `reward` is only called for that player.
  void GiveTo(engine::Ref<Character> picker, std::function<void()> reward);
  void GiveTo(engine::Ref<Character> hero);  // with the usual reward for this drop
  bool WaitsFor(Character& hero);            // whether the hero could pick it up by hand
  void DisableMe(engine::Ref<Character> picker = {});
  void TeachFriend();  // for an unlock that another player has found here
  void PrepareItemForPickup();
  // Without a finder, it is the first player. Bonuses cannot raise the sum above `most`.
  void GetGoldEvent(int value, engine::Ref<Character> finder = {},
                    int most = std::numeric_limits<int>::max());
  void GetGemEvent();
  void ShowPopup(const std::string& text, DropEffect kind);
  static void GetRecipe(engine::Ref<SO_Item> item);
  static void GetRecipe(const std::string& itemPath);
  static void GetRecipeUsable(const std::string& itemName);
  void InventoryAddUsable(engine::Ref<Character> hero, bool& wasUsed, bool& success);
  static bool CheckIfAutodestroy(engine::Ref<SO_Item> item, engine::Ref<Character> hero);
  void LeaveCount();  // no longer counts as active loot

 private:
  bool IsPile() const;  // coins that can be collected from afar
  void stopMoving();
  void flyIntoPurse();
  void ShowItem();
  void ShowQuality();
  void PlayDropSound() const;
  void PlacePicture(float height, float flightShare = 1);

  engine::RoutineHandle outlining;
  engine::Vec2 rest;  // the picture's place after landing
  void ShowName(engine::Colour colour);
  engine::Ref<engine::SceneObject> glow;   // for precious items
  engine::Ref<engine::SceneObject> plate;  // the name above rare items
  bool prepared = false, falling = false;
};

Qualities qualityOf(const engine::Ref<SO_Item>& item);  // COMMON1 for items without a quality

// The pose of a picture while it hops: cells above the floor, size, and share of the way.
struct DropPose {
  float height = 0, scale = 1, way = 1;
};
struct DropHop {
  float strength = 1, pace = 1;
  bool twice = true;

  float seconds() const;
  DropPose at(float second) const;
};

// The area around a drop where heroes pick it up.
class ItemDrop_Trigger : public engine::Component {
 public:
  engine::Ref<ItemDrop> ID;

  void enabled() override;
  void triggerEntered(engine::Collider& other) override;
};

// Removes its drop if the hero already has the item.
class ItemDrop_IfPlayerHavent : public engine::Component {
 public:
  void enabled() override;
};

// Adds things to the loot of a monster.
class AddParentLoot : public engine::Component {
 public:
  engine::Ref<Mob> targetMob;  // empty: the monster that it belongs to
  float eachItemChance = 1;    // 0 to 1
  std::vector<engine::Ref<SO_Item>> items;
  int addGems = 0;

  void started() override;
};
