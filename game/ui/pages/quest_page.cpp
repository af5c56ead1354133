/*
 * Fills the list of open quests. Initialize fetches the quests, empties the parent and spawns a
 * copy of the template for each quest that isn't ready. Set then writes the quest into the row and
 * keeps it in tempQuest, which ShowBesty reads, so Set has to come first.
 */
#include "game/ui/pages/quest_page.h"

#include "engine/core/types/enums.h"
#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/bestiary_ui.h"
#include "game/camp/people/quests.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"

COMPONENT(WorldMap_QuestItem, icon, title, description, reward, defaultIcons, tempQuest, ShowBesty)
COMPONENT(WorldMap_QuestList, QuestItem_Template, QuestList_Parent, quests)

using engine::Ref;

void WorldMap_QuestItem::Set(Ref<Quest> quest) {
  tempQuest = quest;
  icon->picture = defaultIcons.at(std::size_t(quest->QType));
  title->text(engine::texts::translate("Quests/UI/Details/Type_" + engine::enumName(quest->QType)));
  description->text(quest->DescriptionID(false));
  // Clickable only if three things hold: the quest is about killing monsters, the stored
  // bld_bestiary value is at least 2, and the count stored for this creature is above 0.
  description->get<engine::Button>()->interactable(
      quest->QType == QuestTypes::KILLING_MONSTERS &&
      FileBasedPrefs::GetInt(keys::bld_bestiary) >= 2 &&
      FileBasedPrefs::GetInt(keys::besty_count_ + quest->conditionString) > 0);
  reward->text("+" + std::to_string(quest->rewardValue));
}

void WorldMap_QuestItem::ShowBesty() {
  BestiaryUI::Instance->ShowBestiary(tempQuest->conditionString);
}

void WorldMap_QuestList::Initialize() {
  quests = QuestManager::Instance->GetRadiantQuestsList();
  engine::destroyChildren(*QuestList_Parent);
  for (const Ref<Quest>& quest : quests)
    if (!quest->IsReady())
      engine::spawn(QuestItem_Template, QuestList_Parent)->get<WorldMap_QuestItem>()->Set(quest);
}
