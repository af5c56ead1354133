// QD_ScenarioLogicFormatting: descriptions of actions.
#include <algorithm>
#include <cmath>

#include "engine/core/colour32.h"
#include "engine/core/maths.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/text/rich_text.h"
#include "game/maps/lists/dropdowns.h"
#include "game/scenario/model/marks.h"
#include "game/scenario/model/spawn_list.h"
#include "game/scenario/model/texts.h"
#include "game/scenario/model/zone_variables.h"

using Context = QD_ScenarioLogicFormatContext;
using Texts = QD_ScenarioLogicFormatting;
using Zones = QD_ScenarioCustomZoneVariableUtility;
using Sources = QD_CompareValueSources;
using engine::enumName;

namespace {

// The words are capitalised and fixed, as in "Completed=True", and do not pass through any
// translation.
std::string yesNo(bool flag) { return flag ? "True" : "False"; }
// Keeps at most two decimals and drops trailing zeros: 2.50 becomes 2.5 and 3 stays 3.
std::string shortNumber(float number) { return engine::texts::number(number, "0.##"); }

// Builds the text from left to right: message, animation, colour, size and duration. The context
// is only needed to highlight variable tokens, and may be null as far as this function is
// concerned because it is just passed on.
std::string message(const QD_ActionData& action, const Context* context) {
  const engine::Colour colour = action.showMessageColor;
  std::string hex;
  // Alpha is left out. X2 pads to two hex digits, which keeps the code at six digits as the colour
  // tag needs: red 1, green 0, blue 0 gives FF0000.
  for (float channel : {colour.r, colour.g, colour.b})
    hex += engine::texts::number(engine::toEvenByte(channel), "X2");
  // An empty message is a request to hide the current one. It is shown without quotes so that it
  // cannot be taken for a message with that text.
  const std::string text =
      action.stringParam.empty()
          ? "(hide)"
          : "'" + Texts::HighlightVariableTokens(action.stringParam, context) + "'";
  // The hex code appears twice, in the tag and as the visible text, so the code is drawn in its
  // own colour. A size of 0 or less is shown as 55, and a duration of 3 as "3s".
  return yellow(text) + " " + enumName(action.showMessageAnimation) + " <color=#" + hex + ">" +
         hex + "</color> size " +
         std::to_string(action.showMessageFontSize > 0 ? action.showMessageFontSize : 55) + " (" +
         (action.floatParam > 0 ? shortNumber(action.floatParam) + "s" : "no auto-hide") + ")";
}

std::string perkProgress(const QD_ActionData& action, const Context* context) {
  // Returns first because a full upgrade makes the value fields meaningless, even if they are
  // still filled in.
  if (action.addPerkProgressFullUpgrade) return "Perk progress: " + yellow("full upgrade");
  // A constant is shown as the text that was entered, without being parsed, so a typing error
  // stays visible.
  return "Perk progress: " +
         (action.addPerkProgressValueSource == Sources::Variable
              ? Texts::FormatScopedVariable(context, action.addPerkProgressVariableScope,
                                            action.addPerkProgressVariableId)
              : yellow(action.addPerkProgressValue));
}

// Shows the panel, the callback event and the number of buttons. The raw title and button texts
// are left out, which is why no context is needed for variable tokens.
std::string menu(const QD_ActionData& action) {
  return "Menu " + yellow(orEmpty(action.showCustomButtonsPanelId)) + " -> " +
         yellow(orEmpty(action.showCustomButtonsCallbackEventId)) + " (" +
         std::to_string(action.showCustomButtonsEntries.size()) + " buttons)";
}

// Describes what appears and where, for creatures and objects.
std::string spawnPlace(const std::string& entries, const QD_ActionData& action,
                       const Context* context) {
  // Each piece added here ends with a space. Callers append the rotation or delay directly and
  // rely on that.
  std::string text = yellow(entries) + " (target " + yellow(enumName(action.spawnTarget)) +
                     Zones::FormatSpawnCustomZoneSummary(action, context) + ") ";
  // The radius only applies around a point, so it is left out for a custom zone. It is limited to
  // 0 to 10: 25 is shown as 10 and -1 as 0.
  if (action.spawnTarget != QD_SpawnCreatureTargetTypes::InCustomZone)
    text += "(spread " + shortNumber(std::clamp(action.floatParam, 0.f, 10.f)) + ") ";
  return text;
}

std::string spawnDelay(const QD_ActionData& action) {
  // Shown even when it is 0. There is no space at the end, so the optional parts that follow bring
  // their own in front.
  return "(delay " + shortNumber(std::max(action.spawnDelaySeconds, 0.f)) + "s)";
}

std::string spawnedCreatures(const QD_ActionData& action, const Context* context) {
  // The context is optional, so the scenario data can be null here too, and the call below has to
  // cope with that.
  const std::string entries = QD_ScenarioSpawnCreatureDataUtility::BuildEntriesSummary(
      action, context ? context->ScenarioData() : nullptr);
  // Trimming comes before the test for empty, so a key made of blanks counts as no group.
  const std::string group(engine::texts::trimmed(action.spawnCreatureGroupKey));
  // The order matters for the spacing: place and rotation end with a space or are empty, then
  // comes the delay, then parts that start with one. The end can read "rot Random (delay 2s)
  // [group wave1] (behaviors 2)".
  return spawnPlace(entries, action, context) +
         Texts::FormatSpawnCreatureRotationSummary(action, context) + spawnDelay(action) +
         (group.empty() ? "" : " [group " + group + "]") +
         (action.spawnBehaviors.empty()
              ? ""
              : " (behaviors " + std::to_string(action.spawnBehaviors.size()) + ")");
}

std::string editedObject(const QD_ActionData& action, const Context* context) {
  // Anything other than Variable is treated as an object on the map and shown by its id.
  return action.editObjectSource == QD_ObjectSelectionSource::Variable
             ? Texts::FormatScopedVariable(context, action.editObjectVariableScope,
                                           action.editObjectVariableId)
             : QD_ScenarioMapObjectDropdown::FormatScenarioObjectIdForDisplay(
                   action.editObjectUniqueId);
}

// Looks up a readable name for the command and adds no highlighting, as EditObjectSummary does
// that around the result.
std::string objectCommand(const QD_ActionData& action) {
  using Discovery = QD_ScenarioObjectCommandDiscovery;
  // Filled by the first lookup and used by the second. The && keeps that order and skips the name
  // lookup if no host was found.
  engine::Ref<engine::SceneObject> host;
  std::string name;
  const bool isKnown =
      Discovery::TryFindHostByScenarioObjectId(action.editObjectUniqueId, host) &&
      Discovery::TryGetDisplayNameForCommand(host, action.editObjectCommandId, name);
  // If either lookup fails, the stored id is shown instead, so a command whose object is gone can
  // still be recognised.
  return isKnown ? name : orEmpty(action.editObjectCommandId);
}

std::string newActivity(const QD_ActionData& action, const Context* context) {
  // Shows which variable decides, not its current value, since that is only known when the action
  // runs.
  if (action.editObjectSetActiveMode == QD_EditObjectSetActiveMode::Variable)
    return Texts::FormatScopedVariable(context, action.editObjectBoolVariableScope,
                                       action.editObjectBoolVariableId);
  // Switch has no target state, so the stored flag is ignored for it.
  return yellow(action.editObjectSetActiveMode == QD_EditObjectSetActiveMode::Switch
                    ? "Switch"
                    : yesNo(action.editObjectBoolParam));
}

// Names the creature for the start of the summary. Only two sources have fields of their own to
// show; for the others the name of the source says enough.
std::string editedCreature(const QD_ActionData& action, const Context* context) {
  if (action.editCreatureSource == QD_CreatureSelectionSource::MapCreature)
    return "MapCreature:" +
           yellow(QD_ScenarioMapCreatureDropdown::FormatScenarioMapCreatureIdForDisplay(
               action.editCreatureMapCreatureId));
  if (action.editCreatureSource == QD_CreatureSelectionSource::Variable)
    return Texts::FormatScopedVariable(context, action.editCreatureVariableScope,
                                       action.editCreatureVariableId);
  return enumName(action.editCreatureSource);
}

}  // namespace

