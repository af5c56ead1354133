#include "game/net/chat.h"

#include "engine/core/colour32.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/camp/people/dialogue_system.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/prefs.h"
#include "game/foundation/profanity.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/input/ui_navigation.h"
#include "game/net/character_net_controller.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rules.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/result/death_screen.h"

COMPONENT(ChatMessageObject, textComponent)
COMPONENT(ChatSystem, UI, messageTemplate, chatMessage_root, inputField, scroll, icon_showChat,
          btn_sendMessage, forcedShow, gamepadScrollSpeed, ChangeChatState)

using engine::Ref;
using engine::texts::translate;
using Prefs = FileBasedPrefs;

namespace {

constexpr int mostOffences = 4;
constexpr double drawn = 0.05;               // seconds until a new line has been laid out
constexpr double toRead = 12, fading = 0.5;  // real seconds
constexpr const char *red = "FF0000FF", *white = "FFFFFFFF";

std::string hex(engine::Colour32 c) {
  return engine::texts::format("{0:X2}{1:X2}{2:X2}{3:X2}",
                               {int(c.r), int(c.g), int(c.b), int(c.a)});
}

std::string colourOf(const LobbyPlayer& player) {
  const auto index = std::size_t(player.playerColor());
  if (const auto rules = LobbyManager::Instance)
    return index < rules->colors.size() ? hex(rules->colors[index]) : white;
  if (!player.NetCharacter) return white;
  return hex(engine::toColour32(player.NetCharacter->networkPlayerColor));
}

std::string orange(const char* term) {
  return "<color=orange><i>" + translate(term) + "</i></color>";
}
std::string warning() { return engine::texts::upper(translate("UI/Words/Warning")); }

// In the lobby, buttons only work if the chat's own window is on top.
const InputDataTriggers& pressesFor(const engine::SceneObject& chat, const InputData& input) {
  const auto window = WindowLayer::innermost();
  const bool isInside = window && window->isDialog && chat.isBelow(window->object());
  return isInside ? window->pressed() : input.WasPressed;
}

Ref<LobbyPlayer> ownPlayer() {
  for (const Ref<LobbyPlayer>& player : LobbyPlayer::all())
    if (player->isOwner()) return player;
  return {};
}

}  // namespace

// --- A line ---

void ChatMessageObject::write(const std::string& text) {
  if (!textComponent) textComponent = get<engine::Label>();
  textComponent->text(text);
  const auto rect = get<engine::RectTransform>();
  engine::layout::rebuild(object().parent()->get<engine::RectTransform>());  // updates the width
  rect->size.y = heightOfLine * float(std::max(textComponent->lineCount(), 1));
}

void ChatMessageObject::UpdateMessage(const std::string& color, const std::string& nickname,
                                      const std::string& message, bool mine) {
  using enum engine::WordFilter::Check;
  if (engine::texts::isBlank(nickname)) return write("");
  std::string name = nickname, text = message;
  bool isRude = false;
  if (ChatSystem::BAD_WORD_FILTER_ENABLED) {
    name = profanityFilter().clean(nickname);
    text = profanityFilter().clean(message);
    isRude = mine && profanityFilter().finds(message, BadWords);
    if (isRude) engine::log::info("BadWordFilter: Bad word detected in message: " + message);
  } else {
    engine::log::info("BadWordFilter is disabled");
  }
  name = engine::plainText(name);
  write("<color=#" + color + ">" + (mine ? "[" + name + "]" : name) + ": </color>" +
        engine::plainText(text));
  if (isRude && ChatSystem::Instance) ChatSystem::Instance->SendMessage_BadWordWarning();
}

void ChatMessageObject::ShowNotice(const std::string& title, const std::string& text) {
  write(std::string("<color=#") + red + ">[" + title + "]: </color>" + text);
}

// --- The panel ---

void ChatSystem::created() {
  Instance = this;
  display::show(UI, forcedShow || net::connected());
  ClearChat();
  if (!s_pendingInputDraft.empty()) inputField->setSilent(s_pendingInputDraft);
  ChangeChatState();
  inputField->onSubmit.add(this, std::function<void(std::string)>(
                                     [this](const std::string&) { SendMessageFunction(); }));
  btn_sendMessage->onClick.add(this, std::function<void()>([this] { SendMessageFunction(); }));
  scroll->onScrolled.add(this, &ChatSystem::keepShown);
}

void ChatSystem::destroyed() {
  if (Instance == this) Instance = nullptr;
  if (inputField && !inputField->text().empty()) s_pendingInputDraft = inputField->text();
}

