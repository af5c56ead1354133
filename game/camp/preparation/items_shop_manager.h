#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "game/heroes/forward.h"
#include "game/items/kinds.h"

class BuyButton;
class ChoseCharsManager;
class HiringController;
class InventorySlot;
class ItemPreviewFull;
class ItemsDataBase;
class PassiveSkillCard;
class PassiveSkillsUI_Data;
class SO_Item;
class SO_ItemBody;
class SO_ItemEquip;
class SO_ItemHead;
class SO_ItemShield;
class SO_ItemUsable;
class SO_ItemWeapon;
class Tutorial_CharSelect;
class TutorialMask_138;
class UI_PassiveSkillPreview;
class WarningConsumable;
struct Dung;

// The panel of the hero screen on which heroes are equipped for their next run. What they own is
// stored under the items' names:
// - Equipment: 0 unknown; up to 100 it can be bought; above 100 it is worn, for so many more runs;
//   below 0 it is bought and lies in the chest, for as many.
// - All else: 0 unknown; 1 it can be bought; above that so many wait for the next run.
class ItemsShopManager : public engine::Component {
 public:
  NESTED_ENUM(ShopTabs, Attributes = 0, PassiveSkills = 1, Equipment = 2, Items = 3, Pets = 4)
  NESTED_ENUM(ItemsTabs, Potions = 0, Food = 1, Unique = 2, Passive = 3, Artifacts = 4)
  NESTED_ENUM(equipmentTypes, Head = 0, Body = 1, Weapon = 2, SecondWeapon = 3)

  static inline engine::Ref<ItemsShopManager> Instance;  // none in a run

  engine::Ref<ChoseCharsManager> CCManager;
  engine::Ref<ItemsDataBase> SO_ItemsDB;

  // Panels: one for each tab, the list of wares and the question before a deal
  std::vector<engine::Ref<engine::Image>> tabs, itemsTabsButtons;
  engine::Ref<engine::SceneObject> AttributesScreen, PassiveSkillsScreen, EquipmentShopScreen,
      InventorySlotsScreen, PetStatsScreen, Shop, BuyWarning;
  engine::Ref<engine::Label> Title, BuyGemsAdsWarn;
  engine::Ref<engine::SceneObject> NewUsables, NewArts, itemsTabs_GamepadIconsContainer;
  engine::Ref<engine::RectTransform> ScrollContentTransform;
  engine::Ref<engine::ScrollBar> ScrollShop;
  engine::Ref<engine::SceneObject> BuyButtonGO;  // template of a row
  engine::Ref<::WarningConsumable> WarningConsumable;
  engine::Ref<HiringController> HiringScreen;
  engine::Ref<Tutorial_CharSelect> Tutorial_Characters;
  engine::Ref<TutorialMask_138> TutorialMask;
  engine::Ref<ItemPreviewFull> itemPreviewScreen;
  engine::Colour IconColorNotFounded{0.07f, 0.07f, 0.07f, 0.9f};

  // Cells. Those of head, body and hands have "durability", "badge", "effects" and "silhouette".
  std::vector<engine::Ref<InventorySlot>> equipmentSlots;  // head to hands, rings, artifacts
  std::vector<engine::Ref<InventorySlot>> slots_consumables;
  engine::Ref<engine::SceneObject> artifactRow;     // shown for a hero who is on a run
  engine::Ref<engine::SceneObject> effectTemplate;  // of an EffectIcon
  std::vector<engine::Ref<engine::Picture>> QualitySlotBg;
  engine::Ref<engine::Picture> SlotBg_Empty, SlotBg_Arts, SlotBg_Consumables, SlotBg_Material,
      SlotBg_Passives;
  engine::Ref<engine::SceneObject> ui_overlayImage;  // template of what lies over a cursed item

  // Perks of a hero who is on a run
  std::vector<engine::Ref<UI_PassiveSkillPreview>> passiveSkillsPreview;
  engine::Ref<PassiveSkillCard> passiveSkillCard;
  engine::Ref<engine::Image> img_passiveSkillPreview_bg;  // the card lies in it
  engine::Ref<PassiveSkillsUI_Data> passiveSkillsUI_Data;

  engine::Ref<engine::Sound> SfxOpenShop, SfxCloseShop, SfxBuyItem, sfx_warningShow,
      sfx_warningCancel, sfx_selectPet;
  std::vector<engine::Ref<engine::Sound>> sfx_changeTabMain, sfx_changeTab;

