// What is saved with an account: progress, gold, gems and where the player is signed in.
#include "engine/core/log.h"
#include "engine/net/server.h"
#include "engine/platform/game_services.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/storage/json.h"
#include "engine/storage/store.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/scores.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/persistence/grants.h"
#include "game/persistence/multiplayer_history.h"
#include "game/persistence/snapshot.h"
#include "game/persistence/snapshot_record.h"
#include "game/ui/kit/display.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/persistence/account_home.h"
#include "tests/start.h"
#include "tests/visitor.h"

using Prefs = FileBasedPrefs;

namespace {

// Looks the instance up at each call, because opening a scene replaces it. It must exist by then,
// so waits that span a change of scene test the instance first.
SettingsManager& settings() { return *SettingsManager::Instance; }

// Makes a save that differs from others in two values: the raids and the level of the first
// building.
std::string progress(int raids, int building) {
  return engine::json::save(SavingDataClass{.buildingsLvls = {building}, .maxRaids = raids});
}

bool isToldSomething() { return display::isShown(Home::account().WarningGo); }

}  // namespace

// The veteran leaves 40 raids and 777 gold on the server. The second device then tries each way of
// saving or loading against that save, and nothing may change on either side before the player has
// agreed.
TEST(Cloud, bringsProgressToAnotherDeviceAfterAQuestion) {
  World world;
  const auto stored = [&](const char* name) { return world.stored("data", name); };
  {
    Home veteran(world, "veteran");
    veteran.join("Anna");
    Prefs::SetInt(keys::maxRaids, 40);
    Prefs::SetInt(keys::money, 777);
    BaseManager::Instance->CloudSave();
    veteran.wait("the first save", [&] { return !stored("Data").empty(); });
  }
  // Read after the veteran's game has closed, so this is its final text and later comparisons can
  // be exact.
  const std::string best = stored("Data");
  Home home(world, "new device");
  home.signIn("Anna");
  // The default of 1 makes a missing key fail, so the setting must really be stored as off.
  EXPECT_EQ(Prefs::GetInt(keys::set_autosaveCloud, 1), 0);

  // Automatic saves and gifts must never replace more progress with less. Gifts must not save
  // somebody else's progress either.
  Prefs::SetInt(keys::maxRaids, 50);
  // The device now has 50 raids against 40 on the server, so a comparison of progress alone would
  // let a save through. The gift must still not cause one.
  world.grant(R"({"path": "hood", "count": 1})", 1);
  home.account().FetchItemsGranted();
  // The items leave the server's record once the device has taken them.
  home.wait("the gift", [&] { return stored("ItemsGranted").find("hood") == std::string::npos; });
  for (int i = 0; i < 3; ++i) {  // any request caused by the gift is answered before these
    home.account().GetDataFromCloud_ToString();
    home.wait("an answer", [] { return Home::account().complete; });
  }
  EXPECT_EQ(stored("Data"), best);
  Prefs::SetInt(keys::maxRaids, 0);
  Prefs::SetInt(keys::set_autosaveCloud, 1);
  Prefs::SetInt("bld_war", 10);
  // Cleared by hand so that the wait can see it come back. It tells that the attempt is over, not
  // that anything was written: here the comparison finds 0 raids against 40 and leaves the save
  // alone, although a building is at level 10.
  home.account().savingSucces = false;
  BaseManager::Instance->Autosave_Cloud();
  home.wait("the comparison", [] { return Home::account().savingSucces; });
  EXPECT_EQ(stored("Data"), best);

  BaseManager::Instance->CloudLoad();
  home.wait("the question", [] { return settings().loadingWindowIsActive; });
  // While the question is open, nothing of the saved progress has been applied yet.
  EXPECT_EQ(Prefs::GetInt(keys::money), 0);
  // Confirming opens the fortress anew. The old manager turning null shows that the scene has
  // really changed.
  const auto before = BaseManager::Instance;
  Visitor::readQuestion();
  settings().ConfirmLoading();
  home.wait("the progress", [] { return Prefs::GetInt(keys::money) == 777; });
  home.wait("the fortress", [&] {
    return !before && BaseManager::Instance && SettingsManager::Instance &&
           BackendLogin::Instance && Home::account().login_success;
  });
  EXPECT_EQ(Prefs::GetInt(keys::maxRaids), 40);

  // Players may return to older progress, but then the newer one is kept as a copy.
  Prefs::SetInt(keys::maxRaids, 3);
  // 3 raids against 40 on the server would be a step back, so saving by hand asks first and writes
  // nothing until the answer.
  BaseManager::Instance->CloudSave();
  home.wait("the other question", [] { return settings().loadingWindowIsActive; });
  EXPECT_EQ(stored("Data"), best);
  Visitor::readQuestion();
  settings().ConfirmLoading();
  home.wait("the save", [&] { return stored("Data") != best; });
  EXPECT_EQ(stored("Data_Bckp"), best);
}

