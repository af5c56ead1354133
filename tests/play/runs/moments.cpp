/*
 * Plays several raids, copies at random frames what the disk would hold if the game ended there,
 * and then starts the game from these copies to see whether possessions survived. `Traveller`
 * leads the heroes along a fixed route, while a `FrameWatch` calls `Record::look` at the end of
 * each frame. `Record` keeps the sequence of ledgers and, for each simulated end, the range of
 * states that may come back. The copies are resumed only after the travelling game has been
 * destroyed. All raids share one folder, so each later raid continues from the one before.
 */
#include "tests/play/runs/moments.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <random>

#include "engine/assets/resources.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/scene.h"
#include "engine/storage/store.h"
#include "engine/storage/store_database.h"
#include "engine/ui/control.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/loot.h"
#include "game/dungeon/run/run_end.h"
#include "game/dungeon/usables/hiring.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/ui/result/death_screen.h"
#include "tests/play/player/player.h"
#include "tests/play/runs/errands.h"
#include "tests/play/runs/ledger.h"
#include "tests/play/runs/saved_run.h"
#include "tests/play/runs/stored.h"
#include "tests/scratch.h"
#include "tests/start.h"

using engine::Ref;
using engine::store::Database, engine::store::Values;
using Prefs = FileBasedPrefs;

// Calls a function at the end of each frame, including those that test helpers run.
class FrameWatch : public engine::Component {
 public:
  // Must be set before the first frame ends, because calling an empty std::function throws.
  std::function<void()> look;

  void started() override { start(watch()); }

 private:
  engine::Routine watch() {
    while (true) {
      co_await engine::frameEnd();
      look();
    }
  }
};

COMPONENT(FrameWatch)

namespace {

// --- Copies of the store ---

void write(const std::string& folder, const Values& values) {
  Database(folder + "/preferences.db").write({{true, {values.begin(), values.end()}}});
}

// Returns what the disk would hold if the window were closed now. A forked copy closes it.
Values afterClosing(const std::string& spare) {
  // A forked copy has only the thread that called fork, so pending disk work has to finish first.
  engine::store::waitForDisk();
  std::filesystem::remove_all(spare);
  std::filesystem::create_directory(spare);
  // Buffered output would be duplicated by the fork, and the copy could print it a second time.
  std::fflush(nullptr);
  const int copy = fork();
  if (copy == 0) {
    engine::Lifecycle::changeScenes();  // ends the current frame
    engine::Game::current()->quit();
    engine::Game::current()->frame();
    // Goes to the spare folder, so the store of the game that plays on stays untouched.
    write(spare, storedValues());
    // Leaves without running destructors or exit handlers, which would otherwise act on resources
    // shared with the parent.
    _exit(0);
  }
  int status = 0;
  waitpid(copy, &status, 0);
  EXPECT_EQ(status, 0) << "the program crashed as it was closed";
  return Database(spare + "/preferences.db").read().values;
}

// --- States of a run ---

class Record {
 public:
  Record(const std::string& disk, const Moments& moments, int raid)
      : disk_(disk),
        spare_(newScratchFolder()),
        moments_(moments),
        dice_(moments.seed * 100 + raid),
        raid_(raid) {}
  ~Record() { removeScratchFolder(spare_); }

  // Several ends can share one disk, so there may be more moments than starts.
  int count() const { return int(ends_.size()); }
  int starts() const { return int(disks_.size()); }

  void look() {
    ++frame_;
    note(Fading::GameStarted() ? Ledger::now() : std::nullopt);
    // True on average once in `often` times `rarity` frames: 15 and a rarity of 2 give one frame
    // in 30.
    const auto happens = [&](int often) {
      return dice_() % std::uint64_t(often * moments_.rarity) == 0;
    };
    if (states_.empty()) return;
    // While the screen goes dark, items continue to fall and monsters to die.
    State& last = states_.back();
    // Applies only while the scene of the last state is still active, as its place is the scene's
    // name, a space and the depth. The highest count of each thing is kept, since things may also
    // vanish again.
    if (!isSettled_ && last.ledger.place.starts_with(engine::scenes::active()->name() + " "))
      for (const auto& [name, count] : Ledger::around())
        last.hereInTheDark[name] = std::max(last.hereInTheDark[name], count);
    // The short spells between places are tested more densely: with a rarity of 1, the power fails
    // in one of 5 frames there, and in one of 15 elsewhere.
    if (happens(isSettled_ ? 15 : 5)) cutPower();
    if (happens(isSettled_ ? 200 : 20)) closeWindow();
  }

