#pragma once

#include <string>

#include "game/scenario/model/records.h"

class QD_ScenarioLogicFormatContext;

// Descriptions of flows for both the game and the editor.
struct QD_ActionFlowTexts {
  // Gives a node without an action one that waits a second.
  static void EnsureLeafPayload(QD_ActionNode& node);
  // Describes the first two conditions. An empty list means "always", but "never" for a While loop.
  static std::string SummarizeConditionsShort(const QD_List<QD_ConditionData>& list,
                                              const char* emptyListMeans,
                                              const QD_ScenarioLogicFormatContext* formatContext);
};
