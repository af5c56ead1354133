/*
 * Runs the forge window: opening and closing it, moving items between a hero's bag and the two
 * slots, reading the gamepad, and keeping the discovered recipes and effects. `Show` chooses the
 * player, whose hero all later item moves use. `SelectForgeItem` empties a filled slot or opens
 * the inventory, which answers through `ReturnItem`. `Hide` hands back whatever is still in the
 * slots. While `isWorking` holds, slots, gamepad and the close button are ignored. `created` loads
 * the discoveries, which stay in memory until one of the save methods writes them.
 */
#include "game/ui/forge/crafting_forge_ui.h"

#include "engine/animation/tween.h"
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/ui/forge/forge_work.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"

RECORD(ForgeItem, first_item, second_item, result_item, active, secretItemNotification)
RECORD(ForgeItemSimple, first_item, result_item, active, secretItemNotification)
COMPONENT(CraftingForgeUI, UI, img_item_1, img_item_2, img_itemBG_1, img_itemBG_2, img_itemCursed_1,
          img_itemCursed_2, root_itemEffects_1, root_itemEffects_2, img_resultPreview,
          img_resultPreview_BG, img_progress, img_progress_temp, text_itemPlus, text_itemTitle,
          text_upgradeProgress, text_notification, text_ownGold, text_ownGems, statsRoot,
          effectsRoot_statsUp, effectsRoot, itemEffectTemplate, statsTemplate, effectsTemplate,
          scroll_effectsLeft, scroll_effectsRight, btn_buy_gold, btn_buy_gems, anim_hammers,
          lockscreen, combinePotionWarning_UI, removeWarning_UI, combinePotionsPreview_prevRoot,
          potionRowTemplate, combinePotionsPreview_resultRoot, combinePotionButton_Once,
          combinePotionButton_Max, removeWarning_Buy, removeWarning_effectPreview, customRecipes,
          customRecipes_Duplicates, customRecipes_WithSteel, allEffects, itemStatIcons,
          unknownEffectIcon_Potion, unknownEffectIcon_Artifact, unknownEffectIcon_Armor,
          unknownEffectIcon_Weapon, sfx_onShow, sfx_onHide, sfx_onShow_potion, sfx_onHide_potion,
          sfx_onRemoveEffect, SFX_craftStart_equipment, SFX_craftStart_stone, SFX_craftStart_potion,
          SFX_craftFinish_equipment, SFX_craftFinish_stone, SFX_craftFinish_potion, SelectForgeItem,
          Btn_CreateNewItem, Hide, Btn_Close, CombinePotionWarning_Show, CombinePotionWarning_Hide,
          CombinePotionsButton_OnceConfirm, CombinePotionsButton_MaxConfirm, RemoveEffect_Confirm,
          RemoveEffect_Hide)

using engine::as, engine::Ref;
using forge::Item;
using Forge = CraftingForgeUI;
using States = GameManager::ScreenStates;

Ref<Forge> Forge::Instance;

