/*
 * Keeps the level of one building and draws its tile from it. created() fills in the prices of
 * auto_ buildings and reads the stored level, but the tile follows only with LoadBuilding(), which
 * limits lvl, picks one of three looks and updates the dialogue icon. After a change of lvl,
 * LoadBuilding() must run before SaveBuildingPrefs(), so that the stored level is in range. The
 * look also depends on the level of Parent and on the player's money, so a change of either needs
 * another LoadBuilding(). Money is compared with the price here, but not taken.
 */
#include "game/camp/fortress/building.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/base_screen_unlock.h"
#include "game/camp/people/dialogue_graph.h"
#include "game/camp/people/dialogue_system.h"
#include "game/dungeon/run/scores.h"
#include "game/foundation/colours.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/keys/tutorials.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/ui/kit/tooltip.h"

RECORD(Building::BuildingLvl, price, upgradeValue)
COMPONENT(Building, nameID, _localizationID, icon, levels, corridor, canUpgradeColor,
          fullUpgradeColor, defColor, updType, Parent, maxAutoLvl, autoLvl_defPrice,
          autoLvl_priceStep, autoLvl_lvlBonusStep, upgd_prev, upgd_post, unlock_preview,
          unlock_preview_RU, unlock_preview_UK, unlock_title, unlock_description,
          event_onPressDialogueButton, dialogue_onBuild, dialogueOnBuild_targetLvl, dialogue_main,
          sfx_build, sfx_upgrade, defScale, iconImage, colorMod, badge, txt, PlusIcon, padlock,
          chosen, DialogueIcon, TestLvl_Minus, TestLvl_Plus)

using engine::Colour, engine::Ref;
using engine::texts::translate;
using Prefs = FileBasedPrefs;

namespace {

constexpr int highestOfClasses = 25;
constexpr Colour invisible{1, 1, 1, 0};

BaseManager& fortress() { return *BaseManager::Instance; }

// Higher levels have the same texts for all classes.
std::string termOfLevel(const Building& building, int level) {
  // Level 0 of a class building still has its own text. Level 1 uses the shared text 0, and level
  // 2 and above the shared text 1.
  if (building.updType == Building::UpdTypes::character && level > 0)
    return std::string("Fortress/Upgrades/Classes/") + (level == 1 ? "0" : "1");
  return "Fortress/Upgrades/" + building._localizationID + "/" + std::to_string(level);
}

// Returns the first line with answers, if it is near the start.
Ref<DialogueNode> firstQuestion(const DialogueGraph& talk) {
  // The limit also ends the search in a dialogue whose lines lead back to earlier ones.
  constexpr int mostLines = 21;
  Ref<DialogueNode> line = talk.GetStartNode();
  for (int i = 0; line && i < mostLines; ++i) {
    if (!line->GetAnswerNodes().empty()) return line;
    line = line->TryGetNextNode();
  }
  return {};
}

}  // namespace

void Building::created() {
  if (updType == UpdTypes::auto_) {
    // Only grows the list, so upgrade values that are already set are kept. With the default
    // numbers, the prices become 500, 800, 1100 and so on.
    levels.resize(std::max(levels.size(), std::size_t(std::max(maxAutoLvl, 0))));
    for (int i = 0; i < maxAutoLvl; ++i)
      levels[std::size_t(i)].price = autoLvl_defPrice + autoLvl_priceStep * i;
  }
  LoadBuildingPrefs();
}

// The animation moves DialogueIcon without end, so it must not outlive the building.
void Building::destroyed() { StopDialogueBtnAnimation(); }

// --- Levels ---

int Building::highestLevel() const {
  if (updType == UpdTypes::auto_) return maxAutoLvl;
  return updType == UpdTypes::character ? highestOfClasses : int(levels.size());
}

int Building::price() const {
  // The index is the current level: levels[0] holds the price of building, levels[1] that of going
  // from level 1 to 2.
  return lvl >= 0 && std::size_t(lvl) < levels.size() ? levels[std::size_t(lvl)].price : 0;
}

bool Building::isAffordable() const {
  // Also true for a complete building, whatever the money. Callers that mean "can buy now" must
  // check isComplete() too.
  return isComplete() || Prefs::GetInt(keys::money) >= price();
}

void Building::LoadBuildingPrefs() { lvl = Prefs::GetInt("bld_" + nameID, 0); }

void Building::SaveBuildingPrefs() { Prefs::SetInt("bld_" + nameID, lvl); }

void Building::UpBuilding() {
  // The sound is chosen before lvl changes, as 0 means that the building is only now being built.
  show::menuSound(lvl == 0 ? sfx_build : sfx_upgrade);
  ++lvl;
  LoadBuilding();
  SaveBuildingPrefs();
  if (lvl == 1) TryShowUnlock();
}

