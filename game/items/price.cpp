#include "game/items/equipment.h"

#include "engine/core/unbuilt.h"
#include "game/items/item.h"

std::string SO_ItemEquip::ItemPrice() const { return UNBUILT(); }

int SO_ItemEquip::GetPriceWithQuality(Qualities quality) const { return UNBUILT(); }

float SO_ItemWeapon::GetDamageMain(float modToMaxChance, float minMod, float maxMod) const {
  return UNBUILT();
}

float SO_ItemWeapon::GetDamageAlt(float modToMaxChance, float minMod, float maxMod) const {
  return UNBUILT();
}

int SO_Item::Price() const { return UNBUILT(); }

int SO_Item::PriceSell() const { return UNBUILT(); }

int SO_Item::PriceTrade() const { return UNBUILT(); }

int SO_Item::PriceTradeBuyback() const { return UNBUILT(); }

void SO_Item::Calculate() { UNBUILT(); }

void SO_Item::RecalculatePrice() { UNBUILT(); }

bool SO_Item::CanGenerateItem() const { return UNBUILT(); }

std::string SO_ItemTrash::ItemPrice() const { return UNBUILT(); }
