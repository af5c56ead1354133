#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/net/forward.h"

namespace engine {
class Label;
class ScrollView;
class TextInput;
}  // namespace engine

// A line of the chat.
class ChatMessageObject : public engine::Component {
 public:
  engine::Ref<engine::Label> textComponent;  // its own one

  // The colour as RRGGBBAA. Nothing stands there without a name.
  void UpdateMessage(const std::string& color, const std::string& nickname,
                     const std::string& message, bool mine);
};

// Where players who play together talk, in the room and in the dungeon.
class ChatSystem : public engine::Component {
 public:
  static engine::Ref<ChatSystem> Instance;  // none: there is no chat here

  engine::Ref<engine::SceneObject> UI, messageTemplate, chatMessage_root;
  engine::Ref<engine::TextInput> inputField;
  engine::Ref<engine::ScrollView> scroll;
  engine::Ref<engine::SceneObject> icon_showChat;
  engine::Ref<engine::SceneObject> btn_sendMessage;
  bool forcedShow = false;  // offline too

  static bool IsFocused();  // the player is typing
  void SendMessageFunction();
  // Shows a line, and sends it when it is this player's.
  static void SendMessageFunction(const engine::Ref<LobbyPlayer>& sender,
                                  const std::string& message, bool sendToNetwork);
};
