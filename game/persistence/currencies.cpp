// BackendLogin: gold and gems in the account, statistics, and the history of shared runs.
#include "engine/assets/resources.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/json.h"
#include "engine/storage/store.h"
#include "game/camp/fortress/base_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/clock.h"
#include "game/foundation/constants.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/persistence/account_answer.h"
#include "game/persistence/multiplayer_history.h"
#include "game/ui/hud/counters.h"
#include "game/ui/popups/get_currency_ui.h"

namespace {

// A transfer between an account and this device.
struct CurrencyMove {
  std::string operation;
  std::string account;
  std::string currency;
  int amount = 0;  // added on this device
};
struct CurrencyMoves {
  std::vector<CurrencyMove> list;
};

}  // namespace

RECORD(CurrencyMove, operation, account, currency, amount)
RECORD(CurrencyMoves, list)
RECORD(MultiplayerHistoryPlayer, playerID, playerNickname, charIndex, charLvl, guildLvl)
RECORD(MultiplayerHistoryItem, players, startDeep, location, date_year, date_month, date_day,
       date_hour, date_minute)
RECORD(MultiplayerHistory, history)

namespace account = engine::account;
using account::Answer, account::Code;
using Prefs = FileBasedPrefs;

// --- Currencies ---
// A crash must not lose or duplicate money. So a transfer is stored before the account is asked,
// and removed in the same frame in which the player gets the money. Until then, each sign-in asks
// again. During a rehearsal, such as a test play, nothing is stored for good, so answers are
// ignored.

namespace {

constexpr const char* movesKey = "CurrencyMoves";

CurrencyMoves pendingMoves() {
  CurrencyMoves moves;
  engine::json::load(moves, Prefs::GetString(movesKey, ""));
  return moves;
}

void note(const CurrencyMoves& moves) { Prefs::SetString(movesKey, engine::json::save(moves)); }

// Returns false if the transfer was already completed by another answer.
bool removePending(const CurrencyMove& move) {
  CurrencyMoves moves = pendingMoves();
  const bool wasThere = std::erase_if(
      moves.list, [&](const CurrencyMove& other) { return other.operation == move.operation; });
  note(moves);
  return wasThere;
}

// A run has its own copy of gold and gems, which replaces the stored values when it ends.
void bringIntoRun(const std::string& currencyCode, int amount) {
  const auto run = GameManager::Instance;
  if (!run) return;
  const bool isGold = currencyCode == BackendLogin::CODE_GOLD;
  const std::int64_t has = isGold ? std::int64_t(run->curMoney) + run->moneyMod
                                  : std::int64_t(run->curGems) + run->GemsMod;
  (isGold ? run->moneyMod : run->GemsMod) +=
      int(std::clamp<std::int64_t>(has + amount, 0, std::numeric_limits<int>::max()) - has);
  if (!isGold) run->gemsDefault += amount;  // not found in this run
}

void credit(const std::string& currencyCode, int amount) {
  if (!GetCurrencyUI::Instance)
    engine::spawn(engine::resources::find<engine::SceneObject>("ui/money/GetCurrencyUI"),
                  BackendLogin::Instance
                      ? engine::Ref<engine::SceneObject>(&BackendLogin::Instance->object())
                      : nullptr);
  const auto popup = GetCurrencyUI::Instance;
  if (!GameManager::Instance) popup->object().setActive(true);  // no window during a run
  if (currencyCode == BackendLogin::CODE_GOLD) popup->AddPlayerGold(amount);
  if (currencyCode == BackendLogin::CODE_CRYSTALS) popup->AddPlayerGems(amount);
  bringIntoRun(currencyCode, amount);
  if (MoneyGemsPanel::Instance) MoneyGemsPanel::Instance->OnUpdate();
  if (const auto fortress = BaseManager::Instance) fortress->updatePurse();
}

// Completes the transfer even if the player has signed out.
void ask(const CurrencyMove& move) {
  account::adjust(move.operation, move.currency, -move.amount, [move](const Answer& answer) {
    const bool mayHaveHappened = answer.code == Code::ServiceUnavailable ||
                                 answer.code == Code::AskedTooOften ||
                                 answer.code == Code::NotSignedIn;
    if (mayHaveHappened || engine::store::isRehearsal() || !removePending(move)) return;
    if (answer) credit(move.currency, move.amount);
    Prefs::ManualySave();
  });
}

void begin(const CurrencyMove& move) {
  CurrencyMoves moves = pendingMoves();
  moves.list.push_back(move);
  note(moves);
  engine::store::flushNow();
  engine::store::cannotSave() ? void(removePending(move)) : ask(move);
}

}  // namespace

