#include "game/dungeon/usables/trader.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "game/camp/people/npc.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/maps/play.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/inventory/chest_slot.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"

COMPONENT(UO_Shop, _itemsHiddenQuality, _onlyTradeItems, _chanceOfRareQuality, _itemsForTrade_all,
          _itemsForTrade_all_Additional, _itemsForTrade_current, itemCountFromPrice,
          defaultItemsPrice, addItemPricePerFloor, itemsCountInterval, initialized, _priceMarkup)
COMPONENT(UO_CrystalShop, template_shopUI, canvasRoot)
COMPONENT(ShopTrigger, ShopButton)

using engine::as, engine::is, engine::Ref;
using Item = Ref<SO_Item>;

namespace {

constexpr int gemsPerMarkup = 50;
constexpr int greatBuilding = 5;

int gemsFor(const Item& item) {
  if (is<SO_ItemWeapon>(item)) return 140;
  if (is<SO_ItemShield>(item)) return 120;
  if (is<SO_ItemBody>(item) || is<SO_ItemHead>(item)) return 100;
  if (is<SO_ItemRing>(item)) return 200;
  if (is<SO_ItemTrash>(item)) return 70;
  return is<SO_ItemUsable>(item) ? 50 : item->gemsPrice;
}

Qualities betterQuality() {
  auto& dice = engine::random();
  if (dice.shareChance(0.04f)) return Qualities::LEGENDARY5;
  if (dice.shareChance(0.12f)) return Qualities::EPIC4;
  return dice.shareChance(0.28f) ? Qualities::RARE3 : Qualities::UNCOMMON2;
}

// Removes most items that are too expensive for this depth, and some that are too cheap.
void prune(UO_Shop::Items& pool, float budget) {
  auto& dice = engine::random();
  for (auto i = std::ssize(pool); i-- > 0;) {
    const auto price = float(pool[std::size_t(i)]->Price());
    if ((price > budget / 5 && dice.shareChance(0.8f)) ||
        (price < budget / 30 && dice.shareChance(0.3f)))
      pool.erase(pool.begin() + i);
  }
}

// Returns the stack for this item, or null if it cannot be stacked or there is none yet.
Ref<SO_ItemUsable> stackOf(const UO_Shop::Items& list, const Item& item) {
  int index = -1;
  if (!is<SO_ItemUsable>(item) || !UO_Shop::TryGetItemFromArray(list, item, index)) return {};
  return as<SO_ItemUsable>(list[std::size_t(index)]);
}

// Adds one piece to the stock, and returns the entry that contains it.
Item stockPiece(UO_Shop& shop, const Item& model) {
  if (const auto stack = stackOf(shop.ItemsForTrade(), model)) {
    ++stack->count;
    return stack;
  }
  const Item ware = Character::ItemCopy(model);
  if (const auto stack = as<SO_ItemUsable>(ware)) stack->count = 1;
  shop.AddItemToShop(ware);
  return ware;
}

}  // namespace

// --- The stock ---

void UO_Shop::Initialize() {
  ctrl = object().getInParents<Controller>();
  npc = object().getInParents<NPC>();
  if (initialized) return;
  defaulRotation = object().forward();
  InitializeShop();
}

void UO_Shop::InitializeShop() {
  Items& pool = _itemsForTrade_all;
  // Players' maps are the same for everybody, so they do not depend on the fortress.
  const bool hasAll = bool(CustomMapManager::Current());
  const bool isGreat = hasAll || FileBasedPrefs::GetInt(keys::bld_trader) >= greatBuilding;
  if (itemCountFromPrice && isGreat) {
    pool = _itemsForTrade_all_Additional;
    defaultItemsPrice += 250;
    addItemPricePerFloor += 25;
  }
  const std::int64_t depth = FileBasedPrefs::GetInt(keys::realDeep);
  const auto budget =
      std::clamp<std::int64_t>(defaultItemsPrice + depth * addItemPricePerFloor, 500, 12000);
  std::erase(pool, nullptr);
  if (itemCountFromPrice) prune(pool, float(budget));
  if (pool.empty()) return;

  const int count = engine::random().range(itemsCountInterval.x, itemsCountInterval.y);
  Items fitting = pool;
  if (!hasAll && FileBasedPrefs::GetInt(keys::bld_jeweler) <= 0)
    std::erase_if(fitting, [](const Item& item) { return is<SO_ItemRing>(item); });
  const auto fillsShelves = [&](const Item& item) {
    if (!itemCountFromPrice) return !stackOf(ItemsForTrade(), item);
    return item->Price() > 0 || is<SO_ItemEquip>(item);
  };
  for (int sum = 0; (itemCountFromPrice ? sum < budget : std::ssize(ItemsForTrade()) < count) &&
                    std::ranges::any_of(fitting, fillsShelves);) {
    const auto drawn = fitting.begin() + engine::random().range(0, int(fitting.size()));
    sum += stockPiece(*this, *drawn)->Price();
    if (is<SO_ItemEquip>(*drawn)) fitting.erase(drawn);
  }
  initialized = true;
}

void UO_Shop::AddItemToShop(Item item) {
  // This also gives the item its effects, even if the quality stays the same.
  if (const auto gear = as<SO_ItemEquip>(item)) {
    const bool isBetter = gear->canBeRare && engine::random().shareChance(_chanceOfRareQuality);
    gear->ChangeQuality(isBetter ? betterQuality() : gear->Quality, true, isBetter);
  }
  offer(item);
}

