#pragma once

#include <string>
#include <vector>

#include "game/camp/forward.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/items/forward.h"

// A trader's stock, and what heroes have sold to this trader. The bag handles the trade itself.
class UO_Shop : public IUO_NPC {
 public:
  using Items = std::vector<engine::Ref<SO_Item>>;

  bool _itemsHiddenQuality = false;  // sells unidentified items for gems
  bool _onlyTradeItems = false;      // buys nothing
  float _chanceOfRareQuality = 0;    // 0 to 1
  Items _itemsForTrade_all;
  Items _itemsForTrade_all_Additional;  // replaces it if the trader's building is advanced
  Items _itemsForTrade_current;
  Items _itemsPlayerSold;
  bool itemCountFromPrice = true;  // up to a total price; false: to a number of items
  int defaultItemsPrice = 500;
  int addItemPricePerFloor = 50;
  engine::Int2 itemsCountInterval{4, 8};  // exclusive upper limit
  bool initialized = false;               // the stock has been created
  int _priceMarkup = 0;                   // number of unidentified items already bought

  // Caches
  engine::Ref<NPC> npc;

  Items& ItemsForTrade() { return _itemsForTrade_current; }
  Items& ItemsPlayerSold() { return _itemsPlayerSold; }
  int GetPriceMarkup() const { return _priceMarkup; }

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  void OnUse() override;

  void InitializeShop();
  void AddItemToShop(engine::Ref<SO_Item> item);  // must be a copy of its own
  static bool TryGetItemFromArray(const Items& list, const engine::Ref<SO_Item>& item, int& index);
  void AddMarkup(int exceptIndex);
  void GetItemFromPlayer(engine::Ref<SO_Item> item);
  void RemovePlayerSoldItems() { _itemsPlayerSold.clear(); }

  // For saves: "path", "path:count" for consumables, and equipment as in a chest. The markup must
  // be set after the stock.
  std::vector<std::string> GetInventory() const;
  void SetInventory(const std::vector<std::string>& strings);
  void SetMarkup(int markup);

 private:
  void offer(const engine::Ref<SO_Item>& item);
};

// Opens the screen for exchanging gems.
class UO_CrystalShop : public IUO {
 public:
  engine::Ref<engine::SceneObject> template_shopUI;
  engine::Ref<engine::SceneObject> canvasRoot;  // empty: the run's menus
  engine::Ref<engine::SceneObject> shopObject;  // created on first use

  void OnUse() override;
};

// The area in front of a trader where heroes can sell.
class ShopTrigger : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> ShopButton;

  void frame() override;
  void triggerStayed(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;

 private:
  bool hasCustomer_ = false;
};
