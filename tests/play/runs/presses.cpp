/*
 * Presses the controls and bare buttons of a place in the game, and reports presses that do too
 * much or lead to a dead end. The place is entered, its road of controls is clicked, and then each
 * target gets three presses: a single one, one repeated after 0.15 s and one after 0.4 s.
 * Press::outcome() compares the stored values before and after as lines of text, and isFault()
 * holds the repeated presses against the single one. The three outcomes of a target must stay
 * together in that order, since the single one is found by its index.
 */
#include "tests/play/runs/presses.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <map>
#include <set>
#include <sstream>

#include "engine/input/devices.h"
#include "engine/platform/window.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/storage/store.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "game/camp/fortress/building.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/lids.h"
#include "game/dungeon/usables/shrines.h"
#include "game/dungeon/usables/talk.h"
#include "game/dungeon/usables/trader.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "game/persistence/snapshot.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/scratch.h"
#include "tests/start.h"
#include "tests/together.h"
#include "tests/visitor.h"

using engine::Control;
using engine::Ref;
namespace fake = engine::input::fake;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

namespace {

// Two frames make a tap of 0.1 s, which must stay shorter than the 0.15 s to the quickest second
// press.
constexpr double frameSeconds = 0.05;  // long frames, because there is much to press

using Values = std::map<std::string, std::string>;

Values stored() {
  Values values;
  for (const std::string& key : engine::store::keys())
    values[key] = engine::store::getText(key) + "|" + std::to_string(engine::store::getFloat(key));
  return values;
}

// Returns what a press has changed, with a line for each key.
std::string changes(const Values& before, const Values& after) {
  std::string lines;
  for (const auto& [key, value] : after)
    if (const auto old = before.find(key); old == before.end() || old->second != value)
      lines += key + "\t" + value.substr(0, 40) + "\n";
  for (const auto& [key, value] : before)
    if (!after.contains(key)) lines += key + "\tgone\n";
  return lines;
}

engine::Vec2 middleOf(const Control& control) {
  return control.get<engine::RectTransform>()->onScreen().centre();
}

// The frontmost object at the control's middle must belong to it, so a button under an open window
// doesn't count. On a screen 1280 wide, x = 1279 is still inside and 1280 is not.
bool canBeClicked(const Control& control) {
  const engine::Vec2 place = middleOf(control), screen = engine::window::size();
  const auto front = engine::pointer::objectAt(place);
  return front && front->isBelow(control.object()) && place.x >= 0 && place.y >= 0 &&
         place.x < screen.x && place.y < screen.y;
}

bool canBeChosen(const Control& control) {
  return control.navigation != Control::Navigation::None &&
         engine::selection::reaches(control.object());
}

// During a run no control is needed. Elsewhere one usable control is enough, whether the pointer
// or the selection gets to it.
bool hasWayOn() {
  return GameManager::isInGame() ||
         std::ranges::any_of(engine::findAll<Control>(), [](const Ref<Control>& control) {
           return control->isUsable() && (canBeClicked(*control) || canBeChosen(*control));
         });
}

enum class Device { Mouse, Keys, Gamepad };

// A control, or a single button of the device.
struct Target {
  Ref<Control> control;
  // Empty for a control. That tells the two kinds apart even after the control is gone and its
  // reference is null.
  std::string button;

  std::string name() const { return control ? control->object().templateName() : button; }
};

struct Press {
  Target target;
  Device device;
  double again;  // seconds until the second press; 0: none

  void tap(engine::Vec2 place) const {
    const bool isControl = target.button.empty();  // the control may have disappeared
    const bool isPointed = device == Device::Mouse && isControl;
    if (isPointed) fake::mouseMove(place);
    // Down for one frame and up for the next, so the game sees both. To press a control, keys and
    // gamepad rely on the selection that outcome() has made.
    for (const bool down : {true, false}) {
      if (isPointed)
        fake::mouseButton(0, down);
      else if (device == Device::Gamepad)
        fake::padButton(engine::input::gamepads().front().id, isControl ? "a" : target.button,
                        down);
      else
        fake::key(isControl ? "Return" : target.button, down);
      engine::Game::current()->frame();
    }
  }

