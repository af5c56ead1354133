// BaseManager: windows, and leaving the fortress.
#include <algorithm>

#include "engine/animation/tween.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/platform/browser.h"
#include "engine/platform/game_services.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/store.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/bestiary_ui.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/persistence/backend_login.h"
#include "game/persistence/grants.h"
#include "game/persistence/snapshot_keys.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/pages/bestiary_list.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::texts::translate, engine::texts::upper;
using Prefs = FileBasedPrefs;

// --- Settings ---

void BaseManager::ShowSettings(bool show) {
  // Calls made while the fortress is still being set up stay silent.
  if (initialized) show::menuSound(UI_effect);
  deleteProgress->object().setActive(show);
  SettingsManager::Instance->ShowSettings(show);
}

// Shows the question that belongs to resetState, or closes it. Closing goes back to the first
// step, so a player who cancels at the second question has to pass both again.
void BaseManager::ButResetWarning(bool show) {
  if (!show) {
    resetState = ResetAllStates::warning_1;
    return warningPopup->Hide();
  }
  const bool isLast = resetState == ResetAllStates::warning_2;
  const auto red = [](const char* term) { return engine::coloured("red", upper(translate(term))); };
  const std::string question =
      isLast ? red("UI/Warning/ResetAllText_2") + "\n\n" + red("UI/Warning/ResetAllText_3")
             : translate("UI/Warning/ResetAllText");
  warningPopup->ShowWarning(
      question, translate("UI/Warning/Cancel"), translate("UI/Warning/Confirm"),
      [this] { ButResetWarning(false); }, [this] { ButResetAll(); }, isLast, isLast);
}

// Runs on each confirmation. The first one only moves to warning_2 and shows the red question; the
// second one deletes the progress.
void BaseManager::ButResetAll() {
  if (resetState == ResetAllStates::warning_1) {
    resetState = ResetAllStates::warning_2;
    return ButResetWarning(true);
  }
  // The player's own maps are kept, and with them the keys that refer to the newest one. So are the
  // key bindings, and gifts that no hero has received yet, as the account will not send them again.
  constexpr const char* kept[] = {keys::editor_lastOpenedMapPath,
                                  keys::editor_mapIsSaved,
                                  keys::editor_unwrittenMap,
                                  keys::mapAutosavingIndex,
                                  keys::Bindings,
                                  keys::bindingsWereReset,
                                  keys::specialHasKey};
  // Everything not listed is deleted, so a new key that must survive a reset has to be added to
  // kept.
  for (const std::string& key : engine::store::keys())
    if (!std::ranges::count(kept, key) && !ItemsGrantStorage::holds(key)) Prefs::DeleteKey(key);
  Prefs::ManualySave();
  // Has to follow the deletion, which would remove this value as well. It stores an explicit 0
  // instead of leaving the setting absent.
  Prefs::SetInt(keys::set_autosaveCloud, 0);
  Fading::LoadScene("mainMenu", true, false, true);
}

// --- Leaving the game ---

void BaseManager::ButtonShowExitWarning() {
  warningPopup->ShowWarning(
      translate("UI/Fortress/Quit"), translate("UI/Warning/Cancel"), translate("UI/Warning/Exit"),
      {}, [this] { ExitButton(); }, true, false);
}

void BaseManager::ExitButton() {
  // The fade takes several frames, and a second press during it must not start another
  // quitSlowly().
  if (std::exchange(exitStarted, true)) return;
  show::menuSound(UI_effect);
  engine::log::info("EXIT");
  start(quitSlowly());
}

engine::Routine BaseManager::quitSlowly() {
  const auto curtain = Fading::Instance->fadeImage;
  curtain->object().setActive(true);
  curtain->setEnabled(true);
  // Darkness grows by 4 per second, so the fade lasts about 0.24 seconds: at 60 frames per second
  // each step is 0.067 and the loop draws 15 frames. Unscaled time keeps it going even if game
  // time is stopped.
  for (float dark = 0; dark < 0.95f; dark += 4 * engine::time::unscaledDelta()) {
    curtain->colour = {0, 0, 0, dark};
    co_await engine::nextFrame();
  }
  co_await engine::frameEnd();
  // The preferences are written once the curtain is drawn, and before quit(), after which nothing
  // more could be stored.
  Prefs::ManualySave();
  co_await engine::frameEnd();
  co_await engine::frameEnd();
  engine::Game::current()->quit();
}

