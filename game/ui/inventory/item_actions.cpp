// InventoryManager: using, dropping, destroying and locking items.
#include "engine/animation/tween.h"
#include "engine/core/random.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/purse.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/potions.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/kit/display.h"
#include "game/ui/rows/inventory_slot.h"
#include "game/ui/settings/settings_manager.h"

using engine::as, engine::is;
using Item = engine::Ref<SO_Item>;

namespace {

// Returns the offset to a random free place, or zero in a dead end, where the item stays.
engine::Vec2 freeDirection(engine::Vec2 from, float distance) {
  auto& random = engine::random();
  for (int tries = 0; tries < 10; ++tries) {
    // The length varies along with the angle: a `distance` of 1 gives 0.7 to 1.1.
    const engine::Vec2 way =
        engine::Vec2::fromAngle(random.range(0.f, 360.f)) * (random.range(0.7f, 1.1f) * distance);
    if (!GameManager::Instance->ObstacleToTarget(from, from + way, 0.15f)) return way;
  }
  return {};
}

// Both ends are possible rewards, as DestroyThis() draws from the inclusive range.
struct Reward {
  int low = 0, high = 0;  // coins
};

Reward rewardFor(const Item& item) {
  // About a tenth to three tenths of the worth, and a fifth of that for gear. A worth of 100 gives
  // 10 to 29 coins, or 2 to 5 for gear. At a worth of 3, both divisions truncate to 0, and max()
  // keeps `high` from becoming -1.
  const double worth = double(InventoryManager::GetLandfillBonus() * float(item->PriceSell()));
  const int share = is<SO_ItemEquip>(item) ? 5 : 1;
  const int low = int(worth / 10) / share, above = int(worth * 3 / 10) / share;
  return {low, std::max(low, above - 1)};
}

// Rounds each item separately, as DestroyThis() does, so that the announced range matches what
// destroying them one by one can pay.
Reward rewardFor(const std::vector<Item>& items) {
  Reward sum;
  for (const Item& item : items) {
    const auto [low, high] = rewardFor(item);
    sum.low += low;
    sum.high += high;
  }
  return sum;
}

// Items that are neither gear nor trash, such as consumables, have no quality to compare here and
// count as plain.
bool isPlain(const Item& item) {
  if (const auto gear = as<SO_ItemEquip>(item)) return gear->Quality == Qualities::COMMON1;
  const auto trash = as<SO_ItemTrash>(item);
  return !trash || trash->Quality == Qualities::COMMON1;
}

// The model itself is included only if it is carried, plain and unlocked, so the result can be
// empty. Entries are compared by name, and a stack is one entry.
std::vector<Item> itemsLike(const Character& hero, const Item& model) {
  std::vector<Item> like;
  for (const Item& item : hero.inventory)
    if (item && model && item->Name == model->Name && isPlain(item) && !item->isLocked)
      like.push_back(item);
  return like;
}

void shake(const engine::Ref<engine::Image>& icon, float strength, float seconds) {
  engine::tween::kill(&icon->object(), true);
  engine::tween::shakePosition(&icon->object(), strength, seconds);
}

}  // namespace

// --- Using ---

bool InventoryManager::canUse(const SO_ItemUsable& item) const {
  // Portals work only in generated dungeons, and not in a boss arena. The hero must be set, since
  // `alive` is read without a check.
  const GameManager& run = *GameManager::Instance;
  const bool isPortal = item.effect && item.effect->buffType == BuffTypes::OpenPortal;
  if (isPortal && (run.BossArena || run.locationType != LocationTypes::generatedDungeon))
    return false;
  return !item.passive && character->alive;
}

void InventoryManager::UseItem() {
  dealOnce([this] { useSelected(); });
}

void InventoryManager::useSelected() {
  // Worn items have a negative index, for which carriedAt() returns nothing, so only a carried
  // consumable gets further.
  const auto item = as<SO_ItemUsable>(carriedAt(selectedIndex));
  if (!item || !canUse(*item)) return;
  Character& hero = *character;
  pulse(selectedIndex, 0.3f);
  useUp(hero, item);
  redraw();
  UpdateStats();
  UpdateSort();
  if (const auto input = Creature::PIM()) input->UpdateBuffsList(playerID());
  hero.UsableFoundNeighbour();
  hero.refreshQuickSlots();
}

