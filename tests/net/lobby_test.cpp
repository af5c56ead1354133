/*
 * Four games play through the life of one room. Ada opens it for three, Bob and Cid first try a
 * wrong password and then get in, one of them is sent away, and Dan takes the free place, until he
 * too is removed and finds the run begun without him. The four scripts have no signals of their
 * own: each waits for what the lobby or the list of rooms shows, so a changed step in one needs
 * its counterpart in the others. The second test needs no network and only packs and unpacks a
 * room's token.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/net/packet.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rules.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/net/lobby/token.h"
#include "game/ui/kit/display.h"
#include "tests/expect.h"
#include "tests/players.h"
#include "tests/visitor.h"

using engine::Ref;
using Prefs = FileBasedPrefs;

// Records who wants to join.
class Doorbell : public net::GlobalListener {
 public:
  // Static, so the host can read it without keeping hold of the component.
  static inline int rings;
  void ConnectRequest(int, const std::shared_ptr<net::Token>&) override { ++rings; }
};
COMPONENT(Doorbell)

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};

NetworkConnectManager& lobby() { return *NetworkConnectManager::Instance; }

// Empty if there is no lobby or the warning is hidden, so an old text left in a hidden window is
// not taken for news.
std::string shownWarning() {
  const auto page = NetworkConnectManager::Instance;
  return page && display::isShown(page->warningGo) ? page->warningText->text() : "";
}

// A player at home, looking at the list of rooms. Game time must not run ahead of the server's, or
// requests would time out.
class Caller {
 public:
  // All numbers follow from the hero, so a mix-up of players or fields would show: Bob with hero 1
  // gets the levels 11 and 21 and appears as "Bob1/11/21".
  Caller(Player& player, const std::string& name, int hero) : player_(player) {
    Prefs::SetString(keys::playerName, name);
    Prefs::SetInt(keys::curChar, hero);
    Prefs::SetInt(keys::guildLvl, 10 + hero);
    Prefs::SetInt(keys::realLvl_ + std::to_string(hero), 20 + hero);
    Prefs::SetInt(keys::HelloMultiplayerBeta, 1);
    net::region(hero % 2 ? "asia" : "");  // friends can meet from any region
    engine::scenes::load("sandbox_lobby");
    until("the lobby is there", [] { return !!NetworkConnectManager::Instance; });
  }

  void until(const std::string& what, const std::function<bool()>& happened) {
    try {
      // The short real sleep at each look holds the game back to the server's pace. If the wait
      // fails, the error also tells what this player had on his screen.
      player_.until(what, [&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(15));
        return happened();
      });
    } catch (const std::exception& e) {
      throw std::runtime_error(std::string(e.what()) + "\nHe reads \"" + shownWarning() +
                               "\" and sees " + players());
    }
  }

  // Having a session is not enough: the host's own player must have appeared in the list too.
  void open(const std::string& password, int most) {
    lobby().newRoomPassword->text(password);
    lobby().newRoomMaxOfPlayers = most;
    lobby().Btn_ConfirmCreateNewRoom();
    until("the room opens", [] { return net::session() && !players().empty(); });
  }

  // Tries until it works.
  void join(const std::string& password) {
    // This is asked again and again, and each time it goes at most one attempt further. While an
    // attempt is in progress it only waits; after a refusal it closes the warning and tries anew.
    // So a player may call it long before the room has a place or the password fits.
    until("he gets in", [&] {
      if (net::connected() || display::isShown(lobby().progressGo)) return net::connected();
      if (!net::isRunning()) lobby().StartNetwork(false);
      if (display::isShown(lobby().warningGo)) lobby().warningGo->setActive(false);
      if (net::sessions().empty()) return false;
      lobby().Btn_JoinSession(net::sessions()[0]);
      lobby().joinPassword->text(password);
      if (display::isShown(lobby().SetPasswordGo)) lobby().PasswordWindow_TryJoinBtn();
      return false;
    });
  }

  // One entry per player: place, name, hero, both levels, and an exclamation mark if he is ready.
  // "1Dan3/13/23! " is Dan in place 1 with hero 3, ready. The scripts search for such pieces, so a
  // change here must be made there as well.
  static std::string players() {
    std::string all;
    for (const Ref<LobbyPlayer>& player : LobbyPlayer::all()) {
      const PlayerInfo& state = player->state();
      all += std::to_string(state.Index()) + state.Nickname() + std::to_string(state.ClassIndex()) +
             "/" + std::to_string(state.BaseLvl()) + "/" + std::to_string(state.CharacterLvl()) +
             (state.Ready() ? "! " : " ");
    }
    return all;
  }
  static bool sees(const std::string& name) { return players().find(name) != std::string::npos; }
  static LobbyPlayer& self() { return *lobby().MyEntity->get<LobbyPlayer>(); }

 private:
  Player& player_;
};

// --- A room for three players ---

// In a run, the room continues, but the lobby is another object.
void moveToRun() {
  GameManager::Instance = &engine::createTemplate("run")->add<GameManager>();
  // Must be taken before the new lobby is spawned, because lobby() follows Instance, which then
  // names the new one.
  const Ref<engine::SceneObject> old(&lobby().object());
  const auto next = engine::spawn(engine::resources::find<engine::SceneObject>("ui/lobby/lobby"));
  engine::destroy(old);
  expect(NetworkConnectManager::Instance == next->get<NetworkConnectManager>(), "no new lobby");
  // The new object knows the password only if it took it over from the room; the host had changed
  // it to this one just before.
  expect(lobby().roomPassword == "Open", "it lets everybody in");
}

// Called by the host, in a room with players of the colours 2 and 1, who have joined in this order.
void checkColours() {
  using Lobby = LobbyManager;
  const auto colour = [](int wish) { return Lobby::CheckSelectedColor(lobby().MyEntity, wish); };
  expect(colour(1) == 2 && colour(2) == 3, "others have this colour");
  expect(colour(-3) == 0 && colour(11) == 11 && colour(20) == 0, "there is no such colour");
  expect(Lobby::CheckSelectedColor(LobbyPlayer::all()[1]->entity(), 20) == 12,
         "only his owner chooses");
}

// The host sets the pace for the others: he waits for their marks, changes the room, sends one
// away and lets the next one in.
void host(Player& player) {
  Caller me(player, "Ada", 0);
  // Three places including his own, so Dan stays outside until somebody goes.
  me.open("Sesame", 3);
  me.until("Bob and Cid are ready",
           [] { return Caller::sees("Bob1/11/21! ") && Caller::sees("Cid2/12/22! "); });
  // Button 2 stands for floor 10, which is what the guests wait for. The new password goes out
  // with the same confirmation, and Dan knows only that one.
  lobby().Btn_SelectStartFloor(2);
  lobby().hostPassword->text("Open");
  lobby().InRoomBtn_ConfirmTokenChanges();
  // Both texts end with the mark of readiness. Once the guests have seen the new floor they take
  // it back, and the texts are no longer found.
  me.until("they have seen that",
           [] { return !Caller::sees("Bob1/11/21! ") && !Caller::sees("Cid2/12/22! "); });
  // Place 1 belongs to Bob or Cid, whoever got in first. Both guests run the same script and find
  // out there which of them it is.
  for (const Ref<LobbyPlayer>& one : LobbyPlayer::all())
    if (one->GetIndex() == 1) lobby().AskKickPlayer(one);
  Visitor::readQuestion();
  lobby().AskWindow_OnConfirm();
  moveToRun();
  // Dan must first be seen unready and then ready, both through the new lobby object that has just
  // replaced the old one.
  me.until("the next one has the free place", [] { return Caller::sees("1Dan3/13/23 "); });
  me.until("all is seen", [] { return Caller::sees("Dan3/13/23! "); });
  expect(LobbyPlayer::all().size() == 3, "the host is there twice");
  checkColours();
  const auto token = RoomProtocolToken::current();
  // The flag reaches the list of rooms only with updateSession. Dan waits for it there before he
  // knocks again.
  token->gameWasStarted = true;
  net::updateSession(token);
  // Dan is cut off without the question that goes with sending away, so he reads that the room has
  // closed and not that the host sent him away.
  net::remove(LobbyPlayer::all()[1]->entity()->owner());
  me.until("the list tells of a free place",
           [] { return RoomProtocolToken::current()->currentPlayers == 2; });
  // Added only now, so the count starts at zero for Dan's second knock.
  engine::createObject("door")->add<Doorbell>();
  me.until("Dan knocks again", [] { return Doorbell::rings > 0; });
  // Lets 20 looks pass. A player who was wrongly let in would have time to appear before the count
  // below.
  me.until("he was answered", [&, frames = 0]() mutable { return ++frames == 20; });
  expect(LobbyPlayer::all().size() == 2, "he came into a run that has begun");
  lobby().RoomLeft();
  me.until("the room closes", [] { return !net::connected(); });
  // Opens a room and breaks off at once, before it can be ready. No page may be left over from
  // that.
  lobby().Btn_ConfirmCreateNewRoom();
  lobby().Btn_CloseNetwork();
  expect(!NetworkConnectManager::IsShowed(), "a page of a closed lobby stays");
}

void guest(Player& player, const std::string& name, int hero) {
  Caller me(player, name, hero);
  // Each attempt overwrites the time, so it ends up as that of the last one. The open password
  // window marks an attempt under way and keeps him from starting another at every look.
  double knocked = 0;
  me.until("the wrong word is refused", [&] {
    if (!net::isRunning() && !display::isShown(lobby().progressGo)) lobby().StartNetwork(false);
    if (!net::sessions().empty() && !display::isShown(lobby().SetPasswordGo)) {
      lobby().Btn_JoinSession(net::sessions()[0]);
      // Differs from the real password only in its first letter, so capitals must count.
      lobby().joinPassword->text("sesame");
      lobby().PasswordWindow_TryJoinBtn();
      knocked = engine::time::sinceStart();
    }
    return lobby().passwordWarning->text().starts_with("Wrong password");
  });
  // The refusal has to come more than a second after the attempt, which makes trying many words
  // slow.
  expect(engine::time::sinceStart() > knocked + 1, "he could soon have tried all words");
  expect(lobby().joinPassword->isEditing(), "he cannot type another one");
  me.join("Sesame");
  me.until("all are there", [] { return LobbyPlayer::all().size() == 3; });
  me.until("he knows the host", [] { return Caller::sees("0Ada0/10/20! "); });
  std::set<int> colours;
  for (const Ref<LobbyPlayer>& one : LobbyPlayer::all()) colours.insert(one->playerColor());
  if (colours.size() != 3) throw std::runtime_error("two look the same");
  // The answer to the host's steps: ready, so that he goes on, and unready again as soon as the
  // new floor is in the token.
  Caller::self().Ready(true);
  me.until("the host chooses", [] { return RoomProtocolToken::current()->startFloor == 10; });
  Caller::self().Ready(false);
  // Must be asked while he is still in the room. Whoever has place 1 is sent away; the other one
  // stays to see Dan come and later the room close.
  const bool isFirst = Caller::self().GetIndex() == 1;
  if (!isFirst) me.until("the next one comes", [] { return Caller::sees("1Dan3/13/23"); });
  const std::string farewell =
      std::string(isFirst ? "The host has sent you away." : "The host has closed the room.") +
      "\n\nChoose another room, or open one yourself.";
  me.until(farewell, [&] { return shownWarning() == farewell; });
  me.until("he looks for another room", [] {
    return net::isRunning() && !net::connected() && !display::isShown(lobby().RoomContainer);
  });
}

// Dan starts along with the others, but knows only the later password. His attempts fail until the
// host has changed it and a place is free.
void late(Player& player) {
  Caller me(player, "Dan", 3);
  me.join("Open");
  me.until("two others stayed", [] { return LobbyPlayer::all().size() == 3; });
  Caller::self().Ready(true);
  me.until("he is told that the room is lost",
           [] { return shownWarning().find("This room has closed.") != std::string::npos; });
  lobby().WarningConfirm();
  me.until("he looks for another room", [] {
    return net::isRunning() && !net::connected() && !display::isShown(lobby().RoomContainer);
  });
  // His own session is gone, so he can learn that the run has begun only from the token in the
  // list.
  me.until("the run shows in the list", [] {
    return !net::sessions().empty() && RoomProtocolToken::of(net::sessions()[0])->gameWasStarted;
  });
  lobby().Btn_JoinSession(net::sessions()[0]);
  lobby().joinPassword->text("Open");
  lobby().PasswordWindow_TryJoinBtn();
  me.until("the run has begun without him",
           [] { return shownWarning().starts_with("They have gone down without you."); });
  lobby().WarningConfirm();
  // A made-up session that is not in the list. Trying to join it must close the password window
  // instead of leaving him in front of it.
  const auto token = std::make_shared<RoomProtocolToken>();
  token->hasPassword = true;
  lobby().tempSession = net::Session{"closed", 1, 2, token};
  lobby().ShowPasswordWindow();
  lobby().PasswordWindow_TryJoinBtn();
  expect(!display::isShown(lobby().SetPasswordGo), "he is asked for the word of a closed room");
}

}  // namespace

TEST(Lobby, letsPlayersWithThePasswordMeet) {
  EXPECT_EQ(playTogether(options, {host, [](Player& p) { guest(p, "Bob", 1); },
                                   [](Player& p) { guest(p, "Cid", 2); }, late}),
            "");
}

TEST(Lobby, readsRoomsOfOldGamesToo) {
  RoomProtocolToken token, same, old;
  // The title is not in Latin letters, so the round trip also covers characters of more than one
  // byte.
  token.roomTitle = "Грот";
  token.hasPassword = token.gameWasStarted = true;
  token.currentPlayers = 3;
  token.maxPlayers = 4;
  token.gameVersion = "1.4";
  token.playerID = "A1";
  token.difficulty = 2;
  net::Packet packet, begun;
  token.Write(packet);
  net::Packet received(packet.bytes());
  same.Read(received);
  EXPECT_EQ(same.roomTitle + same.gameVersion + same.playerID, "Грот1.4A1");
  EXPECT_EQ(same.currentPlayers * 10 + same.maxPlayers, 34);
  EXPECT_EQ(same.difficulty, 2);

  // With empty texts, the end of the packet has a known length and can be cut off exactly. What
  // remains is a token without its last fields: reading it must still give those before the cut,
  // such as gameWasStarted, and leave currentPlayers at zero.
  token.gameVersion = token.playerID = "";
  token.Write(begun);  // it ends with two empty texts and two numbers: 12 bytes
  net::Packet cut(begun.bytes().substr(0, begun.bytes().size() - 12));
  old.Read(cut);
  EXPECT_TRUE(old.gameWasStarted);
  EXPECT_EQ(old.currentPlayers, 0);
}
