/*
 * Declares the component behind a creature's page and the struct that works out its numbers. The
 * handlers share the state fields: tempCreature, tempUpper and selectedLvl decide what the head
 * shows, while tab and itemTab tell what fills tabsContantRoot. created() must run first, as it
 * stores the preview size and connects the level controls. SelectTab then needs a creature, set by
 * ShowBestiaryDetails or creatureForManualSelect, because the methods that fill the tabs
 * dereference tempCreature.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/kinds.h"
#include "game/foundation/dictionary.h"
#include "game/items/forward.h"
#include "game/monsters/forward.h"
#include "game/monsters/saveable.h"

class AIBehaviorDatabase;
class BasicListAdapterBestiary;
class SkillsDataBase;
class UpgradeDataUI;
struct MobUpperData;

// The values of a creature with this affix and level.
struct CreatureValues {
  float health = 0, mana = 0, damage = 0;
  int armour = 0, experience = 0;

  // A creature without an affix still needs the data of MobUppers::normal, as the multipliers are
  // always applied.
  static CreatureValues of(const Mob& creature, const MobUpperData& affix, int level);
};

// The bestiary's page about one creature, and the window where hunters choose their prey.
class BestiaryDetailsManager : public engine::Component {
 public:
  // The values are indexes: DescrTabs into tabsButtons, ItemTabs into itemTabsButtons and the
  // lists of itemsOf. The names of DescrTabs also form the translation terms of the tab titles.
  NESTED_ENUM(DescrTabs, description = 0, locations = 1, upgrades = 2, skills = 3, drop = 4)
  NESTED_ENUM(ItemTabs, weapons = 0, armor = 1, helmets = 2, usables = 3, trash = 4)
  using Labels = std::vector<engine::Ref<engine::Label>>;
  using Images = std::vector<engine::Ref<engine::Image>>;
  using Buttons = std::vector<engine::Ref<engine::Button>>;
  using Items = std::vector<engine::Ref<SO_Item>>;

  // Set in created() and empty before that.
  static inline engine::Ref<BestiaryDetailsManager> Instance;

  engine::Ref<BasicListAdapterBestiary> listAdapter;
  // fillBehaviours leaves out a behaviour that has no entry here.
  engine::Ref<AIBehaviorDatabase> behDatabase;
  LocationSpriteDictionary allLocationIcons, mainLocationTiles;
  engine::Ref<engine::Picture> mainLocation_default;
  engine::Ref<engine::SceneObject> page;
  engine::Ref<engine::SceneObject> invitation;              // shown instead of the page
  std::vector<engine::Ref<engine::SceneObject>> listHints;  // hidden while the page is open
  engine::Ref<SkillsDataBase> skillsDB;

  // Header
  engine::Ref<engine::Image> img_creaturePreview, img_rankIcon, img_locationBackground;
  engine::Ref<engine::Label> txt_title, txt_score;
  Labels ranksCountText;                    // one for each of the five ranks
  Images ranksIconsText;                    // one for each of the five ranks
  // Entry 0 belongs to DescrTabs::locations, so an index is one less than the tab's value.
  Images tabsIcons, tabsIconsRankRequires;  // for the last four tabs
  // The number in each name is the count of kills that the bar leads up to.
  engine::Ref<engine::Image> img_scoreProgress1, img_scoreProgress50, img_scoreProgress200,
      img_scoreProgress350, img_scoreProgress500;
  std::vector<engine::Ref<engine::Picture>> ranksIcons;  // one for each of the five ranks

  // Values. Each has its own row.
  engine::Ref<engine::Label> txtDet_type, txtDet_xp, txtDet_hp, txtDet_mp, txtDet_damageType,
      txtDet_damage, txtDet_defType, txtDet_def, txtDet_pois, txtDet_pert, txtDet_bleed,
      txtDet_speedMove, txtDet_speedAtck, txtDet_lvlMin, txtDet_lvlMax;
  engine::Ref<engine::Image> imgDet_damageTypeIcon, imgDet_defTypeIcon;
  // Its limits also bound what can be typed into detLvl_inputField.
  engine::Ref<engine::Slider> detLvl_slider;
  engine::Ref<engine::TextInput> detLvl_inputField;
  engine::Ref<engine::Button> resistsListIndicator;
  engine::Ref<engine::Picture> resistsShow_on, resistsShow_off;
  engine::Ref<engine::Label> txtDet_resist_magic, txtDet_resist_light, txtDet_resist_dark,
      txtDet_resist_fire, txtDet_resist_ice, txtDet_resist_electro;

  // Tabs
  engine::Ref<engine::SceneObject> tabsContantRoot;
  // upperCountText is filled by fillAffixes alone and is emptied on every change of tab.
  engine::Ref<engine::Label> tabTitle, upperCountText;
  // InitializeItems pairs each item button with a list of itemsOf, which has five, so further
  // buttons would index past its end.
  Buttons tabsButtons, itemTabsButtons;  // five each
  engine::Ref<engine::SceneObject> tabsTemplate_descr, tabsTemplate_location, tabsTemplate_upgrades,
      tabsTemplate_skills, tabsTemplate_drop, tabsSpecial_perks_HunterPrey;
  engine::Ref<engine::ScrollView> scrollRootRect;
  engine::Ref<engine::SceneObject> itemTabsPanel, itemTabsPanel_ControllerIcon;
  engine::Colour colorPriorityNormal{1, 1, 1, 1}, colorPriorityUpper{1, 1, 1, 1},
      colorPriorityElite{1, 1, 1, 1}, colorPriorityChampion{1, 1, 1, 1},
      colorPriorityBoss{1, 1, 1, 1};

  engine::Ref<engine::Sound> sfx_showLocationsList, sfx_changeSortMod, sfx_showDetails,
      sfx_hideDetails, sfx_changeTabsMain, sfx_changeTabItems, sfx_prey_show, sfx_prey_hide;

  // Prey
  engine::Ref<engine::SceneObject> Window_SetPrey;  // child 1 is the window's body
  // Child i is the card of prey slot i; cards beyond the available slots are locked.
  engine::Ref<engine::SceneObject> Window_SetPrey_Container;

  // State
  engine::Ref<Mob> tempCreature, creatureForManualSelect;
  MobUppers tempUpper{};
  int selectedLvl = 1;
  // The width of the preview before any scaling.
  float defaultPreviewSize = 0;
  DescrTabs tab = DescrTabs::description;
  ItemTabs itemTab = ItemTabs::weapons;
  // The first item tab that has items, or 0 if none has.
  int itemsFirstIndex = 0;
  // Rebuilt whenever the drop tab is selected: cheapest first and without duplicates.
  Items tempItemsWeapons, tempItemsArmor, tempItemsHelmet, tempItemsUsables, tempItemsTrash;
  // windowShowed turns false when closing starts, not when the window is gone. canShowPreyScreen
  // is true only while the description tab holds a prey button.
  bool showResists = false, isShowed = false, windowShowed = false, canShowPreyScreen = false;

  void ShowBestiaryDetails(engine::Ref<Mob> creature);
  void HideBestiaryDetails();
  void SelectTab(int index);
  void DrawCreatureDetails(engine::Ref<Mob> creature, MobUppers upper);
  void ChangeActiveUpper(engine::Ref<UpgradeDataUI> active);
  void SwitchShowResist();
  void OnChangeSliderValue();
  void OnChangeInputFieldValue();
  void ReplaceResistTypeLabel(const engine::Ref<engine::Label>& resistValue);
  void ManualSelectCreature();
  engine::Colour colourOf(const Mob& creature) const;  // colour of its name
  // Found among the children of the tab's content, so the result is empty while another tab is
  // open.
  std::vector<engine::Ref<UpgradeDataUI>> affixRows() const;

  void InitializeItems();
  void SelectItemTab(int index);
  void SelectItemTab_Next();

  void Btn_ShowPreyScreen();
  void RedrawPreyScreen();
  // The index is a prey slot. Choosing the slot that already holds the creature releases it.
  void Btn_SetAsPrey(int index);
  void Btn_ClosePreyScreen();
  engine::Ref<Mob> TryGetCreatureByID(const std::string& creatureID) const;

  void created() override;

 private:
  void showPage(bool on);
  void setLevelRange();
  void drawHead(Mob& creature, const MobUpperData& affix);
  void drawRanks(const Mob& creature);
  void drawValues(Mob& creature, const MobUpperData& affix);
  void drawTypes(const Mob& creature);
  void drawResistances(const Mob& creature);

  void addText(const std::string& text);
  void addRankNeeded(int rank);
  void fillDescription();
  void fillLocations();
  void fillAffixes();
  void fillBehaviours();
  void addPreyButton();
  void showPreyButton(bool isPrey);
  // Points to one of the member lists. The index is not checked and must be from 0 to 4.
  Items* itemsOf(int tab);

  // Lives inside the spawned prey button, so it has to be cleared whenever the tab's content is
  // destroyed.
  engine::Ref<engine::Label> preyText_;
};