// Entry point for a single action: picks the helper for its type. The helpers take a reference, so
// the null test has to stay ahead of them.
std::string Texts::ActionSummary(const Action& given, const Context* context) {
  using Types = QD_ActionData::ActionTypes;
  if (!given) return "Action <null>";
  const QD_ActionData& action = *given;
  // There is no default case. A compiler that checks switches over enums can then point out a type
  // that was added but not handled.
  switch (action.type) {
    case Types::Wait:
      return yellow(shortNumber(action.floatParam) + "s");
    case Types::StartTimer:
      // A timer takes the float if it is above 0 and the whole seconds otherwise: 0 and 30 give
      // "30s".
      return "Timer " + yellow("'" + action.stringParam + "'") + " (" +
             shortNumber(action.floatParam > 0 ? action.floatParam : float(action.intParam)) + "s)";
    case Types::SpawnCreature:
      return spawnedCreatures(action, context);
    case Types::VariableOperation:
      return VariableOperationSummary(action, context);
    case Types::EmitCustomEvent:
      return "Emit " + yellow("'" + action.stringParam + "'");
    case Types::ShowMessage:
      return message(action, context);
    case Types::ShowNotification:
      // A negative duration is shown as 0, while Wait above shows its number unchanged.
      return yellow("'" + HighlightVariableTokens(action.stringParam, context) + "'") + " (" +
             shortNumber(std::max(action.floatParam, 0.f)) + "s)";
    case Types::EditCreature:
      return EditCreatureSummary(action, context);
    case Types::AddPerkProgress:
      return perkProgress(action, context);
    case Types::SpawnObject:
      // Shares the place and delay texts with creatures, but leaves out rotation, group and
      // behaviors.
      return spawnPlace(QD_ScenarioSpawnObjectDataUtility::BuildEntriesSummary(action), action,
                        context) +
             spawnDelay(action);
    case Types::EditObject:
      return EditObjectSummary(action, context);
    case Types::ScenarioObjectiveOperation:
      return ScenarioObjectiveActionSummary(action, context);
    case Types::ShowCustomButtons:
      return menu(action);
    case Types::StopExecution:
      return "Stop execution";
    case Types::Continue:
      return "Continue nearest loop";
    // These three have no parameters to show, so they leave the switch and get their display name.
    case Types::Victory:
    case Types::Defeat:
    case Types::Break:
      break;
  }
  // Also reached by a number that is not in the enum, so the function returns a text for that as
  // well.
  return ActionTypeDisplayName(action.type);
}

