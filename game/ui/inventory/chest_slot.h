#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/items/forward.h"

// A slot of a chest. Its item is stored as a text, under "chest", the chest's id and the number.
class ChestItemSlot : public engine::Component {
 public:
  engine::Ref<SO_Item> item;
  bool locked = false;  // not yet bought
  int index = 0;

  engine::Ref<engine::Image> ItemIcon;
  engine::Ref<engine::Image> CountBG;                   // with a label as its child
  engine::Ref<engine::Button> GetItemButton;            // its label names the action
  std::vector<engine::Ref<engine::Image>> effectsList;  // a strip of icons
  engine::Ref<engine::Image> img_overlayCurse;
  engine::Ref<engine::Picture> LockSprite, EmptyEffectSprite;
  engine::Colour ColorGet, ColorEmpty;

  engine::Ref<SO_Item> GetItem() const { return item; }
  void Initialize(engine::Ref<SO_Item> shown, int place);  // shown: may be empty
  void InitializeLocked(bool buyText);                     // buyText: this slot can be bought next

  // Called by its button
  void Btn_PutOrGetItem();
  void BuyNewCell();

  // In the store. Unreadable items count as empty, but stay stored until the slot is filled again.
  static void SaveItem(const engine::Ref<SO_Item>& item, int index,
                       const std::string& chestCustomID);
  static engine::Ref<SO_Item> LoadItem(int index, const std::string& chestCustomID);
  static void EraseItem(int index, const std::string& chestCustomID);
  static std::string saveStringOf(const engine::Ref<SO_Item>& item);
  static engine::Ref<SO_Item> LoadItemFromSaveString(const std::string& text);

 private:
  void showEffects();
  void offer(const char* term, engine::Colour colour);
};
