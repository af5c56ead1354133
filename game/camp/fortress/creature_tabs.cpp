// BestiaryDetailsManager: the tabs of a creature's page.
#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/creature_details.h"
#include "game/foundation/keys/bestiary.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/heroes/chosen_class.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/monsters/affix.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/behaviour_db.h"
#include "game/monsters/mob.h"
#include "game/ui/kit/display.h"
#include "game/ui/pages/bestiary_list.h"
#include "game/ui/rows/bestiary_row.h"
#include "game/ui/rows/creature_card.h"
#include "game/ui/rows/item_short_data_ui.h"

using engine::Ref;
using engine::texts::translate, engine::texts::upper;
using Prefs = FileBasedPrefs;
using B = BEHAVIORS;

namespace {

constexpr engine::Colour lit{1, 1, 1, 1}, dimmed{0.5f, 0.5f, 0.5f, 1};

std::string unavailable() {
  return "<color=grey><i>" + translate("UI/Words/YetUnavailable") + "</i></color>";
}
std::string inRed(const std::string& text) { return "<color=red>" + text + "</color>"; }

// Returns 0 without a hunter, as other heroes cannot use the marks.
int preySlots() {
  const bool hasHunter = std::ranges::count(localClasses(), int(CharacterClasses::HUNTER)) > 0;
  return hasHunter ? Prefs::GetInt(keys::hunterPreyMax) : 0;
}

// Each slot is a separate saved entry, the shared prefix followed by the slot's index.
std::string preyKey(int index) { return keys::besty_prey_ + std::to_string(index); }
std::string storedPrey(int index) { return Prefs::GetString(preyKey(index), ""); }

}  // namespace

// --- Tabs ---

void BestiaryDetailsManager::SelectTab(int index) {
  // Done before anything is filled, since the fill methods read only tempCreature.
  if (creatureForManualSelect) tempCreature = creatureForManualSelect;
  // With five buttons an index of 7 becomes 4 and -1 becomes 0.
  index = std::clamp(index, 0, int(tabsButtons.size()) - 1);
  // A hidden button means that the creature has no such tab, for example upgrades on a boss, so
  // the description opens instead. The button's own state is asked, not that of its parents.
  tab = tabsButtons[std::size_t(index)]->object().isActive() ? DescrTabs(index)
                                                             : DescrTabs::description;
  for (int i = 0; i < int(tabsButtons.size()); ++i)
    tabsButtons[std::size_t(i)]->get<engine::Image>()->colour = DescrTabs(i) == tab ? lit : dimmed;
  engine::destroyChildren(*tabsContantRoot);
  // The label was destroyed with the content above. Clearing it and canShowPreyScreen keeps the
  // prey methods from using a button that is gone; addPreyButton sets both again.
  preyText_ = nullptr;
  canShowPreyScreen = false;
  upperCountText->text("");
  display::show(itemTabsPanel, tab == DescrTabs::drop);
  display::show(itemTabsPanel_ControllerIcon,
                tab == DescrTabs::drop && KeyBinding::menusUseGamepad());
  // On the drop tab the scroll area ends at 85% of the height, which leaves the top to the item
  // tabs.
  scrollRootRect->get<engine::RectTransform>()->anchorMax.y = tab == DescrTabs::drop ? 0.85f : 1;
  scrollRootRect->value({0, 1});
  tabTitle->text(upper(translate("Bestiary/TabsTitles/" + std::string(engine::enumName(tab)))));
  switch (tab) {
    case DescrTabs::description:
      fillDescription();
      break;
    case DescrTabs::locations:
      fillLocations();
      break;
    case DescrTabs::upgrades:
      fillAffixes();
      break;
    case DescrTabs::skills:
      fillBehaviours();
      break;
    case DescrTabs::drop:
      InitializeItems();
      // InitializeItems has to run first, because it fills the lists and finds itemsFirstIndex.
      SelectItemTab(itemsFirstIndex);
      break;
  }
  show::menuSound(sfx_changeTabsMain);
}

void BestiaryDetailsManager::addText(const std::string& text) {
  engine::spawn(tabsTemplate_descr, tabsContantRoot)->get<engine::Label>()->text(text);
}

