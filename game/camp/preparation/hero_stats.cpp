#include "game/camp/preparation/hero_stats.h"

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/camp/preparation/hero_select.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/kept_raid.h"
#include "game/flow/rest.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/class_key.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/sfx.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/hero_values.h"
#include "game/heroes/statistics.h"
#include "game/items/equipment.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/kit/display.h"
#include "game/ui/rows/statistics_row.h"

COMPONENT(CharacterStats_CharsScreen, characters, CCM, UI, tabs_btns, tabs_bodies, classIcon,
          txt_ClassTitle, xpProgress, txt_xpValue, experienceHint, description_text, xpMod_label,
          xpMod_timer, xpMod_progress, xpMod_progress_active, xpMod_progress_inactive, txt_lvlValue,
          txt_hpValue, txt_mpValue, txt_damageValue, txt_defenceValue, txt_resPoisonValue,
          txt_resPertValue, txt_resBleedValue, txt_speedMove, txt_speedAttack, statsLine_Template,
          statsRoot, statsHeader_current, stats_toggle_allCharacters, stand, ChangeTab,
          Toggle_StatsAllCharacters)

using engine::coloured;
using engine::Ref;
using engine::texts::format;
using engine::texts::number;
using engine::texts::translate;
using engine::texts::upper;
using Prefs = FileBasedPrefs;
using Panel = CharacterStats_CharsScreen;
using Statistics = CharacterStatisticDatabase;
using Types = Statistics::StatisticTypes;

namespace {

constexpr char tabKey[] = "charsScreen_statsTab", allHeroesKey[] = "charStats_toggleAllChars";

void playTab(std::vector<Ref<engine::Sound>> ItemsShopManager::*sounds) {
  if (ItemsShopManager::Instance && SFXController::Instance)
    SFXController::Instance->PlaySFX((*ItemsShopManager::Instance).*sounds, 1);
}

}  // namespace

// --- Life ---

void Panel::created() { display::show(xpMod_label->object().parent(), false); }

void Panel::destroyed() { removeHero(); }

void Panel::Show(bool show) {
  display::show(UI, show);
  stats_toggle_allCharacters->setSilent(Prefs::GetInt(allHeroesKey, 1) == 1);
}

std::optional<Dung> Panel::GetDungeonData(int characterIndex) {
  const KeptRaid raid = KeptRaid::of(characterIndex);
  Dung run;
  std::string error;
  if (!raid.isWaiting() || !engine::json::load(run, raid.hero, &error)) return {};
  return run;
}

Ref<engine::Picture> Panel::GetCharacterIcon(int index) const {
  return characters.at(std::size_t(index))->icon;
}

// --- Tabs ---

void Panel::showTab(int index) {
  for (int i = 0; i < int(tabs_btns.size()); ++i) {
    const bool isChosen = i == index;
    engine::SceneObject& button = tabs_btns[std::size_t(i)]->object();
    button.get<engine::Image>()->colour =
        isChosen ? engine::Colour{1, 1, 1, 1} : engine::Colour{0.5f, 0.5f, 0.5f, 1};
    button.get<engine::RectTransform>()->realHeight(isChosen ? 67 : 62);
    tabs_bodies[std::size_t(i)]->setActive(isChosen);
  }
  currentTab = Tabs(index);
  Prefs::SetInt(tabKey, index);
}

void Panel::ChangeTab(int newTabIndex) {
  const bool isNew = int(currentTab) != newTabIndex;
  if (isNew) playTab(&ItemsShopManager::sfx_changeTab);
  showTab(newTabIndex);
  UpdateStats(CCM->classIndex, false, isNew);
}

void Panel::Toggle_StatsAllCharacters() {
  playTab(&ItemsShopManager::sfx_changeTabMain);
  Prefs::SetInt(allHeroesKey, stats_toggle_allCharacters->value());
  UpdateStats(CCM->classIndex, false, true);
}

// --- The hero ---

void Panel::UpdateStats(int characterIndex, bool changeTab, bool forcedUpdate) {
  const bool isShown = character && int(character->charClass) == characterIndex;
  if (!changeTab && !forcedUpdate && isShown) return;
  if (changeTab) showTab(std::clamp(Prefs::GetInt(tabKey), 0, int(tabs_btns.size()) - 1));
  CCM->SaveRealLvl();
  removeHero();
  createHero(characterIndex);
  txt_ClassTitle->text(upper(GameManager::charClass(characterIndex)));
  classIcon->picture = character->icon;
  const std::optional<Dung> run = GetDungeonData(characterIndex);
  drawExperience(characterIndex, run);
  if (currentTab == Tabs::Description) drawDescription(characterIndex);
  if (currentTab == Tabs::Attributes) drawAttributes(run);
  if (currentTab == Tabs::Stats) drawStatistics(bool(run));
}

