#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/scenario/model/records.h"

class InEditor_UI_ScenarioActionComboboxParamRow;
class InEditor_UI_ScenarioActionParamRow;
class InEditor_UI_ScenarioWindow;

namespace engine {
class ComboBox;
}

// The part of the scenario window with the settings of the selected event: title, colour, how often
// it runs, and what it waits for. For folders, only title and colour.
class InEditor_ScenarioEventDetails : public engine::Component {
 public:
  // Authored
  engine::Ref<engine::Label> txt_selectedEventLabel;
  engine::Ref<engine::SceneObject> detailsRoot;  // contains the rows below
  engine::Ref<engine::TextInput> if_eventTitle;
  engine::Ref<engine::Button> btn_treeListColor;  // its picture shows the colour
  engine::Ref<engine::SceneObject> eventRows;     // all other rows; hidden for folders
  engine::Ref<engine::Toggle> tgl_eventEnabled;
  engine::Ref<engine::ComboBox> cb_triggerExecutionMode;
  engine::Ref<engine::SceneObject> row_triggerRepeatSettings, row_triggerRepeatCountField;
  engine::Ref<engine::TextInput> if_triggerRepeatInterval, if_triggerRepeatCount;
  engine::Ref<engine::Toggle> tgl_triggerRepeatInfinite;
  engine::Ref<engine::ComboBox> cb_eventType;
  engine::Ref<InEditor_UI_ScenarioActionComboboxParamRow> row_eventVariableParam;
  engine::Ref<InEditor_UI_ScenarioActionParamRow> row_eventStringParam;
  engine::Ref<InEditor_UI_ScenarioActionParamRow> row_eventId;  // can be copied into conditions

  engine::Ref<engine::Button> btn_deleteEvent;  // part of the tree

  void created() override;
  void RefreshDetails();  // for the current selection

 private:
  using Texts = std::vector<std::string>;
  using Change = std::function<void(QD_TriggerData& trigger)>;

  void edit(const Change& change);  // changes the selected event
  void editNumber(const std::string& text, bool isInteger,
                  const std::function<void(QD_TriggerData& trigger, double value)>& change);
  void OnEventTitleChanged(const std::string& value);
  void showFolder(const QD_ScenarioTreeNode& folder);
  void showEvent(QD_TriggerData& trigger);

  // Parameter (event_parameter.cpp)
  void ConfigureEventParamsUi(QD_TriggerData& trigger);
  void RefreshEventTimerParamDropdown(QD_EventData& event);
  void RefreshEventVariableParamDropdown(QD_TriggerData& trigger);
  void showTextParameter(const std::string& label, const std::string& placeholder,
                         const QD_EventData& event);

  InEditor_UI_ScenarioWindow& window() const;

  std::weak_ptr<QD_TriggerData> newTimerOf_;  // whose new timer id is being typed
  bool choosesFirst_ = false;  // after a change of type, which may need another parameter
};
