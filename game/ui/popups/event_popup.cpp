/*
 * Shows announcements one at a time. Show appends to a queue and starts the routine showAll only
 * if the queue was empty; showAll then hands the front entry to showNews, which fills the popup
 * and triggers its animation, and waits until the animation is over.
 */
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
  news_.push_back({icon, title, description, type});
  if (news_.size() == 1) start(showAll());
}

void Popup_NewUnlocked::disabled() { news_.clear(); }

engine::Routine Popup_NewUnlocked::showAll() {
  const auto motion = get<engine::Animator>();
  const std::string hidden = motion->state();
  // The entry is erased only after it was shown. While it is on screen, Show therefore finds a
  // queue that isn't empty and doesn't start a second routine.
  for (; !news_.empty(); news_.erase(news_.begin())) {
    showNews(news_.front());
    // First waits for the animator to leave its resting state; the second wait alone could end
    // before the animation began.
    co_await engine::until([&] { return motion->state() != hidden; });
    co_await engine::until([&] { return motion->state() == hidden; });
  }
}

void Popup_NewUnlocked::showNews(const News& news) {
  const struct {
    engine::Colour32 colour;
    // Indexed by the number of the type, so the rows must keep the order of Types: CraftSecretItem
    // = 4 is the fifth row.
    engine::Ref<engine::Sound> sound;
  } kinds[] = {{Color_Craft, SFX_Craft},
               {Color_Recipe, SFX_Mod},
               {Color_Mod, SFX_Mod},
               {Color_Location, SFX_Location},
               {Color_CraftSecretItem, SFX_Craft},
               {Color_PetSkill, SFX_PetSkill}};
  const auto& kind = kinds[std::size_t(news.type)];
  img_icon->picture = news.icon;
  text_title->text(news.title);
  text_description->text(news.description);
  img_body->colour = kind.colour;
  if (SFXController::Instance) SFXController::Instance->PlaySFX_Override(kind.sound);
  get<engine::Animator>()->trigger("ShowLong");
}
