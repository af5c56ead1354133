/*
 * Builds the bestiary's list from the creatures' assets and keeps it in step with sorting, filters
 * and progress. `gather` collects the creatures once. Choosing a column then leads through
 * TopPanelButtonSelect to UpdateLocationsList, which sorts and filters them into SortedMobs and
 * copies that order to Data, from which `fillRow` fills the rows the list asks for. An index loses
 * its meaning with each new order, so the chosen creature is also kept by its id in
 * `prevSelectedID`.
 */
#include "game/ui/pages/bestiary_list.h"

#include <set>

#include "engine/assets/folder.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/alphabet.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/widgets/recycling_list.h"
#include "game/camp/fortress/creature_details.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/counters.h"
#include "game/ui/kit/display.h"
#include "game/ui/rows/bestiary_row.h"
#include "game/ui/rows/creature_card.h"
#include "game/ui/rows/location_row.h"

COMPONENT(BasicListAdapterBestiary, bestyDetails, bestyLocs, bestyCounter, textNeedLibrary,
          locationPreviewTemplate, coinsEffectTemplate, defaultSelected, list,
          sfx_collectRankReward, sfx_collectRankRewardMain, sfx_rankRewardFinished,
          btn_collectAllRankRewards, btn_collectAllRankRewards_gamepadIconFill, rankColors,
          topPanelButtons, topPanel_controllerContainer, rootCanvas, TopPanelButtonSelect,
          OnCollectAllRankRewardsClick, Close, Back)

using engine::Colour;
using engine::Ref;
using engine::texts::translate;
using Prefs = FileBasedPrefs;

namespace {

// The stored number is the column plus one, negative if the order is reversed: -3 means column 2,
// reversed. Adding one gives column 0 a sign, too.
constexpr const char* sortKey = "bestySortType";
constexpr Colour otherRow{0, 0, 0, 0.35f}, dimmed{0.68f, 0.64f, 0.6f, 1};

// Decides how much is shown: at 0 there is no list, from 2 on the rows also show places, and from
// 5 on unknown creatures get rows, too.
int library() { return Prefs::GetInt(keys::bld_bestiary); }

bool isKnown(const Ref<Mob>& mob) { return mob->Rank() >= 1; }

}  // namespace

// --- Finding creatures ---

void BasicListAdapterBestiary::gather() {
  // The assets do not change during play, so a second call keeps what the first one found.
  if (!Mobs.empty() || !Bosses.empty()) return;
  std::set<std::string> ids;
  for (const char* folder : {"Mobs/", "Bosses/"})
    for (const auto& mob : engine::resources::allIn<Mob>(folder)) {
      const bool isTold =
          engine::texts::isKnown("Bestiary/MobsDescriptions/dscr_" + mob->creatureID);
      const bool isBoss = mob->mobPriority >= MobPriority::hero;
      // Such a creature lives in no listed place. It is taken up if it has a description.
      const bool isSecret = mob->locations.empty() && !isBoss;
      // The id is inserted last, so a creature that is skipped for another reason does not block a
      // later one with the same id. If two with the same id qualify, the first one stays, and
      // "Mobs/" is read first.
      if (mob->creatureID.empty() || mob->faction == c::Factions::Human || (isSecret && !isTold) ||
          !ids.insert(mob->creatureID).second)
        continue;
      (isBoss ? Bosses : Mobs).push_back(mob);
      // It is in Mobs as well. UpdateLocationsList hides it until it is known.
      if (isSecret) _SecretMobs.push_back(mob);
    }
}

Ref<Mob> BasicListAdapterBestiary::find(const std::string& creatureID) const {
  for (const auto* all : {&Mobs, &Bosses})
    for (const auto& mob : *all)
      if (mob->creatureID == creatureID) return mob;
  return {};
}

// Old versions stored the number of kills under the creature's id alone.
void BasicListAdapterBestiary::migrate() {
  constexpr const char* done = "renameMobs1.29";
  if (Prefs::GetInt(done) != 0) return;
  // This can raise a score but not lower it: a former 40 replaces 25, while a former 25 leaves 40
  // as it is. It needs the creatures from `gather`.
  for (const auto& mob : Mobs)
    if (const int former = Prefs::GetInt(mob->creatureID); former > mob->Score())
      Prefs::SetInt(keys::besty_count_ + mob->creatureID, former);
  Prefs::SetInt(done, 1);
}