  // Reports each kind of fault only once, with its first moment.
  void expectAllKept() {
    // Setting MOMENT to a frame number from a report checks only the ends of that frame.
    if (const char* frame = std::getenv("MOMENT"))
      std::erase_if(ends_, [&](const End& end) { return end.frame != std::atol(frame); });
    // Starts the game once for each disk and compares the outcome with all ends that share it.
    for (std::size_t disk = 0; disk < disks_.size(); ++disk) {
      if (std::ranges::count(ends_, disk, &End::disk) == 0) continue;
      SavedRun saved(moments_.seed + disk);
      saved.heroes = moments_.heroes;
      write(saved.folder, disks_[disk]);
      saved.resume();
      std::optional<Ledger> found;
      // Gives the start 30 seconds to reach a place that can be counted. After that `found` stays
      // empty, which `expectKept` reports.
      for (int frame = 0; frame < 1800 && !(found = Ledger::now()); ++frame) saved.game->frame();
      for (const End& end : ends_)
        if (end.disk == disk) expectKept(end, found);
    }
    for (const auto& [fault, where] : faults_)
      ADD_FAILURE() << where.front() << " and " << where.size() - 1 << " more\n" << fault;
  }

 private:
  struct End {
    long frame;
    std::string how;
    // Both ends are included. `last` may be one past the newest state, when the hero is on the way
    // to a place that is noted later.
    std::size_t first, last;  // the range of states to which the game may return
    std::size_t disk;
  };
  struct State {
    Ledger ledger;
    std::string comesBackTo;  // the place to which the game returns
    Ledger::Lines hereInTheDark;
  };

  // Adds a state only if something has changed. If states 0 to 2 belong to one kept floor and
  // state 3 to the next, `before_` becomes 2 and `arrived_` 3. A place that is not kept leaves
  // `before_` and `comesBackTo_` alone once it is left, so they still point to the last place that
  // was.
  void note(const std::optional<Ledger>& now) {
    const bool wasSettled = std::exchange(isSettled_, bool(now));
    if (wasSettled != isSettled_) changedAt_ = frame_;
    if (!now || (!states_.empty() && states_.back().ledger == *now)) return;
    if (states_.empty() || states_.back().ledger.place != now->place) {
      if (!states_.empty() && states_.back().ledger.isKept) before_ = states_.size() - 1;
      arrived_ = states_.size();
      arrivedAt_ = frame_;
      if (now->isKept) comesBackTo_ = now->place;
    }
    states_.push_back({*now, comesBackTo_});
  }

  // A new place is saved within a second. Until then, and beside the way, the last save counts.
  std::size_t lastSaved() const {
    constexpr int soon = 60;
    // From the third frame after he left, the state in which he left must be on the disk.
    if (!isSettled_ && frame_ > changedAt_ + 2) return states_.size() - 1;
    // After an arrival in frame 500, a cut in frame 560 may still return to `before_`, but one in
    // frame 561 must not fall behind `arrived_`.
    return states_.back().ledger.isKept && frame_ > arrivedAt_ + soon ? arrived_ : before_;
  }

  std::string when() const {
    return isSettled_ ? "" : fmt::format(" {} frames after he left", frame_ - changedAt_);
  }

  void cutPower() {
    Values values = storeOnDisk(disk_);
    // On the way, the next place may already be saved. With 8 states the last index is then 8, the
    // one still to come, instead of 7.
    const std::size_t last = isSettled_ ? states_.size() - 1 : states_.size();
    // Compares with the latest power cut, not with the latest disk, which may come from a closed
    // window. An unchanged store is not copied again, which saves a start.
    if (cuts_ == 0 || values != disks_[cuts_ - 1]) {
      disks_.push_back(std::move(values));
      cuts_ = disks_.size();
    }
    ends_.push_back({frame_, "killed" + when(), lastSaved(), last, cuts_ - 1});
  }

  void closeWindow() {
    // The copy must be made before the lines below change the running game.
    disks_.push_back(afterClosing(spare_));
    if (isSettled_) {
      // As the closed game did: waiting loot has dropped, and the last kills have paid experience.
      dropWaitingLoot();
      if (const auto run = GameManager::Instance) run_end::bankExperience(*run);
      // Notes the loot and experience just paid out, so that the newest state is the one that the
      // closed game should have saved.
      note(Ledger::now());
    }
    const std::size_t now = states_.size() - 1;
    ends_.push_back(
        {frame_, "closed" + when(), now, isSettled_ ? now : now + 1, disks_.size() - 1});
  }

