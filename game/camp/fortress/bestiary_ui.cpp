/*
 * Runs the bestiary panel and the filter that limits its list to chosen places. BestiaryUI opens
 * and closes the window and switches tabs, while the shared listAdapter builds the list.
 * BestiaryLocationsSelector keeps a row for each known place in selectedLocations, and closing it
 * updates the list. Until Initialize() has made those rows, shows() lets every creature through.
 */
#include "game/camp/fortress/bestiary_ui.h"

#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/creature_details.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/bestiary.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/ui/kit/display.h"
#include "game/ui/pages/bestiary_list.h"
#include "game/ui/rows/bestiary_row.h"

COMPONENT(BestiaryUI, Details, listAdapter, sfx_show, sfx_hide, sfx_changeTab, BG, showBG, UI,
          tabButtons, SwitchTab)
COMPONENT(BestiaryLocationsSelector, listAdapter, locations, locTemplate, locRoot, textNeedLibrary,
          ShowLocationsSelector, HideLocationsSelector)

using engine::Ref;
using Prefs = FileBasedPrefs;

// --- The panel ---

void BestiaryUI::ShowBestiary() {
  if (showBG) display::show(BG, true);
  display::open(UI);
  listAdapter->UpdateLocationsList();  // the library may have been upgraded
  if (!GameManager::Instance) listAdapter->focusFirst();
  show::menuSound(sfx_show);
  UpdateTabButtons();
}

void BestiaryUI::ShowBestiary(const std::string& creatureID) {
  ShowBestiary();
  start(openCreature(creatureID));
}

// The list may still be empty just after the panel opens, so this waits for it to fill before
// searching. The name is taken by value because the routine can outlive the caller's string. An
// unknown name leaves the panel open without details.
engine::Routine BestiaryUI::openCreature(std::string creatureID) {
  while (listAdapter->itemsDictionary.empty()) co_await engine::frameEnd();
  const auto creature = listAdapter->find(creatureID);
  if (!creature) co_return;
  if (Details->isShowed) Details->HideBestiaryDetails();  // as showing the same one again closes it
  listAdapter->prevSelectedID = creatureID;
  Details->ShowBestiaryDetails(creature);
  Details->SelectTab(int(BestiaryDetailsManager::DescrTabs::locations));
  listAdapter->ReloadListFull();
  show::menuSound(sfx_show);
}

void BestiaryUI::HideBestiary() {
  display::close(UI);
  if (showBG) display::show(BG, false);
  show::menuSound(sfx_hide);
}

void BestiaryUI::UpdateTabButtons() {
  constexpr engine::Colour open{1, 1, 1, 1}, closed{0.5f, 0.5f, 0.5f, 1};
  for (int i = 0; i < int(tabButtons.size()); ++i) {
    const auto& button = tabButtons[std::size_t(i)];
    if (!button) continue;
    const engine::Colour colour = BestiaryTabs(i) == currentTab ? open : closed;
    button->get<engine::Image>()->colour = colour;
    // Each button needs an image of its own and another on its first child, as both are tinted
    // without a test.
    button->object().child(0)->get<engine::Image>()->colour = colour;
  }
}

void BestiaryUI::SwitchTab(int tab) {
  currentTab = BestiaryTabs(tab);
  listAdapter->selectedIndex = -1;  // the selected creature may be on the other tab
  listAdapter->UpdateLocationsList();
  show::menuSound(sfx_changeTab);
}

// --- Places ---

Ref<engine::SceneObject> BestiaryLocationsSelector::window() const { return object().child(0); }

bool BestiaryLocationsSelector::isOpen() const { return window()->isActive(); }

// Can be run again, since it removes the old rows first. Below level 2 only the notice is shown
// and initialized is not set, so ShowLocationsSelector() tries again at the next opening.
void BestiaryLocationsSelector::Initialize() {
  engine::destroyChildren(*locRoot);
  selectedLocations.clear();
  const bool isBuilt = Prefs::GetInt(keys::bld_bestiary) >= 2;
  display::show(textNeedLibrary, !isBuilt);
  if (!isBuilt) return;
  for (const LocationData& entry : locations) {
    if (!isPlaceKnown(entry.location)) continue;
    const auto row = engine::spawn(locTemplate, locRoot)->get<LocationDataUI>();
    selectedLocations[entry.location] = row;
    row->Initialize(entry);
    // A place without a stored choice counts as ticked, so nothing is filtered out until the
    // player unticks something.
    row->ManualActivation(
        Prefs::GetInt(keys::bestyLocationsSelected_ + engine::enumName(entry.location), 1) == 1);
  }
  initialized = true;
}

// One ticked home is enough. If homes have rows but none is ticked, the result is false; if no
// home has a row, it is true, as the player has no tick with which to bring such a creature back.
bool BestiaryLocationsSelector::shows(const std::vector<LocationData>& homes) const {
  bool canBeChosen = false;
  for (const LocationData& home : homes) {
    const auto* row = selectedLocations.find(home.location);
    if (row && (*row)->active) return true;
    canBeChosen |= row != nullptr;
  }
  return !canBeChosen;
}

void BestiaryLocationsSelector::ShowLocationsSelector() {
  if (!initialized) Initialize();
  window()->setActive(true);
  show::menuSound(listAdapter->bestyDetails->sfx_showLocationsList);
}

void BestiaryLocationsSelector::HideLocationsSelector() {
  display::close(window());
  listAdapter->UpdateLocationsList();
  show::menuSound(listAdapter->bestyDetails->sfx_changeSortMod);
}

void BestiaryLocationsSelector::SelectLocation(int index) {
  const auto& rows = selectedLocations.valueData;
  // With 5 rows, 7 becomes 4 and -1 becomes 0. The inner max keeps the upper bound at 0 when there
  // are no rows, as clamp needs bounds in order.
  selectedIndex = std::clamp(index, 0, std::max(0, int(rows.size()) - 1));
  for (int i = 0; i < int(rows.size()); ++i)
    rows[std::size_t(i)]->OnSelectHighlight(i == selectedIndex);
}

void BestiaryLocationsSelector::AcceptCheckmark(int index) {
  const auto& rows = selectedLocations.valueData;
  // An index out of range is ignored here, not clamped as in SelectLocation(), so that no other
  // place's tick is changed by mistake.
  if (index >= 0 && index < int(rows.size())) rows[std::size_t(index)]->OnPressCheckmark();
}
