#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/core/component.h"
#include "game/editor/action_flow/flow_rows.h"
#include "game/maps/lists/dropdowns.h"

class InEditor_UI_ScenarioActionWindow;
class QuarrydeepMap;

namespace engine {
class ComboBox;
class TreeView;
}  // namespace engine

// Reads a map's events: which there are, whether something is wrong with them, and what each does.
// The placed things that they mean can be chosen anew on the map.
class InEditor_ScenarioOverview : public engine::Component {
 public:
  engine::Ref<engine::ComboBox> events;
  engine::Ref<engine::TreeView> flow;
  engine::Ref<InEditor_UI_ScenarioActionWindow> form;
  engine::Ref<engine::Picture> actionIcon, blockIcon;

  void created() override;
  void show(const std::shared_ptr<QuarrydeepMap>& map);

 private:
  using Choose = std::function<void(const std::string& id)>;

  void fillEvents();
  void showEvent(int index);
  void fillForm();
  void addObjectRow(const std::string& id, QD_MapObjectDropdownMode mode, const Choose& choose);
  void addCreatureRow(const std::string& id, const Choose& choose);
  void changed();

  std::shared_ptr<QuarrydeepMap> map_;
  std::shared_ptr<QD_TriggerData> event_;
  std::shared_ptr<QD_ActionData> action_;                          // none is selected
  std::map<std::string, QD_ActionFlowTreeUi::ExpansionMap> open_;  // by event
};