void Panel::removeHero() {
  if (!character) return;
  for (const auto& blood : {character->cachedBloodParticle, character->cachedBloodParticleDirected})
    if (blood) engine::destroy(blood);
  engine::destroy(Ref(&character->object()));
}

namespace {

using Shop = ItemsShopManager;

struct Hands {
  Ref<SO_ItemWeapon> Shop::*weapon;
  Ref<SO_ItemShield> Shop::*second;  // null for berserkers
};
constexpr Hands handsOfClass[] = {{&Shop::Weapon_WARRIOR, &Shop::SecondWeapon_WARRIOR},
                                  {&Shop::Weapon_ARCHER, &Shop::SecondWeapon_ARCHER},
                                  {&Shop::Weapon_WIZARD, &Shop::SecondWeapon_WIZARD},
                                  {&Shop::Weapon_HUNTER, &Shop::SecondWeapon_HUNTER},
                                  {&Shop::Weapon_BERSERKER, nullptr},
                                  {&Shop::Weapon_NECROMANCER, &Shop::SecondWeapon_NECROMANCER}};

template <class Item>
void wear(Character& hero, Ref<Item>& slot, const Ref<Item>& item) {
  if (!item) return;
  slot = engine::as<Item>(Character::ItemCopy(item));
  if (slot->effects.empty()) slot->ChangeQuality(slot->Quality, true, true);  // adds its effects
  hero.EquipItem(slot);
}

void dress(Character& hero, const Shop& shop) {
  const Hands& hands = handsOfClass[int(hero.charClass)];
  wear(hero, hero.Head, shop.Head);
  wear(hero, hero.Body, shop.Body);
  wear(hero, hero.Weapon, shop.*hands.weapon);
  if (worn::isTwoHanded(hero.Weapon)) return;
  if (hands.second) return wear(hero, hero.Shield, shop.*hands.second);
  if (const auto& second = shop.SecondWeapon_BERSERKER)
    worn::holdSecond(hero, engine::as<SO_ItemWeapon>(Character::ItemCopy(second)));
}

// Adds everything else that the hero has got during the run.
void applyRaidGear(Character& hero, const Shop& shop, const Dung& run) {
  const auto wearMagic = [&]<class Item>(EquipmentSlots slot, Ref<Item>& field) {
    const auto kept = shop.keptGear().find(slot);
    if (kept == shop.keptGear().end()) return;
    field = engine::as<Item>(Character::ItemCopy(kept->second));
    hero.EquipArtifact(field);
  };
  wearMagic(EquipmentSlots::Ring_1, hero.Ring1);
  wearMagic(EquipmentSlots::Ring_2, hero.Ring2);
  wearMagic(EquipmentSlots::Art_1, hero.Art1);
  wearMagic(EquipmentSlots::Art_2, hero.Art2);
  wearMagic(EquipmentSlots::Art_3, hero.Art3);
  DungeonSaving::addPerks(run, hero);
}

// Returns the scale for the hero. Narrow screens show the scene larger, but have no more room
// between the panels.
float scaleOnNarrowScreens() {
  const auto camera = engine::CameraView::main();
  return camera ? std::min(camera->aspect() / (16 / 9.f), 1.f) : 1;
}

}  // namespace

// This hero is only shown: no control, no fights, no items from the store.
void Panel::createHero(int hero) {
  engine::SceneObject& home = stand ? *stand : CCM->object();
  character =
      engine::spawn(characters.at(std::size_t(hero)), {home.position(), home.angle()}, Ref(&home));
  resized();
  character->get<engine::Figure>()->rim.a = 0;
  character->get<PlayerController>()->SetController(false);
  character->Init();
  if (const auto shop = ItemsShopManager::Instance) {
    dress(*character, *shop);
    if (const auto run = GetDungeonData(hero)) applyRaidGear(*character, *shop, *run);
  }
  character->FullHP = false;  // true would load the items bought for the next run
  character->realLvl = Prefs::GetInt(classKey(keys::realLvl_, hero), 1);
}

void Panel::resized() {
  if (character) character->object().localScale(scaleOnNarrowScreens());
}