  // What the hero will wear. Each class has hands of its own.
  engine::Ref<SO_ItemHead> Head;
  engine::Ref<SO_ItemBody> Body;
  engine::Ref<SO_ItemWeapon> Weapon_WARRIOR, Weapon_ARCHER, Weapon_WIZARD, Weapon_HUNTER,
      Weapon_BERSERKER, Weapon_NECROMANCER, SecondWeapon_BERSERKER;
  engine::Ref<SO_ItemShield> SecondWeapon_WARRIOR, SecondWeapon_ARCHER, SecondWeapon_WIZARD,
      SecondWeapon_HUNTER, SecondWeapon_NECROMANCER;

  // State
  ShopTabs tab = ShopTabs::Attributes;
  ItemsTabs itemsTabCur = ItemsTabs::Potions;
  equipmentTypes equipmentTab = equipmentTypes::Head;
  int index = 0;                                   // what the question is about
  std::shared_ptr<Dung> dung;                      // the run to which he can return; or none
  std::vector<engine::Ref<SO_Item>> dungHasItems;  // what he brought home from it
  engine::Ref<SO_Item> itemPreview;                // the item whose card is being opened
  std::function<void()> OnActivateSellEquipment;   // offers to sell the item on the card
  engine::Event<> OnEquipmentSlotClick;
  int maxConsumable = 8;  // in one stack
  bool initialized = false;

  void created() override;
  void started() override;
  void frame() override;

  // Loadout
  void LoadBuyed();
  void LoadPassiveItems();
  void ReloadSlot(EquipmentSlots slot);
  void ReloadSlotsAll();
  void ReloadItems();
  void UpdateSlotsScreen() { ShowShop(false); }
  void UpdateEquipmentSlots();
  void DrawSlots();
  void SlotBut(int slot);
  void Btn_SellEquipment();

  // Tabs and the list of wares
  void TabButton(int newTab);
  void UpdateTabs();
  static bool takesSupplies();  // the hero who is being chosen; only the first player's does
  void UpdateTabsImages();
  void UpdateShopDisplay();
  void ShowShop(bool show);
  void CloseShop() { ShowShop(false); }
  void OpenShop() { ShowShop(true); }
  void ShowHelp();

  // Equipment
  void ShowEquipmentShop(int slot);
  void BuyEquipmentButton(int ware);
  void PlayItemSFX(const engine::Ref<SO_ItemEquip>& item, bool equip);

  // The question before a deal
  void ShowWarning(const std::string& text);
  void askToBuy(const SO_Item& item);
  void WarningComplete();
  void CloseWarning();

  // Items
  void TabButtonShop(int newTab);
  void TabButtonShop_changeValue(int delta);
  void BuyItemButton(int ware);
  void ShowWarningConsumable(const engine::Ref<SO_ItemUsable>& item);
  void WarningConfirmConsumable(int count);

  // Companions
  void ShowPetsList();
  void BuyPetButton(int pet);
  void Button_CloseHiringScreen();

  // Perks
  void UpdatePassiveSkills();
  void ShowPassiveSkillPreview(const engine::Ref<PassiveSkill>& passiveSkill);
  void HidePassiveSkillPreview();

  // Gamepad
  void GamepadShopSelection();

  const std::map<EquipmentSlots, engine::Ref<SO_Item>>& keptGear() const { return kept_; }

 private:
  void DefaultItems();
  void fillBasket();
  void loadRun(int hero);
  void drawGear(equipmentTypes type, const engine::Ref<SO_ItemEquip>& item);
  void showEffects(InventorySlot& slot, SO_ItemEquip& item) const;
  void previewKept(EquipmentSlots slot);

  void beginList(const std::string& title);
  void endList(const std::string& info);
  BuyButton& addWare(const SO_Item& item, int ware, void (ItemsShopManager::*click)(int));
  void listEquipment(equipmentTypes type);
  void listItems();
  void listPets();
  void redrawList();
  engine::Routine Wait_GamepadShopSelection();

  bool pay(int gems);
  void buyEquipment();
  void buyItem();
  void hirePet();
  void sellKept();
  void sellSlot();
  int gemsFor(const SO_Item& item) const;
  std::string forItsPrice(const SO_Item& item) const;
  bool canBuy(const engine::Ref<SO_Item>& item) const;
  engine::Ref<SO_Item> wareAt(int ware) const;  // of the open page of items
  int basketPlace(int slot) const { return slot - int(dungHasItems.size()); }
  void play(const engine::Ref<engine::Sound>& clip) const;

  std::map<EquipmentSlots, engine::Ref<SO_Item>> kept_;  // worn on that run
  EquipmentSlots tempSlot_{};                            // what is offered for sale
  bool hideProcessActive_ = false;                       // the perk's card is on its way out
  int drawnGems_ = 0;                                    // when the list was drawn
  bool beginsAtTop_ = true;  // the next list; else it stays where it was scrolled to
  bool isNewList_ = true;    // else a gamepad goes on where it was
  engine::RoutineHandle selecting_;
};