namespace {

// Discoveries are stored under these names, so a renamed key no longer finds what was saved under
// the old one.
constexpr const char* recipesKey = "forge_knownRecipes";
constexpr const char* duplicatesKey = "forge_knownRecipesDuplicates";
constexpr const char* withSteelKey = "forge_knownRecipesWithSteel";
constexpr const char* effectsKey = "crafting_allEffectsValues";

// Each character belongs to the list entry at the same position. "101" with a count of 5 gives
// true, false, true, false, false: entries appended to a list later start as undiscovered, and
// surplus characters are ignored.
std::vector<bool> loadFlags(const char* key, std::size_t count) {
  const std::string text = FileBasedPrefs::GetString(key, "");
  std::vector<bool> flags(count);
  for (std::size_t i = 0; i < std::min(count, text.size()); ++i) flags[i] = text[i] == '1';
  return flags;
}

void saveFlags(const char* key, const std::vector<bool>& flags) {
  std::string text;
  for (const bool flag : flags) text += flag ? '1' : '0';
  FileBasedPrefs::SetString(key, text);
}

// Compares paths instead of references, so another instance of the same effect is found too. An
// effect that isn't listed is logged with the name of the asking method and gives an empty result.
std::optional<std::size_t> indexOfEffect(const Forge& screen, const ItemEffect& effect,
                                         const std::string& asker) {
  for (std::size_t i = 0; i < screen.allEffects.size(); ++i)
    if (screen.allEffects[i]->path == effect.path) return i;
  engine::log::error("Item Effect not found on " + asker + "! (" + effect.path + ")");
  return {};
}

// The inventory screen works for one hero at a time. `giveBack` equips through it without naming a
// hero, so it must be set to the forge's player first, or the gear could go to someone else.
void bindBag(const Forge& screen) {
  GameManager& run = *GameManager::Instance;
  if (const auto hero = run.Player_Mine(screen._playerID)) run.Inventory->SetCharacter(hero);
}

// Clears both the object and the flag, since `isOpen` tests both.
void putAway(QDUI_Controller& window) {
  window.object().setActive(false);
  window.show = false;
}

bool isOpen(const QDUI_Controller& window) { return window.show && window.object().isActive(); }

// Unscaled time keeps the speed the same when the game is slowed or paused. A full stick covers
// the list in half a second: from 0.5, after 0.1 s, it reaches 0.5 + 1 * 2 * 0.1 = 0.7.
void scroll(engine::ScrollView& list, float stick) {
  if (stick == 0) return;
  const engine::Vec2 at = list.value();
  list.value({at.x, std::clamp(at.y + stick * 2 * engine::time::unscaledDelta(), 0.f, 1.f)});
}

}  // namespace

void forge::playOneOf(const Forge::Sounds& clips) {
  if (!clips.empty()) show::menuSound(engine::random().pick(clips));
}

Forge::CraftingForgeUI() = default;

Forge::~CraftingForgeUI() = default;

// The flag lists take their lengths from `allEffects` and the recipe lists, so those must be
// filled before this runs.
void Forge::created() {
  Instance = this;
  for (const auto& window : {UI, removeWarning_UI, combinePotionWarning_UI}) putAway(*window);
  EffectsState_Initialize();
  KnownRecipes_Load();
}

void Forge::Show(int playerID) {
  GameManager& run = *GameManager::Instance;
  run.ChangeState(States::OTHER);
  run.lockGamepadInput(true);
  // Removing first keeps a second `Show` from subscribing `Hide` twice.
  run.OnUseStairs.remove(this, &Forge::Hide);  // the floor may be left without asking this player
  run.OnUseStairs.add(this, &Forge::Hide);
  _playerID = playerID;
  stopWork();
  UI->Show();
  const auto title = UI->object().child("UI/forgeAnvil/title")->get<engine::Label>();
  // Built from the term, not from the text on display, so that the owner's prefix doesn't pile up
  // each time the window opens.
  title->text(display::ownerPrefix(playerID) + title->term.text());
  putAway(*combinePotionWarning_UI);
  UpdateStats();
  focusSlot(true);
  run.ShowGoldAndGems(true);
  show::menuSound(sfx_onShow);
  // Set last: until then `Hide` returns at once and `frame` does nothing, so neither acts on a
  // half-opened window.
  _isActive = true;
}

void Forge::Hide() {
  if (!std::exchange(_isActive, false)) return;  // ChangeState below calls this again
  GameManager& run = *GameManager::Instance;
  run.lockGamepadInput(false);
  stopWork();
  bindBag(*this);
  // Gear that was worn when it was chosen goes back on the hero, other items go into the bag, both
  // without an announcement.
  giveBack(selectedItem_1, selected_wasEquiped_1, false);
  giveBack(selectedItem_2, selected_wasEquiped_2, false);
  for (const auto& window : {removeWarning_UI, combinePotionWarning_UI, UI}) window->Hide();
  if (run.screenState != States::GAME) run.ChangeState(States::GAME);
  if (KeyBinding::Instance->isGamepad()) engine::selection::clear();
  show::menuSound(sfx_onHide);
}