// Follows one device through its own saves, a save from elsewhere, damaged data and a loaded file.
// Automatic saves may follow the device's own last save freely, but have to stop when the server
// holds something else.
TEST(Cloud, asksOnceBeforeItGoesOnAfterAnotherDevice) {
  World world;
  const auto stored = [&] { return world.stored("data", "Data"); };
  Home home(world, "device");
  home.join("Anna");
  Prefs::SetInt("bld_war", 10);
  Prefs::SetInt(keys::set_autosaveCloud, 1);
  // Writes past the game, as another device would. UPDATE needs an existing row, so this works
  // only after the first save.
  const auto saveElsewhere = [&](const std::string& save) {
    world.books.run("UPDATE account_values SET value = ? WHERE name = 'Data'", {save});
  };
  // Plays up to the given raids, lets the automatic save run and returns what the server holds
  // then. The former text comes back if the save was held back.
  const auto raid = [&](int raids) {
    Prefs::SetInt(keys::maxRaids, raids);
    home.account().savingSucces = false;
    BaseManager::Instance->Autosave_Cloud();
    home.wait("the save", [] { return Home::account().savingSucces; });
    return stored();
  };
  const std::string first = raid(1);
  EXPECT_NE(raid(2), first);
  EXPECT_FALSE(settings().loadingWindowIsActive);

  // The foreign save has 3 raids and the device soon has 4. More progress is not enough to
  // overwrite it, because the text on the server is not the one this device saved last.
  const std::string other = progress(3, 2);
  saveElsewhere(other);
  Prefs::SetInt(keys::maxRaids, 4);
  engine::scenes::load("Base");
  home.wait("the question at home",
            [] { return SettingsManager::Instance && settings().loadingWindowIsActive; });
  EXPECT_EQ(stored(), other);
  // Closing the question is an answer too: the foreign save stays, and the next automatic save
  // neither replaces it nor asks again.
  settings().HideLoadingScreen();
  EXPECT_EQ(raid(5), other);
  EXPECT_FALSE(settings().loadingWindowIsActive);

  // Nor may the game overwrite damaged data, or data saved while the question was open.
  const std::string broken = "{broken", late = progress(4, 2);
  saveElsewhere(broken);
  EXPECT_EQ(raid(6), broken);
  BaseManager::Instance->CloudSave();
  // In the first round the question is about the broken data, and a late save arrives while it is
  // open. Confirming must then not write but ask again, now about the late save. Only the second
  // confirmation is carried out.
  for (const std::string& seen : {broken, late}) {
    home.wait("the question", [] { return settings().loadingWindowIsActive; });
    EXPECT_EQ(stored(), seen);
    if (seen == broken) saveElsewhere(late);
    Visitor::readQuestion();
    settings().ConfirmLoading();
  }
  home.wait("the save", [&] { return stored() != late; });
  const std::string own = stored();
  home.wait("the good news", isToldSomething);
  // The player has agreed and the device's own save is on the server, so automatic saves go
  // through again.
  const std::string next = raid(7);
  EXPECT_NE(next, own);

  // The loaded text is the very one on the server, yet loading it ends the right to save without
  // asking. The raid therefore leaves the server as it was and brings up the question.
  SavingData::fresh()->LoadConfirm(SavingDataClass::LoadFromCloud(next).value());  // as from a file
  EXPECT_EQ(raid(8), next) << "it may be anybody's";
  EXPECT_TRUE(settings().loadingWindowIsActive);
}