// --- On to the heroes ---

void BaseManager::ButNext() {
  // Disabled before anything else, so that a second press cannot start leave() twice.
  btn_next->interactable(false);
  show::menuSound(sfx_nextCharacters);
  CalculateGuildLvl();
  start(leave());
}

// Progress is first saved to the cloud, if enabled, but only for a limited time.
engine::Routine BaseManager::leave() {
  constexpr const char* heroes = "characters";
  // If nothing needs saving, or synchronising is not switched on, the scene changes at once and
  // neither autosave below is tried.
  if (!needSaving || Prefs::GetInt(keys::set_CloudSync, 0) != 1) {
    Fading::LoadScene(heroes, false, false, true);
    co_return;
  }
  const auto account = BackendLogin::Instance;
  // Cleared before the new save starts. A success left over from an earlier save would end the
  // wait below at once.
  if (account) account->savingSucces = false;
  co_await Fading::Instance->FadeToBlack_Simple(1);
  if (Prefs::GetInt(keys::set_autosaveLocal, 1) == 1) {
    engine::log::info("AUTOSAVE : TRY LOCAL");
    Autosave_Local();
  }
  if (BackendLogin::IsCloudAutosaveEnabled()) {
    engine::log::info("AUTOSAVE : TRY CLOUD");
    Autosave_Cloud();
  }
  const bool isOnItsWay =
      account && account->login_success && BackendLogin::IsCloudAutosaveEnabled();
  // Waits for at most 41 pauses of 0.05 seconds, about 2 seconds. It ends sooner if the account
  // reports success or if needSaving is cleared, as saveToAccount() does for a low guild level.
  // Without a signed-in account there is no wait.
  for (int i = 0; i < 41 && isOnItsWay && needSaving && !account->savingSucces; ++i)
    co_await engine::realSeconds(0.05f);
  engine::log::info("AUTOSAVE : Try Load Next Scene");
  Prefs::SetString(keys::loc, heroes);
  engine::scenes::load(heroes);
}

// --- Pages on the web ---

// 0, 1: social networks; 2: forum; 3: board; 4, 5: chat in English and in Russian. -1: the social
// network for the player's language.
void BaseManager::ComunityConfirm(int index) {
  if (index == -1) index = Prefs::GetInt(keys::lang) == 1 ? 1 : 0;
  // The negative test comes first, as the cast would turn a negative index into a huge one. An
  // index without a page opens nothing and earns no gift.
  if (index < 0 || std::size_t(index) >= communityPages.size()) return;
  engine::platform::openAddress(communityPages[std::size_t(index)]);
  constexpr int gift = 25, rewarded = -1;
  // The gift is given once, for whichever page is opened first: 100 gems become 125, and the
  // stored -1 keeps them at 125 on later visits.
  if (Prefs::GetInt(snapshot::communityGift) != rewarded) {
    Prefs::SetInt(keys::gems, Prefs::GetInt(keys::gems) + gift);
    Prefs::SetInt(snapshot::communityGift, rewarded);
    UpdateMoneyText();
  }
  show::menuSound(UI_effect);
}

// --- What the platform shows of the player ---

void BaseManager::ShowAchievements() {
  show::menuSound(UI_effect);
  if (Prefs::GetInt(keys::BETAVERSION) == 1) return;
  if (engine::services::isSignedIn()) return engine::services::showAchievements();
  // Signing in answers later, so the page is opened from the callback, and only on success.
  engine::services::signIn([](bool success) {
    if (success) engine::services::showAchievements();
  });
}

void BaseManager::ShowLeadership() {
  show::menuSound(UI_effect);
  if (Prefs::GetInt(keys::BETAVERSION) == 1) return;
  if (!engine::services::isSignedIn()) {
    engine::services::activate();
    engine::services::signIn([](bool) {});
  }
  engine::services::showScores();
}