void Panel::drawExperience(int hero, const std::optional<Dung>& run) {
  character->lvl = Prefs::GetInt(classKey(keys::curPoints, hero));
  const int most = Character::GetXPmax(character->lvl);
  const int experience = run ? int(keptExperience(float(run->xp_cur), character->lvl)) : 0;
  xpProgress->fillAmount(float(experience) / float(most));
  txt_xpValue->text(number(experience) + "/" + number(most));
  display::show(experienceHint, character->lvl > 0);
}

// --- Description ---

void Panel::drawDescription(int hero) {
  constexpr const char* terms[] = {"WarriorDetails", "ArcherDetails",    "WizardDetails",
                                   "HunterDetails",  "BerserkerDetails", "NecromancerDetails"};
  std::string text = translate(std::string("Characters/Classes/") + terms[hero]), warning;
  if (!character->Weapon && !character->ShieldWeapon) warning = translate("UI/Heroes/Unarmed");
  if (const std::string place = DeadCharacterData::placeOf(hero); !place.empty())
    warning += (warning.empty() ? "" : " ") + format(translate("UI/Heroes/LostGear"), {place});
  if (!warning.empty()) text += "\n\n" + coloured("#FFB070", warning);
  description_text->text(text);
  OnCharacterSelected(hero);
}

// --- Attributes ---

void Panel::drawAttributes(const std::optional<Dung>& run) {
  Character& hero = *character;
  // At home, heroes recover their health, but not their mana.
  const float mana = std::ceil(hero.ST_max());
  const bool lacksMana = run && run->mp_cur < int(hero.ST_max());  // mp_cur is a whole number
  const std::string blow = number(float(blowDamage(hero)), "F1");
  txt_lvlValue->text(number(hero.realLvl));
  txt_hpValue->text(number(std::ceil(hero.HP_max())));
  txt_mpValue->text((lacksMana ? number(std::max(run->mp_cur, 0)) + " / " : "") + number(mana));
  txt_damageValue->text(
      hero.Weapon || hero.ShieldWeapon ? number(float(ownDamage(hero)), "F1") + "/" + blow : blow);
  txt_defenceValue->text(number(float(armourAgainstHits(hero)) * (1 + hero.defenceMod), "F0"));
  txt_resPoisonValue->text(number(hero.PoisonMaxFull(), "F1"));
  txt_resPertValue->text(number(hero.PertificationMaxFull(), "F1"));
  txt_resBleedValue->text(number(hero.BleedMaxFull(), "F1"));
  txt_speedMove->text(number(pace(hero), "F1") + "%");
  txt_speedAttack->text(number(hero.AttackSpeed(1, true) * 100, "F1") + "%");
}

// --- Statistics ---

namespace {

std::string timeText(int minutes) {
  return number(minutes / 60) + translate("UI/Words/hours_shortNoDot") + " " +
         number(minutes % 60) + translate("UI/Words/mins_shortNoDot");
}

// Shows the time in hours and minutes.
void fillTime(CharacterStatisticLine& line, const std::string& title, int minutes,
              const std::string& current) {
  line.Initialize(title, minutes / 60, true)
      ->AddPostfix(translate("UI/Words/hours_shortNoDot") + " " + number(minutes % 60) +
                   translate("UI/Words/mins_shortNoDot"))
      ->SetCurrent(current);
}

}  // namespace

void Panel::drawStatistics(bool isOnRun) {
  const bool all = stats_toggle_allCharacters->value();
  statsHeader_current->setActive(isOnRun || all);
  if (!_StatsDatabase)
    _StatsDatabase = engine::resources::find<Statistics>("Character_Statistic_Database");
  engine::destroyChildren(*statsRoot);
  for (const auto& [type, parts] : _StatsDatabase->Data()) {
    const int value = all ? Statistics::GetValue_AllHeroes(type) : Statistics::GetValue_Main(type);
    if (value < 1) continue;
    const int current = all       ? Statistics::GetValue_Main(type)
                        : isOnRun ? Statistics::GetValue_CurrentRaid(type)
                                  : -1;
    const auto line =
        engine::spawn(Ref(&statsLine_Template->object()), statsRoot)->get<CharacterStatisticLine>();
    line->object().name = engine::enumName(type);
    const std::string title = translate("Characters/Statistics/" + line->object().name);
    if (type == Types::timeInGame)
      fillTime(*line, title, value, current < (all ? 1 : 0) ? "" : timeText(current));
    else
      line->Initialize(title, value, all)->SetCurrent(current);
    line->SetChildData(parts.childsData);
  }
}

