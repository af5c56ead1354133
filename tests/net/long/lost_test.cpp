/*
 * Plays shared runs in which a player or the server drops out, or a player stays silent for long,
 * and checks what becomes of the rest. Each script runs on all players of a session and branches
 * on partner.number, where 0 is the host; until() and meet() keep the players together between
 * steps. Where loot is at stake, its amount is fixed beforehand, so that the saved money can be
 * compared exactly. In the last test vanish() plays the loss and comeBack() judges it in a later
 * start on the same data folder.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/net/session_state.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "engine/storage/json.h"
#include "engine/storage/store.h"
#include "engine/ui/control.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/main_menu.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/persistence/records.h"
#include "game/persistence/waiting_floor.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/result/death_screen.h"
#include "services/watch.h"
#include "tests/expect.h"
#include "tests/friend.h"
#include "tests/homes.h"
#include "tests/meeting.h"
#include "tests/party.h"
#include "tests/scratch.h"
#include "tests/start.h"

namespace {

// Names no data folder. The last test copies these options and sets one, because a second start
// has to find there what the first one saved.
const engine::GameOptions options{.content = "content", .baked = "baked", .headless = true};
// loseOthers waits for this many in the room, so it must match the number of scripts that the
// first test starts.
constexpr int players = 3;

GameManager& run() { return *GameManager::Instance; }
DungeonNetworkManager& shared() { return *DungeonNetworkManager::Instance; }

// The money expected at home is this plus the selling price of one silver, which is read from the
// item and so may change without breaking the tests.
constexpr int gold = 40;

engine::Ref<SO_Item> silver() { return engine::resources::find<SO_Item>("silver"); }

// These must not get lost together with the other players.
void findThings() {
  // Each player calls this for himself and is still expected to own 40 in the end, not a multiple
  // of it. In vanish() one call by the friend has to reach both, and there the third argument is
  // false.
  run().AddMoney(gold, false, true, false);
  // Replacing the whole bag leaves the silver as the one thing in it to sell. Anything else would
  // change the sum that is checked at home.
  GameManager::localHero()->inventory = {Character::ItemCopy(silver())};
}

void bringThingsHome(Partner& partner) {
  partner.until(
      "he sells them", [] { return DeathScreenNew::isOpen(); }, 90);
  // This is checked while the result is still on the screen, before comeHome(). The bag has been
  // sold by now, so its stored copy must already be gone.
  if (FileBasedPrefs::GetInt(keys::sharedBag) != 0)
    throw std::runtime_error("after a crash now he would be paid again");
  comeHome(partner, 90);
  if (FileBasedPrefs::GetInt(keys::money) != gold + silver()->PriceSell())
    throw std::runtime_error("he has " + std::to_string(FileBasedPrefs::GetInt(keys::money)));
}

// The others must soon notice that a player has lost the connection.
void loseOthers(Partner& partner) {
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) FileBasedPrefs::SetInt(key, 1);
  meetInRoom(partner, players);
  goDownTogether(partner, "floor_catacombs");
  findThings();
  partner.pause = 2;
  const engine::Ref<LobbyPlayer> self = shared().Player_Mine();
  // The players start the vote in different states: 0 is ready and has his perk, 1 is neither
  // ready nor done with his perk, and 2 has his perk but is not ready.
  self->Ready(partner.number == 0);
  self->PerkSelectDone(partner.number != 1);
  partner.run(1);
  if (partner.number == 0) shared().NextFloor();
  // The host is ready already and passes at once; the other two wait here for the button.
  partner.until("all are asked", [&] { return run().showCustomTxtButton || self->Ready(); });
  // Player 2 leaves after he was asked but before he answers. The others can reach floor 2 only if
  // his missing answer stops counting. The script relies on die() not returning, here and below.
  if (partner.number == 2) partner.die();
  run().UseCustomButton();
  partner.pause = 50;  // the relay's timeouts are in real time
  partner.until("the others go on", [] { return run().curDungLvl == 2 && Fading::GameStarted(); });

  // Now the host goes too, so player 1 alone gets to the checks. A guest without a host is not
  // meant to play on but to be led home and paid.
  if (partner.number == 0) partner.die();
  bringThingsHome(partner);
}

// Without a server, there is no host any more.
void loseServer(Partner& partner) {
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) FileBasedPrefs::SetInt(key, 1);
  meetInRoom(partner, 2);
  goDownTogether(partner, "floor_catacombs");
  findThings();
  // One player stops the server for both. Both must then come home with the full sum, the former
  // host as well.
  if (partner.number == 0) partner.killServer();
  bringThingsHome(partner);
}

// --- What a player keeps after a crash ---

Character& mine() { return *GameManager::localHero(); }
// These serve as resource names in wear() and are searched for in the saved equipment paths by
// comeBack().
const std::string sword = "gladius", helmet = "visoredHelm";

void wear(const std::string& thing) {
  // EquipItem() is not told whose item it is, so the inventory has to be pointed at the local hero
  // first.
  run().Inventory->SetCharacter(&mine());
  const auto made = Character::ItemCopy(engine::resources::find<SO_Item>(thing));
  run().Inventory->EquipItem(engine::as<SO_ItemEquip>(made));
}

// Gives an empty reference when no such drop exists. vanish() uses that both ways: first to wait
// until the sword lies there, then to wait until it has been taken.
engine::Ref<ItemDrop> lyingSword() {
  for (const auto& drop : engine::findAll<ItemDrop>())
    if (drop->item && drop->item->Name == sword) return drop;
  return {};
}

// The order matters: comeBack() compares with >= SaveAndExit to find the ways that leave a floor
// to continue. A way that loses the floor has to stand before SaveAndExit.
enum class Way { Crash, CloseWindow, CloseBeforeSaved, SaveAndExit, CrashOnceSaved };
// One case of the last test. victim is a partner.number, so 0 means that the host disappears and 1
// the guest.
struct Loss {
  int victim;
  Way way;
  bool hasOwnRaid;  // ownRaid: a run of the player's own that is paused at home
};
// The checks compare this as text, so the raid has to come back unchanged to the letter.
constexpr const char* ownRaid = "{\"deep\": 20}";
constexpr int hood = 102;  // selected for the next run, with one more left

// The player gives a friend his sword, finds silver and gold, and disappears at once.
void vanish(Partner& partner, const Loss& loss) {
  const bool isVictim = partner.number == loss.victim;
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) FileBasedPrefs::SetInt(key, 1);
  if (isVictim && loss.hasOwnRaid) {
    // This is stored before the players meet, so that the shared run has something it could
    // overwrite.
    FileBasedPrefs::SetString(keys::NeedLoading_ReturnToTheFortress_ + std::string("0"), ownRaid);
    FileBasedPrefs::SetInt("hood", hood);
  }
  meetInRoom(partner, 2);
  goDownTogether(partner, "floor_catacombs");
  // A death on the floor would end the run before the loss that is to be tested.
  mine().Immortal = true;
  if (isVictim) {
    mine().inventory.clear();
    wear(sword);
    // comeBack() looks for the helmet only when the player has no raid of his own, so only then is
    // it needed.
    if (!loss.hasOwnRaid) wear(helmet);
  }
  partner.run(3);
  partner.meet("he is armed");
  if (isVictim) run().Inventory->Drop(mine().Weapon, 1);
  partner.until("his sword lies there", [] { return !!lyingSword(); });
  partner.run(1);
  // Nobody may touch the sword before both have seen it. Otherwise the slower player would wait
  // above for a drop that is already gone.
  partner.meet("both see it");
  partner.until("his friend has it", [&] {
    const auto drop = lyingSword();
    const auto body = mine().get<engine::Collider>();
    // The victim's collider stays off, so he cannot take his own sword back. The friend's is
    // switched at each check, off, on, off and so on, so that he touches the drop afresh instead
    // of merely standing on it.
    body->setEnabled(!isVictim && !body->isEnabled());
    if (drop && !isVictim) mine().object().position(drop->object().position());
    return !drop;
  });
  if (isVictim) {
    // The bag has to be empty first, because the wait below takes any item in it for the silver.
    mine().inventory.clear();
    silver()->CreateDrop(mine().object().position(), false);
    // It was switched off while the sword changed hands, and without it he could not pick up the
    // silver at his feet.
    mine().get<engine::Collider>()->setEnabled(true);
    partner.until("he has silver", [] { return !mine().inventory.empty(); });
  } else {
    run().AddMoney(gold, false, false, false);
  }
  partner.until("all are paid", [] { return run().curMoney + run().moneyMod >= gold; });
  partner.run(2.5);
  partner.meet("he goes");
  // The friend's part ends here. Everything below is done by the victim alone.
  if (!isVictim) return partner.until("he is missed", [&] { return partner.isGone(loss.victim); });
  if (loss.way == Way::Crash) {
    WaitingFloor::keep(WaitingFloor::Save::Left);  // as on the way back from the camp
    // The process ends on the next line, so what was just kept has to be written before that.
    engine::store::flushNow();
    partner.die();
  }
  if (loss.way == Way::CloseWindow) return;
  // Three ways press this button and differ in what follows: CloseBeforeSaved quits after 0.1,
  // SaveAndExit waits for the disk and ends normally, and CrashOnceSaved waits just as long and
  // then dies.
  run().ButtonSaveAndExit();
  if (loss.way == Way::CloseBeforeSaved) return partner.run(0.1);  // the screen is getting dark
  partner.run(1);
  engine::store::waitForDisk();
  if (loss.way == Way::CrashOnceSaved) partner.die();
}

// Continues the saved floor alone.
void goOn(engine::Game& game) {
  engine::scenes::load("mainMenu");
  game.run(3);
  const auto menu = engine::findFirst<MainMenuManager>();
  expect(menu && menu->LoadDungWarn->isActive(), "no floor waits for him");
  menu->LoadDungConfirm();
  expect(arrivesAt("floor_catacombs"), "he does not come back");
  const auto& bag = mine().inventory;
  expect(bag.size() == 1 && bag[0]->Name == "silver", "he has lost his silver");
  expect(mine().Head && mine().Head->Name == helmet, "he has lost what he wore");
  expect(GenerationManager::Instance->isRestored(), "it is another floor");
  // The silver is in his bag again. If it were also stored at home, he would be paid for something
  // he still has.
  expect(FileBasedPrefs::GetInt(keys::sharedBag) == 0, "his silver waits at home, too");
  expect(!KeptRaid::of(0).isWaiting(), "he waits at home, too");
  const int purse = run().curMoney + run().moneyMod;
  expect(purse == gold, "he has " + std::to_string(purse) + " gold");
}

void comeBack(engine::Game& game, const Loss& loss) {
  skipLessons();
  // For example, {0, SaveAndExit, false} continues its floor, while {1, SaveAndExit, true} goes on
  // below: beside a raid of his own, the shared loot is expected to be sold at home.
  if (loss.way >= Way::SaveAndExit && !loss.hasOwnRaid) return goOn(game);
  engine::scenes::load("mainMenu");
  expect(arrivesAt("Base"), "he does not come home");
  game.run(2);
  const int money = FileBasedPrefs::GetInt(keys::money);
  // Exactly 40 plus one silver: less means that loot was lost, more that it was paid twice.
  expect(money == gold + silver()->PriceSell(), "he has " + std::to_string(money));
  // After a crash, a window tells it.
  expect(!!engine::findFirst<NotificationPopup>() == (loss.way != Way::Crash),
         "no notice says that his silver is sold");
  const KeptRaid kept = KeptRaid::of(0);
  if (loss.hasOwnRaid) {
    expect(kept.hero == ownRaid, "his own raid is lost");
    return expect(FileBasedPrefs::GetInt("hood") == hood, "what he took along is lost");
  }
  Dung raid;
  expect(engine::json::load(raid, kept.hero), "no raid waits for him");
  expect(raid.head.path.find(helmet) != std::string::npos, "he has lost what he wore");
  // The kept raid has to show him as he was after the handover. With the sword still in it, the
  // sword would exist twice, since his friend has it now.
  expect(raid.weapon.path.find(sword) == std::string::npos, "he still has what he gave away");
}

// --- The session ends while the next place loads. Nobody may go there alone ---

void keepOwnRaid() {
  FileBasedPrefs::SetString(keys::NeedLoading_ReturnToTheFortress_ + std::string("0"), ownRaid);
}

// A slow guest learns in one frame that the host has gone on and has left the session.
void loseHostOnTheStairs(Partner& partner) {
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) FileBasedPrefs::SetInt(key, 1);
  if (partner.number == 1) keepOwnRaid();
  meetInRoom(partner, 2);
  goDownTogether(partner, "floor_catacombs");
  if (partner.number == 0) {
    // With no delay, the change of scene falls into the single frame that the host still plays. He
    // then returns, so his leaving follows directly.
    shared().later("go on", 0, [] { net::loadScene("_shop"); });
    return partner.frame();
  }
  while (!partner.isGone(0)) partner.stall(0.1);
  // The guest plays no frame meanwhile, which gives both messages time to arrive and to be handled
  // together in his next one.
  std::this_thread::sleep_for(std::chrono::milliseconds(500));
  comeHome(partner);
  expect(KeptRaid::of(0).hero == ownRaid, "his own raid is lost");
}

// The host loses the connection while the screen gets dark before the first floor.
void loseServerOnTheMap(Partner& partner) {
  skipLessons();
  const bool isHost = partner.number == 0;
  if (isHost) keepOwnRaid();
  Friend me(partner, Friend::names[partner.number], 0, Visitor::With::Mouse);
  me.enterLobby();
  if (isHost) me.openRoom(2);
  me.meet("the room is open");
  if (!isHost) me.join();
  me.until("both are there", [] { return LobbyPlayer::all().size() == 2; });
  me.pause();
  if (!isHost) {
    me.getReady();
    return me.until("the host is gone", [&] { return partner.isGone(0); });
  }
  // This is set before startRun(), so that it catches the first frame in which the screen gets
  // dark. Until then link stays null and nothing happens.
  partner.afterFrame = [] {
    engine::net::Link* link = Fading::isLeaving() ? engine::net::link() : nullptr;
    if (!link) return;
    // Receives until the link is really closed, so the loss is complete before the next frame
    // begins.
    for (link->leave(); !link->isClosed(); link->receive()) std::this_thread::yield();
  };
  me.startRun();
  partner.run(3);
  // He has to be back on the map with the screen lit again, not in a dungeon without his guest.
  expect(engine::scenes::active()->name() == "world" && Fading::GameStarted(), "he goes alone");
  expect(!Fading::isLeaving(), "the map still counts as left");
  expect(KeptRaid::of(0).hero == ownRaid, "his own raid is lost");
}

// While the player loads, the others hear nothing from him for longer than the relay's timeout.
void loadSlowly(Partner& partner) {
  meetInRoom(partner, 2);
  if (partner.number == 1) {
    // Sleeps 5000 ms beyond the longest silence without playing a frame. If the others gave him up
    // for that, the count of two below would fail.
    std::this_thread::sleep_for(std::chrono::milliseconds(services::longestSilence + 5000));
    shared().Player_Mine()->Ready(true);
  }
  partner.until("both hear that he is ready", [] {
    const auto players = LobbyPlayer::all();
    return players.size() == 2 && players[0]->Ready() && players[1]->Ready();
  });
  partner.meet("both go on");
}

}  // namespace

TEST(SharedRun, goesOnWithoutAGuestAndLeadsHomeWithoutTheHost) {
  EXPECT_EQ(playInStep(options, {loseOthers, loseOthers, loseOthers}), "");
}

TEST(SharedRun, leadsHomeWithoutTheServer) {
  EXPECT_EQ(playInStep(options, {loseServer, loseServer}), "");
}

TEST(SharedRun, leadsNobodyOnAloneOrAwayFromHisOwnRaid) {
  EXPECT_EQ(playInStep(options, {loseHostOnTheStairs, loseHostOnTheStairs}), "");
  EXPECT_EQ(playInStep(options, {loseServerOnTheMap, loseServerOnTheMap}), "");
}

TEST(SharedRun, waitsForSlowFrames) {
  EXPECT_EQ(playInStep(options, {loadSlowly, loadSlowly}), "");
}

TEST(SharedRun, leavesPlayersWhoAreGoneWhatTheyHad) {
  constexpr Loss losses[] = {{0, Way::Crash, false},          {1, Way::Crash, false},
                             {1, Way::CloseWindow, false},    {1, Way::Crash, true},
                             {1, Way::SaveAndExit, true},     {0, Way::SaveAndExit, false},
                             {1, Way::CrashOnceSaved, false}, {1, Way::CloseBeforeSaved, false}};
  for (const Loss& loss : losses) {
    engine::GameOptions home = options;
    // Each case needs a fresh folder, or money and raids saved by the case before would spoil its
    // sums.
    home.data = newScratchFolder();
    const auto part = [=](Partner& partner) { vanish(partner, loss); };
    EXPECT_EQ(playInStep(home, {part, part}), "");
    const auto other = [](engine::Game&) {};
    // The list needs an entry for each of the two homes. The friend's does nothing; it keeps the
    // victim's check at the index of his own home.
    std::vector<std::function<void(engine::Game&)>> starts(2, other);
    starts[std::size_t(loss.victim)] = [=](engine::Game& game) { comeBack(game, loss); };
    EXPECT_EQ(playAtHomes(home, starts), "")
        << "player " << loss.victim + 1 << ", way " << int(loss.way)
        << (loss.hasOwnRaid ? ", beside his own raid" : "");
    // The folder can go only now, because playAtHomes() reads what playInStep() saved in it.
    removeScratchFolder(home.data);
  }
}
