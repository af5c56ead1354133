#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/scenario/model/records.h"

struct QD_ActionPaletteItem {
  QD_ActionData::ActionTypes actionType = QD_ActionData::ActionTypes::Wait;
  const char* category = "";
  const char* displayName = "";
  const char* description = "";
  int sortOrder = 0;
  bool isAdvanced = false;
  bool isImplemented = true;
};

// The actions that the editor offers.
struct QD_ScenarioActionCatalog {
  using ActionTypes = QD_ActionData::ActionTypes;

  static std::span<const QD_ActionPaletteItem> PaletteItems();
  static const std::vector<std::string>& Categories();
  static std::vector<QD_ActionPaletteItem> GetItemsInCategory(std::string_view category);
  static const QD_ActionPaletteItem* TryGetItem(ActionTypes actionType);  // or null
  static std::string GetDisplayName(ActionTypes actionType);

  // Both lists have the same order.
  static std::vector<std::string> BuildPaletteDropdownLabels();
  static std::vector<ActionTypes> BuildPaletteActionTypeOrder();
  static std::string GetDropdownLabel(const QD_ActionPaletteItem& item);
  // Also accepts bare names, and the names and numbers of the enum.
  static bool TryResolveActionTypeFromDropdownLabel(std::string_view label,
                                                    ActionTypes& actionType);

  static std::shared_ptr<QD_ActionData> CreateDefaultAction(ActionTypes actionType);
};
