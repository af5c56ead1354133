#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/items/forward.h"

// A place in a storage chest. The store keeps its item as a text, under "chest", the chest's id and
// the place's number.
class ChestItemSlot : public engine::Component {
 public:
  engine::Ref<SO_Item> item;
  bool locked = false;  // not bought yet
  int index = 0;

  // Look
  engine::Ref<engine::Image> ItemIcon;
  engine::Ref<engine::Image> CountBG;                   // with a label below it
  engine::Ref<engine::Button> GetItemButton;            // its label tells what it does
  std::vector<engine::Ref<engine::Image>> effectsList;  // in a strip
  engine::Ref<engine::Image> img_overlayCurse;
  engine::Ref<engine::Picture> LockSprite, EmptyEffectSprite;
  engine::Colour ColorGet, ColorEmpty;

  engine::Ref<SO_Item> GetItem() const { return item; }
  void Initialize(engine::Ref<SO_Item> shown, int place);  // none: it is empty
  void InitializeLocked(bool buyText);                     // buyText: it is the next to be bought

  // Of its button
  void Btn_PutOrGetItem();
  void BuyNewCell();

  // In the store. What cannot be read counts as none, and stays until something else is put there.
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
