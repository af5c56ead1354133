/*
 * Builds a small map in the editor and then plays it to victory. make() paints the floor, places
 * things on it, writes the events and saves; win() finds the map in the browser by its title and
 * lets an automatic player fetch the key, pass the door and fight. Both use the cells and the
 * title defined at the top, so a change there reaches the editor and the player alike.
 */
#include "tests/play/runs/first_map.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/foundation/players_language.h"
#include "game/heroes/character.h"
#include "game/maps/browser.h"
#include "tests/play/runs/own_map.h"
#include "tests/start.h"

using engine::Vec2;

namespace {

constexpr char title[] = "The Rat Crown";
const std::string size = "38";  // the size suggested for new maps
// The zone lies directly behind the door, so he steps on it as soon as he comes through.
constexpr Vec2 start{17, 23}, key{19, 21}, door{23, 22}, zone{24, 22}, chest{20, 24}, pond{28, 23};

void wait(double seconds) { engine::Game::current()->run(seconds); }

Vec2 onScreen(Vec2 cell) { return engine::CameraView::main()->toScreen(cell); }

bool shows(const std::string& words) {
  return std::ranges::any_of(engine::findAll<engine::Label>(), [&](const auto& label) {
    return label->text().find(words) != std::string::npos;
  });
}

}  // namespace

void FirstMap::make() {
  hands_.use("openMaps");
  hands_.use("Btn_Editor");
  // ASSERT_TRUE returns only from this function; the caller goes on unless it checks for failures
  // itself.
  ASSERT_TRUE(arrivesAt("EDITOR_Scene_New"));
  wait(0.5);
  look_("new");
  forms_.press("Create");
  carve();
  furnish();
  writeEvents();
  save();
  hands_.use("exit");
  ASSERT_TRUE(arrivesAt("Base"));
  wait(0.5);
}

void FirstMap::carve() {
  hands_.use("brush4");
  // Two rows of strokes make two rooms. The gap between them is bridged by the narrow brush in row
  // 22, from x = 23 to 24, just where the door and the zone go.
  for (const float y : {21.f, 23.f}) {
    hands_.drag(onScreen({17, y}), onScreen({20, y}));
    hands_.drag(onScreen({26, y}), onScreen({30, y}));
  }
  hands_.use("brush1");
  hands_.drag(onScreen(door), onScreen(zone));
  hands_.use("kindOverlay");
  hands_.use("Layer [1]/select");  // the preselected picture is water
  hands_.use("brush3");
  hands_.drag(onScreen(pond), onScreen(pond + Vec2{1, 0}));
  wait(0.1);
  look_("rooms");
}

void FirstMap::furnish() {
  placeThing("objects", "SYSTEM", "_SYSTEM__PLAYER_SPAWN_POSITION", start);
  placeThing("objects", "SYSTEM", "ScenarioZone", zone);
  placeThing("objects", "CONTAINERS", "Chest1", chest);
  placeThing("objects", "INTERACTIVEOBJECTS", "DoorIron_Locked", door, true);
  placeThing("items", "KEYS", "keyIron", key);
  hands_.press("Q");
  wait(0.2);
  look_("things");
}

void FirstMap::placeThing(const std::string& tab, const std::string& heading,
                          const std::string& thing, Vec2 cell, bool isTurned) {
  hands_.use(tab + "Tab");
  hands_.use(tab + "Kind");
  forms_.press(heading);
  wait(0.2);
  hands_.use(thing);
  if (isTurned) hands_.press("R");
  // Ctrl must still be down in the frames that follow the pointing, so it is released only after a
  // wait.
  engine::input::fake::key("Left Ctrl", true);  // moves to the middle of the cell
  hands_.point(onScreen(cell));
  wait(0.1);
  engine::input::fake::key("Left Ctrl", false);
  wait(0.1);
}

