// For authors: calculates what an item should cost from its values.
#include "engine/storage/texts.h"
#include "game/items/equipment.h"

namespace {

// A price together with the text that explains it. The default, price 0 with an empty trace,
// stands for an item that has no rule here.
struct Proposal {
  int price = 0;
  std::string trace;
};

std::string text(float x) { return engine::texts::plainNumber(x); }

bool isMagical(c::ArmorTypes type) {
  return type == c::ArmorTypes::Magic || type == c::ArmorTypes::Elemental;
}

// Returns "+12" or "-12".
std::string signedText(const std::string& number) {
  // A negative number brings its own sign, so the others, zero included, get a plus in front.
  return number.starts_with('-') ? number : "+" + number;
}

// The bonus is noted after the number and not multiplied into it: 10 magic armour at a worth of 15
// gives 150 followed by the 125% note.
std::string armourTrace(int armor, float worth, c::ArmorTypes type) {
  return text(float(armor) * worth) + (isMagical(type) ? "x[125%]" : "");
}

Proposal propose(const SO_ItemWeapon& weapon) {
  const float damage = weapon.MiddleDamage();
  // The order matters, since each later step works on the price so far: 10 damage gives 1000, a
  // CriticalChance of 2 adds 500, a _speedAttack of 1 adds a tenth of 1500, and default effects
  // turn 1650 into 2145.
  int price = engine::toIntTowardZero(damage * 100) +
              engine::toIntTowardZero(weapon.MiddleDamageSecondary() * 150);
  price += engine::toIntTowardZero(float(weapon.CriticalChance) * 0.25f * float(price));
  price += engine::toIntTowardZero(weapon._speedAttack * float(price) * 0.1f);
  if (weapon.HasDefaultEffects()) price = engine::toIntTowardZero(float(price) * 1.3f);

  std::string trace = text(damage * 100) + " (" + text(damage) + "x100)";
  trace += "+" + text(float(weapon.CriticalChance) * 75);
  if (weapon._speedAttack != 0) trace += signedText(text(weapon._speedAttack * 50));
  return {price, trace + "="};
}

Proposal propose(const SO_ItemBody& body) {
  int price =
      engine::toIntTowardZero(float(body.Armor) * (isMagical(body.ArmorType_main) ? 20 : 15));
  if (body.Armor_alt >= 1) price += body.Armor_alt * 20;
  price += engine::toIntTowardZero(body.Speed * 20);

  std::string trace = armourTrace(body.Armor, 15, body.ArmorType_main) + "+" +
                      armourTrace(body.Armor_alt, 20, body.ArmorType_alt);
  return {price, trace + signedText(text(body.Speed * 20)) + "="};
}

Proposal propose(const SO_ItemHead& head) {
  const auto worth = [](int armor, c::ArmorTypes type) {
    return engine::toIntTowardZero(float(armor) * 15 * (isMagical(type) ? 1.25f : 1));
  };
  int price = worth(head.Armor, head.ArmorType_main);
  if (head.Armor_alt > 0) price += worth(head.Armor_alt, head.ArmorType_alt);
  // A FOW_main of 4 is neutral. With 7, view is (7 - 4) / 3 = 1 and the price doubles; with 1,
  // view is -1 and the price falls to 0.
  const float view = (head.FOW_main - 4) / 3;
  price = engine::toIntTowardZero((view + 1) * float(price));

  std::string trace = armourTrace(head.Armor, 15, head.ArmorType_main) + "+" +
                      armourTrace(head.Armor_alt, 15, head.ArmorType_alt);
  return {price, trace + signedText(engine::texts::plainNumber(view * 100, "F1")) + "%="};
}

Proposal propose(const SO_ItemShield& shield) {
  // DamageDefence is a share on top of the armour's worth: Armor 20 with 0.5 gives 1.5 * 200 =
  // 300.
  return {engine::toIntTowardZero((shield.DamageDefence + 1) * (shield.Armor * 10)),
          text(shield.Armor * 10) + "+" +
              engine::texts::plainNumber(shield.DamageDefence * 100, "F1") + "%="};
}

// A kind that is cast here needs its own overload above, or the call would pick this function
// again and never end.
Proposal propose(const SO_Item& item) {
  if (auto* weapon = dynamic_cast<const SO_ItemWeapon*>(&item)) return propose(*weapon);
  if (auto* body = dynamic_cast<const SO_ItemBody*>(&item)) return propose(*body);
  if (auto* head = dynamic_cast<const SO_ItemHead*>(&item)) return propose(*head);
  if (auto* shield = dynamic_cast<const SO_ItemShield*>(&item)) return propose(*shield);
  return {};
}

}  // namespace

void SO_Item::Calculate() {
  titleInTable = titleLocalized.text();
  Proposal proposal = propose(*this);
  priceCalculated = proposal.price;
  // The discount comes last and applies to the whole price: 1000 becomes 750.
  if (!curseEffects.empty())
    priceCalculated = engine::toIntTowardZero(float(priceCalculated) * 0.75f);
  priceProcess = std::move(proposal.trace);
}
