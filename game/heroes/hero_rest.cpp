// The bonus for heroes who have not been played for a while.
#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/store.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/rich_text.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/rest.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/keys/buildings.h"
#include "game/heroes/character.h"
#include "game/ui/popups/notifications_manager.h"

namespace {

int restPercent(int tavern) { return tavern <= 1 ? 40 : tavern <= 5 ? 70 : 100; }

void notify(const std::string& text, engine::Colour colour, float seconds) {
  if (NotificationsManager::Instance)
    NotificationsManager::Instance->ShowMessage(NotificationsManager::PenMessages::other, text,
                                                colour, {}, seconds);
}

void sayRested(int heroClass, int percent, double minutes) {
  using engine::texts::format, engine::texts::translate;
  const std::string who =
      format(translate("UI/Shop/RestFull_Char"), {GameManager::charClass(heroClass)});
  const std::string what = format(translate("UI/Shop/RestFull"),
                                  {engine::coloured("yellow", std::to_string(percent) + "%"),
                                   engine::coloured("yellow", engine::texts::number(minutes))});
  notify(engine::coloured("yellow", who) + "\n<size=18>" + what + "</size>", {1, 0.7f, 0, 1}, 5);
}

void announceNextRest() {
  if (!NotificationManager::Instance) return;
  try {
    NotificationManager::Instance->ScheduleHeroesRestNotification(TimePrefs::RestDelayHours() *
                                                                  3600);
  } catch (const std::exception& e) {
    engine::log::error(
        std::string("<color=red>Error scheduling heroes rest notification:</color> ") + e.what());
  }
}

// After a long enough break, the hero gains experience faster for some minutes.
void grantRest(Character& hero, int tavern) {
  const int heroClass = static_cast<int>(hero.charClass);
  const int percent = restPercent(tavern);
  const DateTime time = TimeService::Instance->UtcNow();
  double minutes = TimePrefs::LoadRestBuffRemaining(heroClass);
  if (tavern >= 5 && TimePrefs::LoadLastPlayedTime(heroClass) != 0 &&
      TimePrefs::hasStayedAway(heroClass, time)) {
    minutes = TimePrefs::RestBuffMinutes();
    TimePrefs::SaveRestBuffRemaining(heroClass, minutes);
    TimePrefs::SaveLastPlayedTime(heroClass, time);
    sayRested(heroClass, percent, minutes);
  }

  const auto assets = AssetsContainerManager::Instance();
  if (tavern <= 0 || !assets || minutes <= 0) return;
  if (std::abs(minutes - TimePrefs::RestBuffMinutes()) <= 0.01) {
    TimePrefs::SaveLastPlayedTime(heroClass, time);
    announceNextRest();
  }
  const auto buff = engine::clone(assets->eff_b_xpModRest);
  buff->value(static_cast<float>(percent));
  buff->time(static_cast<float>(minutes * 60));
  buff->timeReal(buff->time());
  buff->OnRemove.add(&hero, [heroClass](engine::Ref<Creature>) {
    TimePrefs::SaveRestBuffRemaining(heroClass, 0);
  });
  hero.AddEffect(buff, {.pop = false});
}

}  // namespace

engine::Routine Character::WaitTimeServices_RestEffect() {
  constexpr float pause = 0.1f, patience = 5;
  const auto knowsTime = [] {
    return TimeService::Instance && TimeService::Instance->IsInitialized;
  };
  float waited = 0;
  do {
    co_await engine::seconds(pause);
    waited += pause;
  } while (!knowsTime() && waited <= patience);
  const int tavern = engine::store::getInt(keys::bld_tavern);
  if (waited <= patience && knowsTime() && TimeService::Instance->IsOnline)
    grantRest(*this, tavern);
  else if (tavern > 4)
    notify(engine::texts::translate("UI/Other/Rest_offline"), {0.5f, 0.5f, 0.5f, 1}, 3);
}
