// CraftingForgeUI: the values before and after the work, and the lists of effects.
#include "engine/scene/children.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/replace_text.h"
#include "game/heroes/character.h"
#include "game/ui/forge/forge_work.h"
#include "game/ui/kit/display.h"
#include "game/ui/rows/item_effect_container.h"
#include "game/ui/rows/item_stat_line.h"

using engine::as, engine::coloured, engine::is, engine::Ref;
using engine::texts::translate;
using forge::Item, forge::Work;
using Forge = CraftingForgeUI;
using List = Ref<engine::SceneObject>;
using Stats = Forge::ItemStats;

namespace {

// Fills the forge's lists: the values before and after the work, the effects a gem would bring,
// and the description with the effects of the item shown. drawComparison picks what to compare
// from the kinds of the two items and returns a text if something stands in the way, or an empty
// one. drawDescription fills the other list, with either the result or the first item. Both clear
// their lists before adding rows from the screen's templates. Effects and recipes the player
// hasn't discovered get rows that hide what they are.
constexpr const char* smithy = "Fortress/Buildings/CampForge";
constexpr const char* enchanter = "Fortress/Buildings/CampForgeEnchanter";

// --- Values ---

struct Value {
  Stats stat;
  float amount;
  // A value of 0 still keeps its place in the list, because two items are compared by position.
  bool optional = false;  // hidden if 0
};
using Values = std::vector<Value>;

// Types other than magic and elemental count as physical.
Stats statOf(c::ArmorTypes type) {
  return type == c::ArmorTypes::Magic       ? Stats::Defence_Mag
         : type == c::ArmorTypes::Elemental ? Stats::Defence_Elem
                                            : Stats::Defence_Phys;
}

Stats statOf(c::DamageTypes type) {
  // Relies on both enums having the same order, with the stats 10 higher: damage type 3 becomes
  // stat 13. Anything outside the range from Damage_Mag to Damage_Electricity is shown as
  // physical, so a new type needs a matching stat inside it.
  const auto stat = Stats(int(type) + 10);
  return stat >= Stats::Damage_Mag && stat <= Stats::Damage_Electricity ? stat : Stats::Damage_Phys;
}

// Lists the values in a fixed order for each kind of item. drawValues pairs two lists by index, so
// a value that may be 0 is marked optional and not left out.
Values valuesOf(const Item& item) {
  Values values;
  const auto add = [&](Stats stat, float amount, bool optional = false) {
    values.push_back({stat, amount, optional});
  };
  const auto addArmour = [&](const auto& armour) {
    add(statOf(armour.ArmorType_main), float(armour.Armor));
    add(statOf(armour.ArmorType_alt), float(armour.Armor_alt), true);
  };
  if (const auto gear = as<SO_ItemEquip>(item)) add(Stats::Quality, float(int(gear->Quality)));
  if (const auto head = as<SO_ItemHead>(item)) {
    addArmour(*head);
    // Turns quarters into a percentage: an FOW_main of 3 becomes 75.
    add(Stats::FoV_main, head->FOW_main * 0.25f * 100);
  } else if (const auto body = as<SO_ItemBody>(item)) {
    addArmour(*body);
    add(Stats::Speed_movement, body->Speed);
  } else if (const auto weapon = as<SO_ItemWeapon>(item)) {
    // The fraction is cut off, not rounded, so 12.7 shows as 12.
    add(statOf(weapon->damageTypeMain), std::trunc(weapon->MiddleDamage()));
    add(statOf(weapon->damageTypeSecondary), weapon->MiddleDamageSecondary(), true);
    add(Stats::Speed_attack, weapon->SpeedAttack());
  } else if (const auto shield = as<SO_ItemShield>(item)) {
    // Quivers and books are shields by class and differ only in their slot. The same Armor number
    // therefore stands for damage, a book's modifier or defence.
    const bool isQuiver = shield->EquipSlot == EquipmentSlots::Arrows;
    const bool isBook = shield->EquipSlot == EquipmentSlots::Book;
    add(isQuiver ? Stats::Damage_Phys
        : isBook ? Stats::Book_mp_mod
                 : Stats::Defence_Phys,
        std::trunc(shield->Armor));
    // A quiver has no second value, so its list is one shorter than that of a shield or a book.
    if (!isQuiver)
      add(isBook ? Stats::Book_mp_reduce : Stats::Defence_Shield, shield->DamageDefence);
  } else if (const auto usable = as<SO_ItemUsable>(item); usable && usable->effect) {
    add(Stats::UsableValue, std::trunc(usable->effect->_value));
    add(Stats::UsableTime, usable->effect->_time, true);
  }
  return values;
}

// Compares the kinds of effect, not their strength.
bool haveSameEffect(const Item& first, const Item& second) {
  const auto effectOf = [](const Item& item) {
    const auto usable = as<SO_ItemUsable>(item);
    return usable ? usable->effect : nullptr;
  };
  const auto one = effectOf(first), other = effectOf(second);
  // False if either item is missing or has no effect, so the caller may pass a null result.
  return one && other && one->buffType == other->buffType;
}

// Passing no next item leaves the second list empty, and each row then gets noNextValue in place
// of a comparison.
void drawValues(Forge& screen, const Item& shown, const Item& next, bool isNew) {
  const Values now = valuesOf(shown), then = valuesOf(next);
  for (std::size_t i = 0; i < now.size(); ++i)
    if (!now[i].optional || now[i].amount > 0)
      engine::spawn(screen.statsTemplate, screen.statsRoot)
          ->get<CraftingForgeUI_ItemStat>()
          ->SetValue(now[i].stat, now[i].amount,
                     i < then.size() ? then[i].amount : CraftingForgeUI_ItemStat::noNextValue,
                     isNew);
}

// --- Effects ---

ItemEffectContainer& addRow(const Forge& screen, const List& list) {
  const auto row = engine::spawn(screen.effectsTemplate, list)->get<ItemEffectContainer>();
  // Off by default, so that only addGearRows, which knows what may be removed, switches the button
  // on.
  row->EnableRemoveEffectButton(false);
  return *row;
}

// Tells the player whether an effect belongs to armour or weapons. Other effects get no tag.
std::string kindTag(const Ref<ItemEffect>& effect) {
  const char* term = is<ItemEffectArmor>(effect)    ? "Items/EquipmentClass/Equipment"
                     : is<ItemEffectWeapon>(effect) ? "Items/EquipmentClass/Weapon"
                                                    : nullptr;
  return term ? " " + coloured("yellow", "[" + translate(term) + "]") : "";
}

void addGemRow(const Forge& screen, const List& list, const SO_ItemTrash& gem,
               const Ref<ItemEffect>& effect, bool isOnItem) {
  ItemEffectContainer& row = addRow(screen, list);
  // An effect not yet unlocked gives away neither its level nor its tag. Setting it into gear for
  // the first time unlocks it.
  if (!screen.EffectState_Get(effect)) return row.InitializeHiddenEffect(effect);
  ItemEffectIntDictionary levels;
  // The gem's own quality serves as the level, since the effect has no entry in any gear yet.
  levels[effect] = int(gem.Quality);
  row.Initialize(effect, true, false, &levels);
  row.AddTitleText(isOnItem
                       ? coloured("red", " (" + translate("UI/Warning/ForgeAlreadyAdded") + ")")
                       : kindTag(effect),
                   true);
}

// The gem's effects and the item's values take turns, so exactly one of the two is switched on.
void showGemPanel(Forge& screen, bool on) {
  display::show(screen.scroll_effectsLeft, on);
  screen.statsRoot->setActive(!on);
}

// Shows what the gem would add to the gear. Returns why that is impossible, or an empty text.
std::string drawGemForGear(Forge& screen, const SO_ItemTrash& gem, const Item& gear) {
  // Returns before the panel is switched, so the gem's effects stay hidden until the enchanter is
  // built.
  if (forge::enchanterLevel() < 1) return forge::requirement(enchanter);
  showGemPanel(screen, true);
  const forge::Effects added = forge::newEffects(gem, gear);
  // Lists all fitting effects, and those missing from added are marked as already there. If a gem
  // fits with two effects and the gear has one of them, one row is red, one is normal and the work
  // stays possible.
  for (const auto& effect : forge::fittingEffects(gem, gear))
    addGemRow(screen, screen.effectsRoot_statsUp, gem, effect,
              std::ranges::count(added, effect) == 0);
  if (!added.empty()) return "";
  return forge::dashed(engine::texts::upper(translate("UI/Warning/ForgeNoEffects")));
}

// Shows the effects of a gem. Returns what is missing to use it, or an empty text.
std::string drawGem(Forge& screen, const SO_ItemTrash& gem) {
  showGemPanel(screen, true);
  for (const auto& effect : gem.GemEffects)
    addGemRow(screen, screen.effectsRoot_statsUp, gem, effect, false);
  // The rows are drawn in any case, so the player can see what the gem holds before the enchanter
  // reaches level 3.
  return forge::enchanterLevel() < 3 ? forge::requirement(enchanter, 3) : "";
}

void addGearRows(const Forge& screen, const List& list, const Ref<SO_ItemEquip>& gear,
                 bool hidden) {
  // Removing takes an enchanter of level 2 or more and an empty second slot, so it can't get mixed
  // up with a planned work.
  const bool canRemove = forge::enchanterLevel() > 1 && !screen.selectedItem_2;
  forge::withEffectList(gear, [&](auto& item) {
    for (const Ref<ItemEffect> effect : item.effects) {
      ItemEffectContainer& row = addRow(screen, list);
      if (hidden) {
        row.InitializeHiddenEffect(effect);
        continue;
      }
      row.Initialize(effect, true, false, &item.effectsLvl);
      row.EnableRemoveEffectButton(
          canRemove && std::ranges::none_of(item.defaultEffects, [&](const auto& inborn) {
            return inborn->path == effect->path;
          }));
    }
  });
  // Free slots get rows too, even for a hidden item.
  for (int i = 0; i < gear->emptySlotsCount; ++i) addRow(screen, list).InitializeEmpty();
}

void addUsableRow(const Forge& screen, const List& list, const SO_ItemUsable& item, bool hidden) {
  if (hidden) return addRow(screen, list).InitializeHiddenEffect({});
  const auto hero = GameManager::Instance->Player_Mine(screen._playerID);
  // Turns a perk's percentage into a factor: 25 becomes 1.25. It stays 1 for items other than
  // potions and when there is no hero.
  const auto increaseFactor = [&](PerkEffectTypes perk) {
    const bool counts = hero && item.usableType == SO_ItemUsable::UsableTypes::Potion;
    return counts ? 1 + float(hero->GetPassiveParam(perk)) / 100 : 1;
  };
  addRow(screen, list)
      .Initialize(item.effect, increaseFactor(PerkEffectTypes::params_potionsEffs), false, true,
                  increaseFactor(PerkEffectTypes::params_potionsDuration));
}

}  // namespace

