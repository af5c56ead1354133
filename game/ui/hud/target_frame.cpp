/*
 * Keeps the frame of a hero's current target up to date. UpdateStats is the way in: it first
 * decides whether the frame shows at all, then refreshes health and poison on each call. Name,
 * type and pictures are rewritten by describe() only when the target or its level differs from the
 * cached pair, so frequent calls stay cheap.
 */
#include "game/ui/hud/target_frame.h"

#include "engine/core/types/type.h"
#include "engine/render/drawing.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/nouns.h"
#include "game/heroes/character.h"
#include "game/heroes/prey.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/affix_names.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/ui/kit/display.h"

COMPONENT(PlayerTargetStatsUI, hpBar_1, hpBar_2, txt_targetName, txt_targetClass, img_targetIcon,
          img_preyIcon, bar_status_poison)

using engine::Ref;
using engine::texts::translate;

namespace {

// Whether the frame shows this target. Bosses have their own bar, also the tutorial's boss,
// whatever its rank.
bool hasFrame(const Ref<Creature>& target) {
  if (!target) return false;
  const auto mob = as<Mob>(target);
  const auto hud = PlayerInputManager::Instance;
  // Rank alone does not hide the frame: where the HUD has no bossHp1, bosses are shown here as
  // well.
  if (mob && hud && hud->bossHp1 &&
      (mob->mobPriority == MobPriority::miniBoss || mob->mobPriority == MobPriority::boss))
    return false;
  return !as<BossAI>(target->ctrl) || !GameManager::Instance ||
         GameManager::Instance->location != Locations::tutorial;
}

// A plain shadow gets the translated word for shadow, in the form for its sex, before its own
// name; other mobs use their full name. A mob of level 7 then gets the level word and "7" at the
// end, while a creature that is no mob has no level in its name.
std::string nameOf(const Creature& target) {
  const auto* mob = dynamic_cast<const Mob*>(&target);
  if (!mob) return target.creatureLocalizedName.text();
  const bool isPlainShadow = mob->isShadow && mob->upper == MobUppers::normal;
  const std::string shadow =
      mob->IsFemale() ? "Bestiary/MobsUppers/shadow_fem" : "Bestiary/MobsUppers/shadow";
  const std::string name = fullName(mob->upper, *mob);
  return (isPlainShadow ? translate(shadow) + " " + nameInside(name) : name) + " " +
         nounInside(translate("UI/Words/LvlShort")) + " " + std::to_string(mob->lvl);
}

// Returns an empty text for training dummies and the like, which have no type.
std::string kindOf(const Mob& mob) {
  return engine::texts::tryTranslate("Bestiary/MobsClasses/" + engine::enumName(mob.mobClass))
      .value_or("");
}

// Returns the target's icon, or a picture of its head or body.
Ref<engine::Picture> portraitOf(Creature& target) {
  if (target.icon) return target.icon;
  for (const auto& part : target.object().getAllInChildren<engine::Sprite>())
    if (part->object().name == "HeadSprite" && part->picture) return part->picture;
  const auto body = target.heroSprite();
  return body ? body->picture : nullptr;
}

}  // namespace

engine::RectTransform& PlayerTargetStatsUI::Rect() {
  if (!_rect) _rect = get<engine::RectTransform>();
  return *_rect;
}

void PlayerTargetStatsUI::UpdateStats(Ref<Creature> target) {
  const bool shown = hasFrame(target);
  if (object().isActive() != shown) object().setActive(shown);
  if (!shown) return;
  for (StatsBar* bar : {&hpBar_1, &hpBar_2})
    if (bar->img_bar_current) bar->UpdateValue(target->HP, target->HP_max());
  if (bar_status_poison) {
    const bool suffers = target->PoisonCur() > 0;
    bar_status_poison->object().parent()->setActive(suffers);
    // The division is only reached while the target is poisoned: 30 of 120 fills a quarter.
    if (suffers) bar_status_poison->fillAmount(target->PoisonCur() / target->PoisonMaxFull());
  }
  // The level is compared too, because it is part of the name and can change while the target
  // stays the same.
  if (target == _cachedTarget && target->lvl == _cachedLvl) return;
  describe(*target);
  _cachedTarget = target;
  _cachedLvl = target->lvl;
}

void PlayerTargetStatsUI::describe(Creature& target) {
  const auto* mob = dynamic_cast<const Mob*>(&target);
  if (mob && PlayerInputManager::Instance) {
    const auto& colours = PlayerInputManager::Instance->mobNameColor;
    // A rank without an entry in the list leaves the label's colour as it was. The cast turns a
    // negative rank into a huge one, so this one test covers both ends.
    if (const auto rank = std::size_t(mob->mobPriority); rank < colours.size())
      txt_targetName->colour = colours[rank];
  }
  display::write(txt_targetName, nameOf(target));
  display::write(txt_targetClass, mob ? kindOf(*mob) : "");
  if (img_targetIcon) img_targetIcon->picture = portraitOf(target);
  if (img_preyIcon) img_preyIcon->setEnabled(mob && _character && isPrey(*mob, *_character));
}