void UO_Shop::offer(const Item& item) {
  if (!is<SO_ItemUsable>(item)) item->markAsWare();
  if (_itemsHiddenQuality) {
    item->gemsPrice = gemsFor(item);
    item->isHidden = is<SO_ItemEquip>(item);
  }
  _itemsForTrade_current.push_back(item);
}

bool UO_Shop::TryGetItemFromArray(const Items& list, const Item& item, int& index) {
  const auto found = std::ranges::find_if(
      list, [&](const Item& entry) { return entry && entry->Name == item->Name; });
  index = found == list.end() ? -1 : int(found - list.begin());
  return index >= 0;
}

void UO_Shop::AddMarkup(int exceptIndex) {
  for (int i = 0; i < int(_itemsForTrade_current.size()); ++i)
    if (i != exceptIndex) _itemsForTrade_current[std::size_t(i)]->gemsPrice += gemsPerMarkup;
  ++_priceMarkup;
}

void UO_Shop::GetItemFromPlayer(Item item) {
  const auto sold = as<SO_ItemUsable>(item), stack = stackOf(_itemsPlayerSold, item);
  if (stack && !sold->passive)
    stack->count += std::max(sold->count, 1);
  else
    _itemsPlayerSold.push_back(item);
}

// --- In saves ---

std::vector<std::string> UO_Shop::GetInventory() const {
  std::vector<std::string> strings;
  for (const Item& item : _itemsForTrade_current) {
    const auto stack = as<SO_ItemUsable>(item);
    strings.push_back(is<SO_ItemEquip>(item) ? ChestItemSlot::saveStringOf(item)
                      : stack ? item->savingObjectPath + ":" + std::to_string(stack->count)
                              : item->savingObjectPath);
  }
  return strings;
}

void UO_Shop::SetInventory(const std::vector<std::string>& strings) {
  _itemsForTrade_current.clear();
  for (const std::string& text : strings) {
    const std::size_t colon = text.find(':');
    const Item model = DungeonSaving::ResourcesLoad_Item(text.substr(0, colon));
    if (!model) continue;
    // Older saves only contain the names of equipment.
    if (is<SO_ItemEquip>(model) && colon != text.npos) {
      if (const Item ware = ChestItemSlot::LoadItemFromSaveString(text)) offer(ware);
      continue;
    }
    const int count =
        colon == text.npos ? 1 : engine::texts::wholeNumber(text.substr(colon + 1)).value_or(1);
    const int most = is<SO_ItemUsable>(model) ? 9999 : 99;  // limits for damaged saves
    for (int i = 0; i < std::min(count, most); ++i) stockPiece(*this, model);
  }
  initialized = true;
}

void UO_Shop::SetMarkup(int markup) {
  _priceMarkup = std::clamp(markup, 0, 9999);
  for (const Item& item : _itemsForTrade_current) item->gemsPrice += _priceMarkup * gemsPerMarkup;
}

// --- Serving ---

bool UO_Shop::Condition(Ref<Creature>) { return npc && npc->faction == c::Factions::Human; }

void UO_Shop::OnUse() {
  GameManager& run = *GameManager::Instance;
  if (UO) UO->OverlapTarget();
  if (run.location == Locations::_shop && npc && npc->HP_persent() < 100) {
    constexpr engine::Colour red{1, 0, 0, 1};
    const std::string term = "UI/Words/Unavailable";
    const engine::Vec2 at = object().position();
    show::answer(at, engine::texts::translate(term), red);
    return show::textForPeers(at, term, red);
  }
  if (const auto hero = as<Character>(target()); hero && KeyBinding::isSplitScreen())
    run.Inventory->SetCharacter(hero);
  run.DisplaySell(this, _onlyTradeItems);
}

void UO_CrystalShop::OnUse() {
  GameManager& run = *GameManager::Instance;
  if (UO) UO->OverlapTarget();
  if (!canvasRoot) canvasRoot = run.canvas_menu;
  if (!is<Character>(target())) return;
  if (!shopObject) {
    shopObject = engine::spawn(template_shopUI, canvasRoot);
    if (canvasRoot) shopObject->siblingIndex(canvasRoot->siblingIndex() + 1);
    shopObject->get<engine::RectTransform>()->anchorMax = {0.92f, 0.9f};
  }
  shopObject->setActive(false);  // so that it opens again
  shopObject->setActive(true);
  if (const auto layer = shopObject->get<WindowLayer>())
    engine::selection::set(layer->firstSelected);
  run.SetCrystalShop(shopObject);
  run.ShowGoldAndGems(true);
  run.ChangeState(GameManager::ScreenStates::OTHER);
}

void ShopTrigger::triggerStayed(engine::Collider& other) {
  if (other.object().tag != "Player") return;
  hasCustomer_ = true;
  display::show(ShopButton, true);
  if (const auto trader = object().getInParents<Controller>())
    trader->Rotate(engine::Vec2(other.object().position() - trader->object().position()));
}

// Not in `triggerStayed`, which would miss presses: not every frame has a physics step.
void ShopTrigger::frame() {
  if (hasCustomer_ && GameManager::isInGame() && KeyBinding::menusUseGamepad() &&
      KeyBinding::Instance->InputData().WasPressed.Btn_Y.triggered())
    GameManager::Instance->DisplaySell({}, false);
}

void ShopTrigger::triggerLeft(engine::Collider& other) {
  if (other.object().tag != "Player") return;
  hasCustomer_ = false;
  display::show(ShopButton, false);
}
