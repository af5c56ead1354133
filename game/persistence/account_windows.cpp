// BackendLogin: windows for signing in, questions and progress.
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/profanity.h"
#include "game/foundation/replace_text.h"
#include "game/input/key_binding.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/persistence/account_answer.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/text_helpers.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/settings/settings_manager.h"

using engine::texts::translate, engine::texts::upper;

namespace {

// Windows wait, because a run would go on behind them, and a change of scene would take them along.
bool isBusy() {
  const auto settings = SettingsManager::Instance;
  const bool reads = settings && display::isShown(settings->SettingsGO);
  return Fading::isLeaving() || (GameManager::Instance && !reads);
}

}  // namespace

// --- Questions and messages ---

void BackendLogin::ShowWarning(WarningTypes type, const std::string& text,
                               const std::string& buttonText) {
  stop(message_);
  if (type != WarningTypes::_CLOSE && isBusy()) {
    message_ = start(showWarningWhenFree(type, text, buttonText));
    return;
  }
  WarningType = type;
  if (type == WarningTypes::_CLOSE) {
    WarningGo->setActive(false);
    return showResetButton();
  }
  if (!showDebug && type != WarningTypes::CreateAccount) return;
  const bool asksName = type == WarningTypes::CreateAccount;
  const auto say = [&](const char* otherText, const char* otherCaption) {
    WarningMessage->text(text.empty() ? translate(otherText) : text);
    WarningButtonText->text(buttonText.empty() ? upper(translate(otherCaption)) : buttonText);
  };
  if (asksName)
    say("Settings/Backend/UserNotFound", "UI/Login/Join");
  else
    say(type == WarningTypes::ResetPassword ? "Settings/Backend/NoLetters"
                                            : "Settings/Backend/UnknownError",
        "UI/Warning/Close");

  display::show(login_fieldPlayerName, asksName);
  login_fieldPlayerName->setSilent("");
  WarningConfirmBtn->interactable(true);
  if (asksName) InputField_OnChangeNickname_BeforeRegistr();
  display::open(WarningGo);
  showResetButton();
  if (asksName)
    awaitText(*login_fieldPlayerName);
  else
    engine::selection::set(&WarningConfirmBtn->object());
}

engine::Routine BackendLogin::showWarningWhenFree(WarningTypes type, std::string text,
                                                  std::string buttonText) {
  while (isBusy()) co_await engine::realSeconds(0.1);
  ShowWarning(type, text, buttonText);
}

void BackendLogin::InputField_OnChangeNickname_BeforeRegistr() {
  constexpr int shortestName = 4, longestName = 19;
  const int length = engine::texts::length(login_fieldPlayerName->text());
  if (WarningType == WarningTypes::CreateAccount)
    WarningConfirmBtn->interactable(length >= shortestName && length <= longestName);
}

void BackendLogin::WarningConfirm() {
  if (!WindowLayer::wasRead()) return;
  const WarningTypes type = WarningType;
  if (type == WarningTypes::CreateAccount) return confirmName();
  ShowErrorMessage("");
  HideWarning();
  if (type == WarningTypes::Loading) restore(GameData, GameDataBestiaryRewards);
  if (type == WarningTypes::UnlinkAccount) signOut();
}

void BackendLogin::confirmName() {
  const std::string name = login_fieldPlayerName->text();
  const engine::WordFilter& filter = profanityFilter();
  if (filter.finds(name)) {
    const bool shouts = filter.finds(name, engine::WordFilter::Check::Capitals);
    return ShowWarning(WarningTypes::CreateAccount,
                       translate("Network/Debug/warnWindow_error") + "\n\n<color=RED>" +
                           replaceAll(translate(shouts ? "Settings/Warning/TextCaps"
                                                       : "Settings/Warning/AccountNameBad"),
                                      "{[TEXT]}", translate("UI/Words/Name")) +
                           "</color>");
  }
  ShowErrorMessage("");
  HideWarning();
  RegisterNewUser_Email();
}

void BackendLogin::HideWarning() {
  display::close(WarningGo);
  showResetButton();
}

// --- The sign-in window ---

void BackendLogin::Hide() {
  display::close(SignInGO);
  showResetButton();
}

void BackendLogin::showResetButton() {
  const bool isAsked = WarningGo->get<WindowLayer>()->isInnermost();  // not while it fades out
  display::show(Btn_ResetPassword, display::isShown(SignInGO) && !isAsked);
}

void BackendLogin::ShowErrorMessage(const std::string& value) {
  display::write(ErrorMessage, value);
}

// A gamepad confirms with Y, because A selects the text field.
void BackendLogin::frame() {
  const auto layer = WarningGo->get<WindowLayer>();
  if (layer->isInnermost() && layer->pressed().Btn_Y.triggered() &&
      WarningConfirmBtn->interactable())
    WarningConfirm();
}

// --- What goes on ---

void BackendLogin::ShowDebug(const std::string& value) {
  if (const auto lobby = NetworkConnectManager::Instance) lobby->ShowProgressText(value);
  stop(tempDebug_);
  if (value.empty())
    display::close(DebugWindow);
  else if (showDebug && !isBusy()) {
    display::open(DebugWindow);
    tempDebug_ = start(animateDots(value));
  }
}

engine::Routine BackendLogin::animateDots(std::string value) {
  constexpr int lengths[] = {3, 4, 2};
  for (std::size_t i = 0;; ++i) {
    DebugMessage->text(value + std::string(std::size_t(lengths[i % 3]), '.'));
    co_await engine::realSeconds(0.4);
  }
}
