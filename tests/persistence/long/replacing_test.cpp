// Progress must never be replaced without a question, whatever two players do on two devices, and
// whenever the server answers. Buttons are pressed at random, and a list of all progress shows
// whether any was lost.
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <httplib.h>

#include <deque>
#include <filesystem>
#include <fstream>
#include <map>
#include <random>
#include <set>

#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/net/server.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/files.h"
#include "engine/storage/json.h"
#include "engine/ui/control.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/text_input.h"
#include "game/camp/fortress/base_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/persistence/snapshot.h"
#include "game/ui/popups/item_notices.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/settings/settings_manager.h"
#include "services/accounts.h"
#include "tests/persistence/account_home.h"
#include "tests/start.h"
#include "tests/visitor.h"

using Prefs = FileBasedPrefs;
using engine::Ref;
namespace server = engine::net::server;

namespace {

constexpr const char *people[] = {"Anna", "Boris"}, *devices[] = {"desk", "laptop"};
constexpr const char* password = "Pick&Shovel7";
const engine::Date firstHour = engine::Date::of(2031, 3, 1);

// --- The server ---

// Sends requests to the real server in the game's own thread, one after the other. Answers are
// delayed by the game's clock.
class Mail : public engine::Component {
 public:
  struct Letter {
    std::string path, json;
    std::function<void(const server::Answer&)> done;
    double due = 0;
  };

  World* world = nullptr;
  double delay = 2;     // seconds of game time
  bool isAway = false;  // whether the server is down
  std::deque<Letter> letters;

  void frame() override {
    if (letters.empty()) return;
    const double now = engine::time::unscaledNow();
    if (letters.front().due == 0) letters.front().due = now + delay;
    if (letters.front().due > now) return;
    const Letter letter = std::move(letters.front());
    letters.pop_front();
    letter.done(isAway ? server::Answer() : ask(letter));
  }

 private:
  server::Answer ask(const Letter& letter) const {
    const services::Invitation place(world->server.invitation());
    httplib::SSLClient client(place.host, place.port);
    client.enable_server_certificate_verification(false);
    const auto answer = client.Post(letter.path, letter.json, "application/json");
    return answer ? server::Answer{answer->status, answer->body, ""} : server::Answer();
  }
};

// --- List of all progress ---

// A stage of a player's progress. Its amount of gold is its number, by which it can be recognised.
struct Progress {
  int owner = 0, raids = 0, guild = 0;
  int before = 0;  // the stage from which it was continued; 0: a new game
};

class Ledger {
 public:
  int add(Progress progress) {
    known_.push_back(progress);
    return int(known_.size()) - 1;
  }
  const Progress& operator[](int number) const { return known_.at(std::size_t(number)); }

  std::string tell(int number) const {
    if (number == 0) return "nothing";
    const Progress& p = (*this)[number];
    return fmt::format("{}'s no. {} ({} raids, guild {})", people[p.owner], number, p.raids,
                       p.guild);
  }

  // Whether progress was lost if `now` has replaced `old`.
  bool isLoss(int old, int now) const {
    for (int line = now; line != 0; line = (*this)[line].before)
      if (line == old) return false;
    if (old == 0) return false;
    const Progress &had = (*this)[old], &has = (*this)[now];
    return now == 0 || had.owner != has.owner ||
           std::pair(had.raids, had.guild) > std::pair(has.raids, has.guild);
  }

 private:
  std::vector<Progress> known_{{}};
};

int numberIn(const std::string& save) {
  const auto record = SavingDataClass::LoadFromCloud(save);
  return record ? record->gold : 0;
}

// --- Two players on two devices ---

class Evening {
 public:
  explicit Evening(unsigned seed);
  ~Evening();

  void copyFileHere();  // an old one of the other player
  void step() { roll(6) == 0 ? change() : press(); }
  std::string losses();  // caused by the last step
  const std::string& story() const { return story_; }

 private:
  int roll(int sides) { return int(dice_() % unsigned(sides)); }
  void note(const std::string& line) { story_ += "\n  " + line; }

  std::string saveOf(const Progress& progress) {
    return engine::json::save(SavingDataClass{.buildingsLvls = {progress.guild},
                                              .gold = ledger_.add(progress),
                                              .maxRaids = progress.raids});
  }

  void begin();  // a player starts the game on a device
  void end();
  void home();
  void playOn();
  void change();  // changes that need no button
  void press();
  std::string device() const { return std::string("the ") + devices[device_]; }
  // Returns the place whose progress this button replaces, according to the question; empty: none.
  std::string givesUp(const std::string& button) const;

