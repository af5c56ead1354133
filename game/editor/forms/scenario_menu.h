/*
 * Separates showing a context menu from describing its entries. The presenter asks its caller to
 * fill a list on each request, and the static functions below make entries that fit into that
 * list.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets/context_menu.h"

// Opens the context menu of its object at the pointer, with newly created items.
class InEditor_ScenarioWidgetsContextMenuPresenter : public engine::Component {
 public:
  using Items = std::vector<engine::MenuItem>;

  void created() override;
  // Returns false if there are no items.
  bool TryShow(const engine::PointerEvent& eventData, const engine::Ref<engine::Canvas>& canvas,
               const std::function<void(Items&)>& build);
  // Does nothing if the object has no context menu.
  void CloseIfOpen();

 private:
  // Set in created(). While it is empty, TryShow returns false without calling build.
  engine::Ref<engine::ContextMenu> _menu;
};

struct InEditor_WidgetsContextMenuItems {
  static constexpr const char* DelimiterName = "-";
  // Template key for items that destroy something. Apart from this key, such an item equals a
  // clickable one.
  static constexpr const char* DestructiveTemplateKey = "Danger";

  static engine::MenuItem Delimiter();
  static engine::MenuItem Clickable(const std::string& displayName,
                                    const std::function<void()>& onChosen, bool interactable = true,
                                    const std::string& templateKey = {});
  static engine::MenuItem Destructive(const std::string& displayName,
                                      const std::function<void()>& onChosen,
                                      bool interactable = true);
};
