// Takes pictures of shared games.
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/net/session.h"
#include "engine/platform/account.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/text_input.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/net/character_net_controller.h"
#include "game/net/chat.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/net/lobby/token.h"
#include "game/persistence/backend_login.h"
#include "game/ui/popups/warning_popup.h"
#include "tests/meeting.h"
#include "tests/party.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/start.h"

namespace {

// Supplies the options for all tests here and the beginning of each picture's file name.
const PictureScreen screen;

// Takes a picture of one player's screen, usually a guest's.
void take(Partner& partner, const std::string& name, int who = 1) {
  engine::Game& game = *engine::Game::current();
  // All players have to call take(), although one of them draws: the others play the same two
  // frames, so nobody falls behind.
  game.draws = partner.number == who;
  for (int i = 0; i < 2; ++i) partner.frame();  // lights need a second one
  if (game.draws) {
    std::filesystem::create_directory("pictures");
    game.screenshot("pictures/" + screen.name + name + ".png");
  }
  game.draws = false;
}

// All players call this in the same order. One sends, and the half second that all wait lets the
// text arrive before the next line is said.
void say(Partner& partner, int who, const char* text) {
  if (partner.number == who) {
    ChatSystem::Instance->inputField->text(text);
    ChatSystem::Instance->SendMessageFunction();
  }
  partner.run(0.5);
}

void raid(Partner& partner) {
  // Both lists are indexed by partner.number, so they need an entry for each player that the test
  // starts, which is three.
  constexpr CharacterClasses heroes[] = {CharacterClasses::WARRIOR, CharacterClasses::ARCHER,
                                         CharacterClasses::WIZARD};
  constexpr const char* names[] = {"Ada", "Bartholomew", "Cid"};
  speakTongue();
  meetInRoom(partner, 3, {names[partner.number], heroes[partner.number]});
  goDownTogether(partner, "floor_catacombs");
  partner.pause = 3;
  partner.run(3);
  const auto hero = GameManager::localHero()->get<CharacterNetController>();
  constexpr int playing = 0, asleep = 6;
  // Each player does this to his own hero, and the picture then shows the guest's screen in that
  // state.
  hero->ChangeGameState(asleep);
  partner.run(0.5);
  take(partner, "shared run without a hand");
  hero->ChangeGameState(playing);
  // The warning opens for everybody, but the picture is the host's. It has to be cancelled
  // afterwards, or the run could not go on to the chat.
  GameManager::Instance->ButtonSaveAndExitWarning();
  partner.run(0.5);
  take(partner, "shared run that its host leaves", 0);
  GameManager::Instance->WarningPopup->Btn_Cancel();
  partner.run(0.5);
  say(partner, 0, "Everybody here?");
  say(partner, 1, "Yes! Who takes the left corridor, and who looks after the wizard?");
  // Markup and a swear word in one message show in the picture what the chat makes of both.
  say(partner, 2, "<b>shit</b>, a mushroom");
  say(partner, 1, "Watch your shit tongue");
  take(partner, "shared run with chat");
  LobbyPlayer& self = *DungeonNetworkManager::Instance->Player_Mine();
  // Only the host is ready, so his call of NextFloor() leaves the two guests to be asked, and the
  // picture shows one of them.
  self.Ready(partner.number == 0);
  self.PerkSelectDone(false);
  partner.run(0.5);
  if (partner.number == 0) DungeonNetworkManager::Instance->NextFloor();
  partner.run(2);
  take(partner, "shared run with a vote");
  GameManager::Instance->UseCustomButton();
  partner.run(3);
  take(partner, "shared run with a perk choice");
  // Player 1 is done while 0 and 2 still choose, so his screen shows whom he is waiting for.
  self.PerkSelectDone(partner.number == 1);
  partner.run(5);
  take(partner, "shared run with players who choose");
}

// The guest dies first and becomes a ghost.
void lose(Partner& partner) {
  FileBasedPrefs::SetInt("maxRaids", 4);
  speakTongue();
  meetInRoom(partner, 2);
  goDownTogether(partner, "floor_catacombs");
  partner.pause = 3;
  partner.run(3);
  // The order matters: the guest can be a ghost only while the host lives. The host's death then
  // ends the run for both.
  for (const int victim : {1, 0}) {
    const auto hero = GameManager::localHero();
    // Strikes up to five times, since one blow need not be the end, and stops once the hero is
    // dead. For the other player the condition fails at once.
    for (int blow = 0; partner.number == victim && blow < 5 && hero->alive; ++blow)
      hero->SetDamage(9999, {.ignoreShield = true});
    partner.run(victim == 1 ? 2 : 14);
    take(partner, victim == 1 ? "shared run as a ghost" : "result of a shared defeat");
  }
}

// There are two rooms: one can be joined, and the other has a different version of the game.
void lookForRooms(Partner& partner) {
  // Player 1 looks, while 0 and 2 each open a room.
  const bool looks = partner.number == 1;
  storeProgress();
  speakTongue();
  skipLessons();
  FileBasedPrefs::SetString(keys::playerName, "Player " + std::to_string(partner.number));
  // The looking player has 2.0 as well, so he fits the room of player 2 and not that of player 0.
  FileBasedPrefs::SetString(keys::version, partner.number == 0 ? "1.99" : "2.0");
  FileBasedPrefs::SetInt(keys::HelloMultiplayerBeta, 1);
  if (looks) {
    // The answer comes later and writes to this variable by reference, so the wait below must stay
    // within the same block.
    bool isKnown = false;
    engine::account::registerUser("ann@example.org", "Pick&Shovel7", "Anna",
                                  [&](const auto& answer) { isKnown = bool(answer); });
    partner.until("he has an account", [&] { return isKnown; });
  }
  engine::scenes::load(looks ? "world" : "sandbox_lobby");
  partner.until("the lobby is there", [&] {
    return NetworkConnectManager::Instance && (!looks || BackendLogin::Instance->login_success);
  });
  NetworkConnectManager& lobby = *NetworkConnectManager::Instance;
  if (!looks) {
    lobby.Btn_ConfirmCreateNewRoom();
    partner.until("the room opens", [] { return net::session(); });
  }
  // The list is opened only after both rooms exist.
  partner.meet("the rooms are open");
  if (looks) lobby.Btn_ShowLobby();
  partner.until("he sees them", [&] { return !looks || net::sessions().size() == 2; });
  partner.run(1);
  take(partner, "rooms of others");
  // Joins by version, not by position, as the order of the list is not fixed here.
  if (looks)
    for (const net::Session& room : net::sessions())
      if (RoomProtocolToken::of(room)->gameVersion == "2.0") lobby.Btn_JoinSession(room);
  partner.until("he is in a room", [&] { return !looks || LobbyPlayer::all().size() == 2; });
  partner.run(1);
  take(partner, "room of another");
  if (looks) lobby.Btn_StartGame();
  partner.run(1);
  take(partner, "room of another, ready");
  if (looks) lobby.RoomLeft();
  partner.until("he has left", [&] { return !looks || net::sessions().size() == 2; });
  // Called directly to bring up the failure screen, without a real failure of the network.
  if (looks) lobby.NetworkStartFailed("");
  partner.run(1);
  take(partner, "rooms, without an answer");
  // The two hosts wait here until the last picture is taken. If they returned earlier, their rooms
  // would vanish from the list.
  partner.meet("all have seen them");
}

}  // namespace

TEST(SharedPictures, ofTheListOfRooms) {
  EXPECT_EQ(playInStep(screen.options, {lookForRooms, lookForRooms, lookForRooms}), "");
}

TEST(SharedPictures, ofARun) { EXPECT_EQ(playInStep(screen.options, {raid, raid, raid}), ""); }

TEST(SharedPictures, ofADefeat) { EXPECT_EQ(playInStep(screen.options, {lose, lose}), ""); }