TEST(Cloud, leavesARunAloneWhenTheServerAnswersLate) {
  World world;
  { Home(world, "first").join("Anna"); }
  Home home(world, "device");
  // The run has to be under way before the sign-in starts, so that every answer arrives in the
  // middle of it.
  engine::scenes::load("_shop");
  home.wait("the run", [] { return GameManager::Instance && Fading::GameStarted(); });
  const auto run = GameManager::Instance;
  // Signs in by hand, because Home::signIn waits for a new fortress, and none may open during a
  // run.
  home.account().login_fieldEmail->text("Anna@example.org");
  home.account().login_fieldPassword->text("Pick&Shovel7");
  home.account().ButtonLoginWithEmail();
  home.wait("the account", [] { return Home::account().login_success; });
  home.game.run(3);
  // Puts 5 raids on the server, so that the request below has progress to ask the player about.
  home.account().SetSavingData_Silent(progress(5, 1));
  home.wait("the save", [&] { return !world.stored("data", "Data").empty(); });
  home.account().GetSavingData(false, true);
  home.wait("the answer", [] { return Home::account().GameDataBestiaryRewards.has_value(); });
  home.game.run(3);
  home.account().ShowWarning(BackendLogin::WarningTypes::Error, "The name is taken");
  home.game.run(1);
  // The reference would be null if the run's scene had been replaced. Neither the question nor the
  // warning may have appeared over the run.
  EXPECT_TRUE(run && !settings().loadingWindowIsActive);
  EXPECT_FALSE(isToldSomething());
  EXPECT_TRUE(Home::account().login_success);

  // At home the player gets both a question about the 5 raids and a message.
  engine::scenes::load("Base");
  home.wait("the question",
            [] { return !GameManager::Instance && settings().loadingWindowIsActive; });
  EXPECT_EQ(settings().savingData->DATA()->maxRaids, 5);
  home.wait("the message", isToldSomething);
}

TEST(Cloud, reportsAMissingServerOnlyIfThePlayerAsked) {
  World world;
  Home home(world, "device");
  home.join("Anna");
  // Changed after joining, so the player is signed in but requests no longer reach the server.
  engine::net::server::use("127.0.0.1:1#" + std::string(64, '0'));
  home.account().savingSucces = false;
  home.account().SetSavingData_Silent(progress(5, 1));
  // The flag comes back although nothing was saved, so whoever waits for it is not left hanging.
  // The silent save gives no message, while the same failure after CloudSave is explained.
  home.wait("the end", [] { return Home::account().savingSucces; });
  EXPECT_FALSE(isToldSomething());
  BaseManager::Instance->CloudSave();
  home.wait("the reason", isToldSomething);
  EXPECT_TRUE(
      home.account().WarningMessage->text().starts_with("Your progress could not be saved"));
}

// Raids count before buildings: 9 raids with a building at level 1 beat 3 raids with one at level
// 2, and with equal raids the building decides.
TEST(Cloud, keepsTheBestOfWhatIsReplaced) {
  const std::string little = progress(3, 1), more = progress(3, 2), most = progress(9, 1);
  // The first text is about to replace the second, and the third is the copy kept so far. Going
  // from 9 raids to 3 keeps the 9, because the copy is poorer. Going from more to little keeps
  // nothing if the copy already has 9 raids. An unreadable save is not worth keeping, and the copy
  // "null" counts as none.
  const struct {
    std::string now, before, backup;
    bool isKept;
  } cases[] = {
      {little, more, "", true}, {little, most, more, true},     {little, more, most, false},
      {more, more, "", false},  {most, more, "", false},        {little, "null", "", false},
      {little, "", "", false},  {little, "{broken", "", false}, {little, more, "null", true}};
  for (const auto& c : cases) {
    std::string backup;
    EXPECT_EQ(BackendLogin::TryGetCloudDowngradeBackup(c.now, c.before, c.backup, backup),
              c.isKept);
    EXPECT_EQ(backup, c.isKept ? c.before : "");
  }
}

