/*
 * Fills the card for one item and rebuilds it from scratch on every call. A public ShowItemPreview
 * stops whatever is running and starts a routine, which first awaits ShowBaseItemInfo for icon,
 * title, price and stat lines and then adds the rows of effects. Lines go under root_stats through
 * nextLine, with lineTempIndex as the shared write position, and rows go under the content of
 * scroll_effects through addRow. UpdateScrollRectPosition has to come last, since it counts both
 * sets of children to place the list.
 */
#include "game/ui/rows/item_preview_full.h"

#include "engine/assets/resources.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/ui/kit/text_helpers.h"
#include "game/ui/kit/text_line_rich.h"
#include "game/ui/rows/item_effect_container.h"

COMPONENT(ItemPreviewFull, img_iconFrame, img_icon, label_title, root_stats, scroll_effects,
          cursed_overlay, template_statLine, template_effect, cellSprite_normal, cellSprite_unsual,
          cellSprite_ancient, cellSprite_epic, cellSprite_legendary, titleColor_normal,
          titleColor_unsual, titleColor_ancient, titleColor_epic, titleColor_legendary,
          label_sellPrice, icon_damage, icon_attackSpeed, icon_critChance, icon_armor, icon_shield,
          icon_mana, icon_manaReduce, icon_moveSpeed, icon_quality, icon_headView, loc_det_DmgShort,
          loc_det_AttackSpeed, loc_det_MoveSpeed, loc_det_HeadView, loc_det_ArmorDefShort,
          loc_det_ShieldMod, loc_det_ManaMod, loc_det_Manareduce, loc_det_Quality,
          loc_det_CritChance, Scroll)

using engine::as;
using engine::Ref;
using engine::texts::number;
using Card = ItemPreviewFull;