void Building::TestLvl_Minus() {
  // May give -1 for a moment; LoadBuilding() brings it back to 0 before it is saved.
  --lvl;
  LoadBuilding();
  SaveBuildingPrefs();
}

void Building::TestLvl_Plus() {
  ++lvl;
  LoadBuilding();
  SaveBuildingPrefs();
}

void Building::grantAchievements() const {
  constexpr struct {
    const char *building, *achievement;
    int level;
  } feats[] = {{"war", "barracks_complete", highestOfClasses},
               {"arch", "archery_range_complete", highestOfClasses},
               {"wzrd", "mage_tower_complete", highestOfClasses},
               {"boat", "largest_bag", 4}};
  if (!AchievementsManager::IsSignedIn()) return;
  // Runs at every update of the tile and compares with >=, so a player who was signed out on
  // reaching the level still gets the achievement later.
  for (const auto& feat : feats)
    if (nameID == feat.building && lvl >= feat.level)
      AchievementsManager::SendAchievement(feat.achievement);
}

// --- The tile ---

void Building::LoadBuilding() {
  lvl = std::clamp(lvl, 0, highestLevel());
  // BaseManager reads this state too: a building whose button is off can be neither chosen nor
  // bought.
  get<engine::Button>()->interactable(lvl > 0 || canBeBuilt());
  for (const auto& piece : corridor) piece->setActive(lvl > 0);
  // Without isComplete(), finished buildings would get the plus icon, as they count as affordable.
  const bool isWorthIt = isAffordable() && !isComplete() && (lvl > 0 || canBeBuilt());
  PlusIcon->setActive(isWorthIt);
  padlock->setActive(lvl == 0 && !canBeBuilt());
  badge->setActive(lvl > 0);
  iconImage->picture = icon;
  iconImage->material = lvl > 0 ? Ref<engine::Material>() : fortress().GrayscaleUI;
  colorMod->colour = lvl > 0 && isComplete() ? fullUpgradeColor
                     : isWorthIt             ? canUpgradeColor
                                             : invisible;
  const auto tip = get<TipOnSelect>();
  // Uses the padlock state set above. A building without Parent is locked too, but has no name to
  // put into the tip.
  tip->Active = padlock->isActive() && Parent;
  if (tip->Active)
    tip->customText =
        engine::texts::format(translate("UI/Fortress/BuildFirst"), {Parent->GetLocalizedTitle()});
  if (lvl > 0)
    drawStanding();
  else if (canBeBuilt())
    drawBuildable();
  else
    drawLocked();
  UpdateDialogueIcon();
  grantAchievements();
}

void Building::drawStanding() {
  const auto face = get<engine::Image>();
  face->picture = isAffordable() && !isComplete() ? fortress().butImageOpened_CanBuild
                                                  : fortress().butImageOpened;
  face->colour = defColor;
  // A complete building is drawn bright here, since isAffordable() is true for it.
  iconImage->colour = isAffordable() ? grey(0.9f, 1) : grey(0.75f, 0.92f);
  txt->text(isComplete() ? "<color=orange><size=23>MAX</size></color>" : std::to_string(lvl));
}

// The picture is grey, but bright if the player can afford it, so that new players notice it.
void Building::drawBuildable() {
  const bool canBuy = isAffordable();
  const auto face = get<engine::Image>();
  face->picture = canBuy ? fortress().butImageOpened_CanBuild : fortress().butImageClosed;
  face->colour = canBuy ? grey(1, 1) : grey(0.7f, 0.95f);
  iconImage->colour = canBuy ? grey(1, 1) : grey(0.62f, 1);
}

// Only a dark outline, as a hint that there is more to come.
void Building::drawLocked() {
  const auto face = get<engine::Image>();
  face->picture = fortress().butImageClosed;
  face->colour = grey(0.2f, 0.5f);
  iconImage->colour = grey(0.14f, 0.6f);
}

void Building::SizeOfIcon() {
  // Ends a pulse that is still running after a quick second press; otherwise two routines would
  // set the same scale.
  stopAllRoutines();
  start(pulse(&iconImage->object(), 7.5f));
  start(pulse(badge, 6.3f));
}

engine::Routine Building::pulse(Ref<engine::SceneObject> part, float speed) {
  constexpr float near = 0.1f;
  const auto nearer = [](float size, float goal, float pace) {
    return size + (goal - size) * std::clamp(engine::time::delta() * pace, 0.f, 1.f);
  };
  const float largest = 1.3f * defScale;
  float size = defScale;
  // Each frame closes a part of the gap, so the growth slows down near the goal and would hardly
  // ever reach it; `near` ends it. With defScale 1, speed 7.5 and 60 frames per second, the part
  // is about 0.16, and the gap of 0.3 falls below 0.1 after 7 steps.
  for (; std::abs(largest - size) > near; size = nearer(size, largest, speed + 2)) {
    part->localScale(size);
    co_await engine::frameEnd();
  }
  for (; std::abs(size - defScale) > near; size = nearer(size, defScale, speed)) {
    part->localScale(size);
    co_await engine::frameEnd();
  }
  // The loop stops up to 0.1 away from the goal, so the exact size is set here.
  part->localScale(defScale);
}