void BestiaryDetailsManager::addRankNeeded(int rank) {
  // The suffix is joined straight to the number, so any space between them must come from the
  // translation.
  addText(inRed(translate("UI/Words/Requires") + " " + std::to_string(rank) +
                translate("UI/Words/rdRank")));
}

void BestiaryDetailsManager::fillDescription() {
  const std::string term = "Bestiary/MobsDescriptions/dscr_" + tempCreature->creatureID;
  // A creature whose term has no translation gets the greyed text for something not yet available.
  addText(engine::texts::tryTranslate(term).value_or(unavailable()));
  // Without prey slots the tab ends after the description. With slots, rank 3 brings the button,
  // and a lower rank brings two lines that name what is missing.
  if (preySlots() < 1) return;
  if (tempCreature->Rank() >= 3) return addPreyButton();
  addText(translate("UI/Other/HunterPrey_notActive") + ":");
  addRankNeeded(3);
}

void BestiaryDetailsManager::fillLocations() {
  constexpr int libraryLevel = 2;
  if (Prefs::GetInt(keys::bld_bestiary) < libraryLevel) {
    const std::string needed =
        replaceAll(translate("UI/Other/RequiresBuilding"), "{[LVL]}", std::to_string(libraryLevel));
    // The text has two placeholders: the level was filled in above, and the building's translated
    // name goes in here.
    return addText(
        inRed(replaceAll(needed, "{[BUILDING]}", translate("Fortress/Buildings/Library"))));
  }
  for (const LocationData& place : tempCreature->locations)
    if (isPlaceKnown(place.location))
      engine::spawn(tabsTemplate_location, tabsContantRoot)
          ->get<LocationDataUI>()
          ->Initialize(place);
  // SelectTab emptied the content beforehand, so a count of zero means that none of the creature's
  // places is known yet.
  if (tabsContantRoot->childCount() == 0) addText(unavailable());
}

// --- Affixes ---

static bool canHave(const Mob& creature, const MobUpperData& affix) {
  // May be null. Then no behaviour counts as listed, so an affix that requires one is refused,
  // while the excluded ones cannot rule it out.
  const auto ai = creature.get<AIController>();
  const auto isListed = [&](B behaviour) { return ai && contains(ai->behaviorsList, behaviour); };
  // With exceptThisClass set, customClass names the class that cannot take the affix.
  if (affix.exceptThisClass && creature.mobClass == affix.customClass) return false;
  if (affix.onlyBig && !creature.isBigMonster) return false;
  // One excluded behaviour is enough to refuse. Of the required ones a single match is enough, and
  // an empty list requires nothing.
  if (std::ranges::any_of(affix.EXCEPT_BEHAVIORS, isListed)) return false;
  return affix.REQUIRED_BEHAVIORS.empty() ||
         std::ranges::any_of(affix.REQUIRED_BEHAVIORS, isListed);
}

void BestiaryDetailsManager::fillAffixes() {
  const Mob& creature = *tempCreature;
  if (creature.Rank() < 2) return addRankNeeded(2);
  // Adds no text, as drawRanks hides this tab's button for such creatures and SelectTab then opens
  // the description.
  if (creature.mobPriority >= MobPriority::hero) return;
  // Only normal creatures can take affixes here; elite and upper ones get a line of text in place
  // of the list.
  if (creature.mobPriority != MobPriority::normal)
    return addText(inRed(translate(creature.mobPriority == MobPriority::elite
                                       ? "Bestiary/Other/eliteUpgrades"
                                       : "Bestiary/Other/upperedUpgrades")));
  // These two creatures are limited to the row without an affix.
  const bool onlyPlain = creature.creatureID == "bugFireYoung" || creature.creatureID == "dummy";
  int possible = 0, shown = 0;
  for (const auto& [affix, data] : MobUpgradesData::Instance->upgradesDictionary) {
    const bool isPlain = affix == MobUppers::normal;
    if (!canHave(creature, data) || (onlyPlain && !isPlain)) continue;
    // Counted before the check for discovery, so the total includes affixes not met yet. With
    // eight possible, the plain row among them, and two affixes met, the counter shows 3 of 8.
    ++possible;
    if (!isPlain &&
        Prefs::GetInt(keys::besty_upper_ + engine::enumName(affix) + "_" + creature.creatureID) < 1)
      continue;
    ++shown;
    const auto row = engine::spawn(tabsTemplate_upgrades, tabsContantRoot)->get<UpgradeDataUI>();
    row->Initialize(tempCreature, affix);
    // Marks the affix that the head is showing, which keeps the mark right after leaving the tab
    // and coming back.
    row->SetActive(affix == tempUpper);
  }
  upperCountText->text(std::to_string(shown) + " " + translate("UI/Words/ofCount") + " " +
                       std::to_string(possible));
}

