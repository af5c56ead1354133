#pragma once

#include <map>

#include "engine/core/component.h"
#include "engine/core/types/enums.h"

// An older multiplayer screen, which shows messages and a list of rooms.
class WorldNetworkManager : public engine::Component {
 public:
  NESTED_ENUM(WarningTypes, _none = 0, LeftRoom = 1, LeftRoomIfMaster = 2)

  static const std::map<std::string, std::string> Regions;  // from names to codes

  engine::Ref<engine::SceneObject> bg, roomsContainerScreen;
  engine::Ref<engine::SceneObject> warningGo, warningGoCloseButton;
  engine::Ref<engine::Label> warn_text, warn_closeText, text_progress;
  bool useDebug = true;  // false: no progress or warnings
  WarningTypes currentWarnType = WarningTypes::_none;

  void ShowProgressText(const std::string& value);  // adds moving dots; empty: hides it
  void ShowWarning(const std::string& value, WarningTypes warnType);
  void WarningConfirm();  // leaves the session
  void ShowRooms(bool show);

 private:
  engine::Routine animateDots(std::string value);
  engine::RoutineHandle tempPrTextCoroutine_;
};

// Writes a floor to the log.
class GenerateSync : public engine::Component {
 public:
  static void SendFloor(const std::vector<std::vector<bool>>& floor);
};