namespace {

// Position and size of the list of effects, by the number of lines above it.
struct ListPlace {
  float y, height;
};
// The index is the number of lines, so the first entry is for a card without lines. The last entry
// serves six lines and more: with 2 lines the list gets {-50, -290}, with 8 the index is cut to 6
// and gives {-10, -230}.
constexpr ListPlace listPlaces[] = {{-8, -212},  {-28, -253}, {-50, -290}, {-66, -324},
                                    {-86, -362}, {-98, -407}, {-10, -230}};

engine::SceneObject& effectRows(const Card& card) { return card.scroll_effects->content->object(); }

// The template must carry an ItemEffectContainer, because the result of get is dereferenced
// unchecked. The row comes back unfilled, so the caller has to call one of its Initialize methods.
ItemEffectContainer& addRow(Card& card) {
  return *engine::spawn(card.template_effect, &effectRows(card))->get<ItemEffectContainer>();
}

// The value of the enum is used as an index, so the order of looks has to follow Qualities.
void showQuality(Card& card, Qualities quality) {
  const std::pair<Ref<engine::Picture>, engine::Colour> looks[] = {
      {card.cellSprite_normal, card.titleColor_normal},
      {card.cellSprite_unsual, card.titleColor_unsual},
      {card.cellSprite_ancient, card.titleColor_ancient},
      {card.cellSprite_epic, card.titleColor_epic},
      {card.cellSprite_legendary, card.titleColor_legendary}};
  // The cast to an unsigned type turns a negative quality into a huge index, so one test covers
  // both ends. A quality outside the table leaves the previous frame and title colour in place.
  if (const auto index = std::size_t(quality); index < std::size(looks))
    std::tie(card.img_iconFrame->picture, card.label_title->colour) = looks[index];
}

// --- Lines ---

void addWeaponLines(Card& card, const SO_ItemWeapon& weapon) {
  // Both kinds of damage share the icon and title; the type passed along is what tells the two
  // lines apart.
  const auto addDamage = [&](float least, float most, c::DamageTypes type) {
    card.AddLineWithDamageType(card.icon_damage, card.loc_det_DmgShort.text(),
                               engine::texts::format("{0} - {1}", {least, most}), type);
  };
  addDamage(weapon._damageMin, weapon._damageMax, weapon.damageTypeMain);
  if (weapon.damageTypeSecondary != c::DamageTypes::_none)
    addDamage(weapon.damageSecondaryMin, weapon.damageSecondaryMax, weapon.damageTypeSecondary);
  // SpeedAttack is scaled by 50 into percent: 0.4 becomes a bonus of 20. The row in
  // item_stat_line.cpp uses the same factor but adds 100, so the two must change together.
  card.AddLine(card.icon_attackSpeed, card.loc_det_AttackSpeed.text(),
               signedPercent(weapon.SpeedAttack() * 50));
  card.AddLine(card.icon_critChance, card.loc_det_CritChance.text(),
               number(weapon.CriticalChance) + "%");
}

// A template, as it is used for both SO_ItemBody and SO_ItemHead, which have to offer the same
// names for the armour fields.
template <class Armour>
void addArmourLines(Card& card, const Armour& item) {
  const std::string title = card.loc_det_ArmorDefShort.text();
  card.AddLineWithArmorType(card.icon_armor, title, number(item.Armor), item.ArmorType_main);
  // The second armour is an addition to the first, hence the plus sign, and it gets a line only
  // when it is above zero.
  if (item.Armor_alt > 0)
    card.AddLineWithArmorType(card.icon_armor, title, "+" + number(item.Armor_alt),
                              item.ArmorType_alt);
}

// Books and quivers use the fields for armour and blocking for other values.
void addOffHandLines(Card& card, const SO_ItemShield& item) {
  const std::string amount = "+" + number(item.Armor);
  // DamageDefence is a fraction: 0.25 reads "25%". The sign is put in front later, since a book
  // lowers a cost and a shield raises a defence.
  const std::string share = number(item.DamageDefence * 100) + "%";
  if (item.EquipSlot == EquipmentSlots::Book) {
    if (item.Armor != 0) card.AddLine(card.icon_mana, card.loc_det_ManaMod.text(), amount);
    if (item.DamageDefence != 0)
      card.AddLine(card.icon_manaReduce, card.loc_det_Manareduce.text(), "-" + share);
  } else if (item.EquipSlot == EquipmentSlots::Arrows) {
    if (item.Armor != 0) card.AddLine(card.icon_damage, card.loc_det_DmgShort.text(), amount);
  } else if (item.EquipSlot == EquipmentSlots::Shield) {
    // A shield shows both lines even when a value is zero, unlike books and quivers, which leave
    // zeros out. An item in another slot gets no lines here.
    card.AddLine(card.icon_armor, card.loc_det_ArmorDefShort.text(), amount);
    card.AddLine(card.icon_shield, card.loc_det_ShieldMod.text(), "+" + share);
  }
}

// Each cast yields null when the item is of another class, so an item gets just the lines of its
// own kind, and one that matches none of these classes gets none.
void addLines(Card& card, const Ref<SO_Item>& item) {
  if (const auto weapon = as<SO_ItemWeapon>(item)) addWeaponLines(card, *weapon);
  if (const auto offHand = as<SO_ItemShield>(item)) addOffHandLines(card, *offHand);
  if (const auto body = as<SO_ItemBody>(item)) {
    addArmourLines(card, *body);
    if (body->Speed != 0)
      card.AddLine(card.icon_moveSpeed, card.loc_det_MoveSpeed.text(), signedPercent(body->Speed));
  }
  if (const auto head = as<SO_ItemHead>(item)) {
    addArmourLines(card, *head);
    // FOW_main counts in quarters: a value of 2 is shown as 2 * 0.25 * 100 = 50%.
    card.AddLine(card.icon_headView, card.loc_det_HeadView.text(),
                 number(head->FOW_main * 0.25f * 100) + "%");
  }
}

// --- Effects ---

void addGearEffects(Card& card, const Ref<SO_ItemEquip>& gear) {
  // A generic lambda, because the effects are read through each concrete class, while the levels
  // come from the common gear object. A failed cast arrives as null and is skipped.
  const auto addWithLevels = [&](const auto& item) {
    if (!item) return;
    for (const auto& effect : item->effects)
      addRow(card).Initialize(effect, true, false, &gear->effectsLvl);
  };
  addWithLevels(as<SO_ItemWeapon>(gear));
  addWithLevels(as<SO_ItemBody>(gear));
  addWithLevels(as<SO_ItemHead>(gear));
  addWithLevels(as<SO_ItemShield>(gear));
  if (const auto ring = as<SO_ItemRing>(gear))
    for (const auto& effect : ring->RingResultEffects) {
      // Rings go another way: the level is carried by the effect itself in customLvl, so it is put
      // into the title and the frame instead of being looked up in effectsLvl. The frame is set
      // after Initialize because it changes a row that is already filled.
      ItemEffectContainer& row = addRow(card);
      row.Initialize(effect, levelSuffix(*effect));
      row.UpdateBackgroundSprite(effect->customLvl);
    }
  // Free slots follow the real effects, one empty row for each.
  for (int i = 0; i < gear->emptySlotsCount; ++i) addRow(card).InitializeEmpty();
}

// Effect selects the class of asset to look for. Names that are not found are dropped silently;
// order and duplicates are kept.
template <class Effect>
std::vector<Ref<ItemEffect>> findEffects(const std::vector<std::string>& names) {
  std::vector<Ref<ItemEffect>> found;
  for (const std::string& name : names)
    if (const auto effect = engine::resources::find<Effect>(name)) found.push_back(effect);
  return found;
}

// Reads "path~level~skill". A negative skill is a slot, from -1. Empty if there is no such effect.
Ref<ItemEffectArtifact> ringEffectOf(std::string_view entry) {
  // Cuts the next part off the front of entry, so the calls below must stay in the order of the
  // format. For "A~2~-1" they return "A", "2" and "-1".
  const auto nextPart = [&] {
    const std::string_view part = entry.substr(0, entry.find('~'));
    // The extra 1 skips the separator. The last part has none, so the length is capped at what is
    // left; remove_prefix must not go beyond the end.
    entry.remove_prefix(std::min(part.size() + 1, entry.size()));
    return part;
  };
  const auto asset = engine::resources::find<ItemEffectArtifact>(nextPart());
  if (!asset) return {};
  // The level and skill are written into a copy, because the asset found by name is shared and
  // would otherwise keep the values of this one ring.
  const auto effect = engine::clone(asset);
  // The part is consumed even if it is not a number, in which case the copy keeps the level of the
  // asset.
  if (const auto level = engine::texts::wholeNumber(nextPart())) effect->customLvl = *level;
  const auto index = engine::texts::wholeNumber(nextPart());
  if (const auto ring = as<ItemEffectArt_RingSkill>(effect); ring && index) {
    // Slots are counted down from -1 so that they can't clash with skill index 0: -1 becomes slot
    // 0 and -3 becomes slot 2.
    if (*index < 0)
      ring->skillSlot = SkillType(-(*index + 1));
    else
      ring->GetSkillByIndex(*index);
  }
  return effect;
}

}  // namespace

