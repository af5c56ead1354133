// The lobby on the world map, used by players at their own homes with input events only.
#include <gtest/gtest.h>

#include <optional>

#include "engine/input/devices.h"
#include "engine/platform/account.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/raid.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/net/chat.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/custom_dropdown.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rows.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/net/lobby/token.h"
#include "game/persistence/backend_login.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/kit/display.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/result/death_screen.h"
#include "tests/expect.h"
#include "tests/friend.h"
#include "tests/party.h"

using engine::Ref;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};

NetworkConnectManager& lobby() { return *NetworkConnectManager::Instance; }

// The points where the three players wait for each other.
constexpr const char *isOpen = "the room is open", *isLocked = "she is in", *isFree = "she is out",
                     *areReady = "all are ready", *isAsked = "the host is asked",
                     *isPutOff = "the start is put off", *areBelow = "all are below";

// Also false while there is no own player in a room, so it can be polled at any time in the lobby.
bool isReady() {
  const auto own = lobby().MyEntity ? lobby().MyEntity->get<LobbyPlayer>() : nullptr;
  return own && own->Ready();
}

int startFloor() { return NetworkConnectManager::startFloors[lobby().startFloorIndex]; }

// Only waits: the callers have pressed the ready button before. Floor 5 comes first, to make sure
// that the host's choice has reached the guest.
void getReady(Friend& me) {
  me.until("he sees the host's floor", [] { return startFloor() == 5; });
  me.until("he is ready", isReady);
  me.meet(areReady);
}

// The room closes as soon as the host starts the run, before the floor is created.
void seeRoomClose(Friend& me) {
  me.until("the run begins", [] { return RoomProtocolToken::current()->gameWasStarted; });
  // The world scene must still be active at this moment, which shows that the flag was set before
  // the change of scene and not with it.
  expect(engine::scenes::active()->name() == "world", "strangers could still come in");
}

void arrive(Friend& me) {
  me.until("he arrives", [] {
    return engine::scenes::active()->name() == "floor_catacombs" && GameManager::Instance &&
           Fading::GameStarted();
  });
  expect(DungeonNetworkManager::Instance->FloorDeep() == 5, "another floor was chosen");
  const std::string hero = std::to_string(Prefs::GetInt(keys::curChar));
  // The location key ends with the number of the chosen hero. Cunibert has set his to 0 before, so
  // the 1 must come from the run itself.
  expect(Prefs::GetInt(keys::curDeep) == 5 && Prefs::GetInt(keys::CurLocation_ + hero) == 1,
         "his records will not know where he is");
  expect(KeptRaid::of(Prefs::GetInt(keys::curChar)).skippedFloors() == 5,
         "the floors above do not count for his record");
  expect(RaidSessionTracker::HasActiveBaseline(Prefs::GetInt(keys::curChar)),
         "the result will count what he had before");
  // During the run 2 marks the host and 1 a guest; giveUp checks that leaving sets it back to 0.
  expect(Prefs::GetInt(keys::sharedRun) == (net::isHost() ? 2 : 1),
         "after a crash nobody would tell him");
}

// During a run, the right stick alone locks on to monsters, and must not open the chat.
void talkByGamepad(Friend& me) {
  const int pad = engine::input::gamepads()[0].id;
  me.press("x");  // switches from keyboard to gamepad
  expect(KeyBinding::menusUseGamepad(), "her gamepad is not known");
  me.press("rightstick");
  expect(!ChatSystem::IsFocused(), "who locks on to a monster lands in the chat");
  // The axis stays where it is until the next call. The pause lets the game notice it before the
  // stick is clicked.
  const auto hold = [&](const char* axis, float way) {
    engine::input::fake::padAxis(pad, axis, way);
    me.pause();
  };
  hold("rightx", 1);
  hold("righttrigger", 1);
  me.press("rightstick");
  expect(!ChatSystem::IsFocused(), "who aims and strikes lands in the chat");
  hold("righttrigger", 0);
  hold("rightx", 0);
  // Now the trigger is held while the stick rests. Only this combination may open the chat, unlike
  // the click alone or the click while aiming and striking.
  engine::input::fake::padAxis(pad, "righttrigger", 1);
  me.press("rightstick");
  engine::input::fake::padAxis(pad, "righttrigger", 0);
  expect(ChatSystem::IsFocused(), "she cannot talk");
  me.press("b");
  // This press must go to the game and not reopen the chat that was left with b.
  me.press("a");
  expect(!ChatSystem::IsFocused(), "who uses something lands in the chat");
}

