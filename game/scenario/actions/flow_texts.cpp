#include "game/scenario/actions/flow_texts.h"

#include "game/foundation/players_language.h"
#include "game/scenario/actions/action_catalog.h"
#include "game/scenario/model/texts.h"

// Removes "If", which the description of the block already contains.
static std::string withoutIf(std::string summary) {
  constexpr std::string_view word = "Если ";
  if (const std::size_t at = summary.find(word); at != summary.npos) summary.erase(at, word.size());
  return summary;
}

void QD_ActionFlowTexts::EnsureLeafPayload(QD_ActionNode& node) {
  if (!node.leafAction)
    node.leafAction =
        QD_ScenarioActionCatalog::CreateDefaultAction(QD_ActionData::ActionTypes::Wait);
}

std::string QD_ActionFlowTexts::SummarizeConditionsShort(
    const QD_List<QD_ConditionData>& list, const char* emptyListMeans,
    const QD_ScenarioLogicFormatContext* formatContext) {
  // Logs have no context and are not translated.
  const auto shown = [&](const std::string& text) {
    return formatContext ? inPlayersLanguage(text) : text;
  };
  if (list.empty()) return shown(emptyListMeans);
  std::string text;
  for (std::size_t i = 0; i < list.size() && i < 2; ++i) {
    if (!list[i]) continue;
    std::string one = QD_ScenarioLogicFormatting::ConditionSummaryRich(list[i], formatContext);
    if (list[i]->GetEffectiveConditionType() == QD_ConditionData::ConditionTypes::VariableCompare)
      one = withoutIf(one);
    text += (text.empty() ? "" : " " + shown("AND") + " ") + shown(one);
  }
  if (text.empty()) return shown("always");
  return text + (list.size() > 2 ? " …" : "");
}
