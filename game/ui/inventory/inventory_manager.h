#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/double_press.h"
#include "game/dungeon/forward.h"
#include "game/foundation/constants.h"
#include "game/heroes/forward.h"
#include "game/heroes/kinds.h"
#include "game/items/forward.h"
#include "game/items/kinds.h"

class ButtonWithCheckmark;
class HeroPortrait;
class InventoryItemIdentify;
class InventorySlot;
class ItemEffectContainer;
class UO_ItemSmelting;

// The bag: everything that the hero carries and wears. Traders, chests and the forge use it, too.
class InventoryManager : public engine::Component {
 public:
  NESTED_ENUM(InventoryStates, def = 0, chest = 1, trade = 2, buyback = 3, crafting = 4,
              smelting = 5)
  NESTED_ENUM(SortTypes, Type = 0, Price = 1, Efficiency = 2, Quality = 3)

  InventoryManager();
  ~InventoryManager() override;

  // State
  int selectedIndex = -1;  // 0 or more: in the list; negative: a worn item (see worn::Place)
  engine::Ref<Character> character;
  bool sell = false;  // opened at a trader
  bool onlyTrade = false;
  InventoryStates CurrentState = InventoryStates::def;
  engine::Ref<UO_Shop> activeShopObject;
  engine::Ref<UO_ItemSmelting> activeItemSmeltingObject;
  std::vector<engine::Ref<InventorySlot>> inventorySlots;
  int curUsableIndex = -1;
  bool inited = false;
  bool autoUpdateStats = false;
  bool destroyAll = false;
  bool showInventoryDelay = false;
  SortTypes _sortType = SortTypes::Type;
  std::vector<engine::Ref<ButtonWithCheckmark>> sortButtons;
  std::vector<engine::Ref<SO_Item>> quickSellList;
  std::vector<int> quickSellIndexes;
  std::vector<bool> quickSellCheckmarks;
  int quickSell_GamepadSelect = -1;
  engine::Colour slotIconColor_normal;
  engine::Colour slotIconColor_cantCraft;
  bool showDetails_bastard = false;
  bool showDetails_customSkill = false;
  bool showDetails_cantUseWeapons = false;
  bool showDetails_craftGems = false;
  bool showDetails_ingots = false;
  bool showDetails_artifacts = false;
  bool showDetails_equip = false;
  bool showDetails_OTHER = false;
  bool showDetails_gamepad = false;
  engine::Ref<SO_Item> lastItem;  // shown in the details
  bool hasChosen = false;         // an item was selected since the bag was opened
  float lastDamageModifier = 1;
  bool canBeMinimized = false;
  int lineTempIndex = 0;  // number of value lines written so far

  // Background and header. A bag without a screen has none of the following parts.
  engine::Ref<engine::Image> bg_all, bg_itemDetails;
  std::vector<engine::Colour> bgColors, coopCharsColors;  // by class
  engine::Ref<engine::SceneObject> coopPlayerPrev;
  engine::Ref<engine::Image> coopPlayerColorImg, coopPlayerIcon;
  engine::Ref<engine::Label> coopPlayerID, txt_Coins, txt_Gems;

  // The hero
  engine::Ref<HeroPortrait> portrait;
  engine::Ref<engine::Image> bar_HP, bar_MP;
  engine::Ref<engine::Label> txt_HP, txt_MP;
  // Ring, head, ring, weapon, body, off-hand
  std::vector<engine::Ref<InventorySlot>> equipmentSlots;
  std::vector<engine::Ref<InventorySlot>> artifactSlots;
  engine::Ref<engine::SceneObject> bonusChestObjectIcon;

  // The items in the bag
  engine::Ref<engine::SceneObject> inventorySlotTemplate;
  engine::Ref<engine::RectTransform> invSizeRect;
  engine::Ref<engine::ScrollView> gridScroll;
  engine::Ref<engine::Label> txt_room;
  engine::Ref<engine::Label> quickTitle;
  std::vector<engine::Ref<engine::Button>> usSlots;
  engine::Ref<engine::SceneObject> sortButton, sortButtonsContainer, sortButtonTemplate;
  engine::Ref<engine::Image> sortTypePreview;