// One player leaves. The others must be told, and can continue.
void giveUp(Friend& me) {
  me.press("Escape");
  me.use("BtnLeave");
  me.use("btn_confirm");
  me.use("btn_confirm");
  const std::string verdict = DeathScreenNew::Instance->title_headerClass->text();
  expect(verdict == "Wizard has given up", verdict);
  me.until("he has left them", [] { return !net::connected(); });
  expect(Prefs::GetInt(keys::sharedRun) == 0, "the next start will pity him");
  expect(GameManager::Instance->Player_Local().size() == 1, "the result counts his friends' deeds");
}

void missHim(Friend& me) {
  me.until("Cunibert has left", [] {
    return std::ranges::any_of(engine::findAll<NotificationPopup>(), [](const auto& notice) {
      return notice->text_message->text() == "Cunibert has left the party";
    });
  });
  // Of the three heroes two remain, and the bar shows one companion, the hero of the other player.
  expect(GameManager::Instance->playerList.size() == 2, "his hero stays");
  expect(GameManager::Instance->PetUI->pets.size() == 1, "his panel stays");
}

std::string lines() {
  std::string all;
  // The texts keep their markup, which is why swear looks for the closing colour mark in front of
  // Hello.
  for (engine::SceneObject* line : ChatSystem::Instance->chatMessage_root->children())
    all += line->get<engine::Label>()->text() + "\n";
  return all;
}

// Players who swear too often cannot write for a while.
void swear() {
  const auto say = [](const std::string& text) {
    ChatSystem::Instance->inputField->text(text);
    ChatSystem::Instance->SendMessageFunction();
  };
  say("Hello");
  // Five bad words in a row silence him, so neither Sorry below may show up, and Hello must be
  // gone from the list by then.
  for (int i = 0; i < 5; ++i) say("shit");
  expect(lines().find("[Adalbert]: </color>Hello") != std::string::npos, lines());
  expect(lines().find("shit") == std::string::npos, lines());
  for (int i = 0; i < 2; ++i) say("Sorry");
  expect(lines().find("Sorry") == std::string::npos, "he still talks");
  expect(lines().find("Hello") == std::string::npos, "old lines stay");
  // With the old count he would stay silenced and could not write Welcome to her later.
  Prefs::SetInt(keys::badWordsCounter, 0);
}

void host(Partner& partner) {
  Friend me(partner, "Adalbert", 0, With::Mouse);
  // Hero 0 gets level 3, the number the label must end with below.
  Prefs::SetInt(keys::realLvl_ + std::string("0"), 3);
  me.enterLobby();
  const std::string& about = lobby().GameVersion->text();
  expect(about.ends_with(": 3</size>"), "his hero is not shown as he is: " + about);
  me.use("nicknameButton");
  expect(lobby().newNickname->isEditing(), "he has to click before he can type his name");
  me.use("closeNickname");
  me.use("createRoom");
  me.write("newRoomTitle", "Rats");
  expect(!lobby().createRoomButton->isUsable(), "four letters are no title");
  me.write("newRoomTitle", "Rats and friends");
  me.use("newRoomUsePassword");
  me.write("newRoomPassword", "Sesame");
  me.use("for3");
  me.use("createRoomButton");
  me.until("the room opens", [] { return net::session() && LobbyPlayer::all().size() == 1; });
  swear();
  // The others try to join from here on, so the swearing above happens while the host is alone in
  // the room.
  me.meet(isOpen);

  me.until("she comes", [] { return LobbyPlayer::all().size() == 2; });
  expect(!lobby().startButton->isUsable(), "she is not ready");
  me.say("Welcome");
  me.hear("Thanks");
  // She has to finish with her chat and colours before she is sent away, so the kick waits for
  // this point.
  me.meet(isLocked);
  me.use("btn_kick");
  me.use("askConfirm");
  me.until("she has gone", [] { return LobbyPlayer::all().size() == 1; });
  // The password is emptied here; joinFreeRoom waits until the list shows a room without one.
  me.use("changePasswordButton");
  me.press("Backspace");
  me.press("Return");
  me.meet(isFree);

  // Floor 25 is refused and the choice stays at 1. Floor 5 is then accepted, and the guests wait
  // for it in getReady.
  me.use("floor25");
  expect(startFloor() == 1, "he has not come so far yet");
  me.use("floor5");
  me.until("both are ready", [] { return lobby().startButton->isUsable(); });
  me.meet(areReady);
  // This only opens a question. While it is open, Cunibert takes back his readiness, so the
  // confirmation must be refused although the button was usable a moment ago.
  me.use("startButton");
  me.meet(isAsked);
  me.until("one is not ready after all", [] {
    return std::ranges::any_of(LobbyPlayer::all(), [](auto& player) { return !player->Ready(); });
  });
  me.use("askConfirm");
  expect(!RoomProtocolToken::current()->gameWasStarted, "not all wanted to go");
  expect(display::isShown(lobby().warningGo) &&
             lobby().warningText->text().find("all are ready") != std::string::npos,
         "nobody tells him why they stay");
  me.use("warningConfirm");
  // Cunibert gets ready again after this point; until then a start would be refused as before.
  me.meet(isPutOff);
  me.startRun();
  arrive(me);
  me.meet(areBelow);
  missHim(me);
}