void BasicListAdapterBestiary::created() { Instance = this; }

void BasicListAdapterBestiary::started() {
  gather();
  migrate();
  list->onFill.add(this, &BasicListAdapterBestiary::fillRow);
  // Must be set before the first column is chosen, since UpdateLocationsList does nothing until
  // then.
  started_ = true;
  int saved = 1;
  display::show(textNeedLibrary, library() == 0);
  if (library() > 0) {
    for (const auto& mob : Mobs) itemsDictionary[mob->creatureID] = mob;
    saved = Prefs::GetInt(sortKey, 1);
    // Choosing another column keeps the direction, so the stored one is set before the call below.
    inverseSort = saved < 0;
  }
  TopPanelButtonSelect(std::abs(saved) - 1);
}

// --- Order ---

void BasicListAdapterBestiary::TopPanelButtonSelect(int index) {
  index = std::clamp(index, 0, int(topPanelButtons.size()) - 1);
  const auto type = SortTypes(index);
  // The same column again reverses the order. A different one keeps the direction.
  if (type == sortType) inverseSort = !inverseSort;
  // Comes after the reversal, because the chosen header also shows the direction.
  showHeaders(type);
  sortType = type;
  if (library() >= 1) {
    // The index belongs to the old order. `fillKnown` finds the creature again by its id.
    selectedIndex = -1;
    Prefs::SetInt(sortKey, inverseSort ? -(index + 1) : index + 1);
    UpdateLocationsList();
  }
  if (playAudio) show::menuSound(bestyDetails->sfx_changeSortMod);
}

void BasicListAdapterBestiary::showHeaders(SortTypes chosen) {
  for (int i = 0; i < int(topPanelButtons.size()); ++i) {
    const engine::SceneObject& header = topPanelButtons[std::size_t(i)]->object();
    const bool isChosen = SortTypes(i) == chosen;
    // The first child is the header's plain look, the second its chosen look. Inside the latter, a
    // negative height scale turns the mark of the direction upside down.
    header.child(0)->setActive(!isChosen);
    header.child(1)->setActive(isChosen);
    header.child(1)->child(1)->localScale({1, inverseSort ? 1.f : -1.f});
  }
  if (!topPanel_controllerContainer) return;
  engine::SceneObject& frame = topPanel_controllerContainer->object();
  // The frame marks the chosen column for gamepads. It goes away with the details open, where L2
  // and R2 change tabs instead of columns.
  frame.setActive(KeyBinding::menusUseGamepad() && !bestyDetails->isShowed);
  frame.position(topPanelButtons[std::size_t(chosen)]->object().position());
}

// Rebuilds everything with the same column and direction, for example after another creature has
// been chosen.
void BasicListAdapterBestiary::ReloadListFull() {
  inverseSort = !inverseSort;  // TopPanelButtonSelect reverses it again
  TopPanelButtonSelect(std::abs(Prefs::GetInt(sortKey, 1)) - 1);
}

// Takes the creatures by value, so the order of the caller's list stays untouched. Equal creatures
// keep their order, as each step is stable. `rank` and `score` give the same order.
std::vector<Ref<Mob>> sortedForBestiary(std::vector<Ref<Mob>> all,
                                        BasicListAdapterBestiary::SortTypes type, bool inverse) {
  using enum BasicListAdapterBestiary::SortTypes;
  // Values that are pairs are compared by their first part, and by the second if that is equal.
  const auto by = [&](const auto& value) {
    std::ranges::stable_sort(all, std::less(), [&](const Ref<Mob>& mob) { return value(*mob); });
  };
  if (type == name)
    by([](const Mob& m) { return engine::texts::sortingKey(m.creatureLocalizedName.text()); });
  else if (type == rank || type == score)
    by([](const Mob& m) { return m.Score(); });
  else if (type == xp)
    by([](const Mob& m) { return std::pair(m.XP_price, m.normalLvl); });
  else
    by([](const Mob& m) { return std::pair(m.normalLvl, m.XP_price); });
  // Known creatures come first in both directions, so each group is reversed on its own. If A and
  // C are known and B and D are not, A B C D becomes A C B D, and reversed C A D B. Reversing the
  // whole list would put the unknown ones on top.
  const auto unknown = std::ranges::stable_partition(all, isKnown);
  if (inverse) {
    std::reverse(all.begin(), unknown.begin());
    std::ranges::reverse(unknown);
  }
  return all;
}

