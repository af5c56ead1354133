#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/control.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

class ChestItemSlot;
struct Price;

// What lies in a chest of the camp. It outlasts the run.
class ChestContainer : public engine::Component {
 public:
  static inline engine::Ref<ChestContainer> Instance;

  std::vector<engine::Ref<ChestItemSlot>> slots;
  engine::Ref<engine::SceneObject> warningGO;  // asks whether to buy the next place
  engine::Ref<engine::Button> BtnSlot_Gold, BtnSlot_Gems;
  engine::Ref<engine::Label> PriceSlot_Gold, PriceSlot_Gems;
  engine::Ref<engine::SceneObject> defaultSelected;
  engine::Ref<engine::Sound> sfx_onShow, sfx_onHide, sfx_onBuyCell;

  engine::Ref<Character> tempCharacter;  // who has opened it
  std::string tempCustomID;              // of the open chest
  int selectedIndex = 0;                 // the place that is being filled

  void Initialize(engine::Ref<Character> character, const std::string& chestCustomID);
  void ShowChest_SFX();
  void HideChest();
  void UpdateNavigation(engine::Control::Navigation mode);  // of the places
  void UpdateSelection();

  void BtnSlot_PutItem(int index);  // or takes out what lies there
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

  int _index = 0;  // the place that was pressed last
};
