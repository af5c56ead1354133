/*
 * Holds the fixed table of actions that an author can pick, and answers questions about it. The
 * lists of labels and of types both follow the table's order, so a position in one fits the same
 * position in the other. The table keeps English text; labels are translated when they are asked
 * for, and a label can be turned back into its type. Creating a default action doesn't use the
 * table: it fills a fresh record according to the type alone.
 */
#include "game/scenario/actions/action_catalog.h"

#include <algorithm>

#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/foundation/lists.h"
#include "game/foundation/players_language.h"
#include "game/scenario/model/parse.h"

using Types = QD_ActionData::ActionTypes;

// The order of the rows is the order in which the methods below return them. The last number rises
// by ten per row, but nothing here sorts by it. Rows of one category stand together.
static constexpr QD_ActionPaletteItem palette[] = {
    {Types::Wait, "Timing", "Wait", "Pause the action flow for a number of seconds.", 10},
    {Types::StartTimer, "Timing", "Start Timer", "Start a named timer that emits On Timer Elapsed.",
     20},
    {Types::VariableOperation, "Variables", "Variable Operation",
     "Set or modify a scenario variable.", 30},
    {Types::SpawnCreature, "Creatures", "Spawn Creatures",
     "Spawn one or more creatures on the map.", 40},
    {Types::EditCreature, "Creatures", "Edit Creature",
     "Modify HP, stats, size, teleport, kill, or open properties for a map/spawn creature.", 50},
    {Types::SpawnObject, "Objects", "Spawn Objects", "Spawn map objects from prefabs.", 60},
    {Types::EditObject, "Objects", "Edit Object",
     "Enable, disable, destroy, command, or open properties for a map/spawn object.", 70},
    {Types::ShowMessage, "UI & Messages", "Show Message", "Show a modal message to the player.",
     80},
    {Types::ShowNotification, "UI & Messages", "Show Notification", "Show a short notification.",
     90},
    {Types::ShowCustomButtons, "UI & Messages", "Show Custom Buttons",
     "Open a custom button menu with optional costs.", 100},
    {Types::ScenarioObjectiveOperation, "Objectives", "Scenario Objective Operation",
     "Set, clear, or update HUD scenario objectives.", 110},
    {Types::AddPerkProgress, "Progress & Rewards", "Add Perk Progress",
     "Grant perk progress to the player.", 120},
    {Types::Victory, "Map Result", "Victory", "End the map with a victory.", 130},
    {Types::Defeat, "Map Result", "Defeat", "End the map with a defeat.", 140},
    {Types::EmitCustomEvent, "Signals", "Emit Custom Event", "Emit a custom scenario event by id.",
     150},
    {Types::StopExecution, "Execution", "Stop Execution",
     "Stops the current trigger execution immediately. Following actions in this trigger are "
     "skipped.",
     160},
    {Types::Break, "Execution", "Break Current Block",
     "Exits the nearest If, Switch, or Loop block. If used inside If within a Loop, it exits the "
     "If block, not the Loop.",
     170},
    {Types::Continue, "Execution", "Continue",
     "Skips the rest of the current loop iteration. Can be placed inside If/Switch only if they "
     "are inside a Loop.",
     180},
};
// Names in the enumeration's text are separated by commas, so 18 kinds have 17 commas, plus one. A
// new kind without a row stops the build. Only the counts are compared, so each row needs a kind
// of its own.
static_assert(std::size(palette) == std::ranges::count(enumText(Types{}), ',') + 1,
              "authors choose each kind of action here");

// The table is static, so the span stays valid for the whole run.
std::span<const QD_ActionPaletteItem> QD_ScenarioActionCatalog::PaletteItems() { return palette; }

const std::vector<std::string>& QD_ScenarioActionCatalog::Categories() {
  // Built at the first call and then reused. Categories keep the order of their first row, and the
  // two rows of "Timing" give one entry.
  static const std::vector<std::string> categories = [] {
    std::vector<std::string> found;
    for (const QD_ActionPaletteItem& item : palette)
      if (!contains(found, item.category)) found.push_back(item.category);
    return found;
  }();
  return categories;
}

