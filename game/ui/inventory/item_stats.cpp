// InventoryManager: the values of an item, compared with those of the worn one.
#include "game/ui/inventory/item_stats.h"

#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/text_helpers.h"

using engine::as, engine::Ref;
using engine::texts::number, engine::texts::translate;
using Item = Ref<SO_Item>;
using Screen = InventoryManager;

// Ingots are known by their exact Name alone. Both typeTerm and the folding of descriptions depend
// on this, so a further ingot needs its name added here.
bool isIngot(const SO_ItemTrash& item) {
  return item.Name == "silver" || item.Name == "steel_Ingot";
}

namespace {

// Whole values go without decimals, others with one: 12 stays 12, and 12.5 is shown as 12.5.
std::string compactNumber(float value) {
  return number(value, value == std::trunc(value) ? "" : "F1");
}

// Ends less than 0.1 apart give a single number: 4 and 4.05 are shown as 4, but 4 and 6 as 4-6.
std::string range(float least, float most) {
  return std::abs(least - most) < 0.1f ? compactNumber(least)
                                       : compactNumber(least) + "-" + compactNumber(most);
}

// Returns " (+3%)" in green or red, or an empty text for 0. For costs, the sign is reversed.
std::string difference(float more, const char* unit = "", const char* form = "",
                       bool ofCost = false) {
  const std::string amount = number(std::abs(more) < 1e-4f ? 0 : std::abs(more), form);
  // The check runs on the finished text, so a difference that is rounded away disappears too: 0.04
  // with F1 becomes 0.0 and gives an empty text.
  if (amount.find_first_of("123456789") == amount.npos) return {};
  // The colour follows more, but the sign depends on ofCost as well: 5 gives a green +5, or a
  // green -5 for costs, where a larger reduction is a gain.
  return std::string(more > 0 ? " <color=green>(" : " <color=red>(") +
         ((more > 0) != ofCost ? "+" : "-") + amount + unit + ")</color>";
}

// The leading space from difference is cut off and put before the size tag instead.
std::string damageDifference(float more) {
  const std::string text = difference(more, "", "F1");
  return text.empty() ? text : " <size=16>" + text.substr(1) + "</size>";
}

// Adds a line, but not if the value is 0 for the worn item, too.
void addIfAny(Screen& screen, const Ref<engine::Picture>& icon, const engine::LocalText& title,
              float value, const std::string& text, const char* nothing,
              const std::string& change) {
  // If only the worn item has the value, the line still appears to show the loss: 0 against 5
  // gives the text in nothing, followed by a red -5.
  if (value != 0 || !change.empty())
    screen.DetLinesAdd(icon, title.text(), (value != 0 ? text : nothing) + change);
}

// --- Weapons ---

int typeBonus(const Character& hero, WeaponTypesAdditional type) {
  // The result is in percent; types not listed here have no bonus.
  switch (type) {
    case WeaponTypesAdditional::sword:
      return hero.eff_weaponTypeDmg_sword;
    case WeaponTypesAdditional::dagger:
      return hero.eff_weaponTypeDmg_dagger;
    case WeaponTypesAdditional::axe:
      return hero.eff_weaponTypeDmg_axe;
    case WeaponTypesAdditional::bow:
      return hero.eff_weaponTypeDmg_bow;
    case WeaponTypesAdditional::staff:
      return hero.eff_weaponTypeDmg_staff;
    case WeaponTypesAdditional::wand:
      return hero.eff_weaponTypeDmg_wand;
    default:
      return 0;
  }
}

void addDamageLines(Screen& screen, const SO_ItemWeapon& item, const SO_ItemWeapon& worn) {
  const Character& hero = *screen.character;
  const float scale = screen.lastDamageModifier;
  // Turns percent into a factor: 15 becomes 0.15, and a negative bonus counts as 0.
  const float bonus = float(std::max(typeBonus(hero, item.weaponTypeAdditional), 0)) * 0.01f;
  // A bastard weapon gets the two-handed bonus only while it is worn without a shield, so one in
  // the bag is shown without it.
  const bool isTwoHanded =
      hero.Weapon.get() == &item && item.gripType == WeaponGrip::Bastard && !hero.Shield;
  const auto marked = [&](const std::string& text) {
    return bonus > 0 || isTwoHanded ? "<color=yellow>" + text + "</color>" : text;
  };
  const bool hasSecond = item.damageSecondaryMin + item.damageSecondaryMax >= 0.1f &&
                         item.damageTypeSecondary != c::DamageTypes::_none;

  // The shares are added, not multiplied: a bonus of 0.15 with two-handed use gives 1 + 0.15 + 0.3
  // = 1.45, which is then multiplied by scale.
  const float main = scale * (1 + bonus + (isTwoHanded ? 0.3f : 0));
  // If the item has no second line, the second damage of the worn one is counted as lost here: 20
  // against 18 plus 6 gives -4. An item compared with itself loses nothing.
  const float lost = hasSecond || &worn == &item ? 0 : worn.MiddleDamageSecondary();
  screen.DetLinesAdd(screen.loc_detIcon_DmgShort, screen.loc_det_DmgShort.text(),
                     marked(range(item._damageMin * main, item._damageMax * main)) +
                         damageDifference(item.MiddleDamage() - worn.MiddleDamage() - lost),
                     item.damageTypeMain);
  if (!hasSecond) return;
  // The 0.3 for two-handed use applies to the main damage only.
  const float second = scale * (1 + bonus);
  screen.DetLinesAdd(
      screen.loc_detIcon_DmgSec, screen.loc_det_DmgShort.text(),
      marked("+" + range(item.damageSecondaryMin * second, item.damageSecondaryMax * second)) +
          damageDifference(item.MiddleDamageSecondary() - worn.MiddleDamageSecondary()),
      item.damageTypeSecondary);
}

void addWeaponLines(Screen& screen, const SO_ItemWeapon& item, const SO_ItemWeapon& worn) {
  addDamageLines(screen, item, worn);
  const float speed = item.SpeedAttack() * 50, faster = speed - worn.SpeedAttack() * 50;
  // The factor lifts values that fall just short of a whole number before the decimals are cut:
  // 4.9999 becomes about 5.0004 and then 5, not 4.
  addIfAny(screen, screen.loc_detIcon_AttackSpeed, screen.loc_det_AttackSpeed, speed,
           signedPercent(speed), "0%", difference(std::trunc(faster * 1.0001f), "%"));
  addIfAny(screen, screen.loc_detIcon_CritChance, screen.loc_det_CritChance,
           float(item.CriticalChance), number(item.CriticalChance) + "%", "0%",
           difference(float(item.CriticalChance - worn.CriticalChance), "%"));
}

// --- Armour ---

// Books and quivers use the fields for armour and blocking for other values.
void addOffHandLines(Screen& screen, const SO_ItemShield& item, const SO_ItemShield& worn) {
  const std::string amount = "+" + number(item.Armor), more = difference(item.Armor - worn.Armor);
  // DamageDefence is a fraction, so 0.2 is shown as 20%.
  const std::string share = number(item.DamageDefence * 100) + "%";
  const float moreShare = (item.DamageDefence - worn.DamageDefence) * 100;
  if (item.itemClass == ItemsClasses::Arrow) {
    screen.DetLinesAdd(screen.loc_detIcon_DmgShort, screen.loc_det_DmgShort.text(),
                       number(item.Armor, "F0") + more);
  } else if (item.itemClass == ItemsClasses::Book) {
    addIfAny(screen, screen.loc_detIcon_ManaMod, screen.loc_det_ManaMod, item.Armor, amount, "0",
             more);
    // The worn item's share is compared only if that item is for wizards, since the field means
    // blocking on a shield. Going from 0.10 to 0.15 shows a green -5%.
    addIfAny(screen, screen.loc_detIcon_Manareduce, screen.loc_det_Manareduce, item.DamageDefence,
             "-" + share, "0",
             worn.characterClass == CharacterClasses::WIZARD
                 ? difference(moreShare, "%", "F0", true)
                 : "");
  } else if (item.itemClass == ItemsClasses::Shield) {
    // The armour line also depends on the slot, while the line for blocking appears for each item
    // of this class.
    if (item.EquipSlot == EquipmentSlots::Shield)
      screen.DetLinesAdd(screen.loc_detIcon_ArmorDefShort, screen.loc_det_ArmorDefShort.text(),
                         amount + more);
    screen.DetLinesAdd(screen.loc_detIcon_ShieldMod, screen.loc_det_ShieldMod.text(),
                       "+" + share + difference(moreShare, "%", "F0"));
  }
}

// Works for types that have these armour fields, here body and head gear. A second line is added
// only if the item has a second armour type with a value above 0.
template <class Armour>
void addArmourLines(Screen& screen, const Armour& item, const Armour& worn) {
  constexpr auto none = c::ArmorTypes::None;
  const std::string title = screen.loc_det_ArmorDefShort.text();
  // If only the worn item has a second armour, its loss goes into the main line, as no second line
  // will show it: 30 against 25 plus 10 gives -5. An item compared with itself can't meet both
  // conditions on the type.
  const bool losesSecond =
      item.ArmorType_alt == none && item.Armor_alt == 0 && worn.ArmorType_alt != none;
  const int more = item.Armor - worn.Armor - (losesSecond ? std::max(worn.Armor_alt, 0) : 0);
  screen.DetLinesAdd(screen.loc_detIcon_ArmorDefShort, title,
                     number(item.Armor) + difference(float(more)), item.ArmorType_main);
  if (item.ArmorType_alt != none && item.Armor_alt > 0)
    screen.DetLinesAdd(
        screen.loc_detIcon_ArmorDefShort, title,
        "+" + number(item.Armor_alt) + difference(float(item.Armor_alt - worn.Armor_alt)),
        item.ArmorType_alt);
}

void addClassLines(Screen& screen, const Item& item) {
  const Character& hero = *screen.character;
  // Without a worn item, the item is compared with itself, which shows no differences.
  const auto measure = [&](const auto& own, const auto& worn) -> const auto& {
    // A worn item, whose index is below 0, is compared with itself as well. This has to return a
    // reference to the object and not a copy, because addDamageLines compares addresses.
    return worn && screen.selectedIndex >= 0 ? *worn : *own;
  };
  if (const auto weapon = as<SO_ItemWeapon>(item))
    addWeaponLines(screen, *weapon, measure(weapon, hero.Weapon));
  if (const auto offHand = as<SO_ItemShield>(item))
    addOffHandLines(screen, *offHand, measure(offHand, hero.Shield));
  if (const auto body = as<SO_ItemBody>(item)) {
    const SO_ItemBody& worn = measure(body, hero.Body);
    addArmourLines(screen, *body, worn);
    screen.DetLinesAdd(
        screen.loc_detIcon_MoveSpeed, screen.loc_det_MoveSpeed.text(),
        signedPercent(body->Speed) + difference(body->Speed - worn.Speed, "%", "F0"));
  }
  if (const auto head = as<SO_ItemHead>(item)) {
    const SO_ItemHead& worn = measure(head, hero.Head);
    addArmourLines(screen, *head, worn);
    // The value and the difference use the same factor: 3 against 2 is shown as 75% with a gain of
    // 25%.
    screen.DetLinesAdd(screen.loc_detIcon_HeadView, screen.loc_det_HeadView.text(),
                       number(head->FOW_main * 25) + "%" +
                           difference((head->FOW_main - worn.FOW_main) * 25, "%", "F1"));
  }
}

// --- Type and quality ---

const char* typeTerm(const Item& item) {
  using Types = SO_ItemUsable::UsableTypes;
  // A null result means that drawLines adds no type line. The order matters: foodType is tested
  // before passive, and passive before a missing effect.
  if (const auto usable = as<SO_ItemUsable>(item)) {
    const char* plain = "Items/EquipmentClass/Consum";
    if (usable->foodType)
      return usable->usableType == Types::Food ? "Items/EquipmentClass/Food" : plain;
    if (usable->passive) return "Items/EquipmentClass/Passive";
    if (!usable->effect) return nullptr;
    return usable->usableType == Types::Potion ? "Items/EquipmentClass/Consum_Potion" : plain;
  }
  const auto trash = as<SO_ItemTrash>(item);
  if (!trash) return nullptr;
  if (trash->Quality == Qualities::TREASURES) return "Items/EquipmentClass/Treasure";
  if (trash->Quality == Qualities::ARTIFACT)
    return isIngot(*trash) ? "Items/Types/craftItem" : "Items/EquipmentClass/Artifact";
  return trash->GemEffects.empty() ? nullptr : "Items/Types/craftGem";
}

// Adds the quality line and colours the title; COMMON1 leaves both as they are.
void DrawQuality(Screen& screen, Qualities quality, SO_ItemEquip::Genders gender) {
  using Gear = SO_ItemEquip;
  constexpr engine::Colour colours[] = {Gear::rare1_color, Gear::rare2_color, Gear::rare3_color,
                                        Gear::rare4_color};
  if (quality == Qualities::COMMON1) return;
  // They has no terms of its own here and uses those of It.
  if (gender == Gear::Genders::They) gender = Gear::Genders::It;
  screen.DetLinesAdd(screen.loc_detIcon_Quality, screen.loc_det_Quality.text(),
                     translate("UI/Inventory/Rare" + std::to_string(int(quality)) + "_" +
                               engine::enumName(gender)));
  // The table starts with the colour for quality 1, so quality 2 takes rare2_color. Above
  // LEGENDARY5 the title keeps its colour.
  if (quality <= Qualities::LEGENDARY5) screen.detTitle->colour = colours[int(quality) - 1];
}

}  // namespace

