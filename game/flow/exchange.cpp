/*
 * Runs the window that exchanges gems and gold, and fills in the text of the rows on sale. Each
 * offer is a pair of signed changes, and the same pair decides whether a button is enabled, what
 * the warning says and what is finally booked. Pressing an offer stores its type and opens the
 * warning, which is then accepted or cancelled. The purse is the running GameManager's during a
 * run and the stored preferences otherwise. With a gamepad, each frame also follows the focus and
 * scrolls the list to the focused row.
 */
#include "game/flow/exchange.h"

#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/colours.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/ui/hud/counters.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"

COMPONENT(BuyButton, Title, Description, Price, EquipState, Icon, GemsIcon, effects, buyTypeGems,
          buyCount)
COMPONENT(PurchaseManagerData, defaultSelection, BuyGoldWarning, BuyGemsLine, BuyGoldLine,
          scrollBar, SfxGoldShop, sfx_warningShow, sfx_warningCancel, sfx_onHide, currentWarnType,
          buyGoldAndGemsButtons, buyGold1_price, buyGold2_price, buyGold1_result, buyGold2_result,
          buyGems1_price, buyGems2_price, buyGems1_result, buyGems2_result, BuyGold_Button,
          BuyGold_Accept, BuyGold_Cancel, Hide)

using engine::Ref;
using engine::texts::translate;
using Prefs = FileBasedPrefs;

// --- The offers' rows ---

void BuyButton::enabled() {
  // Rows for items have a count of -1 and keep the text that the shop gave them.
  if (buyCount > 0) Description->text(GenerateDescription());
}

std::string BuyButton::GenerateDescription() const {
  return engine::texts::format(
      translate("UI/Shop/Offer"),
      {"<color=#FFD400>" + moneyText(buyCount) + "</color>",
       FirstToUpper(pluralForm(buyCount, buyTypeGems ? "UI/Words/forGems" : "UI/Words/forCoins"))});
}

std::string BuyButton::FirstToUpper(const std::string& str) {
  // Splitting by characters instead of bytes keeps a first letter of several bytes whole. "coins"
  // becomes "Coins", and an empty text is returned unchanged.
  const std::u32string characters = engine::texts::characters(str);
  if (characters.empty()) return str;
  const std::string first = engine::texts::fromCharacters(characters.substr(0, 1));
  return engine::texts::upper(first) + engine::texts::fromCharacters(characters.substr(1));
}

// --- The window ---

namespace {

constexpr engine::Colour affordable{1, 0.92156863f, 0.015686275f, 1};
constexpr engine::Colour lit{1, 1, 1, 1}, dimmed{0.65f, 0.65f, 0.65f, 1};

// During a run, includes gems that are still being added to or subtracted from the purse.
int gemsOfPlayer() {
  const auto run = GameManager::Instance;
  return run ? run->curGems + run->GemsMod : Prefs::GetInt(keys::gems);
}

// Counts pending changes too: with 500 in the purse and -200 still to be booked, the player has
// 300 to spend.
int goldOfPlayer() {
  const auto run = GameManager::Instance;
  return run ? run->curMoney + run->moneyMod : Prefs::GetInt(keys::money);
}

void tint(const Ref<engine::Button>& button, engine::Colour colour) {
  if (const auto image = button->get<engine::Image>()) image->colour = colour;
}

}  // namespace

PurchaseManagerData::Offer PurchaseManagerData::offer(WarnType type) const {
  // With the default values BuyGold1 gives -100 gems and +20000 gold, and BuyGems1 gives +100 gems
  // and -20000 gold.
  switch (type) {
    case WarnType::BuyGold1:
      return {-buyGold1_price, buyGold1_result};
    case WarnType::BuyGold2:
      return {-buyGold2_price, buyGold2_result};
    case WarnType::BuyGems1:
      return {buyGems1_result, -buyGems1_price};
    case WarnType::BuyGems2:
      break;
  }
  return {buyGems2_result, -buyGems2_price};
}

int PurchaseManagerData::goldForGem() {
  // Reads the resource rather than Instance, so the price is available without an open window. By
  // default it is 20000 / 100 = 200. The division is between whole numbers and needs a result
  // other than 0.
  const auto& exchange = *engine::resources::find<PurchaseManagerData>("ui/money/exchange");
  return exchange.buyGems1_price / exchange.buyGems1_result;
}

void PurchaseManagerData::created() {
  Instance = this;
  BuyGoldWarning->setActive(false);
  // The upper and lower buttons are linked for navigation only if the row for gems is shown.
  if (!BuyGemsLine->isActive()) return;
  for (int i = 0; i < 2; ++i)
    BuyGoldLine->child(i)->get<engine::Control>()->down =
        BuyGemsLine->child(i)->get<engine::Control>();
}

void PurchaseManagerData::enabled() { refreshOffers(); }

void PurchaseManagerData::refreshOffers() {
  for (std::size_t i = 0; i < buyGoldAndGemsButtons.size(); ++i) {
    const auto [gems, gold] = offer(WarnType(i));
    // The side that is gained passes by itself: for +100 gems the test is whether the purse holds
    // at least -100.
    const bool canPay = gemsOfPlayer() >= -gems && goldOfPlayer() >= -gold;
    const auto& button = buyGoldAndGemsButtons[i];
    button->interactable(canPay);
    engine::Label& price = *button->get<BuyButton>()->Price;
    // The smaller number is the price, so -100 gems and +20000 gold show 100.
    price.text(moneyText(-std::min(gems, gold)));
    price.colour = canPay ? affordable : tooDear;
  }
  // The focus stays untouched while the warning is open or when no gamepad is used.
  if (!KeyBinding::menusUseGamepad() || BuyGoldWarning->isActive()) return;
  const bool returns = prevSelected && prevSelected->object().isActiveInHierarchy();
  engine::selection::set(returns ? &prevSelected->object() : &defaultSelection->object());
}

