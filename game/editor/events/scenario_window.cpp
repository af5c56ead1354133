#include "game/editor/events/scenario_window.h"

#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/ui/label.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_overview.h"
#include "game/maps/model/map_model.h"

COMPONENT(InEditor_UI_ScenarioWindow, txt_status, window_actionEditor)

using Window = InEditor_UI_ScenarioWindow;

engine::Ref<Window> Window::TryGetInstance() {
  const auto system = InEditor_System::Instance;
  if (system && system->Window_Scenario) return system->Window_Scenario;
  engine::log::warning("[ScenarioPick] Editor system or scenario window missing.");
  return {};
}

void Window::ShowScenario(const std::shared_ptr<QuarrydeepMap>& map) {
  _map = map;
  if (const auto overview = get<InEditor_ScenarioOverview>()) overview->show(map);
}

bool Window::CanEditScenario() {
  if (!_map) SetStatus("Сначала создай или загрузи карту");
  return bool(_map);
}

void Window::SetStatus(const std::string& text) {
  if (txt_status) txt_status->text(text);
}

void Window::ExecuteScenarioCommand(std::unique_ptr<ICommand> command,
                                    const std::string& successStatus, bool showStatus) {
  if (!command) return;
  if (const auto manager = InEditor_Manager::Instance)
    manager->Command_Push(std::move(command));
  else
    command->Execute();
  if (showStatus) SetStatus(successStatus);
}

Window::Trigger Window::GetSelectedTrigger() const {
  const auto index = std::size_t(_selectedTriggerIndex);  // -1: beyond the end
  return _map && index < _map->scenarioData.triggers.size() ? _map->scenarioData.triggers[index]
                                                            : nullptr;
}
