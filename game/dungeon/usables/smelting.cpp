/*
 * Turns an item from a hero's bag into another one after a time, moving through the states Empty,
 * Cooking and Ready. `OnUse` opens the bag if the station is empty, and `HandleInventorySelection`
 * starts the work or returns what has no recipe. A routine ends the cooking, and then a use or a
 * hit on the container drops the result. `_activeRecipe` and `_pendingOutputCount` describe the
 * contents; `clear` resets both, so methods that need them read them first. Taking the stairs
 * moves the contents to a bag, and saves keep both values with the state.
 */
#include "game/dungeon/usables/smelting.h"

#include <fmt/format.h>

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/split.h"
#include "engine/storage/whole_number.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/settings/settings_manager.h"

RECORD(UO_ItemSmelting::SmeltingRecipe, inputItem, outputItem, secretRecipe, spriteRaw,
       spriteCooked, cookTime, sfxOnReady)
COMPONENT(UO_ItemSmelting, _recipes, _productRenderer, _container, _containerCollider,
          _bindContainerOnHitEvent, _makeContainerSafe, _containerHpSafeValue, _stripContainerLoot,
          _fxCooking, _fxReady, _sfxCookingStart, _chanceStartReady, _startReadyRecipeIndex, _state,
          _activeRecipe, _pendingOutputCount)

using engine::as, engine::Ref;
using Item = Ref<SO_Item>;

// --- Recipes ---

int UO_ItemSmelting::FindRecipe(const Item& item) const {
  if (item && item->isLent()) return -1;
  const auto fits = [&](const SmeltingRecipe& recipe) {
    return item && recipe.inputItem && recipe.outputItem && recipe.inputItem->Name == item->Name;
  };
  // Names are compared, not objects, so a copy in a bag fits too. If several recipes fit, the
  // first wins; one without an output is skipped.
  const auto found = std::ranges::find_if(_recipes, fits);
  return found == _recipes.end() ? -1 : int(found - _recipes.begin());
}

bool UO_ItemSmelting::ShouldHighlightItem(const Item& item) const {
  const int recipe = FindRecipe(item);
  // A secret recipe still works when tried; it is just not pointed out.
  return recipe >= 0 && !_recipes[std::size_t(recipe)].secretRecipe;
}

const UO_ItemSmelting::SmeltingRecipe* UO_ItemSmelting::activeRecipe() const {
  // An index of -1 becomes a huge unsigned number, so one comparison rejects it along with those
  // past the end.
  const auto index = std::size_t(_activeRecipe);
  return index < _recipes.size() && _recipes[index].outputItem ? &_recipes[index] : nullptr;
}

// --- The place ---

void UO_ItemSmelting::Initialize() {
  if (!_productRenderer)
    _productRenderer =
        object().getInChildren<engine::Sprite>(engine::SceneObject::Inactive::Include);
  if (!_container) _container = get<Container>();
  if (_container && !_containerCollider) _containerCollider = _container->get<engine::Collider>();
  prepareContainer();
  if (const auto run = GameManager::Instance) {
    // Removing first keeps a repeated `Initialize` from registering the method twice.
    run->OnUseStairs.remove(this, &UO_ItemSmelting::returnContents);
    run->OnUseStairs.add(this, &UO_ItemSmelting::returnContents);
  }
  if (_state == SmeltingState::Ready && activeRecipe()) return SetReadyVisual();
  // Cooking starts over with the full time, as the time already spent is not stored.
  if (_state == SmeltingState::Cooking && activeRecipe()) return cook();
  clear();
  // Set after `clear`, which resets it. The count stays 0, so `DropReadyProduct` gives one piece,
  // while `content` reports nothing.
  _activeRecipe = _startReadyRecipeIndex;
  if (activeRecipe() && engine::random().shareChance(_chanceStartReady))
    SetReadyVisual();
  else
    _activeRecipe = -1;
}

void UO_ItemSmelting::prepareContainer() {
  if (!_container) return;
  Container& box = *_container;
  // Containers that already have health keep it, and their loot as well.
  if (_makeContainerSafe && box.hp <= 0) {  // a map's author may have given it health
    box.dropItemsOnDestroy = false;
    box.hp = _containerHpSafeValue;
    if (_stripContainerLoot) {
      box.coinsDrop.clear();
      box.itemsList.clear();
      box.minCoins = box.minDropItems = box.maxCoins = box.maxTrashDrop = box.maxOtherDrop =
          box.maxSumDrop = 0;
    }
  }
  if (!_bindContainerOnHitEvent) return;
  box.EventOnHit.remove(this, &UO_ItemSmelting::OnContainerHit);
  box.EventOnHit.add(this, &UO_ItemSmelting::OnContainerHit);
}

