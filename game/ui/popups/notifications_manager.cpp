#include "game/ui/popups/notifications_manager.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(NotificationsManager)

engine::Ref<NotificationsManager> NotificationsManager::Instance;

void NotificationsManager::ShowMessage(PenMessages messageType, const std::string& value,
                                       engine::Colour color, engine::Ref<engine::Sound> customSFX,
                                       float duration) {
  UNBUILT();
}
