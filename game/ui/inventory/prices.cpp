/*
 * Works out what one item costs on the page that is open, and settles it in gold or gems. priceOf
 * chooses by the bag's state, Price keeps the amount together with its currency, and bulkPrice
 * values a whole entry on its own terms. pay compares nothing itself, so call canBePaid first.
 */
#include "game/ui/inventory/prices.h"

#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/purse.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/items/item.h"
#include "game/ui/inventory/inventory_manager.h"

using States = InventoryManager::InventoryStates;

namespace {

// Works against the hero both ways: at 1, buying costs half as much again and a bulk sale brings a
// twelfth less.
float anger() { return float(FileBasedPrefs::GetInt(keys::tragerAngry)); }

float priceBonus(const InventoryManager& bag) {
  return bag.character ? bag.character->buff_itemsPriceMod / 100 : 0;
}

}  // namespace

bool Price::canBePaid() const {
  const GameManager& run = *GameManager::Instance;
  return amount <= (currency == MoneyType::gems ? FileBasedPrefs::GetInt(keys::gems)
                                                : run.curMoney + run.moneyMod);
}

void Price::pay() const {
  if (currency == MoneyType::gems)
    GameManager::Instance->AddCrystall(-amount, false, false);
  else
    purse::spend(amount);
}

Price priceOf(const InventoryManager& bag, const SO_Item& item) {
  if (bag.CurrentState == States::buyback) return {item.PriceTradeBuyback()};
  if (bag.CurrentState != States::trade) return {item.PriceSell()};
  if (item.gemsPrice <= 0) {
    const int asked = engine::toIntNearest((1 - priceBonus(bag)) * float(item.PriceTrade()) *
                                           (1 + 0.5f * anger()));
    // The floor keeps a ware from costing less gold than the most that bulkPrice can give for a
    // piece.
    return {std::max(asked, item.PriceSellMost())};
  }
  const int percent =
      bag.character ? bag.character->GetPassiveParam(PerkEffectTypes::items_buyPricePercentMod) : 0;
  // Whole-number division drops the rest: 15 percent off 7 gems is 595 / 100, so 5.
  return {(100 - percent) * item.gemsPrice / 100, MoneyType::gems};
}

int bulkPrice(const InventoryManager& bag, const engine::Ref<SO_Item>& item) {
  const int count = carried::pieces(item);
  // Rounded down once for the whole entry: three pieces at 5 with no bonus and an anger of 1 make
  // 13.75, so 13.
  const int gain = engine::toIntTowardZero((1 + priceBonus(bag)) *
                                           float(item->PriceSell() * count) * (1 - anger() / 12));
  return std::min(gain, item->PriceSellMost() * count);
}