// --- The rows ---

void BasicListAdapterBestiary::UpdateLocationsList() {
  // TopPanelButtonSelect or other code may call this before `started` has gathered the creatures.
  if (library() == 0 || !started_) return;
  const auto panel = BestiaryUI::Instance;
  const bool ofMobs = panel->currentTab == BestiaryUI::BestiaryTabs::Mobs;
  const std::vector<Ref<Mob>> none;
  const auto& source = ofMobs                                                  ? Mobs
                       : panel->currentTab == BestiaryUI::BestiaryTabs::Bosses ? Bosses
                                                                               : none;
  SortedMobs = sortedForBestiary(source, sortType, inverseSort);
  const auto isHidden = [&](const Ref<Mob>& mob) {
    return !isKnown(mob) && contains(_SecretMobs, mob);
  };
  // Done before counting, so the total does not give away that there are secret creatures left to
  // find.
  std::erase_if(SortedMobs, isHidden);
  // Counted before the next filter, so the total includes creatures without a row. With 12 of 30
  // known and a library of 3, the counter reads "12/30" above 12 rows.
  const auto known = std::ranges::count_if(SortedMobs, isKnown);
  bestyCounter->text(std::to_string(known) + "/" + std::to_string(SortedMobs.size()));
  if (library() <= 4) std::erase_if(SortedMobs, [](const auto& mob) { return !isKnown(mob); });

  // Filled before the filter of places, so rewards of creatures that it hides are included.
  // `fillReward` and the partition below read this map.
  mobRankRewards.clear();
  for (const auto& mob : SortedMobs)
    if (mob->RankReward() >= 1 && mob->mobPrice >= 1) mobRankRewards[mob] = mob->RankReward();
  // Creatures with a reward move to the top. Within both groups the chosen order remains.
  if (coinsEffectTemplate)
    std::ranges::stable_partition(
        SortedMobs, [this](const Ref<Mob>& mob) { return mobRankRewards.contains(mob); });

  // The filter must be ready before `shows` is asked.
  if (!bestyLocs->initialized) bestyLocs->Initialize();
  std::erase_if(SortedMobs,
                [this](const Ref<Mob>& mob) { return !bestyLocs->shows(mob->locations); });
  std::vector<BestiaryObjectModel> items;
  // Row i shows SortedMobs[i]. CreatureSelect relies on this when it turns the index of a row into
  // a creature.
  for (const Ref<Mob>& mob : SortedMobs) items.push_back({mob});
  SetItems(std::move(items));
  // With the details open, the focus stays with the chosen row, which `readDetails` looks after.
  if (!bestyDetails->isShowed) focusFirst();
  UpdateCollectAllButton();
  panel->UpdateTabButtons();
}

void BasicListAdapterBestiary::SetItems(std::vector<BestiaryObjectModel> items) {
  // The data changes before the list is told, here and in the two methods below, because `fillRow`
  // reads Data by index.
  Data = std::move(items);
  list->reload(int(Data.size()));
}

void BasicListAdapterBestiary::AddItemsAt(int index,
                                          const std::vector<BestiaryObjectModel>& items) {
  Data.insert(Data.begin() + index, items.begin(), items.end());
  list->insertRows(index, int(items.size()));
}

void BasicListAdapterBestiary::RemoveItemsFrom(int index, int count) {
  // The range must lie within Data: `index + count` may be at most its size.
  Data.erase(Data.begin() + index, Data.begin() + index + count);
  list->removeRows(index, count);
}

void BasicListAdapterBestiary::OnDataRetrieved(const std::vector<BestiaryObjectModel>& items) {
  AddItemsAt(int(Data.size()), items);
}