  std::string outcome(void (*meanwhile)()) const {
    constexpr double all = 2;  // seconds
    engine::Game& game = *engine::Game::current();
    const Values before = stored();
    const std::string scene = engine::scenes::active()->name();
    // The place is taken before the tap, because the control may be gone or moved when the second
    // tap comes, and that tap must hit the same spot.
    const engine::Vec2 place = target.control ? middleOf(*target.control) : engine::Vec2{};
    if (target.control && device != Device::Mouse)
      engine::selection::set(&target.control->object());
    tap(place);
    if (meanwhile) meanwhile();
    if (again > 0) {
      // The first tap has already used two frames: for 0.15 s, only 0.05 s is left to wait.
      game.run(again - 2 * frameSeconds);
      tap(place);
    }
    // Brings each press to the same length, so that the outcomes can be compared: 0.1 + 0.3 + 0.1
    // + 1.6 s for a second press after 0.4 s, 0.1 + 2 s for a single one, both 2.1 s.
    game.run(all - again);
    Values after = stored();
    // New keys in another scene only show that the player has not been there before.
    if (engine::scenes::active()->name() != scene)
      std::erase_if(after, [&](const auto& entry) { return !before.contains(entry.first); });
    std::string lines = changes(before, after);
    // Grants up to 10 s more for something to press to appear. The values are already compared, so
    // this wait can't add changes. The key "!" stands for a dead end and goes through parse() like
    // the others.
    for (int i = 0; i < 20 && !hasWayOn(); ++i) game.run(0.5);
    if (!hasWayOn()) lines += "!\tnothing is left to press\n";
    return lines;
  }

  std::string told() const {
    constexpr const char* devices[] = {"mouse", "keys", "gamepad"};
    return target.name() + " by " + devices[int(device)] +
           (again > 0 ? fmt::format(", again after {} s", again) : "");
  }
};

std::map<std::string, std::string> parse(const std::string& lines) {
  std::map<std::string, std::string> values;
  std::istringstream in(lines);
  for (std::string line; std::getline(in, line);) {
    // A line of bread, a tab and 3 gives the entry bread with the value 3; without a tab, the
    // whole line is the key.
    const std::size_t tab = line.find('\t');
    values[line.substr(0, tab)] = tab == line.npos ? "" : line.substr(tab + 1);
  }
  return values;
}

// Controls that were there before are tested with their own place. In rows, such as the cells of
// the inventory or the buildings, only the first is pressed.
std::vector<Target> targets(Device device, const std::vector<Ref<Control>>& before) {
  std::vector<Target> all;
  std::set<std::string> rows;
  for (const Ref<Control>& control : engine::findAll<Control>())
    if (control->isUsable() && !std::ranges::count(before, control) &&
        (device == Device::Mouse ? canBeClicked(*control) : canBeChosen(*control))) {
      // All buildings share one row, and names lose their digits: card1 and card3 both become
      // card, so only the one found first is pressed.
      std::string row = control->get<Building>() ? "building" : control->object().templateName();
      std::erase_if(row, [](char c) { return c >= '0' && c <= '9'; });
      if (rows.insert(row).second) all.push_back({control, ""});
    }
  if (device == Device::Gamepad)
    for (const char* button : {"a", "b", "x", "y", "start", "back"}) all.push_back({{}, button});
  if (device == Device::Keys)
    for (const char* key : {"Escape", "Return", "Tab", "E"}) all.push_back({{}, key});
  return all;
}

// Other tests also write to the folder of saved files.
void leaveSharedFolder() {
  // The save is read before the other folder is opened and then written there, so the game still
  // finds it. The process id keeps presses in separate processes apart.
  const auto save = engine::files::read(SavingData::path);
  engine::files::open(engine::files::dataFolder() + "/" + std::to_string(getpid()));
  if (save) engine::files::write(SavingData::path, *save);
}

// A second press after 0.4 s may be intended, but a double press must never cost anything twice.
bool isFault(const Press& press, const std::string& key, const std::string& value,
             const std::map<std::string, std::string>& once) {
  const auto known = once.find(key);
  // A single press is the measure for the others, so its changes are no fault; only a dead end is.
  if (press.again == 0) return key == "!";
  if (key == "lastSavedTime") return false;  // in whole minutes
  if (key == "bread") return false;  // in the inventory, the first press selects, the second eats
  // A key that the single press didn't touch is a fault after either delay. A touched one may end
  // with another value, except for money and gems after 0.15 s: if one press takes 500 from 77777
  // and a double press leaves 76777, that is a fault, but not after 0.4 s.
  if (known == once.end()) return true;
  return press.again < 0.2 && (key == keys::money || key == keys::gems) && known->second != value;
}

}  // namespace

