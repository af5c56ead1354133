// NetworkConnectManager: messages and questions to the player.
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/prefs.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"

using engine::texts::translate, engine::texts::upper;

namespace {

constexpr std::size_t mostLogs = 22;

std::string flagLine(const char* name, bool value) {
  return std::string(value ? "<color=Green>" : "<color=Red>") + name + ": " +
         (value ? "True" : "False") + "</color>\n";
}

}  // namespace

// --- Progress ---

void NetworkConnectManager::ShowProgressText(const std::string& value, bool) {
  // A text that arrives while the lobby is inactive is dropped, not kept for later.
  if (!object().isActiveInHierarchy()) return;
  // The old animation ends first; otherwise two routines would write their texts to the same label
  // in turn.
  stop(dots_);
  display::show(progressGo, useDebug && !value.empty());
  // Each new text hides the cancel control again, and its new animation starts the wait from the
  // beginning.
  display::show(progressDisconnect, false);
  if (useDebug && display::isShown(progressGo)) dots_ = start(animateDots(value));
}

// Takes the text by value, because the routine goes on after its caller has returned. The loop has
// no end of its own; ShowProgressText stops it through dots_.
engine::Routine NetworkConnectManager::animateDots(std::string value) {
  constexpr int fewest = 2, most = 4;
  constexpr int stepsUntilCancel = 38;  // 11.4 seconds
  // The dots start at 3 and then go 4, 2, 3, 4, 2 and so on.
  for (int step = 1, count = 3;; ++step, count = count == most ? fewest : count + 1) {
    display::write(progressText, value + std::string(std::size_t(count), '.'));
    // Measured in real time, so the dots also move while the game's time stands still.
    co_await engine::realSeconds(0.3);
    if (step >= stepsUntilCancel) display::show(progressDisconnect, true);
  }
}

// --- Warnings ---

void NetworkConnectManager::ShowWarning(const std::string& value, WarningTypes warnType) {
  // The first warning wins: others that arrive while it is open are dropped, not queued.
  if (!useDebug || display::isShown(warningGo) || value.empty()) return;
  const bool leaves =
      warnType == WarningTypes::LeftRoom || warnType == WarningTypes::LeftRoomIfMaster;
  display::write(warningText, value);
  display::write(warningCaption, upper(translate(leaves ? "UI/Warning/Exit"
                                                 : warnType == WarningTypes::HelloMultiplayer
                                                     ? "UI/Warning/Continue"
                                                     : "UI/Warning/Close")));
  display::show(warningSecondClose, leaves);
  // WarningConfirm decides by this type what the button does, so it is set before the window
  // opens.
  currentWarnType = warnType;
  display::open(warningGo);
}

void NetworkConnectManager::WarningConfirm() {
  engine::log::info("WarningConfirm: " + std::string(engine::enumName(currentWarnType)));
  // This notice has no effect on the network, so it leaves before the progress text is cleared.
  if (currentWarnType == WarningTypes::NotAvailableInPublicBeta) return display::close(warningGo);
  ShowProgressText("");
  const bool hasRoom = net::isHost() && net::session();  // its guests want to stay
  // The greeting is only marked as seen. For other types, a connected player without a room of his
  // own goes back to being a client, an unconnected one starts the network as a client, and a host
  // with a session just closes the window.
  if (currentWarnType == WarningTypes::HelloMultiplayer)
    FileBasedPrefs::SetInt(keys::HelloMultiplayerBeta, 1);
  else if (net::connected() && !hasRoom)
    leaveFor(AfterDisconnectProcess::ConnectAsClient);
  else if (!hasRoom)
    StartNetwork(false);
  display::close(warningGo);
}

// --- Questions ---

void NetworkConnectManager::ShowAskWindow(const std::string& warningText,
                                          const std::string& cancelText,
                                          const std::string& confirmText, AskDelegate onConfirm,
                                          AskDelegate onCancel) {
  const auto caption = [](const std::string& text, const char* usual) {
    return upper(text.empty() ? translate(usual) : text);
  };
  display::write(askText, warningText);
  display::write(askCancelCaption, caption(cancelText, "UI/Warning/Cancel"));
  display::write(askConfirmCaption, caption(confirmText, "UI/Warning/Confirm"));
  // A new question replaces the actions of the previous one, so only the latest pair can run.
  askOnConfirm = std::move(onConfirm);
  askOnCancel = std::move(onCancel);
  display::open(askGo);
}

// The action may open the next question, so this one is closed first.
void NetworkConnectManager::AskWindow_OnConfirm() {
  // Confirming has no effect until the window layer reports the question as read; cancelling has
  // no such condition.
  if (!WindowLayer::wasRead()) return;
  CloseAskWindow();
  // Works on a copy, because the action may call ShowAskWindow, which would replace askOnConfirm
  // while it is still running. An empty action is skipped.
  if (const AskDelegate action = askOnConfirm) action();
}

void NetworkConnectManager::AskWindow_OnCancel() {
  CloseAskWindow();
  if (const AskDelegate action = askOnCancel) action();
}

void NetworkConnectManager::CloseAskWindow() { display::close(askGo); }

// --- For developers ---

void NetworkConnectManager::AddLog(const std::string& text) {
  const engine::Date now = engine::Date::local();
  // New lines go to the front, so cutting the list to 22 below removes the oldest.
  logs.insert(logs.begin(), "> [" + std::to_string(now.minute()) + ":" +
                                std::to_string(now.second()) + "] " + text);
  if (logs.size() > mostLogs) logs.resize(mostLogs);
}

void NetworkConnectManager::UpdateNetworkStateText() {
  for (const auto& control : {debugDeleteCB, debugDeleteBP, debugShutdown})
    display::show(control, false);
  std::string text;
  // The text is only empty for the first line, so just the newest entry becomes orange.
  for (const std::string& line : logs)
    text += text.empty() ? "<color=Orange>" + line + "\n</color>" : line + "\n";
  display::write(logText, text);
  display::write(stateText, "<color=Yellow>- - - - - - </color>\n" +
                                flagLine("Running", net::isRunning()) +
                                flagLine("Connected", net::connected()));
}

// All three end the session, because the network has no other objects to delete.
void NetworkConnectManager::DebugBtn_DeleteCB() { net::leaveNow(); }
void NetworkConnectManager::DebugBtn_DeleteBP() { net::leaveNow(); }
void NetworkConnectManager::DebugBtn_Shutdown() { net::leaveNow(); }
// Empties the list only; the text on screen changes with the next UpdateNetworkStateText.
void NetworkConnectManager::DebugBtn_ClearLogs() { logs.clear(); }
// Works as a switch: a second press shows the log again.
void NetworkConnectManager::DebugBtn_DisableLogs() {
  display::show(logGo, !display::isShown(logGo));
}
