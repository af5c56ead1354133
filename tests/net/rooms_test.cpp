// The lobby on the world map, as players at their own homes use it: by input events alone.
#include <gtest/gtest.h>

#include <cstdlib>
#include <optional>

#include "engine/platform/account.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "engine/ui/text_input.h"
#include "game/dungeon/run/run_display.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rows.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/net/lobby/token.h"
#include "game/persistence/backend_login.h"
#include "tests/party.h"
#include "tests/start.h"
#include "tests/visitor.h"

using engine::Ref;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true,
                                  .pictures = std::getenv("PICTURES") != nullptr};

NetworkConnectManager& lobby() { return *NetworkConnectManager::Instance; }

void require(bool isTrue, const std::string& otherwise) {
  if (!isTrue) throw std::runtime_error(otherwise);
}

class Friend {
 public:
  Friend(Partner& partner, const std::string& name, int hero, With device)
      : partner_(partner), name_(name), device_(device) {
    storeProgress();
    skipLessons();
    for (const auto& [key, value] : {std::pair<const char*, int>{keys::curChar, hero},
                                     {keys::HelloMultiplayerBeta, 1},
                                     {keys::catacombsEndless, 12}})
      Prefs::SetInt(key, value);
    Prefs::SetInt(keys::CurLocation_ + std::to_string(hero), 1);
    Prefs::SetString(keys::version, "1.5");
    bool isRegistered = false;
    engine::account::registerUser(name + "@example.org", "Pick&Shovel7", name,
                                  [&](const auto& answer) { isRegistered = bool(answer); });
    until("he has an account", [&] { return isRegistered; });
    engine::scenes::load("world");
    require(arrivesAt("world"), "no way leads to the map");
    until("the account is known", [] {
      return NetworkConnectManager::Instance && BackendLogin::Instance &&
             BackendLogin::Instance->login_success;
    });
    visitor_.emplace(device);
  }

  void until(const std::string& what, const std::function<bool()>& happened) {
    partner_.until(name_ + ": " + what, happened);
  }
  void pause() { partner_.run(0.4); }
  void use(const std::string& control) {
    visitor_->use(control);
    pause();
  }
  void press(const std::string& button) {
    visitor_->press(button);
    pause();
  }
  void write(const std::string& field, const std::string& text) {
    visitor_->use(field);
    visitor_->type(text);
    visitor_->press(device_ == With::Gamepad ? "b" : "Return");
    pause();
  }
  void take(const std::string& picture) {
    if (options.pictures)
      engine::Game::current()->screenshot("/tmp/lobbyscratch/" + name_ + " " + picture + ".png");
  }

  void enterLobby() {
    pause();
    take("map");
    use("CoopButton");
    until("the lobby opens", [] {
      return display::isShown(lobby().LobbyUI) && net::isRunning() &&
             !display::isShown(lobby().progressGo);
    });
    pause();
    take("list");
  }

  static std::string caption(const std::string& path) {
    const auto found = Visitor::find(path);
    return found ? found->get<engine::Label>()->text() : "";
  }

 private:
  Partner& partner_;
  std::string name_;
  With device_;
  std::optional<Visitor> visitor_;
};

void host(Partner& partner) {
  Friend me(partner, "Adalbert", 0, With::Mouse);
  me.enterLobby();
  me.use("createRoom");
  me.write("newRoomTitle", "Rats");
  require(!lobby().createRoomButton->isUsable(), "four letters are no title");
  me.take("title");
  me.write("newRoomTitle", "Rats and friends");
  me.use("newRoomUsePassword");
  me.write("newRoomPassword", "Sesame");
  me.use("for3");
  me.take("new room");
  me.use("createRoomButton");
  me.until("the room opens", [] { return net::session() && LobbyPlayer::all().size() == 1; });
  me.pause();
  me.take("room alone");
  require(!lobby().startButton->isUsable(), "nobody goes down alone");
  me.until("both are ready", [] { return lobby().startButton->isUsable(); });
  me.pause();
  me.take("room");
  me.until("the end", [] { return LobbyPlayer::all().size() == 1; });
}

void guest(Partner& partner) {
  Friend me(partner, "Berengaria", 1, With::Gamepad);
  me.enterLobby();
  me.until("a room is listed", [] { return bool(Visitor::find("roomList/join")); });
  me.pause();
  me.take("rooms");
  me.use("join");
  me.write("field", "sesame");
  me.press("x");
  me.until("the word is refused",
           [] { return lobby().passwordWarning->text() == "Wrong password"; });
  me.take("wrong password");
  me.write("field", "Sesame");
  me.press("x");
  me.until("he is let in", [] { return LobbyPlayer::all().size() == 2; });
  me.pause();
  me.take("room");
  me.press("a");
  me.take("colours");
  me.press("dpright");
  me.press("a");
  me.press("x");
  me.until("he is ready", [] { return lobby().MyEntity->get<LobbyPlayer>()->Ready(); });
  me.take("room ready");
  for (int i = 0; i < 60; ++i) me.until("", [] { return true; });
  me.press("b");
  me.use("askConfirm");
}

}  // namespace

TEST(Rooms, areOpenedAndJoinedFromTheWorldMap) {
  EXPECT_EQ(playInStep(options, {host, guest}), "");
}
