/*
 * Draws creatures on three kinds of card: a prey slot, a summon with its health and damage, and a
 * single ability. The prey slot is always drawn through SetCreature; SetLocked clears it that way
 * and then changes what differs. A summon's card needs Initialize first, because it stores the
 * creature that SetLvl reads and that a click sends to the hiring panel. The level and health
 * share from SetLvl go along with it.
 */
#include "game/ui/rows/creature_card.h"

#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/creature_details.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/monsters/behaviour_db.h"
#include "game/monsters/mob.h"
#include "game/ui/companions/hiring_panel.h"
#include "game/ui/kit/display.h"
#include "game/ui/rows/item_stat_line.h"

COMPONENT(BestiaryCreaturePreview, img_creaturePreview, img_creatureRank, img_previewLocked,
          txt_creatureName, txt_creatureDescription)
COMPONENT(CreaturePreview_Simple, img_icon, label_title, label_stat_HP, img_statUpgrArrow_HP,
          label_stat_Dmg, img_statUpgrArrow_Dmg, Btn_OnClick)
COMPONENT(AIBehaviorDataUI, icon, title, description)

using engine::Ref;
using engine::texts::number;
using engine::texts::translate;

namespace {

// The shop's panel comes first, then the run's. If either manager exists, its answer is final even
// when empty; the scene is searched only when there is neither.
Ref<HiringController> hiringPanel() {
  if (const auto shop = ItemsShopManager::Instance) return shop->HiringScreen;
  if (const auto run = GameManager::Instance)
    return run->HiringScreen ? run->HiringScreen->get<HiringController>() : nullptr;
  const auto all = engine::findAll<HiringController>();
  return all.empty() ? nullptr : all.front();
}

}  // namespace

// Tries the most specific picture first. The result is empty if the creature has no preview, no
// icon and no body.
Ref<engine::Picture> portraitOf(Creature& creature) {
  if (creature.customPreviewSprite) return creature.customPreviewSprite;
  if (creature.icon) return creature.icon;
  const auto body = creature.heroSprite();
  return body ? body->picture : nullptr;
}

// --- Prey ---

void BestiaryCreaturePreview::created() {
  // SetCreature scales from this size rather than the current one. A width of 100 and a factor of
  // 1.5 give 150 however often the slot is refilled.
  defaultPreviewSize = img_creaturePreview->get<engine::RectTransform>()->size;
}

void BestiaryCreaturePreview::SetCreature(Ref<Mob> creature) {
  // These two lines undo SetLocked, so a locked slot can be filled later.
  display::show(img_previewLocked, false);
  get<engine::Button>()->interactable(true);
  const auto backdrop = img_creaturePreview->object().parent();
  backdrop->setActive(bool(creature));
  img_creatureRank->object().parent()->setActive(bool(creature));
  if (!creature) {
    txt_creatureName->text("-" + translate("UI/Words/Empty") + "-");
    return txt_creatureDescription->text("");
  }
  img_creaturePreview->picture = portraitOf(*creature);
  img_creaturePreview->object().localAngle(float(creature->preview_bestiaryDet_rot));
  img_creaturePreview->get<engine::RectTransform>()->size =
      defaultPreviewSize * creature->preview_bestiaryDet_size;
  txt_creatureName->text(creature->creatureLocalizedName.text());
  txt_creatureDescription->text(translate("UI/Words/Killed") + ": " + number(creature->Score()));

  const auto bestiary = BestiaryDetailsManager::Instance;
  // Without the bestiary's manager there are no rank icons or place backgrounds to choose from, so
  // both pictures stay as they are.
  if (!bestiary) return;
  // Ranks count from 1 and the icons from 0. Rank 3 takes icon 2, ranks 0 and 1 both take the
  // first, and ranks above 5 take the fifth. The list must hold at least five icons.
  img_creatureRank->picture =
      bestiary->ranksIcons.at(std::size_t(std::clamp(creature->Rank() - 1, 0, 4)));
  const auto* tile = bestiary->mainLocationTiles.find(creature->mainLocation);
  backdrop->get<engine::Image>()->picture = tile ? *tile : bestiary->mainLocation_default;
}

void BestiaryCreaturePreview::SetLocked() {
  // Has to come first, as it hides the lock, enables the button and writes the title for an empty
  // slot, all of which the lines below replace.
  SetCreature({});
  txt_creatureName->text("<color=grey>-" + translate("UI/Words/Closed") + "-</color>");
  display::show(img_previewLocked, true);
  get<engine::Button>()->interactable(false);
}

// --- Summons ---

void CreaturePreview_Simple::Initialize(Ref<Creature> creature, bool titleToUpper) {
  const std::string name = creature->creatureLocalizedName.text();
  label_title->text(titleToUpper ? engine::texts::upper(name) : name);
  img_icon->picture = creature->icon;
  label_stat_HP->text(number(creature->HP_max()));
  label_stat_Dmg->text(number(creature->attackDamage, "F1"));
  display::show(img_statUpgrArrow_HP, false);
  display::show(img_statUpgrArrow_Dmg, false);
  tempCreature = creature;
}

// Extends the title that is shown now, so it belongs after Initialize, and repeated calls add up.
void CreaturePreview_Simple::AddToTitle(const std::string& text, bool prefix) {
  label_title->text(prefix ? text + label_title->text() : label_title->text() + text);
}

void CreaturePreview_Simple::SetUpgraded(bool hp) {
  (hp ? label_stat_HP : label_stat_Dmg)->colour = betterValueColour;
  display::show(hp ? img_statUpgrArrow_HP : img_statUpgrArrow_Dmg, true);
}

void CreaturePreview_Simple::SetLvl(int lvl, float healthShare) {
  // Level and share are kept even without a creature, for a later click. The numbers below replace
  // those that Initialize wrote, so call this after it.
  tempLvl = lvl;
  healthShare_ = healthShare;
  if (!tempCreature) return;
  const auto stats = tempCreature->GetMobStatsAtLvl(lvl, healthShare);
  label_stat_HP->text(number(stats.hpMax, "F1"));
  label_stat_Dmg->text(number(stats.attackDamage, "F1"));
}

void CreaturePreview_Simple::Btn_OnClick() {
  const auto panel = hiringPanel();
  if (!panel) return;
  // Without SetLvl the level is still -1, and the panel gets the creature without any level. From
  // level 1 on, it gets the same level and share that the card shows.
  if (tempLvl < 1)
    panel->ShowPetStats(tempCreature, true);
  else
    panel->ShowPetStats(tempCreature, tempLvl, healthShare_);
  panel->UpdateBuyButtons(false, false);
  display::show(panel, true);
}

// --- Behaviours ---

void AIBehaviorDataUI::Initialize(BEHAVIORS behaviour, const AIBehaviorData& data) {
  // The enum's name serves as the key of the texts, so renaming a value also changes which title
  // and description are looked up.
  fill(engine::enumName(behaviour), data);
}

void AIBehaviorDataUI::Initialize(ADDITIONAL_BEHAVIORS behaviour, const AIBehaviorData& data) {
  fill(engine::enumName(behaviour), data);
}

void AIBehaviorDataUI::fill(const std::string& key, const AIBehaviorData& data) {
  icon->picture = data.icon;
  title->text(AIBehaviorData::Title(key).text());
  description->text(AIBehaviorData::Description(key).text());
}