// The account's purse is emptied into the device's own: 10 + 250 gold makes 260, and 2 - 3 gems
// stops at 0.
TEST(Cloud, emptiesThePurseOfTheAccountIntoTheOwn) {
  World world;
  Home home(world, "device");
  home.join("Anna");
  const auto reportedGold = [&] { return world.stored("statistic", "LocalGold"); };
  // The report made at the sign-in must be over, so that it is not mistaken for the one awaited
  // further down.
  home.wait("the first look", [&] { return !reportedGold().empty(); });
  Prefs::SetInt(keys::money, 10);
  Prefs::SetInt(keys::gems, 2);
  BaseManager& fortress = *BaseManager::Instance;
  // Chooses a building too dear for 10 gold but within reach of 260, so its button shows whether
  // the fortress noticed the new gold. At least one building must fit.
  const auto isNextAim = [](const auto& one) {
    return one->canBeBuilt() && one->price() > 10 && one->price() <= 260;
  };
  const auto aim = std::ranges::find_if(fortress.buildingsDB, isNextAim);
  fortress.ButtBuilding(int(aim - fortress.buildingsDB.begin()));
  EXPECT_FALSE(fortress.butUpgradeBuilding->interactable());
  for (const auto& [code, amount] : {std::pair{"XM", "250"}, {"CG", "-3"}})
    world.books.run(
        "INSERT OR REPLACE INTO account_values SELECT id, 'currency', ?, ? FROM accounts",
        {code, amount});
  home.account().SyncCurrencyWithLocalBalance();  // ignored, because it is too early
  for (int i = 0; i < 2; ++i) {
    // Without these times the next call counts as the first in a long while and is not held back.
    for (const char* throttle : {"LastExTime_CheckCurrencies", "LastExTime_UpdateStatistics"})
      Prefs::DeleteKey(throttle);
    home.account().SyncCurrencyWithLocalBalance();
    home.wait("gold", [] { return Prefs::GetInt(keys::money) == 260; });
    home.wait("gems", [] { return Prefs::GetInt(keys::gems) == 0; });
    // Both values are "0" here. The second round then finds an empty purse and must leave the 260
    // gold as it is, since nothing may be paid out twice.
    EXPECT_EQ(world.stored("currency", "XM") + world.stored("currency", "CG"), "00");
  }
  home.wait("the second look", [&] { return reportedGold() == "260"; });
  EXPECT_EQ(Prefs::GetInt(keys::money), 260);
  EXPECT_TRUE(fortress.butUpgradeBuilding->interactable());

  // A run has a purse of its own, which is saved over the fortress's.
  engine::scenes::load("floor_catacombs");
  home.wait("the run",
            [] { return GameManager::localHero() && GameManager::Instance->IsInitialized(); });
  // Taking 40 from the account's purse hands them to the player: 260 + 40 = 300. The run's purse
  // must get them too, or saving it would bring back 260.
  home.account().SubtractVirtualCurrency("XM", 40);
  home.wait("gold on the way", [] { return Prefs::GetInt(keys::money) == 300; });
  GameManager::Instance->SavePrefs();
  EXPECT_EQ(Prefs::GetInt(keys::money), 300);
  EXPECT_FALSE(settings().login_buttonSignUp->interactable());  // signing in would leave the run
}

