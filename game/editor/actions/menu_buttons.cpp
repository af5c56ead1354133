// InEditor_UI_ScenarioActionWindow: the buttons of a menu.
#include "engine/core/unbuilt.h"
#include "game/editor/actions/action_window.h"

using Window = InEditor_UI_ScenarioActionWindow;

void Window::RebuildShowCustomButtonsEditorRows() { UNBUILT(); }
void Window::RefreshCustomMenuButtonsSection() { UNBUILT(); }
void Window::OnAddCustomMenuButtonClicked() { UNBUILT(); }
void Window::CopyCustomMenuButtonsToClipboard() { UNBUILT(); }
void Window::PasteCustomMenuButtonsFromClipboard() { UNBUILT(); }
void Window::OpenCustomMenuButtonEditor(int) { UNBUILT(); }
void Window::RemoveCustomMenuButtonAt(int) { UNBUILT(); }
Window::MenuButton Window::CloneCustomMenuButton(const MenuButton&) { return UNBUILT(); }
Window::Form Window::EnsureCustomMenuButtonFormWindow() { return UNBUILT(); }
void Window::RebuildCustomMenuButtonForm(const Form&, const MenuButton&) { UNBUILT(); }
void Window::AppendCustomMenuButtonCostFormRows(const Form&, const MenuButton&) { UNBUILT(); }
void Window::AppendCustomMenuButtonConditionFormSection(const Form&, const std::string&,
                                                        QD_List<QD_ConditionData>&,
                                                        engine::Colour) {
  UNBUILT();
}
void Window::OnCustomMenuButtonFormChanged(bool) { UNBUILT(); }
void Window::RefreshCustomMenuButtonEditorIfOpen() { UNBUILT(); }
void Window::OpenCustomMenuConditionEditor(QD_List<QD_ConditionData>&, int) { UNBUILT(); }
void Window::DeleteCustomMenuCondition(QD_List<QD_ConditionData>&, int) { UNBUILT(); }
Window::Condition Window::CreateDefaultCustomMenuCondition() const { return UNBUILT(); }
void Window::EnsureCustomMenuConditionId(const Condition&) { UNBUILT(); }
engine::Ref<InEditor_UI_ScenarioLogicRowItem> Window::ResolveCustomMenuConditionRowPrefab() const {
  return UNBUILT();
}
void Window::NotifyShowCustomButtonsChanged() { UNBUILT(); }
std::string Window::StripRichTextTags(const std::string&) { return UNBUILT(); }
void Window::EnsureCustomMenuButtonsPanelListenersBound() { UNBUILT(); }
void Window::ClearCustomMenuButtonRows() { UNBUILT(); }