bool ChatSystem::IsFocused() {
  return Instance && display::isShown(Instance->UI) && Instance->_chatIsShowed &&
         Instance->_wasFocused;
}

void ChatSystem::ChangeChatState() {
  const bool hasFaded = scroll->get<engine::CanvasGroup>()->alpha == 0;
  if (_chatIsShowed && hasFaded && !_messagesList.empty()) return keepShown({});
  _chatIsShowed = !_chatIsShowed;
  icon_showChat->localScale({1, _chatIsShowed ? 1.f : -1.f});
  display::show(scroll, _chatIsShowed);
  display::show(inputField, _chatIsShowed);
  display::show(btn_sendMessage, _chatIsShowed);
  keepShown({});
  scrollSoon();
}

void ChatSystem::OnSelectInputField(bool edit) {
  const auto hero = soleHero();
  const auto entity = hero ? hero->get<CharacterNetController>() : nullptr;
  constexpr int playing = 0, chatting = 7;
  if (entity) entity->ChangeGameState(edit ? chatting : playing);
}

void ChatSystem::SetBadWordFilterEnabled(bool enabled) {
  BAD_WORD_FILTER_ENABLED = enabled;
  engine::log::info(std::string("BadWordFilter ") + (enabled ? "enabled" : "disabled"));
}

void ChatSystem::scrollSoon() {
  later("ScrollbarBottom", drawn, [this] { ScrollbarBottom(); });
}

void ChatSystem::ScrollbarBottom() { scroll->value({0, 0}); }

void ChatSystem::ClearChat() {
  inputField->setSilent("");
  for (const Ref<ChatMessageObject>& line : _messagesList) engine::destroy(Ref(&line->object()));
  _messagesList.clear();
  _curMessageIndex = 0;
}

void ChatSystem::ClearChatAndDraft() {
  s_pendingInputDraft.clear();
  if (Instance) Instance->ClearChat();
}

// --- Talking ---

void ChatSystem::SendMessageFunction() {
  if (!_chatIsShowed || engine::texts::isBlank(inputField->text())) return;
  if (const auto hero = soleHero()) engine::log::info("I'm " + hero->object().name);
  SendMessageFunction(ownPlayer(), inputField->text(), true);
  inputField->setSilent("");
  s_pendingInputDraft.clear();
  OnSelectInputField(false);
  scrollSoon();
}

void ChatSystem::SendMessageFunction(const Ref<LobbyPlayer>& sender, const std::string& message,
                                     bool sendToNetwork) {
  if (Instance) Instance->show(sender, message, sendToNetwork);
}

void ChatSystem::show(const Ref<LobbyPlayer>& sender, const std::string& message,
                      bool sendToNetwork) {
  const bool isOwn = sendToNetwork || (sender && sender->isOwner());
  engine::log::info(std::string("try send from owner: ") + (isOwn ? "True" : "False"));
  if (isOwn && Prefs::GetInt(keys::badWordsCounter, 0) > mostOffences)
    return GetNextMessage().ShowNotice(warning(), orange("Network/UI/ChatBlocked"));
  if (!net::connected()) return showError("Network/Debug/ChatErrorConnect");
  if (!sender || !sender->isAttached()) {
    if (isOwn) return showError("Network/Debug/ChatErrorNetwork");
    return GetNextMessage().UpdateMessage(white, "???", message, false);
  }
  GetNextMessage().UpdateMessage(colourOf(*sender), sender->state().Nickname(), message, isOwn);
  if (sendToNetwork) sender->SendMessageToChat(message);
  scrollSoon();
}

void ChatSystem::showError(const char* term) {
  GetNextMessage().ShowNotice(translate("Network/Debug/warnWindow_error"), orange(term));
}

void ChatSystem::SendMessage_BadWordWarning() {
  GetNextMessage().ShowNotice(warning(), orange("Network/UI/ChatBadWords"));
  Prefs::Increment(keys::badWordsCounter);
  scrollSoon();
}

// Reuses the oldest line if there are too many.
ChatMessageObject& ChatSystem::GetNextMessage() {
  readUntil_ = engine::time::unscaledNow() + toRead;
  if (++_curMessageIndex > _maxMessages) {
    std::ranges::rotate(_messagesList, _messagesList.begin() + 1);
    _messagesList.back()->object().siblingIndex(_maxMessages);
    return *_messagesList.back();
  }
  const auto row = engine::spawn(messageTemplate, {}, chatMessage_root);
  _messagesList.push_back(row->get<ChatMessageObject>());
  return *_messagesList.back();
}

// --- Every frame ---