void BackendLogin::SyncCurrencyWithLocalBalance() {
  for (const CurrencyMove& move : pendingMoves().list)
    if (move.account == BackendID) ask(move);
  if (!ExecutionTimerUtility::CanExecute("CheckCurrencies", 60)) return;
  account::balances(whileAlive(this, [this](const Answer& answer) {
    if (!answer || engine::store::isRehearsal()) return;
    for (const char* code : {CODE_GOLD, CODE_CRYSTALS}) {
      const bool isMoving = std::ranges::any_of(pendingMoves().list, [&](const CurrencyMove& move) {
        return move.account == BackendID && move.currency == code;
      });
      if (isMoving) continue;  // the balance may already have been transferred
      const auto found = answer.balances.find(code);
      const int balance = found == answer.balances.end() ? 0 : found->second;
      if (balance > 0) SubtractVirtualCurrency(code, balance);
      if (balance < 0) AddVirtualCurrency(code, -balance);
    }
    UpdatePlayerData();
  }));
}

void BackendLogin::SubtractVirtualCurrency(const std::string& currencyCode, int amount) {
  begin({account::newOperation(), BackendID, currencyCode, amount});
}

void BackendLogin::AddVirtualCurrency(const std::string& currencyCode, int amount) {
  begin({account::newOperation(), BackendID, currencyCode, -amount});
}

// --- Statistics ---

void BackendLogin::UpdatePlayerData() {
  if (!ExecutionTimerUtility::CanExecute("UpdateStatistics", 3600) || !account::isSignedIn() ||
      !initialized)
    return;
  int skillPoints = 0, attributePoints = 0;
  for (int hero = 0; hero < 6; ++hero) {
    skillPoints += Prefs::GetInt(keys::curPoints + std::to_string(hero));
    for (const char* attribute : {"_endurance", "_strength", "_agility", "_intelegence"})
      attributePoints += Prefs::GetInt(engine::enumName(CharacterClasses(hero)) + attribute);
  }
  account::report({{"LocalGold", Prefs::GetInt(keys::money)},
                   {"LocalCrystals", Prefs::GetInt(keys::gems)},
                   {"RaidsCounter", Prefs::GetInt(keys::maxRaids)},
                   {"MaxDeep", Prefs::GetInt(keys::maxDeep)},
                   {"GuildLvl", Prefs::GetInt(keys::guildLvl)},
                   {"SkillPointsSum", skillPoints},
                   {"AtrPointsSum", attributePoints}},
                  {});
}

// --- Sessions with others ---

void BackendLogin::SendMultiplayerHistory(MultiplayerHistoryItem newElement) {
  constexpr std::size_t most = 10;
  const engine::Date now = engine::Date::local();
  newElement.date_year = now.year();
  newElement.date_month = now.month();
  newElement.date_day = now.day();
  newElement.date_hour = now.hour();
  newElement.date_minute = now.minute();
  account::read({HistoryBackendKey}, [newElement](const Answer& answer) {
    if (!answer)
      return engine::log::error("Ошибка при получении истории мультиплеера: " + answer.message());
    MultiplayerHistory all;
    if (const auto found = answer.values.find(HistoryBackendKey); found != answer.values.end()) {
      std::string broken;
      if (!engine::json::load(all, found->second, &broken)) all = {};
      if (!broken.empty())
        engine::log::error("Ошибка при десериализации истории мультиплеера: " + broken);
    }
    all.history.insert(all.history.begin(), newElement);
    if (all.history.size() > most) all.history.resize(most);
    account::write({{HistoryBackendKey, engine::json::save(all)}}, [](const Answer& written) {
      if (!written)
        engine::log::error("Ошибка при сохранении истории мультиплеера: " + written.message());
    });
  });
}
