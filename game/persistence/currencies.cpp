// BackendLogin: gold and gems that the account holds, statistics, and the sessions of the player.
#include "engine/assets/resources.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/json.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/constants.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/lookup.h"
#include "game/foundation/prefs.h"
#include "game/persistence/account_answer.h"
#include "game/persistence/multiplayer_history.h"
#include "game/ui/hud/counters.h"
#include "game/ui/popups/get_currency_ui.h"

RECORD(MultiplayerHistoryPlayer, playerID, playerNickname, charIndex, charLvl, guildLvl)
RECORD(MultiplayerHistoryItem, players, startDeep, location, date_year, date_month, date_day,
       date_hour, date_minute)
RECORD(MultiplayerHistory, history)

namespace account = engine::account;
using Prefs = FileBasedPrefs;

// --- Currencies ---

void BackendLogin::SyncCurrencyWithLocalBalance() {
  if (!ExecutionTimerUtility::CanExecute("CheckCurrencies", 60)) return;
  account::balances(whileHeLives(this, [this](const Answer& answer) {
    if (!answer) return;
    for (const char* code : {CODE_GOLD, CODE_CRYSTALS}) {
      const auto found = answer.balances.find(code);
      const int balance = found == answer.balances.end() ? 0 : found->second;
      if (balance > 0) SubtractVirtualCurrency(code, balance);
      if (balance < 0) AddVirtualCurrency(code, -balance);
    }
    UpdatePlayerData();
  }));
}

void BackendLogin::SubtractVirtualCurrency(const std::string& currencyCode, int amount) {
  account::adjust(currencyCode, -amount, whileHeLives(this, [=, this](const Answer& answer) {
                    if (answer) credit(currencyCode, amount);
                  }));
}

void BackendLogin::AddVirtualCurrency(const std::string& currencyCode, int amount) {
  account::adjust(currencyCode, amount, whileHeLives(this, [=, this](const Answer& answer) {
                    if (answer) credit(currencyCode, -amount);
                  }));
}

void BackendLogin::credit(const std::string& currencyCode, int amount) {
  if (!GetCurrencyUI::Instance)
    engine::spawn(engine::resources::find<engine::SceneObject>("ui/GetCurrencyUI"),
                  engine::Ref<engine::SceneObject>(&object()));
  const auto popup = GetCurrencyUI::Instance;
  if (!GameManager::Instance) popup->object().setActive(true);  // nobody is held up in a run
  if (currencyCode == CODE_GOLD) popup->AddPlayerGold(amount);
  if (currencyCode == CODE_CRYSTALS) popup->AddPlayerGems(amount);
  if (MoneyGemsPanel::Instance) MoneyGemsPanel::Instance->OnUpdate();
  Prefs::ManualySave();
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