void PurchaseManagerData::BuyGold_Button(int index) {
  // Remembered before the selection is cleared, so that cancelling can return to this offer.
  if (const auto focused = engine::selection::get()) prevSelected = focused->get<engine::Button>();
  BuyGoldWarning->setActive(true);
  engine::selection::clear();
  currentWarnType = WarnType(index);
  const auto [gems, gold] = offer(currentWarnType);
  const bool buysGold = gold > 0;
  // The texts receive the amount gained first and the price second, both without a sign.
  BuyGoldWarning->getInChildren<engine::Label>()->text(engine::texts::format(
      translate(buysGold ? "UI/Shop/BuyCoinsWarning" : "UI/Shop/BuyGemsWarning"),
      {moneyText(std::max(gems, gold)), moneyText(-std::min(gems, gold)),
       pluralForm(gems, "UI/Words/forGems")}));
  show::menuSound(sfx_warningShow);
}

void PurchaseManagerData::BuyGold_Accept() {
  // While this is false nothing is bought and the warning stays open.
  if (!WindowLayer::wasRead()) return;
  engine::selection::clear();
  // By the time this runs the purse has changed and the warning is closed, so the buttons and the
  // focus can both be updated. Real time makes it work in a paused game.
  later(
      "refresh", 0.1, [this] { refreshOffers(); }, engine::Clock::Real);

  // One of the two is negative, so plain additions both pay and credit: 150 gems and an offer of
  // -100 leave 50.
  const auto [gems, gold] = offer(currentWarnType);
  const auto run = GameManager::Instance;
  if (run) {
    run->AddCrystall(gems, false, true);
    run->AddMoney(gold, false, true, true);  // not shared with the other players
  } else {
    Prefs::SetInt(keys::gems, Prefs::GetInt(keys::gems) + gems);
    Prefs::SetInt(keys::money, Prefs::GetInt(keys::money) + gold);
  }
  if (MoneyGemsPanel::Instance)
    MoneyGemsPanel::Instance->OnUpdate();
  else if (run)
    run->ForceUpdateGoldAndGems();
  BuyGoldWarning->setActive(false);
  show::menuSound(SfxGoldShop);
  if (const auto fortress = BaseManager::Instance) fortress->updatePurse();
}

void PurchaseManagerData::BuyGold_Cancel() {
  BuyGoldWarning->setActive(false);
  engine::selection::set(prevSelected ? &prevSelected->object() : nullptr);
  show::menuSound(sfx_warningCancel);
}

void PurchaseManagerData::Hide() {
  get<QDUI_Controller>()->Hide();
  show::menuSound(sfx_onHide);
}

// WindowLayer handles B and Escape.
void PurchaseManagerData::frame() {
  // The focus is not followed behind the warning, so prevSelected still names the offer that was
  // pressed.
  if (!BuyGoldWarning->isActive()) return followFocus();
  if (KeyBinding::menusUseGamepad() &&
      BuyGoldWarning->get<WindowLayer>()->pressed().Btn_A.triggered())
    BuyGold_Accept();
}

void PurchaseManagerData::followFocus() {
  const auto focused = engine::selection::get();
  if (!KeyBinding::menusUseGamepad() || !focused) return;
  const auto button = focused->get<engine::Button>();
  // Only a new button goes further, so the tints and the scrolling are not started again in every
  // frame.
  if (!button || button == prevSelected) return;
  if (prevSelected) tint(prevSelected, dimmed);
  prevSelected = button;
  tint(prevSelected, lit);

  // The names of rows in the scrolling list end with their position, like "line_3".
  const std::string row = focused->parent() ? focused->parent()->name : "";
  // For "line_3" the text after the underscore gives 3. Without an underscore rfind + 1 wraps to 0
  // and the whole name is tried, and a name that is no number causes no scrolling.
  const auto place = engine::texts::wholeNumber(row.substr(row.rfind('_') + 1));
  if (!place || *place == scrollIndex) return;
  // Two running routines would pull the bar towards different rows.
  stop(tempCoroutine);
  scrollIndex = *place;
  tempCoroutine =
      start(scrollTo(*place, focused->get<engine::RectTransform>()->realSize().y + float(*place)));
}

engine::Routine PurchaseManagerData::scrollTo(int position, float itemSize) {
  const auto list = scrollBar->object().getInParents<engine::ScrollView>();
  const int rows = list->content->object().childCount();
  const float height = list->content->realSize().y;
  // 1 is the top and 0 the bottom. In a list of 10 rows with a height of 1000 and an item size of
  // 100, position 2 gives 0.8, and positions from 7 on go to the bottom.
  const float target =
      position >= rows - 3 ? 0 : std::clamp(1 - itemSize * float(position) / height, 0.f, 1.f);
  // Small differences are ignored, so the list does not twitch at each step of the focus.
  if (std::abs(scrollBar->value() - target) <= 0.05f) co_return;
  const bool up = scrollBar->value() < target;
  // Moves 800 units of content per second whatever the length: at a height of 1600 that is half
  // the bar.
  const float speed = 800 / height;
  for (;;) {
    co_await engine::frameEnd();
    const float next =
        scrollBar->value() + (up ? 1.f : -1.f) * speed * float(engine::time::unscaledDelta());
    if (up ? next >= target : next <= target) break;
    scrollBar->value(next);
  }
  // The loop stops before passing the target, and this sets it exactly.
  scrollBar->value(target);
}