// The order of the cases matters. A recipe for gear comes before the gem and gear cases, because
// its ingredients may fit those as well.
std::string forge::drawComparison(Forge& screen, const Work& work) {
  showGemPanel(screen, false);
  engine::destroyChildren(*screen.statsRoot);
  engine::destroyChildren(*screen.effectsRoot_statsUp);
  const Item first = screen.selectedItem_1;
  // Null if the work can't be done, so the rows below then show no value to compare with.
  const Item next = work.canCraft ? work.result : nullptr;
  const auto gear = asGear(first);
  if (work.isRecipe() && is<SO_ItemEquip>(work.result)) {
    drawValues(screen, work.result, {}, true);
  } else if (const auto gem = asGem(screen.selectedItem_2); gem && gear) {
    return drawGemForGear(screen, *gem, gear);
  } else if (gear) {
    drawValues(screen, gear, work.addsOnlyPoints() ? nullptr : next, false);
    // Gear of quality 2 needs a smith of level 3 for the next step. With a smith of level 2 the
    // values are still drawn, but the text returned blocks the purchase.
    if (next && int(gear->Quality) >= smithLevel())
      return requirement(smithy, int(gear->Quality) + 1);
  } else if (is<SO_ItemUsable>(first) && is<SO_ItemUsable>(work.result)) {
    // Two different effects have values that can't be compared, so the next value is left out.
    drawValues(screen, first, haveSameEffect(first, next) ? next : nullptr, false);
  } else if (asGem(first) && !work.isRecipe()) {
    return drawGem(screen, *asGem(first));
  }
  return "";
}

