#pragma once

#include <string>
#include <vector>

#include "game/scenario/model/enums.h"

// Entries of dropdowns in an action's form, in the enum's order. Unknown values count as the first.
struct QD_ScenarioEditCreatureOperationUiLabels {
  static const std::vector<std::string>& DropdownLabels();
  static int OperationToDropdownIndex(QD_EditCreatureOperations operation);
  static QD_EditCreatureOperations DropdownIndexToOperation(int index);
};

struct QD_ScenarioEditObjectOperationUiLabels {
  static const std::vector<std::string>& DropdownLabels();
  static int OperationToDropdownIndex(QD_EditObjectOperation operation);
  static QD_EditObjectOperation DropdownIndexToOperation(int index);
};

struct QD_ScenarioObjectSelectionUiLabels {
  static const std::vector<std::string>& SourceDropdownLabels();
  static int SourceToDropdownIndex(QD_ObjectSelectionSource source);
  static QD_ObjectSelectionSource DropdownIndexToSource(int index);
};
