/*
 * Runs a headless game in one device's folder against the test's own server, and reads or plants
 * rows in that server's database directly. Building a Home opens the fortress and waits for the
 * connection. Later steps fill in the account's fields, press its buttons and run frames until the
 * answer shows. Signing in, joining and signing out replace the BackendLogin object, so a
 * reference taken before them must not be used afterwards.
 */
#include "tests/persistence/account_home.h"

#include <thread>

#include "engine/core/log.h"
#include "engine/net/server.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/text_input.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/ui/kit/display.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/start.h"
#include "tests/visitor.h"

// The SELECT writes a row for every account on the server, and none before somebody has joined.
// The items go into the JSON array as they stand, so they must be valid objects separated by
// commas.
void World::grant(const std::string& items, int revision) {
  books.run(
      "INSERT OR REPLACE INTO account_values SELECT id, 'data', 'ItemsGranted', ? FROM accounts",
      {R"({"revision": )" + std::to_string(revision) +
       R"(, "reason": "For the miners", "showNotification": true, "items": [)" + items + "]}"});
}

std::string World::stored(const std::string& kind, const std::string& name) {
  const auto found =
      books.run("SELECT value FROM account_values WHERE kind = ? AND name = ?", {kind, name});
  return found.empty() ? "" : found[0][0];
}

Home::Home(World& world, const std::string& device)
    : game({.content = "content",
            .baked = "baked",
            .data = world.device(device),
            .headless = true,
            .seed = 1}) {
  engine::net::server::use(world.server.invitation());
  // A device without this key is new. Later starts keep what its folder holds, so a test can close
  // the game and open it again.
  if (!FileBasedPrefs::HasKey("bld_war")) {
    SettingsManager::StaticResetAllSettings();
    for (const char* key : {keys::bld_base, "bld_war"}) FileBasedPrefs::SetInt(key, 1);
  }
  skipLessons();
  engine::scenes::load("Base");
  EXPECT_TRUE(arrivesAt("Base"));
  wait("the sign-in", [] { return BackendLogin::Instance && account().connected; });
}

Home::~Home() { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

void Home::wait(const char* what, const std::function<bool()>& happened) {
  // 6000 rounds of 5 ms give up after 30 seconds or more. The condition is asked again below, so
  // asking must not change it.
  for (int i = 0; i < 6000 && !happened(); ++i) {
    game.frame();
    std::this_thread::sleep_for(std::chrono::milliseconds(5));  // leaves time for the server
  }
  EXPECT_TRUE(happened()) << what;
}

void Home::enter(const std::string& name) {
  account().ShowSignInScreen();
  account().login_fieldEmail->text(name + "@example.org");
  account().login_fieldPassword->text("Pick&Shovel7");
  account().ButtonLoginWithEmail();
}

// After signing in or out, the fortress opens again. Its settings show the account.
void Home::arrive(const std::function<void()>& signIn) {
  // Turns null when the old fortress goes, so the wait cannot end on the scene that is about to
  // close.
  const auto before = BackendLogin::Instance;
  signIn();
  wait("the account", [&] {
    return !before && BackendLogin::Instance && account().login_success &&
           SettingsManager::Instance && display::isShown(SettingsManager::Instance->SettingsGO);
  });
}

void Home::signIn(const std::string& name) {
  arrive([&] { enter(name); });
}

void Home::signOut() {
  const auto before = BackendLogin::Instance;
  account().ShowSignInScreen();
  game.frame();
  EXPECT_TRUE(account().login_success) << "nobody has asked him";
  Visitor::readQuestion();
  account().WarningConfirm();
  wait("the way out", [&] { return !before && BackendLogin::Instance && account().connected; });
  EXPECT_FALSE(account().login_success);
}

// An unknown address turns signing in into an offer to create an account, so joining begins the
// same way.
void Home::join(const std::string& name) {
  enter(name);
  wait("the offer to join",
       [] { return account().WarningType == BackendLogin::WarningTypes::CreateAccount; });
  account().login_fieldPlayerName->text(name);
  Visitor::readQuestion();
  arrive([] { account().WarningConfirm(); });
}