// The order of these steps is the order in which the lines are added.
void Screen::drawLines(const Item& item) {
  if (const auto gear = as<SO_ItemEquip>(item)) {
    DrawQuality(*this, gear->Quality, gear->gender);
    if (gear->upgradeProgress > 0)
      DetLinesAddValueLast(" (+" + std::to_string(gear->upgradeProgress) + ")");
  }
  if (const char* type = typeTerm(item))
    DetLinesAdd(loc_detIcon_Type, loc_det_Type.text(), translate(type));
  if (const int price = item->PriceSell(); price != 0)
    DetLinesAdd(loc_detIcon_Price, loc_det_Price.text(),
                std::to_string(price) + " " + translate("UI/Words/forCoins"));
  addClassLines(*this, item);
  // For gems, the quality is added only while CraftingForgeUI::Instance exists, and with a fixed
  // gender.
  if (const auto gem = as<SO_ItemTrash>(item);
      gem && !gem->GemEffects.empty() && CraftingForgeUI::Instance)
    DrawQuality(*this, gem->Quality, SO_ItemEquip::Genders::He);
}

// Returns null for stats other than these four, so callers have to test the result before they
// translate it.
const char* statTerm(CharacterStats stat) {
  return stat == CharacterStats::STR   ? "Characters/Stats/Stat_Str"
         : stat == CharacterStats::AGL ? "Characters/Stats/Stat_Agl"
         : stat == CharacterStats::END ? "Characters/Stats/Stat_End"
         : stat == CharacterStats::INT ? "Characters/Stats/Stat_Int"
                                       : nullptr;
}

// A stat without a term gives an empty text.
std::string Screen::GetLocalizedStat(CharacterStats stat) {
  const char* term = statTerm(stat);
  return term ? engine::texts::upper(translate(term)) : "";
}