  // Details
  engine::Ref<InventorySlot> detailsPreview;
  engine::Ref<engine::Label> detTitle, detailsDescription;
  engine::Ref<engine::SceneObject> detLinesRoot, detLineTemplate, det_EfListTitle;
  engine::Ref<engine::SceneObject> EffectsContainer, EffectGO;
  engine::Ref<engine::SceneObject> EffectsPreviewContainer, EffectPreviewGo;
  engine::Ref<engine::ScrollView> DescriptionEffectsScroll;
  engine::Ref<engine::SceneObject> inputTips_pc, gamepadIcon_minimizeDescr;
  engine::Ref<engine::SceneObject> detailsCustomSkillContainer;  // for gear with a skill
  engine::Ref<engine::Label> detailsCustomSkillText;
  engine::Ref<engine::Image> detailsCustomSkillPreview;
  engine::Ref<ItemEffectContainer> detailsCustomSkill;
  engine::Ref<engine::Picture> loc_detIcon_Price, loc_detIcon_DmgShort, loc_detIcon_DmgSec,
      loc_detIcon_AttackSpeed, loc_detIcon_MoveSpeed, loc_detIcon_HeadView,
      loc_detIcon_ArmorDefShort, loc_detIcon_ShieldMod, loc_detIcon_ManaMod, loc_detIcon_Manareduce,
      loc_detIcon_Quality, loc_detIcon_Type, loc_detIcon_CritChance;
  engine::LocalText loc_det_Price{"UI/Inventory/Price"};
  engine::LocalText loc_det_DmgShort{"UI/Inventory/Damage_short"};
  engine::LocalText loc_det_AttackSpeed{"Characters/Stats/SpeedFight"};
  engine::LocalText loc_det_MoveSpeed{"UI/Inventory/Speed_short"};
  engine::LocalText loc_det_HeadView{"UI/Inventory/HelmetView_short"};
  engine::LocalText loc_det_ArmorDefShort{"UI/Inventory/ArmorDefence_short"};
  engine::LocalText loc_det_ShieldMod{"UI/Inventory/ShieldDefence_short"};
  engine::LocalText loc_det_ManaMod{"UI/Inventory/ManaMod_short"};
  engine::LocalText loc_det_Manareduce{"UI/Inventory/Manareduce_short"};
  engine::LocalText loc_det_Quality{"UI/Inventory/Quality"};
  engine::LocalText loc_det_Type{"UI/Inventory/Sort/Type"};
  engine::LocalText loc_det_CritChance{"UI/Inventory/Crit_short"};

  // Buttons
  engine::Ref<engine::Button> butEquip, butUse, butDrop, butDestroy, butDestroyAll, butLockItem;
  engine::Ref<engine::Image> butLock_Icon;
  engine::Colour lockIconColor_def, lockIconColor_disabled;
  engine::Ref<engine::SceneObject> DestroyWarning;
  engine::Ref<engine::Label> txt_destroyWarning;

  // At a trader
  engine::Ref<engine::Button> butSell, butSellAll;
  engine::Ref<engine::Label> txt_butSellPrice, txt_butSellAllPrice;
  engine::Ref<engine::Image> img_butSellCurrencyIcon, img_butSellAllCurrencyIcon;
  engine::Ref<engine::Picture> icon_currencyGold, icon_currencyGems;
  engine::Colour captionColour{0.6f, 0.55f, 0.5f, 1}, refusedColour{0.75f, 0, 0, 1};
  engine::Ref<InventoryItemIdentify> itemIdentifyPopup;
  engine::Ref<engine::SceneObject> quickSellGo, quickSellItemTemplate, quickSellListRoot;
  engine::Ref<engine::Button> quickSellBtn;
  engine::Ref<engine::Label> quickSell_textPrice;
  engine::Ref<engine::ScrollView> quickSell_scroll;

  // Colours of items that are not equipment
  engine::Colour colorArtifacts;
  engine::Colour colorUsables;
  engine::Colour colorPassives;
  engine::Colour colorTreasures;

  // Backgrounds of the cells
  std::vector<engine::Ref<engine::Picture>> QualitySlotBg;
  engine::Ref<engine::Picture> SlotBg_Empty, SlotBg_Arts, SlotBg_Consumables, SlotBg_Material,
      SlotBg_Passives, SlotBg_Treasures;

