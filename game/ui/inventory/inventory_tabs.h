#pragma once

#include <functional>
#include <vector>

#include "engine/core/component.h"

class InventoryManager;
struct InputData;

// Bag, journal and character sheet; and the gamepad's buttons on them.
class InventoryTabs : public engine::Component {
 public:
  NESTED_ENUM(Tabs, INVENTORY = 0, STATS = 1, QUESTS = 2, BESTIARY = 3, TRADE = 4, BUYBACK = 5)

  Tabs currentTab = Tabs::INVENTORY;
  std::vector<engine::Ref<engine::Button>> buttons;  // by tab; those at the end may be missing
  std::vector<engine::Ref<engine::SceneObject>> inventoryScreens;  // by tab; each may be none
  engine::Ref<engine::Image> Y_Long;                               // fills while Y is held
  engine::Colour btnIconColor_active{0.95f, 0.95f, 0.95f, 1};
  engine::Colour btnIconColor_deactive{0.45f, 0.45f, 0.45f, 1};

  void ChangeTab(int index);  // or the next one that is shown
  void UpdateButtons();
  void UpdateSplitScreenState();
  void Btn_Close();
  void Disable_Y_process();
  // True: the sheet has points that are not confirmed, and the player is asked before it goes on.
  bool asksAboutPoints(std::function<void()> goOn);
  void giveHeroToSheet();

  void frame() override;
  void disabled() override { Disable_Y_process(); }

 private:
  InventoryManager& IM() const;
  void enterOtherTab();
  bool offersTab(Tabs tab) const;  // of a trader
  bool readOtherWindows(const InputData& in);
  void readTrade(const InputData& in);
  void goBack();
  void compareWithWorn();
  bool holdToDestroy(const InputData& in);
  void accept();
  void readQuickSlots(const InputData& in);

  int cachedSelectedIndex = -1;  // in the list, while a worn item is looked at; -1: none
  int y_index = 0;               // what was selected when Y went down
  float y_time = 0;
  bool y_press = false;
};