  static int in(const Ledger::Lines& lines, const std::string& name) {
    const auto line = lines.find(name);
    return line == lines.end() ? 0 : line->second;
  }

  static std::string fault(const State& state, const Ledger& found) {
    std::string text = difference(state.ledger.owned, found.owned);
    // Forgives things that fell after the last look: with 1 noted, 3 seen in the dark and 2 found,
    // the count is set back to 1 and makes no difference. Finding 4 would be a fault.
    Ledger::Lines here = found.here;
    for (auto& [name, count] : here)
      if (in(state.ledger.here, name) < count && count <= in(state.hereInTheDark, name))
        count = in(state.ledger.here, name);
    // Floors can be compared only if the game returns to the same place. Otherwise it must return
    // to the last kept one, with the same possessions.
    if (found.place == state.ledger.place)
      text += difference(state.ledger.here, here);
    else if (found.place != state.comesBackTo)
      text += fmt::format("    he is at {}, not at {}\n", found.place, state.comesBackTo);
    return text;
  }

  // While the next place is loading, coins still reach the purse, and experience is added. At home,
  // the hero is paid instead.
  bool isLanding(std::size_t arrival, const std::string& what, int count) const {
    if (arrival == 0 || arrival >= states_.size()) return false;
    const Ledger &left = states_[arrival - 1].ledger, &reached = states_[arrival].ledger;
    // If he left with 100 gold and was first seen with 130, a saved 110 is accepted, but 90 or 140
    // is not.
    return left.place != reached.place && in(left.owned, what) <= count &&
           count <= in(reached.owned, what);
  }

  // The game saves on arrival. Then the hero picks up items at his feet while it is still dark.
  void pickUp(Ledger& kept, std::size_t arrival) const {
    // Moves things from the saved floor to the saved hero, as far as the first look at the new
    // place shows them with him. Later states of the same place are left alone.
    const Ledger& reached = states_[arrival].ledger;
    if (arrival == 0 || states_[arrival - 1].ledger.place == reached.place) return;
    for (const auto& [what, count] : reached.owned) {
      // "WARRIOR carries Items/Sword 2" leads to "here lies Items/Sword 2". Names without a path
      // are cut to nothing and match no item.
      const auto thing =
          kept.here.find("here lies" + what.substr(std::min(what.find(" Items/"), what.size())));
      if (thing == kept.here.end() || in(kept.owned, what) >= count) continue;
      // Takes no more than lay there and no more than he lacks: with 2 on the floor and 1 lacking,
      // 1 is moved.
      const int taken = std::min(thing->second, count - in(kept.owned, what));
      kept.owned[what] += taken;
      if ((thing->second -= taken) == 0) kept.here.erase(thing);
    }
  }

  // Adds items that appear in a new camp between its first save and the player's first look.
  void addLatecomers(Ledger& kept, std::size_t arrival) const {
    const Ledger& reached = states_[arrival].ledger;
    const auto isThere = [&](const State& state) { return state.ledger.place == reached.place; };
    // Only the first state of a first visit qualifies; a camp seen before has nothing new to
    // excuse.
    if (std::any_of(states_.begin(), states_.begin() + std::ptrdiff_t(arrival), isThere)) return;
    for (const auto& [what, count] : reached.here)
      if (what.starts_with("here lies")) kept.here[what] = std::max(in(kept.here, what), count);
  }

  // One matching state in the range is enough. If none matches, the report with the fewest lines
  // is kept, as it comes from the closest state. Equal reports are grouped, so that one fault at
  // many moments fails once.
  void expectKept(const End& end, const std::optional<Ledger>& found) {
    std::string least = found ? "" : "    the start leads nowhere\n";
    for (std::size_t i = end.first; found && i <= end.last && i < states_.size(); ++i) {
      const Ledger& state = states_[i].ledger;
      Ledger kept = *found;
      for (const std::string what : {"gold", "curPoints0", "curPoints1"}) {
        int& count = kept.owned[what];
        // The first test covers a hero about to leave state i, the second one who has just reached
        // it. The second leaves out home, where his pay changes these numbers.
        if (isLanding(i + 1, what, count) || (state.place != "home" && isLanding(i, what, count)))
          count = in(state.owned, what);
      }
      pickUp(kept, i);
      // The window was closed in exactly this state, so latecomers are no excuse for a difference.
      const bool wasSavedAsSeen = end.how.starts_with("closed") && i == end.first;
      if (kept.place == state.place && state.place.starts_with("_shop ") && !wasSavedAsSeen)
        addLatecomers(kept, i);
      const std::string text = fault(states_[i], kept);
      if (text.empty()) return;
      if (least.empty() || std::ranges::count(text, '\n') < std::ranges::count(least, '\n'))
        least = text;
    }
    const State& at = states_[std::min(end.first, states_.size() - 1)];
    faults_[least].push_back(fmt::format("seed {}, {} heroes, raid {}, frame {}: {}, at {}",
                                         moments_.seed, moments_.heroes, raid_, end.frame, end.how,
                                         at.ledger.place));
  }

