// TowerMapManagerUI: the main window, and the order of the places.
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/flow/kept_raid.h"
#include "game/flow/tower/tower_choices.h"
#include "game/flow/tower/tower_run.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/nouns.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/heroes/chosen_class.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/rows/location_row.h"
#include "game/ui/rows/tower_row.h"

using engine::Ref;
using engine::SceneObject;
using engine::texts::translate;
using Prefs = FileBasedPrefs;
using std::to_string;

namespace {

// The term is a key for the translation table, so it is translated before it is put in capitals.
std::string upper(const char* term) { return engine::texts::upper(translate(term)); }

// Searches the list from the start and returns the icon of the first entry for the place, or an
// empty reference if the list has none.
Ref<engine::Picture> iconOf(Locations place) {
  for (const auto& entry : WorldManager::Instance->locationsList)
    if (entry->location == place) return entry->icon;
  return {};
}

// The plural form follows the larger bound. Bounds of 3 and 3 give "3 floors"; bounds of 3 and 5
// give the word for random and then "(3-5 floors)".
std::string sizeText(const tower::Size& size) {
  const std::string floors = " " + pluralForm(size.most, "UI/Words/floorsss");
  if (size.least == size.most) return to_string(size.least) + floors;
  return translate("UI/Words/random") + " (" + to_string(size.least) + "-" + to_string(size.most) +
         floors + ")";
}

// The translation has to contain the literal mark {[VALUE]}, which is replaced by the number.
std::string floorText(int floor) {
  return replaceAll(translate("UI/Words/floorNumber"), "{[VALUE]}", to_string(floor));
}

// False while the window is closing.
bool isShowing(const Ref<SceneObject>& window) { return window->get<QDUI_Controller>()->show; }

// With no window layer at all, the result is false.
bool isOnTop(const Ref<SceneObject>& window) {
  const auto layer = WindowLayer::innermost();
  return layer && Ref(&layer->object()) == window;
}

}  // namespace

// --- The main window ---

bool TowerMapManagerUI::isOpen() const { return isShowing(towerScreen); }

// Also runs while the window is already open, when comeBackFrom returns from an inner window; then
// it just refreshes the contents. A floor of -1 means that there is no kept raid at this location.
// alivedCharacter has to be set before Initialize, which reads it for the text about bosses.
void TowerMapManagerUI::But_Show() {
  if (!isOpen()) display::open(towerScreen);
  const int floor = KeptRaid::deepestHere(WorldManager::Instance->locationIndex).floor;
  alivedCharacter = floor != -1;
  Initialize(alivedCharacter ? floor : 0);
  btn_startGame->object().getInChildren<engine::Label>()->text(
      alivedCharacter ? "<size=34>" + upper("UI/Warning/Continue") + "</size>"
                      : upper("UI/Words/Start"));
}

void TowerMapManagerUI::But_Hide() { display::close(towerScreen); }

// A floor of 0 stands for no kept raid. The controls are filled with setSilent, as their handlers
// would store the values again and play the click sound.
void TowerMapManagerUI::Initialize(int floor) {
  InitializeDropdowns(floor);
  toggle_bosses->setSilent(Prefs::GetInt(keys::ObisidianTower_BossMod) == 1);
  toggle_randomQueue->setSilent(Prefs::GetInt(keys::tower_randomQueue) == 1);
  // The boss level is counted per class, so the class number is part of the key. It is displayed
  // from level 2 on, and only for a kept raid.
  const int bosses = Prefs::GetInt(keys::towerBossLvlCounter + to_string(classOfLeader()));
  txt_bosses->text(translate("UI/Other/BossesBetweenLocations") +
                   (bosses > 1 && alivedCharacter
                        ? " <color=orange>(" + nounInside(translate("UI/Words/lvl")) + ": " +
                              to_string(bosses) + ")</color>"
                        : ""));
  display::show(locationsPreviewRandomQueueIcon, toggle_randomQueue->value());
  UpdateLocationsPreviews();
  ModScreen_UpdateModifiersList();
}

// Rebuilds both lists from nothing, because this runs each time the window is shown or returned
// to, and old entries would otherwise pile up.
void TowerMapManagerUI::InitializeDropdowns(int floor) {
  dd_locationSize->options.clear();
  for (const tower::Size& size : tower::sizes) dd_locationSize->options.push_back(sizeText(size));
  dd_locationSize->setSilent(Prefs::GetInt(keys::tower_locationSize));

  auto& floors = dd_locationStartFloor->options;
  floors.clear();
  // From here on, -1 means that the list has no entry for a kept raid. startFloorAt and the
  // handler of the dropdown test for it.
  customStartFloor = floor != 0 ? floor : -1;
  // This entry comes first and moves the regular starts down by one place, which startFloorAt
  // takes into account.
  if (floor != 0) floors.push_back(floorText(floor) + " (" + translate("UI/Words/Current") + ")");
  for (const tower::Start& start : tower::starts)
    if (tower::isReached(start.floor)) floors.push_back(floorText(start.floor));
  // The stored choice may be from a longer list.
  const int chosen =
      std::min(Prefs::GetInt(keys::tower_locationStartFloor), int(floors.size()) - 1);
  // A kept raid selects its own floor. Otherwise the stored entry is limited to the list: a stored
  // 4 with three entries becomes 2.
  dd_locationStartFloor->setSilent(floor != 0 ? 0 : chosen);
  // Stores what is really selected, since the handler falls back to this value when it refuses a
  // choice. With a kept raid, this replaces the earlier choice with 0.
  Prefs::SetInt(keys::tower_locationStartFloor, dd_locationStartFloor->value());
}