// --- The message ---

void BaseManager::ShowMessage(const std::string& text, engine::Colour colour) {
  // A message that arrives while another is visible is dropped, not queued. The mark is cleared
  // after the fade in, the pause and the fade out, 0.3 + 2 + 0.5 = 2.8 seconds in all.
  if (std::exchange(isShowMessage, true)) return;
  namespace tween = engine::tween;
  const Ref<engine::SceneObject> place(&tmp_message->object());
  tmp_message->text(text);
  tmp_message->colour = {colour.r, colour.g, colour.b, 0};
  place->setActive(true);
  tween::kill(tmp_message);
  // The swaying started below repeats without end, so the one from the previous message is still
  // running and would pull the label away from its starting height.
  tween::kill(place);
  place->localScale(1);
  const float x = place->localPosition().x;
  place->localPosition({x, 240, 0});
  // The text rises from 240 to 270, then sways between 270 and 280 until the next message stops
  // it.
  tween::moveLocal(place, {x, 270}, 0.5f).onEnd([place, x] {
    tween::moveLocal(place, {x, 280}, 0.7f).loops(-1, true);
  });
  tween::fade(tmp_message, 1, 0.3f).onEnd([this] {
    tween::fade(tmp_message, 0, 0.5f).delay(2).onEnd([this] { isShowMessage = false; });
  });
}

// --- The bestiary ---

// Arrow keys must not lead to controls behind the bestiary.
void BaseManager::ShowBestiary(bool show) {
  using Navigation = engine::Control::Navigation;
  // One helper serves both directions: None takes a control out of arrow-key movement, and
  // Automatic puts it back when the bestiary closes. Empty entries are skipped.
  const auto let = [&](const Ref<engine::Control>& control) {
    if (control) control->navigation = show ? Navigation::None : Navigation::Automatic;
  };
  std::ranges::for_each(buildButtonsDB, let);
  for (const auto& button : {btn_next, btnGold, bestiaryButton->get<engine::Button>()}) let(button);
  if (show) return BestiaryUI::Instance->ShowBestiary();
  BestiaryUI::Instance->HideBestiary();
  // The bestiary may have been open above another window.
  if (!WindowLayer::innermost()) engine::selection::set(bestiaryButton);
  RecalculateBestiaryButton();
  updatePurse();  // the rewards may pay for a building
}

// Shows the number of waiting rewards on the button. At 0, or while the panel or its list does not
// exist, the parent of the text is hidden, so no bare zero is seen.
void BaseManager::RecalculateBestiaryButton() {
  if (!bestiaryButton || !bestiaryButton->isActiveInHierarchy()) return;
  const auto panel = BestiaryUI::Instance;
  const int rewards = panel && panel->listAdapter ? panel->listAdapter->pendingRewards() : 0;
  display::show(bestiaryButtonText->object().parent(), rewards > 0);
  bestiaryButtonText->text(std::to_string(rewards));
}

// --- Gifts ---

void BaseManager::receiveGrants() { start(waitForGrants()); }

// Waits until the player is signed in, so that the message appears here.
engine::Routine BaseManager::waitForGrants() {
  constexpr double patience = 15;
  const auto account = BackendLogin::Instance;
  const double until = engine::time::unscaledNow() + patience;
  // Goes on while the account is not connected yet, or is signed in but has not fetched its gifts.
  // A player who is connected without signing in is not kept waiting, and after 15 seconds the
  // wait ends in any case.
  const auto isAsking = [&] {
    return account && engine::time::unscaledNow() < until &&
           (!account->connected || (account->login_success && !account->itemsGrantedFetchComplete));
  };
  while (isAsking()) co_await engine::nextFrame();
  // The account may disappear during a pause, so it is tested again after each one before it is
  // used.
  if (!account) co_return;
  account->TryProcessItemsGrant(true);
  co_await engine::nextFrame();
  if (account) account->TryQueuePendingItemsGrantNotification();
}
