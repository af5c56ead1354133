#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/items/forward.h"
#include "game/items/kinds.h"
#include "game/ui/result/unlock_data.h"

// Sounds for the higher qualities.
struct DropQualitySounds {
  engine::Ref<engine::Sound> sfx_OnDrop_Rare;
  engine::Ref<engine::Sound> sfx_OnDrop_Epic;
  engine::Ref<engine::Sound> sfx_OnDrop_Legendary;
  engine::Ref<engine::Sound> sfx_OnGet_Rare;
  engine::Ref<engine::Sound> sfx_OnGet_Epic;
  engine::Ref<engine::Sound> sfx_OnGet_Legendary;

  engine::Ref<engine::Sound> GetSFX_OnDrop(Qualities quality) const;
  bool TryGetSFX_OnDrop(Qualities quality, engine::Ref<engine::Sound>& clip) const;
  engine::Ref<engine::Sound> GetSFX_OnGet(Qualities quality) const;
  bool TryGetSFX_OnGet(Qualities quality, engine::Ref<engine::Sound>& clip) const;
};

// An item. Heroes, drops and shops hold copies (made by the `Copy` of its kind), never the asset.
class SO_Item : public engine::Asset, public IUnlockData {
 public:
  // Texts and picture
  int sortIndex = 0;
  bool drawInTable = true;
  engine::LocalText titleLocalized;
  engine::LocalText descriptionLocalized;
  engine::LocalText descriptionShortLocalized;
  bool descriptionCanMinimize = false;
  bool lineBreakAfterShortDescription = true;
  std::string customMinimizeTag;  // link that collapses the description; empty: the usual one
  std::vector<std::string> injectInDescription;  // texts for {0}, {1} and so on
  std::string TitleRU;                           // not read
  std::string TitleEN;                           // not read
  std::string Name;                              // key in saves, and for what players know about it
  engine::Ref<engine::Picture> Icon;
  std::string titleInTable;

  // Price
  int PriceNormal = 0;       // coins
  std::string priceProcess;  // explains priceCalculated
  int priceCalculated = 0;

  engine::Colour itemColor = {0.9f, 0.9f, 0.9f, 1};  // for the title
  ItemsClasses itemClass = ItemsClasses::Usable;
  bool CanBeRecipe = true;
  std::vector<engine::Ref<engine::Sound>> sfx_drop;
  DropQualitySounds sfx_drop_qualities;
  engine::Ref<engine::Sound> sfx_get;
  engine::Ref<engine::SceneObject> dropObj;  // empty: the usual template
  std::string savingObjectPath;              // path of its asset

  // State of the copy
  bool wasCreatedInFortress = false;  // what that means: see isLent() and the like
  bool isLocked = false;
  std::vector<engine::Ref<ItemEffectCurse>> curseEffects;
  bool isCursed = false;
  bool isHidden = false;  // unidentified
  int gemsPrice = 0;      // 0: sold for coins
  bool unique = false;
  int uniqueID = 0;                 // 0: none yet
  std::string DescriptionRU;        // not read
  std::string DescriptionEN;        // not read
  std::string DescriptionRU_short;  // not read
  std::string DescriptionEN_short;  // not read
  int CustomInvIconBorder = -1;     // -1: none

  void loaded() override;  // sets the path, and Name if it is empty
  virtual std::string ToString() const;
  void CreateUniqueID();

  // Origin
  void markAsWare();  // for items that a trader offers or has sold
  bool isWare() const;
  bool wasBought() const;      // from a trader, or an artifact from the fortress
  bool isLent() const;         // equipment that the fortress lends for some raids
  bool isStillAtHome() const;  // on a player's map, heroes only have copies
  bool goesOntoShelf() const;  // after a raid with friends, if the hero's own raid waits at home

  const std::string& GetSavingName() const { return savingObjectPath; }
  std::string GetDescription(bool getShort) const;
  std::string InGameTitle() const;
  engine::Colour TitleColour(engine::Colour usual) const;  // depends on quality or kind

  // Copies to `itemOut`, or if that is empty, to a new item.
  static engine::Ref<SO_Item> Copy(engine::Ref<SO_Item> item, engine::Ref<SO_Item> itemOut = {});

  // Prices in coins
  int Price() const;
  void Price(int value) { PriceNormal = value; }
  int PriceSell() const;          // what a trader pays now
  int PriceSellMost() const;      // limit for sales, and the price for buying it back
  int PriceTrade() const;         // price in a shop in the dungeon
  int PriceTradeBuyback() const;  // price for buying back a sold item
  int GetPriceCalculated() const { return priceCalculated; }
  void Calculate();
  void RecalculatePrice();
  bool CanGenerateItem() const;  // as loot on the current floor

  // Drops. Without a position, it is (0, 0).
  engine::Ref<engine::SceneObject> CreateDrop(engine::Vec2 position, bool randomOffset);
  engine::Ref<engine::SceneObject> CreateDrop();
  engine::Ref<engine::SceneObject> CreateDrop(DropEffect dropEffect);
  engine::Ref<engine::SceneObject> CreateNetworkDrop();
  engine::Ref<engine::SceneObject> CreateDropWithPool(engine::Vec2 position, bool randomOffset,
                                                      bool networkIfPossible);
  engine::Ref<engine::SceneObject> CreateDropOld(engine::Vec2 position, bool randomOffset);
};

// An item that is used up, or works while it is carried.
class SO_ItemUsable : public SO_Item {
 public:
  NESTED_ENUM(UsableTypes, _none = 0, Food = 1, Potion = 2, Enhancement = 3, FightConsumable = 4,
              Rune = 5, CraftIngredient = 6, SummonCreature = 7)

  engine::Ref<Buff> effect;
  bool passive = false;              // works while carried
  bool destroyOnUsePassive = false;  // works immediately when received, and disappears
  int count = 1;                     // size of the stack
  engine::Ref<engine::Sound> useSound;
  bool foodType = false;
  UsableTypes usableType = UsableTypes::_none;
  bool canAddInQuickSlots = true;
  engine::Ref<SO_Item> forge_customResult;  // result in the forge

  std::string GetEffectDescription() const;
  static engine::Ref<SO_ItemUsable> Copy(engine::Ref<SO_ItemUsable> item,
                                         engine::Ref<SO_ItemUsable> itemOut = {});
  int PriceSellAll() const { return PriceSell() * count; }
};

// Trash, treasures, artifacts and gems for crafting.
class SO_ItemTrash : public SO_Item {
 public:
  bool Artifact = false;
  Qualities Quality = Qualities::COMMON1;  // for gems; TREASURES marks a treasure
  std::vector<engine::Ref<ItemEffectArtifact>> ArtEffects;
  std::vector<engine::Ref<ItemEffect>> GemEffects;             // only gems have these
  std::vector<engine::Ref<engine::Picture>> craftGem_sprites;  // for gems, by quality
  bool isInitialized = false;                                  // the quality is final
  engine::Ref<engine::Sound> sfx_equip;
  engine::Ref<engine::Sound> sfx_unequip;

  static engine::Ref<SO_ItemTrash> Copy(engine::Ref<SO_ItemTrash> item,
                                        engine::Ref<SO_ItemTrash> itemOut = {});
  void CraftGem_RandomQuality();
  void CraftGem_SetQuality(Qualities quality, bool updatePrice);
  std::string ItemPrice() const;
};
