/*
 * Holds what the forge needs between calls: the two slots, the player it serves, the recipe lists
 * and the flags for what has been discovered. Each recipe or effect list has a flag list of the
 * same length and order, and a position in one is a position in the other. Items in the slots are
 * no longer in the bag, so code that looks at a hero's possessions has to use
 * `inventoryWithSlots`. `Show` and `Hide` bracket the use of the slots, and the other calls work
 * on the player given to `Show`.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/dictionary.h"
#include "game/items/forward.h"

class Character;
class ItemEffectContainer;
class QDUI_Controller;

// A recipe with both ingredients spelled out, as used by `customRecipes`.
struct ForgeItem {
  engine::Ref<SO_Item> first_item;
  engine::Ref<SO_Item> second_item;
  engine::Ref<SO_Item> result_item;
  bool active = true;
  bool secretItemNotification = false;
};

// A recipe that names a single ingredient. The lists for duplicates and for steel use it.
struct ForgeItemSimple {
  engine::Ref<SO_Item> first_item;
  engine::Ref<SO_Item> result_item;
  bool active = true;
  bool secretItemNotification = false;
};

// The forge, which combines two items into one.
class CraftingForgeUI : public engine::Component {
 public:
  // The numbers choose the flag list in `IsRecipeKnown`, so changing them means changing the array
  // there too.
  NESTED_ENUM(recipeType, standart = 0, duplicates = 1, withSteel = 2)
  NESTED_ENUM(ItemStats, Quality = 0, Damage_Phys = 1, Speed_attack = 2, Speed_movement = 3,
              Defence_Phys = 4, FoV_main = 5, UsableValue = 6, UsableTime = 7, Defence_Shield = 8,
              Book_mp_mod = 9, Book_mp_reduce = 10, Defence_Mag = 11, Defence_Elem = 12,
              Damage_Mag = 13, Damage_Light = 14, Damage_Dark = 15, Damage_Fire = 16,
              Damage_Ice = 17, Damage_Electricity = 18)
  using ItemStatIcons = SerializedDictionary<ItemStats, engine::Ref<engine::Picture>>;
  static constexpr int ProgressCount[] = {1, 3, 5, 7, 10};  // points needed for the next quality
  // Set by `created`. The static queries `HasAnyItem` and `inventoryWithSlots` also work while it
  // is empty.
  static engine::Ref<CraftingForgeUI> Instance;

  CraftingForgeUI();
  ~CraftingForgeUI() override;

  using Potions = std::vector<engine::Ref<SO_ItemUsable>>;
  using Sounds = std::vector<engine::Ref<engine::Sound>>;

  // The window. An item's icon and glow are children of the image that shows its type.
  engine::Ref<QDUI_Controller> UI;
  engine::Ref<engine::Image> img_item_1, img_item_2, img_itemBG_1, img_itemBG_2;
  engine::Ref<engine::SceneObject> img_itemCursed_1, img_itemCursed_2;
  engine::Ref<engine::SceneObject> root_itemEffects_1, root_itemEffects_2;  // child 0 is a hint
  engine::Ref<engine::Image> img_resultPreview, img_resultPreview_BG, img_progress,
      img_progress_temp;
  engine::Ref<engine::Label> text_itemPlus, text_itemTitle, text_upgradeProgress, text_notification,
      text_ownGold, text_ownGems;
  engine::Ref<engine::SceneObject> statsRoot, effectsRoot_statsUp;
  engine::Ref<engine::SceneObject> effectsRoot;  // child 0 is the description
  engine::Ref<engine::SceneObject> itemEffectTemplate, statsTemplate, effectsTemplate;
  // On a gamepad the left stick scrolls the first and the right stick the second.
  engine::Ref<engine::ScrollView> scroll_effectsLeft, scroll_effectsRight;
  // X presses the gold button and Y the gem button, if they are usable.
  engine::Ref<engine::Button> btn_buy_gold, btn_buy_gems;
  engine::Ref<engine::SceneObject> anim_hammers;
  engine::Ref<engine::Image> lockscreen;  // blocks all presses while the smith is working

  // The two dialogs
  engine::Ref<QDUI_Controller> combinePotionWarning_UI, removeWarning_UI;
  engine::Ref<engine::SceneObject> combinePotionsPreview_prevRoot, potionRowTemplate;
  engine::Ref<engine::SceneObject> combinePotionsPreview_resultRoot;  // child 0: an error text
  // On a gamepad X combines once and Y as often as possible. Y also confirms the removal of an
  // effect.
  engine::Ref<engine::Button> combinePotionButton_Once, combinePotionButton_Max, removeWarning_Buy;
  engine::Ref<ItemEffectContainer> removeWarning_effectPreview;

  // Never reorder recipes: saves refer to them by position.
  std::vector<ForgeItem> customRecipes;
  std::vector<ForgeItemSimple> customRecipes_Duplicates;
  std::vector<ForgeItemSimple> customRecipes_WithSteel;
  // Append only: discoveries are saved by position here too, so inserting or reordering would hand
  // the flags to the wrong effects.
  std::vector<engine::Ref<ItemEffect>> allEffects;
  ItemStatIcons itemStatIcons;
  engine::Ref<engine::Picture> unknownEffectIcon_Potion, unknownEffectIcon_Artifact,
      unknownEffectIcon_Armor, unknownEffectIcon_Weapon;
  engine::Ref<engine::Sound> sfx_onShow, sfx_onHide, sfx_onShow_potion, sfx_onHide_potion,
      sfx_onRemoveEffect;
  Sounds SFX_craftStart_equipment, SFX_craftStart_stone, SFX_craftStart_potion,
      SFX_craftFinish_equipment, SFX_craftFinish_stone, SFX_craftFinish_potion;

  engine::Ref<SO_Item> selectedItem_1;  // both were taken out of the hero's bag
  engine::Ref<SO_Item> selectedItem_2;
  // Whether the item was worn when it was chosen, so that `Hide` can put it back on. Meaningless
  // while the slot is empty.
  bool selected_wasEquiped_1 = false;
  bool selected_wasEquiped_2 = false;
  bool tempItem_first = false;  // the next item goes into the first slot
  // Who opened the forge last. It keeps its value after `Hide`, when the slots are empty.
  int _playerID = 0;
  // True from the end of `Show` to the start of `Hide`.
  bool _isActive = false;
  bool temp_buyForGold = false;
  // One flag for each entry of `customRecipes`; the next two lists match theirs in the same way.
  std::vector<bool> knownRecipes;
  std::vector<bool> knownRecipes_Duplicates;
  std::vector<bool> knownRecipes_WithSteel;
  std::vector<bool> allEffects_value;  // whether each effect has been discovered
  int removeEffect_tempIndex = 0;

  void created() override;
  void frame() override;
  void Show(int playerID);
  // Does nothing if the forge is closed. Otherwise it stops the work and returns the items before
  // the game state changes.
  void Hide();
  void Btn_Close();  // does nothing while the smith is working
  bool IsActive() const { return _isActive; }
  void SelectForgeItem(bool first);
  // Puts a copy of `item` into the slot that `tempItem_first` names and sends what was there to
  // the bag. Empty means that nothing was chosen.
  void ReturnItem(engine::Ref<SO_Item> item, bool wasEquiped);
  void Btn_CreateNewItem(bool buyForGold);
  static bool CanCraft(engine::Ref<SO_Item> item);
  static bool CanCraft(engine::Ref<SO_Item> item, engine::Ref<SO_Item> targetItem);
  static bool HasAnyItem();
  // Returns the items in the hero's bag and in the slots. Saves must contain both.
  static std::vector<engine::Ref<SO_Item>> inventoryWithSlots(const Character& hero);
  bool GetItemFromRecipe(engine::Ref<SO_Item> item_1, engine::Ref<SO_Item> item_2, int& type,
                         int& index);
  bool GetItemFromRecipe(int& type, int& index);
  bool GetItemFromRecipe(engine::Ref<SO_Item>& resultItem, int& type, int& index);
  // `recipeIndex` must lie within the list for `type`; a `type` outside the enum simply gives
  // false.
  bool IsRecipeKnown(int type, int recipeIndex) const;
  bool EffectState_Get(engine::Ref<ItemEffect> effect) const;
  // Finds the effect by its path. One that isn't in `allEffects` is logged and left out.
  void EffectState_Set(engine::Ref<ItemEffect> effect, bool value);
  void EffectsState_Initialize();
  void EffectsState_Save();
  // Replaces the flags in memory, so discoveries made since the last save are lost.
  void KnownRecipes_Load();
  void KnownRecipes_Save();
  // A new message replaces the one on display and restarts its time.
  void ShowNotification(const std::string& text);
  void DEBUG_CheckEffects() const;

  // The work
  void CraftingAnimation_Start();
  engine::Routine CraftingAnimationRoutine();
  void CraftingAnimation_Finish();
  // Checked before slots are changed, input is read or the window is closed by its button.
  bool isWorking() const;
  static engine::Ref<SO_ItemEquip> GetUpgradedItem(engine::Ref<SO_ItemEquip> item);
  static void CopyEffectsLvls(engine::Ref<SO_ItemEquip> resultItem, engine::Ref<SO_ItemEquip> item);
  static void GetUpgradePrice(int price, int& price_gold, int& price_gems,
                              engine::Ref<SO_Item> upgradeItem, bool fullUpgrade, int progress_mod,
                              bool craftFromRecipe);

  // Drawing
  void UpdateStats();
  static void DrawItemBackground(engine::Ref<SO_Item> item, engine::Ref<engine::Image> BG);
  void DrawItemEffects(engine::Ref<SO_Item> item,
                       engine::Ref<engine::SceneObject> effectsRootLocal);
  void DrawItemEffectsInContainer(engine::Ref<SO_Item> item,
                                  engine::Ref<engine::SceneObject> effectsRootLocal,
                                  bool unknownItem);

  // Combining all potions at once. `recursionCount` returns the number of passes after the first.
  Potions Inventory_GetAllPotions() const;
  static Potions Inventory_GetCombinedPotions(const Potions& potions, bool recursive,
                                              int& recursionCount);
  static bool Inventory_ArePotionsListsEqual(const Potions& list1, const Potions& list2);
  void CombinePotionWarning_Show();
  void CombinePotionWarning_Hide();
  void CombinePotionsButton_OnceConfirm();
  void CombinePotionsButton_MaxConfirm();
  void CombinePotions_Confirm(const Potions& potions, const Potions& resultPotions);

  // Removing an effect from the item in the first slot
  void TryRemoveEffect(engine::Ref<ItemEffect> effect);
  void RemoveEffect_ShowWarning(engine::Ref<ItemEffect> effect);
  void RemoveEffect_Confirm();
  void RemoveEffect_Hide();

 private:
  // Empties `slot` and hands its item to the hero of `_playerID`. Call `bindBag` first if the item
  // may be put on; an empty slot is fine.
  void giveBack(engine::Ref<SO_Item>& slot, bool wear, bool announce);
  void stopWork();
  void restartReadingTime();
  // Moves the selection only when a gamepad is in use.
  void focusSlot(bool first);

  engine::RoutineHandle work_;
};