void BasicListAdapterBestiary::RetrieveDataAndUpdate(int count) { start(retrieve(count)); }

engine::Routine BasicListAdapterBestiary::retrieve(int count) {
  co_await engine::nextFrame();
  std::vector<BestiaryObjectModel> items;
  for (const Ref<Mob>& mob : SortedMobs)
    if (int(items.size()) < count) items.push_back({mob});
  OnDataRetrieved(items);
}

// The list uses row objects again for other creatures. So `fill` must set everything that differs
// between creatures, for known and unknown ones alike, or a row would keep parts of its former
// content.
void BasicListAdapterBestiary::fillRow(engine::SceneObject& object, int index) {
  BestiaryObjectViewsHolder& row = *object.get<BestiaryObjectViewsHolder>();
  row.index = index;
  fill(row, *Data[std::size_t(index)].mob);
}

void BasicListAdapterBestiary::fill(BestiaryObjectViewsHolder& row, Mob& mob) {
  constexpr Colour grey{0.5f, 0.5f, 0.5f, 1}, black{0, 0, 0, 1};
  const bool known = mob.Rank() >= 1;
  for (const auto& image : {row.rankImage, row.rankProgressBG, row.rankProgress})
    display::show(image, known);
  row.selectButton->interactable(known);
  using Navigation = engine::Control::Navigation;
  // While the details are open, the arrow keys belong to `step` and must not move the focus to
  // another row.
  row.selectButton->navigation = bestyDetails->isShowed ? Navigation::None : Navigation::Automatic;
  row.titleText->text(mob.creatureLocalizedName.text());
  row.previewIcon->picture = portraitOf(mob);
  row.previewIcon->object().localAngle(float(mob.preview_bestiary_rot));
  row.previewIcon->object().localScale(mob.preview_bestiary_size);
  if (known) {
    fillKnown(row, mob);
  } else {
    row.mainBackground->colour = otherRow;
    row.selectButton->get<engine::Image>()->colour = dimmed;
    row.previewIconBG->colour = row.titleText->colour = grey;
    // Black turns the portrait into a silhouette, so an unknown creature keeps its secret.
    row.previewIcon->colour = black;
    row.lvlText->text("-");
    row.xpText->text("???");
    row.scoreText->text("-");
  }
  fillReward(row, mob);

  // Comes before the return below, as a row used again may still hold the places of another
  // creature.
  engine::destroyChildren(*row.locationsContainer);
  if (library() < 2) return;
  for (const LocationData& place : mob.locations) {
    // Places the player does not know yet are left out rather than shown as unknown.
    if (!isPlaceKnown(place.location)) continue;
    const auto* icon = bestyDetails->allLocationIcons.find(place.location);
    engine::spawn(locationPreviewTemplate, row.locationsContainer)
        ->get<LocationPreview>()
        ->Initialize(place.minFloor, place.maxFloor, icon ? *icon : nullptr);
  }
}

void BasicListAdapterBestiary::fillKnown(BestiaryObjectViewsHolder& row, Mob& mob) {
  constexpr Colour chosenRow{0, 0, 0, 0.6f}, white{1, 1, 1, 1}, chosenBack{1, 0.55f, 0, 1},
      otherBack{0.54f, 0.54f, 0.54f, 1};
  constexpr float killsForNext[] = {50, 200, 350, 500, 500};
  // Restores the index after a new order. TopPanelButtonSelect has set it to -1, and the creature
  // may now be in another row.
  if (!engine::texts::isBlank(prevSelectedID) && prevSelectedID == mob.creatureID)
    selectedIndex = row.index;
  const bool isChosen = selectedIndex == row.index;
  row.mainBackground->colour = isChosen ? chosenRow : otherRow;
  row.selectButton->get<engine::Image>()->colour = isChosen ? white : dimmed;
  row.previewIconBG->colour = isChosen ? chosenBack : otherBack;
  row.previewIcon->colour = white;

  // Kept from 1 to 5, as the tables below are read at `rank - 1`.
  const auto rank = std::size_t(std::clamp(mob.Rank(), 1, 5));
  row.rankImage->picture = bestyDetails->ranksIcons.at(rank - 1);
  // The background has the colour of the previous rank, so the bar seems to grow from one colour
  // into the next. Rank 1 has no previous one and takes the colour from the template, because this
  // row may still have that of another creature.
  row.rankProgressBG->colour =
      rank >= 2 ? rankColors.at(rank - 2)
                : list->rowTemplate->get<BestiaryObjectViewsHolder>()->rankProgressBG->colour;
  row.rankProgress->colour = rankColors.at(rank - 1);
  // The bar measures the whole score, not the part since the last rank: at rank 2, a score of 150
  // fills 150 / 200 = 0.75. Ranks 4 and 5 both measure against 500.
  row.rankProgress->fillAmount(float(mob.Score()) / killsForNext[rank - 1]);
  row.lvlText->text(std::to_string(mob.normalLvl));
  row.titleText->colour = bestyDetails->colourOf(mob);
  row.scoreText->text(moneyText(mob.Score()));
  row.xpText->text(std::to_string(mob.XP_price));
}