// --- Rest ---

// Stops the last routine first, as only one hero's rest is shown.
void Panel::OnCharacterSelected(int characterIndex) {
  const bool hasTavern = Prefs::GetInt(keys::bld_tavern) > 0;
  display::show(xpMod_label->object().parent(), hasTavern);
  stop(_restCoroutine);
  if (hasTavern) _restCoroutine = start(ShowRest(characterIndex));
}

engine::Routine Panel::ShowRest(int idx) {
  const auto isReady = [] { return TimeService::Instance && TimeService::Instance->IsInitialized; };
  if (!isReady()) ShowLoadingState();
  while (!isReady()) co_await engine::nextFrame();
  if (TimeService::Instance->IsOnline)
    co_await UpdateRestUI(idx);
  else
    ShowOfflineState();
}

namespace {

double secondsUntilRested(int hero) {
  const DateTime due =
      TimePrefs::LoadLastPlayedTime(hero) + TimePrefs::RestDelayHours() * ticksPerHour;
  return std::max(0., double(due - TimeService::Instance->UtcNow()) / double(ticksPerSecond));
}

std::string bonusOfTavern() {
  const int tavern = Prefs::GetInt(keys::bld_tavern);
  return number(tavern >= 6 ? 100 : tavern >= 2 ? 70 : 40);
}

}  // namespace

engine::Routine Panel::UpdateRestUI(int idx) {
  const double whole = TimePrefs::RestBuffMinutes();
  while (true) {
    CCM->UpdateRestTimers(idx);
    const double minutes = TimePrefs::LoadRestBuffRemaining(idx);
    if (minutes >= whole)
      showRest(
          "<color=yellow>" +
              upper(format(translate("UI/Shop/RestFull_Char"), {GameManager::charClass(idx)})) +
              "</color>\n<size=18>" +
              format(translate("UI/Shop/RestFull"),
                     {coloured("yellow", bonusOfTavern() + "%"),
                      coloured("yellow", number(std::trunc(minutes)))}) +
              "</size>",
          RestLabel::Alone);
    else if (minutes > 0)
      showInUse(minutes, minutes / whole);
    if (minutes > 0) co_return;
    co_await CountDown(secondsUntilRested(idx));
  }
}

void Panel::showInUse(double minutes, double share) {
  showRest(translate("Effects/Buffs/Rest") + ":\n<size=16>" +
               coloured("yellow", "(+" + bonusOfTavern() + "% XP)") + "</size>",
           RestLabel::WithTimer);
  xpMod_timer->text(FormatTime(minutes * 60));
  xpMod_progress->picture = xpMod_progress_active;
  xpMod_progress->fillAmount(float(share));
}

engine::Routine Panel::CountDown(double seconds) {
  ShowCooldownState();
  const double whole = TimePrefs::RestDelayHours() * 3600.;
  for (; seconds > 0; --seconds) {
    xpMod_timer->text(FormatTime(seconds));
    xpMod_progress->fillAmount(float(1 - seconds / whole));
    co_await engine::seconds(1);
  }
  co_await engine::nextFrame();
}

void Panel::ShowLoadingState() {
  showRest(translate("UI/Words/Loading") + "...", RestLabel::Alone);
}

void Panel::ShowOfflineState() {
  showRest(coloured("grey", translate("UI/Other/Rest_offline")), RestLabel::Alone);
}

void Panel::ShowCooldownState() {
  showRest(translate("UI/Other/Rest_cooldown") + ":", RestLabel::WithTimer);
}

void Panel::showRest(const std::string& text, RestLabel label) {
  xpMod_label->text(text);
  xpMod_timer->text("");
  xpMod_progress->picture = xpMod_progress_inactive;
  xpMod_progress->fillAmount(0);
  RestLabelState(label == RestLabel::WithTimer);
}

void Panel::RestLabelState(bool active) {
  display::show(xpMod_progress->object().parent(), active);
  engine::RectTransform& place = *xpMod_label->get<engine::RectTransform>();
  place.anchored = {active ? 24.f : 122.f, 0};
  place.size = {active ? -57.f : 138.f, 50};
}

std::string Panel::FormatTime(double seconds) {
  const int all = int(seconds), hours = all / 3600, minutes = all / 60 % 60;
  return hours > 0 ? format("{0:00}:{1:00}:{2:00}", {hours, minutes, all % 60})
                   : format("{0:00}:{1:00}", {minutes, all % 60});
}