  const std::string disk_, spare_;
  const Moments& moments_;
  std::mt19937_64 dice_;
  int raid_;
  long frame_ = 0, changedAt_ = 0, arrivedAt_ = 0;
  bool isSettled_ = false;
  std::vector<State> states_;
  // `arrived_` and `before_` are indices into `states_`. `cuts_` is an index into `disks_` plus
  // one, and 0 means that there was no cut yet.
  std::size_t arrived_ = 0, before_ = 0, cuts_ = 0;
  std::string comesBackTo_;
  std::vector<Values> disks_;
  std::vector<End> ends_;
  std::map<std::string, std::vector<std::string>> faults_;
};

// --- Playing the run ---

GameManager& run() { return *GameManager::Instance; }

class Traveller {
 public:
  Traveller(const std::string& folder, const Moments& moments)
      : game_({.content = "content",
               .baked = "baked",
               .data = folder,
               .headless = true,
               .seed = moments.seed}),
        heroes_(moments.heroes) {
    players_.emplace_back();
    if (heroes_ > 1) players_.emplace_back(1, engine::input::fake::connectPad());
    for (Player& player : players_) player.patience = 20;
  }

  // Only the first raid begins with a new game. Later ones load what the raid before has stored in
  // the folder.
  void comeHome(bool isNew) {
    if (isNew) {
      startNewGame();
      storeProgress();
      Prefs::SetInt(keys::money, 4000);
      Prefs::SetInt(keys::gems, 600);
      Prefs::SetInt(keys::waterDung, 1);         // where mercenaries come from
      Prefs::SetInt(keys::catacombsEndless, 1);  // no boss is in the way
      Prefs::ManualySave();
      game_.run(0.1);
    } else {
      engine::scenes::load("launch");
      ASSERT_TRUE(arrivesAt("Base"));
    }
  }

  void watch(std::function<void()> look) {
    const auto object = engine::createObject("frame watch");
    object->add<FrameWatch>().look = std::move(look);
    // The watch must outlast the scene in which it was made, since it follows the heroes from
    // place to place.
    engine::scenes::keep(object);
  }

  void goDown() {
    errands::build();
    Raid raid{.place = keys::catacombsEndless,
              .prepare = [] { errands::equip(CharacterClasses::WARRIOR); }};
    if (heroes_ > 1) raid.second = CharacterClasses::ARCHER;
    beginRaid(raid);
    awaitFloor();
    hireSomebody();
    play(12);
  }

  // Some floors have no mercenary.
  void hireSomebody() {
    run().AddMoney(5000, false, true, false);
    const auto sellsword =
        engine::spawn(engine::resources::find<engine::SceneObject>("People/Hire_Warrior"),
                      {engine::Vec2(run().Player_Mine()->object().position())});
    sellsword->get<MercenaryController>()->chanceBeforeMinFloor = 1;
    play(0.5);
    // The mercenary may be gone after the half second of play, and the reference is then empty.
    if (!sellsword) return;  // two are already hired
    run().SelectHiringPet(sellsword->get<Creature>());
    run().HiringBuy();
  }

  // There may be treasuries and ambushes on the way to the next floor.
  void goOn() {
    const auto isOnFloor = [] { return engine::scenes::active()->name().starts_with("floor_"); };
    // Travels at least once, because the hero may already stand on a floor, and then on through
    // places whose scene name does not begin with "floor_".
    do {
      playUntil("a way leads on", [] { return findStairs() || findGate(); });
      travel([] { findStairs() ? findStairs()->OnUse() : findGate()->OnUse(); });
    } while (!isOnFloor());
  }

  void passGate(const char* scene) {
    travel([&] {
      // Makes a gate on the spot and uses it at once, so the route does not depend on what the
      // floor has generated.
      auto& gate = engine::createObject("gate")->add<UO_Move_to_Location>();
      gate.targetSceneID = scene;
      gate.OnUse();
    });
  }

