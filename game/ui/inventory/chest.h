#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/control.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

class ChestItemSlot;
struct Price;

// The window of a storage chest in the camp. Its content is kept between runs.
class ChestContainer : public engine::Component {
 public:
  static inline engine::Ref<ChestContainer> Instance;

  std::vector<engine::Ref<ChestItemSlot>> slots;
  engine::Ref<engine::SceneObject> warningGO;  // asks whether to buy the next slot
  engine::Ref<engine::Button> BtnSlot_Gold, BtnSlot_Gems;
  engine::Ref<engine::Label> PriceSlot_Gold, PriceSlot_Gems;
  engine::Ref<engine::SceneObject> defaultSelected;
  engine::Ref<engine::Sound> sfx_onShow, sfx_onHide, sfx_onBuyCell;

  engine::Ref<Character> tempCharacter;  // the hero who opened the chest
  std::string tempCustomID;              // the chest's id
  int selectedIndex = 0;                 // the slot that is being filled

  void Initialize(engine::Ref<Character> character, const std::string& chestCustomID);
  void ShowChest_SFX();
  void HideChest();
  void UpdateNavigation(engine::Control::Navigation mode);  // of the slots
  void UpdateSelection();

  void BtnSlot_PutItem(int index);  // or takes out the item in the slot
  void PutInTheChest_Item(engine::Ref<SO_Item> item);
  void GetConsumables(int count);

  void ShowBuySlotWarning();
  void HideBuySlotWarning();
  void BuySlot_Gold();
  void BuySlot_Gems();

  void enabled() override;
  void frame() override;

 private:
  int placesBought() const;
  void buySlot(const Price& price);
  void give(int count);

  int _index = 0;  // the slot that was pressed last
};
