#include "game/camp/people/quest_button.h"

#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/quest_manager_ui.h"
#include "game/camp/people/quests.h"

COMPONENT(QuestButton, Icon, Title, Description, defaultIcons, SelectQuestButton)

using engine::texts::translate;

void QuestButton::SetQuest(engine::Ref<Quest> newQuest) {
  quest = newQuest;
  UpdateDescription();
}

void QuestButton::UpdateDescription() {
  if (!quest) return;
  Icon->picture = quest->daily ? defaultIcons.at(std::size_t(quest->QType)) : quest->icon;
  Title->text(quest->daily ? translate("Quests/UI/Details/Type_" + engine::enumName(quest->QType))
                           : "NO TRANSLATE");
  Description->text(quest->IsReady() ? translate("Quests/UI/Done") : quest->DescriptionID(false));
}

void QuestButton::SelectQuestButton() { QuestManagerUI::Instance->SelectQuest(quest); }
