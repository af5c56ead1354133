#include "game/ui/sheet/sheet.h"

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/flow/raid.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/control/skill_slots.h"
#include "game/heroes/hero_values.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/input/ui_navigation.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/kit/display.h"
#include "game/ui/sheet/attributes.h"
#include "game/ui/sheet/skill_lines.h"
#include "game/ui/sheet/skill_panel.h"
#include "game/ui/sheet/skill_price.h"

COMPONENT(CharacterStatsManager, tabsBodies, tabsButtons, classIcon, txt_ClassTitle,
          txt_PointsValue, txt_lvlValue, xpProgress, txt_xpValue, txt_hpValue, txt_hpRegValue,
          txt_mpValue, txt_mpRegValue, txt_damageValue, txt_damageValue_phys_slash,
          txt_damageValue_phys_pierce, txt_damageValue_phys_bludge, txt_damageValue_magic_main,
          txt_damageValue_magic_light, txt_damageValue_magic_dark, txt_damageValue_elem_fire,
          txt_damageValue_elem_ice, txt_damageValue_elem_electro, img_canExpand_damage,
          txt_defenceValue, txt_defenceValue_phys_light, txt_defenceValue_phys_medium,
          txt_defenceValue_phys_heavy, txt_defenceValue_phys_magic, txt_defenceValue_phys_elemental,
          img_canExpand_defence, txt_resPoisonValue, txt_resPertValue, txt_resBleedValue,
          txt_speedMove, txt_speedAttack, expandIcon_plus, expandIcon_minus, EffectTemplate,
          effectsContainer_equipment, effectsContainer_active, PassiveSlot_Template,
          passivesContainer_main, passivesContainer_other, txt_valorLvl, companionTemplate,
          companionsContainer, lockscreen_stats, stats_EndText, stats_EndValue, stats_EndPrice,
          stats_EndButton, stats_StrText, stats_StrValue, stats_StrPrice, stats_StrButton,
          stats_AglText, stats_AglValue, stats_AglPrice, stats_AglButton, stats_IntText,
          stats_IntValue, stats_IntPrice, stats_IntButton, ButtonApply, ButtonReset,
          charSkill_selected, charSkillPreview_long_1, charSkillPreview_long_2,
          charSkillPreview_long_3, selectSkillTemplate, selectSkillRoot, sfx_upgradeSkill,
          sfx_upgradeAttribute, sfx_applyUpgrades, sfx_resetUpgrades, sfx_changeTab, defSelected,
          ChangeTab, UpgradeAttribute, ApplyUpgrades, ResetUpgrades, Btn_ExpandStatLine,
          ResetSkillDetails, ShowReplaceSkills)

using engine::Ref;
using engine::texts::number;
using Perks = PerkEffectTypes;
using Prefs = FileBasedPrefs;
using Sheet = CharacterStatsManager;

namespace {

constexpr engine::Colour white{1, 1, 1, 1}, closedTabColour{0.5f, 0.5f, 0.5f, 1};

constexpr SkillType skillSlots[] = {SkillType::SpeedAttack, SkillType::StrengthSkill,
                                    SkillType::SpecialSkill};

PlayerController& playerOf(const Character& hero) { return *as<PlayerController>(hero.ctrl); }

struct Attribute {
  const AttributeKind& kind;
  int Character::*points, Character::*ofItems;
  int (Character::*full)() const;
  Perks perk;
  Sheet::Text Sheet::*title, Sheet::*value, Sheet::*price;
  Ref<engine::Button> Sheet::*button;

