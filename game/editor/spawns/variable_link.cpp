#include "game/editor/spawns/variable_link.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/storage/trimmed.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/form_window.h"
#include "game/editor/spawns/spawn_previews.h"
#include "game/maps/model/map_model.h"

using engine::texts::trimmed;
using Form = InEditor_UI_DynamicEditorFormWindow;

namespace {

template <class Row>
struct Words {
  const char *kind, *sample, *placeholder, *variable, *none, *remark;
  void (*notify)();
};

template <class Row>
constexpr Words<Row> words{};
template <>
constexpr Words<QD_SpawnCreatureEntryData> words<QD_SpawnCreatureEntryData>{
    "Creature",
    "spawned_creature",
    "creature_var_name",
    "Creature variable",
    "No Creature variables in this scope. Choose New variable or create one in Variables window.",
    "This map creature ID is assigned when the creature spawns at runtime. In Edit Creature or "
    "conditions, choose source Variable and pick the linked Creature variable.",
    QD_ScenarioSpawnCreatureEntryPreviewSession::NotifyBoundEntryChanged};
template <>
constexpr Words<QD_SpawnObjectEntryData> words<QD_SpawnObjectEntryData>{
    "Object",
    "spawned_object",
    "object_var_name",
    "Object variable",
    "No Object variables in this scope. Choose New variable or create one in Variables window.",
    "This unique ID is assigned when the object spawns at runtime. In Edit Object or conditions, "
    "choose source Variable and pick the linked Object variable.",
    QD_ScenarioSpawnObjectEntryPreviewSession::NotifyBoundEntryChanged};

}  // namespace

VariableOwners VariableOwners::current() {
  VariableOwners owners;
  if (const auto editor = InEditor_Manager::Instance) owners.map = editor->CurrentMap;
  owners.scenarioWindow = InEditor_UI_ScenarioWindow::TryGetInstance();
  if (owners.scenarioWindow)
    owners.localTrigger = owners.scenarioWindow->GetTriggerForLocalVariableQueries();
  return owners;
}

QD_ScenarioData* VariableOwners::scenario() const { return map ? &map->scenarioData : nullptr; }

template <class Row>
void VariableLink<Row>::addRows(Form& window, const Save& pressed) const {
  using Binding = QD_SpawnVariableBinding<Row>;
  if (Binding::HasVariableBinding(*row))
    window.AddDynamicPreviewRow("Linked variable", engine::enumName(Binding::linkedScope(*row)) +
                                                       " / " + Binding::linkedId(*row));
  window.AddDynamicComboboxRow("Variable scope", {"Global", "Local"}, int(scope),
                               [link = *this](int index) {
                                 link.scope = QD_VariableScopes(index);
                                 link.refresh();
                               });
  target = std::clamp(target, int(Existing), int(New));
  window.AddDynamicComboboxRow("Variable target", {"Existing variable", "New variable"}, target,
                               [link = *this](int index) {
                                 link.target = index;
                                 link.refresh();
                               });
  const Ids known = Binding::variableIds(owners.scenario(), owners.localTrigger.get(), scope);
  addVariable(window, known);
  addButtons(window, known, pressed);
  window.AddDynamicInfoBoxRow(words<Row>.remark);
}

template <class Row>
void VariableLink<Row>::addVariable(Form& window, const Ids& known) const {
  using Binding = QD_SpawnVariableBinding<Row>;
  if (target == New) {
    if (trimmed(id).empty()) id = words<Row>.sample;
    window.AddDynamicInputRow("New variable ID", id, words<Row>.placeholder,
                              [link = *this](const std::string& text) {
                                link.id = text;
                                link.refresh();
                              });
    const std::string mistake = Binding::mistakeOf(
        Binding::findVariable(owners.scenario(), owners.localTrigger.get(), scope, id));
    if (!mistake.empty())
      window.AddDynamicInfoBoxRow(mistake, InEditor_DynamicFormInfoBoxType::Error);
    return;
  }
  if (known.empty()) {
    window.AddDynamicInfoBoxRow(words<Row>.none);
    return;
  }
  // Selects the author's choice, or else the variable linked to the row, or else the first.
  const auto found = std::ranges::find(known, id.empty() ? Binding::linkedId(*row) : id);
  const int chosen = found == known.end() ? 0 : int(found - known.begin());
  id = known[std::size_t(chosen)];
  window.AddDynamicComboboxRow(words<Row>.variable, InEditor_Choices::names(known), chosen,
                               [link = *this, known](int index) {
                                 if (index < 0 || index >= std::ssize(known)) return;
                                 link.id = known[std::size_t(index)];
                                 link.refresh();
                               });
}

template <class Row>
void VariableLink<Row>::addButtons(Form& window, const Ids& known, const Save& pressed) const {
  using Binding = QD_SpawnVariableBinding<Row>;
  const std::string& linked = Binding::linkedId(*row);
  const QD_VariableScopes linkedScope = Binding::linkedScope(*row);
  const bool isLinked = Binding::HasVariableBinding(*row);
  const bool isFound = bool(
      Binding::findVariable(owners.scenario(), owners.localTrigger.get(), linkedScope, linked));
  const auto save = [link = *this, known, pressed] { pressed(link.id, link.target == New, known); };
  if (!isLinked)
    window.AddDynamicButtonRow("Save as variable", save);
  else if (isFound && scope == linkedScope && trimmed(id) == linked)
    window.AddDynamicInfoBoxRow(
        "Variable link is active. Change scope or variable above to re-link, or remove the link "
        "below.");
  else
    window.AddDynamicButtonRow("Update variable link", save);
  if (isLinked)
    window.AddDynamicDestructiveButtonRow("Remove variable link", [link = *this] {
      Binding::ClearSpawnEntryVariableBinding(*link.row);
      link.changed("");
    });
}

template <class Row>
void VariableLink<Row>::save(const std::string& variableId, bool isNew, const Ids& known) const {
  const std::string chosen(trimmed(variableId)), kind = words<Row>.kind;
  std::string error;
  if (!owners.map)
    error = "Cannot save " + kind + " variable: scenario data is unavailable.";
  else if (chosen.empty())
    error = "Variable ID is empty.";
  else if (!isNew && known.empty())
    error = "No existing " + kind + " variables in selected scope.";
  else
    QD_SpawnVariableBinding<Row>::TrySaveSpawnEntryToVariable(
        *row, owners.scenario(), owners.localTrigger.get(), scope, chosen, isNew, error);
  if (!error.empty()) return engine::log::warning("[" + kind + "Properties] " + error);
  if (owners.scenarioWindow) owners.scenarioWindow->RefreshScenarioVariableDependentUi();
  changed(chosen);
}

template <class Row>
void VariableLink<Row>::changed(const std::string& linked) const {
  id = linked;
  target = Existing;
  if (owners.map) owners.map->MarkEditorSessionDirty();
  words<Row>.notify();
  refresh();
}

template struct VariableLink<QD_SpawnCreatureEntryData>;
template struct VariableLink<QD_SpawnObjectEntryData>;
