// Part of GameManager: messages and rewards when a floor begins.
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

// Rewards players who have finished the last place of the story. Being taken there by friends is
// not enough.
void finishStory(const GameManager& run) {
  if (run.location != Locations::ruins || run.curDungLvl != 6 || !WorldPlace::isStoryOver() ||
      FileBasedPrefs::GetInt("campaignComplete", 0) != 0)
    return;
  FileBasedPrefs::SetInt("campaignComplete", 1);
  if (const auto popup = PopupEventsManager::Instance())
    popup->ShowPopup("Quests/Messages/GreatJob", "Quests/Messages/BorderlandsComplete",
                     engine::resources::find<SO_Item>("Items/Usables/RunePortal_Camp"));
  DungeonSaving::noteExchange();  // saved at once, as it is only given once
}

}  // namespace

void GameManager::StartInv1() {
  // The greeting praises what the player did in the first dungeon. Leaving that early counted as a
  // raid. Loaded saves do not know who was greeted, but they have the number of raids.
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
  // Pays for loot gathered on the last floor, unless players can return and gather it again.
  const bool isLeftBehind =
      _isConnected || (!Fading::isLeaving() && WorldManager::ThisLocationCanBeSaved());
  if (isLeftBehind && purse::collectMachineLoot()) {
    SavePrefs();
    DungeonSaving::noteExchange();  // the floor's first save does not contain it yet
  }
}

void GameManager::StartInv2() {
  // A tower uses floors of other places, which must not count for their quests.
  if (const auto quests = QM(); quests && !isTower())
    quests->SendCondition(QuestTypes::MOVE_TO_FLOOR, engine::enumName(location), curDungLvl);
}
