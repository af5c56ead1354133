// InEditor_UI_ScenarioActionWindow: what spawned creatures do.
#include "engine/core/unbuilt.h"
#include "game/editor/actions/action_window.h"

using Window = InEditor_UI_ScenarioActionWindow;

void Window::RefreshSpawnBehaviorsSection() { UNBUILT(); }
void Window::OnAddSpawnBehaviorClicked() { UNBUILT(); }
void Window::CopySpawnBehaviorsToClipboard() { UNBUILT(); }
void Window::PasteSpawnBehaviorsFromClipboard() { UNBUILT(); }
void Window::OpenSpawnBehaviorEditor(int) { UNBUILT(); }
void Window::RemoveSpawnBehaviorAt(int) { UNBUILT(); }
std::shared_ptr<QD_SpawnBehaviorData> Window::CloneSpawnBehavior(
    const std::shared_ptr<QD_SpawnBehaviorData>&) {
  return UNBUILT();
}
void Window::EnsureSpawnBehaviorsPanelListenersBound() { UNBUILT(); }
Window::Form Window::EnsureSpawnBehaviorFormWindow() { return UNBUILT(); }
void Window::ClearSpawnBehaviorRows() { UNBUILT(); }
void Window::BindSpawnBehaviorsPanelButton(const Field<engine::Button>&, const Action&) {
  UNBUILT();
}
