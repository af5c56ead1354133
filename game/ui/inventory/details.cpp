// InventoryManager: the panel with all details of the selected item.
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/item_stats.h"
#include "game/ui/kit/text_line_rich.h"
#include "game/ui/rows/inventory_slot.h"
#include "game/ui/rows/item_effect_container.h"
#include "game/ui/settings/settings_manager.h"

using engine::as, engine::is, engine::Ref;
using engine::texts::translate;
using Item = Ref<SO_Item>;
using Screen = InventoryManager;

namespace {

// DisplayItemDetails passes this to destroyChildren, so that these rows outlast the change of
// items. It has to match the number of fixed rows at the start of the container.
constexpr int fixedRows = 3;  // in the effect list: description, skill, heading

ItemEffectContainer& addRow(Screen& screen) {
  return *engine::spawn(screen.EffectGO, screen.EffectsContainer)->get<ItemEffectContainer>();
}

// Turns on the title that DisplayItemDetails has turned off, so an item that adds no icon goes
// without it.
ItemEffectContainer& addIcon(Screen& screen) {
  screen.det_EfListTitle->setActive(true);
  return *engine::spawn(screen.EffectPreviewGo, screen.EffectsPreviewContainer)
              ->get<ItemEffectContainer>();
}

void addRingEffects(Screen& screen, const SO_ItemRing& ring) {
  for (const auto& effect : ring.RingResultEffects) {
    ItemEffectContainer& row = addRow(screen);
    row.Initialize(effect, levelSuffix(*effect));
    // The background shows the effect's level, except for a ring skill effect of the type
    // RingRainbow_AddSkillLvls, which keeps the one that Initialize gave it.
    if (!is<ItemEffectArt_RingSkill>(effect) ||
        effect->effect != ArtifactEffects::RingRainbow_AddSkillLvls)
      row.UpdateBackgroundSprite(effect->customLvl);
    addIcon(screen).Initialize(effect, true, true, nullptr);
  }
}

void addGearEffects(Screen& screen, const Ref<SO_ItemEquip>& gear) {
  // A generic lambda, so that one body serves the effect lists of the different gear classes. A
  // shield shows its weapon effects only if it has no effects of its own.
  const auto add = [&](const auto& effects) {
    for (const auto& effect : effects) {
      addRow(screen).Initialize(effect, true, false, &gear->effectsLvl);
      addIcon(screen).Initialize(effect, true, true, nullptr);
    }
  };
  if (const auto weapon = as<SO_ItemWeapon>(gear)) add(weapon->effects);
  if (const auto body = as<SO_ItemBody>(gear)) add(body->effects);
  if (const auto head = as<SO_ItemHead>(gear)) add(head->effects);
  if (const auto shield = as<SO_ItemShield>(gear))
    shield->effects.empty() ? add(shield->effectsWeapon) : add(shield->effects);
  for (int i = 0; i < gear->emptySlotsCount; ++i) {
    addRow(screen).InitializeEmpty();
    addIcon(screen).InitializeEmpty();
  }
  if (const auto ring = as<SO_ItemRing>(gear)) addRingEffects(screen, *ring);
}

// Unknown effects stay hidden. Only the forge knows which ones the player has discovered.
void addGemEffects(Screen& screen, const SO_ItemTrash& gem, const CraftingForgeUI& forge) {
  ItemEffectContainer::Levels levels;
  // A gem has one quality for all its effects, so each gets the same level. The map is filled
  // before the first row is drawn from it.
  for (const auto& effect : gem.GemEffects) levels[effect] = int(gem.Quality);
  for (const auto& effect : gem.GemEffects) {
    ItemEffectContainer& row = addRow(screen);
    // Needed here as well as in addIcon: a hidden effect gets a row but no icon, and would
    // otherwise stand without the title.
    screen.det_EfListTitle->setActive(true);
    if (!forge.EffectState_Get(effect)) {
      row.InitializeHiddenEffect(effect);
      continue;
    }
    row.Initialize(effect, true, false, &levels);
    if (const bool onArmour = is<ItemEffectArmor>(effect); onArmour || is<ItemEffectWeapon>(effect))
      row.AddTitleText(" <color=yellow>[" +
                           translate(onArmour ? "Items/EquipmentClass/Equipment"
                                              : "Items/EquipmentClass/Weapon") +
                           "]</color>",
                       true);
    addIcon(screen).Initialize(effect, true, true, nullptr);
  }
}

void addUsableEffect(Screen& screen, const SO_ItemUsable& item) {
  // The hero's bonus is a percentage and counts for potions alone: 25 gives a factor of 1.25,
  // while other usable items stay at 1. It is worked out separately for the strength and the
  // duration.
  const auto increaseFactor = [&](PerkEffectTypes perk) {
    const bool isPotion = item.usableType == SO_ItemUsable::UsableTypes::Potion;
    return isPotion ? 1 + float(screen.character->GetPassiveParam(perk)) * 0.01f : 1;
  };
  addRow(screen).Initialize(item.effect, increaseFactor(PerkEffectTypes::params_potionsEffs), false,
                            true, increaseFactor(PerkEffectTypes::params_potionsDuration));
}

// Returns the terms for "Unknown", in the right gender, and for the item's type.
std::pair<std::string, std::string> unknownTitle(const Item& item) {
  // An empty second term means that there is no word for the type, and drawUnknown then leaves it
  // out. Off-hand items are told apart by their slot first and by the hero's class second: the
  // same Book slot gives a "Grimoire" for NECROM and a "Book" for others.
  const std::string he = "UI/Words/UnknownItem_he", kinds = "Items/EquipmentClass/";
  if (const auto weapon = as<SO_ItemWeapon>(item))
    return {he, "Items/Types/weapon_" + engine::enumName(weapon->weaponTypeAdditional)};
  if (const auto body = as<SO_ItemBody>(item))
    return {he, "Items/Types/armor_" + engine::enumName(body->ArmorType_main)};
  if (is<SO_ItemHead>(item)) return {he, kinds + "Helmet"};
  if (is<SO_ItemRing>(item)) return {"UI/Words/UnknownItem_it", kinds + "Ring"};
  if (const auto offHand = as<SO_ItemShield>(item)) {
    const CharacterClasses owner = offHand->characterClass;
    if (offHand->EquipSlot == EquipmentSlots::Book)
      return {owner == CharacterClasses::WIZARD ? "UI/Words/UnknownItem_she" : he,
              kinds + (owner == CharacterClasses::NECROM ? "Grimoire" : "Book")};
    if (offHand->EquipSlot == EquipmentSlots::Arrows)
      return {"UI/Words/UnknownItemMany",
              kinds + (owner == CharacterClasses::HUNTER ? "Bolts" : "Arrows")};
    if (offHand->EquipSlot == EquipmentSlots::Shield) return {he, kinds + "Shield"};
  }
  if (const auto trash = as<SO_ItemTrash>(item))
    return {he, kinds + (!trash->GemEffects.empty() ? "craftGem"
                         : isIngot(*trash)          ? "craftItem"
                                                    : "Artifact")};
  return {he, ""};
}

// Takes the next line from those already under the root and spawns one only when they run out:
// with four lines there, indices 0 to 3 are reused and index 4 is new. The index moves on at once,
// so the line last handed out is lineTempIndex - 1.
TextLineRich& nextLine(Screen& screen) {
  const int index = screen.lineTempIndex++;
  const auto line = index < screen.detLinesRoot->childCount()
                        ? screen.detLinesRoot->child(index)
                        : engine::spawn(screen.detLineTemplate, screen.detLinesRoot);
  line->setActive(true);
  return *line->get<TextLineRich>();
}

}  // namespace