// --- Places ---

namespace {

void fortress() {
  startNewGame();
  storeProgress();
  for (const char* key : {"helloWorld", "bld_petTrapper", "mysticInCamp", "dog0", "bld_blacksmith",
                          "bld_animals", "bld_bestiary"})
    Prefs::SetInt(key, 1);
  Prefs::SetInt("bld_campLevel", 4);
  Prefs::SetString("pet0", "dog0");
  Prefs::SetInt(keys::money, 500);
  // The save is made while the money is 500, and only then does it rise to 77777, so the running
  // progress and the save differ.
  SavingData::fresh()->CreateSave();
  Prefs::SetInt(keys::money, 77777);
  Prefs::SetInt(keys::gems, 3000);
  // saveArrives() has this set to 1. The key must exist before, because outcome() drops new keys
  // after a change of scene.
  Prefs::SetInt("lost", 0);
  engine::scenes::load("Base");
  arrivesAt("Base");
}

void questBoard() {
  fortress();
  Prefs::SetInt(keys::maxRaids, 7);
  engine::scenes::load("Base");
  arrivesAt("Base");
}

void heroScreen() {
  fortress();
  engine::scenes::load("characters");
  arrivesAt("characters");
}

void worldMap() {
  fortress();
  engine::scenes::load("world");
  arrivesAt("world");
}

// Starts a run without monsters.
void run(const char* scene) {
  fortress();
  beginRaid();
  arrivesAt("floor_catacombs");
  // The monsters go before another scene is loaded, and without them no fight on this floor alters
  // the values during a press.
  for (const auto& monster : engine::findAll<Mob>()) engine::destroy(Ref(&monster->object()));
  if (scene) engine::scenes::load(scene);
  if (scene) arrivesAt(scene);
}

void floorOfRaid() { run(nullptr); }

void pauseMenu() {
  floorOfRaid();
  GameManager::Instance->ShowPauseMenu(0);
}

void bag() {
  floorOfRaid();
  GameManager::Instance->ShowInventory(0);
}

void result() {
  floorOfRaid();
  GameManager::Instance->FinishGame();
  engine::Game::current()->run(8);
}

void menuWithFloor() {
  floorOfRaid();
  GameManager::Instance->AutoSave(false);
  engine::scenes::load("mainMenu");
}

template <class Usable>
void camp() {
  run("_shop");
  // Inactive things are searched too, because they may have to be shown first; at(0) throws if the
  // camp has none.
  const Ref<Usable> thing = engine::findAll<Usable>(engine::SceneObject::Inactive::Include).at(0);
  thing->object().setActive(true);  // people with something to say don't offer anything yet
  thing->target(GameManager::localHero());
  thing->UO->OnUse();
}

// Shows the save as if the server had just answered.
void saveArrives() {
  const auto save = SavingData::fresh();
  save->LoadSavingDataClas();
  SettingsManager::Instance->ShowLoadingScreen(save, true, true, [] { Prefs::SetInt("lost", 1); });
}

}  // namespace

// The names in the last list must equal Target::name(); one that doesn't occur is passed over in
// silence.
const std::vector<PressedPlace>& dearestPresses() {
  static const std::vector<PressedPlace> places = {
      {"WaitingFloor", menuWithFloor, {}, nullptr, {"b", "no"}},
      {"WaitingFloorGivenUp", menuWithFloor, {"no"}, nullptr, {"b", "btn_cancel"}},
      {"Fortress", fortress, {}, nullptr, {"loadSave", "butUpgradeBuilding"}},
      {"LateAnswer", fortress, {}, saveArrives, {"Return"}},
      {"Settings", fortress, {"openSettings"}, nullptr, {"resetSettings", "SaveLoad"}},
      {"SettingsReset", fortress, {"openSettings", "resetSettings"}, nullptr, {"refuse"}},
  };
  return places;
}

