#include "game/camp/fortress/base_screen_unlock.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(BaseScreenUnlock, img_preview, img_preview_2, UI, txt_title, txt_description, particles,
          sfx_onShow, sfx_onHide, ShowTest, Hide)

void BaseScreenUnlock::created() {}
void BaseScreenUnlock::Show(engine::Ref<engine::Picture> graphics, const std::string& title,
                            const std::string& description, engine::Ref<engine::Picture> second) {
  UNBUILT();
}
void BaseScreenUnlock::ShowDefaultImages(const std::string& title, const std::string& description) {
  UNBUILT();
}
void BaseScreenUnlock::ShowTest() { UNBUILT(); }
void BaseScreenUnlock::Hide() { UNBUILT(); }
