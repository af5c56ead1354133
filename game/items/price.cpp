// Part of SO_Item: buying and selling prices.
#include "engine/assets/resources.h"
#include "engine/storage/store.h"
#include "engine/storage/texts.h"
#include "game/camp/preparation/shelves.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_bonuses.h"
#include "game/items/equipment.h"
#include "game/items/rules.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/display.h"

namespace {

constexpr float buybackFactor = 1.2f;
constexpr float mostForWare = 1.25f;  // of PriceNormal, so that reselling never pays

// The share of its price that a trader pays for an item, and the building's level for the full sum.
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

int raised(int price, int percent) {
  return engine::toIntTowardZero((1 + 0.01f * float(percent)) * float(price));
}

// Applies the trader's mood and the hero's bonuses to a price.
int bargained(int price, const engine::Ref<Character>& hero) {
  const auto inventory = GameManager::Instance->Inventory;
  if (!inventory || inventory->CurrentState != InventoryManager::InventoryStates::buyback) {
    const auto anger = float(engine::store::getInt(keys::tragerAngry));
    price = engine::toIntTowardZero((1 + hero->buff_itemsPriceMod / 100) * float(price) *
                                    (1 - anger / 12));
  }
  return raised(price, hero->GetPassiveParam(PerkEffectTypes::items_sellPricePercentMod));
}

// Returns the hero who trades: with two players, the one whose bag is open. In the fortress, both
// bags are sold together.
engine::Ref<Character> trader() {
  const auto run = GameManager::Instance;
  const bool isTrading = run && display::isShown(run->InventoryGO) && run->Inventory->character;
  return isTrading ? run->Inventory->character : heroOfLeader();
}

int withShopBonus(int price) {
  const auto shop = float(FileBasedPrefs::GetInt("bld_shop", 0));
  return engine::toIntFloor((1 + 0.05f * shop) * float(price));
}

// For equipment lent by the fortress, the price includes several raids. The item is only worth one
// of them, plus improvements from the forge.
int ownPrice(const SO_Item& item) {
  const auto* gear = dynamic_cast<const SO_ItemEquip*>(&item);
  const auto model = item.isLent() ? gear->LoadResourcesEquipTemplate() : nullptr;
  if (!model) return item.PriceNormal;
  const int runs = std::max(shelves::durability(*gear), 1);
  return std::max(item.PriceNormal - model->PriceNormal * (runs - 1) / runs, 0);
}

// Before bargaining
int plainSale(const SO_Item& item) {
  const SaleTerms terms = saleTerms(item);
  const int price =
      dynamic_cast<const SO_ItemUsable*>(&item) ? item.PriceNormal : withShopBonus(ownPrice(item));
  return engine::toIntTowardZero(float(price) * terms.share);
}

int halvedByPoorTrader(int price, const SO_Item& item) {
  const bool full = FileBasedPrefs::GetInt(keys::bld_trader, 0) >= saleTerms(item).traderLevel;
  return full ? price : price / 2;
}

std::string priceText(const SO_Item& item) {
  return engine::texts::translate("UI/Inventory/Price") + ": " + std::to_string(item.PriceSell()) +
         " " + engine::texts::translate("UI/Words/forCoins");
}

}  // namespace

int SO_Item::Price() const {
  return dynamic_cast<const SO_ItemUsable*>(this) ? PriceNormal : withShopBonus(PriceNormal);
}

int SO_Item::PriceSell() const {
  if (isStillAtHome()) return 0;
  int price = plainSale(*this);
  if (const auto hero = trader()) price = bargained(price, hero);
  return std::min(halvedByPoorTrader(price, *this), PriceSellMost());
}

int SO_Item::PriceSellMost() const {
  if (isStillAtHome()) return 0;
  // With two players on one screen, one could sell an item and the other buy it back.
  const float bonus = bestBonus([](const Character& hero) {
    return float(hero.GetPassiveParam(PerkEffectTypes::items_sellPricePercentMod));
  });
  const int price = halvedByPoorTrader(raised(plainSale(*this), int(bonus)), *this);
  const int most = engine::toIntTowardZero(float(price) * buybackFactor);
  return wasBought() ? std::min(most, engine::toIntTowardZero(float(PriceNormal) * mostForWare))
                     : most;
}

int SO_Item::PriceTrade() const {
  const auto hero = trader();
  const int discount = hero ? hero->GetPassiveParam(PerkEffectTypes::items_buyPricePercentMod) : 0;
  return engine::toIntTowardZero((1 - 0.01f * float(discount)) * 2 * float(PriceNormal));
}

int SO_Item::PriceTradeBuyback() const { return PriceSellMost(); }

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