  // Sounds
  engine::Ref<engine::Sound> InvOpenSound;
  engine::Ref<engine::Sound> InvCloseSound;
  engine::Ref<engine::Sound> EquipItemSound;
  engine::Ref<engine::Sound> UnequipItemSound;
  engine::Ref<engine::Sound> SelectItemSound;
  engine::Ref<engine::Sound> SellSound;
  engine::Ref<engine::Sound> ItemLockSound;
  engine::Ref<engine::Sound> ItemUnlockSound;
  engine::Ref<engine::Sound> CantDestroySound;

  int playerID();
  bool IsSellingState() const {
    return sell &&
           (CurrentState == InventoryStates::def || CurrentState == InventoryStates::trade ||
            CurrentState == InventoryStates::buyback);
  }
  bool HasCharacter() const { return static_cast<bool>(character); }
  engine::Ref<Character> GetCharacter() const { return character; }
  engine::Ref<SO_Item> GetItem();
  int GetCorrespondingEquipSlot(bool altSlot);
  bool IsInventoryFull();
  bool showsTradersItems() const {
    return CurrentState == InventoryStates::trade || CurrentState == InventoryStates::buyback;
  }
  bool isSellingAllowed() const;                                // or buying, on a trader's page
  const std::vector<engine::Ref<SO_Item>>& shownItems() const;  // the hero's or the trader's
  engine::Ref<InventorySlot> viewOf(int index) const;
  bool canUse(const SO_ItemUsable& item) const;          // in the current situation
  bool canWear(const engine::Ref<SO_Item>& item) const;  // off-hand items can be for other classes

  // Screen
  void Init();
  void SetCharacter(engine::Ref<Character> hero);
  void ShowPlayerPreview(engine::Ref<Character> hero);
  void UpdateInventorySlots();
  void UpdateEquipedInteractable(bool defaultState);
  void DisplayInventory(const std::vector<engine::Ref<SO_Item>>& itemsList,
                        engine::Ref<SO_Item> curItem);
  void redraw();  // with the details of the selected item
  void UpdateStats();
  void InventoryNormalize();
  void UpdateAnimationState();
  void OnSlotDown(int index);
  void OnEquipDown(int slot);
  void OnSlotDown_RightClick(int index);
  void OnSlotDown_MiddleClick(int index);
  void OnSelectMoveVerticalBar(int row);
  void physicsStep() override;

  // Sorting. Items with smaller keys come first.
  void ShowSortContainer(bool show);
  void ToggleSortContainer();
  void ShowSortButton(bool show);
  void SortContainerSet(int index);  // a SortTypes value, or after those "reversed" and "automatic"
  void SortStateButtonsUpdate();
  void SortStatePreviewUpdate();
  void UpdateSort();  // only if sorting is automatic
  void SortInventoryFunction();
  static int OrderOnType(const engine::Ref<SO_Item>& item);
  static int OrderOnPrice(const engine::Ref<SO_Item>& item);
  static int OrderOnEfficiency(const engine::Ref<SO_Item>& item);
  static int OrderOnQuality(const engine::Ref<SO_Item>& item);

  // Wearing the selected item, or a copy of an item from elsewhere
  void EquipThisItemButton();  // puts the item on, or takes it off
  void equipOnce();            // for the button; ignores double clicks
  void EquipThisRing();
  void EquipItem(engine::Ref<SO_ItemEquip> item);
  void UnequipItem(EquipmentSlots slot);

  // The selected consumable
  void UseItem();
  void SetUsableSlotButton(int index);  // puts the item into that quick slot, or takes it out

  // Details. `damageModifier` scales the damage of weapons.
  void DisplayItemDetails(engine::Ref<SO_Item> item, float damageModifier);
  void RedrawDetails();
  void DetLinesAdd(engine::Ref<engine::Picture> icon, const std::string& textTitle,
                   const std::string& textValue,
                   c::DamageTypes customDamageType = c::DamageTypes::_none);
  void DetLinesAdd(engine::Ref<engine::Picture> icon, const std::string& textTitle,
                   const std::string& textValue, c::ArmorTypes armorType);
  void DetLinesAddValueLast(const std::string& value);
  void DetLinesClearRest();
  void DetLinesResetIndex() { lineTempIndex = 0; }
  static std::string GetLocalizedStat(CharacterStats stat);
  void CheckCanEquipDesctiption(const engine::Ref<SO_Item>& item);
  void UpdateLockIcon(bool active);