  std::string key(const Character& hero) const { return kind.key(hero.charClass); }
};

constexpr Attribute attributes[] = {
    {attributeKinds[0], &Character::_attEndurance, &Character::Att_Endurance_Mod,
     &Character::Att_Endurance, Perks::stats_END, &Sheet::stats_EndText, &Sheet::stats_EndValue,
     &Sheet::stats_EndPrice, &Sheet::stats_EndButton},
    {attributeKinds[1], &Character::_attStrength, &Character::Att_Strength_Mod,
     &Character::Att_Strength, Perks::stats_STR, &Sheet::stats_StrText, &Sheet::stats_StrValue,
     &Sheet::stats_StrPrice, &Sheet::stats_StrButton},
    {attributeKinds[2], &Character::_attAgility, &Character::Att_Agility_Mod,
     &Character::Att_Agility, Perks::stats_AGL, &Sheet::stats_AglText, &Sheet::stats_AglValue,
     &Sheet::stats_AglPrice, &Sheet::stats_AglButton},
    {attributeKinds[3], &Character::_attIntelegence, &Character::Att_Intelegence_Mod,
     &Character::Att_Intelegence, Perks::stats_INT, &Sheet::stats_IntText, &Sheet::stats_IntValue,
     &Sheet::stats_IntPrice, &Sheet::stats_IntButton},
};

int attributeCap() { return attributePointsPerBuildingLevel * Prefs::GetInt(keys::bld_attributes); }

std::string classKey(const char* beginning, const Character& hero) {
  return beginning + std::to_string(int(hero.charClass));
}

std::string bonusText(int bonus) {
  if (bonus == 0) return "";
  return bonus > 0 ? engine::coloured("#FF9900", " (+" + number(bonus) + ")")
                   : engine::coloured("red", " (" + number(bonus) + ")");
}

void drawAttribute(Sheet& sheet, const Attribute& attribute, const Character& hero) {
  const int points = hero.*attribute.points, full = (hero.*attribute.full)();
  const bool isMain = attribute.kind.isMainOf(hero.charClass);
  const bool isCapped = points >= attributeCap();
  engine::Label &title = *(sheet.*attribute.title), &value = *(sheet.*attribute.value);
  title.colour = value.colour = isMain ? mainAttributeColour : white;
  title.text(engine::texts::translate(attribute.kind.term) +
             bonusText(hero.*attribute.ofItems + hero.GetPassiveParam(attribute.perk)) + ":");
  value.text(full < 1 ? "-" : attribute.kind.gives(float(full), isMain));
  (sheet.*attribute.price)
      ->text(isCapped                       ? "-"
             : points < mostAttributePoints ? number(points + 1)
                                            : "");

  engine::Button& button = *(sheet.*attribute.button);
  button.interactable(hero.lvl >= points + 1 && !isCapped);
  button.object().child(1)->get<engine::Label>()->text(button.interactable() ? "+" : "");
  button.object().setActive(points < mostAttributePoints);
  const auto row = button.object().parent();
  row->child("points")->get<engine::Label>()->text(number(points));
  row->child("progress")->get<engine::Slider>()->setSilent(float(points));
}

}  // namespace

Sheet::CharacterStatsManager() = default;

Sheet::~CharacterStatsManager() = default;

// --- Life ---

// Rows get the focus instead of buttons, so that it stays in place when no points are left.
void Sheet::created() {
  for (const Attribute& attribute : attributes) {
    const Ref<engine::Button> button = this->*attribute.button;
    button->object().parent()->get<engine::Button>()->onClick.add(this,
                                                                  [button] { button->click(); });
  }
}

bool Sheet::hasHero() const { return character && engine::is<PlayerController>(character->ctrl); }

void Sheet::SetCharacter(Ref<Character> hero) {
  if (_canReset && hero == character) return;
  if (_canReset) ResetUpgrades();
  character = hero;
  Initialize();
  ChangeTab(int(Tabs::Main));
}

void Sheet::Initialize() {
  initialized = _canReset = false;
  for (const auto& line : skillLines()) line->skillHolder = nullptr;
  charSkill_selected->skillHolder = nullptr;
  if (!character) character = heroWhoPressed();
  if (!hasHero()) return;
  engine::guarded("sheet", this, [this] { refresh(); });
  ShowDetails(nullptr);
  initialized = true;
}

void Sheet::ChangeTab(int index) {
  if (Tabs(index) == currentTab) return;
  currentTab = Tabs(index);
  for (std::size_t i = 0; i < tabsBodies.size(); ++i) {
    tabsBodies[i]->setActive(int(i) == index);
    tabsButtons[i]->get<engine::Image>()->colour = int(i) == index ? white : closedTabColour;
  }
  ResetEffectsContainer();
  ResetPassivesContainer();
  if (!hasHero()) return;
  if (currentTab == Tabs::Effects) FillEffectsContainer();
  if (currentTab == Tabs::Passives) FillPassivesContainer();
  if (currentTab == Tabs::Companions) ListCompanions();
  if (currentTab == Tabs::Main) refresh();
  play(sfx_changeTab);
}

