#include "game/net/lobby/world_network_manager.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/ui/text/label.h"
#include "game/foundation/players_language.h"
#include "game/ui/kit/display.h"

COMPONENT(WorldNetworkManager, bg, roomsContainerScreen, warningGo, warningGoCloseButton, warn_text,
          warn_closeText, text_progress, useDebug, WarningConfirm, ShowRooms)
COMPONENT(GenerateSync)

using engine::log::info;

const std::map<std::string, std::string> WorldNetworkManager::Regions = {
    {"Asia", "asia"},       {"USA, West", "usw"}, {"Europe", "eu"},        {"Australia", "au"},
    {"USA, East", "us"},    {"Canada", "cae"},    {"South America", "sa"}, {"India", "in"},
    {"South Korea", "kr"},  {"Japan", "jp"},      {"Chinese", "cn"},       {"Russia", "ru"},
    {"Russia, East", "rue"}};

void WorldNetworkManager::ShowProgressText(const std::string& value) {
  stop(tempPrTextCoroutine_);
  const auto line = text_progress->object().parent();
  display::show(line, useDebug && !value.empty());
  if (useDebug && display::isShown(line)) tempPrTextCoroutine_ = start(animateDots(value));
}

engine::Routine WorldNetworkManager::animateDots(std::string value) {
  for (int i = 0;; ++i) {
    constexpr const char* ends[] = {"...", "....", ".."};
    display::write(text_progress, value + ends[i % 3]);
    co_await engine::realSeconds(0.35);
  }
}

void WorldNetworkManager::ShowWarning(const std::string& value, WarningTypes warnType) {
  if (!useDebug || display::isShown(warningGo) || value.empty()) return;
  const bool leaves = warnType != WarningTypes::_none;
  display::open(warningGo);
  display::write(warn_text, value);
  display::write(warn_closeText, inPlayersLanguage(leaves ? "ВЫЙТИ" : "ЗАКРЫТЬ"));
  display::show(warningGoCloseButton, leaves);
  currentWarnType = warnType;
}

void WorldNetworkManager::WarningConfirm() {
  engine::net::leave();
  ShowProgressText(inPlayersLanguage("Отключение"));
  display::close(warningGo);
}

void WorldNetworkManager::ShowRooms(bool show) {
  display::show(bg, show);
  display::show(roomsContainerScreen, show);
  info(std::string("ShowRooms: ") + (show ? "True" : "False"));
}

void GenerateSync::SendFloor(const std::vector<std::vector<bool>>& floor) {
  info("SendFloor!");
  info("floor x: " + std::to_string(floor.size()));
  info("floor y: " + std::to_string(floor.empty() ? 0 : floor[0].size()));
  std::string cells;
  for (const auto& column : floor) {
    for (const bool cell : column) cells += cell ? "1," : "0,";
    cells += ':';
  }
  info("Floor: " + cells);
  info("Floor sended!");
}