// Shows the accepted order, not the one being edited.
void TowerMapManagerUI::UpdateLocationsPreviews() {
  engine::destroyChildren(*locationsPreviewRoot);
  bool any = false;
  // The map is sorted by position, so the excluded places with their negative positions come first
  // and are skipped. The included ones follow in the order of the run.
  for (const auto& [position, place] : GetSortedLocations(false)) {
    if (position < 1) continue;
    any = true;
    engine::spawn(locationsPreviewPrefab, {}, locationsPreviewRoot)
        ->get<LocationPreview>()
        ->Initialize(-1, -1, iconOf(place));
  }
  // A run needs at least one included place. Without one, the warning appears and the start button
  // is blocked.
  display::show(locationPreviewWarningText, !any);
  btn_startGame->interactable(any);
}

void TowerMapManagerUI::Toggle_Bosses() {
  Prefs::SetInt(keys::ObisidianTower_BossMod, toggle_bosses->value());
  show::menuSound(sfx_onClick);
}

void TowerMapManagerUI::Dropdown_SelectLocationSize() {
  Prefs::SetInt(keys::tower_locationSize, dd_locationSize->value());
  show::menuSound(sfx_onClick);
}

// Refuses a floor that hasn't been reached, by putting the stored entry back without a sound. The
// entry of a kept raid skips this check, as its floor needn't be one of the regular starts.
void TowerMapManagerUI::Dropdown_SelectLocationStartFloor() {
  const int entry = dd_locationStartFloor->value();
  const bool isOwnRun = customStartFloor >= 0 && entry == 0;
  if (!isOwnRun && !tower::isReached(startFloorAt(entry)))
    return dd_locationStartFloor->setSilent(Prefs::GetInt(keys::tower_locationStartFloor));
  Prefs::SetInt(keys::tower_locationStartFloor, dd_locationStartFloor->value());
  show::menuSound(sfx_onClick);
}

// Turns an entry of the dropdown into a floor. With a kept raid on floor 7, entry 0 gives 7 and
// entry 2 gives startOf(1); without one, entry 2 gives startOf(2).
int TowerMapManagerUI::startFloorAt(int entry) const {
  if (customStartFloor < 0) return tower::startOf(entry).floor;
  return entry == 0 ? customStartFloor : tower::startOf(entry - 1).floor;
}

// --- The order of the places ---

void TowerMapManagerUI::But_LocScreenShow() {
  // A window that is just closing doesn't count as showing, so it can be opened again at once.
  if (isShowing(locationsListScreen)) return;
  display::open(locationsListScreen);
  // Creates the rows, which must exist before one of them can be selected.
  LocScreen_UpdateLocationsList();
  UpdateSelection_Locations(0);
}

void TowerMapManagerUI::LocScreen_UpdateLocationsList() {
  const Queue queue = GetSortedLocations(true);
  // Rows are kept and reused. New ones are spawned only while there are fewer rows than places.
  while (places_.size() < queue.size())
    places_.push_back(
        engine::spawn(locScreenItemPrefab, {}, locScreenItemRoot)->get<TowerMap_LocationItem>());
  // Each row gets all its data anew, as it may have shown another place before. First and last go
  // by the position without its sign: of five places, the one at -5 still counts as the last.
  auto row = places_.begin();
  for (const auto& [position, place] : queue)
    (*row++)->Initialize(this, position, iconOf(place), engine::enumName(place),
                         std::abs(position) == 1, std::abs(position) == int(queue.size()));
}

// The sign of a position says whether the place is included, and its size is the rank. Switching
// off position 3 stores -3, so the place returns to the same rank later. The change goes to the
// temporary keys until the player accepts it.
void TowerMapManagerUI::LocScreen_ChangeActive(int itemIndex, bool value) {
  const Queue queue = GetSortedLocations(true);
  // The index is the signed position. One that is no longer in the queue is ignored.
  const auto entry = queue.find(itemIndex);
  if (entry == queue.end()) return;
  Prefs::SetInt(keys::towerLocs_temp_ + engine::enumName(entry->second),
                value ? std::abs(itemIndex) : -std::abs(itemIndex));
  LocScreen_UpdateLocationsList();
  show::menuSound(value ? sfx_onEnableItem : sfx_onDisableItem);
}

