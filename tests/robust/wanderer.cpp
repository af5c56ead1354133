/*
 * Plays the game with random input and returns the errors it logs, or the name of a window that
 * cannot be closed. wander prepares a scene and lets Hands do one deed after another until the
 * frames are used up. The deeds send fake input and run the game through pass, which counts frames
 * and notices when the game ends. In that case wander starts a new game on the same folder, from
 * the first scene. The seed drives the choices.
 */
#include "tests/robust/wanderer.h"

#include <algorithm>
#include <filesystem>
#include <functional>
#include <map>
#include <random>
#include <stdexcept>
#include <thread>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/platform/account.h"
#include "engine/platform/window.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/persistence/backend_login.h"
#include "game/ui/kit/window_layer.h"
#include "tests/scratch.h"
#include "tests/start.h"

using engine::Vec2;
namespace fake = engine::input::fake;

namespace {

// W, A, S and D stand here twice, so each comes up 2 times in 41, the other keys once.
constexpr const char* keyNames[] = {
    "W",      "A",         "S",      "D",          "W",         "A",  "S",    "D",    "E",
    "Q",      "R",         "F",      "C",          "I",         "M",  "N",    "Z",    "X",
    "1",      "2",         "3",      "4",          "5",         "Up", "Down", "Left", "Right",
    "Tab",    "Space",     "Return", "Left Shift", "Left Ctrl", "F1", "F2",   "F5",   "F8",
    "Escape", "Backspace", "Delete", "Home",       "End"};
constexpr const char* buttonNames[] = {"a",      "a",       "b",         "x",
                                       "y",      "start",   "back",      "leftshoulder",
                                       "dpup",   "dpdown",  "leftstick", "rightshoulder",
                                       "dpleft", "dpright", "rightstick"};
constexpr const char* axisNames[] = {"leftx",  "lefty",       "rightx",
                                     "righty", "lefttrigger", "righttrigger"};
// Among these are a number beyond 32 bits, markup, a lone backslash and format placeholders.
constexpr const char* texts[] = {"7", "-", "99999999999", "ß<b>", "a", "\\", "{0}", "%s"};

// The editor shows this if a tool needs a map.
constexpr const char* noMapYet = "Сначала создай или загрузи карту";

class Hands {
 public:
  Hands(engine::Game& game, unsigned seed) : game_(game), dice_(seed) {
    for (int& pad : pads_) pad = fake::connectPad();
  }

  bool gameGoesOn() const { return goesOn_; }
  long framesDone() const { return frames_; }

  void doAnything() {
    // Of 16 equal chances, clicks get five, keys three and pad buttons two. The other deeds get
    // one each; only 15 reaches the default.
    switch (randomBelow(16)) {
      case 0:
      case 1:
      case 2:
      case 3:
      case 4:
        return click();
      case 5:
        return drag();
      case 6:
        return pinch();
      case 7:
        return fake::text(any(texts)), pass(1);
      case 8:
        // Turns the wheel by a whole number from -3 to 3.
        return fake::wheel(float(randomBelow(7)) - 3), pass(1);
      case 9:
      case 10:
      case 11:
        // The key is chosen once, when the function is made, so the same key goes down and up
        // again. The pad deeds below do likewise.
        return hold([key = any(keyNames)](bool down) { fake::key(key, down); });
      case 12:
      case 13:
        return hold([pad = any(pads_), button = any(buttonNames)](bool down) {
          fake::padButton(pad, button, down);
        });
      case 14:
        return hold([pad = any(pads_), axis = any(axisNames), way = randomBelow(2) ? 1.f : -1.f](
                        bool down) { fake::padAxis(pad, axis, down ? way : 0); });
      default:
        return turnAway();
    }
  }

  // Closes all windows by pressing Back, which may only end typing at first. Dialogues take longer,
  // and some questions need an answer. Returns the name of a window that stays, or an empty text.
  std::string leaveWindows() {
    pass(60);
    // Tries are counted by name, so windows that keep reopening or take turns still reach the
    // limit.
    std::map<std::string, int> tries;
    for (auto window = WindowLayer::innermost(); window && goesOn_;
         window = WindowLayer::innermost()) {
      const std::string name = window->object().name;
      const int count = ++tries[name];
      if (count > 40) return name;
      // A dialogue gets an answer on tries 3, 6, 9 and so on, any other window only from try 21,
      // then 24 and so on. The remaining tries go back.
      const bool answers = count % 3 == 0 && (window->isDialog || count > 20);
      if (randomBelow(2))
        tap([&](bool down) { fake::padButton(pads_[0], answers ? "a" : "b", down); });
      else
        tap([&](bool down) { fake::key(answers ? "Return" : "Escape", down); });
      pass(30);
    }
    return {};
  }