  World world_;
  std::mt19937 dice_;
  Ledger ledger_;
  std::optional<engine::Game> game_;
  Ref<Mail> mail_;
  int device_ = 0, person_ = 0, hours_ = 0, gifts_ = 0;
  std::map<std::string, int> places_;  // number of the progress in each place
  std::set<std::string> givenUp_;      // places whose progress a player has agreed to replace
  std::string story_;
};

// Each player has an account with saved progress, and a device that signs in automatically.
Evening::Evening(unsigned seed) : dice_(seed) {
  engine::Date::pretend(firstHour);
  services::Accounts accounts(world_.books);
  for (int i = 0; i < 2; ++i) {
    const std::string secret(64, char('a' + i)), folder = world_.device(devices[i]);
    const auto ticket =
        accounts.registerUser(std::string(people[i]) + "@example.org", password, people[i]).ticket;
    accounts.link(ticket, secret);
    const Progress progress{.owner = i, .raids = 5 + roll(20), .guild = 20 + roll(20)};
    accounts.write(ticket, {{BackendLogin::DataBackendKey, saveOf(progress)}});
    std::filesystem::create_directories(folder);
    std::ofstream(folder + "/device") << secret;
  }
  begin();
}

Evening::~Evening() {
  end();
  engine::Date::pretend({});
}

void Evening::copyFileHere() {
  note(fmt::format("{} copies a save file to {}", people[1 - person_], device()));
  engine::files::write(SavingData::path, saveOf({.owner = 1 - person_, .raids = 1, .guild = 3}));
  losses();
}

// Remaining notices would be shown in the next game of this process.
void Evening::end() {
  if (!game_) return;
  for (const auto& view : engine::findAll<ItemsMessagePopupView>())
    while (ItemsMessagePopupService::PendingCount() > 0) {
      view->Close();
      ItemsMessagePopupService::RegisterView(view);  // shows the next one
    }
  game_.reset();
}

void Evening::begin() {
  device_ = roll(2);
  person_ = roll(2);
  note(fmt::format("{} sits down at the {}", people[person_], devices[device_]));
  end();
  game_.emplace(engine::GameOptions{.content = "content",
                                    .baked = "baked",
                                    .data = world_.device(devices[device_]),
                                    .headless = true,
                                    .seed = 1,
                                    .frameSeconds = 0.1});
  const auto office = engine::createObject("mail");
  engine::scenes::keep(office);
  mail_ = &office->add<Mail>();
  mail_->world = &world_;
  server::answerLocallyWith([mail = mail_](auto path, auto json, auto done) {
    mail->letters.push_back({path, json, done});
  });
  home();
}

void Evening::home() {
  if (Prefs::GetInt(keys::bld_base) == 0) {
    SettingsManager::StaticResetAllSettings();
    for (const char* key : {keys::bld_base, "bld_war", keys::tutorialCheck}) Prefs::SetInt(key, 1);
  }
  skipLessons();
  engine::scenes::load("Base");
  EXPECT_TRUE(arrivesAt("Base"));
  SettingsManager::Instance->SelectTab(SettingsManager::tabs::account);
  BaseManager::Instance->ShowSettings(true);
}

void Evening::playOn() {
  const int before = Prefs::GetInt(keys::money);
  const int raids = Prefs::GetInt(keys::maxRaids) + roll(12),
            level = Prefs::GetInt("bld_war") + 1 + roll(12);
  Prefs::SetInt(keys::maxRaids, raids);
  Prefs::SetInt("bld_war", level);
  const int guild = SavingData::fresh()->storedGuildLevel();
  Prefs::SetInt(keys::guildLvl, guild);
  const int number = ledger_.add({person_, raids, guild, before});
  Prefs::SetInt(keys::money, number);
  note(fmt::format("{} plays: {}", people[person_], ledger_.tell(number)));
}

void Evening::change() {
  constexpr std::pair<const char*, double> moods[] = {
      {"answers at once", 0}, {"is slow", 2}, {"is late", 4}, {"is away", 1}};
  switch (roll(7)) {
    case 0:
      return begin();
    case 1:
      hours_ += 1 + roll(30);
      engine::Date::pretend(firstHour.plusSeconds(hours_ * 3600.0));
      note("comes home some hours later");
      return home();
    case 2:
      note("a gift waits for everybody");
      return world_.grant(R"({"path": "hood", "count": 1})", ++gifts_);
    case 3:
    case 4: {
      const int mood = (1 + roll(6)) / 2;
      mail_->delay = moods[mood].second;
      mail_->isAway = mood == 3;
      return note(std::string("the server ") + moods[mood].first);
    }
    default:
      return playOn();
  }
}

void Evening::press() {
  // How often each button is pressed. Those that only close or delete something have lower numbers.
  constexpr std::pair<const char*, int> buttons[] = {
      {"buttonSave_cloud", 6}, {"buttonLoad_cloud", 6},    {"login_buttonSignUp", 6},
      {"signIn", 6},           {"WarningConfirmBtn", 4},   {"closeWarning", 1},
      {"DebugCloseButton", 9}, {"login_autosaveCloud", 1}, {"closeSignIn", 1},
      {"replaceProgress", 4},  {"keepProgress", 1},        {"SaveLoad", 1},
      {"btn_confirm", 4},      {"btn_cancel", 1},          {"closeSettings", 2},
      {"openSettings", 2},     {"saveByHand", 1},          {"loadSave", 1},
      {"understood", 1}};
  const auto middleOf = [](const engine::SceneObject& object) {
    return object.get<engine::RectTransform>()->onScreen().centre();
  };
  std::vector<Ref<engine::SceneObject>> found;
  for (const auto& [name, weight] : buttons)
    if (const auto button = Visitor::find(name);
        button && button->get<engine::Control>() && button->get<engine::Control>()->isUsable())
      if (const auto front = engine::pointer::objectAt(middleOf(*button));
          front && front->isBelow(*button))
        found.insert(found.end(), std::size_t(weight), button);
  if (found.empty()) return game_->run(0.5);
  const auto button = found[std::size_t(roll(int(found.size())))];
  const std::string name = button->name;
  const BackendLogin& login = *BackendLogin::Instance;
  login.login_fieldEmail->text(std::string(people[person_]) + "@example.org");
  login.login_fieldPassword->text(password);
  const int times = 1 + (roll(5) == 0);
  note(fmt::format("{} presses {}{}", people[person_], name, times > 1 ? " twice" : ""));
  const engine::Vec2 middle = middleOf(*button);
  for (int i = 0; i < times; ++i) {
    const std::string asked = givesUp(name);
    Visitor(Visitor::With::Mouse).point(middle);
    game_->run(0.15);
    if (!asked.empty() && givesUp(name).empty()) givenUp_.insert(asked);
  }
  constexpr double pauses[] = {0.3, 0.3, 0.3, 0.8, 2};
  game_->run(pauses[roll(5)]);
  if (!BaseManager::Instance) home();
}

// --- Looking for losses ---

std::string Evening::givesUp(const std::string& button) const {
  const auto fortress = BaseManager::Instance;
  const auto settings = SettingsManager::Instance;
  if (!fortress || !settings) return "";
  if (button == "btn_confirm") {
    const bool deletes = fortress->warningPopup->IsActive() &&
                         fortress->resetState == BaseManager::ResetAllStates::warning_2;
    return deletes ? device() : "";
  }
  if (button != "replaceProgress" || !settings->loadingWindowIsActive) return "";
  return settings->loadingMode ? device()
         : settings->cloudMode ? BackendLogin::Instance->PlayerName + "'s account"
                               : "the file of " + device();
}

std::string Evening::losses() {
  std::map<std::string, int> now = places_;
  now[device()] = Prefs::GetInt(keys::money);
  now["the file of " + device()] = numberIn(engine::files::read(SavingData::path).value_or(""));
  for (const auto& row : world_.books.run(
           "SELECT accounts.name, value FROM account_values JOIN accounts ON id = account "
           "WHERE kind = 'data' AND account_values.name = 'Data'"))
    now[row[0] + "'s account"] = numberIn(row[1]);
  std::string lines;
  for (const auto& [place, number] : now) {
    const int old = places_[place];
    if (number == old) continue;
    note(fmt::format("  {} has {}", place, ledger_.tell(number)));
    if (ledger_.isLoss(old, number) && !givenUp_.contains(place))
      lines += fmt::format("{} has lost {}. ", place, ledger_.tell(old));
  }
  places_ = now;
  if (mail_->letters.empty()) givenUp_.clear();
  return lines;
}

}  // namespace

COMPONENT(Mail)

TEST(Progress, isNeverReplacedUnasked) {
  constexpr unsigned steps = 60;
  const auto play = [](unsigned seed, bool hasForeignFile) {
    Evening evening(seed);
    if (hasForeignFile) evening.copyFileHere();
    std::string losses;
    for (unsigned i = 0; i < steps && losses.empty(); ++i) {
      evening.step();
      losses = evening.losses();
    }
    EXPECT_TRUE(losses.empty()) << losses << "Evening " << seed << ":" << evening.story();
  };
  // The first three seeds found lost progress in earlier versions.
  for (const unsigned seed : {203, 408, 602, 1, 2, 3, 4, 5}) play(seed, false);
  for (const unsigned seed : {1, 2}) play(seed, true);
}
