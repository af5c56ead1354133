#pragma once

#include <string>
#include <vector>

#include "game/camp/forward.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/items/forward.h"

// A trader's wares, and what heroes have sold him. The bag does the dealing.
class UO_Shop : public IUO_NPC {
 public:
  using Items = std::vector<engine::Ref<SO_Item>>;

  bool _itemsHiddenQuality = false;  // he sells unknown goods, for gems
  bool _onlyTradeItems = false;      // he buys nothing
  float _chanceOfRareQuality = 0;    // 0 to 1
  Items _itemsForTrade_all;
  Items _itemsForTrade_all_Additional;  // in its place, once his building is great
  Items _itemsForTrade_current;
  Items _itemsPlayerSold;
  bool itemCountFromPrice = true;  // he stocks up to a sum; else to a number of wares
  int defaultItemsPrice = 500;
  int addItemPricePerFloor = 50;
  engine::Int2 itemsCountInterval{4, 8};  // the upper one is never reached
  bool initialized = false;               // the stock exists
  int _priceMarkup = 0;                   // unknown goods that were bought

  // Caches
  engine::Ref<NPC> npc;

  Items& ItemsForTrade() { return _itemsForTrade_current; }
  Items& ItemsPlayerSold() { return _itemsPlayerSold; }
  int GetPriceMarkup() const { return _priceMarkup; }

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  void OnUse() override;

  void InitializeShop();
  void AddItemToShop(engine::Ref<SO_Item> item);  // a copy that nobody else holds
  static bool TryGetItemFromArray(const Items& list, const engine::Ref<SO_Item>& item, int& index);
  void AddMarkup(int exceptIndex);
  void GetItemFromPlayer(engine::Ref<SO_Item> item);
  void RemovePlayerSoldItems() { _itemsPlayerSold.clear(); }

  // For saves: "path", "path:count" of what is used up, and gear as in a chest. The markup is set
  // after the stock.
  std::vector<std::string> GetInventory() const;
  void SetInventory(const std::vector<std::string>& strings);
  void SetMarkup(int markup);

 private:
  void offer(const engine::Ref<SO_Item>& item);
};

// Opens the screen on which gems are exchanged.
class UO_CrystalShop : public IUO {
 public:
  engine::Ref<engine::SceneObject> template_shopUI;
  engine::Ref<engine::SceneObject> canvasRoot;  // none: the run's menus
  engine::Ref<engine::SceneObject> shopObject;  // made at the first use

  void OnUse() override;
};