 private:
  // count must not be 0, as it is the divisor.
  std::size_t randomBelow(std::size_t count) { return dice_() % count; }
  template <class T, std::size_t count>
  T any(const T (&list)[count]) {
    return list[randomBelow(count)];
  }

  // Once frame has returned false, no more frames run here, so a deed under way can finish its
  // steps. The frame that ended the game is counted too.
  void pass(std::size_t frames) {
    for (; frames > 0 && goesOn_; --frames, ++frames_) goesOn_ = game_.frame();
  }

  Vec2 anyPlace() {
    const engine::Int2 screen = engine::window::size();
    const Vec2 anywhere{float(randomBelow(std::size_t(screen.x))),
                        float(randomBelow(std::size_t(screen.y)))};
    const auto controls = engine::findAll<engine::Control>();
    // One time in four, or without controls, it is any point of the screen. Otherwise it is the
    // centre of a random control, so that much of the input hits something.
    if (controls.empty() || randomBelow(4) == 0) return anywhere;
    const auto rect = controls[randomBelow(controls.size())]->get<engine::RectTransform>();
    return rect ? rect->onScreen().centre() : anywhere;
  }

  void tap(const std::function<void(bool)>& press) {
    press(true);
    pass(1);
    press(false);
    pass(1);
  }
  void hold(const std::function<void(bool)>& press) {
    press(true);
    // One press in five lasts 1 to 40 frames, the others a single one.
    pass(randomBelow(5) == 0 ? 1 + randomBelow(40) : 1);
    press(false);
    pass(1);
  }

  void click() {
    const Vec2 at = anyPlace();
    if (randomBelow(3) == 0) return hold([&](bool down) { fake::touch(0, at, down); });
    fake::mouseMove(at);
    // Button 0 is used four times in five, otherwise 1 or 2.
    const int button = randomBelow(5) == 0 ? int(1 + randomBelow(2)) : 0;
    hold([&](bool down) { fake::mouseButton(button, down); });
  }

  void drag() {
    constexpr int steps = 6;
    const Vec2 from = anyPlace(), to = anyPlace();
    const bool byFinger = randomBelow(2);
    // Steps 0 to 6 move from start to end while pressed. Step 7 releases at the end, where min
    // keeps 7/6 from overshooting.
    for (int step = 0; step <= steps + 1; ++step) {
      const Vec2 at = engine::lerp(from, to, std::min(1.f, float(step) / steps));
      const bool down = step <= steps;
      if (byFinger) {
        fake::touch(0, at, down);
      } else {
        fake::mouseMove(at);
        fake::mouseButton(0, down);
      }
      pass(1);
    }
  }

  void pinch() {
    const Vec2 a = anyPlace(), b = anyPlace();
    fake::touch(0, a, true);
    fake::touch(1, b, true);
    pass(2);
    // The first finger jumps to the place of the second, so the two meet there, and both are
    // lifted at that point.
    fake::touch(0, b, true);
    pass(2);
    fake::touch(1, b, false);
    fake::touch(0, b, false);
    pass(1);
  }

  void turnAway() {
    // 0 reconnects a pad, 1 to 7 take the focus away for two frames, and the other 32 values only
    // wait.
    const std::size_t what = randomBelow(40);
    if (what == 0) {
      // Only the second pad is ever replaced; leaveWindows relies on the first.
      fake::disconnectPad(pads_[1]);
      pass(2);
      pads_[1] = fake::connectPad();
    } else if (what < 8) {
      game_.focus(false);
      pass(2);
      game_.focus(true);
    }
    pass(1 + randomBelow(60));
  }

