// ChoseCharsManager: attributes, skills, and the points for them.
#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/camp/fortress/base_screen_unlock.h"
#include "game/camp/preparation/hero_select.h"
#include "game/camp/preparation/hero_stats.h"
#include "game/flow/analytics.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/skills/character_skill.h"
#include "game/skills/upgrades.h"
#include "game/ui/companions/pet_ui_controller.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/settings/settings_manager.h"
#include "game/ui/sheet/attributes.h"
#include "game/ui/sheet/sheet.h"
#include "game/ui/sheet/skill_price.h"

using engine::Colour;
using engine::coloured;
using engine::Ref;
using engine::SceneObject;
using engine::texts::number;
using engine::texts::translate;
using engine::texts::upper;
using Prefs = FileBasedPrefs;
using Screen = ChoseCharsManager;

namespace {

constexpr int lockedLevel = -1;  // only for display, never stored
constexpr int slotsInGroup = 3;
constexpr char lockName[] = "lockImage";
constexpr Colour white{1, 1, 1, 1};

// By hero class
struct ClassRow {
  int building;  // position in BaseManager::buildingsDB
  SkillsDataBase::CharacterSkillsData SkillsDataBase::*skills;
};
constexpr ClassRow classRows[] = {
    {1, &SkillsDataBase::skills_warrior},  {2, &SkillsDataBase::skills_archer},
    {3, &SkillsDataBase::skills_wizard},   {11, &SkillsDataBase::skills_hunter},
    {12, &SkillsDataBase::skills_berserk}, {14, &SkillsDataBase::skills_necrom}};

int pointsOf(int hero) { return Prefs::GetInt(keys::curPoints + std::to_string(hero)); }

// Stored at once, so that points are never lost or duplicated if the game ends.
void changePoints(int hero, int change) {
  Prefs::SetInt(keys::curPoints + std::to_string(hero), pointsOf(hero) + change);
}

Colour iconColour(int level, bool isChosen) {
  if (level < 0) return {0, 0, 0, 0.7f};
  if (level == 0) return {0.05f, 0.05f, 0.05f, 0.7f};
  return isChosen ? white : Colour{0.55f, 0.55f, 0.55f, 0.7f};
}

}  // namespace

// --- Attributes ---

void Screen::UpgradeAttribute(int index) {
  if (index >= 0 && index < int(std::size(attributeKinds))) {
    const std::string key = attributeKinds[index].key(CharacterClasses(classIndex));
    const int raised = Prefs::GetInt(key) + 1;
    if (raised <= mostAttributePoints && pointsOf(classIndex) >= raised) {
      Prefs::SetInt(key, raised);
      changePoints(classIndex, -raised);
      SaveRealLvl();  // the panel of values also does this, but only while it is shown
      atr_Values[std::size_t(index)]->get<engine::Animator>()->trigger("Up");
    }
  }
  show::menuSound(sfx_upgradeAttribute);
  UpdateSkillPoints();
  UpdateAttributes();
  DrawDetails();
}

void Screen::UpdateAttributes() {
  const int halls = Prefs::GetInt(keys::bld_attributes);
  UpdateColorsForMainAtr(classIndex);
  const float width = atr_grid->get<engine::RectTransform>()->realSize().x;
  atr_grid->get<engine::LayoutGroup>()->cell = {width / 3 + 80, 100};
  for (std::size_t i = 0; i < std::size(attributeKinds); ++i)
    drawAttribute(i, std::max(halls, 1) * attributePointsPerBuildingLevel);

  std::string needed = translate("UI/Other/RequiresBuilding");
  needed = replaceAll(needed, "{[BUILDING]}", translate("Fortress/Buildings/GuildHalls"));
  for (const auto& warning : atr_warningTexts)
    warning->text(replaceAll(needed, "{[LVL]}", number(std::max(halls, 1) + 1)));

  const auto focus = engine::selection::last();
  const auto button = focus ? focus->get<engine::Button>() : nullptr;
  if (engine::selection::reaches(object()) && (!focus || (button && !button->interactable())))
    engine::selection::set(&GetCharacterButton()->object());
  CharacterStats->UpdateStats(
      classIndex, CharacterStats->currentTab == CharacterStats_CharsScreen::Tabs::Attributes,
      false);
}

