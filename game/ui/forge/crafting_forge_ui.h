#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/dictionary.h"
#include "game/items/forward.h"
#include "game/ui/forward.h"

class QDUI_Controller;

struct ForgeItem {
  engine::Ref<SO_Item> first_item;
  engine::Ref<SO_Item> second_item;
  engine::Ref<SO_Item> result_item;
  bool active = true;
  bool secretItemNotification = false;
};

struct ForgeItemSimple {
  engine::Ref<SO_Item> first_item;
  engine::Ref<SO_Item> result_item;
  bool active = true;
  bool secretItemNotification = false;
};

// The forge: joins two items into one.
class CraftingForgeUI : public engine::Component {
 public:
  NESTED_ENUM(recipeType, standart = 0, duplicates = 1, withSteel = 2)
  NESTED_ENUM(ItemStats, Quality = 0, Damage_Phys = 1, Speed_attack = 2, Speed_movement = 3,
              Defence_Phys = 4, FoV_main = 5, UsableValue = 6, UsableTime = 7, Defence_Shield = 8,
              Book_mp_mod = 9, Book_mp_reduce = 10, Defence_Mag = 11, Defence_Elem = 12,
              Damage_Mag = 13, Damage_Light = 14, Damage_Dark = 15, Damage_Fire = 16,
              Damage_Ice = 17, Damage_Electricity = 18)
  using ItemStatIcons = SerializedDictionary<ItemStats, engine::Ref<engine::Picture>>;
  static constexpr int ProgressCount[] = {1, 3, 5, 7, 10};  // points to the next quality
  static engine::Ref<CraftingForgeUI> Instance;

  CraftingForgeUI();
  ~CraftingForgeUI() override;

  engine::Ref<QDUI_Controller> UI;
  engine::Ref<engine::Image> img_resultPreview;
  std::vector<ForgeItem> customRecipes;  // saves store positions in the recipe lists
  std::vector<ForgeItemSimple> customRecipes_Duplicates;
  std::vector<ForgeItemSimple> customRecipes_WithSteel;
  std::vector<engine::Ref<ItemEffect>> allEffects;
  ItemStatIcons itemStatIcons;
  engine::Ref<engine::Picture> unknownEffectIcon_Potion, unknownEffectIcon_Artifact,
      unknownEffectIcon_Armor, unknownEffectIcon_Weapon;
  engine::Ref<engine::Sound> sfx_onShow;
  engine::Ref<engine::Sound> sfx_onHide;

  // Caches
  engine::Ref<SO_Item> selectedItem_1;  // taken out of the hero's bag
  engine::Ref<SO_Item> selectedItem_2;
  bool selected_wasEquiped_1 = false;
  bool selected_wasEquiped_2 = false;
  bool tempItem_first = false;  // the slot that the next item goes to
  float waitDelay = 0;
  int _playerID = 0;
  bool _isActive = false;
  bool temp_buyForGold = false;
  std::vector<bool> knownRecipes;
  std::vector<bool> knownRecipes_Duplicates;
  std::vector<bool> knownRecipes_WithSteel;
  std::vector<bool> allEffects_value;  // discovered
  int removeEffect_tempIndex = 0;

  void created() override;
  void Show(int playerID);
  void Hide();
  bool IsActive() const { return _isActive; }
  void SelectForgeItem(bool first);
  void ReturnItem(engine::Ref<SO_Item> item, bool wasEquiped);
  void Btn_CreateNewItem(bool buyForGold);
  static bool CanCraft(engine::Ref<SO_Item> item);
  static bool CanCraft(engine::Ref<SO_Item> item, engine::Ref<SO_Item> targetItem);
  static bool HasAnyItem();
  bool GetItemFromRecipe(engine::Ref<SO_Item> item_1, engine::Ref<SO_Item> item_2, int& type,
                         int& index);
  bool GetItemFromRecipe(int& type, int& index);
  bool GetItemFromRecipe(engine::Ref<SO_Item>& resultItem, int& type, int& index);
  bool IsRecipeKnown(int type, int recipeIndex) const;
  bool EffectState_Get(engine::Ref<ItemEffect> effect) const;
  void EffectState_Set(engine::Ref<ItemEffect> effect, bool value);
  void EffectsState_Initialize();
  void EffectsState_Save();
  void KnownRecipes_Load();
  void KnownRecipes_Save();
  void ShowNotification(const std::string& text);
  void UpdateStats();
  void TryRemoveEffect(engine::Ref<ItemEffect> effect);
};