// --- Texts ---

std::string Building::GetLocalizedTitle() const {
  return translate("Fortress/Buildings/" + _localizationID);
}

std::string Building::GetLocalizedDescription() const {
  return translate("Fortress/Descs/" + _localizationID);
}

std::string Building::GetLocalizedUpgrade(int level, const std::string& altUpgradeValue) const {
  std::string text;
  // Goes down to the nearest lower level that has a text. If only levels 0 and 1 have one, level 3
  // shows the text of level 1, but with the value of level 3.
  for (int i = level; i >= 0 && engine::texts::isBlank(text); --i)
    text = engine::texts::tryTranslate(termOfLevel(*this, i)).value_or("");
  std::string value = altUpgradeValue;
  // The caller's value comes first, and the one in `levels` is used only if that is blank.
  if (engine::texts::isBlank(value) && level >= 0 && std::size_t(level) < levels.size())
    value = levels[std::size_t(level)].upgradeValue;
  if (engine::texts::isBlank(value)) return text;
  return replaceAll(text, "{[VALUE]}", engine::coloured("yellow", upgd_prev + value + upgd_post));
}

void Building::TryShowUnlock() {
  if (!unlock_preview) return;
  // Languages 1 and 2 have pictures of their own; if such a picture is not set, the general one is
  // shown.
  const int language = Prefs::GetInt(keys::lang);
  const auto picture = language == 1 && unlock_preview_RU   ? unlock_preview_RU
                       : language == 2 && unlock_preview_UK ? unlock_preview_UK
                                                            : unlock_preview;
  using engine::texts::upper;
  const std::string title =
      engine::coloured("orange", upper(translate("UI/Other/MessageUnlocked")) + ": ") +
      upper(unlock_title.text()) + engine::coloured("orange", "!");
  fortress().UnlocksScreen->Show(picture, title, unlock_description.text());
}

// --- Dialogues ---

bool Building::hasBuildDialogue() const {
  return dialogue_onBuild && Prefs::GetInt(keys::onBuild_ + nameID, 0) == 0;
}

bool Building::HasAvailableDialogue(bool onlyImportant) const {
  // The target is the level before the purchase: with 0, dialogues start at level 1. This holds
  // for dialogue_main as well.
  if (lvl < dialogueOnBuild_targetLvl + 1) return false;
  if (hasBuildDialogue()) {
    // The dialogue of the base is available at once. Those of other buildings wait for progress
    // keys, and the icon waits for more than the button does. Until then, dialogue_main is held
    // back too.
    if (nameID == "base") return true;
    return onlyImportant
               ? Prefs::GetInt(keys::onBuild_base) == 1 && Prefs::GetInt(keys::tut_charScreen) == 1
               : Prefs::GetInt(keys::tut_base) == 1;
  }
  if (!dialogue_main || !dialogue_main->GetStartNode()) return false;
  if (!onlyImportant) return true;
  const auto question = firstQuestion(*dialogue_main);
  if (!question) return false;
  const auto box = DialogueSystem::Instance;
  const auto hero = box ? box->GetCurrentCharacter() : Ref<Character>();
  // A dialogue is important if its first question has an answer with a condition that is now met.
  // Answers without a condition do not count, as they would keep the icon on forever.
  return std::ranges::any_of(question->GetAnswerNodes(), [&](const auto& answer) {
    return answer->condition && answer->IsPerformed(hero);
  });
}

void Building::UpdateDialogueIcon() {
  const bool speaks = lvl > 0 && HasAvailableDialogue(true);
  DialogueIcon->setActive(speaks);
  speaks ? StartDialogueBtnAnimation() : StopDialogueBtnAnimation();
}

void Building::StartDialogueBtnAnimation() {
  // LoadBuilding() comes here often. A second start in mid-movement would take a raised position
  // for the resting one.
  if (dialogueBtnTween_.isActive()) return;
  const engine::Vec2 rest = DialogueIcon->localPosition();
  dialogueBtnTween_ = engine::tween::moveLocal(DialogueIcon, rest + engine::Vec2{0, 8}, 1)
                          .ease(engine::Ease::InOutSine)
                          .loops(-1, true);
}

void Building::StopDialogueBtnAnimation() { dialogueBtnTween_.kill(); }