void Sheet::frame() {
  // In shared raids and the tower, time goes on and the hero may gain a point meanwhile.
  if (currentTab == Tabs::Main && hasHero() && txt_PointsValue->text() != number(character->lvl))
    refresh();
  if (!_canReset || !KeyBinding::menusUseGamepad() || !engine::selection::reaches(object())) return;
  if (KeyBinding::Instance->InputData().WasPressed.Btn_Y.triggered()) ApplyUpgrades();
}

bool Sheet::goBack() {
  SkillHolder* const open = charSkill_selected->skillHolder;
  if (open && currentTab == Tabs::Main) {
    ShowDetails(selectSkillRoot->isActive() ? open : nullptr);
    play(sfx_changeTab);
    return true;
  }
  if (!_canReset || !KeyBinding::menusUseGamepad()) return false;
  ResetUpgrades();
  return true;
}

void Sheet::disabled() {
  if (!_canReset || !hasHero()) return;
  if (!engine::scenes::isUnloading(object().scene())) return ResetUpgrades();
  giveBackPoints();  // without ResetUpgrades, as the hero may continue in the next scene
  storeHeroLevel();
}

void Sheet::play(const Ref<engine::Sound>& clip) const {
  if (character && initialized && object().isActiveInHierarchy()) show::menuSound(clip);
}

void Sheet::keepFocusUsable(const Part& fallback) {
  if (!object().isActiveInHierarchy() || !engine::selection::reaches(object())) return;
  const auto selected = engine::selection::last();
  const auto control = selected ? selected->get<engine::Control>() : nullptr;
  if (!control || !control->isUsable()) engine::selection::set(fallback);
}

// --- Header and attributes ---

void Sheet::refresh() {
  UpdateSkills();
  UpdateStats();
  UpdateAttributes();
  if (charSkill_selected->skillHolder) ShowDetails(charSkill_selected->skillHolder);
}

// Stores the hero's level, which is 1 for a new hero with three skills of level 1. Skills from gear
// or from the floor do not count.
int Sheet::storeHeroLevel() {
  int level = -2;
  for (const Attribute& attribute : attributes) level += (*character).*attribute.points;
  for (const SkillType slot : skillSlots) {
    SkillHolder own{slots::learntSkill(character->charClass, slot), 0, CharacterStats::_null};
    const SkillHolder& shown = *playerOf(*character).GetSkill(slot);
    if (shown.skill == own.skill && shown.customLvlStat == own.customLvlStat)
      own.lvl = shown.lvl;  // includes levels that are not applied yet
    else
      own.LoadSkill();
    level += own.lvl;
  }
  Prefs::SetInt(classKey(keys::realLvl_, *character), level);
  return level;
}

void Sheet::UpdateStats() {
  if (!hasHero()) return;
  const Character& hero = *character;
  if (const auto input = PlayerInputManager::Instance)
    if (const auto badge = input->GetCharacterIcon(int(hero.charClass))) classIcon->picture = badge;
  txt_ClassTitle->text(GameManager::charClass(int(hero.charClass)));
  if (const std::string points = number(hero.lvl); points != txt_PointsValue->text()) {
    txt_PointsValue->text(points);
    engine::tween::kill(&txt_PointsValue->object(), true);
    if (initialized)
      engine::tween::punchScale(&txt_PointsValue->object(), {0.35f, 0.35f}, 0.3f, 4, 0.5f);
  }
  txt_lvlValue->text(number(storeHeroLevel()));
  xpProgress->fillAmount(hero.xp_cur / hero.xp_max);
  txt_xpValue->text(number(std::trunc(hero.xp_cur)) + "/" + number(std::trunc(hero.xp_max)));
  UpdateStatsLines();
}

