#include "game/net/lobby/custom_dropdown.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/scene/children.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "game/input/key_binding.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rows.h"
#include "game/net/lobby/lobby_rules.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/ui/kit/display.h"

COMPONENT(CustomDropdownItem, background, content, lockImage, gamepadSelectImage,
          backgroundColor_disabled, backgroundColor_selected, contentColor_locked,
          contentColor_normal)
COMPONENT(CustomDropdown, selectedIndex, selectedContentImage, itemTemplate, itemsContainer,
          ActivateDropdown)

using engine::Ref;

// --- A colour ---

void CustomDropdownItem::ChangeState(bool isSelected, bool isLocked) {
  selected = isSelected;
  locked = isLocked;
  display::show(lockImage, locked);
  background->colour = selected && !locked ? backgroundColor_selected : backgroundColor_disabled;
  content->colour = locked ? contentColor_locked : contentColor_normal;
  Select(selected && !locked);
  if (const auto lobby = NetworkConnectManager::Instance; lobby && selected && !locked)
    lobby->gamepad_currentColorSelected = this;
  get<engine::Button>()->interactable(!locked);
}

void CustomDropdownItem::Select(bool isSelected) {
  if (KeyBinding::Instance)
    display::show(gamepadSelectImage, isSelected && KeyBinding::menusUseGamepad());
}

Ref<CustomDropdownItem> CustomDropdownItem::SelectNeighbour(
    const Ref<CustomDropdownItem>& neighbour) {
  if (!neighbour) return this;
  Select(false);
  neighbour->Select(true);
  return neighbour;
}

// --- The list ---

void CustomDropdown::enabled() { build(); }

void CustomDropdown::build() {
  engine::destroyChildren(*itemsContainer);
  if (LobbyManager::Instance) {
    buttons.clear();
    for (int i = 0; i < int(LobbyManager::Instance->colors.size()); ++i) addItem(i);
  }
  SelectItem(selectedIndex, true);
}

void CustomDropdown::addItem(int index) {
  constexpr float darker = 0.4f;
  const auto item = engine::spawn(itemTemplate, itemsContainer)->get<CustomDropdownItem>();
  const auto neighbour = [&](int distance) {
    return index < distance ? nullptr : buttons[std::size_t(index - distance)];
  };
  if (const auto left = neighbour(1)) {
    item->neighbour_Left = left;
    left->neighbour_Right = item;
  }
  if (const auto above = neighbour(columns)) {
    item->neighbour_Up = above;
    above->neighbour_Down = item;
  }
  buttons.push_back(item);
  item->get<engine::Button>()->onClick.add(this, [this, index] { SelectItem(index, false); });
  const engine::Colour colour = LobbyManager::Instance->colors[std::size_t(index)];
  const auto dark = [](float part) { return std::max(part - darker, 0.f); };
  item->contentColor_normal = colour;
  item->contentColor_locked = {dark(colour.r), dark(colour.g), dark(colour.b), colour.a};
  item->ChangeState(index == selectedIndex, false);
}

bool CustomDropdown::isMine() const {
  const auto player = PC ? PC->lobbyPlayer : nullptr;
  return player && player->isAttached() && player->isOwner();
}

void CustomDropdown::SelectItem(int index, bool useNormalize) {
  if (LobbyManager::Instance && PC && PC->lobbyPlayer && index >= 0 &&
      index < int(buttons.size())) {
    if (useNormalize && isMine())
      index = LobbyManager::CheckSelectedColor(PC->lobbyPlayer->entity(), index);
    choose(index);
  }
  UpdateLocked();
  display::show(itemsContainer, false);
}

void CustomDropdown::choose(int index) {
  for (int i = 0; i < int(buttons.size()); ++i) {
    const auto& item = buttons[std::size_t(i)];
    item->selected = i == index;
    item->get<engine::Button>()->interactable(!item->locked);
  }
  selectedIndex = index;
  selectedContentImage->colour = buttons.at(std::size_t(index))->contentColor_normal;
  if (isMine()) PC->lobbyPlayer->state().ColorIndex(index);
}

void CustomDropdown::UpdateLocked() {
  if (!LobbyManager::Instance || !isMine()) return;
  auto& taken = LobbyManager::Instance->otherPlayersColors;
  taken = LobbyManager::GetOtherPlayersColor(PC->lobbyPlayer->entity());
  for (int i = 0; i < int(buttons.size()); ++i) {
    const auto& item = buttons[std::size_t(i)];
    item->ChangeState(item->selected, std::ranges::count(taken, i) > 0);
  }
}

bool CustomDropdown::isOpen() const { return display::isShown(itemsContainer); }

void CustomDropdown::ActivateDropdown() {
  display::show(itemsContainer, !itemsContainer->isActive());
  UpdateLocked();
}

// --- Waiting for LobbyManager ---

engine::Routine CustomDropdown::WaitLobbyManager() {
  while (!LobbyManager::Instance) co_await engine::nextPhysicsStep();
  build();
}

engine::Routine CustomDropdown::WaitLobbyManager_SelectItem(int index, bool useNormalize) {
  co_await engine::nextPhysicsStep();
  engine::log::info("CheckSelectedColor FROM SelectItem (" + std::to_string(index) + ")");
  if (useNormalize && isMine()) {
    engine::log::info("CheckSelectedColor USENORMALIZE FROM SelectItem (" + std::to_string(index) +
                      ")");
    index = LobbyManager::CheckSelectedColor(PC->lobbyPlayer->entity(), index);
  }
  choose(index);
  UpdateLocked();
  display::show(itemsContainer, false);
}
