#include "game/ui/popups/event_popup.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(Popup_NewUnlocked, text_title, text_description, img_icon, img_header, img_body,
          Color_Craft, Color_CraftSecretItem, Color_Recipe, Color_Mod, Color_Location,
          Color_PetSkill, SFX_Craft, SFX_Mod, SFX_Location, SFX_PetSkill)

void Popup_NewUnlocked::Show(engine::Ref<engine::Picture> icon, const std::string& title,
                             const std::string& description, Types type) {
  UNBUILT();
}
