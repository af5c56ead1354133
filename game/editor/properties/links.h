#pragma once

#include <string>

#include "game/editor/forms/editor_window.h"
#include "game/items/forward.h"

class InEditor_UI_ObjectsList;

// Something that an object can be linked with.
class InEditor_UI_Object : public engine::Component {
 public:
  using Thing = engine::Ref<engine::SceneObject>;

  engine::Ref<engine::Image> img_preview;
  engine::Ref<engine::Label> lbl_title;
  engine::Ref<engine::Button> btn_select;  // not read
  engine::Ref<engine::Image> img_isSelected;
  Thing tempObject;               // another teleport, or a person,
  engine::Ref<SO_Item> tempItem;  // or a key
  engine::Ref<InEditor_UI_ObjectsList> manager;

  void Initialize(const Thing& object, const engine::Ref<InEditor_UI_ObjectsList>& list,
                  bool isSelected);
  void Initialize(const engine::Ref<SO_Item>& item,
                  const engine::Ref<InEditor_UI_ObjectsList>& list, bool isSelected);
  void Btn_OnClick();
  void Btn_FocusCamera();

 private:
  void show(const engine::Ref<engine::Picture>& picture, const std::string& title, bool isSelected);
};

// Lets an author choose where a teleport leads, which key opens a door, or whose a container is.
class InEditor_UI_ObjectsList : public InEditor_UI_Window {
 public:
  using Thing = engine::Ref<engine::SceneObject>;

  Thing objectPrefab;  // of the entries
  Thing objOriginal;   // whose link is chosen

  void ShowObjectsList(const Thing& original);
  // Teleports lead to each other then. Whoever was linked with one of them keeps his link. An owner
  // who is chosen again is none any more.
  void ObjectSelected(const Thing& target);
  void ObjectSelected(const engine::Ref<SO_Item>& key);

 private:
  engine::Ref<InEditor_UI_Object> addEntry();
  void finish();
};
