#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/items/forward.h"
#include "game/items/kinds.h"
#include "game/ui/result/unlock_data.h"

// Sounds of the better qualities.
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

// An item. Heroes, drops and shops hold copies made by the Copy of its kind, never the asset.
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
  std::string customMinimizeTag;  // link that folds the description; empty: the usual one
  std::vector<std::string> injectInDescription;  // fill {0}, {1} …
  std::string TitleRU;                           // not read
  std::string TitleEN;                           // not read
  std::string Name;                              // key in saves and of what is known of the item
  engine::Ref<engine::Picture> Icon;
  std::string titleInTable;

  // Price
  int PriceNormal = 0;       // coins
  std::string priceProcess;  // how Calculate came to its proposal
  int priceCalculated = 0;

  engine::Colour itemColor = {0.9f, 0.9f, 0.9f, 1};  // of the title
  ItemsClasses itemClass = ItemsClasses::Usable;
  bool CanBeRecipe = true;
  std::vector<engine::Ref<engine::Sound>> sfx_drop;
  DropQualitySounds sfx_drop_qualities;
  engine::Ref<engine::Sound> sfx_get;
  engine::Ref<engine::SceneObject> dropObj;  // none: the common template
  std::string savingObjectPath;              // of its own asset

  // The copy
  bool wasCreatedInFortress = false;  // ask the questions below what that means for it
  bool isLocked = false;
  std::vector<engine::Ref<ItemEffectCurse>> curseEffects;
  bool isCursed = false;
  bool isHidden = false;  // unidentified
  int gemsPrice = 0;      // 0: sold for coins
  bool unique = false;
  int uniqueID = 0;                 // 0: not yet given
  std::string DescriptionRU;        // not read
  std::string DescriptionEN;        // not read
  std::string DescriptionRU_short;  // not read
  std::string DescriptionEN_short;  // not read
  int CustomInvIconBorder = -1;     // -1: none

  void loaded() override;  // notes its own path, and its name as the key
  virtual std::string ToString() const;
  void CreateUniqueID();

  // Where it comes from
  void markAsWare();  // a trader offers it, or has sold it
  bool isWare() const;
  bool wasBought() const;      // there, or as an artifact in the fortress
  bool isLent() const;         // gear of the fortress, for so many runs
  bool isStillAtHome() const;  // on a player's map he only has a copy
  bool goesOntoShelf() const;  // when he comes home while his own raid waits there

  const std::string& GetSavingName() const { return savingObjectPath; }
  std::string GetDescription(bool getShort) const;
  std::string InGameTitle() const;
  engine::Colour TitleColour(engine::Colour usual) const;  // by quality or kind

  // Fills itemOut, or a new item when it is none.
  static engine::Ref<SO_Item> Copy(engine::Ref<SO_Item> item, engine::Ref<SO_Item> itemOut = {});

  // Prices in coins
  int Price() const;
  void Price(int value) { PriceNormal = value; }
  int PriceSell() const;          // what a trader pays
  int PriceSellMost() const;      // nobody gets more, and no trader asks for less
  int PriceTrade() const;         // what a shop in the dungeon asks
  int PriceTradeBuyback() const;  // what a sold item costs to get back
  int GetPriceCalculated() const { return priceCalculated; }
  void Calculate();
  void RecalculatePrice();
  bool CanGenerateItem() const;  // as loot, now

  // Drops. The place is (0, 0) where none is given.
  engine::Ref<engine::SceneObject> CreateDrop(engine::Vec2 position, bool randomOffset);
  engine::Ref<engine::SceneObject> CreateDrop();
  engine::Ref<engine::SceneObject> CreateDrop(DropEffect dropEffect);
  engine::Ref<engine::SceneObject> CreateNetworkDrop();
  engine::Ref<engine::SceneObject> CreateDropWithPool(engine::Vec2 position, bool randomOffset,
                                                      bool networkIfPossible);
  engine::Ref<engine::SceneObject> CreateDropOld(engine::Vec2 position, bool randomOffset);
};

// Is used up, or works while it is carried.
class SO_ItemUsable : public SO_Item {
 public:
  NESTED_ENUM(UsableTypes, _none = 0, Food = 1, Potion = 2, Enhancement = 3, FightConsumable = 4,
              Rune = 5, CraftIngredient = 6, SummonCreature = 7)

  engine::Ref<Buff> effect;
  bool passive = false;              // works while carried
  bool destroyOnUsePassive = false;  // works at once when received, and is gone
  int count = 1;                     // size of the stack
  engine::Ref<engine::Sound> useSound;
  bool foodType = false;
  UsableTypes usableType = UsableTypes::_none;
  bool canAddInQuickSlots = true;
  engine::Ref<SO_Item> forge_customResult;  // what the forge makes of it

  std::string GetEffectDescription() const;
  static engine::Ref<SO_ItemUsable> Copy(engine::Ref<SO_ItemUsable> item,
                                         engine::Ref<SO_ItemUsable> itemOut = {});
  int PriceSellAll() const { return PriceSell() * count; }
};

// Trash, treasures, artifacts and craft gems.
class SO_ItemTrash : public SO_Item {
 public:
  bool Artifact = false;
  Qualities Quality = Qualities::COMMON1;  // of a craft gem; TREASURES marks a treasure
  std::vector<engine::Ref<ItemEffectArtifact>> ArtEffects;
  std::vector<engine::Ref<ItemEffect>> GemEffects;             // not empty: a craft gem
  std::vector<engine::Ref<engine::Picture>> craftGem_sprites;  // by quality
  bool isInitialized = false;                                  // its quality is set
  engine::Ref<engine::Sound> sfx_equip;
  engine::Ref<engine::Sound> sfx_unequip;

  static engine::Ref<SO_ItemTrash> Copy(engine::Ref<SO_ItemTrash> item,
                                        engine::Ref<SO_ItemTrash> itemOut = {});
  void CraftGem_RandomQuality();
  void CraftGem_SetQuality(Qualities quality, bool updatePrice);
  std::string ItemPrice() const;
};
