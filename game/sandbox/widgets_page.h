#pragma once

#include "engine/core/component.h"
#include "engine/ui/widgets/tree_view.h"

namespace engine {
class ComboBox;
class ContextMenu;
}  // namespace engine

// Fills a page with the widgets of editors. The line at the bottom shows what the last press did.
class WidgetsPage : public engine::Component {
 public:
  engine::Ref<engine::TreeView> palette, events, loot;
  engine::Ref<engine::ComboBox> faction, creature;
  engine::Ref<engine::ContextMenu> menu;
  engine::Ref<engine::TextInput> search;
  engine::Ref<engine::Label> status;
  engine::Ref<engine::Image> portrait, colour;
  engine::Ref<engine::Label> title;
  engine::Ref<engine::Picture> folderIcon, eventIcon;
  engine::Ref<engine::SceneObject> colourDialog;

  void PickColour();
  void ShowHistory();  // or hides it: all messages of the page, as plain text

  void started() override;
  void frame() override;

 private:
  void say(const std::string& what);
  void showCreature(engine::TreeNode& node);
  void openMenu(engine::TreeNode& node, const engine::PointerEvent& event);
  void fillPalette();
  void narrowPalette(std::string typed);
  void fillEvents();
  void fillLoot();
  bool isHistoryShown_ = false;
  std::vector<std::string> said_;
};
