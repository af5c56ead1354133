// SO_Item: what it costs and what it sells for.
#include "engine/assets/resources.h"
#include "engine/storage/store.h"
#include "engine/storage/texts.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/run_display.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/items/rules.h"
#include "game/ui/inventory/inventory_manager.h"

namespace {

// What part of its price a trader pays for a thing, and the level from which he pays it in full.
struct SaleTerms {
  float share;
  int traderLevel;
};

SaleTerms saleTerms(const SO_Item& item) {
  if (auto* usable = dynamic_cast<const SO_ItemUsable*>(&item))
    return {usable->passive ? 15 : 0.5f, 2};
  if (dynamic_cast<const SO_ItemRing*>(&item)) return {0.7f, 3};
  if (dynamic_cast<const SO_ItemEquip*>(&item)) return {0.65f, 3};
  if (auto* trash = dynamic_cast<const SO_ItemTrash*>(&item))
    return {1, trash->Quality == Qualities::TREASURES ? 6 : 1};
  return {1, std::numeric_limits<int>::min()};
}

// What the mood of the trader and the hero's gifts make of a price.
int bargained(int price, const engine::Ref<Character>& hero) {
  const auto inventory = GameManager::Instance->Inventory;
  if (!inventory || inventory->CurrentState != InventoryManager::InventoryStates::buyback) {
    const auto anger = float(engine::store::getInt(keys::tragerAngry));
    price = engine::toIntTowardZero((1 + hero->buff_itemsPriceMod / 100) * float(price) *
                                    (1 - anger / 12));
  }
  const int percent = hero->GetPassiveParam(PerkEffectTypes::items_sellPricePercentMod);
  return engine::toIntTowardZero((1 + 0.01f * float(percent)) * float(price));
}

// Of two players, the one whose bag is open. At home both bags are sold as one.
engine::Ref<Character> trader() {
  const auto run = GameManager::Instance;
  const bool isTrading = run && display::isShown(run->InventoryGO) && run->Inventory->character;
  return isTrading ? run->Inventory->character : heroOfLeader();
}

std::string priceText(const SO_Item& item) {
  return engine::texts::translate("UI/Inventory/Price") + ": " + std::to_string(item.PriceSell()) +
         " " + engine::texts::translate("UI/Words/forCoins");
}

}  // namespace

int SO_Item::Price() const {
  if (dynamic_cast<const SO_ItemUsable*>(this)) return PriceNormal;
  const auto shop = float(FileBasedPrefs::GetInt("bld_shop", 0));
  return engine::toIntFloor((1 + 0.05f * shop) * float(PriceNormal));
}

int SO_Item::PriceSell() const {
  const SaleTerms terms = saleTerms(*this);
  int price = engine::toIntTowardZero(float(Price()) * terms.share);
  if (const auto hero = trader()) price = bargained(price, hero);
  const bool full = FileBasedPrefs::GetInt(keys::bld_trader, 0) >= terms.traderLevel;
  return full ? price : engine::toIntTowardZero(float(price) * 0.5f);
}

int SO_Item::PriceTrade() const {
  const auto hero = trader();
  const int discount = hero ? hero->GetPassiveParam(PerkEffectTypes::items_buyPricePercentMod) : 0;
  return engine::toIntTowardZero((1 - 0.01f * float(discount)) * 2 * float(Price()));
}

int SO_Item::PriceTradeBuyback() const {
  return engine::toIntTowardZero(float(PriceSell()) * 1.2f);
}

std::string SO_ItemEquip::ItemPrice() const { return priceText(*this); }

std::string SO_ItemTrash::ItemPrice() const { return priceText(*this); }

int SO_ItemEquip::GetPriceWithQuality(Qualities quality) const {
  return engine::toIntTowardZero(float(priceAtQuality(Price(), quality)) * 0.4f);
}

void SO_Item::RecalculatePrice() {
  const auto model = engine::resources::find<SO_Item>(savingObjectPath);
  if (!model) return;
  PriceNormal = model->PriceNormal;
  if (auto* equipment = dynamic_cast<SO_ItemEquip*>(this))
    PriceNormal = priceAtQuality(PriceNormal, equipment->Quality);
}