void FirstMap::writeEvents() {
  hands_.use("scenario");

  // In play, the chain runs the other way round: the zone calls the rats, their death shows the
  // button, and the button calls "crown", which ends the map. Victory is written first so that its
  // ID exists when the button's callback is chosen.
  addEvent("Victory", "On Custom Menu Choice");
  forms_.type("Callback Event ID:", "crown");
  addAction("Map Result");

  addEvent("Ambush", "On Enter Zone");
  // He may cross the zone again while fighting, which must not bring three more rats.
  forms_.choose("Runs", "Once");
  addAction("Creatures");
  hands_.use("action_row");
  hands_.use("spawned/add");
  look_("creatures");
  forms_.press("Rat");
  wait(0.3);
  forms_.type("spawned/count", "3");
  forms_.choose("Spawn Target:", "NearestPlayer");
  forms_.type("Spawn Spread:", "3");
  forms_.press("Creature Group Key:", "pick");
  forms_.type("New group key:", "rats");
  EXPECT_EQ(forms_.shown("Creature Group Key:"), "rats");
  look_("wave");
  hands_.use("window_actionEditor/Btn_Close");

  addEvent("Reward", "On Creature Group Cleared");
  addAction("UI & Messages", "Show Custom Buttons");
  hands_.use("action_row");
  forms_.type("Panel ID:", "reward");
  forms_.type("Title:", "The rats are gone");
  forms_.choose("Callback Event ID:", "crown");
  hands_.use("menuButtons/add");
  forms_.type("Text:", "Take the crown");
  look_("menu");
  hands_.use("menu_button_form/Btn_Close");
  hands_.use("window_actionEditor/Btn_Close");
  look_("events");
  hands_.use("scenarioWindow/Btn_Close");
}

void FirstMap::addEvent(const std::string& name, const std::string& type) {
  forms_.press("+ Event");
  wait(0.2);
  forms_.type("Title", name);
  forms_.choose("Happens", type);
  wait(0.2);
}

void FirstMap::addAction(const std::string& category, const std::string& action) {
  forms_.press("+ Action");
  wait(0.2);
  forms_.choose("Category", category);
  // Without an action, the one that the form already shows is added.
  if (!action.empty()) forms_.choose("Action", action);
  forms_.press("Add");
  wait(0.2);
}

void FirstMap::save() {
  hands_.use("properties");
  EXPECT_EQ(forms_.shown("Size:"), size + " × " + size);
  // The title must be applied before the map is saved, since win() looks for it.
  forms_.type("Title:", title);
  forms_.press("Apply");
  hands_.use("mapProperties/Btn_Close");
  hands_.use("saveMap");
}

void FirstMap::win() {
  hands_.use("openMaps");
  for (const auto& row : engine::findAll<QD_CustomMapButtonPreview>())
    if (const auto label = row->object().getInChildren<engine::Label>();
        label->text().starts_with(title))
      hands_.point(label->get<engine::RectTransform>()->onScreen().centre());
  wait(0.2);
  look_("browser");
  EXPECT_TRUE(shows(size + ":" + size));
  hands_.use("Btn_Start");
  ASSERT_TRUE(arrivesAt("CUSTOM_MAP"));
  Player player;
  player.choice = [&] {
    look_("reward");
    return "btn1";
  };
  bool isBehindDoor = false;  // then he fights, and looks for the rats that hide
  player.errand = [&]() -> std::optional<Player::Errand> {
    const auto hero = player.hero();
    // Stays true once he is past the zone, so a step back in the fight doesn't send him on errands
    // again. Before that he goes to the key at (19, 21), and with it to (25, 22). That is one cell
    // beyond the zone, because at x = 24 the comparison would still be false.
    isBehindDoor = isBehindDoor || hero->object().position().x > zone.x;
    if (isBehindDoor) return {};
    return {{hero->HasItem("keyIron") ? zone + Vec2{1, 0} : key}};
  };
  EXPECT_EQ(playOwnMap(player, 5), "");
  look_("won");
  EXPECT_TRUE(shows(inPlayersLanguage("Victory")));
  hands_.use("ButLeave");
  ASSERT_TRUE(arrivesAt("Base"));
}
