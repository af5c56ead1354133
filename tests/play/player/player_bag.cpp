// Player: with a mouse, veterans equip better items, sell the others and buy potions.
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/talk.h"
#include "game/dungeon/usables/trader.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/prices.h"
#include "tests/play/player/player.h"
#include "tests/visitor.h"

using engine::as, engine::is, engine::Ref;
using Item = Ref<SO_Item>;

namespace {

constexpr int mostClicks = 80, potionsWanted = 3;
constexpr const char* potion = "healthPotion";

// 0: would not be equipped.
float worth(const Character& hero, const Item& item) {
  // Nothing counts as 0, so a find only needs a positive worth to beat an empty slot.
  if (!item || item->isCursed) return 0;
  // A two-handed weapon is worth 0 while he carries a shield, so he never swaps the shield for it.
  if (const auto weapon = as<SO_ItemWeapon>(item))
    return weapon->characterClass == hero.charClass &&
                   (weapon->gripType != WeaponGrip::TwoHanded || !hero.Shield)
               ? weapon->MiddleDamage() + weapon->MiddleDamageSecondary()
               : 0;
  if (const auto head = as<SO_ItemHead>(item)) return float(head->Armor + head->Armor_alt);
  if (const auto body = as<SO_ItemBody>(item)) return float(body->Armor + body->Armor_alt);
  const auto shield = as<SO_ItemShield>(item);
  return shield && shield->characterClass == hero.charClass ? shield->Armor : 0;
}

int indexOf(const std::vector<Item>& list, const auto& test) {
  const auto found = std::ranges::find_if(list, test);
  return found == list.end() ? -1 : int(found - list.begin());
}

bool lacksPotions(const Character& hero) {
  int count = 0;
  // Counts pieces, not cells: stacks of 2 and 1 make 3, which is enough.
  for (const Item& item : hero.inventory) count += item->Name == potion ? carried::pieces(item) : 0;
  return count < potionsWanted && hero.IsInventoryHasPlace();
}

// Returns the item's cell if it isn't selected yet, otherwise the button.
std::string toWorkOn(const InventoryManager& bag, int index, const char* button) {
  // Each use of an item takes two clicks. For index 4, the first returns "cell4", and once that is
  // selected, the next returns the button.
  return bag.selectedIndex == index && bag.lastItem ? button : "cell" + std::to_string(index);
}

}  // namespace

// Only strictly better items count, so two equal ones are not swapped back and forth. Skipping
// triedOn_ keeps an item that can't be put on from being chosen forever.
int Player::betterFind() const {
  return indexOf(hero_->inventory, [&](const Item& item) {
    return worth(*hero_, item) > worth(*hero_, wornLike(*hero_, item)) &&
           !triedOn_.contains(item->uniqueID);
  });
}

bool Player::openBag() {
  if (!style.hasTactics || !hands_.haveMouse() || !foes_.empty() || betterFind() < 0) return false;
  doing_ = "opening his bag";
  hands_.letGo();
  // Once the inventory is on the screen, workInBag() takes over, since play() asks it first.
  if (frames_ % 12 == 0) hands_.tapKey("Tab");
  return true;
}

bool Player::visitTrader() {
  if (!style.hasTactics || !hands_.haveMouse()) return false;
  // The use key skips the typewriter effect, and selects the first answer, which opens the shop.
  for (const Ref<UO_Dialogue>& talk : engine::findAll<UO_Dialogue>()) {
    // workInBag() sets visited_ when a shop is open, so after the first shop he talks to no trader
    // again.
    if (visited_ || !talk->npc || talk->npc->Type != NPC::NPC_Type::Trader) continue;
    walkTo(talk->object().position(), "talking to the trader");
    if (talk->target() == hero_ && frames_ % 12 == 0) hands_.tap(Hands::Deed::Use);
    return true;
  }
  for (const Ref<UO_Shop>& shop : engine::findAll<UO_Shop>()) {
    // Without the check for visited_, he would return to the same shop as soon as he had closed
    // it.
    if (shop->_onlyTradeItems || shop == visited_) continue;
    walkTo(shop->object().position(), "going to the trader");
    if (shop->target() == hero_ && frames_ % 12 == 0) hands_.tap(Hands::Deed::Use);
    return true;
  }
  return false;
}

// Returns the name of the control to click next.
std::string Player::nextInBag() {
  const InventoryManager& bag = *GameManager::Instance->Inventory;
  // Ends a visit in which the clicks lead nowhere. The count starts again when the bag is closed.
  if (++clicks_ > mostClicks) return "closeBag";
  // This is the last stage of a visit: he equips, then sells, then switches to the trader's items
  // and buys potions one by one until he has enough or can't pay.
  if (bag.showsTradersItems()) {
    const int ware = indexOf(bag.shownItems(), [&](const Item& item) {
      return item->Name == potion && priceOf(bag, *item).canBePaid();
    });
    return ware >= 0 && lacksPotions(*hero_) ? toWorkOn(bag, ware, "butSell") : "closeBag";
  }
  if (const int find = betterFind(); find >= 0) {
    const std::string control = toWorkOn(bag, find, "butEquip");
    constexpr int patience = 20;  // the item may be below the visible part
    // Marked before the click, so a failed attempt isn't repeated. From the 21st click on, even an
    // item that was never selected is given up, and betterFind() moves on to the next.
    if (control == "butEquip" || clicks_ > patience)
      triedOn_.insert(hero_->inventory[std::size_t(find)]->uniqueID);
    return control;
  }
  if (!bag.sell) return "closeBag";
  // By now nothing better is left to put on, so whatever isn't usable and has a price can go.
  const int spare = indexOf(hero_->inventory, [](const Item& item) {
    return !is<SO_ItemUsable>(item) && item->PriceSell() > 0;
  });
  return spare >= 0 ? toWorkOn(bag, spare, "butSell") : "tradeTab";
}

bool Player::workInBag() {
  const auto run = GameManager::Instance;
  // hero_ must be tested first: it is empty when there is no GameManager, and then run can't be
  // used.
  if (!hero_ || !hands_.haveMouse() || run->screenState != GameManager::ScreenStates::INVENTORY ||
      run->Inventory->character != hero_) {
    clicks_ = 0;
    return false;
  }
  doing_ = "looking into his bag";
  hands_.letGo();
  // Noted before any click, so that visitTrader() leaves this shop alone however the visit ends.
  if (run->Inventory->sell) visited_ = run->Inventory->activeShopObject;
  // Must come before nextInBag(), which counts a click with every call. The limit of 80 clicks
  // thus lasts about 960 frames.
  if (frames_ % 12 != 0) return true;
  const auto control = Visitor::find(nextInBag());
  // If the wanted control isn't on the screen, he closes the bag instead of clicking on nothing.
  hands_.click((control ? control : Visitor::find("closeBag"))
                   ->get<engine::RectTransform>()
                   ->onScreen()
                   .centre());
  return true;
}
