#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/items/forward.h"

class InventorySlot;
class ItemPreviewFull;

// Fills a page with items, effects and places, as they look in the game's windows.
class RowsPage : public engine::Component {
 public:
  // Equipment is shown in every quality, other items in stacks.
  std::vector<engine::Ref<SO_Item>> items;
  engine::Ref<ItemEffectCurse> curse;
  engine::Ref<engine::SceneObject> slotTemplate, itemTemplate, effectTemplate, placeTemplate,
      coinTemplate;
  engine::Ref<engine::SceneObject> slots, rows, previews, places;  // their parents
  engine::Ref<ItemPreviewFull> card;

  void ShowGift();
  void ShowUnlock();
  void ThrowCoin();

  void started() override;
  void frame() override;

 private:
  void addSlot(engine::Ref<SO_Item> item);
  void choose(engine::Ref<InventorySlot> slot, engine::Ref<SO_Item> item);
  void addItems();
  void addRows();
  void addPlaces();
  std::vector<engine::Ref<SO_Item>> shown_;
  int unlocks_ = 0;
};
