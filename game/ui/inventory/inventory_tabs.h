#pragma once

#include <functional>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/dictionary.h"

class BasicListAdapterBestiary;
class InventoryManager;
struct InputData;

// Objects that are shown together.
struct ObjectsGroup {
  std::vector<engine::Ref<engine::SceneObject>> objects;
  std::vector<engine::Vec2> newPositions;  // of the first ones, when they are shown

  void Activate(bool state) const;
};

// Bag, journal, character sheet, bestiary and a trader's lists; and the gamepad's buttons on them.
class InventoryTabs : public engine::Component {
 public:
  // Despite their names the second one is the journal, and the third the character sheet.
  NESTED_ENUM(Tabs, INVENTORY = 0, STATS = 1, QUESTS = 2, BESTIARY = 3, TRADE = 4, BUYBACK = 5)
  using InventoryTabGroup = SerializedDictionary<int, ObjectsGroup>;

  Tabs currentTab = Tabs::INVENTORY;
  Tabs openedOn = Tabs::INVENTORY;                   // from here B closes
  std::vector<engine::Ref<engine::Button>> buttons;  // by tab
  // By tab. A trader's lists lie on the bag's page; other tabs without a page are hidden.
  std::vector<engine::Ref<engine::SceneObject>> inventoryScreens;
  engine::Ref<engine::Picture> openTabPicture, closedTabPicture;
  engine::Ref<engine::Label> pageTitle;
  engine::Ref<engine::Label> freePoints;  // that the hero can spend on his sheet
  engine::Ref<engine::Button> but_quickSell;
  engine::Ref<BasicListAdapterBestiary> bestiaryList;
  engine::Ref<engine::Image> Y_Long, x_pressRing;  // they fill while their button is held
  engine::Colour btnIconColor_active{0.95f, 0.95f, 0.95f, 1};
  engine::Colour btnIconColor_deactive{0.45f, 0.45f, 0.45f, 1};

  // On his half of a split screen a player sees one side of a page at a time.
  engine::Ref<engine::SceneObject> tabsRoot;
  InventoryTabGroup leftObjects, rightObjects;  // by tab; without an entry all is shown
  bool splitScreenHalfInvIsLeft = true;
  engine::Ref<engine::RectTransform> sheet;  // holds everything
  float halfWidth = 0, halfScale = 1;        // of the sheet
  ObjectsGroup wholeScreenObjects;           // they would cover the other player

  void ChangeTab(int index);  // or the next one that is shown
  void UpdateButtons();
  void SortBuybackInventory();
  void UpdateSplitScreenState();
  static bool usesHalves();
  void Btn_Close();
  void Disable_Y_process();
  // True: the sheet has points that are not confirmed, and the player is asked before it goes on.
  bool asksAboutPoints(std::function<void()> goOn);
  void giveHeroToSheet();

  void frame() override;
  void disabled() override;

 private:
  InventoryManager& IM() const;
  bool offersTab(Tabs tab) const;
  bool sheetHasOpenPoints() const;
  void drawTabs(bool hasChanged);
  void fillPage();
  void fitSheet(bool toHalf);

  bool readPage(const InputData& in);
  bool goBack();
  void readItemActions(const InputData& in);
  void readTrade(const InputData& in);
  void holdToSellList(const InputData& in);
  void compareWithWorn();
  bool holdToDestroy(const InputData& in);
  void accept();
  void readQuickSlots(const InputData& in);
  void turnSide();
  void showCreature();  // that was chosen from the list; none: the list alone

  int cachedSelectedIndex = -1;  // in the list, while a worn item is looked at; -1: none
  int y_index = 0;               // what was selected when Y went down
  float y_time = 0, x_time = 0;
  bool y_press = false;
  float wholeWidth = 0;  // of the sheet, while it is halved
};