void Sheet::UpdateAttributes() {
  if (!hasHero()) return;
  lockscreen_stats->setActive(attributeCap() < 1);
  for (const Attribute& attribute : attributes) {
    drawAttribute(*this, attribute, *character);
    (this->*attribute.button)
        ->object()
        .parent()
        ->get<engine::Button>()
        ->interactable(attributeCap() > 0);
  }
  ResetAttributeSelection(true);
  display::show(ButtonApply, _canReset);
  display::show(ButtonReset, _canReset);
  if (!charSkill_selected->skillHolder) keepFocusUsable(defSelected);
}

void Sheet::ResetAttributeSelection(bool selectState) {
  for (const Attribute& attribute : attributes) {
    const auto row = (this->*attribute.button)->object().parent();
    if (row != engine::selection::get()) continue;
    for (const auto& hint : row->getAll<ActivateOnSelectIfButton>())
      selectState ? hint->OnSelect() : hint->OnDeselect();
  }
}

// --- Spending ---

bool Sheet::hasOpenPoints(const Character& hero) {
  const auto sheet = GameManager::Instance ? GameManager::Instance->CSM : nullptr;
  return sheet && sheet->_canReset && sheet->character.get() == &hero;
}

bool Sheet::canSpendPoints(const Character& hero) {
  if (hero.lvl < 1) return false;
  const bool canTrain = std::ranges::any_of(attributes, [&](const Attribute& attribute) {
    const int points = hero.*attribute.points;
    return hero.lvl > points && points < attributeCap();
  });
  const int highest = Prefs::GetInt(CharactersBuidings[int(hero.charClass)]);
  return canTrain || std::ranges::any_of(skillSlots, [&](SkillType slot) {
           const SkillHolder* holder = playerOf(hero).GetSkill(slot);
           return holder && holder->skill && holder->customLvlStat == CharacterStats::_null &&
                  isBelowCap(*holder, highest) && hero.lvl >= skillPrice(*holder, &hero);
         });
}

void Sheet::UpgradeAttribute(int index) {
  int& points = (*character).*attributes[index].points;
  if (character->lvl < points + 1 || points >= attributeCap() + attributePointsPerBuildingLevel)
    return;
  character->lvl -= ++points;
  _canReset = true;
  refresh();
  play(sfx_upgradeAttribute);
}

void Sheet::UpgradeSkill() {
  _canReset = true;
  refresh();
  play(sfx_upgradeSkill);
}

void Sheet::ApplyUpgrades() {
  if (!hasHero()) return;
  Character& hero = *character;
  const std::string pointsKey = classKey(keys::curPoints, hero);
  if (const int spent = Prefs::GetInt(pointsKey) - hero.lvl; spent > 0)
    RaidSessionTracker::AddSkillPointsSpent(RaidSessionTracker::GetCharPrefsIndex(character),
                                            spent);
  const float experience = keptExperience(hero.xp_cur, hero.lvl);
  hero.UpdateXPmax();
  hero.xp_cur = experience;

  for (const Attribute& attribute : attributes)
    Prefs::SetInt(attribute.key(hero), hero.*attribute.points);
  Prefs::SetInt(pointsKey, hero.lvl);
  _canReset = false;
  for (const auto& line : skillLines()) line->Save();
  playerOf(hero).LoadDefault(false);  // skills from gear depend on attributes
  hero.realLvl = storeHeroLevel();
  hero.ctrl->LoadPrefs();  // also sends the change to other players
  hero.LoadPrefs();
  DungeonSaving::notePointsOf(hero);
  refresh();
  play(sfx_applyUpgrades);
}

void Sheet::giveBackPoints() {
  Character& hero = *character;
  for (const Attribute& attribute : attributes)
    hero.*attribute.points = Prefs::GetInt(attribute.key(hero));
  hero.lvl = Prefs::GetInt(classKey(keys::curPoints, hero));
  for (const auto& line : skillLines())
    if (line->skillHolder) line->skillHolder->LoadSkill();
  _canReset = false;
}

void Sheet::ResetUpgrades() {
  if (!hasHero()) return;
  giveBackPoints();
  playerOf(*character).LoadDefault(false);
  ShowDetails(nullptr);
  refresh();
  play(sfx_resetUpgrades);
}