// Keeps the first child of the list, which is the line of text, and builds the rows anew behind
// it.
void forge::drawDescription(Forge& screen, const Work& work) {
  engine::destroyChildren(*screen.effectsRoot, 1);
  const Item first = screen.selectedItem_1;
  const bool showsResult = (work.result || asGem(first)) && !work.addsOnlyPoints();
  // Null for a gem without a result, because drawComparison already lists that gem's effects in
  // the other panel. The last text case below reads listed only when the first item exists and
  // isn't a gem, and then it is set.
  const Item listed = showsResult ? work.result : first;
  const bool unknown = work.isRecipe() && !screen.IsRecipeKnown(work.recipeType, work.recipeIndex);
  std::string text;
  if (unknown)
    text = "<i>" + coloured("yellow", translate("UI/Warning/ForgeCombine")) + "</i>";
  else if (!first)
    text = replaceAll(replaceAll(translate("Tips/UI/ForgeHelp"), "{[BUILDING]}", translate(smithy)),
                      "{[BUILDING_2]}", translate(enchanter));
  else if (!asGem(first) && !listed->descriptionLocalized.text().empty())
    text = listed->GetDescription(false);
  const auto line = screen.effectsRoot->child(0);
  line->setActive(!text.empty());
  line->get<engine::Label>()->text(text);
  screen.DrawItemEffectsInContainer(listed, screen.effectsRoot, unknown);
}

// Only appends, so the caller clears the list first. A null item adds nothing.
void Forge::DrawItemEffectsInContainer(Item item, List effectsRootLocal, bool unknownItem) {
  if (!item) return;
  const List& list = effectsRootLocal;
  const auto material = as<SO_ItemTrash>(item);
  if (const auto gear = as<SO_ItemEquip>(item)) {
    addGearRows(*this, list, gear, unknownItem);
  } else if (const auto usable = as<SO_ItemUsable>(item); usable && usable->effect) {
    addUsableRow(*this, list, *usable, unknownItem);
  } else if (material && material->Artifact) {
    for (const Ref<ItemEffect> effect : material->ArtEffects)
      unknownItem ? addRow(*this, list).InitializeHiddenEffect(effect)
                  : addRow(*this, list).Initialize(effect, "");
  } else if (material) {
    // These rows follow what the player has unlocked for each effect, not unknownItem.
    for (const auto& effect : material->GemEffects)
      addGemRow(*this, list, *material, effect, false);
  }
  // Curses come last and apply to every kind of item, so they stand outside the cases above.
  if (!item->isCursed) return;
  for (const auto& curse : item->curseEffects)
    unknownItem ? addRow(*this, list).InitializeHiddenEffect(curse)
                : addRow(*this, list).Initialize(curse);
}