std::vector<Ref<UpgradeDataUI>> BestiaryDetailsManager::affixRows() const {
  return tabsContantRoot->getAllInChildren<UpgradeDataUI>();
}

// Only moves the mark and plays the sound. It does not change tempUpper or redraw the head;
// DrawCreatureDetails does that.
void BestiaryDetailsManager::ChangeActiveUpper(Ref<UpgradeDataUI> active) {
  for (const auto& row : affixRows()) row->SetActive(row == active);
  show::menuSound(sfx_changeTabItems);
}

// --- Behaviours ---

// Returns the abilities that an affix adds.
static std::vector<B> taughtBy(MobUppers affix, const Mob& creature, const std::vector<B>& own) {
  std::vector<B> taught;
  switch (affix) {
    case MobUppers::ghostly:
      return {B::NO_BODY};
    case MobUppers::big:
    case MobUppers::strong:
      taught = {B::STRENGTH_ATTACK};
      // The second ability is added only for a creature that already fights at a distance, which
      // is why its own list is passed in.
      if (contains(own, B::COMBAT_DISTANCE)) taught.push_back(B::STRENGTH_DISTANCE);
      return taught;
    case MobUppers::poison_1:
      return {B::POISON_ATTACK};
    case MobUppers::poison_2:
      taught = {B::POISON_ATTACK};
      // The stronger poison brings this ability to animals and mutants only; other classes get
      // just the poison attack.
      if (creature.mobClass == MobClassess::animal || creature.mobClass == MobClassess::mutant)
        taught.push_back(B::SPAWN_SELF_ON_DIE);
      return taught;
    case MobUppers::vampire:
      return {B::VAMPIRE};
    case MobUppers::cursed:
      return {B::MELEE_ATTACK_DEBUFF, B::USE_MAGIC_DEBUFF};
    case MobUppers::explosion:
      return {B::EXPLORATION_ON_DIE};
    default:
      return {};
  }
}

void BestiaryDetailsManager::fillBehaviours() {
  if (tempCreature->Rank() < 3) return addRankNeeded(3);
  const auto ai = tempCreature->get<AIController>();
  // A creature without an AIController leaves the tab empty.
  if (!ai) return;
  // Takes either of the two behaviour tables. A behaviour missing from its table is skipped
  // without a row.
  const auto add = [this](const auto& known, auto behaviour) {
    if (const auto* data = known.find(behaviour))
      engine::spawn(tabsTemplate_skills, tabsContantRoot)
          ->template get<AIBehaviorDataUI>()
          ->Initialize(behaviour, *data);
  };
  // A copy, because sorting the original would reorder the creature's own behaviours.
  std::vector<B> own = ai->behaviorsList;
  // WALKABLE is mapped to -1 to put it ahead of the others, which follow in the order of their
  // enum values.
  std::ranges::sort(own, std::less(), [](B b) { return b == B::WALKABLE ? -1 : int(b); });
  for (const B behaviour : own) add(behDatabase->behaviors, behaviour);
  for (const ADDITIONAL_BEHAVIORS behaviour : ai->additional_behaviorsList)
    add(behDatabase->behaviorsAdditional, behaviour);
  // Abilities the creature has anyway are left out, so none is listed twice.
  for (const B behaviour : taughtBy(tempUpper, *tempCreature, own))
    if (!contains(own, behaviour)) add(behDatabase->behaviors, behaviour);
  constexpr auto stuns = ADDITIONAL_BEHAVIORS::STUN_CHANCE;
  // Handled apart from taughtBy, since the stun chance belongs to the other enum and that function
  // returns only BEHAVIORS.
  if (tempUpper == MobUppers::strong && !contains(ai->additional_behaviorsList, stuns))
    add(behDatabase->behaviorsAdditional, stuns);
}