std::vector<QD_ActionPaletteItem> QD_ScenarioActionCatalog::GetItemsInCategory(
    std::string_view category) {
  // Returns copies. The name must match the table's English text exactly, including case; an
  // unknown one gives an empty list.
  std::vector<QD_ActionPaletteItem> items;
  for (const QD_ActionPaletteItem& item : palette)
    if (item.category == category) items.push_back(item);
  return items;
}

// The pointer leads into the static table, so callers may keep it but don't own it. Null means
// that no row has this type.
const QD_ActionPaletteItem* QD_ScenarioActionCatalog::TryGetItem(Types actionType) {
  for (const QD_ActionPaletteItem& item : palette)
    if (item.actionType == actionType) return &item;
  return nullptr;
}

std::string QD_ScenarioActionCatalog::GetDisplayName(Types actionType) {
  const QD_ActionPaletteItem* item = TryGetItem(actionType);
  // A type without a row still gets a readable text, the name of its enumerator.
  return item ? item->displayName : engine::enumName(actionType);
}

// Label n belongs to type n of BuildPaletteActionTypeOrder, so a chosen index can be looked up
// there.
std::vector<std::string> QD_ScenarioActionCatalog::BuildPaletteDropdownLabels() {
  std::vector<std::string> labels;
  for (const QD_ActionPaletteItem& item : palette) labels.push_back(GetDropdownLabel(item));
  return labels;
}

std::vector<Types> QD_ScenarioActionCatalog::BuildPaletteActionTypeOrder() {
  std::vector<Types> types;
  for (const QD_ActionPaletteItem& item : palette) types.push_back(item.actionType);
  return types;
}

std::string QD_ScenarioActionCatalog::GetDropdownLabel(const QD_ActionPaletteItem& item) {
  // Category and name are translated one by one, in the language set at the time of the call. In
  // English the first row reads "Timing — Wait".
  return inPlayersLanguage(item.category) + " — " + inPlayersLanguage(item.displayName);
}

bool QD_ScenarioActionCatalog::TryResolveActionTypeFromDropdownLabel(std::string_view label,
                                                                     Types& actionType) {
  using engine::texts::lower;
  // The result is written even on failure, so empty text leaves Wait and returns false.
  actionType = Types::Wait;
  // Spaces around the text and its case don't matter: " timing — WAIT " finds Wait when the
  // language is English.
  const std::string wanted = lower(engine::texts::trimmed(label));
  if (wanted.empty()) return false;
  for (const QD_ActionPaletteItem& item : palette) {
    // Accepts the full label in the player's language or the bare English name, so "Break Current
    // Block" works in any language. The first fitting row wins.
    if (lower(GetDropdownLabel(item)) != wanted && lower(item.displayName) != wanted) continue;
    actionType = item.actionType;
    return true;
  }
  // The last attempt reads the text as a member of the enumeration instead of a label. Without a
  // match, the type becomes the one with value 0 and the result is false.
  const std::optional<int> member = parseMember(engine::enumTable<Types>(), wanted);
  actionType = Types(member.value_or(0));
  return member.has_value();
}

// Only sets values that differ from the record's defaults.
std::shared_ptr<QD_ActionData> QD_ScenarioActionCatalog::CreateDefaultAction(Types actionType) {
  const auto action = std::make_shared<QD_ActionData>();
  action->type = actionType;
  // A new Wait pauses for one second, not for the record's default.
  if (actionType == Types::Wait) action->floatParam = 1;
  // The inner assignment runs first, so both the whole number and the fraction field become 3.
  if (actionType == Types::StartTimer) action->floatParam = float(action->intParam = 3);
  if (actionType == Types::ShowMessage || actionType == Types::ShowNotification)
    action->floatParam = 2;
  return action;
}