// After test play, authors must have what they had before.
TEST(Cloud, keepsGoldAndGiftsUntilATestPlayIsOver) {
  World world;
  Home home(world, "device");
  home.join("Anna");
  // The look at the sign-in has to finish before the test places anything on the server, or it
  // might take the gift too early.
  const auto hasLooked = [] { return Home::account().itemsGrantedFetchComplete; };
  home.wait("the look at the sign-in", hasLooked);
  const auto look = [&] {
    Prefs::DeleteKey("LastExTime_CheckCurrencies");
    home.account().SyncCurrencyWithLocalBalance();
    home.account().FetchItemsGranted();
    home.wait("the gift", hasLooked);
  };
  Prefs::SetInt(keys::money, 10);
  world.books.run(
      "INSERT OR REPLACE INTO account_values SELECT id, 'currency', 'XM', '250' FROM accounts", {});
  world.grant(R"({"path": "hood", "count": 1})", 5);
  // From here to the end of the rehearsal the game looks for gold and gifts as usual, but must
  // leave them on the server.
  engine::store::beginRehearsal();
  look();
  // Gives a withdrawal two seconds to reach the server, so that the check for 250 would notice it.
  home.game.run(2);
  engine::store::endRehearsal();
  EXPECT_EQ(world.stored("currency", "XM"), "250");
  // The same look outside the rehearsal now brings both: 10 + 250 gold, and the hood.
  look();
  home.wait("gold", [] { return Prefs::GetInt(keys::money) == 260; });
  EXPECT_TRUE(ItemsGrantStorage::HasPending());
}

TEST(Cloud, givesAGiftToOneDeviceAlone) {
  World world;
  // Tells whether a gift is waiting on this device after a look at the server. The look made at
  // the sign-in must end first, or its end would pass for that of the second one.
  const auto fetch = [&](Home& home) {
    const auto hasLooked = [] { return Home::account().itemsGrantedFetchComplete; };
    home.wait("the look at the sign-in", hasLooked);
    world.grant(R"({"path": "hood", "count": 1})", 5);  // as if nobody had taken it yet
    home.account().FetchItemsGranted();
    home.wait("the gift", hasLooked);
    return ItemsGrantStorage::HasPending();
  };
  {
    Home home(world, "first");
    home.join("Anna");
    EXPECT_TRUE(fetch(home));
    // Another player on the same device gets a gift of their own.
    home.signOut();
    // Anna's gift is still waiting on the device, but belongs to her account. Boris must not see
    // it, and clearing his own must leave hers for when she returns.
    home.join("Boris");
    EXPECT_FALSE(ItemsGrantStorage::HasPending());
    EXPECT_TRUE(fetch(home));
    ItemsGrantStorage::Clear();
    home.signOut();
    home.signIn("Anna");
    EXPECT_TRUE(ItemsGrantStorage::HasPending());
    EXPECT_TRUE(world.stored("data", "Data").empty()) << "it may be of somebody else";
  }
  // The items are listed on the server again, yet neither account may receive them on a second
  // device.
  for (const char* name : {"Anna", "Boris"}) {
    Home home(world, std::string("other device of ") + name);
    home.signIn(name);
    EXPECT_FALSE(fetch(home)) << name;
  }
}