// --- Variables ---

std::string Texts::VariableOperationSummary(const QD_ActionData& action, const Context* context) {
  // Indexed by the number of the operation, so the entries must keep the order of
  // QD_VariableOperationTypes. Number 2, for example, gives " -= ".
  constexpr const char* operators[] = {" = ", " += ", " -= ", " *= ", " /= ", " %= "};
  // The unsigned cast turns a negative number into a huge one, so the single comparison below
  // catches both ends. Anything outside the table is shown as " = ".
  const auto index = std::size_t(action.variableOperation);
  const std::string left =
      "Variable: " + HighlightVariableId(context, action.variableScope, action.variableId) +
      operators[index < std::size(operators) ? index : 0];
  // The three sources exclude each other, and whatever is neither Query nor Variable is read as a
  // constant. With += and the constant 5, the text ends in " += 5".
  if (action.valueSource == QD_VariableOperationValueSource::Query)
    return left + FormatVariableOperationQueryRhs(action, context);
  if (action.valueSource == QD_VariableOperationValueSource::Variable)
    return left + FormatScopedVariable(context, action.rightVariableScope, action.rightVariableId);
  return left + action.value;
}

std::string Texts::FormatVariableOperationQueryRhs(const QD_ActionData& action,
                                                   const Context* context) {
  if (action.variableOperationQueryType == QD_VariableOperationQueryType::RandomRange)
    return FormatVariableOperationRandomRangeSummary(action, context);
  if (action.variableOperationQueryType == QD_VariableOperationQueryType::CreatureCount)
    return FormatVariableOperationCreatureCountSummary(action);
  // A query type without its own text is still shown by name, so the summary does not hide it.
  return "Query <" + enumName(action.variableOperationQueryType) + ">";
}