// --- What it drops ---

BestiaryDetailsManager::Items* BestiaryDetailsManager::itemsOf(int index) {
  // The order must match ItemTabs, as the tab's value is the index.
  Items* all[] = {&tempItemsWeapons, &tempItemsArmor, &tempItemsHelmet, &tempItemsUsables,
                  &tempItemsTrash};
  return all[index];
}

void BestiaryDetailsManager::InitializeItems() {
  const int count = int(itemTabsButtons.size());
  // The lists still hold the items of the creature shown before.
  for (int i = 0; i < count; ++i) itemsOf(i)->clear();
  for (const auto* drops : {&tempCreature->dropItems, &tempCreature->dropTrash})
    for (const Ref<SO_Item>& item : *drops) {
      // The checks are independent of each other, and an item that matches none of the five types
      // is not listed at all.
      if (engine::as<SO_ItemWeapon>(item)) tempItemsWeapons.push_back(item);
      if (engine::as<SO_ItemBody>(item)) tempItemsArmor.push_back(item);
      if (engine::as<SO_ItemHead>(item)) tempItemsHelmet.push_back(item);
      if (engine::as<SO_ItemUsable>(item)) tempItemsUsables.push_back(item);
      if (engine::as<SO_ItemTrash>(item)) tempItemsTrash.push_back(item);
    }
  itemsFirstIndex = 0;
  // Runs backwards so that the last assignment to itemsFirstIndex is the lowest filled tab: with
  // only armour and trash it is set to 4, then to 1.
  for (int i = count - 1; i >= 0; --i) {
    Items& items = *itemsOf(i);
    display::show(itemTabsButtons[std::size_t(i)], !items.empty());
    if (!items.empty()) itemsFirstIndex = i;
    // The sort is stable, so items of equal price stay in drop order, with dropItems ahead of
    // dropTrash.
    std::ranges::stable_sort(items, std::less(), [](const auto& item) { return item->Price(); });
    // Keeps the first of each repeated item. An item that is in both drop lists is therefore shown
    // once.
    Items once;
    for (const auto& item : items)
      if (!contains(once, item)) once.push_back(item);
    items = once;
  }
}

void BestiaryDetailsManager::SelectItemTab(int index) {
  // An index outside the buttons opens the first tab, unlike SelectTab, which clamps to the
  // nearest.
  if (index < 0 || index >= int(itemTabsButtons.size())) index = 0;
  itemTab = ItemTabs(index);
  // The colour goes on the button's first child here, not on the button itself as in SelectTab.
  for (int i = 0; i < int(itemTabsButtons.size()); ++i)
    itemTabsButtons[std::size_t(i)]->object().child(0)->get<engine::Image>()->colour =
        i == index ? lit : dimmed;
  // Needed even though SelectTab clears the content too, because switching between item tabs comes
  // directly here.
  engine::destroyChildren(*tabsContantRoot);
  // Below rank 3 the item tabs stay usable, but each shows the needed rank in place of its items.
  if (tempCreature->Rank() < 3)
    addRankNeeded(3);
  else
    for (const auto& item : *itemsOf(index))
      engine::spawn(tabsTemplate_drop, tabsContantRoot)
          ->get<ItemShortDataUI>()
          ->Initialize(item, 1);
  show::menuSound(sfx_changeTabItems);
}

void BestiaryDetailsManager::SelectItemTab_Next() {
  const int count = int(itemTabsButtons.size()), first = int(itemTab);
  int next = (first + 1) % count;
  // Skips hidden tabs and wraps around: from tab 3 with tab 4 hidden it tries 4, then 0. If no
  // other tab is visible, it stops at the current one, which ends the loop.
  while (next != first && !itemTabsButtons[std::size_t(next)]->object().isActiveInHierarchy())
    next = (next + 1) % count;
  SelectItemTab(next);
}