// The server answers a request while the player is asked about something else.
TEST(Cloud, takesNoAnswerForThatToAnotherQuestion) {
  World world;
  const auto stored = [&] { return world.stored("data", "Data"); };
  Home home(world, "device");
  home.join("Anna");
  home.account().SetSavingData_Silent(progress(5, 1));
  home.wait("the save", [&] { return !stored().empty(); });
  const std::string saved = stored();
  Prefs::SetInt(keys::maxRaids, 7);

  // The member pointer lets loading and saving go through the same steps. No frame runs between
  // the request and the interruption, so the answer comes while the other window is open.
  const auto compare = [&](void (BaseManager::*ask)(), auto meanwhile) {
    (*BaseManager::Instance.*ask)();
    meanwhile();
    home.wait("the comparison", [] { return settings().loadingWindowIsActive; });
  };
  for (const auto ask : {&BaseManager::CloudLoad, &BaseManager::CloudSave}) {
    // For a player who is signed in, this screen asks whether to sign out. Confirming must answer
    // that question alone, so the device keeps its 7 raids and the server its save.
    compare(ask, [] { Home::account().ShowSignInScreen(); });
    const auto before = BackendLogin::Instance;
    Visitor::readQuestion();
    home.account().WarningConfirm();
    home.wait("the way out", [&] {
      return !before && BackendLogin::Instance && Home::account().connected &&
             !Home::account().login_success;
    });
    EXPECT_EQ(Prefs::GetInt(keys::maxRaids), 7);
    EXPECT_EQ(stored(), saved);
    // The next round needs the account again. The 7 raids are still on the device, so it differs
    // from the save as before.
    home.signIn("Anna");
  }
  // Puts an error message over the open question. Confirming the message must not load anything,
  // and the question still has to work afterwards.
  const auto agree = [&] {
    home.account().ShowWarning(BackendLogin::WarningTypes::Error, "The name is taken");
    Visitor::readQuestion();
    home.account().WarningConfirm();
    EXPECT_EQ(Prefs::GetInt(keys::maxRaids), 7);
    Visitor::readQuestion();
    settings().ConfirmLoading();
  };
  compare(&BaseManager::CloudSave, [] {});
  agree();
  home.wait("the save", [&] { return stored() != saved; });
  // Brings the save with 5 raids back, so that loading has something other than the device's 7 to
  // fetch.
  world.books.run("UPDATE account_values SET value = ? WHERE name = 'Data'", {saved});
  compare(&BaseManager::CloudLoad, [] {});
  agree();
  home.wait("the progress", [] { return Prefs::GetInt(keys::maxRaids) == 5; });
}

TEST(Cloud, remembersTheLastTenSessions) {
  World world;
  Home home(world, "device");
  home.join("Anna");
  MultiplayerHistory history;
  // One session more than is kept, numbered by floor. The newest stands first, so after the
  // eleventh the list runs from 11 down to 2 and floor 1 is gone.
  for (int floor = 1; floor <= 11; ++floor) {
    home.account().SendMultiplayerHistory(
        {.players = {{.playerNickname = "Bob"}}, .startDeep = floor});
    home.wait("the record", [&] {
      return engine::json::load(history, world.stored("data", "MultiplayerHistory")) &&
             history.history.at(0).startDeep == floor;
    });
  }
  EXPECT_EQ(history.history.size(), 10u);
  EXPECT_EQ(history.history.back().startDeep, 2);
  EXPECT_EQ(history.history[0].players.at(0).playerNickname, "Bob");
  // No date was sent, so the year must have been filled in on the way.
  EXPECT_GE(history.history[0].date_year, 2024);
}

TEST(GameServices, keepAchievementsAndTheBestScores) {
  namespace services = engine::services;
  engine::Game game{{.headless = true}};
  const auto act = [&] {
    AchievementsManager::SendAchievement("HeavyHit");
    // The best score comes in the middle, so keeping either the first or the last would fail.
    for (const int score : {300, 500, 400}) reportScore("tower", score);
    game.frame();
  };
  // Without a provider the achievement must not be marked as sent, or it could not be sent once
  // the player has signed in.
  act();
  EXPECT_EQ(Prefs::GetInt("HeavyHit"), 0);
  services::provider(services::Provider::Local);
  services::activate();
  services::signIn([](bool) {});
  game.frame();
  act();
  EXPECT_EQ(Prefs::GetInt("HeavyHit"), 1);
  EXPECT_EQ(engine::files::read("services/achievements.txt"), "1 HeavyHit\n");
  EXPECT_EQ(engine::files::read("services/scores.txt"), "500 tower\n");
}

TEST(Cloud, tellsStrangersAtOnceThatNothingIsSaved) {
  World world;
  Home home(world, "of a stranger");
  engine::scenes::load("characters");
  EXPECT_TRUE(arrivesAt("characters"));
  // No wait follows: without an account the attempt has to end, with its message, inside this
  // call.
  home.account().SetSavingData("{}");
  EXPECT_TRUE(home.account().savingSucces);
  EXPECT_EQ(home.account().WarningType, BackendLogin::WarningTypes::Error);
}
