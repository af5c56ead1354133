// The player's account, from the sign-in window to the next start of the game.
#include "engine/platform/account.h"
#include "engine/net/server.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/world_map.h"
#include "game/foundation/autosave.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/persistence/account_home.h"
#include "tests/visitor.h"

using Warning = BackendLogin::WarningTypes;

namespace {

bool isOpen(const char* window) { return bool(Visitor::find(window)); }

}  // namespace

// Three players share one server, but each has a device folder of their own, named after them. The
// account is made through the visible controls alone, with the device's own way of confirming a
// text.
TEST(Account, isMadeWithEveryDeviceAndSignsInFromThenOn) {
  World world;
  const std::pair<Visitor::With, const char*> players[] = {{Visitor::With::Mouse, "Anna"},
                                                           {Visitor::With::Touch, "Boris"},
                                                           {Visitor::With::Gamepad, "Clara"}};
  for (const auto& [device, name] : players) {
    {
      Home home(world, name);
      EXPECT_TRUE(home.account().connected && !home.account().login_success);  // he can still play
      Visitor visitor(device);
      const auto enter = [&](const char* field, const std::string& text) {
        visitor.use(field);
        visitor.type(text);
        visitor.press(device == Visitor::With::Gamepad ? "B" : "Return");
        home.game.run(0.2);
      };
      visitor.use("openSettings");
      home.game.run(0.5);
      visitor.use("tab_account");
      home.game.run(0.2);
      visitor.use("login_buttonSignUp");
      home.game.run(0.5);
      enter("login_fieldEmail", std::string(name) + "@example.org");
      // Five characters, one less than a password needs, so this text cannot sign anybody in.
      enter("login_fieldPassword", "short");  // Enter goes to the next control
      // With a gamepad the field has to be chosen again and the sign-in button used separately.
      // The other devices go on typing in the same field and send it with Return.
      if (device == Visitor::With::Gamepad) {
        enter("login_fieldPassword", "Pick&Shovel7");
        visitor.use("signIn");
      } else {  // can correct a refused password at once
        visitor.type("Pick&Shovel7");
        visitor.press("Return");
      }
      home.wait("the offer", [] { return isOpen("login_fieldPlayerName"); });
      home.game.run(0.5);
      enter("login_fieldPlayerName", name);
      // For mouse and touch, Return in the name field has already confirmed the offer.
      if (device == Visitor::With::Gamepad) visitor.use("WarningConfirmBtn");
      home.wait("the account's page", [] { return isOpen("login_inAccount"); });
      EXPECT_EQ(Visitor::find("login_inAccount/text")->get<engine::Label>()->text(),
                std::string("ACCOUNT:\n") + name);
      home.game.run(1);
      visitor.back();
      home.game.run(0.5);
      EXPECT_FALSE(isOpen("login_inAccount"));
    }
    // The first Home is closed by now, so this start has nothing but the folder and the server to
    // know the player from.
    Home again(world, name);
    EXPECT_TRUE(again.account().login_success);
    EXPECT_EQ(again.account().PlayerName, name);
  }
}

// No attempt in this test succeeds, so the fortress is not opened anew and the login reference
// stays valid to the end.
TEST(Account, answersWrongPasswordsTakenNamesAndNewOnes) {
  World world;
  { Home(world, "first").join("Anna"); }
  Home home(world, "second");
  BackendLogin& login = home.account();
  login.ShowSignInScreen();
  const auto tryPassword = [&](const std::string& password) {
    // The old warning and message must go first. Otherwise the wait below would end at once on the
    // answer to the previous password, and the help offered at the fifth attempt would still count
    // at the sixth.
    login.ShowWarning(Warning::_CLOSE);
    login.ErrorMessage->text("");
    login.login_fieldEmail->text("Anna@example.org");
    login.login_fieldPassword->text(password);
    login.ButtonLoginWithEmail();
    home.wait("an answer", [&] { return !login.ErrorMessage->text().empty(); });
    return login.ErrorMessage->text();
  };
  // 5 and 26 characters, one beyond either end of the allowed range.
  for (const char* password : {"12345", "12345678901234567890123456"})
    EXPECT_EQ(tryPassword(password), "A password needs 6 to 25 characters");
  // The game offers help after the fifth wrong password, and then after every third one.
  for (int i = 1; i <= 8; ++i) {
    EXPECT_TRUE(tryPassword("wrong" + std::to_string(i)).starts_with("Wrong password")) << i;
    EXPECT_EQ(login.WarningType == Warning::ResetPassword, i == 5 || i == 8) << i;
  }
  EXPECT_TRUE(login.WarningMessage->text().starts_with("This server sends no e-mails"));
  Visitor::readQuestion();
  login.WarningConfirm();
  EXPECT_TRUE(isOpen("Btn_ResetPassword"));

  // Nobody has this address, so the same button now leads to the offer of a new account.
  login.login_fieldEmail->text("other@example.org");
  login.login_fieldPassword->text("Pick&Shovel7");
  login.ButtonLoginWithEmail();
  home.wait("the offer", [&] { return login.WarningType == Warning::CreateAccount; });
  // Three letters keep the button locked and four free it. That the name belongs to Anna, whatever
  // the case of its letters, comes out when the server answers the confirmation.
  for (const auto& [name, isAllowed] : {std::pair{"Ann", false}, {"anna", true}}) {
    login.login_fieldPlayerName->text(name);
    EXPECT_EQ(login.WarningConfirmBtn->interactable(), isAllowed) << name;
  }
  Visitor::readQuestion();
  login.WarningConfirm();
  home.wait("the refusal", [&] {
    return login.WarningMessage->text().find("name is taken") != std::string::npos;
  });
}