// Only the button waits for the work to end. `Hide` itself doesn't ask, so leaving by the stairs
// closes the forge in the middle of it.
void Forge::Btn_Close() {
  if (!isWorking()) Hide();
}

// Gives the player time to read, so that a press meant for the last item doesn't affect the next.
void Forge::restartReadingTime() { UI->get<WindowLayer>()->restartReadingTime(); }

void Forge::focusSlot(bool first) {
  if (KeyBinding::Instance->isGamepad())
    engine::selection::set((first ? img_item_1 : img_item_2)->object().parent());
}

// --- The slots ---

void Forge::giveBack(Item& slot, bool wear, bool announce) {
  GameManager& run = *GameManager::Instance;
  // The slot is emptied before the item is handed over, so that `inventoryWithSlots` can't count
  // the item twice in the meantime.
  const Item item = std::exchange(slot, {});
  const auto hero = run.Player_Mine(_playerID);
  if (!item || !hero) return;
  // `wear` matters for equipment only; anything else goes into the bag even if it is set.
  if (const auto gear = as<SO_ItemEquip>(item); gear && wear)
    run.Inventory->EquipItem(gear);
  else
    hero->AddItem(item, {}, announce, false);
}

void Forge::SelectForgeItem(bool first) {
  if (isWorking()) return;
  bindBag(*this);
  if (Item& slot = first ? selectedItem_1 : selectedItem_2) {
    const auto gear = as<SO_ItemEquip>(slot);
    // Chosen before `giveBack`, which empties `slot`.
    show::menuSound(gear && gear->sfx_equip ? gear->sfx_equip : slot->sfx_get);
    giveBack(slot, first ? selected_wasEquiped_1 : selected_wasEquiped_2, true);
    // The second item doesn't stay without the first. It goes into the bag even if it was worn
    // before.
    if (first) giveBack(selectedItem_2, false, true);
  } else {
    // The choice arrives later, in `ReturnItem`, which reads this to know the slot.
    tempItem_first = first;
    GameManager::Instance->ShowInventory_SelectItem(true);
  }
  UpdateStats();
}

// Ends a choice begun by `SelectForgeItem`. An empty `item` leaves the slots as they are and only
// redraws the window and returns the focus.
void Forge::ReturnItem(Item item, bool wasEquiped) {
  if (item) {
    Item& slot = tempItem_first ? selectedItem_1 : selectedItem_2;
    giveBack(slot, false, true);
    // The slot gets its own copy; the sounds below still come from the item passed in.
    slot = Character::ItemCopy(item);
    (tempItem_first ? selected_wasEquiped_1 : selected_wasEquiped_2) = wasEquiped;
    GameManager::Instance->ShowInventory(false, KeyBinding::Instance->lastActivePlayer(), false);
    // The same state as in `Show`, because the forge stays open after the inventory closes.
    GameManager::Instance->ChangeState(States::OTHER);
    if (const auto gear = as<SO_ItemEquip>(item); gear && gear->sfx_unequip)
      show::menuSound(gear->sfx_unequip);
    else
      forge::playOneOf(item->sfx_drop);
  }
  UpdateStats();
  focusSlot(tempItem_first);
}

bool Forge::HasAnyItem() {
  return Instance && (Instance->selectedItem_1 || Instance->selectedItem_2);
}

std::vector<Item> Forge::inventoryWithSlots(const Character& hero) {
  std::vector<Item> items = hero.inventory;
  // Another player's hero gets just the bag. For the forge's player, three items in the bag and
  // one in a slot give four.
  if (!Instance || Instance->_playerID != hero.playerID()) return items;
  for (const Item& item : {Instance->selectedItem_1, Instance->selectedItem_2})
    if (item) items.push_back(item);
  return items;
}

