#include "game/ui/result/killer_portrait.h"

#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/traps/trap.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/mob.h"

COMPONENT(KillerPortrait)

using engine::as;
using engine::Ref;

void KillerPortrait::record(Character& fallen) {
  const auto earlier = fallen.get<KillerPortrait>();
  KillerPortrait& now = earlier ? *earlier : fallen.object().add<KillerPortrait>();
  now.name = fallen.DamageSourceStringNormalized();
  now.level = fallen.DamageSourceLvl();
  engine::guarded("the killer's picture", &now, [&] { now.portray(fallen.DamageSource); });
}

void KillerPortrait::portray(const Ref<engine::Object>& killer) {
  kind = Kind::Other;
  picture = {};
  background = {1, 1, 1, 0.5f};
  if (const auto controller = as<Controller>(killer)) {
    portray(*controller->_creature);
  } else if (const auto trap = as<TrapObject>(killer)) {
    picture = trap->TrapIcon;
  } else if (const auto effect = as<IEffect>(killer)) {
    kind = Kind::Effect;
    picture = effect->icon();
    background = {0.72f, 0.22f, 0.52f, 0.5f};
  }
}

void KillerPortrait::portray(Creature& killer) {
  kind = Kind::Creature;
  const auto monster = as<Mob>(Ref(&killer));
  if (killer.icon) {
    picture = killer.icon;
    angle = 0;
    size = 0.7f;
  } else {
    picture = killer.customPreviewSprite;
    if (!picture && monster) picture = killer.heroSprite()->picture;
    angle = static_cast<float>(killer.preview_deadScreen_rot);
    size = killer.preview_deadScreen_size;
  }
  colour = killer._defColor;
  colour.a = 0.4f;
  if (monster)
    background = PlayerInputManager::Instance->mobNameColor.at(
        static_cast<std::size_t>(monster->mobPriority));
}
