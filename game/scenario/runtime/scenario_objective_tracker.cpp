/*
 * Keeps the objectives of a running scenario in file-level state, along with a flag that says
 * whether they take the place of the followed quests. Reads look a slot up through find, which
 * gives null for a bad index, while writes go through nearest, which clamps it. After a change the
 * quest journal is told to update, unless it is missing or its scene is being unloaded;
 * SetObjective gets this by way of SetScenarioObjectiveMode. Texts are stored as templates and
 * filled in when they are read.
 */
#include "game/scenario/runtime/scenario_objective_tracker.h"

#include <algorithm>
#include <array>

#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "game/camp/people/quest_manager_ui.h"
#include "game/dungeon/run/game_manager.h"
#include "game/scenario/runtime/runtime.h"
#include "game/ui/hud/top_bar.h"

using Tracker = QD_ScenarioObjectiveTracker;

namespace {

struct Objective {
  std::string textTemplate;  // contains variable tokens
  bool isCompleted = false;
  bool isVisible = false;
};

std::array<Objective, Tracker::SlotCount> objectives;
bool replacesQuests = false;

const Objective* find(int slot) {
  return slot >= 0 && slot < Tracker::SlotCount ? &objectives[std::size_t(slot)] : nullptr;
}

// Slot 7 writes to slot 2 and slot -1 to slot 0, each with a warning.
Objective& nearest(int slot) {
  constexpr int last = Tracker::SlotCount - 1;
  if (!find(slot))
    engine::log::warning("[SCENARIO][OBJECTIVES] Slot index " + std::to_string(slot) +
                         " is out of range [0.." + std::to_string(last) + "], clamped.");
  return objectives[std::size_t(std::clamp(slot, 0, last))];
}

// Returns an empty reference if there is none or its scene is being unloaded.
engine::Ref<QuestManagerUI> journal() {
  const auto quests = QuestManagerUI::Instance;
  return quests && !engine::scenes::isUnloading(quests->object().scene()) ? quests : nullptr;
}

void refresh() {
  if (const auto quests = journal()) quests->UpdateFollowedQuests();
}

}  // namespace

bool Tracker::ScenarioObjectiveMode() { return replacesQuests; }

void Tracker::SetScenarioObjectiveMode(bool on) {
  const auto run = GameManager::Instance;
  // Runs just on the change from off to on, so repeated SetObjective calls do not call
  // ShowObjectives again.
  if (on && !replacesQuests && run && run->rightBar) run->rightBar->ShowObjectives();
  replacesQuests = on;
  refresh();
}

bool Tracker::IsSlotActiveForDisplay(int slot) {
  const Objective* objective = find(slot);
  return objective && objective->isVisible && !objective->textTemplate.empty();
}

bool Tracker::GetSlotCompleted(int slot) {
  const Objective* objective = find(slot);
  return objective && objective->isCompleted;
}

std::string Tracker::GetResolvedDisplayText(int slot) {
  const Objective* objective = find(slot);
  if (!objective) return {};
  const auto scenario = QD_ScenarioRuntime::ActiveObjectiveSource;
  return scenario ? scenario->FormatScenarioObjectiveTemplate(objective->textTemplate)
                  : objective->textTemplate;
}

void Tracker::SetObjective(int slot, const std::string& textTemplate, bool completed) {
  // Replacing the whole slot also makes it visible again after SetVisible(slot, false).
  nearest(slot) = {textTemplate, completed, true};
  SetScenarioObjectiveMode(true);
}

void Tracker::SetCompleted(int slot, bool completed) {
  nearest(slot).isCompleted = completed;
  refresh();
}

void Tracker::SetVisible(int slot, bool visible) {
  nearest(slot).isVisible = visible;
  refresh();
}

void Tracker::ClearObjective(int slot) {
  nearest(slot) = {};
  refresh();
}

void Tracker::ClearAllObjectives() {
  objectives = {};
  refresh();
}

void Tracker::ResetForExitFromCustomMap() {
  objectives = {};
  // Cleared before the journal reloads, so that ScenarioObjectiveMode already answers false
  // meanwhile.
  replacesQuests = false;
  if (const auto quests = journal()) quests->ReloadFollowedQuestsFromPreferences();
}
