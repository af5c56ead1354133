#pragma once

#include <functional>
#include <string>

#include "game/scenario/actions/action_data.h"
#include "game/scenario/model/texts.h"

class InEditor_UI_DynamicEditorFormWindow;

// Forms for choosing what to add to a flow. They close after the choice. An empty title: default.

struct QD_ActionFlowAddLeafFormUi {
  static void Show(InEditor_UI_DynamicEditorFormWindow& form,
                   const std::function<void(QD_ActionData::ActionTypes)>& onChosen,
                   const std::string& windowTitle = {});
};

struct QD_ActionFlowAddNodeFormUi {
  static void Show(InEditor_UI_DynamicEditorFormWindow& form,
                   const std::function<void(QD_ActionFlowAddNodeChoice)>& onChosen,
                   const std::string& windowTitle = {});
};