  // Dropping and destroying. Locked items are kept; worn ones are taken off first.
  void Drop(engine::Ref<SO_Item> item, float dropDistanceModifier);
  void DropItemButton();
  void DropNotInventory(engine::Ref<SO_Item> item);
  void DropFunction(engine::Ref<engine::SceneObject> drop, float dropDistanceModifier);
  void DestroyWarningButton();
  void DestroyALL_WarningButton();
  void DestroyWarningConfirm();
  void DestroyWarningCancel();
  void DestroyThis(engine::Ref<SO_Item> item, int index);
  void QuickDestroy(engine::Ref<SO_Item> item, int index);
  static float GetLandfillBonus();
  bool CanDestroyOrSellALL(const engine::Ref<SO_Item>& item, int& count);
  std::vector<engine::Ref<SO_Item>> GetItemsALL();  // unmodified ones like the selected one
  void Btn_LockItem();
  void LockIconPlayAnim();

  // Trade. The same button sells, buys, buys back, or moves an item to the chest, forge or smelter.
  void SellThis(int index, bool updateSortAndStats);
  void SellThisButton();
  void SellAllItems();  // all like the selected one; on a trader's page, buys the stack
  void PutInChestConsumable(int count);
  void CantSell(int needLvl);
  void DrawBuyScreen(engine::Ref<SO_Item> item);

  // Selling several items at once. Each `index` refers to the bag.
  void Btn_ShowQuickSell(bool show);
  bool isQuickSellOpen() const;
  void QuickSell_CreateList();
  void QuickSell_ClearList();
  engine::Routine QuickSell_ListClearDelay();
  void QuickSell_UpdateSelectIndex(int newValue);  // a row of the list
  void QuickSellChangeState(int index);
  int QuickSellGetCheckmarkIndex(int index) const;
  int QuickSell_GetPrice() const;
  void QuickSellRecalculatePrice();
  void Btn_QuickSellConfirm();
  void QuickSell(engine::Ref<SO_Item> item, int index);

  // For links in descriptions: show or hide explanations
  void Switch_ShowDetails_CantUseWeapons();
  void Switch_ShowDetails_CustomSkill();
  void Switch_ShowDetails_Ingots();
  void Switch_ShowDetails_Bastard();
  void Switch_ShowDetails_CraftGems();
  void Switch_ShowDetails_Equip();
  void Switch_ShowDetails_OTHER();
  void Switch_ShowDetails_Artifacts();
  void SwitchDescrMinimize();  // all explanations

 private:
  bool isOpen() const { return inited && isActiveAndEnabled(); }
  engine::Ref<SO_Item> carriedAt(int index) const;  // empty: worn, or no such item
  engine::Ref<SO_Item> shownAt(int index) const;
  void pulseCoins();
  void pulse(int index, float power);
  void select(int index);
  void refreshAfterGearChange();
  void fitCells(int count);
  void drawWorn();
  void tintBackdrop();
  void buildSortButtons();
  void drawKnown(const engine::Ref<SO_Item>& item);
  void drawUnknown(const engine::Ref<SO_Item>& item);
  void drawLines(const engine::Ref<SO_Item>& item);
  void drawButtons(const engine::Ref<SO_Item>& item);
  void drawQuickSlots(const engine::Ref<SO_Item>& item);
  void drawSlotHints(const engine::Ref<SO_Item>& item);
  void askToDestroy(bool all);
  void destroySelected();
  void useSelected();
  void drawDescription(const engine::Ref<SO_Item>& item);
  void loadFolds();
  void drawSellButtons(const engine::Ref<SO_Item>& item);
  void buy(int index, int count);
  void sellPiece(int index);
  std::vector<engine::Ref<SO_Item>> soldTogether(const engine::Ref<SO_Item>& item);
  void sellAllLikeSelected();
  void refreshAfterDeal();
  void dealOnce(const std::function<void()>& deal);
  void clickOnce(int index, const std::function<void()>& deed);
  void transfer(int index);
  void putInForge(int index);

  engine::DoublePress deals_{engine::DoublePress::slowestInList}, clicks_ = deals_;
  int clicked_ = 0;  // index of the cell that was clicked last
};
