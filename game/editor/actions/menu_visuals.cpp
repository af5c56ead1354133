/*
 * Turns a menu button's data into what its list row shows: preview text, colours, icon tint and
 * cost. Colours come from one table, and the id and text are escaped before they go into markup.
 * Reading and writing the cost both go through TryGetPrimaryCost, so an amount typed in a row
 * reaches the entry that the row showed.
 */
#include "game/editor/actions/menu_visuals.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "engine/core/colour32.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/scenario/model/queries.h"

using Visuals = QD_ScenarioCustomMenuEditorVisuals;
using Costs = QD_CustomMenuButtonDataUtility;
using engine::Colour;

namespace {

struct Look {
  Colour text, row;
};

// Indexed by preset.
constexpr Look looks[] = {{{0.92f, 0.94f, 0.98f, 1}, {0.22f, 0.24f, 0.28f, 0.95f}},
                          {{0.75f, 1, 0.78f, 1}, {0.25f, 0.55f, 0.3f, 0.95f}},
                          {{1, 0.9f, 0.55f, 1}, {0.75f, 0.55f, 0.15f, 0.95f}},
                          {{1, 0.72f, 0.72f, 1}, {0.65f, 0.2f, 0.2f, 0.95f}},
                          {{0.82f, 0.82f, 1, 1}, {0.35f, 0.35f, 0.75f, 0.95f}},
                          {{0.75f, 0.75f, 0.75f, 1}, {0.4f, 0.4f, 0.4f, 0.9f}}};

// The table has six entries, so a preset of 6 or more takes the first one.
const Look& lookOf(Visuals::Preset preset) {
  const auto index = std::size_t(preset);
  return looks[index < std::size(looks) ? index : 0];
}

std::string shown(const std::string& text) {
  return text.empty() ? "<empty>" : Visuals::EscapeRichText(text);
}

}  // namespace

bool Visuals::TryGetPrimaryCost(const Button& button, Cost& cost) {
  // Emptied first, so a false result never leaves an old cost behind. On success it points to the
  // button's own entry, and changes through it reach the button.
  cost = {};
  if (!button) return false;
  auto found = std::ranges::find_if(button->costs, &Costs::IsMeaningfulCost);
  if (found == button->costs.end())
    found = std::ranges::find_if(button->costs, [](const Cost& any) { return bool(any); });
  if (found != button->costs.end()) cost = *found;
  return bool(cost);
}

int Visuals::GetCostAmountForRow(const Button& button) {
  Cost cost;
  if (!button || !Costs::HasCostEnabled(button->costs) || !TryGetPrimaryCost(button, cost))
    return 0;
  // Rounds, then limits: 12000.4 gives 9999 and -3 gives 0.
  return int(std::clamp(std::nearbyint(cost->amount), 0.f, float(highestCost)));
}

void Visuals::SetPrimaryCostAmount(const Button& button, int amount) {
  if (!button) return;
  // Removes all costs, not just the one shown.
  if (amount < 1) return button->costs.clear();
  Cost cost;
  if (!TryGetPrimaryCost(button, cost))
    cost = button->costs.emplace_back(std::make_shared<QD_CustomMenuCostEntryData>());
  // The pointer is shared with the list, so this also fills an entry that was just added.
  cost->amount = float(std::min(amount, highestCost));
}

std::string Visuals::BuildListPreviewRichText(const Button& button) {
  if (!button) return "<i>null</i>";
  const engine::Colour32 colour = engine::toColour32(GetPreviewTextColor(button->colorPreset));
  return fmt::format("[{}] - <color=#{:02X}{:02X}{:02X}>{}</color>", shown(button->buttonId),
                     colour.r, colour.g, colour.b, shown(button->textRaw));
}

std::string Visuals::EscapeRichText(const std::string& value) {
  std::string escaped;
  for (const char letter : value) {
    // A backslash stops the author's own tags from changing the row: a<b becomes a\<b.
    if (letter == '<') escaped += '\\';
    escaped += letter;
  }
  return escaped;
}

Colour Visuals::GetPreviewTextColor(Preset preset) { return lookOf(preset).text; }
Colour Visuals::GetRowBackgroundTint(Preset preset) { return lookOf(preset).row; }

Colour Visuals::ResolveIconTint(const std::string& iconId) {
  // Case and outer spaces do not matter, so " Gold " counts as gold. Unknown ids get white.
  const std::string id = engine::texts::lower(std::string(engine::texts::trimmed(iconId)));
  if (id == "gold") return {1, 0.82f, 0.2f, 1};
  if (id == "crystal") return {0.55f, 0.85f, 1, 1};
  if (id == "skillpoint" || id == "skill_point") return {0.75f, 0.55f, 1, 1};
  return {1, 1, 1, 1};
}