void Screen::drawAttribute(std::size_t index, int cap) {
  const AttributeKind& kind = attributeKinds[index];
  const auto hero = CharacterClasses(classIndex);
  const int points = Prefs::GetInt(kind.key(hero));
  atr_SliderValues[index]->text(points < 1 ? "" : kind.gives(float(points), kind.isMainOf(hero)));
  atr_Values[index]->text(number(points));
  atr_Sliders[index]->setSilent(float(points));

  engine::Button& button = *atr_buttons[index];
  const bool isOpen = points < cap || points >= mostAttributePoints;
  button.interactable(pointsOf(classIndex) >= points + 1 && points < cap);
  button.object().child(0)->get<engine::Label>()->text(
      points < mostAttributePoints ? number(points + 1) : "");
  button.object().child(1)->get<engine::Label>()->text(button.interactable() ? "+" : "");
  display::show(&button, isOpen);
  display::show(atr_warningTexts[index], !isOpen);

  TipOnSelect& tip = *button.object().parent()->get<TipOnSelect>();
  tip.Active = points < cap && !button.interactable();
  tip.customText =
      engine::texts::format(translate("UI/Heroes/PointTip"), {points + 1, pointsOf(classIndex)});
}

void Screen::UpdateColorsForMainAtr(int index) {
  for (std::size_t i = 0; i < std::size(attributeKinds); ++i)
    atr_Titles[i]->colour = atr_SliderValues[i]->colour =
        attributeKinds[i].isMainOf(CharacterClasses(index)) ? mainAttributeColour : white;
}

// --- Drawing the skills ---

void Screen::LoadCurrentSkills() {
  RedrawSkills();
  UpdateSkillPoints();
  UpdatePetsPoints();
  UpdateAttributes();
}

void Screen::RedrawSkills() {
  SetSkills((*SkillsDB).*classRows[classIndex].skills);
  maxLvl = Prefs::GetInt(CharacterStatsManager::CharactersBuidings[classIndex]);
  for (int i = 0; i < int(skillsUI.size()); ++i) drawSlot(i);
  for (std::size_t i = 0; i < pointsLabels.size(); ++i)
    pointsLabels[i]->object().parent()->get<engine::Image>()->colour =
        int(i) == classIndex ? classEnabled.at(i) : classDisabled.at(i);
}

void Screen::SetSkills(SkillsDataBase::CharacterSkillsData& skillsDB) {
  auto slot = skillsUI.begin();
  for (const auto* group :
       {&skillsDB.skills_Speed, &skillsDB.skills_Power, &skillsDB.skills_Special})
    for (const SkillHolder& holder : *group) (*slot++)->SetSkill(holder);
}

// With level 1 of the class's building, only the first skill of each group is available.
void Screen::drawSlot(int index) {
  Skill& slot = *skillsUI[std::size_t(index)];
  slot.ReloadSkill();
  if (maxLvl > 1) {
    if (const auto lock = slot.object().child(lockName)) engine::destroy(lock);
  } else if (index % slotsInGroup != 0) {
    slot.lvl(lockedLevel);
    CreateLockIcon(&slot.object());
  }
  const bool isChosen = IsSkillSelected(index);
  slot.img_skillIcon->picture = slot.GetIcon();
  slot.img_skillIcon->colour = isChosen ? white : iconColour(slot.lvl(), isChosen);
  slot.get<engine::Image>()->picture = isChosen ? skillBG_selected : skillBG_def;
  slot.get<engine::Image>()->colour = skillsColors.at(std::size_t(classIndex));
  engine::Label& level = *slot.object().getInChildren<engine::Label>();
  level.text(slot.lvl() >= 1 ? number(slot.lvl()) : "");
  level.fontSize = isChosen ? 30 : 25;
}

void Screen::CreateLockIcon(Ref<SceneObject> parent) {
  if (parent->child(lockName)) return;
  const auto lock = engine::createObject(lockName, parent);
  lock->add<engine::RectTransform>().size = {50, 50};
  engine::Image& image = lock->add<engine::Image>();
  image.picture = lockIcon;
  image.colour = {0.15f, 0.15f, 0.15f, 0.5f};
  image.catchesPointer = false;
}

