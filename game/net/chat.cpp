#include "game/net/chat.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(ChatMessageObject, textComponent)
COMPONENT(ChatSystem, UI, messageTemplate, chatMessage_root, inputField, scroll, icon_showChat,
          btn_sendMessage, forcedShow)

engine::Ref<ChatSystem> ChatSystem::Instance;

bool ChatSystem::IsFocused() { return UNBUILT(); }
void ChatSystem::SendMessageFunction() { UNBUILT(); }
void ChatSystem::SendMessageFunction(const engine::Ref<LobbyPlayer>&, const std::string&, bool) {
  UNBUILT();
}

void ChatMessageObject::UpdateMessage(const std::string&, const std::string&, const std::string&,
                                      bool) {
  UNBUILT();
}