void UO_ItemSmelting::clear() {
  _state = SmeltingState::Empty;
  _activeRecipe = -1;
  _pendingOutputCount = 0;
  // Without this, a running routine would call `SetReadyVisual` with no recipe left.
  stop(_cookRoutine);
  if (_productRenderer) _productRenderer->setEnabled(false);
  SetContainerActive(false);
  SetFxActive(_fxCooking, false);
  SetFxActive(_fxReady, false);
}

void UO_ItemSmelting::SetContainerActive(bool active) {
  // Only a ready product can be hit, as the container is switched on just for that state.
  if (_container) _container->setEnabled(active);
  if (_containerCollider) _containerCollider->setEnabled(active);
}

void UO_ItemSmelting::SetFxActive(const Ref<engine::SceneObject>& effect, bool active) {
  // The setting only holds back switching on, so a running effect can still be ended after the
  // setting changes.
  if (!active || SettingsManager::vid_otherEffects()) display::show(effect, active);
}

// --- Putting something in ---

void UO_ItemSmelting::OnUse() {
  if (UO) UO->OverlapTarget();
  if (_state == SmeltingState::Ready) return DropReadyProduct();
  const auto hero = as<Character>(target());
  if (_state != SmeltingState::Empty || !hero) return;
  GameManager& run = *GameManager::Instance;
  InventoryManager& bag = *run.Inventory;
  bag.activeItemSmeltingObject = this;
  bag.sell = bag.onlyTrade = false;
  bag.CurrentState = InventoryManager::InventoryStates::smelting;
  run.ShowInventory(true, hero->playerID(), false);
  RefreshSmeltingInventoryUI();
}

void UO_ItemSmelting::RefreshSmeltingInventoryUI() {
  InventoryManager& bag = *GameManager::Instance->Inventory;
  bag.activeItemSmeltingObject = this;
  bag.CurrentState = InventoryManager::InventoryStates::smelting;
  if (!bag.character || bag.character->inventory.empty()) return;
  const auto& items = bag.character->inventory;
  const bool isValid = bag.selectedIndex >= 0 && bag.selectedIndex < std::ssize(items);
  // If the selection no longer fits the bag, the first slot is taken. It exists, because an empty
  // bag was ruled out above.
  const int index = isValid ? bag.selectedIndex : 0;
  bag.DisplayInventory(items, items[std::size_t(index)]);
  bag.OnSlotDown(index);
}

void UO_ItemSmelting::HandleInventorySelection(Ref<Character> hero, int inventoryIndex, int count) {
  if (!hero || inventoryIndex < 0 || inventoryIndex >= std::ssize(hero->inventory) ||
      _state != SmeltingState::Empty || count < 1)
    return;
  const Item item = hero->inventory[std::size_t(inventoryIndex)];
  if (!item) return;
  // Asking for 5 from a stack of 3 gives 3. The inner limit keeps the range valid even if `pieces`
  // returns 0.
  const int units = std::clamp(count, 1, std::max(carried::pieces(item), 1));
  // The item leaves the bag before a recipe is looked up. `units` is also the number of results: 3
  // pieces in give 3 out after one `cookTime`.
  const Item given = carried::putDown(*hero, item, units);
  if (const int recipe = FindRecipe(item); recipe >= 0) {
    _activeRecipe = recipe;
    _pendingOutputCount = units;
    show::sound(object().position(), _sfxCookingStart);
    return cook();
  }
  for (int i = 0; i < units; ++i) SpawnDrop(given);  // returns the rest
}

// --- The work ---

void UO_ItemSmelting::cook() {
  // Callers make sure that there is a recipe, since it is used unchecked.
  const SmeltingRecipe& recipe = *activeRecipe();
  _state = SmeltingState::Cooking;
  SetContainerActive(false);
  SetFxActive(_fxReady, false);
  _productRenderer->setEnabled(true);
  _productRenderer->picture = recipe.spriteRaw ? recipe.spriteRaw : recipe.spriteCooked;
  SetFxActive(_fxCooking, true);
  stop(_cookRoutine);
  _cookRoutine = start(CookRoutine(recipe.cookTime));
}

