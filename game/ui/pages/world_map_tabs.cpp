/*
 * Switches between the tabs of the selected location and shows from which floors a raid can start
 * there. L2 and R2 reach SelectTab through frame(); it settles on a tab that is offered and calls
 * UpdateScreen, which sets buttons, colours and screens and ends with UpdateFloors and the ring.
 * The selected location is kept by WorldManager, so UpdateScreen has to run again after it
 * changes.
 */
#include "game/ui/pages/world_map_tabs.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/combat/difficulty.h"
#include "game/flow/kept_raid.h"
#include "game/flow/world_map.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/heroes/chosen_class.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/rows/location_row.h"

COMPONENT(WorldMap_Tabs, _tab, LocationScreen, QuestsScreen, EndlessDescription, but_next,
          SFX_click, buttons, but_normal, but_pressed, text_normal, text_pressed, text_notActive,
          but_en, but_dis, but5, but10, but25, but50, but100, deepProgressResult, SelectTab)

using engine::Ref;
using Prefs = FileBasedPrefs;

namespace {

// The key is built from the enumerator's name, so renaming a location would detach it from its
// stored record.
int endlessRecord(const LocationsClass& entry) {
  return Prefs::GetInt(engine::enumName(entry.location) + "Endless");
}

// Also finds the label if the page around the button is hidden.
engine::Label& captionOf(const Ref<engine::Button>& button) {
  return *button->object().getInChildren<engine::Label>(engine::SceneObject::Inactive::Include);
}

bool hasRaidToReturnTo() { return KeptRaid::of(classOfLeader()).isWaiting(); }

// The ring's scale for the floors of a waiting raid, chosen by the record. Without a raid, the ring
// shows the record itself.
struct Stretch {
  int fromRecord, floors, offset;
  engine::Colour colour;
};
// Ordered from the highest record down, because showRing takes the first match: a record of 30
// gives the row of 25. INT_MIN in the last row guarantees a match.
constexpr Stretch stretches[] = {{50, 100, -50, {0, 1, 0.5f, 1}},
                                 {25, 50, -25, {0, 0.75f, 1, 1}},
                                 {10, 25, -10, {1, 0, 0.8f, 1}},
                                 {5, 10, -5, {1, 0.2f, 0, 1}},
                                 {INT_MIN, 5, 0, {1, 0.68f, 0, 1}}};

}  // namespace

Ref<WorldManager> WorldMap_Tabs::WM() { return WorldManager::Instance; }

// A button also counts as hidden if one of its parents is, so on a hidden page no tab is offered.
bool WorldMap_Tabs::isOffered(int tab) const {
  return tab >= 0 && tab < int(buttons.size()) &&
         buttons[std::size_t(tab)]->object().isActiveInHierarchy();
}

void WorldMap_Tabs::UpdateScreen() {
  const LocationsClass& entry = WM()->selected();
  buttons[std::size_t(tabs::endless)]->object().setActive(
      entry.Endless && entry.location != Locations::obsidianTower);

  // With a raid waiting at a place that is neither a boss arena nor endless, the button keeps the
  // state it has. On the endless tab, starting also needs a difficulty above 0.
  if (entry.BossArena || entry.Endless || !hasRaidToReturnTo())
    but_next->getInChildren<engine::Button>()->interactable(
        WM()->canBeStarted() && (_tab != tabs::endless || DifficultySettings::GetDifficulty() > 0));

  for (std::size_t i = 0; i < buttons.size(); ++i) {
    const bool pressed = tabs(i) == _tab;
    buttons[i]->get<engine::Image>()->colour = pressed ? but_pressed : but_normal;
    captionOf(buttons[i]).colour = pressed ? text_pressed : text_normal;
  }
  EndlessDescription->setActive(_tab == tabs::endless);
  LocationScreen->setActive(_tab == tabs::location);
  QuestsScreen->setActive(_tab == tabs::quests);
  UpdateFloors();
}

void WorldMap_Tabs::SelectTab(int i) {
  KeyBinding::Vibrate(0.3f, 0.05f, true, KeyBinding::actingPlayer);
  // Searches down from the endless tab: if that is hidden but quests is offered, i goes from 2 to
  // 1. The search stops at 0 at the latest.
  if (i < 0)
    for (i = int(tabs::endless); i > 0 && !isOffered(i);) --i;
  // An index past the end or a hidden tab leads to the location tab, so R2 on the last tab wraps
  // round, just as L2 on the first one passes -1 and gets the last.
  _tab = isOffered(i) ? tabs(i) : tabs::location;
  UpdateScreen();
  show::menuSound(SFX_click);
}

void WorldMap_Tabs::frame() {
  if (!KeyBinding::Instance || WM()->isCovered() || WindowLayer::isPressSpent()) return;
  const auto& pressed = KeyBinding::Instance->InputData().WasPressed;
  // Pressing both in the same frame cancels out to 0.
  const int way = int(pressed.Btn_R2.triggered()) - int(pressed.Btn_L2.triggered());
  if (way == 0) return;
  if (engine::selection::get() == WM()->bestiaryButton1) WM()->UpdateGamepadSettings();
  SelectTab(int(_tab) + way);
}

void WorldMap_Tabs::UpdateFloors() {
  const int record = endlessRecord(WM()->selected());
  showRing(record);
  const std::pair<int, Ref<engine::Button>> starts[] = {
      {5, but5}, {10, but10}, {25, but25}, {50, but50}, {100, but100}};
  for (const auto& [floor, button] : starts) {
    // A record of 30 opens floors 5, 10 and 25, provided that the place can be started at all. The
    // caption's colour below reads this state back, so it must be set first.
    button->interactable(record >= floor && WM()->canBeStarted());
    engine::Label& caption = captionOf(button);
    caption.text(replaceAll(engine::texts::translate("UI/Other/WorldStartFloor"), "{[VALUE]}",
                            std::to_string(floor)));
    caption.colour = button->interactable() ? text_pressed : text_notActive;
  }
}

void WorldMap_Tabs::showRing(int record) {
  const KeptRaid raid = KeptRaid::of(classOfLeader(), WM()->locationIndex);
  if (raid.floor == -1) {
    deepProgressResult->colour = {1, 0.74f, 0, 1};
    return deepProgressResult->fillAmount(float(record) / 50);
  }
  const Stretch& next =
      *std::ranges::find_if(stretches, [&](const Stretch& s) { return record >= s.fromRecord; });
  // With a record of 30, 28 cleared and 12 skipped floors make 40, and the ring shows (40 - 25) /
  // 50 = 0.3.
  const int floors = raid.clearedFloors + raid.skippedFloors();
  deepProgressResult->colour = next.colour;
  deepProgressResult->fillAmount(float(floors + next.offset) / float(next.floors));
}
