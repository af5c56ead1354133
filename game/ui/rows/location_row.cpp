/*
 * Fills a world-map button and a small preview picture. One stored number per place, kept under
 * its enum name plus a suffix for endless raids, decides whether the place is open and doubles as
 * the record shown for endless raids. Init rebuilds the button's counter, and for an endless place
 * with a kept raid it adds that raid's floor and a ring of progress. The preview doesn't read the
 * stored numbers and shows what its caller passes in.
 */
#include "game/ui/rows/location_row.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/flow/kept_raid.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/prefs.h"
#include "game/heroes/chosen_class.h"

COMPONENT(LocationsClass, location, customTitleLocalization, customDescriptionLocalization, icon,
          pricePercents, Endless, BossArena, bossCustomString, iconImage, clearProgress, textRoot,
          textObj, myText)
COMPONENT(LocationPreview, floorTextBG, floorText, locationIcon)

using engine::Ref;
using engine::texts::translate;
using std::to_string;

namespace {

// A section of the ring for endless raids, which fills up to the next milestone above the record.
struct Milestone {
  int fromRecord, floors;
  engine::Colour colour;
};
// Sorted from the highest threshold down, because showRing takes the first match. The last entry
// starts at 0, so a record of 0 or more finds one.
constexpr Milestone milestones[] = {{50, 100, {0, 1, 0.5f, 1}},
                                    {25, 50, {0, 0.75f, 1, 1}},
                                    {10, 25, {1, 0, 0.8f, 1}},
                                    {5, 10, {1, 0.2f, 0, 1}},
                                    {0, 5, {1, 0.68f, 0, 1}}};

// The record must not be negative, or the search would run past the table. Init gets here only for
// open places, whose record is above 0. With a record of 30 and 20 cleared floors, the entry from
// 25 to 50 is taken and the share is 20 / 50 = 0.4.
void showRing(engine::Image& ring, int record, int cleared) {
  const Milestone& next =
      *std::ranges::find_if(milestones, [&](const Milestone& m) { return record >= m.fromRecord; });
  const float share = float(cleared) / float(next.floors);
  ring.object().parent()->setActive(true);
  ring.colour = next.colour;
  // A raid that is begun but not complete stays between 0.1 and 0.9, so that it looks neither
  // empty nor full: 1 of 50 floors gives 0.1 instead of 0.02. Shares of 0, or of 1 and above, pass
  // unchanged.
  ring.fillAmount(share > 0 && share < 1 ? std::clamp(share, 0.1f, 0.9f) : share);
}

// Above 0: the place is open. For endless raids, this is also the record.
int storedValue(const LocationsClass& entry) {
  return FileBasedPrefs::GetInt(engine::enumName(entry.location) +
                                (entry.Endless ? "Endless" : ""));
}

void showRecord(LocationsClass& entry, int place) {
  const int record = storedValue(entry);
  const KeptRaid raid = KeptRaid::of(classOfLeader(), place);
  // A floor of -1 means there is no kept raid to show. The ring then stays hidden, as Init has
  // switched its frame off.
  if (raid.floor == -1) return entry.myText->text(to_string(record));
  entry.myText->text("<color=orange>" + to_string(raid.floor) + "</color>\n\n" + to_string(record));
  if (entry.clearProgress) showRing(*entry.clearProgress, record, raid.clearedFloors);
}

std::string textOr(const engine::LocalText& custom, const char* family, Locations location) {
  // The test is on the resulting text, so a custom entry that yields nothing also falls back to
  // the place's own translation.
  const std::string text = custom.text();
  return text.empty() ? translate(family + engine::enumName(location)) : text;
}

// The order of the tests matters. Examples: 5 and 99 give "5+", 7 and 7 give "7", 1 and 10 give
// "10-", 5 and 10 give "5-10".
std::string floorRange(int first, int last) {
  constexpr int open = LocationPreview::noLastFloor;
  if (first >= 2 && last == open) return to_string(first) + "+";
  if (first == last) return to_string(first);
  if (first == 1) return to_string(last) + "-";
  return to_string(first) + (first >= 2 && last < open ? "-" + to_string(last) : "");
}

}  // namespace

std::string LocationsClass::Name() const {
  return textOr(customTitleLocalization, "Locations/Titles/", location);
}

std::string LocationsClass::Description() const {
  return textOr(customDescriptionLocalization, "Locations/Descriptions/", location);
}

bool LocationsClass::Opened() const { return storedValue(*this) > 0; }

std::string LocationsClass::Price() const {
  return Endless ? translate("UI/Words/EndlessDungeon") : "";
}

void LocationsClass::Init(int indexInWorldManager) {
  pricePercents = 0;
  if (iconImage) iconImage->colour = {0.8f, 0.8f, 0.8f, 0.8f};
  if (iconImage && icon) iconImage->picture = icon;
  if (clearProgress) clearProgress->object().parent()->setActive(false);
  // Removes the counter of an earlier call, so that a repeated Init doesn't stack a second one
  // under textRoot.
  if (myText) engine::destroy(Ref(&myText->object()));

  if (Opened() && (Endless || BossArena)) {
    const auto counter = engine::spawn(textObj, &object());
    counter->setParent(textRoot);
    myText = counter->get<engine::Label>();
    if (Endless) {
      showRecord(*this, indexInWorldManager);
    } else {
      const int level = FileBasedPrefs::GetInt(bossCustomString);
      // Level 1 or a missing entry leaves the counter blank; level 3 shows "3".
      myText->text(level > 1 ? to_string(level) : "");
    }
  }
  get<engine::Image>()->colour = {0.37f, 0.37f, 0.37f, 1};
}

void LocationPreview::Initialize(int startFloor, int endFloor, Ref<engine::Picture> icon) {
  locationIcon->picture = icon;
  // The icon is already set at this point, so a place without a range still gets its picture.
  if (startFloor == -1 && endFloor == -1) return floorText->object().parent()->setActive(false);
  // From 1 to 99 there is no limit worth showing, so the background is hidden and the label keeps
  // its old text.
  const bool everyFloor = startFloor == 1 && endFloor == noLastFloor;
  floorTextBG->setActive(!everyFloor);
  if (!everyFloor) floorText->text(floorRange(startFloor, endFloor));
}

void LocationPreview::InitializeAsMod(Ref<TowerMod> mod, bool showScore) {
  InitializeAsMod(to_string(mod->modScoreValue), mod->modIcon, showScore);
}

void LocationPreview::InitializeAsMod(const std::string& modScoreValue,
                                      Ref<engine::Picture> modIcon, bool showScore) {
  locationIcon->picture = modIcon;
  floorTextBG->setActive(showScore);
  if (showScore) floorText->text("<color=orange><size=12>+" + modScoreValue + "%</size></color>");
}