// Rebuilds the whole panel, also for an empty item, which leaves just the tips and the buttons.
// The order matters: reset what the last item left, draw, and then hide what the drawing did not
// use. Before the screen is set up or has a hero, nothing happens, and the item is not remembered
// either.
void Screen::DisplayItemDetails(Item item, float damageModifier) {
  if (!inited || !character) return;
  // Compared before lastItem is overwritten. A redraw of the same item therefore keeps the
  // player's scroll position.
  if (item != lastItem) DescriptionEffectsScroll->value({0, 1});
  lastItem = item;
  lastDamageModifier = damageModifier;
  for (const auto& label : {detTitle, detailsDescription}) {
    label->text("");
    label->colour = {0.95f, 0.95f, 0.95f, 1};
  }
  DetLinesResetIndex();
  canBeMinimized = false;
  det_EfListTitle->setActive(false);
  detailsCustomSkillContainer->setActive(false);
  engine::destroyChildren(*EffectsContainer, fixedRows);
  engine::destroyChildren(*EffectsPreviewContainer);

  inputTips_pc->setActive(!item && PlayerInputManager::inputTypeOf(playerID()) == InputTypes::PC);
  inputTips_pc->get<engine::Label>()->text(
      translate(CurrentState == InventoryStates::crafting ? "UI/Forge/BagTips"
                : showsTradersItems()                     ? "UI/Trade/MouseTipsBuy"
                : isSellingAllowed()                      ? "UI/Trade/MouseTipsSell"
                                                          : "UI/Inventory/MouseTips"));
  detailsPreview->object().parent()->setActive(bool(item));
  if (item) {
    detailsPreview->Initialize(0, item);
    item->isHidden ? drawUnknown(item) : drawKnown(item);
  }
  drawButtons(item);
  // This and the two steps below depend on the result of the drawing, so they stay at the end.
  // Clearing the lines any earlier would hide ones about to be filled, or leave old values
  // showing.
  gamepadIcon_minimizeDescr->setActive(canBeMinimized);
  DetLinesClearRest();
  detailsDescription->object().setActive(!engine::texts::isBlank(detailsDescription->text()));
}

