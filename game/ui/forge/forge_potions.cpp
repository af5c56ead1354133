// CraftingForgeUI: combining all of the hero's potions at once.
#include <map>

#include "engine/animation/tween.h"
#include "engine/scene/children.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/ui/forge/forge_work.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/kit/window.h"
#include "game/ui/rows/item_short_data_ui.h"
#include "game/ui/rows/item_stat_line.h"

using engine::as, engine::Ref;
using Forge = CraftingForgeUI;
using Potion = Ref<SO_ItemUsable>;
using Potions = Forge::Potions;

namespace {

// Combines the hero's potions in pairs, where two of a kind make one of the product named by their
// forge_customResult. The window shows the potions before and after a single pass, and its buttons
// run either one pass or as many as find a pair. The calculation works on copies with one entry
// for each kind, so the inventory stays untouched until CombinePotions_Confirm. That method swaps
// the old potions for the new ones and opens the preview again with what the hero then has. The
// preview and the buttons use the same calculation, so what is shown is what is made.
constexpr int alchemistNeeded = 4;
constexpr engine::Colour grey{0.5f, 0.5f, 0.5f, 1};

bool isPresent(const Potion& potion) {
  return potion && !potion->Name.empty() && potion->count > 0;
}

// The list has one entry for each kind of potion.
void add(Potions& list, const Potion& kind, int count) {
  // Drops empty amounts, so callers can pass a remainder of 0 without a test of their own.
  if (count < 1) return;
  const auto found =
      std::ranges::find_if(list, [&](const Potion& own) { return own->Name == kind->Name; });
  if (found != list.end())
    (*found)->count += count;
  else
    list.emplace_back(SO_ItemUsable::Copy(kind))->count = count;
}

// A single potion has no product, since it takes two. The result is also null for a kind that
// can't be combined.
Potion productOf(const Potion& group) {
  return group->count > 1 ? as<SO_ItemUsable>(group->forge_customResult) : nullptr;
}

// Stacks are first summed by kind, so that halves left in separate stacks find each other: stacks
// of 3 and 3 make 3 products, while each alone would make 1 and leave 1 over.
Potions combinedOnce(const Potions& potions) {
  Potions groups, result;
  for (const Potion& potion : potions)
    if (isPresent(potion)) add(groups, potion, potion->count);
  for (const Potion& group : groups) {
    const Potion product = productOf(group);
    // Products go into result, not groups, so they wait for the next pass. If A makes B and B
    // makes C, 2 A and 2 B become 1 B and 1 C.
    if (product) add(result, product, group->count / 2);
    // Of 5 potions, 2 products were made above and 1 potion stays. A kind without a product keeps
    // its full count.
    add(result, group, product ? group->count % 2 : group->count);
  }
  return result;
}

// Sums by name, so neither the order of the list nor its split into stacks makes a difference to
// the callers.
std::map<std::string, int> unitsOf(const Potions& potions) {
  std::map<std::string, int> units;
  for (const Potion& potion : potions)
    if (isPresent(potion)) units[potion->Name] += potion->count;
  return units;
}

// Items from home only leave their shelf there when they are used, as these potions are now.
void takeOffShelves(const Character& hero, const Potions& before, const Potions& after) {
  // The net loss of each kind is taken once. With stacks of 3 and 2 before and 1 left after, the
  // first stack takes 4. The exchange has then set the kind to 0, so the second stack gives -1 and
  // is skipped.
  std::map<std::string, int> had = unitsOf(before), left = unitsOf(after);
  for (const Potion& potion : before)
    if (const int used = std::exchange(had[potion->Name], 0) - left[potion->Name]; used > 0)
      carried::takeFromShelf(hero, potion, used);
}

ItemShortDataUI& addRow(const Forge& screen, const Ref<engine::SceneObject>& list,
                        const Potion& potion) {
  const auto row = engine::spawn(screen.potionRowTemplate, list)->get<ItemShortDataUI>();
  row->Initialize(potion, potion->count);
  return *row;
}

// Returns whether any potions can be combined.
bool drawPreview(Forge& screen, const Potions& before) {
  const auto left = screen.combinePotionsPreview_prevRoot;
  const auto right = screen.combinePotionsPreview_resultRoot;
  engine::destroyChildren(*left);
  // The first child is the label that explains why nothing can be combined, so it is kept and only
  // switched on or off.
  engine::destroyChildren(*right, 1);
  for (const Potion& potion : before) addRow(screen, left, potion);

  const Potions once = combinedOnce(before);
  const bool isBuilt = forge::alchemistLevel() >= alchemistNeeded;
  // If a pass changes no amount, there was no pair to combine.
  const bool possible = isBuilt && !Forge::Inventory_ArePotionsListsEqual(before, once);
  right->child(0)->setActive(!possible);
  right->child(0)->get<engine::Label>()->text(
      isBuilt ? forge::dashed(engine::texts::translate("UI/Warning/CombinePotions_Fail"))
              : forge::requirement("Fortress/Buildings/CampForgeAlchemist", alchemistNeeded));
  if (!possible) return false;
  auto had = unitsOf(before);
  for (const Potion& potion : once) {
    // Kinds the hero didn't have count as 0 before, so new products stand out as well. From 5
    // potions, the 2 products are bright and the 1 left over is grey.
    const bool grows = potion->count > had[potion->Name];
    addRow(screen, right, potion)
        .UpdateColor(grows ? forge::white : grey, grows ? betterValueColour : grey);
  }
  return true;
}

// Returns the potions with their counts, one per line. For the button that combines repeatedly,
// because the window's list only shows the result of one pass.
std::string namesOf(const Potions& potions) {
  std::string names;
  for (const Potion& potion : potions) {
    // The break goes before each entry but the first, so the text doesn't end with an empty line.
    if (!names.empty()) names += '\n';
    names += potion->InGameTitle();
    if (potion->count > 1) names += " (x" + std::to_string(potion->count) + ")";
  }
  return names;
}

void combine(Forge& screen, bool toTheEnd) {
  using Statistics = CharacterStatisticDatabase;
  const Potions potions = screen.Inventory_GetAllPotions();
  int depth = 0;
  const Potions result = Forge::Inventory_GetCombinedPotions(potions, toTheEnd, depth);
  // depth counts the passes after the first, hence the <=. A depth of 2 means three passes and
  // adds three to the statistic.
  for (int pass = 0; pass <= depth; ++pass)
    Statistics::AddValue_All_Simple(Statistics::StatisticTypesChilds::crafting_potions, false);
  screen.CombinePotions_Confirm(potions, result);

  const auto panel = screen.combinePotionButton_Once->object().parent();
  // A quick second press can interrupt the last punch halfway. Ending it and restoring the scale
  // keeps the panel from staying at a wrong size.
  engine::tween::kill(panel);
  panel->localScale(1);
  engine::tween::punchScale(panel, {0.1f, 0.1f}, 0.3f, 10, 1);
  forge::playOneOf(screen.SFX_craftFinish_potion);
}

}  // namespace

