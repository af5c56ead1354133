#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/storage/store.h"
#include "engine/storage/texts.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/items/rules.h"
#include "game/ui/inventory/inventory_manager.h"

namespace {

int wholePart(float x) { return engine::toIntTowardZero(x); }

float unit() { return engine::random().unit(); }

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

int perkPercent(const engine::Ref<Character>& hero, PerkEffectTypes type) {
  int percent = 0;
  return hero && hero->HasPassiveParam(type, percent) ? percent : 0;
}

// What the mood of the trader and the hero's gifts make of a price.
int bargained(int price, const engine::Ref<Character>& hero) {
  const auto inventory = GameManager::Instance->Inventory;
  if (!inventory || inventory->CurrentState != InventoryManager::InventoryStates::buyback) {
    const auto anger = float(engine::store::getInt(keys::tragerAngry));
    price = wholePart((1 + hero->buff_itemsPriceMod / 100) * float(price) * (1 - anger / 12));
  }
  const int percent = perkPercent(hero, PerkEffectTypes::items_sellPricePercentMod);
  return wholePart((1 + 0.01f * float(percent)) * float(price));
}

std::string priceText(const SO_Item& item) {
  return engine::texts::translate("UI/Inventory/Price") + ": " + std::to_string(item.PriceSell()) +
         " " + engine::texts::translate("UI/Words/forCoins");
}

// The modifiers move the whole range up and widen it; what leaves the widened range is cut.
float rollDamage(float min, float max, float modToMaxChance, float minMod, float maxMod) {
  const float lowest = min + minMod * 0.01f * min, highest = max + maxMod * 0.01f * max;
  const float rolled = engine::random().range(min + (modToMaxChance + minMod) * 0.01f * min,
                                              max + (modToMaxChance + maxMod) * 0.01f * max);
  return std::min(std::max(rolled, lowest), highest);
}

}  // namespace

// --- Prices ---

int SO_Item::Price() const {
  if (dynamic_cast<const SO_ItemUsable*>(this)) return PriceNormal;
  const auto shop = float(FileBasedPrefs::GetInt("bld_shop", 0));
  return engine::toIntFloor((1 + 0.05f * shop) * float(PriceNormal));
}

int SO_Item::PriceSell() const {
  const SaleTerms terms = saleTerms(*this);
  int price = wholePart(float(Price()) * terms.share);
  if (const auto hero = GameManager::localHero()) price = bargained(price, hero);
  const bool full = FileBasedPrefs::GetInt("bld_trader", 0) >= terms.traderLevel;
  return full ? price : wholePart(float(price) * 0.5f);
}

int SO_Item::PriceTrade() const {
  const int discount =
      perkPercent(GameManager::localHero(), PerkEffectTypes::items_buyPricePercentMod);
  return wholePart((1 - 0.01f * float(discount)) * 2 * float(Price()));
}

int SO_Item::PriceTradeBuyback() const { return wholePart(float(PriceSell()) * 1.2f); }

std::string SO_ItemEquip::ItemPrice() const { return priceText(*this); }

std::string SO_ItemTrash::ItemPrice() const { return priceText(*this); }

int SO_ItemEquip::GetPriceWithQuality(Qualities quality) const {
  return wholePart(float(priceAtQuality(Price(), quality)) * 0.4f);
}

void SO_Item::RecalculatePrice() {
  const auto model = engine::resources::find<SO_Item>(savingObjectPath);
  if (!model) return;
  PriceNormal = model->PriceNormal;
  if (auto* equipment = dynamic_cast<SO_ItemEquip*>(this))
    PriceNormal = priceAtQuality(PriceNormal, equipment->Quality);
}

// --- Damage ---

float SO_ItemWeapon::GetDamageMain(float modToMaxChance, float minMod, float maxMod) const {
  return rollDamage(_damageMin, _damageMax, modToMaxChance, minMod, maxMod);
}

float SO_ItemWeapon::GetDamageAlt(float modToMaxChance, float minMod, float maxMod) const {
  return rollDamage(damageSecondaryMin, damageSecondaryMax, modToMaxChance, minMod, maxMod);
}

// --- Loot ---

bool isLootPrice(int price, const LootPlace& place, const Dice& dice) {
  struct Cap {
    int upTo, price;  // for places up to this depth
  };
  const auto isBelow = [&](std::initializer_list<Cap> caps, int depth) {
    for (const Cap& cap : caps)
      if (depth <= cap.upTo) return price <= cap.price;
    return true;
  };
  if (dice() < 0.987f && !place.bossArena &&
      !isBelow({{2, 700}, {5, 1150}, {11, 1400}}, place.depth))
    return false;
  if (!isBelow({{19, 2000}, {29, 3000}}, place.depth)) return false;
  if (dice() >= 0.96f || !place.bossArena) return true;
  return isBelow({{2, 950}, {4, 1400}, {9, 2000}}, place.bossLevel);
}

bool isTooDearToTeach(int price, const LootPlace& place, float roll) {
  if (!place.bossArena && place.depth <= 2 && price > 600) return true;
  if ((place.depth <= 4 && price > 1000) || (place.depth <= 9 && price > 1400)) return true;
  if (!place.bossArena || roll >= 0.95f) return false;
  return (place.bossLevel <= 2 && price > 1000) || (place.bossLevel <= 4 && price > 1400) ||
         (place.bossLevel <= 9 && price > 2000);
}

bool SO_Item::CanGenerateItem() const {
  const auto run = GameManager::Instance;
  if (!run) return false;
  const auto heroes = run->Players_Alived();
  const auto anyHero = [&](auto test) { return std::any_of(heroes.begin(), heroes.end(), test); };

  if (auto* usable = dynamic_cast<const SO_ItemUsable*>(this);
      usable && usable->passive && unit() < 0.75f)
    return false;
  if (dynamic_cast<const SO_ItemRing*>(this) && FileBasedPrefs::GetInt(keys::bld_jeweler, 0) == 0)
    return false;
  if (auto* weapon = dynamic_cast<const SO_ItemWeapon*>(this); weapon && PriceNormal <= 849) {
    const auto usesIt = [&](const auto& hero) { return hero->weaponType == weapon->weaponType; };
    if (!anyHero(usesIt) && unit() > 0.035f) return false;
  }
  if (auto* shield = dynamic_cast<const SO_ItemShield*>(this)) {
    const auto bearsIt = [&](const auto& hero) {
      return hero->charClass == shield->characterClass;
    };
    if (!anyHero(bearsIt)) return false;
  }
  return isLootPrice(PriceNormal, {run->curDungLvl, run->BossArena, run->curBossLvl}, unit);
}
