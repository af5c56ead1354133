#pragma once

#include <vector>

#include "engine/core/component.h"

class PlayerContainer;

// A colour that a player can choose.
class CustomDropdownItem : public engine::Component {
 public:
  bool selected = false;
  bool locked = false;  // taken by another player
  engine::Ref<engine::Image> background, content, lockImage, gamepadSelectImage;
  engine::Ref<CustomDropdownItem> neighbour_Up, neighbour_Right, neighbour_Down, neighbour_Left;
  engine::Colour backgroundColor_disabled{0.5f, 0.5f, 0.5f, 1}, backgroundColor_selected;
  engine::Colour contentColor_locked{0.5f, 0.5f, 0.5f, 1}, contentColor_normal;

  void ChangeState(bool selected, bool locked);
  void Select(bool selected);  // with a gamepad
  // Return the item that is then selected: this one if there is none in that direction.
  engine::Ref<CustomDropdownItem> SelectNeighbour_Up() { return SelectNeighbour(neighbour_Up); }
  engine::Ref<CustomDropdownItem> SelectNeighbour_Right() {
    return SelectNeighbour(neighbour_Right);
  }
  engine::Ref<CustomDropdownItem> SelectNeighbour_Down() { return SelectNeighbour(neighbour_Down); }
  engine::Ref<CustomDropdownItem> SelectNeighbour_Left() { return SelectNeighbour(neighbour_Left); }

 private:
  engine::Ref<CustomDropdownItem> SelectNeighbour(const engine::Ref<CustomDropdownItem>& neighbour);
};

// A player's colour in a room, with a list of the others.
class CustomDropdown : public engine::Component {
 public:
  static constexpr int columns = 3;

  std::vector<engine::Ref<CustomDropdownItem>> buttons;  // in the order of LobbyManager::colors
  int selectedIndex = 0;
  engine::Ref<PlayerContainer> PC;
  engine::Ref<engine::Image> selectedContentImage;
  engine::Ref<engine::SceneObject> itemTemplate;
  engine::Ref<engine::SceneObject> itemsContainer;  // active while the list is open

  // With `useNormalize`, the player gets the next free colour if this one is taken.
  void SelectItem(int index, bool useNormalize);
  void UpdateLocked();
  void ActivateDropdown();  // opens or closes the list
  bool isOpen() const;
  engine::Routine WaitLobbyManager();
  engine::Routine WaitLobbyManager_SelectItem(int index, bool useNormalize);

  void enabled() override;

 private:
  void build();
  void addItem(int index);
  void choose(int index);
  bool isMine() const;
};