// --- Choosing and buying skills ---

bool Screen::IsSkillSelected(int index) const {
  const Selection& chosen = selections.at(std::size_t(classIndex));
  const int ofGroup[] = {chosen.speed, chosen.strength, chosen.special};
  const int group = std::clamp(index / slotsInGroup, 0, 2);
  return index == group * slotsInGroup + ofGroup[group];
}

void Screen::ChoseSkillButton(int index) {
  play(UI_effect);
  _skillIndex = index;
  DrawDetails();
}

void Screen::SelectSkill() {
  if (_skillIndex < 0 || !SelectButton->isUsable()) return;
  play(sfx_changeCurrentSkill);
  KeyBinding::Vibrate(0.3f, 0.05f, true, KeyBinding::actingPlayer);
  Selection& chosen = selections.at(std::size_t(classIndex));
  int* const ofGroup[] = {&chosen.speed, &chosen.strength, &chosen.special};
  *ofGroup[_skillIndex / slotsInGroup] = _skillIndex % slotsInGroup;
  SaveAll();  // otherwise, a crash or the other player's turn would undo the choice
  DrawDetails();
  LoadCurrentSkills();
}

void Screen::BuySkillButton() {
  if (_skillIndex < 0 || !BuyButton->isUsable()) return;
  Skill& skill = shownSkill();
  if (skill.lvl() < 0 || !isBelowCap(skill._skillHolder, maxLvl)) return showBuilding();
  const int price = skill.lvl() + 1;
  if (pointsOf(classIndex) < price) {
    engine::time::scale(1);
    return GetCharacterButton()->get<engine::ClipPlayer>()->play();
  }
  show::menuSound(sfx_upgradeSkill);
  if (SettingsManager::NeedVibration(true))
    KeyBinding::Vibrate(0.4f, 0.1f, true, KeyBinding::actingPlayer);
  EventAnalyticsManager::SendEvent_Resource(ResourceFlowType::Sink,
                                            EventAnalyticsManager::ResourceTypes::SkillPoints,
                                            price, "UpgradeSkill", skill.GetSkill()->GetID_Short());
  changePoints(classIndex, -price);
  skill.lvl(price);
  skill.SaveSkill();
  SaveAll();
  LoadCurrentSkills();
  DrawDetails();
  SelectSkill();
}

// Leaves for the fortress, which then selects this building.
void Screen::showBuilding() {
  Prefs::SetInt(keys::showBuildForced, classRows[classIndex].building);
  if (showsSecondPlayer_)
    beginTurn(0);  // otherwise, ButBack would only end the second player's turn
  ButBack();
}

void Screen::Btn_ChargeToggle() {
  DrawDetails();
  play(UI_effect);
}

// --- Points ---

void Screen::UpdateSkillPoints() {
  constexpr int widest = 1000;  // numbers from here on use the whole width
  for (int hero = 0; hero < CHARACTERS_COUNT; ++hero) {
    const int points = curPoints[std::size_t(hero)] = pointsOf(hero);
    engine::Label& label = *pointsLabels.at(std::size_t(hero));
    label.text(number(points));
    label.align = points < widest ? engine::Label::Align::Centre : engine::Label::Align::Left;
  }
  if (PetsUI) PetsUI->UpdatePetSkills_CanUpgradeStatus();
}

void Screen::UpdatePetsPoints() {
  if (PetsUI) PetsUI->CheckUPD();
}

void Screen::ResetSkills(Ref<engine::Sound> AudioPotion, bool returnPoints) {
  for (const Ref<Skill>& skill : skillsUI) {
    if (!returnPoints || skill->lvl() < 0) continue;
    const int kept = skill->IsDefault() ? 1 : 0;
    changePoints(classIndex, std::max(GetSkillPointsSum(skill->lvl()) - kept, 0));
    skill->lvl(kept);
    skill->SaveSkill();
  }
  selections.at(std::size_t(classIndex)) = {};
  SaveAll();
  AwakeLoad();
  UpdateSkillPoints();
  UpdatePetsPoints();
  UpdateAttributes();
  show::menuSound(AudioPotion);
}

