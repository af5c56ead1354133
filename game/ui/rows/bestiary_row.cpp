/*
 * Fills the bestiary's rows: places with their floors, the affixes of a creature, and the
 * creatures in the list. The Initialize of a place or affix row also keeps the data that later
 * calls use, so it has to run before clicks or SetActive. Clicking a place toggles its tick and
 * saves it in the preferences. Clicks on affixes and creatures change nothing here directly; they
 * go to the bestiary's managers.
 */
#include "game/ui/rows/bestiary_row.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/creature_details.h"
#include "game/flow/places.h"
#include "game/foundation/keys/bestiary.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/monsters/affix.h"
#include "game/monsters/affix_names.h"
#include "game/monsters/mob.h"
#include "game/ui/kit/display.h"
#include "game/ui/pages/bestiary_list.h"

COMPONENT(LocationDataUI, locIcon, locTitle, locFloors, Checkmark, activeColor, deactiveColor,
          OnPressCheckmark)
COMPONENT(UpgradeDataUI, upgrBg, upgrIcon, upgrTitle, upgrKilledText, upgrKilledCount,
          bgSprite_active, bgSprite_notActive, OnPressUpgrade)
COMPONENT(BestiaryObjectViewsHolder, mainBackground, lvlText, selectButton, previewIconBG,
          previewIcon, titleText, rankImage, rankProgressBG, rankProgress, scoreText, xpText,
          locationsContainer, rankRewardText, rankText, Select, TakeReward)

using engine::Ref;
using engine::texts::translate;
using Prefs = FileBasedPrefs;

// Relies on the order of Locations: WorldPlace is asked only about values before
// subloc_undeadTomb, so a new place that has to be opened must be declared before it.
bool isPlaceKnown(Locations location) {
  // For places inside other places, nothing is stored.
  return location >= Locations::subloc_undeadTomb || WorldPlace::isOpen(location);
}

// --- Places ---

std::string LocationDataUI::floorsText(int first, int last) {
  // A last floor of 99 means there is no upper limit. So 1 and 99 give the phrase for any floor, 5
  // and 99 the "after" phrase with 5, 7 and 7 a single floor, and 3 and 8 give "3-8" and the word
  // for floors.
  constexpr int open = 99;
  const auto word = [](const char* name) { return translate(std::string("UI/Words/") + name); };
  const std::string from = std::to_string(first);
  if (last == open && first == 1) return word("anyFloor");
  if (last == open) return word("after") + " " + from + word("rdFloor");
  if (last == first) return replaceAll(word("floorNumber"), "{[VALUE]}", from);
  return from + "-" + std::to_string(last) + " " + word("floors");
}

void LocationDataUI::Initialize(const LocationData& data) {
  const auto details = BestiaryDetailsManager::Instance;
  if (const auto* icon = details->allLocationIcons.find(data.location)) locIcon->picture = *icon;
  locTitle->text(translate("Locations/Titles/" + std::string(engine::enumName(data.location))));
  locFloors->text(floorsText(data.minFloor, data.maxFloor));
  // OnPressCheckmark builds its preference key from this.
  tempLoc = data.location;
  gamepadAutoScroller = object().getInParents<engine::ScrollView>();
}

void LocationDataUI::OnPressCheckmark() {
  // Flips `active` first, so that the next line saves the new state.
  ManualActivation(!active);
  Prefs::SetInt(keys::bestyLocationsSelected_ + engine::enumName(tempLoc), active);
}

void LocationDataUI::ManualActivation(bool value) {
  active = value;
  display::show(Checkmark, active);
  locTitle->colour = active ? activeColor : deactiveColor;
}

void LocationDataUI::OnSelectHighlight(bool select) {
  constexpr engine::Colour lit{1, 1, 1, 1}, plain{0.5f, 0.5f, 0.5f, 1};
  get<engine::Image>()->colour = select ? lit : plain;
  // The scroll value runs from 1 at the top to 0 at the bottom. With 5 rows, the third has index
  // 2, so depth is 2 / 4 and the value 0.5. A single row would divide by zero, hence the check for
  // fewer than 2.
  const int count = object().parent()->childCount();
  if (!select || !gamepadAutoScroller || count < 2) return;
  const float depth = float(object().siblingIndex()) / float(count - 1);
  gamepadAutoScroller->value({gamepadAutoScroller->value().x, std::clamp(1 - depth, 0.f, 1.f)});
}

// --- Affixes ---

void UpgradeDataUI::Initialize(Ref<Mob> creature, MobUppers affix) {
  // Stored before the early return below, as SetActive and clicks need both even if the affix has
  // no data.
  tempCreature = creature;
  upper = affix;
  const bool isPlain = affix == MobUppers::normal;
  if (isPlain) upgrKilledText->text("");
  const auto* data = MobUpgradesData::Instance->upgradesDictionary.find(affix);
  if (!data) return upgrTitle->text("--");
  upgrIcon->picture = data->icon;
  upgrTitle->text(titleOf(affix, *creature));
  upgrTitle->colour = data->color;
  upgrKilledCount->text(
      isPlain ? ""
              : std::to_string(Prefs::GetInt(keys::besty_upper_ + engine::enumName(affix) + "_" +
                                             creature->creatureID)));
}

void UpgradeDataUI::SetActive(bool active) {
  get<engine::Image>()->colour =
      active ? engine::Colour{0.5f, 0.5f, 0.5f, 0.3f} : engine::Colour{0, 0, 0, 0.3f};
  upgrBg->picture = active ? bgSprite_notActive : bgSprite_active;
  // Builds the title anew instead of appending to it, so repeated calls don't pile up the mark.
  upgrTitle->text(
      titleOf(upper, *tempCreature) +
      (active ? " <color=orange>[" + translate("UI/Words/selected") + "]</color>" : ""));
}

void UpgradeDataUI::OnPressUpgrade() {
  const auto details = BestiaryDetailsManager::Instance;
  details->ChangeActiveUpper(Ref(this));
  details->DrawCreatureDetails(tempCreature, upper);
}

// --- Creatures ---

void BestiaryObjectViewsHolder::Select() {
  BasicListAdapterBestiary::Instance->CreatureSelect(index);
}

void BestiaryObjectViewsHolder::TakeReward() {
  BasicListAdapterBestiary::Instance->OnRankRewardButtonClick(index);
}

Ref<engine::SceneObject> BestiaryObjectViewsHolder::reward() const {
  // Goes two levels up from the label, so the prefab's nesting must stay as it is.
  return rankRewardText ? rankRewardText->object().parent()->parent() : nullptr;
}
