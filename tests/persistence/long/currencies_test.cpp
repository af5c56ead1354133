#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "engine/net/server.h"
#include "engine/platform/account.h"
#include "game/foundation/clock.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "tests/persistence/account_home.h"

using Prefs = FileBasedPrefs;

namespace {

constexpr int sent = 250;  // coins

// When the game is killed: before the server gets the request, before its answer arrives, after
// signing out, or after the coins were added.
enum class Cut { Unheard, Unanswered, SignedOut, Credited };

bool soon(const std::function<bool()>& happened) {
  for (int i = 0; i < 4000 && !happened(); ++i)
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  return happened();
}

void takeAndDie(World& world, Cut cut) {
  Home home(world, "device");
  // Prevents other requests for the balance.
  Prefs::SetString("LastExTime_CheckCurrencies", std::to_string(localTicks()));
  const int before = Prefs::GetInt(keys::money);
  if (cut == Cut::Unheard) engine::net::server::use("127.0.0.1:1#" + std::string(64, 'a'));
  home.account().SubtractVirtualCurrency("XM", sent);
  services::Database books(world.folder + "/server.db");
  const auto isGone = [&] {
    return !books.run("SELECT 1 FROM account_values WHERE name = 'XM' AND value = '0'").empty();
  };
  if (cut != Cut::Unheard && !soon(isGone)) _exit(1);
  if (cut == Cut::SignedOut) engine::account::forget();
  if (cut == Cut::Credited)
    home.wait("gold", [&] { return Prefs::GetInt(keys::money) == before + sent; });
  kill(getpid(), SIGKILL);
}

}  // namespace

TEST(Currencies, areNeitherLostNorDoubledByAPowerCut) {
  World world;
  { Home(world, "device").join("Anna"); }
  int expected = 0;
  for (const Cut cut : {Cut::Unheard, Cut::Unanswered, Cut::SignedOut, Cut::Credited}) {
    SCOPED_TRACE(int(cut));
    world.books.run(
        "INSERT OR REPLACE INTO account_values SELECT id, 'currency', 'XM', ? FROM accounts "
        "WHERE name = 'Anna'",
        {std::to_string(sent)});
    std::fflush(nullptr);
    const int child = fork();
    if (child == 0) takeAndDie(world, cut);
    int status = 0;
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << "it ended by itself";
    Home home(world, "device");
    if (cut == Cut::SignedOut) {  // another player must not get it
      home.join("Boris");
      home.game.run(1);
      EXPECT_EQ(Prefs::GetInt(keys::money), expected);
      home.signOut();
      home.signIn("Anna");
    }
    expected += sent;
    home.wait("gold", [&] { return Prefs::GetInt(keys::money) == expected; });
    home.account().SyncCurrencyWithLocalBalance();
    home.game.run(1);
    EXPECT_EQ(Prefs::GetInt(keys::money), expected);
    EXPECT_EQ(world.stored("currency", "XM"), "0");
  }
}