// Repeats the last call with the same damage modifier, for when the item or the hero has changed.
// Does nothing if no item is shown.
void Screen::RedrawDetails() {
  if (lastItem) DisplayItemDetails(lastItem, lastDamageModifier);
}

void Screen::drawKnown(const Item& item) {
  const auto usable = as<SO_ItemUsable>(item);
  // The title comes first because the artifact effects below put its text in brackets behind their
  // own. A stack of three adds " (x3)", a single item no count.
  detTitle->text(item->InGameTitle() +
                 (usable && usable->count > 1 ? " (x" + std::to_string(usable->count) + ")" : ""));
  drawDescription(item);
  drawLines(item);
  if (const auto gear = as<SO_ItemEquip>(item)) addGearEffects(*this, gear);
  if (usable && usable->effect) addUsableEffect(*this, *usable);
  if (const auto trash = as<SO_ItemTrash>(item)) {
    for (const auto& effect : trash->ArtEffects)
      addRow(*this).Initialize(effect, " (" + detTitle->text() + ")");
    // Without a forge there is no telling which effects are discovered, so none of the gem's are
    // listed.
    if (CraftingForgeUI::Instance) addGemEffects(*this, *trash, *CraftingForgeUI::Instance);
  }
  for (const auto& curse : item->curseEffects) addRow(*this).Initialize(curse);
}

void Screen::drawUnknown(const Item& item) {
  const auto [unknown, kind] = unknownTitle(item);
  detTitle->colour = {1, 1, 1, 1};
  detTitle->text(translate(unknown) + " " + (kind.empty() ? "" : translate(kind)));
  detailsDescription->text("<color=yellow>" + translate("Items/Descriptions/unknownItem") +
                           "</color>");
  DetLinesAdd(loc_detIcon_Price, loc_det_Price.text(), "???");
  if (is<SO_ItemEquip>(item)) DetLinesAdd(loc_detIcon_Quality, loc_det_Quality.text(), "???");
}

// --- Lines of values, which are reused ---

void Screen::DetLinesAdd(Ref<engine::Picture> icon, const std::string& textTitle,
                         const std::string& textValue, c::DamageTypes customDamageType) {
  nextLine(*this).UpdateData(textTitle, textValue, icon, customDamageType);
}

void Screen::DetLinesAdd(Ref<engine::Picture> icon, const std::string& textTitle,
                         const std::string& textValue, c::ArmorTypes armorType) {
  nextLine(*this).UpdateData(textTitle, textValue, icon, armorType);
}

// Adds to the line most recently filled, so it has to follow its DetLinesAdd directly. Before the
// first line of an item it does nothing.
void Screen::DetLinesAddValueLast(const std::string& value) {
  if (lineTempIndex > 0)
    detLinesRoot->child(lineTempIndex - 1)->get<TextLineRich>()->AddValue(value);
}

void Screen::DetLinesClearRest() {
  for (int i = lineTempIndex; i < detLinesRoot->childCount(); ++i)
    detLinesRoot->child(i)->setActive(false);
}
