// The lobby on the world map, as players at their own homes use it: by input events alone.
#include <gtest/gtest.h>

#include <optional>

#include "engine/input/devices.h"
#include "engine/platform/account.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "engine/ui/text_input.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_display.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/net/chat.h"
#include "game/net/dungeon_network_manager.h"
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
                                  .headless = true};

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
    const std::string mail = name + "@example.org", password = "Pick&Shovel7";
    // On a busy machine the answer may come too late, with the account made all the same.
    const std::function<void()> signUp = [&] {
      engine::account::registerUser(mail, password, name, [&](const auto& made) {
        isRegistered = bool(made);
        if (!made)
          engine::account::signIn(mail, password, [&](const auto& known) {
            isRegistered = bool(known);
            if (!known) signUp();
          });
      });
    };
    signUp();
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

  void say(const std::string& text) {
    device_ == With::Gamepad ? press("rightstick") : use("chat/inputField");
    visitor_->type(text);
    engine::input::fake::key("Return", true);
    partner_.frame();
    engine::input::fake::key("Return", false);
    pause();
  }

  void hear(const std::string& text) {
    until("\"" + text + "\" is heard", [&] {
      const auto& chat = *ChatSystem::Instance;
      return display::isShown(chat.UI) &&
             std::ranges::any_of(chat.chatMessage_root->children(), [&](auto* line) {
               return line->template get<engine::Label>()->text().find(text) != std::string::npos;
             });
    });
  }

  void enterLobby() {
    pause();
    use("CoopButton");
    until("the lobby opens", [] {
      return display::isShown(lobby().LobbyUI) && net::isRunning() &&
             !display::isShown(lobby().progressGo);
    });
    pause();
  }

  void meet(const char* where) { partner_.meet(where); }

  void join() {
    until("a room is listed", [] {
      return !display::isShown(lobby().progressGo) && bool(Visitor::find("roomList/join"));
    });
    pause();
    use("roomList/join");
  }

 private:
  Partner& partner_;
  std::string name_;
  With device_;
  std::optional<Visitor> visitor_;
};

// Where the three wait for each other.
constexpr const char *isOpen = "the room is open", *isLocked = "she is in", *isFree = "she is out",
                     *areReady = "all are ready", *areBelow = "all are below";

bool isReady() {
  const auto own = lobby().MyEntity ? lobby().MyEntity->get<LobbyPlayer>() : nullptr;
  return own && own->Ready();
}

int startFloor() { return NetworkConnectManager::startFloors[lobby().startFloorIndex]; }

void getReady(Friend& me) {
  me.until("he sees the host's floor", [] { return startFloor() == 5; });
  me.until("he is ready", isReady);
  me.meet(areReady);
}

void arrive(Friend& me) {
  me.until("he arrives", [] {
    return engine::scenes::active()->name() == "floor_catacombs" && GameManager::Instance &&
           Fading::GameStarted();
  });
  require(DungeonNetworkManager::Instance->FloorDeep() == 5, "another floor was chosen");
  me.meet(areBelow);
}

void host(Partner& partner) {
  Friend me(partner, "Adalbert", 0, With::Mouse);
  me.enterLobby();
  me.use("createRoom");
  me.write("newRoomTitle", "Rats");
  require(!lobby().createRoomButton->isUsable(), "four letters are no title");
  me.write("newRoomTitle", "Rats and friends");
  me.use("newRoomUsePassword");
  me.write("newRoomPassword", "Sesame");
  me.use("for3");
  me.use("createRoomButton");
  me.until("the room opens", [] { return net::session() && LobbyPlayer::all().size() == 1; });
  me.meet(isOpen);

  me.until("she comes", [] { return LobbyPlayer::all().size() == 2; });
  require(!lobby().startButton->isUsable(), "she is not ready");
  me.say("Welcome");
  me.hear("Thanks");
  me.meet(isLocked);
  me.use("btn_kick");
  me.use("askConfirm");
  me.until("she has gone", [] { return LobbyPlayer::all().size() == 1; });
  me.use("changePasswordButton");
  me.use("HostSetPasswordGo/field");
  me.press("Backspace");
  me.press("Return");
  me.use("HostSetPasswordGo/confirm");
  me.meet(isFree);

  me.use("floor25");
  require(startFloor() == 1, "he has not come so far yet");
  me.use("floor5");
  me.until("both are ready", [] { return lobby().startButton->isUsable(); });
  me.meet(areReady);
  me.use("startButton");
  me.use("askConfirm");
  arrive(me);
}

void unwanted(Partner& partner) {
  Friend me(partner, "Berengaria", 1, With::Gamepad);
  me.enterLobby();
  me.meet(isOpen);
  me.join();
  me.write("SetPasswordGo/field", "sesame");
  me.press("x");
  me.until("the word is refused",
           [] { return lobby().passwordWarning->text() == "Wrong password"; });
  me.write("SetPasswordGo/field", "Sesame");
  me.press("x");
  me.until("she is let in", [] { return LobbyPlayer::all().size() == 2; });
  me.press("a");
  me.press("dpright");
  me.press("a");
  me.until("she has the next colour",
           [] { return lobby().MyEntity->get<LobbyPlayer>()->playerColor() == 2; });
  me.hear("Welcome");
  me.say("Thanks");
  me.meet(isLocked);
  me.until("she is sent away", [] {
    return display::isShown(lobby().warningGo) &&
           lobby().warningText->text() == "The host has sent you away";
  });
  me.pause();
  me.press("a");
  me.meet(isFree);
  me.until("the list knows it", [] {
    return !net::sessions().empty() && !RoomProtocolToken::of(net::sessions()[0])->hasPassword;
  });
  me.join();
  me.until("she is back", [] { return LobbyPlayer::all().size() == 3; });
  me.press("x");
  getReady(me);
  arrive(me);
}

void late(Partner& partner) {
  Friend me(partner, "Cunibert", 2, With::Touch);
  me.enterLobby();
  me.meet(isOpen);
  me.meet(isLocked);
  me.meet(isFree);
  me.until("the list knows it", [] {
    return !net::sessions().empty() && !RoomProtocolToken::of(net::sessions()[0])->hasPassword;
  });
  me.join();
  me.until("all are there", [] { return LobbyPlayer::all().size() == 3; });
  me.pause();
  me.use("startButton");
  getReady(me);
  arrive(me);
}

}  // namespace

TEST(Rooms, leadFromTheWorldMapIntoARun) {
  EXPECT_EQ(playInStep(options, {host, unwanted, late}), "");
}
