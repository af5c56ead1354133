#pragma once

#include <string>

#include "game/scenario/model/records.h"

class QD_ScenarioLogicFormatContext;

// A flow in words that play and the editor share.
struct QD_ActionFlowTexts {
  // A node without an action waits a second.
  static void EnsureLeafPayload(QD_ActionNode& node);
  // The first two conditions. An empty list means "always", or for a While loop "never".
  static std::string SummarizeConditionsShort(const QD_List<QD_ConditionData>& list,
                                              const char* emptyListMeans,
                                              const QD_ScenarioLogicFormatContext* formatContext);
};
