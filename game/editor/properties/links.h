#pragma once

#include <string>

#include "game/editor/forms/editor_window.h"
#include "game/items/forward.h"

class InEditor_UI_ObjectsList;

// Something in the list to which an object can be linked.
class InEditor_UI_Object : public engine::Component {
 public:
  using Thing = engine::Ref<engine::SceneObject>;

  engine::Ref<engine::Image> img_preview;
  engine::Ref<engine::Label> lbl_title;
  engine::Ref<engine::Button> btn_select;  // not read
  engine::Ref<engine::Image> img_isSelected;
  Thing tempObject;               // another teleport or a character,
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

// Lets the author choose a teleport's destination, a door's key or a container's owner.
class InEditor_UI_ObjectsList : public InEditor_UI_Window {
 public:
  using Thing = engine::Ref<engine::SceneObject>;

  Thing objectPrefab;  // template of the entries
  Thing objOriginal;   // the object to be linked

  void ShowObjectsList(const Thing& original);
  // Teleports are linked in both directions; others that were linked with them keep their links.
  // Choosing the current owner again removes them.
  void ObjectSelected(const Thing& target);
  void ObjectSelected(const engine::Ref<SO_Item>& key);

 private:
  engine::Ref<InEditor_UI_Object> addEntry();
  void finish();
};
