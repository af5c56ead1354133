/*
 * Opens and closes the groups of the toolbar. On wide pages all groups are open, otherwise only
 * the one at the given index, which is stored and opened again at the next start. Each group
 * remembers whether it is open, so that the brushes can be hidden on other tabs and come back
 * unchanged.
 */
#include "game/editor/core/top_panel.h"

#include "engine/core/types/type.h"
#include "engine/platform/window.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "game/editor/core/editor_manager.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"

RECORD(HideButtons, globalButton, hideButtons)
COMPONENT(InEditor_HideButtons_TopPanel, btn_CloseAllButtons, buttons, ShowButtons)

static constexpr char openGroupKey[] = "editor_hiddenButtons";  // in the store

void HideButtons::ShowButtons(bool show) {
  globalButton->setActive(!show);
  setAllActive(hideButtons, show);
  _showed = show;
}

// Hides the whole group or brings it back as it was. It leaves _showed alone, because that is what
// tells the two states apart later.
void HideButtons::GlobalEnable(bool enable) {
  globalButton->setActive(enable && !_showed);
  setAllActive(hideButtons, enable && _showed);
}

void InEditor_HideButtons_TopPanel::started() {
  ShowButtons(FileBasedPrefs::GetInt(openGroupKey, -1));
}

void InEditor_HideButtons_TopPanel::ShowButtons(int index) {
  constexpr float roomForAll = 1200;  // as wide as all tools, the buttons beside them and a title
  const auto page = object().getInParents<engine::Canvas>();
  // The width is compared in units of the page: a window of 1920 pixels at scale 2 has 960 and
  // counts as narrow.
  const bool isWide = float(engine::window::size().x) / page->scale() >= roomForAll;
  btn_CloseAllButtons->setActive(!isWide);
  for (int i = 0; i < std::ssize(buttons); ++i)
    buttons[std::size_t(i)].ShowButtons(isWide || i == index);
  // The loop has just shown the brush group or its button on any tab, so this must follow it to
  // hide them where they do not belong.
  OnChangeDrawMod();
  FileBasedPrefs::SetInt(openGroupKey, index);
}

// Brushes are for tiles alone.
void InEditor_HideButtons_TopPanel::OnChangeDrawMod() {
  if (const auto manager = InEditor_Manager::Instance)
    buttons.at(std::size_t(HideButtonTabs::Brush))
        .GlobalEnable(manager->CurrentTab() == InEditor_Manager::Tabs::Tiles);
}
