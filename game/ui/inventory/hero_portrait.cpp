/*
 * Fills a panel with a hero's class, level, damage and armour, and builds a layered picture by
 * copying the sprites that the hero shows in the scene. It is a snapshot: nothing changes until
 * show is called again.
 */
#include "game/ui/inventory/hero_portrait.h"

#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_values.h"
#include "game/ui/kit/display.h"

COMPONENT(HeroPortrait, heroName, heroLevel, damage, armour, body, bodyArmour, head, face, helmet,
          weapon, offHand)

using engine::Ref;

namespace {

constexpr float uprightDegrees = 80;

// A part that is missing, disabled or on an inactive object gives an empty picture, so no gear
// from an earlier call remains.
void copy(engine::Image& image, const Ref<engine::Sprite>& part) {
  const bool isSeen = part && part->isEnabled() && part->object().isActive();
  image.picture = isSeen ? part->picture : nullptr;
}

}  // namespace

void HeroPortrait::show(const Character& hero) {
  using engine::texts::number;
  display::write(heroName, GameManager::charClass(int(hero.charClass)));
  display::write(heroLevel, engine::texts::translate("Characters/Stats/Level") + " " +
                                number(shownLevel(hero)));
  display::write(damage, number(float(blowDamage(hero)), "0.#"));
  display::write(armour, number(float(armourAgainstHits(hero)), "0.#"));
  copy(*body, hero.BodySprite);
  copy(*bodyArmour, hero.BodySprite_Armor);
  copy(*head, hero.HeadSprite);
  copy(*face, hero.HeadSprite_Hair);
  copy(*helmet, hero.HeadSprite_Helmet);
  copy(*weapon, hero.RightHandSprite);
  copy(*offHand, hero.LeftHandSprite);
  // Subtracting the picture's own angle gives all weapons the same slant: an angle of 30 leads to
  // a turn of 50 degrees.
  if (weapon->picture) weapon->object().localAngle(uprightDegrees - weapon->picture->angle);
}
