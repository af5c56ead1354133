/*
 * Fills one row that compares two values of a stat, the current one on the left and the next one
 * on the right. The stat selects the title from a table and the way its values are written, while
 * the colours show whether the next value is better or worse. Parts that do not apply are made
 * transparent instead of being cleared. The text helpers at the end can also be used without a
 * row.
 */
#include "game/ui/rows/item_stat_line.h"
#include "game/foundation/nouns.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"

COMPONENT(CraftingForgeUI_ItemStat, statIcon, statTitle, nextArrow, statValue_prev, statValue_next)

using Stats = CraftingForgeUI::ItemStats;
namespace texts = engine::texts;

namespace {

constexpr engine::Colour white{1, 1, 1, 1}, red{1, 0, 0, 1}, unseen{0, 0, 0, 0};

// In the order of ItemStats.
constexpr struct {
  // Without a typeTerm the title is the translated term alone, and colour is not read. With one,
  // the type follows in brackets in that colour.
  const char *term, *typeTerm = nullptr, *colour = nullptr;
} titles[] = {
    {"UI/Inventory/Quality"},
    {"UI/Inventory/Damage_short", "Items/ArmorTypes/PhysMain_short", "white"},
    {"UI/Inventory/Speed_short"},
    {"UI/Inventory/Speed_short"},
    {"UI/Inventory/ArmorDefence_short", "Items/ArmorTypes/PhysMain_short", "white"},
    {"UI/Inventory/HelmetView_short"},
    {"UI/Inventory/Usable_eff_short"},
    {"UI/Inventory/Usable_time_short"},
    {"UI/Inventory/ShieldDefence_short"},
    {"UI/Inventory/ManaMod_short"},
    {"UI/Inventory/ManaReduce_short"},
    {"UI/Inventory/ArmorDefence_short", "Items/ArmorTypes/Magic_short", "#2F7AFF"},
    {"UI/Inventory/ArmorDefence_short", "Items/ArmorTypes/Elemental_short", "#FFF87F"},
    {"UI/Inventory/Damage_short", "Items/DamageTypes/Magic_short", "#9B34FF"},
    {"UI/Inventory/Damage_short", "Items/DamageTypes/Light_short", "#FFFF8D"},
    {"UI/Inventory/Damage_short", "Items/DamageTypes/Dark_short", "#28C878"},
    {"UI/Inventory/Damage_short", "Items/DamageTypes/Fire_short", "#red"},
    {"UI/Inventory/Damage_short", "Items/DamageTypes/Ice_short", "#B4FFFF"},
    {"UI/Inventory/Damage_short", "Items/DamageTypes/Electricity_short", "#349AFF"},
};

std::string titleOf(Stats stat) {
  // The table is indexed by the enum, so a new stat needs its entry at the same position. A stat
  // beyond the end is logged, and its number becomes the title.
  if (std::size_t(stat) >= std::size(titles)) {
    const std::string kind = std::to_string(int(stat));
    engine::log::error("STAT NOT FOUND: " + kind);
    return kind;
  }
  const auto& [term, typeTerm, colour] = titles[std::size_t(stat)];
  if (!typeTerm) return texts::translate(term);
  return texts::translate(term) + " (" +
         engine::coloured(colour, nounInside(texts::translate(typeTerm))) + ")";
}

// Whole numbers are written without decimals, others with one: 12 uses "F0" and 12.5 uses "F1".
const char* formFor(float value) { return value == std::trunc(value) ? "F0" : "F1"; }

// Speeds are stored as differences from normal and shown against 100%: an attack speed of 1 gives
// 1 * 50 + 100 = 150%, a movement speed of -10 gives 90%. The form is chosen from the stored
// value, before this conversion. A quality without a translation gives an empty text.
std::string valueText(Stats stat, float value) {
  const char* form = formFor(value);
  switch (stat) {
    case Stats::Quality:
      return texts::tryTranslate("UI/Inventory/Rare" + texts::number(value) + "_He").value_or("");
    case Stats::Speed_attack:
      return texts::number(value * 50 + 100, form) + "%";
    case Stats::Speed_movement:
      return texts::number(value + 100, form) + "%";
    case Stats::FoV_main:
      return texts::number(value, form) + "%";
    default:
      return texts::number(value, form);
  }
}

std::string changeLetter(const std::string& word, std::size_t at,
                         std::string (*change)(std::string_view)) {
  // Works on whole characters, as changing single bytes would break letters that take several
  // bytes in UTF-8.
  const std::u32string letters = texts::characters(word);
  if (letters.size() <= 1) return change(word);
  // Characters before the position are dropped from the result: "abc" at 1 with upper gives "Bc".
  // A position past the end gives an empty text, but a word of at most one character has already
  // been changed as a whole.
  if (at >= letters.size()) return "";
  return change(texts::fromCharacters(letters.substr(at, 1))) +
         texts::fromCharacters(letters.substr(at + 1));
}

}  // namespace

std::string shortNumber(float value) { return texts::number(value, formFor(value)); }

// The next value counts as absent only when it equals noNextValue exactly, so callers have to pass
// that constant itself.
void CraftingForgeUI_ItemStat::SetValue(Stats stat, float curValue, float nextValue,
                                        bool forcedColor) {
  // Without a forge, or without an icon for this stat, the previous icon stays.
  if (const auto forge = CraftingForgeUI::Instance)
    if (const auto* icon = forge->itemStatIcons.find(stat)) statIcon->picture = *icon;
  statTitle->text(titleOf(stat) + ":");
  statValue_prev->text(valueText(stat, curValue));
  statValue_next->text(valueText(stat, nextValue));
  nextArrow->setActive(nextValue != noNextValue);

  // In this mode the left value alone is shown, in the colour for better values, and the right one
  // is hidden. Quality is exempt and is compared as usual.
  const bool isNew = forcedColor && stat != Stats::Quality;
  statValue_prev->colour = isNew ? betterValueColour : white;
  // The order matters: the hidden cases come first, so that noNextValue is never compared as a
  // real number. From 10 to 12 is better, from 12 to 10 red, and equal values are white.
  statValue_next->colour = isNew || nextValue == noNextValue ? unseen
                           : nextValue > curValue            ? betterValueColour
                           : nextValue < curValue            ? red
                                                             : white;
}

// Uses the row for plain text. The old values remain in their labels but are invisible; the other
// overload sets both colours again when the row is reused.
void CraftingForgeUI_ItemStat::SetValue(const std::string& description) {
  statTitle->text(description);
  nextArrow->setActive(false);
  statValue_prev->colour = statValue_next->colour = unseen;
}

std::string CraftingForgeUI_ItemStat::ForceFirstLower(const std::string& word) {
  return changeLetter(word, 0, texts::lower);
}

// A negative offset turns into a huge position in the cast, so a longer word then gives an empty
// text.
std::string CraftingForgeUI_ItemStat::ForceFirstUpper(const std::string& word, int offset) {
  return changeLetter(word, std::size_t(offset), texts::upper);
}
