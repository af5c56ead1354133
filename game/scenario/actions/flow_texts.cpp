#include "game/scenario/actions/flow_texts.h"

#include "game/scenario/actions/action_catalog.h"
#include "game/scenario/model/texts.h"

void QD_ActionFlowTexts::EnsureLeafPayload(QD_ActionNode& node) {
  if (!node.leafAction)
    node.leafAction =
        QD_ScenarioActionCatalog::CreateDefaultAction(QD_ActionData::ActionTypes::Wait);
}

std::string QD_ActionFlowTexts::SummarizeConditionsShort(
    const QD_List<QD_ConditionData>& list, const char* emptyListMeans,
    const QD_ScenarioLogicFormatContext* formatContext) {
  if (list.empty()) return emptyListMeans;
  std::string text;
  for (std::size_t i = 0; i < list.size() && i < 2; ++i)
    if (list[i])
      text += (text.empty() ? "" : " AND ") +
              QD_ScenarioLogicFormatting::ConditionSummaryRich(list[i], formatContext);
  if (text.empty()) return "always";
  return text + (list.size() > 2 ? " …" : "");
}
