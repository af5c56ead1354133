#include <thread>

#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/camp/fortress/base_manager.h"
#include "game/persistence/backend_login.h"
#include "game/ui/popups/item_notices.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/start.h"
#include "tests/visitor.h"

using Warning = BackendLogin::WarningTypes;

TEST_F(Pictures, ofTheAccount) {
  const auto account = [] { return BackendLogin::Instance; };
  const auto wait = [&](const std::function<bool()>& happened) {
    for (int i = 0; i < 6000 && !happened(); ++i) {
      game.frame();
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    game.run(0.5);
  };
  for (const char* key : {"bld_base", "bld_war"}) FileBasedPrefs::SetInt(key, 1);
  skipLessons();
  engine::scenes::load("Base");
  arrivesAt("Base");
  wait([&] { return account() && account()->connected; });
  Visitor visitor(Visitor::With::Gamepad);
  const auto use = [&](const char* control) {
    visitor.use(control);
    game.run(0.5);
  };
  use("openSettings");
  use("tab_account");
  take("account, none");
  use("login_buttonSignUp");
  take("account, sign in");
  account()->login_fieldEmail->text("anna.of.the.deep@example.org");
  account()->login_fieldPassword->text("short");
  use("signIn");
  take("account, short password");
  account()->ShowWarning(Warning::ResetPassword);
  game.run(0.5);
  take("account, forgotten password");
  visitor.back();
  game.run(0.5);
  account()->login_fieldPassword->text("Pick&Shovel7");
  visitor.use("signIn");
  game.frame();
  take("account, wait");
  wait([&] { return account()->WarningType == Warning::CreateAccount; });
  account()->login_fieldPlayerName->text("Annabella");
  take("account, join");
  visitor.press("Y");
  wait([&] { return account() && account()->login_success && BaseManager::Instance; });
  game.run(1);
  take("account, signed in");
  use("login_buttonSignUp");
  take("account, signing out");
  visitor.back();
  game.run(0.5);
  use("login_buttonChangeName");
  take("account, change name");
  visitor.back();
  for (int i = 0; i < 2; ++i) {
    game.run(0.5);
    use("buttonSave_cloud");
    wait([&] { return bool(Visitor::find(i ? "replaceProgress" : "WarningMessage")); });
    take(i ? "account, two saves" : "account, saved");
    visitor.back();
  }

  const char* items[] = {"Items/Usables/wolfTotem", "Items/Usables/lifeCross", "rustySword",
                         "hood"};
  for (const std::size_t count : {1u, 4u}) {
    ItemsMessagePopupData notice{.titleLocKey = "Settings/AntiCheat/ItemsGrantedTitle",
                                 .descriptionLocKey = "Settings/AntiCheat/ItemsGrantedDescription",
                                 .style = ItemsMessagePopupStyle::Positive};
    for (std::size_t i = 0; i < count; ++i)
      notice.entries.push_back({{.path = items[i], .count = int(2 * i + 1), .quality = 3}, 0});
    ItemsMessagePopupService::Enqueue(notice);
    game.run(1);
    take("account, gift of " + std::to_string(count));
    visitor.back();
    game.run(1);
  }
}
