#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/forward.h"
#include "game/foundation/forward.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"
#include "game/items/kinds.h"
#include "game/ui/forward.h"

class ButtonWithCheckmark;
class InventorySlot;
class UO_ItemSmelting;

// The bag: what the hero carries and wears. Traders, chests and the forge use it too.
class InventoryManager : public engine::Component {
 public:
  NESTED_ENUM(InventoryStates, def = 0, chest = 1, trade = 2, buyback = 3, crafting = 4,
              smelting = 5)
  NESTED_ENUM(SortTypes, Type = 0, Price = 1, Efficiency = 2, Quality = 3)

  InventoryManager();
  ~InventoryManager() override;

  // State
  int selectedIndex = -1;  // from 0: in the list; negative: a worn item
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
  engine::Ref<SFXController> SFX;

  // Colours of what is no equipment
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

  // Questions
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

  // Screen
  void Init();
  void SetCharacter(engine::Ref<Character> hero);
  void ShowPlayerPreview(engine::Ref<Character> hero);
  void UpdateInventorySlots();
  void UpdateEquipedInteractable(bool defaultState);
  void DisplayInventory(const std::vector<engine::Ref<SO_Item>>& itemsList,
                        engine::Ref<SO_Item> curItem);
  void UpdateStats();
  void InventoryNormalize();
  void UpdateAnimationState();
  void OnSlotDown(int index);
  void OnEquipDown(int slot);
  void OnSlotDown_RightClick(int index);
  void OnSlotDown_MiddleClick(int index);
  void OnSelectMoveVerticalBar(int row);
  void CreateChildImage(engine::Ref<engine::SceneObject> parent, engine::Ref<engine::Picture> icon,
                        bool mainEquip, engine::Ref<SO_Item> targetItem, int quality,
                        int customBorder);
  void UpdateSort();

  // Wearing. The selected item, or one from elsewhere, of which he gets a copy.
  void EquipThisItemButton();  // puts it on; takes it off when he wears it
  void EquipThisRing();
  void EquipItem(engine::Ref<SO_ItemEquip> item);
  void UnequipItem(EquipmentSlots slot);

  void DisplayItemDetails(engine::Ref<SO_Item> item, float damageModifier);
  void Drop(engine::Ref<SO_Item> item, float dropDistanceModifier);  // worn ones come off
  void DropNotInventory(engine::Ref<SO_Item> item);
  void DropFunction(engine::Ref<engine::SceneObject> drop, float dropDistanceModifier);
  float GetLandfillBonus();

  // Fold and unfold the explanations of a description.
  void Switch_ShowDetails_CantUseWeapons();
  void Switch_ShowDetails_Ingots();
  void Switch_ShowDetails_Bastard();
  void Switch_ShowDetails_CraftGems();
  void Switch_ShowDetails_Equip();
  void Switch_ShowDetails_OTHER();
  void Switch_ShowDetails_Artifacts();
};