void Card::ShowItemPreview(Ref<SO_Item> item, Qualities quality, int upgradeProgress) {
  // An earlier preview may still be waiting for its next frame. If it went on, it would add its
  // lines and effects to the card of the new item.
  stopAllRoutines();
  start(ShowItemPreviewRoutine(item, quality, upgradeProgress));
}

void Card::ShowItemPreview(Ref<SO_Item> item, Qualities quality, int upgradeProgress,
                           std::vector<std::string> effects) {
  stopAllRoutines();
  start(showWithNamedEffects(item, quality, upgradeProgress, std::move(effects)));
}

// Without an item it ends before ResetLines, so the old contents stay on the card.
engine::Routine Card::ShowBaseItemInfo(Ref<SO_Item> item, Qualities quality, int upgradeProgress) {
  if (!item) co_return;
  ResetLines();
  img_icon->picture = item->Icon;
  cursed_overlay->setActive(item->isCursed);
  label_title->text(item->InGameTitle());
  co_await engine::nextFrame();

  // Quality applies to equipment alone; other items get the look of COMMON1 whatever was passed
  // in.
  const auto gear = as<SO_ItemEquip>(item);
  showQuality(*this, gear ? quality : Qualities::COMMON1);
  label_sellPrice->text(number(item->PriceSell(), gear ? "N0" : ""));
  if (gear && quality != Qualities::COMMON1) {
    AddLine(icon_quality, loc_det_Quality.text(),
            engine::texts::translate("UI/Inventory/Rare" + std::to_string(int(quality)) + "_" +
                                     engine::enumName(gear->gender)));
    // The progress is appended to the quality line, so this has to run before addLines writes
    // further lines. A progress of 3 adds " (+3)".
    if (upgradeProgress > 0) AddValueLast(" (+" + std::to_string(upgradeProgress) + ")");
  }
  addLines(*this, item);
}

