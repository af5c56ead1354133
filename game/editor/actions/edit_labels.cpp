#include "game/editor/actions/edit_labels.h"

using Labels = std::vector<std::string>;
using Creatures = QD_ScenarioEditCreatureOperationUiLabels;
using Objects = QD_ScenarioEditObjectOperationUiLabels;
using Sources = QD_ScenarioObjectSelectionUiLabels;

static int validOption(int value, const Labels& labels) {
  return value >= 0 && value < int(labels.size()) ? value : 0;
}

const Labels& Creatures::DropdownLabels() {
  static const Labels labels{"Restore HP",       "Restore MP",     "Modify Max HP",
                             "Modify Max MP",    "Modify Damage",  "Set Physical Size",
                             "Teleport To Zone", "Kill Instantly", "Edit Properties"};
  return labels;
}
int Creatures::OperationToDropdownIndex(QD_EditCreatureOperations operation) {
  return validOption(int(operation), DropdownLabels());
}
QD_EditCreatureOperations Creatures::DropdownIndexToOperation(int index) {
  return QD_EditCreatureOperations(validOption(index, DropdownLabels()));
}

const Labels& Objects::DropdownLabels() {
  static const Labels labels{"Set Active", "Destroy Object", "Set Usable Object Enabled",
                             "Run Object Command", "Edit Properties"};
  return labels;
}
int Objects::OperationToDropdownIndex(QD_EditObjectOperation operation) {
  return validOption(int(operation), DropdownLabels());
}
QD_EditObjectOperation Objects::DropdownIndexToOperation(int index) {
  return QD_EditObjectOperation(validOption(index, DropdownLabels()));
}

const Labels& Sources::SourceDropdownLabels() {
  static const Labels labels{"On Map", "Variable"};
  return labels;
}
int Sources::SourceToDropdownIndex(QD_ObjectSelectionSource source) {
  return validOption(int(source), SourceDropdownLabels());
}
QD_ObjectSelectionSource Sources::DropdownIndexToSource(int index) {
  return QD_ObjectSelectionSource(validOption(index, SourceDropdownLabels()));
}
