// GameManager: what the heroes are told and given as a floor begins.
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/quests.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/purse.h"
#include "game/dungeon/run/run_display.h"
#include "game/flow/fading.h"
#include "game/flow/places.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/tutorials.h"
#include "game/foundation/prefs.h"
#include "game/items/equipment.h"
#include "game/net/dungeon_network_manager.h"
#include "game/persistence/dungeon_saving.h"
#include "game/ui/popups/popup_events_manager.h"

void GameManager::ShowHelloMessage() {
  FileBasedPrefs::SetInt("helloWorld", 1);
  FileBasedPrefs::SetInt(keys::tutorialCheck, 1);
  if (FileBasedPrefs::GetInt(keys::bld_base, 0) == 0) FileBasedPrefs::SetInt(keys::bld_base, 1);
  if (const auto popup = PopupEventsManager::Instance())
    popup->ShowPopup("Quests/Messages/GreatJob", "UI/Pause/HelloWorldText");
  FileBasedPrefs::ManualySave();
}

void GameManager::HelloWorldClose() {
  display::show(HelloWorldGo, false);
  engine::time::scale(1);
  ChangeState(ScreenStates::GAME);
}

namespace {

// The reward for those who have crossed the last place of the story. Friends may only have taken
// him along.
void finishStory(const GameManager& run) {
  if (run.location != Locations::ruins || run.curDungLvl != 6 || !WorldPlace::isStoryOver() ||
      FileBasedPrefs::GetInt("campaignComplete", 0) != 0)
    return;
  FileBasedPrefs::SetInt("campaignComplete", 1);
  if (const auto popup = PopupEventsManager::Instance())
    popup->ShowPopup("Quests/Messages/GreatJob", "Quests/Messages/BorderlandsComplete",
                     engine::resources::find<SO_Item>("Items/Usables/RunePortal_Camp"));
  DungeonSaving::noteExchange();  // it is given only once
}

}  // namespace

void GameManager::StartInv1() {
  // It praises what he did in the first dungeon. Each time he left that one early, it counted as a
  // raid. Saves that are loaded do not know who was greeted, but they know his raids.
  constexpr int mostRaidsOfNewcomers = 3;
  if (location == Locations::catacombs && FileBasedPrefs::GetInt(keys::tutorialComplete, 0) == 1 &&
      FileBasedPrefs::GetInt("helloWorld", 0) == 0 &&
      FileBasedPrefs::GetInt(keys::maxRaids, 0) <= mostRaidsOfNewcomers)
    ShowHelloMessage();
  if (_isConnected && !_isServer && DungeonNetworkManager::Instance)
    DungeonNetworkManager::Instance->GetCurDeepFromNetwork();
  if (ShowLocationTitle) {
    const std::string custom = customTitleIDLocalized.text();
    FloorMessages::ShowMessage(custom.empty() ? display::floorTitle(*this, true) : custom,
                               ShowFloorNameSound, customTitleShowedDelay);
  }
  finishStory(*this);
  later("StartInv2", 2.4, [this] { StartInv2(); });
  // Elsewhere he could go back to the floor where it lay, and have it gathered again.
  const bool isLeftBehind =
      _isConnected || (!Fading::isLeaving() && WorldManager::ThisLocationCanBeSaved());
  if (isLeftBehind && purse::earnGathered()) {
    SavePrefs();
    DungeonSaving::noteExchange();  // the floor's first save does not have it yet
  }
}

void GameManager::StartInv2() {
  // A tower borrows the places of others, and counts its own floors.
  if (const auto quests = QM(); quests && !isTower())
    quests->SendCondition(QuestTypes::MOVE_TO_FLOOR, engine::enumName(location), curDungLvl);
}
