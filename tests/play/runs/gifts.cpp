/*
 * Kills the game at a chosen moment while gifts travel from the server to the hero's bag. raid()
 * starts a saved run whose preparation signs in, creates the account if needed, puts the gifts
 * into the server's database and closes the notice about them. Meanwhile, a component checks in
 * each frame whether the moment has come. totems() and hoods() count what has arrived.
 */
#include "tests/play/runs/gifts.h"

#include <signal.h>
#include <unistd.h>

#include <thread>

#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/text_input.h"
#include "game/camp/fortress/base_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/persistence/backend_login.h"
#include "game/persistence/grants.h"
#include "game/ui/popups/item_notices.h"
#include "services/database.h"
#include "tests/play/runs/saved_run.h"
#include "tests/visitor.h"

namespace {

using gifts::Moment;

engine::Ref<BackendLogin> account() { return BackendLogin::Instance; }

bool hasCome(Moment moment) {
  const auto waiting = ItemsGrantStorage::Load();
  const bool waits = waiting && !waiting->items.empty();
  switch (moment) {
    case Moment::None:
      return false;
    case Moment::Fetched:
      return account() && account()->cachedItemsGranted;
    case Moment::Staged:
      return waits;
    case Moment::Forgotten:  // by the account
      return waits && account() && account()->itemsGrantedFetchComplete &&
             !account()->cachedItemsGranted;
    case Moment::Announced:
      return waits && waiting->notificationAcknowledged;
    case Moment::InTheBag:
      return gifts::totems() > 0;
    case Moment::Saved:
      return gifts::totems() > 0 && !waits;
  }
  return false;
}

class PowerCut : public engine::Component {
 public:
  Moment moment{};
  int framesLeft = 0;

  void lateFrame() override {
    // The count goes down only in frames where the moment holds, since && skips it otherwise: 0
    // kills in the first such frame, 2 in the third. SIGKILL can't be caught, so nothing is saved
    // or cleaned up on the way out.
    if (hasCome(moment) && framesLeft-- == 0) kill(getpid(), SIGKILL);
  }
};

// Gives up silently after 10,000 frames, which take at least 20 seconds, so a return doesn't prove
// that it happened.
void runUntil(SavedRun& saved, const std::function<bool()>& happened) {
  for (int i = 0; i < 10000 && !happened(); ++i) {
    saved.game->frame();
    std::this_thread::sleep_for(std::chrono::milliseconds(2));  // leaves time for the server
  }
}

bool isKnown() { return account() && account()->login_success; }

void signIn(SavedRun& saved) {
  runUntil(saved, [] { return account() && account()->connected; });
  if (isKnown()) return;
  BackendLogin& login = *account();
  login.ShowSignInScreen();
  login.login_fieldEmail->text("anna@example.org");
  login.login_fieldPassword->text("Pick&Shovel7");
  login.ButtonLoginWithEmail();
  runUntil(saved, [&] { return login.WarningType == BackendLogin::WarningTypes::CreateAccount; });
  login.login_fieldPlayerName->text("Anna");
  Visitor::readQuestion();
  login.WarningConfirm();
  runUntil(saved, [] { return isKnown() && BaseManager::Instance; });
  // Has to follow the sign-in: give() selects from the accounts, so without one it would write
  // nothing.
  gifts::give(saved);
  engine::scenes::load("Base");
  saved.game->frame();
}

void readNotice(SavedRun& saved) {
  runUntil(saved,
           [] { return account()->itemsGrantedFetchComplete && !account()->cachedItemsGranted; });
  saved.game->run(1);
  if (const auto notice = engine::findFirst<ItemsMessagePopupView>(); notice && notice->IsActive())
    notice->Close();
  saved.game->run(1);
}

}  // namespace

COMPONENT(PowerCut)

int gifts::totems() {
  // Adds up the stacks: 3 and 2 make 5. Without a hero the result is 0, so hasCome() can ask
  // before the run begins.
  int count = 0;
  if (const auto hero = GameManager::localHero())
    for (const auto& item : hero->inventory)
      if (const auto stack = engine::as<SO_ItemUsable>(item);
          stack && stack->savingObjectPath.ends_with("wolfTotem"))
        count += stack->count;
  return count;
}

int gifts::hoods() {
  // A copy, so that adding the drops doesn't change his bag. Unlike totems(), this needs a hero
  // and counts items, not their stack sizes.
  std::vector<engine::Ref<SO_Item>> items = GameManager::localHero()->inventory;
  for (const auto& drop : engine::findAll<ItemDrop>()) items.push_back(drop->item);
  return int(std::ranges::count_if(
      items, [](const auto& item) { return item && item->savingObjectPath.ends_with("hood"); }));
}

void gifts::give(const SavedRun& saved) {
  services::Database(saved.folder + "/server.db")
      .run(
          "INSERT OR REPLACE INTO account_values SELECT id, 'data', 'ItemsGranted', ? "
          "FROM accounts",
          {R"({"revision": 5, "showNotification": true, "items": [
                {"path": "Items/Usables/wolfTotem", "count": 3}, {"path": "Items/Nothing"},
                {"path": "hood", "count": 40}]})"});
}

void gifts::raid(SavedRun& saved, Moment cut, int frames) {
  // The cut is armed before signing in, or an early moment such as Fetched could be missed. Its
  // object is kept across scene changes, so that it still watches in the dungeon for InTheBag and
  // Saved. If the moment comes, raid() doesn't return.
  saved.prepare = [&saved, cut, frames] {
    const auto holder = engine::createObject("power");
    engine::scenes::keep(holder);
    PowerCut& power = holder->add<PowerCut>();
    power.moment = cut;
    power.framesLeft = frames;
    signIn(saved);
    readNotice(saved);
  };
  saved.begin("floor_catacombs");
  saved.game->run(1);
}