void InventoryManager::SetUsableSlotButton(int index) {
  const auto item = as<SO_ItemUsable>(carriedAt(selectedIndex));
  if (!item || item->passive || !item->canAddInQuickSlots) return;
  auto& slots = character->usables;
  // `usablesSize` can be smaller than the list, and then the slots beyond it are refused.
  if (index < 0 || index >= std::min(character->usablesSize, int(slots.size()))) return;
  // Must be read before replace() empties the slot. An item sits in one quick slot at most: if it
  // is in slot 1, choosing 2 moves it there, and choosing 2 again takes it out.
  const bool wasThere = slots[std::size_t(index)] == item;
  std::ranges::replace(slots, item, engine::Ref<SO_ItemUsable>());
  if (!wasThere) slots[std::size_t(index)] = item;
  curUsableIndex = KeyBinding::Instance && KeyBinding::Instance->isGamepad() ? index : -1;
  show::menuSound(SelectItemSound);
  if (isOpen()) drawQuickSlots(item);
  character->refreshQuickSlots();
}

// --- Dropping ---

void InventoryManager::DropItemButton() {
  if (!butDrop->isUsable()) return;
  dealOnce([this] {
    if (selectedIndex >= 0) pulse(selectedIndex, 0.3f);
    Drop(GetItem(), 1);
  });
}

void InventoryManager::Drop(Item item, float dropDistanceModifier) {
  if (!item || !character) return;
  if (Fading::isLeaving()) return;  // the floor is already saved, without this item
  Character& hero = *character;
  // For the shield, the lock check and the search for its place go on with the object in the
  // off-hand slot.
  if (item == Item(hero.Shield)) item = worn::at(hero, worn::OffHand);
  if (item->isLocked) return LockIconPlayAnim();
  // Only one piece of a stack is dropped, as a copy with an ID of its own; other items are dropped
  // themselves.
  const auto stack = as<SO_ItemUsable>(item);
  const auto piece = stack ? SO_ItemUsable::Copy(stack) : stack;
  if (piece) {
    piece->count = 1;
    piece->uniqueID = 0;  // otherwise, picking it up could take another player's
    piece->CreateUniqueID();
  }
  // Created before anything is taken from the hero, so that a failure here costs no item.
  const auto drop = (piece ? Item(piece) : item)->CreateDrop(hero.object().position(), false);
  if (!drop) return;

  // A worn item leaves its place, while a carried one goes down by one piece and passes its
  // fortress mark on to the drop. This has to be finished before DropFunction(), which may share
  // the drop with other players.
  const auto place = worn::placeOf(hero, item);
  if (place)
    worn::remove(hero, *place);
  else
    drop->get<ItemDrop>()->item->wasCreatedInFortress =
        carried::putDown(hero, item, 1)->wasCreatedInFortress;
  DropFunction(drop, dropDistanceModifier);
  if (place) return refreshAfterGearChange();
  if (const auto input = Creature::PIM()) input->UpdateBuffsList(playerID());
}

// For items that the hero doesn't have: nothing is taken from the bag, and no lock is checked.
void InventoryManager::DropNotInventory(engine::Ref<SO_Item> item) {
  if (const auto drop = item->CreateDrop(character->object().position(), false))
    DropFunction(drop, 0.2f);
}

void InventoryManager::DropFunction(engine::Ref<engine::SceneObject> drop,
                                    float dropDistanceModifier) {
  Character& hero = *character;
  const engine::Vec2 from = hero.object().position(),
                     way = freeDirection(from, dropDistanceModifier);
  if (way != engine::Vec2{}) drop->position(from + way);
  drop->get<ItemDrop>()->isPlayerDrop = true;  // must be set before it is shared with other players
  if (Controller::IsConnected()) {
    drop = ItemDrop::Share(drop, drop->position());
    DungeonSaving::noteExchange();  // another player may have the item before this game crashes
  }
  // Fetched only now, because sharing may have replaced `drop` with another object.
  const auto thrown = drop->get<ItemDrop>();
  thrown->customDir = way;
  thrown->Init(dropDistanceModifier);

  hero.EquipCheckDefaults();
  if (isOpen()) redraw();
  UpdateStats();
  UpdateSort();
  if (const auto player = engine::as<PlayerController>(hero.ctrl)) player->LoadDefault(false);
}

// --- Destroying ---

float InventoryManager::GetLandfillBonus() {
  constexpr float byLevel[] = {1, 1.03f, 1.06f, 1.1f, 1.15f, 1.2f};
  // A negative level becomes a huge number through the cast, so it gets the factor 1, like levels
  // above 5.
  const auto level = std::size_t(FileBasedPrefs::GetInt(keys::bld_landfill, 0));
  return level < std::size(byLevel) ? byLevel[level] : 1;
}