// Escape and B end editing by themselves.
void ChatSystem::frame() {
  const bool isFocused = inputField->isEditing();
  if (isFocused != _wasFocused) {
    OnSelectInputField(isFocused);
    // Otherwise, the next press of A would start editing again. With a keyboard, Enter may.
    if (isFocused)
      _typesByGamepad = KeyBinding::menusUseGamepad();
    else if (_typesByGamepad && engine::selection::get() == &inputField->object())
      engine::selection::clear();
  }
  _wasFocused = isFocused;
  showLines();
  if (readsGamepad())
    readGamepad(KeyBinding::Instance->InputData());
  else
    CancelRsTapPending();
}

void ChatSystem::keepShown(engine::Vec2) {
  if (!_messagesList.empty()) readUntil_ = engine::time::unscaledNow() + toRead;
}

void ChatSystem::showLines() {
  const double now = engine::time::unscaledNow();
  if (forcedShow || _wasFocused) readUntil_ = std::max(readUntil_, now + fading);
  const auto lines = scroll->get<engine::CanvasGroup>();
  lines->alpha = float(std::clamp((readUntil_ - now) / fading, 0., 1.));
  lines->blocksPointer = lines->alpha > 0;
}

bool ChatSystem::readsGamepad() const {
  if (!KeyBinding::menusUseGamepad() || !display::isShown(UI) || !net::connected() ||
      KeyBinding::isSplitScreen() || PassiveSkillsUI::isActive() || DialogueSystem::isOpen() ||
      inputField->isEditing())
    return false;
  const auto run = GameManager::Instance;
  return !run ||
         (!DeathScreenNew::isOpen() && (NetworkConnectManager::IsShowed() ||
                                        run->screenState == GameManager::ScreenStates::GAME));
}

// In a run, the right stick alone targets monsters. In the lobby, the triggers also choose the
// start floor, so using them here must cancel that.
void ChatSystem::readGamepad(const InputData& input) {
  const auto claimTriggers = [] {
    if (const auto lobby = NetworkConnectManager::Instance)
      lobby->CancelPendingStartFloorTriggers();
  };
  const InputDataTriggers& pressed = pressesFor(object(), input);
  const bool isPressed = pressed.Btn_RS.triggered(), isInRun = bool(GameManager::Instance);
  // In a run, R2 is for attacks while the stick is used to aim.
  const bool isHeld = isInRun ? input.RT_pressed : input.R2_pressed;
  if (isHeld && isPressed) {
    CancelRsTapPending();
    if (!_chatIsShowed) return;
    claimTriggers();
    return isInRun && engine::texts::isBlank(inputField->text()) ? openKeyboard()
                                                                 : SendMessageFunction();
  }
  if (isPressed && _chatIsShowed && !isInRun) {
    _rsTapPending = true;
    _rsTapDownTime = engine::time::unscaledNow();
    _rsTapStickMoved = false;
  }
  if (_rsTapPending) readTap(input);
  if (!isHeld) return;
  if (pressed.Btn_LS.triggered()) {
    claimTriggers();
    return ChangeChatState();
  }
  const auto run = GameManager::Instance;
  const bool isMapShown =
      run && run->rightBar && run->rightBar->cur_state == UI_RightTopBar::States::minimap;
  if (!_chatIsShowed || isMapShown || !input.RStickActive) return;
  claimTriggers();
  const float way = input.rotateDirection.y * gamepadScrollSpeed * engine::time::unscaledDelta();
  scroll->value({0, std::clamp(scroll->value().y + way, 0.f, 1.f)});
}

// A short press without moving the stick opens the keyboard.
void ChatSystem::readTap(const InputData& input) {
  constexpr float resting = 0.01f;  // squared length
  if (input.R2_pressed) return CancelRsTapPending();
  if (input.RStickActive || input.rotateDirection.squaredLength() > resting)
    _rsTapStickMoved = true;
  if (engine::time::unscaledNow() - _rsTapDownTime >= RsTapMaxDuration) return CancelRsTapPending();
  if (input.RS_pressed) return;
  CancelRsTapPending();
  if (_rsTapStickMoved) return;
  if (const auto lobby = NetworkConnectManager::Instance) lobby->CancelPendingStartFloorTriggers();
  openKeyboard();
}

void ChatSystem::openKeyboard() {
  constexpr int usualLimit = 140;
  if (!_chatIsShowed) return;
  const int limit = inputField->limit;
  const bool isOpen = GamepadOverlayKeyboard::TryOpen({limit < 1 ? usualLimit : limit, inputField});
  OnSelectInputField(isOpen);
}