// Roads are clicked from left to right: openSettings, SaveLoad and btn_confirm lead to the last
// question before a deletion. Without a last list, all targets are pressed.
const std::vector<PressedPlace>& pressedPlaces() {
  static const std::vector<PressedPlace> places = {
      {"WaitingFloor", menuWithFloor},
      {"WaitingFloorGivenUp", menuWithFloor, {"no"}},
      {"Fortress", fortress},
      {"FortressLateAnswer",
       fortress,
       {},
       saveArrives,
       {"tavern", "butUpgradeBuilding", "loadSave", "saveByHand", "leave", "btn_next", "Escape",
        "Return", "a", "b", "x", "y", "start"}},
      {"Settings", fortress, {"openSettings"}},
      {"SettingsInput", fortress, {"openSettings", "tab_input"}},
      {"SettingsVideo", fortress, {"openSettings", "tab_video"}},
      {"SettingsAccount", fortress, {"openSettings", "tab_account"}},
      {"SettingsReset", fortress, {"openSettings", "resetSettings"}},
      {"Deletion", fortress, {"openSettings", "SaveLoad"}},
      {"DeletionLastQuestion", fortress, {"openSettings", "SaveLoad", "btn_confirm"}},
      {"Load", fortress, {"loadSave"}},
      {"Leave", fortress, {"leave"}},
      {"Quests", questBoard},
      {"OwnMaps", fortress, {"openMaps"}},
      {"Bestiary", fortress, {"bestiaryButton"}},
      {"HeroScreen", heroScreen},
      {"HeroScreenGear", heroScreen, {"gearTab"}},
      {"HeroScreenItems", heroScreen, {"itemsTab"}},
      {"HeroScreenCompanions", heroScreen, {"companionsTab"}},
      {"WorldMap", worldMap},
      {"Floor", floorOfRaid},
      {"Pause", pauseMenu},
      {"PauseGiveUp", pauseMenu, {"BtnLeave"}},
      {"PauseGiveUpLastQuestion", pauseMenu, {"BtnLeave", "btn_confirm"}},
      {"PauseSettings",
       pauseMenu,
       {"BtnSettings"},
       nullptr,
       {"closeSettings", "resetSettings", "Escape", "Tab", "b", "y", "start"}},
      {"PauseSaveAndLeave", pauseMenu, {"ButtonExitAndSave"}},
      {"Bag", bag},
      {"CampTrader", camp<UO_Shop>},
      {"CampExchange", camp<UO_CrystalShop>},
      {"CampTrapper", camp<UO_PetsTrapper>},
      {"CampMystic", camp<UO_RemovePerks>},
      {"CampSmith", camp<UO_CraftingForge>},
      {"CampStorage", camp<UO_Chest>},
      {"Result", result},
      {"RaidEnds", pauseMenu, {"ButtonExitAndSave"}, [] { GameManager::Instance->FinishGame(); }},
  };
  return places;
}

// --- Pressing ---

std::string pressEverything(const PressedPlace& place) {
  const std::string folder = newScratchFolder();
  std::string faults;
  {
    // This block ends the game before its folder is removed.
    engine::Game game{{.content = "content",
                       .baked = "baked",
                       .headless = true,
                       .seed = 3,
                       .frameSeconds = frameSeconds}};
    engine::files::open(folder);
    place.enter();
    game.run(1.5);
    std::vector<Ref<Control>> before;
    for (const char* step : place.road) {
      // After the loop, this holds what was there before the last click, and targets() leaves
      // those out. Without a road it stays empty, and nothing is left out.
      before = engine::findAll<Control>();
      const auto found = Visitor::find(step);
      if (!found) return std::string(step) + " is not shown\n";
      found->get<engine::Button>()->click();
      game.run(1.5);
    }
    for (const Device device : {Device::Mouse, Device::Keys, Device::Gamepad}) {
      const Visitor visitor(device == Device::Gamepad ? With::Gamepad : With::Mouse);
      game.run(0.5);
      std::vector<Press> presses;
      for (const Target& target : targets(device, before))
        if (place.only.empty() || std::ranges::count(place.only, target.name()))
          for (const double again : {0., 0.15, 0.4}) presses.push_back({target, device, again});
      const auto outcomes = doTogether(int(presses.size()), 60, [&](int i) {
        leaveSharedFolder();
        return presses[std::size_t(i)].outcome(place.meanwhile);
      });
      for (std::size_t i = 0; i < presses.size(); ++i) {
        // The single press of the same target: for i = 7 this is outcome 6, the first of the third
        // target.
        const auto once = parse(outcomes[i - i % 3]);
        for (const auto& [key, value] : parse(outcomes[i]))
          if (isFault(presses[i], key, value, once))
            faults += fmt::format("{}: {} {}\n", presses[i].told(), key, value);
      }
    }
  }
  removeScratchFolder(folder);
  return faults;
}