// --- Prey ---

void BestiaryDetailsManager::addPreyButton() {
  const auto button = engine::spawn(tabsSpecial_perks_HunterPrey, tabsContantRoot);
  const std::function<void()> open = [this] { Btn_ShowPreyScreen(); };
  button->get<engine::Button>()->onClick.add(this, open);
  // Has to be set before showPreyButton below, which does nothing without it.
  preyText_ = button->getInChildren<engine::Label>();
  bool isPrey = false;
  // The creature may be in any slot, so all the available ones are checked.
  for (int i = 0; i < preySlots(); ++i) isPrey |= storedPrey(i) == tempCreature->creatureID;
  showPreyButton(isPrey);
  canShowPreyScreen = true;
}

void BestiaryDetailsManager::showPreyButton(bool isPrey) {
  // The label is gone once another tab is open, and Btn_SetAsPrey can still call this.
  if (!preyText_) return;
  preyText_->text(isPrey ? upper(translate("UI/Other/HunterPrey_active"))
                         : translate("UI/Other/HunterPrey_notActive"));
  preyText_->colour = isPrey ? engine::Colour{1, 0.5f, 0, 1} : lit;
}

void BestiaryDetailsManager::Btn_ShowPreyScreen() {
  // The exchange marks the window as open and tells whether it already was, so a second press does
  // nothing. It is not reached if the button is missing, which leaves windowShowed false.
  if (!canShowPreyScreen || std::exchange(windowShowed, true)) return;
  const auto body = Window_SetPrey->child(1);
  // Stops a closing animation that may still run on the same body before the opening one starts at
  // 0.9.
  engine::tween::kill(body);
  body->localScale(0.9f);
  engine::tween::scale(body, {1, 1}, 0.2f);
  display::show(Window_SetPrey, true);
  RedrawPreyScreen();
  show::menuSound(sfx_prey_show);
}

void BestiaryDetailsManager::RedrawPreyScreen() {
  for (int i = 0; i < Window_SetPrey_Container->childCount(); ++i) {
    const auto card = Window_SetPrey_Container->child(i)->get<BestiaryCreaturePreview>();
    // With two slots and four cards, cards 0 and 1 show their stored prey and cards 2 and 3 are
    // locked.
    if (i < preySlots())
      card->SetCreature(TryGetCreatureByID(storedPrey(i)));
    else
      card->SetLocked();
  }
}

void BestiaryDetailsManager::Btn_SetAsPrey(int index) {
  if (!windowShowed) return;  // already closing
  bool isPrey = false;
  if (tempCreature) {
    const std::string& id = tempCreature->creatureID;
    // Must be read before the loop below clears the entries. With the creature in slot 0, choosing
    // slot 2 moves it there, and choosing slot 0 again only removes it.
    isPrey = storedPrey(index) != id;
    // Clearing each slot that holds the creature keeps it from occupying two at once.
    for (int i = 0; i < Window_SetPrey_Container->childCount(); ++i)
      if (storedPrey(i) == id) Prefs::SetString(preyKey(i), "");
    // Replaces whatever creature the slot held before.
    if (isPrey) Prefs::SetString(preyKey(index), id);
  }
  // Redrawn before closing, so the cards show the new choice while the window animates away.
  RedrawPreyScreen();
  Btn_ClosePreyScreen();
  showPreyButton(isPrey);
}

void BestiaryDetailsManager::Btn_ClosePreyScreen() {
  // Clearing the flag at once makes a second close, or a choice made during the animation, do
  // nothing.
  if (!std::exchange(windowShowed, false)) return;
  show::menuSound(sfx_prey_hide);
  const auto body = Window_SetPrey->child(1);
  engine::tween::kill(body, true);
  engine::tween::punchScale(body, {0.1f, 0.1f}, 0.3f).onEnd([this, body] {
    body->localScale(1);
    // The window may have been opened again while the animation ran; hiding it then would close
    // the new one.
    if (!windowShowed) display::show(Window_SetPrey, false);
  });
}