std::string Texts::FormatVariableOperationCreatureCountSummary(const QD_ActionData& action) {
  // Built before the switch because the three known scopes start with it; they differ only in
  // where creatures are counted.
  const std::string counted = "Creature Count: " + FormatCreatureCountFactionSummaryLabel(
                                                       action.variableOpCreatureCountFactionFilter);
  switch (action.variableOpCreatureCountScope) {
    case QD_CreatureCountScopes::WholeMap:
      return counted + " on Whole Map";
    case QD_CreatureCountScopes::Zone:
      // The id is shown as stored. There is no context here through which a zone name could be
      // found.
      return counted + " in Zone '" + yellow(action.variableOpCreatureCountZoneId) + "'";
    case QD_CreatureCountScopes::Group:
      return counted + " in Group '" + yellow(action.variableOpCreatureCountGroupKey) + "'";
  }
  // Only reached by a number outside the listed scopes. The faction text is dropped, as it says
  // little without a place.
  return "Creature Count: <unknown scope>";
}

std::string Texts::FormatVariableOperationRandomRangeSummary(const QD_ActionData& action,
                                                             const Context* context) {
  // The bounds are formatted one by one and neither compared nor swapped. Defaults give "Random
  // Range [0 .. 10]", and a minimum above the maximum is shown as entered.
  return "Random Range [" +
         FormatRandomRangeBoundSummary(context, action.variableOpRandomRangeMinSource,
                                       action.variableOpRandomRangeMinConstant,
                                       action.variableOpRandomRangeMinVariableScope,
                                       action.variableOpRandomRangeMinVariableId) +
         " .. " +
         FormatRandomRangeBoundSummary(context, action.variableOpRandomRangeMaxSource,
                                       action.variableOpRandomRangeMaxConstant,
                                       action.variableOpRandomRangeMaxVariableScope,
                                       action.variableOpRandomRangeMaxVariableId) +
         "]";
}

std::string Texts::FormatRandomRangeBoundSummary(const Context* context, Sources source,
                                                 const std::string& constantValue,
                                                 QD_VariableScopes variableScope,
                                                 const std::string& variableId) {
  // Only Variable reads the scope and id; for other sources they may hold leftovers, and the
  // constant text is used.
  return source == Sources::Variable ? FormatScopedVariable(context, variableScope, variableId)
                                     : constantValue;
}

// --- Creatures and objects ---

std::string Texts::FormatSpawnCreatureRotationSummary(const QD_ActionData& action,
                                                      const Context* context) {
  using Modes = QD_SpawnCreatureRotationModes;
  // The result is either empty or ends with a space, since spawnedCreatures puts the delay right
  // behind it.
  const Modes mode = action.spawnRotationMode;
  // Needs the target as well as the mode. The zone part comes from the look-at fields, not from
  // those of the spawn zone.
  if (mode == Modes::ToOtherPoint)
    return "rot " + yellow("ToOtherPoint:" + enumName(action.spawnRotationLookAtTarget)) +
           Zones::FormatSpawnRotationLookAtZoneSummary(action, context) + " ";
  if (mode == Modes::ToMapCenter || mode == Modes::Random)
    return "rot " + yellow(enumName(mode)) + " ";
  const float angle = action.spawnRotationFixedAngle;
  // Tested before wrapping, so an angle of 0 adds nothing, while 360 still appears as 0°.
  if (engine::almostEqual(angle, 0)) return {};
  // floor rounds down for negative angles too, which brings them into one turn: -90 / 360 gives
  // -1, and -90 + 360 is 270. In the same way 450 becomes 90. The clamp catches small rounding
  // errors at the ends.
  const float wrapped = std::clamp(angle - std::floor(angle / 360) * 360, 0.f, 360.f);
  return "rot " + yellow(shortNumber(wrapped) + "°") + " ";
}