void Screen::addPoints(int count, const Ref<engine::Sound>& clip) {
  changePoints(classIndex, count);
  UpdateSkillPoints();
  UpdatePetsPoints();
  UpdateAttributes();
  play(clip);
}

void Screen::AddLvl(Ref<engine::Sound> AudioLvlUp) { addPoints(1, AudioLvlUp); }

void Screen::AddLvlGreat(Ref<engine::Sound> AudioLvlUp) { addPoints(10, AudioLvlUp); }

// Stores the hero's level, which is 1 for a new hero with three skills of level 1.
void Screen::SaveRealLvl() {
  int level = -2;
  for (const AttributeKind& kind : attributeKinds)
    level += Prefs::GetInt(kind.key(CharacterClasses(classIndex)));
  for (int i = 0; i < int(skillsUI.size()); ++i)
    if (IsSkillSelected(i)) level += skillsUI[std::size_t(i)]->lvl();
  Prefs::SetInt(keys::realLvl_ + std::to_string(classIndex), level);
}

// --- Points of skills that have changed ---

namespace {

struct ChangedSkill {
  CharacterClasses hero;
  const char *key, *classTerm, *term;
  int Screen::Selection::*group;
  int place;  // position in the group
};
constexpr ChangedSkill changedSkills[] = {
    {CharacterClasses::ARCHER, "skill_strAtckSniper", "Characters/Classes/Archer",
     "Characters/Skills/Archer/strAtckSniper", &Screen::Selection::strength, 1},
    {CharacterClasses::ARCHER, "skill_spcArchRoll", "Characters/Classes/Archer",
     "Characters/Skills/Archer/specArchRoll", &Screen::Selection::special, 1},
    {CharacterClasses::WIZARD, "skill_wizPoison", "Characters/Classes/Wizard",
     "Characters/Skills/Wizard/strPoison", &Screen::Selection::strength, 2},
};

std::string returnedPointsText(const ChangedSkill& skill, int level) {
  return "\n<color=yellow>- " + upper(translate(skill.classTerm)) + "</color>, <u>" +
         translate(skill.term) + "</u> [" + nounInside(translate("UI/Words/LvlShort")) + " " +
         number(level) + "] <color=yellow>(+" + number(Screen::GetSkillPointsSum(level)) + " " +
         nounInside(translate("UI/Words/skillPointsShort")) + ")</color>";
}

}  // namespace

// Refunds the points for skills that have changed. Players can learn them again.
void Screen::CheckSkillPoints_137() {
  constexpr int experiencedRaids = 10;
  std::string returned;
  for (const ChangedSkill& skill : changedSkills) {
    const int level = Prefs::GetInt(skill.key);
    Prefs::SetInt(skill.key, 0);
    if (level <= 0) continue;
    returned += returnedPointsText(skill, level);
    changePoints(int(skill.hero), GetSkillPointsSum(level));
    int& chosen = selections.at(std::size_t(skill.hero)).*skill.group;
    if (chosen == skill.place) chosen = 0;
  }
  const auto tell = [&](const char* title, const std::string& text) {
    if (popupUnlockScreen) popupUnlockScreen->ShowDefaultImages(upper(translate(title)), text);
  };
  if (returned.empty()) {
    if (Prefs::GetInt(keys::maxRaids) >= experiencedRaids)
      tell("Tips/PopupMessages/ReturnSkillPoints_noSkills",
           translate("Tips/PopupMessages/ReturnSkillPoints_noSkills_descr"));
    return;
  }
  tell("Tips/PopupMessages/ReturnSkillPoints",
       translate("Tips/PopupMessages/ReturnSkillPoints_descr") + "\n\n<color=orange><u>" +
           upper(translate("Tips/PopupMessages/ReturnSkillPoints_descr_2")) + ":</u></color>\n" +
           returned);
  // The slots still have the old levels, at which the next one would cost too much.
  LoadCurrentSkills();
  SaveAll();
}