void BasicListAdapterBestiary::fillReward(BestiaryObjectViewsHolder& row, Mob& mob) {
  const auto pending = mobRankRewards.find(Ref(&mob));
  const bool pays = row.rankRewardText && pending != mobRankRewards.end();
  // The reward and the places take turns: a row shows one or the other.
  display::show(row.reward(), pays);
  display::show(row.locationsContainer, !pays);
  if (!pays) return;
  row.rankRewardText->text(moneyText(mob.GetRankRewardPayout()));
  const int paid = Prefs::GetInt(keys::besty_rankReward_ + mob.creatureID);
  // Rank 1 counts as paid even if nothing is stored. A reward up to rank 4 with nothing paid gives
  // 4 - 1 = 3 new ranks and the text "(x3)". A single new rank gets no number.
  const int ranks = pending->second - std::max(paid, 1);
  row.rankText->text(translate("Bestiary/Other/newRank") + "!" +
                     (ranks >= 2 ? " <color=yellow>(x" + std::to_string(ranks) + ")</color>" : ""));
}

// --- Choosing one ---

Ref<BestiaryObjectViewsHolder> BasicListAdapterBestiary::rowAt(int index) const {
  // The result may be empty, so callers test it before they use the row.
  const auto row = list->rowAt(index);
  return row ? row->get<BestiaryObjectViewsHolder>() : nullptr;
}

void BasicListAdapterBestiary::focusFirst() {
  const auto focus = engine::selection::last();
  // A focus that is already in the list stays, so a new order does not throw the player back to
  // the top.
  if (focus && focus->isActiveInHierarchy() && focus->isBelow(list->object())) return;
  const auto row = rowAt(0);
  // An empty list has no first row, so the focus goes to `defaultSelected`.
  engine::selection::set(row ? Ref(&row->selectButton->object()) : defaultSelected);
}

void BasicListAdapterBestiary::CreatureSelect(int index) {
  if (SortedMobs.empty()) return;
  index = std::clamp(index, 0, int(SortedMobs.size()) - 1);
  const auto mob = SortedMobs[std::size_t(index)];
  // Unknown creatures have no details to open, and the former choice stays.
  if (!isKnown(mob)) return;
  ResetSelectedIndex();
  selectedIndex = index;
  prevSelectedID = mob->creatureID;
  // Comes before the reload, so that the rows and the focus already follow the state of the open
  // details.
  bestyDetails->ShowBestiaryDetails(mob);
  // Colours the rows anew. This sets `selectedIndex` to -1 for a moment, and `fillKnown` restores
  // it from `prevSelectedID`, which must therefore be set by now.
  ReloadListFull();
}

void BasicListAdapterBestiary::CreatureSelectEvent(int index) {
  // This just scrolls. Choosing the creature is up to CreatureSelect.
  if (!SortedMobs.empty()) list->glideTo(std::clamp(index, 0, int(SortedMobs.size()) - 1));
}

void BasicListAdapterBestiary::ResetSelectedIndex() {
  selectedIndex = -1;
  // Cleared together with the index, as `fillKnown` would otherwise choose the creature again the
  // next time its row is filled.
  prevSelectedID.clear();
}