// Gives one entry for each stack in the inventory, so a kind can occur several times. Without a
// hero the list is empty.
Potions Forge::Inventory_GetAllPotions() const {
  Potions potions;
  if (const auto hero = GameManager::Instance->Player_Mine(_playerID))
    for (const auto& item : hero->inventory)
      if (const Potion potion = as<SO_ItemUsable>(item);
          potion && potion->usableType == SO_ItemUsable::UsableTypes::Potion)
        potions.push_back(potion);
  return potions;
}

// recursionCount is set to the number of passes after the first, and to 0 if recursive is false.
Potions Forge::Inventory_GetCombinedPotions(const Potions& potions, bool recursive,
                                            int& recursionCount) {
  Potions result = combinedOnce(potions);
  const auto combines = [](const Potion& group) { return static_cast<bool>(productOf(group)); };
  // Each extra pass turns at least one pair into a single potion, so the total falls and the loop
  // ends. If A makes B and B makes C, which has no product, 4 A become 2 B and then 1 C, with a
  // recursionCount of 1.
  for (recursionCount = 0; recursive && std::ranges::any_of(result, combines); ++recursionCount)
    result = combinedOnce(result);
  return result;
}

// Compares amounts per name, so a stack of 5 equals stacks of 3 and 2.
bool Forge::Inventory_ArePotionsListsEqual(const Potions& list1, const Potions& list2) {
  return unitsOf(list1) == unitsOf(list2);
}

void Forge::CombinePotionWarning_Show() {
  if (isWorking()) return;
  // CombinePotions_Confirm calls this method with the window already open, and then only the
  // contents are renewed.
  if (!combinePotionWarning_UI->show) combinePotionWarning_UI->Show();
  const Potions before = Inventory_GetAllPotions();
  const bool possible = drawPreview(*this, before);
  int depth = 0;
  combinePotionButton_Max->get<TipOnSelect>()->customText =
      namesOf(Inventory_GetCombinedPotions(before, true, depth));
  combinePotionButton_Once->interactable(possible);
  // If one pass already gives the final result, the Max button is hidden and this one stands in
  // the middle. Otherwise it moves left to make room.
  combinePotionButton_Once->get<engine::RectTransform>()->anchored.x = depth < 1 ? 0 : -150;
  combinePotionButton_Max->interactable(possible);
  display::show(combinePotionButton_Max, depth >= 1);
  show::menuSound(sfx_onShow_potion);
}

void Forge::CombinePotionWarning_Hide() {
  restartReadingTime();
  combinePotionWarning_UI->Hide();
  focusSlot(true);
  show::menuSound(sfx_onHide_potion);
}

void Forge::CombinePotionsButton_OnceConfirm() { combine(*this, false); }

void Forge::CombinePotionsButton_MaxConfirm() { combine(*this, true); }

void Forge::CombinePotions_Confirm(const Potions& potions, const Potions& resultPotions) {
  const auto hero = GameManager::Instance->Player_Mine(_playerID);
  if (!hero) return;
  // The old list holds the hero's own stacks, so their counts are compared before anything is
  // taken from them.
  takeOffShelves(*hero, potions, resultPotions);
  for (const Potion& potion : potions) carried::take(*hero, potion, potion->count);
  // AddItem splits them into full stacks.
  for (const Potion& potion : resultPotions) hero->AddItem(potion, {}, true, false);
  CombinePotionWarning_Show();
}