engine::Routine UO_ItemSmelting::CookRoutine(float seconds) {
  if (seconds > 0) co_await engine::seconds(seconds);
  SetReadyVisual();
  show::sound(object().position(), activeRecipe()->sfxOnReady);
}

void UO_ItemSmelting::SetReadyVisual() {
  const SmeltingRecipe& recipe = *activeRecipe();
  _state = SmeltingState::Ready;
  SetFxActive(_fxCooking, false);
  _productRenderer->setEnabled(true);
  _productRenderer->picture = recipe.spriteCooked ? recipe.spriteCooked : recipe.spriteRaw;
  SetContainerActive(true);
  SetFxActive(_fxReady, false);  // restarts the effect
  SetFxActive(_fxReady, true);
}

// --- Taking the result ---

void UO_ItemSmelting::DropReadyProduct() {
  const SmeltingRecipe* recipe = activeRecipe();
  if (!recipe) return;
  const Item product = recipe->outputItem;
  const int count = std::max(_pendingOutputCount, 1);
  // The product and count are taken before this resets them. The station is empty before the first
  // drop appears, so a further hit can't give the product twice.
  clear();
  for (int i = 0; i < count; ++i) SpawnDrop(product);
}

void UO_ItemSmelting::OnContainerHit() {
  if (_state == SmeltingState::Ready) DropReadyProduct();
}

// Drops the item beside the hero who uses the station. Behind the station, it could lie out of
// reach.
void UO_ItemSmelting::SpawnDrop(const Item& item) {
  constexpr float reach = 2;
  const auto user = target();
  engine::Vec2 place = this->object().position();
  if (user && distance(place, engine::Vec2(user->object().position())) < reach)
    place = user->object().position();
  const auto object = item->CreateDrop(place, true);
  const auto drop = object ? object->get<ItemDrop>() : nullptr;
  if (!drop) return;
  drop->manualInstance = drop->isPlayerDrop = true;
  // Each call stands for one piece. With a stack's own count left in, 3 calls for a stack of 3
  // would give 9.
  if (const auto stack = as<SO_ItemUsable>(drop->item)) stack->count = 1;
  drop->DefInit(true);
}

std::vector<Item> UO_ItemSmelting::content() const {
  const SmeltingRecipe* recipe = activeRecipe();
  // The state isn't asked, so something that is still cooking counts as done. A count of 0, as for
  // a product that was there from the start, gives nothing.
  if (!recipe || _pendingOutputCount == 0) return {};
  // Three pieces of a usable item become one stack of 3; three of another kind become 3 items.
  std::vector<Item> things{Character::ItemCopy(recipe->outputItem)};
  if (const auto stack = as<SO_ItemUsable>(things[0]))
    stack->count = _pendingOutputCount;
  else
    while (std::ssize(things) < _pendingOutputCount)
      things.push_back(Character::ItemCopy(recipe->outputItem));
  return things;
}

void UO_ItemSmelting::returnContents() {
  const auto hero = GameManager::localHero();  // any hero will do, as both bags are sold together
  const std::vector<Item> things = content();
  if (!hero || things.empty()) return;
  // The copies are already made, so this can't lose them. Without a hero, the station keeps its
  // contents.
  clear();
  for (const Item& thing : things)
    if (carried::roomFor(*hero, thing) >= carried::pieces(thing))
      hero->AddItem(thing, {}, false, false);
    else  // even if the bag is full, because a drop would be left behind
      hero->inventory.push_back(thing);
}

// --- In saves ---

std::string UO_ItemSmelting::savedState() const {
  return fmt::format("{}:{}:{}", int(_state), _activeRecipe, _pendingOutputCount);
}

void UO_ItemSmelting::restoreState(const std::string& text) {
  const auto parts = engine::texts::split(text, ':');
  if (parts.size() != 3) return;
  _chanceStartReady = 0;  // a meal that was here at the start is only there once
  _state = SmeltingState(std::clamp(engine::texts::wholeNumber(parts[0]).value_or(0), 0, 2));
  _activeRecipe = engine::texts::wholeNumber(parts[1]).value_or(-1);
  // Values are limited, not refused: a count of 250 becomes 99, and an unreadable recipe becomes
  // -1. `Initialize` checks the recipe and sets up the pictures and the routine.
  _pendingOutputCount = std::clamp(engine::texts::wholeNumber(parts[2]).value_or(0), 0, 99);
}
