#include "tests/friend.h"

#include <algorithm>
#include <stdexcept>

#include "engine/assets/resources.h"
#include "engine/input/devices.h"
#include "engine/net/session.h"
#include "engine/platform/account.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_changelog.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/net/chat.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/persistence/backend_login.h"
#include "game/ui/kit/display.h"
#include "tests/party.h"
#include "tests/start.h"

using Prefs = FileBasedPrefs;
using With = Visitor::With;

namespace {

NetworkConnectManager& lobby() { return *NetworkConnectManager::Instance; }

}  // namespace

Friend::Friend(Partner& partner, const std::string& name, int hero, With device)
    : partner_(partner), name_(name), device_(device) {
  storeProgress();
  skipLessons();
  for (const auto& [key, value] : {std::pair<const char*, int>{keys::curChar, hero},
                                   {keys::bld_base, 1},
                                   {keys::tutorialCheck, 1},
                                   {keys::HelloMultiplayerBeta, 1},
                                   {keys::catacombsEndless, 12}})
    Prefs::SetInt(key, value);
  Prefs::SetInt(keys::CurLocation_ + std::to_string(hero), 1);
  const auto camp = engine::resources::find<engine::SceneObject>("ui/camp/fortress");
  const auto news = camp->getInChildren<BaseChangelog>(engine::SceneObject::Inactive::Include);
  Prefs::SetString(keys::version, news->version);  // as the fortress does, so that it shows no news
  bool isRegistered = false;
  const std::string mail = name + "@example.org", password = "Pick&Shovel7";
  // On a busy machine, the request can time out although it worked. Then signing in succeeds.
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
  until(
      "he has an account", [&] { return isRegistered; }, 600);
  engine::scenes::load("world");
  until("he sees the map",
        [] { return engine::scenes::active()->name() == "world" && Fading::GameStarted(); });
  until("the account is known", [] {
    return NetworkConnectManager::Instance && BackendLogin::Instance &&
           BackendLogin::Instance->login_success;
  });
  visitor_.emplace(device);
}

Friend::Friend(Partner& partner, const std::string& name, With device)
    : partner_(partner), name_(name), device_(device), visitor_(device) {}

void Friend::until(const std::string& what, const std::function<bool()>& happened,
                   double patience) {
  partner_.until(name_ + ": " + what, happened, patience);
}

void Friend::meet(const char* where) { partner_.meet(where); }
void Friend::pause() { partner_.run(0.4); }

void Friend::use(const std::string& control) {
  visitor_->use(control);
  pause();
}

void Friend::press(const std::string& button) {
  visitor_->press(button);
  pause();
}

void Friend::write(const std::string& field, const std::string& text) {
  visitor_->use(field);
  visitor_->type(text);
  visitor_->press(device_ == With::Gamepad ? "b" : "Return");
  pause();
}

void Friend::say(const std::string& text) {
  device_ == With::Gamepad ? press("rightstick") : use("chat/inputField");
  visitor_->type(text);
  engine::input::fake::key("Return", true);
  partner_.frame();
  engine::input::fake::key("Return", false);
  pause();
}

void Friend::hear(const std::string& text) {
  until("\"" + text + "\" is heard", [&] {
    const auto& chat = *ChatSystem::Instance;
    return display::isShown(chat.UI) &&
           std::ranges::any_of(chat.chatMessage_root->children(), [&](auto* line) {
             return line->template get<engine::Label>()->text().find(text) != std::string::npos;
           });
  });
}

void Friend::enterLobby() {
  pause();
  use("CoopButton");
  until("the lobby opens", [] {
    return display::isShown(lobby().LobbyUI) && engine::net::isRunning() &&
           !display::isShown(lobby().progressGo);
  });
  pause();
  if (Visitor::find("warningConfirm")) use("warningConfirm");  // shown only on the first visit
}

void Friend::join() {
  until("a room is listed", [] {
    return !display::isShown(lobby().progressGo) && bool(Visitor::find("roomList/join"));
  });
  pause();
  use("roomList/join");
}

void Friend::openRoom(int places) {
  use("createRoom");
  use("for" + std::to_string(places));
  use("createRoomButton");
  until("the room opens", [] { return !LobbyPlayer::all().empty(); });
}

void Friend::getReady() { use("startButton"); }

void Friend::startRun() {
  until("all are ready", [] { return lobby().startButton->isUsable(); });
  use("startButton");
  use("askConfirm");
}

void goDownFromTheMap(Partner& partner, Friend& me, int count) {
  const bool isHost = partner.number == 0;
  me.enterLobby();
  if (isHost) me.openRoom(count);
  me.meet("the room is open");
  if (!isHost) me.join();
  me.until("all are there", [&] { return int(LobbyPlayer::all().size()) == count; });
  me.pause();
  isHost ? me.startRun() : me.getReady();
  me.until("he arrives", [] { return GameManager::Instance && Fading::GameStarted(); });
  me.meet("all have arrived");
}
