// WorldManager: the information about the selected place.
#include "engine/core/types/enums.h"
#include "engine/core/types/type.h"
#include "engine/platform/game_services.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "game/flow/kept_raid.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/chosen_class.h"
#include "game/input/key_binding.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/ui/hud/counters.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/rows/location_row.h"

using engine::texts::translate;
using Prefs = FileBasedPrefs;

namespace {

std::string inCapitals(const char* term) { return engine::texts::upper(translate(term)); }

std::string nameOf(const LocationsClass& entry) { return engine::enumName(entry.location); }

std::string kindOf(const LocationsClass& entry) {
  if (!entry.BossArena && !entry.Endless) return "";
  return "<size=20><color=orange>- " +
         inCapitals(entry.BossArena ? "UI/Words/BossArena" : "UI/Words/EndlessDungeon") +
         " -</color></size>\n\n";
}

// Returns the floors that the hero has cleared there, or the record if there is no raid to resume.
std::string progressOf(const LocationsClass& entry, int place) {
  const KeptRaid raid = KeptRaid::of(classOfLeader(), place);
  const std::string title =
      "<u>" + entry.Name() + "</u>\n<color=orange>(" + translate("UI/ResultLines/FloorCleared");
  if (raid.floor == -1)
    return title + ":</color> <color=yellow>" +
           std::to_string(Prefs::GetInt(nameOf(entry) + "Endless")) +
           "</color><color=orange>)</color>";
  const int skipped = raid.skippedFloors();
  return title + ": " + std::to_string(raid.clearedFloors) + "</color>" +
         (skipped > 0 ? "<color=yellow>+" + std::to_string(skipped) + "</color>" : "") +
         "<color=orange>)</color>";
}

int recordOf(const LocationsClass& entry) {
  if (!entry.Endless) return 0;
  const bool isTower = entry.location == Locations::obsidianTower;
  return Prefs::GetInt((isTower ? "tower" : nameOf(entry)) + "_score");
}

std::string recordText(int record) {
  return translate("UI/Words/Record") + ": " + moneyText(record);
}

// Whether the place can be played online.
bool canBeShared(int place) {
  constexpr int shared[] = {1, 2, 5, 7, 9};
  return std::ranges::count(shared, place) && Prefs::GetInt(keys::BETAVERSION) == 0 &&
         !KeyBinding::isSplitScreen();
}

// Online, lost gear cannot be found.
std::string lostGearText(const std::string& names, int place) {
  const std::string text = engine::texts::format(translate("UI/World/LostGear"), {names});
  return canBeShared(place) ? text + " " + translate("UI/World/LostGearAlone") : text;
}

// Without a platform, there are no lists of the best players.
bool canCompareRecords() {
  return engine::services::provider() != engine::services::Provider::None;
}

// Also finds the label if the page around the button is hidden.
engine::Label& captionOf(const engine::SceneObject& button) {
  return *button.getInChildren<engine::Label>(engine::SceneObject::Inactive::Include);
}

}  // namespace

void WorldManager::UpdateMoney() {
  maxCoins->text(moneyText(Prefs::GetInt(keys::money)));
  maxGems->text(moneyText(Prefs::GetInt(keys::gems)));
}

void WorldManager::DrawDetails() {
  const LocationsClass& entry = selected();
  const bool isTower = entry.location == Locations::obsidianTower;
  UpdateMoney();
  Icon->picture = Icon2->picture = entry.icon;
  const int bossLevel = entry.BossArena ? Prefs::GetInt(entry.bossCustomString) : 0;
  locationTitle->text(entry.Name() + (bossLevel > 1 ? BossAI::LvlStr(bossLevel) : ""));
  std::string story = kindOf(entry) + entry.Description();
  if (bossLevel > 1)
    story += "\n\n" + engine::texts::format(translate("UI/World/BossLevel"), {bossLevel});
  if (const auto lost = lostGear_.find(&entry); lost != lostGear_.end())
    story += "\n\n<color=#FFB070>" + lostGearText(lost->second, locationIndex) + "</color>";
  if (const int record = recordOf(entry); record > 0 && !canCompareRecords())
    story += "\n\n<color=orange>" + recordText(record) + "</color>";
  locationDesc->text(story);
  locationPrice->text(entry.Price());
  locationTitle2->text(progressOf(entry, locationIndex));
  chosenMark->setParent(&entry.object(), engine::SceneObject::Keep::LocalPlace);
  chosenMark->siblingIndex(0);
  UpdateGamepadSettings();

  if (CoopButton) drawCoop();
  const bool continues = !entry.BossArena && KeptRaid::deepestHere(locationIndex).floor > 0;
  btn_Next->interactable(canBeStarted());
  closedNotice->setActive(!canBeStarted());
  captionOf(btn_Next->object())
      .text(isTower     ? inCapitals("UI/Words/Tower")
            : continues ? "<size=24>" + inCapitals("UI/Warning/Continue") + "</size>"
                        : inCapitals("UI/Words/Start"));
  drawRating();
}

void WorldManager::drawCoop() {
  display::show(CoopButton, selected().Endless);
  if (!selected().Endless) return;
  CoopButton->interactable(canBeShared(locationIndex));
  CoopButton->get<TipOnSelect>()->Active = !CoopButton->interactable();
  captionOf(CoopButton->object()).text(inCapitals("Network/BtnConnectToLobby"));
}

void WorldManager::drawRating() {
  const bool isShown = selected().Endless && canCompareRecords();
  but_rating->setActive(isShown);
  // Ends the description above the button.
  scrollView_locationDescription->get<engine::RectTransform>()->anchorMin.y = isShown ? 0.12f : 0;
  but_rating->get<engine::Image>()->colour = {0.27f, 0.27f, 0.27f, 1};
  std::string caption = inCapitals("UI/Words/Rating");
  if (const int record = recordOf(selected()); record > 0)
    caption += " <color=orange>(" + recordText(record) + ")</color>";
  captionOf(*but_rating).text(caption);
}