// Swaps two places. Each stays included or excluded.
void TowerMapManagerUI::LocScreen_ChangeIndex(int itemIndex, bool up) {
  const Queue queue = GetSortedLocations(true);
  // Moving up means a smaller rank. The neighbour there may be included or excluded, so both signs
  // are tried.
  const int target = std::abs(itemIndex) + (up ? -1 : 1);
  const int neighbour = queue.contains(target) ? target : -target;
  // Ends the move at both ends of the list: the first place would go to rank 0, which isn't in the
  // queue.
  if (!queue.contains(neighbour) || !queue.contains(itemIndex)) return;
  // Each place takes the rank of the other but keeps its own sign. For 2 and -1 the signs differ,
  // so the factor is -1: the place at 2 gets -1 * -1 = 1, and the one at -1 gets 2 * -1 = -2.
  const int sign = (itemIndex > 0) == (neighbour > 0) ? 1 : -1;
  const auto put = [&](int from, int to) {
    Prefs::SetInt(keys::towerLocs_temp_ + engine::enumName(queue.at(from)), to * sign);
  };
  // Both calls look up their place in the queue that was read before, so the first write doesn't
  // disturb the second.
  put(itemIndex, neighbour);
  put(neighbour, itemIndex);
  LocScreen_UpdateLocationsList();
  if (KeyBinding::menusUseGamepad()) UpdateSelection_Locations(target - 1);
  show::menuSound(up ? sfx_onEnableItem : sfx_onDisableItem);
}

// Stored at once and not under a temporary key, so cancelling the list doesn't take it back.
void TowerMapManagerUI::Toggle_RandomQueue() {
  Prefs::SetInt(keys::tower_randomQueue, toggle_randomQueue->value());
  LocScreen_UpdateLocationsList();
  show::menuSound(sfx_onClick);
}

namespace {

// Copies the signed positions, and with them both the order and the choice of places.
void copyOrder(const char* from, const char* to) {
  for (const Locations place : WorldManager::AllAvailableLocations())
    Prefs::SetInt(to + engine::enumName(place), Prefs::GetInt(from + engine::enumName(place)));
}

}  // namespace

// The copy has to come first: closing the list refreshes the main window, whose previews read the
// accepted order.
void TowerMapManagerUI::But_LocScreenAccept() {
  copyOrder(keys::towerLocs_temp_, keys::towerLocs_);
  LocScreenClose();
}

// Overwrites the edited order, so that the list starts from the accepted one next time.
void TowerMapManagerUI::But_LocScreenCancel() {
  copyOrder(keys::towerLocs_, keys::towerLocs_temp_);
  LocScreenClose();
}

void TowerMapManagerUI::LocScreenClose() { comeBackFrom(locationsListScreen); }

// Showing the main window resets the first floor, so the choice is restored.
void TowerMapManagerUI::comeBackFrom(const Ref<SceneObject>& innerWindow) {
  display::close(innerWindow);
  // Has to be read before But_Show, which fills the dropdown again and overwrites the stored
  // entry.
  const int floor = dd_locationStartFloor->value();
  But_Show();
  // Set with value and not setSilent, so that the handler runs and stores the choice again.
  dd_locationStartFloor->value(floor);
}

// An index outside the list selects the nearest row. The check for an empty list is needed, as
// clamp requires an upper bound that isn't below the lower one.
void TowerMapManagerUI::UpdateSelection_Locations(int newIndex) {
  const int last = int(places_.size()) - 1;
  if (last >= 0)
    engine::selection::set(&places_[std::size_t(std::clamp(newIndex, 0, last))]->object());
}

// --- Gamepads ---

// A is handled by the selected control, and B by the windows.
void TowerMapManagerUI::frame() {
  if (!isOpen() || !KeyBinding::menusUseGamepad() || WindowLayer::isPressSpent()) return;
  const auto& pressed = KeyBinding::Instance->InputData().WasPressed;
  // The buttons go to the topmost window alone, so Start does nothing while a list covers the main
  // window.
  if (isOnTop(towerScreen)) {
    if (pressed.Btn_Start.triggered()) btn_startGame->click();
  } else if (isOnTop(locationsListScreen)) {
    // The focus may be on a control that isn't a row. Then the shoulder buttons have no effect.
    const auto selected = engine::selection::get();
    const auto row = selected ? selected->get<TowerMap_LocationItem>() : nullptr;
    if (row && pressed.Btn_L2.triggered()) row->But_MoveDown();
    if (row && pressed.Btn_L1.triggered()) row->But_MoveUp();
    if (pressed.Btn_Y.triggered()) toggle_randomQueue->value(!toggle_randomQueue->value());
    if (pressed.Btn_X.triggered()) But_LocScreenAccept();
  } else if (isOnTop(modifiersListScreen) && pressed.Btn_X.triggered()) {
    But_ModScreenAccept();
  }
}
