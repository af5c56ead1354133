#pragma once

#include <string>

#include "game/scenario/actions/action_data.h"

// Appearance of a menu's buttons in the editor's list.
struct QD_ScenarioCustomMenuEditorVisuals {
  using Button = std::shared_ptr<QD_CustomMenuButtonData>;  // may be null
  using Cost = std::shared_ptr<QD_CustomMenuCostEntryData>;
  using Preset = QD_CustomMenuButtonColorPreset;

  static constexpr int highestCost = 9999;

  // Finds the price shown in the list: the first with a variable, or else the first one.
  static bool TryGetPrimaryCost(const Button& button, Cost& cost);
  static int GetCostAmountForRow(const Button& button);
  static void SetPrimaryCostAmount(const Button& button, int amount);  // below 1: free

  static std::string BuildListPreviewRichText(const Button& button);
  static std::string EscapeRichText(const std::string& value);
  static engine::Colour GetPreviewTextColor(Preset preset);
  static engine::Colour GetRowBackgroundTint(Preset preset);
  static engine::Colour ResolveIconTint(const std::string& iconId);
};
