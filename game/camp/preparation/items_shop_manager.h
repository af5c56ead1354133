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

// The panel of the hero screen where heroes are equipped for the next run. What they own is stored
// under the items' names:
// - Equipment: 0: unknown; 1 to 100: can be bought; 100 + n: worn, for n more runs; -n: in the
//   chest, with n runs left.
// - Other items: 0: unknown; 1: can be bought; 1 + n: n of them are ready for the next run.
class ItemsShopManager : public engine::Component {
 public:
  NESTED_ENUM(ShopTabs, Attributes = 0, PassiveSkills = 1, Equipment = 2, Items = 3, Pets = 4)
  NESTED_ENUM(ItemsTabs, Potions = 0, Food = 1, Unique = 2, Passive = 3, Artifacts = 4)
  NESTED_ENUM(equipmentTypes, Head = 0, Body = 1, Weapon = 2, SecondWeapon = 3)

  static inline engine::Ref<ItemsShopManager> Instance;  // empty during a run

  engine::Ref<ChoseCharsManager> CCManager;
  engine::Ref<ItemsDataBase> SO_ItemsDB;

  // Panels: one for each tab, the list of items, and the question before a purchase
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

  // Slots. Those for head, body and hands have a "durability", "badge", "effects" and "silhouette".
  std::vector<engine::Ref<InventorySlot>> equipmentSlots;  // head, body, hands, rings, artifacts
  std::vector<engine::Ref<InventorySlot>> slots_consumables;
  engine::Ref<engine::SceneObject> artifactRow;     // only for a hero whose run can be resumed
  engine::Ref<engine::SceneObject> effectTemplate;  // has an EffectIcon
  std::vector<engine::Ref<engine::Picture>> QualitySlotBg;
  engine::Ref<engine::Picture> SlotBg_Empty, SlotBg_Arts, SlotBg_Consumables, SlotBg_Material,
      SlotBg_Passives;
  engine::Ref<engine::SceneObject> ui_overlayImage;  // template for the overlay of cursed items

  // Perks of a hero whose run can be resumed
  std::vector<engine::Ref<UI_PassiveSkillPreview>> passiveSkillsPreview;
  engine::Ref<PassiveSkillCard> passiveSkillCard;
  engine::Ref<engine::Image> img_passiveSkillPreview_bg;  // contains the card
  engine::Ref<PassiveSkillsUI_Data> passiveSkillsUI_Data;

  engine::Ref<engine::Sound> SfxOpenShop, SfxCloseShop, SfxBuyItem, sfx_warningShow,
      sfx_warningCancel, sfx_selectPet;
  std::vector<engine::Ref<engine::Sound>> sfx_changeTabMain, sfx_changeTab;

  // Equipment for the next run. The hands are different for each class.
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
  int index = 0;                                   // item in question
  std::shared_ptr<Dung> dung;                      // the run that can be resumed, or null
  std::vector<engine::Ref<SO_Item>> dungHasItems;  // items brought home from this run
  engine::Ref<SO_Item> itemPreview;                // item whose card is being opened
  std::function<void()> OnActivateSellEquipment;   // offers to sell the item on the card
  engine::Event<> OnEquipmentSlotClick;
  int maxConsumable = 8;  // maximum in one stack
  bool initialized = false;

  void created() override;
  void started() override;
  void frame() override;

  // Equipment of the hero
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

  // Tabs and the list of items
  void TabButton(int newTab);
  void UpdateTabs();
  static bool canBuySupplies();  // only the first player's hero gets supplies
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

  // The question before a purchase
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
  std::string priceQuestion(const SO_Item& item) const;
  bool canBuy(const engine::Ref<SO_Item>& item) const;
  engine::Ref<SO_Item> wareAt(int ware) const;  // on the current page of items
  int basketPlace(int slot) const { return slot - int(dungHasItems.size()); }
  void play(const engine::Ref<engine::Sound>& clip) const;

  std::map<EquipmentSlots, engine::Ref<SO_Item>> kept_;  // worn in the run that can be resumed
  EquipmentSlots tempSlot_{};                            // item that the player may sell
  bool hideProcessActive_ = false;                       // the perk's card is disappearing
  int drawnGems_ = 0;                                    // at the last update of the list
  bool beginsAtTop_ = true;  // false: the next list keeps its scroll position
  bool isNewList_ = true;    // false: a gamepad's selection is kept
  engine::RoutineHandle selecting_;
};
