/*
 * Books gains and losses of gold and gems and announces them one by one. Both public methods end
 * in add, which stores the new total first and then queues a notice if the object is active.
 * showFirst displays the front of the queue, and Close moves on to the next notice or hides the
 * object after the last.
 */
#include "game/ui/popups/get_currency_ui.h"

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/foundation/colours.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"

COMPONENT(GetCurrencyUI, uiRoot, txt_Get, txt_Value, img_currencyIcon, icon_gold, icon_gems, Close)

struct GetCurrencyUI::Currency {
  const char* caption;
  // A pointer to a member, since the pictures belong to the instance while the two currencies are
  // static; showFirst resolves it with this->*.
  engine::Ref<engine::Picture> GetCurrencyUI::*icon;
  engine::Colour gained;
  const char* key;

  static const Currency gold, gems;
};

const GetCurrencyUI::Currency GetCurrencyUI::Currency::gold{"UI/ResultLines/GetCoins",
                                                            &GetCurrencyUI::icon_gold,
                                                            {1, 0.9215686f, 0.0156863f, 1},
                                                            keys::money};
const GetCurrencyUI::Currency GetCurrencyUI::Currency::gems{
    "UI/ResultLines/GetGems", &GetCurrencyUI::icon_gems, {0, 1, 0, 1}, keys::gems};

bool GetCurrencyUI::IsActive() { return Instance && Instance->object().isActiveInHierarchy(); }

void GetCurrencyUI::created() { replaceOther(); }

void GetCurrencyUI::disabled() { notices_.clear(); }

void GetCurrencyUI::Close() {
  // The notice on display still counts, so fewer than two means that nothing follows.
  if (notices_.size() < 2) return object().setActive(false);
  notices_.erase(notices_.begin());
  showFirst();
}

void GetCurrencyUI::AddPlayerGold(int value) { add(Currency::gold, value); }

void GetCurrencyUI::AddPlayerGems(int value) { add(Currency::gems, value); }

void GetCurrencyUI::replaceOther() {
  // The latest instance wins: the object of the earlier one is destroyed before Instance moves
  // here.
  if (Instance && Instance.get() != this)
    engine::destroy(engine::Ref<engine::SceneObject>(&Instance->object()));
  Instance = this;
}

void GetCurrencyUI::add(const Currency& currency, int value) {
  replaceOther();
  if (value == 0) return Close();
  // Summed in 64 bits so that it can't overflow, then limited to the range of a stored int: 3 gold
  // minus 10 gives 0, not -7.
  const std::int64_t sum = std::int64_t{FileBasedPrefs::GetInt(currency.key)} + value;
  FileBasedPrefs::SetInt(currency.key,
                         int(std::clamp<std::int64_t>(sum, 0, std::numeric_limits<int>::max())));
  if (!IsActive()) return;
  notices_.push_back({&currency, value});
  // With more than one entry, another notice is still on display, and Close brings up this one
  // later.
  if (notices_.size() == 1) showFirst();
}

void GetCurrencyUI::showFirst() {
  const auto [currency, value] = notices_.front();
  engine::tween::kill(uiRoot, true);
  engine::tween::punchScale(uiRoot, {0.1f, 0.1f}, 0.3f);
  txt_Get->text(engine::texts::translate(currency->caption));
  img_currencyIcon->picture = this->*currency->icon;
  // Only amounts from 10 up use the pattern with grouping; single digits and losses are written
  // plainly.
  txt_Value->text(value > 9 ? engine::texts::format("{0:0,0}", {value}) : std::to_string(value));
  txt_Value->colour = value >= 1 ? currency->gained : lightRed;
}
