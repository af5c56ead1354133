#include "game/ui/popups/event_popup.h"

#include "engine/animation/animator.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text/label.h"
#include "game/foundation/sfx.h"

COMPONENT(Popup_NewUnlocked, text_title, text_description, img_icon, img_header, img_body,
          Color_Craft, Color_CraftSecretItem, Color_Recipe, Color_Mod, Color_Location,
          Color_PetSkill, SFX_Craft, SFX_Mod, SFX_Location, SFX_PetSkill)

void Popup_NewUnlocked::Show(engine::Ref<engine::Picture> icon, const std::string& title,
                             const std::string& description, Types type) {
  const struct {
    engine::Colour32 colour;
    engine::Ref<engine::Sound> sound;
  } kinds[] = {{Color_Craft, SFX_Craft},
               {Color_Recipe, SFX_Mod},
               {Color_Mod, SFX_Mod},
               {Color_Location, SFX_Location},
               {Color_CraftSecretItem, SFX_Craft},
               {Color_PetSkill, SFX_PetSkill}};
  const auto& kind = kinds[std::size_t(type)];
  img_icon->picture = icon;
  text_title->text(title);
  text_description->text(description);
  img_body->colour = kind.colour;
  if (SFXController::Instance) SFXController::Instance->PlaySFX_Override(kind.sound);
  get<engine::Animator>()->trigger("ShowLong");
}