// The WindowLayer of each of the three windows handles B.
void Forge::frame() {
  // Presses are dropped while the player still has time to read, while the smith works and while
  // the inventory covers the forge.
  if (!_isActive || !WindowLayer::wasRead() || isWorking() ||
      display::isShown(GameManager::Instance->InventoryGO))
    return;
  // Open dialogs are asked first, so that X and Y answer the dialog and don't also start crafting
  // in the window behind it.
  if (isOpen(*combinePotionWarning_UI)) {
    const InputDataTriggers pressed = combinePotionWarning_UI->get<WindowLayer>()->pressed();
    if (pressed.Btn_Y.triggered())
      combinePotionButton_Max->click();
    else if (pressed.Btn_X.triggered())
      combinePotionButton_Once->click();
  } else if (isOpen(*removeWarning_UI)) {
    if (removeWarning_UI->get<WindowLayer>()->pressed().Btn_Y.triggered())
      removeWarning_Buy->click();
  } else if (UI->get<WindowLayer>()->isInnermost()) {
    const InputData input = KeyBinding::Instance->InputData();
    // A press counts only if the button could be clicked, so the gamepad can't get around a
    // disabled purchase.
    if (input.WasPressed.Btn_X.triggered() && btn_buy_gold->isUsable()) {
      Btn_CreateNewItem(true);
    } else if (input.WasPressed.Btn_Y.triggered() && btn_buy_gems->isUsable()) {
      Btn_CreateNewItem(false);
    } else if (input.WasPressed.Btn_R1.triggered()) {
      CombinePotionWarning_Show();
    }
    scroll(*scroll_effectsLeft, input.movementDirection.y);
    // The left list follows the movement direction from any device, the right one needs a gamepad.
    if (KeyBinding::Instance->isGamepad()) scroll(*scroll_effectsRight, input.rotateDirection.y);
  }
}

void Forge::ShowNotification(const std::string& text) {
  text_notification->text(text);
  // A fade still running from the last message would dim the new one. The text stays full for 2.5
  // s and is gone after 3 s.
  engine::tween::kill(text_notification);
  text_notification->colour.a = 1;
  engine::tween::fade(text_notification, 0, 0.5f).delay(2.5f);
}

// --- Known recipes and effects ---

bool Forge::IsRecipeKnown(int type, int recipeIndex) const {
  // The order must match `recipeType`: type 2 with index 4 reads `knownRecipes_WithSteel[4]`. An
  // unknown type gives false, but an index outside the list throws.
  const std::vector<bool>* lists[] = {&knownRecipes, &knownRecipes_Duplicates,
                                      &knownRecipes_WithSteel};
  return type >= 0 && type < std::ssize(lists) && lists[type]->at(std::size_t(recipeIndex));
}

// An effect missing from `allEffects` counts as undiscovered and logs an error.
bool Forge::EffectState_Get(Ref<ItemEffect> effect) const {
  const auto place = indexOfEffect(*this, *effect, "EffectState_Get");
  return place && allEffects_value[*place];
}

// Changes memory only; `EffectsState_Save` makes it last.
void Forge::EffectState_Set(Ref<ItemEffect> effect, bool value) {
  if (const auto place = indexOfEffect(*this, *effect, "EffectState_Set"))
    allEffects_value[*place] = value;
}

void Forge::EffectsState_Initialize() {
  allEffects_value = loadFlags(effectsKey, allEffects.size());
}

void Forge::EffectsState_Save() { saveFlags(effectsKey, allEffects_value); }

void Forge::KnownRecipes_Load() {
  knownRecipes = loadFlags(recipesKey, customRecipes.size());
  knownRecipes_Duplicates = loadFlags(duplicatesKey, customRecipes_Duplicates.size());
  knownRecipes_WithSteel = loadFlags(withSteelKey, customRecipes_WithSteel.size());
}

void Forge::KnownRecipes_Save() {
  saveFlags(recipesKey, knownRecipes);
  saveFlags(duplicatesKey, knownRecipes_Duplicates);
  saveFlags(withSteelKey, knownRecipes_WithSteel);
}

// Logs the effects among the resources that `allEffects` lacks. Asking for the state of one of
// those finds nothing, so its discovery can't be remembered.
void Forge::DEBUG_CheckEffects() const {
  for (const auto& effect : engine::resources::all<ItemEffect>())
    if (std::ranges::count(allEffects, effect) == 0)
      engine::log::info("> Effect not saved! --[ " + effect->name + " ]-- not included!");
}