void joinFreeRoom(Friend& me) {
  // The check for an empty list comes first, because the session is read by index.
  me.until("the list knows it", [] {
    return !net::sessions().empty() && !RoomProtocolToken::of(net::sessions()[0])->hasPassword;
  });
  me.join();
  expect(lines().empty(), "he still reads the talk of the last room: " + lines());
}

void unwanted(Partner& partner) {
  Friend me(partner, "Berengaria", 1, With::Gamepad);
  Prefs::SetInt(keys::inp_autoSwitch, 1);  // as for new players
  me.enterLobby();
  me.meet(isOpen);
  me.join();
  // Differs from the host's password only in the case of the first letter, and must be refused.
  me.write("SetPasswordGo/field", "sesame");
  me.press("x");
  me.until("the word is refused",
           [] { return lobby().passwordWarning->text().starts_with("Wrong password"); });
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
  // Once her message is sent, the same button belongs to the menu again and opens the colour list
  // she used last, not the chat.
  me.press("a");
  expect(lobby().gamepad_selectedPlayer->choseColorDD->isOpen(), "she types once more");
  me.press("b");
  me.meet(isLocked);
  me.until("she is sent away", [] {
    return display::isShown(lobby().warningGo) &&
           lobby().warningText->text().starts_with("The host has sent you away");
  });
  me.pause();
  me.press("a");
  me.until("the first room has the focus", [] { return Visitor::selected() == "join"; });
  me.meet(isFree);
  joinFreeRoom(me);
  me.until("she is back", [] { return LobbyPlayer::all().size() == 3; });
  me.press("x");
  getReady(me);
  // She has no part in the host's question and passes both points only to stay in step.
  me.meet(isAsked);
  me.meet(isPutOff);
  seeRoomClose(me);
  arrive(me);
  talkByGamepad(me);
  me.meet(areBelow);
  missHim(me);
}

void late(Partner& partner) {
  Friend me(partner, "Cunibert", 2, With::Touch);
  me.enterLobby();
  me.meet(isOpen);
  // Waits through the kick and the change of password, to enter when the room is free.
  me.meet(isLocked);
  me.meet(isFree);
  joinFreeRoom(me);
  me.until("all are there", [] { return LobbyPlayer::all().size() == 3; });
  Prefs::SetInt(keys::CurLocation_ + std::string("2"), 0);  // a different place from the host's
  me.pause();
  me.getReady();
  getReady(me);
  me.meet(isAsked);
  me.getReady();  // cancels it
  me.meet(isPutOff);
  me.getReady();
  seeRoomClose(me);
  arrive(me);
  me.meet(areBelow);
  // He leaves only when all are below, so that the others are there to be told.
  giveUp(me);
}

}  // namespace

// The three players run side by side and pass the same seven meeting points in the same order. A
// point added to one of them has to be added to the other two at the same place, or they would
// wait for each other in vain.
TEST(Rooms, leadFromTheWorldMapIntoARun) {
  EXPECT_EQ(playInStep(options, {host, unwanted, late}), "");
}