engine::Routine Card::ShowItemPreviewRoutine(Ref<SO_Item> item, Qualities quality,
                                             int upgradeProgress) {
  co_await ShowBaseItemInfo(item, quality, upgradeProgress);
  if (!item) co_return;
  for (const auto& curse : item->curseEffects) addRow(*this).Initialize(curse);
  // Curses switch the overlay on even if isCursed is not set. It is not switched off here, as
  // ShowBaseItemInfo has already applied the flag.
  if (!item->curseEffects.empty()) cursed_overlay->setActive(true);
  if (const auto gear = as<SO_ItemEquip>(item)) addGearEffects(*this, gear);
  if (const auto trash = as<SO_ItemTrash>(item))
    DisplayEffects({trash->ArtEffects.begin(), trash->ArtEffects.end()});
  UpdateScrollRectPosition();
}

engine::Routine Card::showWithNamedEffects(Ref<SO_Item> item, Qualities quality,
                                           int upgradeProgress, std::vector<std::string> effects) {
  co_await ShowBaseItemInfo(item, quality, upgradeProgress);
  // The class of the item decides which kind of effect the names are looked up as; entries for
  // rings have their own format with level and skill.
  if (as<SO_ItemWeapon>(item)) DisplayEffects(findEffects<ItemEffectWeapon>(effects));
  if (as<SO_ItemBody>(item) || as<SO_ItemHead>(item) || as<SO_ItemShield>(item))
    DisplayEffects(findEffects<ItemEffectArmor>(effects));
  if (as<SO_ItemRing>(item))
    for (const std::string& entry : effects)
      if (const auto effect = ringEffectOf(entry))
        addRow(*this).Initialize(effect, levelSuffix(*effect));
  UpdateScrollRectPosition();
}

// One step moves the position by a twentieth of its range from 0 to 1, where 1 is the top. Without
// rows there is nothing to move.
void Card::Scroll(float direction) {
  if (effectRows(*this).childCount() > 0)
    scroll_effects->value(scroll_effects->value() + engine::Vec2{0, direction * 0.05f});
}

// The counter and the children are reset together, since nextLine uses the counter as an index
// among them. The list also goes back to its top, so that a new item does not open half scrolled.
void Card::ResetLines() {
  lineTempIndex = 0;
  engine::destroyChildren(*root_stats);
  engine::destroyChildren(effectRows(*this));
  scroll_effects->value({0, 1});
}

// Uses the child at the write position if there is one and otherwise spawns another from the
// template. The line is activated explicitly, so an inactive one becomes visible too.
TextLineRich& Card::nextLine() {
  const auto line = lineTempIndex < root_stats->childCount()
                        ? root_stats->child(lineTempIndex)
                        : engine::spawn(template_statLine, root_stats);
  line->setActive(true);
  ++lineTempIndex;
  return *line->get<TextLineRich>();
}

void Card::AddLine(Ref<engine::Picture> icon, const std::string& title, const std::string& value) {
  AddLineWithArmorType(icon, title, value, c::ArmorTypes::None);
}

void Card::AddLineWithArmorType(Ref<engine::Picture> icon, const std::string& title,
                                const std::string& value, c::ArmorTypes armorType) {
  nextLine().UpdateData(title, value, icon, armorType);
}

void Card::AddLineWithDamageType(Ref<engine::Picture> icon, const std::string& title,
                                 const std::string& value, c::DamageTypes damageType) {
  nextLine().UpdateData(title, value, icon, damageType);
}

// lineTempIndex already points past the latest line, hence the minus one. Before the first line
// the call does nothing.
void Card::AddValueLast(const std::string& value) {
  if (lineTempIndex > 0) root_stats->child(lineTempIndex - 1)->get<TextLineRich>()->AddValue(value);
}

void Card::DisplayEffects(const std::vector<Ref<ItemEffect>>& list) {
  for (const auto& effect : list) addRow(*this).Initialize(effect, true, false, nullptr);
}

// Hides the list when it has no rows, then sets its place from the number of lines. A weapon with
// lines for quality, one damage, speed and critical chance has 4, which gives y -86 and height
// -362.
void Card::UpdateScrollRectPosition() {
  scroll_effects->object().setActive(effectRows(*this).childCount() > 0);
  const auto lines = std::size_t(root_stats->childCount());
  const ListPlace& place = listPlaces[std::min(lines, std::size(listPlaces) - 1)];
  engine::RectTransform& rect = *scroll_effects->get<engine::RectTransform>();
  rect.anchored = {0, place.y};
  // The list stretches with its parent, so these sizes are differences from it: -32 makes the list
  // 32 narrower than the parent.
  rect.size = {-32, place.height};
}