// While the server is down, the sign-in window must not open.
TEST(Account, isFoundAgainWhenTheServerIsBack) {
  World world;
  { Home(world, "device").join("Anna"); }
  Home home(world, "device");
  // From here on requests go to a port of this machine where the test's server does not listen.
  engine::net::server::use("127.0.0.1:1#" + std::string(64, '0'));
  home.account().SignInAgain();
  engine::scenes::load("world");
  home.wait("the map", [] { return NetworkConnectManager::Instance && Fading::GameStarted(); });
  NetworkConnectManager& lobby = *NetworkConnectManager::Instance;
  lobby.Btn_ShowLobby();
  home.wait("the reason", [&] { return display::isShown(lobby.askGo); });
  EXPECT_NE(lobby.askText->text().find("The server does not answer"), std::string::npos);
  EXPECT_FALSE(isOpen("login_fieldEmail"));
  // The right address must be back before the question is confirmed, because confirming tries
  // again and should then reach the rooms without another sign-in.
  engine::net::server::use(world.server.invitation());
  Visitor::readQuestion();
  lobby.AskWindow_OnConfirm();
  home.wait("the list of rooms", [&] { return display::isShown(lobby.LobbyUI); });
}

// The run that the player has on his own is elsewhere.
TEST(Account, leadsBackToThePlaceChosenForFriends) {
  World world;
  { Home(world, "first").join("Anna"); }
  Home home(world, "second");
  // The kept run lies at place 4, while the player chooses place 1 below. If signing in took the
  // place from this run, the last check would find 4.
  KeptRaid{.heroClass = 0, .hero = R"({"locationName": "floor_prison"})", .place = 4, .floor = 3}
      .store();
  FileBasedPrefs::SetInt(keys::catacombsEndless, 1);
  engine::scenes::load("world");
  const auto arrived = [] { return WorldManager::Instance && Fading::GameStarted(); };
  home.wait("the map", arrived);
  WorldManager::Instance->locationIndex = 1;
  NetworkConnectManager::Instance->Btn_ShowLobby();
  home.enter("Anna");
  // The instances are looked up again in each round, because signing in can replace the scene and
  // the objects in it.
  home.wait("the list of rooms", [&] {
    return arrived() && display::isShown(NetworkConnectManager::Instance->LobbyUI);
  });
  EXPECT_EQ(WorldManager::Instance->locationIndex, 1);
}

TEST(Account, tellsPlayersThatTheyWereTornOutOfASharedRun) {
  World world;
  Home home(world, "device");
  // Opens the fortress anew and gives it two seconds to show a warning, then tells whether one is
  // open.
  const auto comeHome = [&] {
    engine::scenes::load("Base");
    home.game.run(2);
    return isOpen("WarningMessage");
  };
  EXPECT_FALSE(comeHome());
  // The mark for the shared run and the gold in its bag together bring up the window. One visit
  // uses up both, so the next one shows neither a window nor a notification.
  storeOption(keys::sharedRun, 1);
  FileBasedPrefs::SetInt(keys::sharedBag, 508);
  EXPECT_TRUE(comeHome());
  EXPECT_TRUE(home.account().WarningMessage->text().ends_with("Gold from loot: 508"));
  EXPECT_NE(home.account().WarningMessage->text().find("without you"), std::string::npos);
  home.account().HideWarning();
  EXPECT_FALSE(comeHome());
  EXPECT_FALSE(engine::findFirst<NotificationPopup>());

  // The bag is filled without the mark, so the gold is told in a notification and no window opens.
  FileBasedPrefs::SetInt(keys::sharedBag, 90);  // the player closed the window
  EXPECT_FALSE(comeHome());
  ASSERT_TRUE(engine::findFirst<NotificationPopup>());
  EXPECT_EQ(engine::findFirst<NotificationPopup>()->text_message->text(), "Gold from loot: 90");
}

TEST(Account, bearsAnotherNameAndIsLeftForGood) {
  World world;
  {
    Home home(world, "device");
    home.join("Anna");
    home.account().SetNickName("Anna of the Deep");
    home.wait("the name", [] { return Home::account().PlayerName == "Anna of the Deep"; });
    // A name of one space is refused with a warning, and the former name stays.
    home.account().SetNickName(" ");
    home.wait("the refusal", [] { return Home::account().WarningGo->isActive(); });
    EXPECT_EQ(home.account().PlayerName, "Anna of the Deep");
  }
  {
    // A new start on the same device must show the new name, so it was kept beyond the game that
    // set it.
    Home home(world, "device");
    EXPECT_EQ(home.account().PlayerName, "Anna of the Deep");
    home.signOut();
    home.wait("the account's page", [] { return isOpen("login_noAccount"); });
    EXPECT_FALSE(engine::account::isSignedIn());
  }
  // The temporary Home lives to the end of this statement, so the account is read while the game
  // still runs. Signing out has to outlast the restart.
  EXPECT_FALSE(Home(world, "device").account().login_success);
}