std::string Texts::EditCreatureSummary(const QD_ActionData& action, const Context* context) {
  using Operations = QD_EditCreatureOperations;
  const std::string subject = editedCreature(action, context);
  const QD_CreatureScenarioPropertiesSnapshot& properties = action.editCreaturePropertiesSnapshot;
  switch (action.editCreatureOperation) {
    case Operations::RestoreHP:
    case Operations::RestoreMP:
    case Operations::ModifyMaxHP:
    case Operations::ModifyMaxMP:
    case Operations::ModifyDamage:
      // The five operations differ only in their name, so they share one text, such as "RestoreHP
      // 25%". Without Percent the number stands alone.
      return subject + " " + enumName(action.editCreatureOperation) + " " +
             shortNumber(action.editCreatureValue) +
             (action.editCreatureValueMode == QD_EditCreatureValueModes::Percent ? "%" : "");
    case Operations::SetPhysicalSize:
      // Sizes below 0.05 are shown as 0.05, so zero or a negative number never appears as a size.
      return subject + " size = " + shortNumber(std::max(action.editCreatureValue, 0.05f));
    case Operations::TeleportToZone:
      return subject + " teleport to zone '" + yellow(action.editCreatureZoneId) + "'";
    case Operations::KillInstantly:
      return subject + " kill instantly";
    case Operations::EditProperties:
      // The marks are independent: both, one or neither can appear. Loot needs at least one row to
      // be marked.
      return subject + " Edit Properties" + (properties.hasLoot() ? " [loot]" : "") +
             (properties.creaturePropertiesConfigured ? " [props]" : "");
  }
  return subject + " edit";
}

std::string Texts::EditObjectSummary(const QD_ActionData& action, const Context* context) {
  using Operations = QD_EditObjectOperation;
  const std::string object = "Object " + yellow(editedObject(action, context)) + " ";
  const QD_ObjectScenarioPropertiesSnapshot& properties = action.editObjectPropertiesSnapshot;
  switch (action.editObjectOperation) {
    case Operations::SetActive:
      // This operation alone goes through newActivity, because it can also take its state from a
      // variable or switch it.
      return object + "SetActive " + newActivity(action, context);
    case Operations::DestroyObject:
      return object + "Destroy";
    case Operations::SetUsableObjectEnabled:
      // Uses the same flag as SetActive but not its mode, so the constant is shown even if the
      // mode says Variable.
      return object + "scenario interaction " + yesNo(action.editObjectBoolParam);
    case Operations::RunObjectCommand:
      return object + "run command " + yellow(objectCommand(action));
    case Operations::EditProperties:
      // Only loot and hit points get a mark. A snapshot that changes just traps or colours reads
      // as plain "Edit Properties".
      return object + "Edit Properties" + (properties.hasLoot() ? " [loot]" : "") +
             (properties.containerHpConfigured ? " [hp]" : "");
  }
  return object + enumName(action.editObjectOperation);
}

std::string Texts::ScenarioObjectiveActionSummary(const QD_ActionData& action,
                                                  const Context* context) {
  using Operations = QD_ScenarioObjectiveOperationType;
  // Limited first, then raised by one for people who count from 1: 0 becomes Slot 1, and 7 becomes
  // Slot 3.
  const std::string slot =
      "Slot " + std::to_string(std::clamp(action.scenarioObjectiveSlot, 0, 2) + 1);
  const std::string objective = "Scenario Objective: ";
  switch (action.scenarioObjectiveOperation) {
    case Operations::SetObjective:
      // Only this operation shows the text, since the others leave it unread. Variable tokens are
      // highlighted, not replaced by values.
      return objective + "Set " + slot + " " +
             yellow("'" + HighlightVariableTokens(action.scenarioObjectiveText, context) + "'") +
             " Completed=" + yesNo(action.scenarioObjectiveCompleted);
    case Operations::SetCompleted:
      return objective + slot + " Completed = " + yesNo(action.scenarioObjectiveCompleted);
    case Operations::ClearObjective:
      return objective + "Clear " + slot;
    case Operations::ClearAllObjectives:
      // Leaves out the slot, which has no meaning when the whole list is cleared.
      return objective + "Clear All";
    case Operations::SetVisible:
      return objective + slot + " Visible = " + yesNo(action.scenarioObjectiveVisible);
  }
  return objective + enumName(action.scenarioObjectiveOperation);
}