// `count` is set even if the result is false: 1 for a worn or modified item, 0 for a passive
// consumable, otherwise the number of unlocked entries like it.
bool InventoryManager::CanDestroyOrSellALL(const Item& item, int& count) {
  count = 1;
  if (selectedIndex < 0 || !isPlain(item)) return false;
  InventoryNormalize();
  const auto usable = as<SO_ItemUsable>(item);
  count = usable && usable->passive ? 0 : int(itemsLike(*character, item).size());
  return count > 1;
}

std::vector<Item> InventoryManager::GetItemsALL() { return itemsLike(*character, GetItem()); }

void InventoryManager::DestroyWarningButton() { askToDestroy(false); }

void InventoryManager::DestroyALL_WarningButton() { askToDestroy(true); }

void InventoryManager::askToDestroy(bool all) {
  using engine::texts::format, engine::texts::translate;
  if (!butDestroy->isUsable() || !GetItem()) return;
  // Kept in a member because the answer comes later: destroySelected() reads it. It must be set
  // before the shortcut below, which confirms at once.
  destroyAll = all;
  if (SettingsManager::main_destrWithoutWarn()) return DestroyWarningConfirm();
  const auto like = GetItemsALL();
  const auto [low, high] = all ? rewardFor(like) : rewardFor(GetItem());
  const std::string question =
      all ? format(translate("UI/Warning/DestroyItemAll"), {low, high, int(like.size())})
          : format(translate("UI/Warning/DestroyItem"), {low, high});
  txt_destroyWarning->text(question + " " + translate("UI/Words/forCoins"));
  DestroyWarning->setActive(true);
}

void InventoryManager::DestroyWarningConfirm() {
  dealOnce([this] { destroySelected(); });
}

void InventoryManager::destroySelected() {
  const Item selected = GetItem();
  if (!butDestroy->isUsable() || !selected) return;
  const auto& carried = character->inventory;
  // GetItemsALL() returns a list of its own, so DestroyThis() can erase from the bag during the
  // loop. Positions are looked up each time, since they shift with each removal.
  if (destroyAll)
    for (const Item& item : GetItemsALL())
      DestroyThis(item, int(std::ranges::find(carried, item) - carried.begin()));
  else
    DestroyThis(selected, selectedIndex);
  // If a single item is locked, DestroyThis() has refused it with a sound of its own.
  if (destroyAll || !selected->isLocked) show::menuSound(SellSound);
  refreshAfterGearChange();
}

void InventoryManager::DestroyWarningCancel() {
  DestroyWarning->setActive(false);
  RedrawDetails();
}

void InventoryManager::DestroyThis(Item item, int index) {
  if (!item || !character) return;
  if (item->isLocked) return LockIconPlayAnim();
  const auto [low, high] = rewardFor(item);
  purse::earn(engine::random().rangeInclusive(low, high), item->PriceSell());
  // Only the sign of `index` matters for carried items: they are found by identity, and a stack
  // goes as a whole. A negative index names the worn place to clear.
  if (index < 0)
    worn::remove(*character, index);
  else
    std::erase(character->inventory, item);
  UpdateStats();
  UpdateSort();
  pulseCoins();
}

void InventoryManager::QuickDestroy(Item item, int index) {
  // Consumables and unique items are ignored without any sign; a locked item gets as far as
  // DestroyThis(), which shakes the lock.
  if (!item || is<SO_ItemUsable>(item) || item->unique) return;
  DestroyThis(item, index);
  refreshAfterGearChange();
  if (!item->isLocked) show::menuSound(SellSound);
}

// --- Locking ---

void InventoryManager::Btn_LockItem() {
  // Worn items can't be locked or unlocked here, as carriedAt() finds nothing for them.
  const Item item = carriedAt(selectedIndex);
  if (!item) return;
  item->isLocked = !item->isLocked;
  redraw();
  shake(butLock_Icon, 5, 0.3f);
  show::menuSound(item->isLocked ? ItemLockSound : ItemUnlockSound);
}

void InventoryManager::UpdateLockIcon(bool active) {
  // A red flash from LockIconPlayAnim() may still be running and would overwrite the colour set
  // here.
  engine::tween::kill(butLock_Icon);
  butLock_Icon->colour = active ? lockIconColor_def : lockIconColor_disabled;
}

void InventoryManager::LockIconPlayAnim() {
  show::menuSound(CantDestroySound);
  if (!isOpen()) return;
  // Ends an earlier flash and resets the colour, so that repeated refusals start from the normal
  // colour instead of a half red one.
  UpdateLockIcon(true);
  engine::tween::colour(butLock_Icon, {1, 0, 0, 1}, 0.2f).loops(2, true);
  shake(butLock_Icon, 8, 0.4f);
}
