#pragma once

#include <functional>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/dictionary.h"

class BasicListAdapterBestiary;
class InventoryManager;
struct InputData;

// Objects that are shown or hidden together.
struct ObjectsGroup {
  std::vector<engine::Ref<engine::SceneObject>> objects;
  std::vector<engine::Vec2> newPositions;  // for the first objects, when shown

  void Activate(bool state) const;
};

// The tabs for bag, journal, character sheet, bestiary and a trader's lists, with gamepad keys.
class InventoryTabs : public engine::Component {
 public:
  // Despite their names, STATS is the journal, and QUESTS is the character sheet.
  NESTED_ENUM(Tabs, INVENTORY = 0, STATS = 1, QUESTS = 2, BESTIARY = 3, TRADE = 4, BUYBACK = 5)
  using InventoryTabGroup = SerializedDictionary<int, ObjectsGroup>;

  Tabs currentTab = Tabs::INVENTORY;
  Tabs openedOn = Tabs::INVENTORY;                   // B closes the window on this tab
  std::vector<engine::Ref<engine::Button>> buttons;  // by tab
  // By tab. A trader's lists use the bag's page. Other tabs without a page are hidden.
  std::vector<engine::Ref<engine::SceneObject>> inventoryScreens;
  engine::Ref<engine::Picture> openTabPicture, closedTabPicture;
  engine::Ref<engine::Label> pageTitle;
  engine::Ref<engine::Label> freePoints;  // unspent points for the character sheet
  engine::Ref<engine::Button> but_quickSell;
  engine::Ref<BasicListAdapterBestiary> bestiaryList;
  engine::Ref<engine::Image> Y_Long, x_pressRing;  // rings that fill while their button is held
  engine::Colour btnIconColor_active{0.95f, 0.95f, 0.95f, 1};
  engine::Colour btnIconColor_deactive{0.45f, 0.45f, 0.45f, 1};

  // On a split screen, each player only sees one half of a page at a time.
  engine::Ref<engine::SceneObject> tabsRoot;
  InventoryTabGroup leftObjects, rightObjects;  // by tab; without an entry, everything is shown
  bool splitScreenHalfInvIsLeft = true;
  engine::Ref<engine::RectTransform> sheet;  // contains all pages
  float halfWidth = 0, halfScale = 1;        // of `sheet`
  ObjectsGroup wholeScreenObjects;           // they would cover the other player's half

  void ChangeTab(int index);  // or to the next tab that is shown
  void UpdateButtons();
  void SortBuybackInventory();
  void UpdateSplitScreenState();
  static bool usesHalves();
  void Btn_Close();
  void Disable_Y_process();
  // Returns true if the sheet has unapplied points, and asks the player about them before `goOn`.
  bool askAboutOpenPoints(std::function<void()> goOn);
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
  void showCreature();  // the selected creature's half, or the list's if there is none

  int cachedSelectedIndex = -1;  // selected before comparing with a worn item; -1: not comparing
  int y_index = 0;               // item that was selected when Y was pressed
  float y_time = 0, x_time = 0;
  bool y_press = false;
  float wholeWidth = 0;  // width of `sheet` before it was halved
};