  // Notes, dialogues and settings may save the store at any time.
  void play(double seconds) {
    for (int frames = 0; frames < int(seconds * 60); ++frames) {
      // Saves in the 100th, 200th and each further hundredth frame, so a `play` of one second
      // never does.
      if (frames % 100 == 99) Prefs::ManualySave();
      frame();
    }
  }

  void die() {
    // Otherwise `frame` would heal the heroes and make them immortal again before each frame.
    isBlessed_ = false;
    playUntil("he dies", [] {
      for (const auto& hero : run().Player_Local())
        if (hero->alive) hero->SetDamage(9999, {.ignoreShield = true, .ignoreDefencePersent = 100});
      return DeathScreenNew::isOpen();
    });
  }

  void leave() {
    playUntil("the result ends", [] { return run().ButLeave->isUsable(); });
    for (Player& player : players_) player.letGo();
    run().ButtonLeave();
    ASSERT_TRUE(arrivesAt("Base"));
  }

 private:
  static Ref<UO_Stairs> findStairs() { return engine::findFirst<UO_Stairs>(); }
  static Ref<UO_Move_to_Location> findGate() { return engine::findFirst<UO_Move_to_Location>(); }

  void frame() {
    for (Player& player : players_) player.play();
    if (const auto run = GameManager::Instance; run && isBlessed_)
      for (const auto& hero : run->Player_Local()) {
        hero->Immortal = true;
        hero->HP = hero->HP_max();
      }
    game_.frame();
  }

  void playUntil(const char* what, const std::function<bool()>& isDone) {
    for (int frames = 0; !isDone(); ++frames) {
      if (frames > 60 * 90) throw std::runtime_error(std::string("never: ") + what);
      frame();
    }
  }

  void travel(const std::function<void()>& setOut) {
    // This reference turns empty when the old GameManager is destroyed. Waiting for that first
    // keeps `awaitFloor` from taking the old place for the new one.
    const auto before = GameManager::Instance;
    setOut();
    playUntil("he is gone", [&] { return !before; });
    awaitFloor();
  }

  // Waits until the player can see where he is.
  void awaitFloor() {
    for (int frames = 0; !GameManager::Instance || !Ledger::now() || !Fading::GameStarted();
         ++frames) {
      if (frames > 60 * 60)
        throw std::runtime_error("no floor comes after " + engine::scenes::active()->name());
      // The players act only if the perk screen is open and needs a choice. Otherwise the frames
      // pass without input until the place is ready.
      PassiveSkillsUI::isActive() ? frame() : void(game_.frame());
    }
    game_.run(0.1);
  }

  engine::Game game_;
  int heroes_;
  bool isBlessed_ = true;
  std::vector<Player> players_;
};

void travel(Traveller& traveller, int raid) {
  traveller.goDown();
  traveller.goOn();
  traveller.play(10);
  traveller.passGate("subLocMini_ratLair");
  traveller.play(10);
  traveller.goOn();
  traveller.play(3);
  traveller.passGate("_shop");
  traveller.play(15);
  traveller.goOn();
  traveller.play(5);
  traveller.goOn();
  traveller.play(10);
  // The raid's number varies the ending: 0 gives up right after entering a shop, 1 gives up on a
  // floor, 2 dies there, and 3 is like 0 again.
  if (raid % 3 == 0) {
    traveller.passGate("_shop");
    traveller.play(1);
  }
  raid % 3 == 2 ? traveller.die() : run().FinishGame();
  traveller.leave();
  traveller.play(1);
}

}  // namespace

void Moments::expectAllKept() const {
  const std::string folder = newScratchFolder();
  // Quests and seasons depend on the date.
  engine::Date::pretend(engine::Date::of(2026, 5, 11, 12));
  const engine::OnExit tidyUp([&] {
    engine::Date::pretend({});
    removeScratchFolder(folder);
  });
  int count = 0, starts = 0;
  for (int raid = 0; raid < raids && !testing::Test::HasFatalFailure(); ++raid) {
    // Declared outside the block below, because the watch refers to it for as long as the
    // traveller's game runs. The block's end destroys that game before the copies are started.
    Record record(folder, *this, raid);
    {
      Traveller traveller(folder, *this);
      traveller.comeHome(raid == 0);
      traveller.watch([&] { record.look(); });
      travel(traveller, raid);
      EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
    }
    record.expectAllKept();
    count += record.count();
    starts += record.starts();
  }
  std::printf("%d moments, %d starts\n", count, starts);
}
