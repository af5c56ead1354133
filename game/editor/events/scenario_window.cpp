#include "game/editor/events/scenario_window.h"

#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/ui/label.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_overview.h"

COMPONENT(InEditor_UI_ScenarioWindow, txt_status, window_actionEditor)

using Window = InEditor_UI_ScenarioWindow;

engine::Ref<Window> Window::TryGetInstance() {
  const auto system = InEditor_System::Instance;
  if (system && system->Window_Scenario) return system->Window_Scenario;
  engine::log::warning("[ScenarioPick] Editor system or scenario window missing.");
  return {};
}

void Window::ShowScenario(const std::shared_ptr<QuarrydeepMap>& map) {
  if (const auto overview = get<InEditor_ScenarioOverview>()) overview->show(map);
}

void Window::Scenario_SetStatus(const std::string& text) {
  if (txt_status) txt_status->text(text);
}
