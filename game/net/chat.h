#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/net/forward.h"

struct InputData;
namespace engine {
class Button;
class Label;
class ScrollView;
class TextInput;
}  // namespace engine

// A line of the chat.
class ChatMessageObject : public engine::Component {
 public:
  static constexpr float heightOfLine = 30;

  engine::Ref<engine::Label> textComponent;  // on the same object

  // Shows a player's message without bad words, but counts this player's. The colour is RRGGBBAA.
  void UpdateMessage(const std::string& color, const std::string& nickname,
                     const std::string& message, bool mine);
  void ShowNotice(const std::string& title, const std::string& text);  // by the game

 private:
  void write(const std::string& text);
};

// The chat between players, in the lobby and in the dungeon.
class ChatSystem : public engine::Component {
 public:
  static constexpr int _maxMessages = 12;
  static constexpr double RsTapMaxDuration = 0.25;

  static inline engine::Ref<ChatSystem> Instance;  // empty if there is no chat
  static inline bool BAD_WORD_FILTER_ENABLED = true;
  static inline std::string s_pendingInputDraft;  // typed, but not sent yet

  engine::Ref<engine::SceneObject> UI, messageTemplate, chatMessage_root;
  engine::Ref<engine::TextInput> inputField;
  engine::Ref<engine::ScrollView> scroll;
  engine::Ref<engine::SceneObject> icon_showChat;
  engine::Ref<engine::Button> btn_sendMessage;
  bool forcedShow = false;  // also shown offline
  float gamepadScrollSpeed = 1.5f;

  static bool IsFocused();  // whether the player is typing
  void SendMessageFunction();
  // Shows a line, and sends it if requested.
  static void SendMessageFunction(const engine::Ref<LobbyPlayer>& sender,
                                  const std::string& message, bool sendToNetwork);
  void SendMessage_BadWordWarning();
  void ClearChat();
  static void ClearChatAndDraft();
  void ChangeChatState();  // opens or closes the list
  void OnSelectInputField(bool edit);
  static void SetBadWordFilterEnabled(bool enabled);
  void CancelRsTapPending() { _rsTapPending = false; }
  void ScrollbarBottom();

  void created() override;
  void destroyed() override;
  void frame() override;

 private:
  void show(const engine::Ref<LobbyPlayer>& sender, const std::string& message, bool sendToNetwork);
  void showError(const char* term);
  ChatMessageObject& GetNextMessage();
  void scrollSoon();
  void showLines();
  void keepShown(engine::Vec2 place);
  bool readsGamepad() const;
  void readGamepad(const InputData& input);
  void readTap(const InputData& input);
  void openKeyboard();

  std::vector<engine::Ref<ChatMessageObject>> _messagesList;
  int _curMessageIndex = 0;  // since the chat was last cleared
  bool _chatIsShowed = false, _wasFocused = false;
  double readUntil_ = 0;         // real time when the lines are hidden in a run
  bool _typesByGamepad = false;  // typing was started with a gamepad
  bool _rsTapPending = false;    // the right stick has been pressed, maybe only briefly
  double _rsTapDownTime = 0;     // real time
  bool _rsTapStickMoved = false;
};
