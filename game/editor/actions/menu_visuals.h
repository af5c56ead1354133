#pragma once

#include <string>

#include "game/scenario/actions/action_data.h"

// How the editor lists the buttons of a menu that an author makes.
struct QD_ScenarioCustomMenuEditorVisuals {
  using Button = std::shared_ptr<QD_CustomMenuButtonData>;  // or none
  using Cost = std::shared_ptr<QD_CustomMenuCostEntryData>;
  using Preset = QD_CustomMenuButtonColorPreset;

  static constexpr int highestCost = 9999;

  // The price that the list shows: the first that names what is paid, else the first.
  static bool TryGetPrimaryCost(const Button& button, Cost& cost);
  static int GetCostAmountForRow(const Button& button);
  static void SetPrimaryCostAmount(const Button& button, int amount);  // below 1: it is free

  static std::string BuildListPreviewRichText(const Button& button);
  static std::string EscapeRichText(const std::string& value);
  static engine::Colour GetPreviewTextColor(Preset preset);
  static engine::Colour GetRowBackgroundTint(Preset preset);
  static engine::Colour ResolveIconTint(const std::string& iconId);
};