  engine::Game& game_;
  std::mt19937_64 dice_;
  int pads_[2];
  bool goesOn_ = true;
  long frames_ = 0;
};

// Opens the list of rooms, with an account on the server in this game, which works in real time.
void enterLobby(engine::Game& game) {
  const auto until = [&](const char* what, const std::function<bool()>& happened) {
    for (int i = 0; !happened(); ++i) {
      // 3000 rounds with 10 milliseconds of sleep give the server at least 30 seconds.
      if (i == 3000) throw std::runtime_error(std::string("in vain: ") + what);
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      game.frame();
    }
  };
  storeProgress();
  skipLessons();
  for (const char* key : {keys::bld_base, keys::tutorialCheck, keys::HelloMultiplayerBeta})
    FileBasedPrefs::SetInt(key, 1);
  bool isRegistered = false;
  // The answer comes while until runs frames. If registering fails, the flag stays false and the
  // wait ends with an exception.
  engine::account::registerUser("adalbert@example.org", "Pick&Shovel7", "Adalbert",
                                [&](const auto& made) { isRegistered = bool(made); });
  until("he has an account", [&] { return isRegistered; });
  engine::scenes::load("world");
  until("the account is known", [] {
    // Both instances are tested for null first, because this is asked from the moment the scene is
    // requested.
    return NetworkConnectManager::Instance && BackendLogin::Instance &&
           BackendLogin::Instance->login_success;
  });
  NetworkConnectManager::Instance->Btn_ShowLobby();
}

// Those who start in the first scene are new players. All others have some progress.
void prepare(engine::Game& game, const Wanderer& wanderer) {
  if (wanderer.scene == "launch") return engine::scenes::load("launch");
  if (wanderer.scene == "lobby") return enterLobby(game);
  startNewGame(wanderer.seed % 4 == 0);
  storeProgress();
  // Only the catacombs have a story with an end.
  FileBasedPrefs::SetInt(keys::Endless, wanderer.scene != "floor_catacombs");
  // This scene gets its map from the store, so the text has to be there before the scene loads.
  if (wanderer.scene == "CUSTOM_MAP")
    FileBasedPrefs::SetString(
        keys::customMapDATA, engine::resources::find<engine::TextAsset>("Maps/GrubnaksRing")->text);
  engine::scenes::load(wanderer.scene);
}

}  // namespace

std::string Wanderer::wander() const {
  using engine::log::Level;
  using engine::platform::Device;
  // Seeds 0 and 1 give a PC, 2 gives a TV in the first scene and a phone elsewhere, then it
  // repeats: seed 5 is like 2.
  const Device device = seed % 3 != 2 ? Device::PC : scene == "launch" ? Device::TV : Device::Phone;
  const std::string folder = newScratchFolder();
  // Declared before the games, so the folder goes only after the last of them, even if something
  // throws.
  const engine::OnExit tidyUp([&] { std::filesystem::remove_all(folder); });
  std::string wrong;
  // Random input can also quit the game, which is then started again.
  for (long done = 0, all = long(minutes * 3600); done < all && wrong.empty();) {
    engine::Game game({.content = "content",
                       .baked = "baked",
                       .data = folder,
                       .headless = true,
                       .seed = seed,
                       .device = device});
    game.draws = true;  // because drawing could fail, too
    if (done == 0)
      prepare(game, *this);
    else
      engine::scenes::load("launch");
    // Adding the frames done gives a restarted game other input than the one before; the same seed
    // would repeat its choices.
    Hands hands(game, seed + unsigned(done));
    for (int deed = 1; hands.gameGoesOn() && done + hands.framesDone() < all && wrong.empty();
         ++deed) {
      // Taken before the deed, which may change the scene, so a fault is reported with the scene
      // where the deed began.
      const std::string here = engine::scenes::active()->name();
      hands.doAnything();
      if (deed % 60 == 0)
        if (const std::string stays = hands.leaveWindows(); !stays.empty())
          wrong = here + ": no way out of " + stays;
      if (engine::log::count(Level::Error) > 0)
        for (const engine::log::Line& line : engine::log::recent())
          if (line.level == Level::Error && !line.text.ends_with(noMapYet))
            wrong += here + ": " + line.text + "\n";
    }
    // The extra 1 makes done grow with every game, so the loop ends even if games quit at once.
    done += hands.framesDone() + 1;
  }
  return wrong;
}
