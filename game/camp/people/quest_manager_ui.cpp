#include "game/camp/people/quest_manager_ui.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/bestiary_ui.h"
#include "game/camp/people/quest_button.h"
#include "game/camp/people/quests.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/quests.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/scenario/runtime/scenario_objective_tracker.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/kit/display.h"

COMPONENT(QuestManagerUI, currentTab, tabs, tabsContent, MainQuestsContainer,
          RadiantQuestsContainer, QuestButton_Template, QuestTitle, QuestGoal, QuestReward,
          QuestDescription, questTexts, FollowButton, BestyButton, sfx_changeTab, sfx_selectQuest,
          sfx_followQuest, notesUI, root_notesList, noteItem_Template, tmp_noteTitle, tmp_noteText,
          tmp_notePages, img_noteShadow, img_noteBG, btn_notePage_prev, btn_notePage_next,
          Button_SwitchTab, ButtonFollowThisQuest, ShowBesty, Button_PrevNotePage,
          Button_NextNotePage)

using engine::Ref;
using engine::texts::translate;
using Prefs = FileBasedPrefs;

namespace {

constexpr std::size_t slots = 3;
constexpr const char *captionColour = "<color=#FFB900FF>", *captionEnd = ": </color>";

std::string slotKey(std::size_t slot) { return keys::questInList + std::to_string(slot); }

std::string caption(const std::string& term) {
  return captionColour + translate(term) + captionEnd;
}

std::string hoursLeftToday() {
  return translate("Quests/UI/Details/DailyLeftTime") + " " +
         std::to_string(24 - QuestManager::now().hour()) + " " + translate("UI/Words/hours_short") +
         ")";
}

void write(engine::Label& label, bool isShown, const std::string& text, bool isDone) {
  engine::SceneObject& line = *label.object().parent();
  line.setActive(isShown);
  if (!isShown) return;
  label.text(text);
  line.child(0)->child(0)->setActive(isDone);
}

}  // namespace

void QuestManagerUI::created() {
  Instance = this;
  Initialize();
}

void QuestManagerUI::Initialize() {
  if (!Instance) Instance = this;
  if (std::exchange(defaultInit, true)) return;
  questItems = {};
  Button_SwitchTab(0);
}

void QuestManagerUI::Button_SwitchTab(int index) {
  if (object().isActiveInHierarchy() && Tabs(index) != currentTab) show::menuSound(sfx_changeTab);
  currentTab = Tabs(index);
  for (int i = 0; i < int(tabs.size()); ++i) {
    const float light = i == index ? 1 : 0.5f;
    tabs[std::size_t(i)]->get<engine::Image>()->colour = {light, light, light, 1};
    tabsContent.at(std::size_t(i))->setActive(i == index);
  }
  if (currentTab == Tabs::NOTES) {
    LoadNotesUI();
    ShowNoteContent({}, "");
  } else {
    LoadQuestsUI();
    LoadFollowedQuests();
    SelectQuest({});
    UpdateFollowedQuests();
  }
}

// --- Quests ---

bool QuestManagerUI::findLists() {
  if (!QL && QuestManager::Instance) QL = QuestManager::Instance->get<QuestList>();
  return bool(QL);
}

void QuestManagerUI::LoadQuestsUI() {
  if (!findLists()) return;
  QL->ClearQuests();
  QL->LoadRadiantQuests();
  for (const auto& [list, quests] : {std::pair{MainQuestsContainer, &QL->questsMain},
                                     {RadiantQuestsContainer, &QL->questsRadiant}}) {
    engine::destroyChildren(*list);
    for (const auto& quest : *quests)
      engine::spawn(QuestButton_Template, list)->get<QuestButton>()->SetQuest(quest);
  }
}

void QuestManagerUI::SelectQuest(Ref<Quest> quest) {
  selected = quest;
  display::show(FollowButton, bool(quest));
  if (!quest) {
    const bool offersSome = QL && !(QL->questsMain.empty() && QL->questsRadiant.empty());
    QuestTitle->text(translate(offersSome ? "UI/Quests/Choose" : "UI/Quests/Nothing"));
    for (const auto& label : {QuestGoal, QuestReward, QuestDescription}) label->text("");
    return display::show(BestyButton, false);
  }
  QuestTitle->text(translate("Quests/UI/Details/Type_" + engine::enumName(quest->QType)));
  QuestGoal->text(caption("Quests/UI/Details/Goal") + quest->DescriptionID(false));
  QuestReward->text(caption("Quests/UI/Details/Reward") + "+" + std::to_string(quest->rewardValue) +
                    " " + pluralForm(quest->rewardValue, "UI/Words/forGems"));
  QuestDescription->text(caption("UI/Words/Description") +
                         (quest->daily ? hoursLeftToday() : quest->ToString()));
  UpdateFollowedQuests();
  show::menuSound(sfx_selectQuest);
}

bool QuestManagerUI::offersToFollow() const { return display::isShown(FollowButton); }

bool QuestManagerUI::offersBestiary() const { return display::isShown(BestyButton); }

void QuestManagerUI::ShowBesty() {
  if (!selected) return;
  GameManager::Instance->InvTabs->ChangeTab(int(InventoryTabs::Tabs::BESTIARY));
  if (BestiaryUI::Instance) BestiaryUI::Instance->ShowBestiary(selected->conditionString);
}

// --- Followed quests ---

bool QuestManagerUI::FollowedContains(const Ref<Quest>& quest) const {
  return quest && std::ranges::any_of(questItems, [&](const Ref<Quest>& followed) {
           return followed && followed->questID == quest->questID;
         });
}

void QuestManagerUI::LoadFollowedQuests() {
  if (!findLists()) return;
  for (const auto* quests : {&QL->questsMain, &QL->questsRadiant})
    for (const auto& quest : *quests)
      for (std::size_t slot = 0; slot < slots; ++slot)
        if (!quest->questID.empty() && Prefs::GetString(slotKey(slot), "") == quest->questID) {
          questItems[slot] = quest;
          break;
        }
}

// Uses the first slot that is free or has this quest: follows it, or stops following it.
void QuestManagerUI::ButtonFollowThisQuest() {
  for (std::size_t slot = 0; slot < slots; ++slot) {
    Ref<Quest>& followed = questItems[slot];
    if (!followed && !FollowedContains(selected)) {
      followed = selected;
      Prefs::SetString(slotKey(slot), selected->questID);
      break;
    }
    if (followed && followed->questID == selected->questID) {
      followed = {};
      Prefs::SetString(slotKey(slot), "");
      break;
    }
  }
  UpdateFollowedQuests();
  show::menuSound(sfx_followQuest);
}

void QuestManagerUI::UpdateFollowedQuests() {
  if (questTexts.size() < slots)
    return engine::log::warning(
        "[QuestManagerUI] Followed quest texts are not configured (need 3 slots).");
  using Objectives = QD_ScenarioObjectiveTracker;
  const bool hasScenario = Objectives::ScenarioObjectiveMode();
  for (std::size_t i = 0; i < slots; ++i) {
    if (!questTexts[i]) continue;
    const int slot = int(i);
    if (hasScenario)
      write(*questTexts[i], Objectives::IsSlotActiveForDisplay(slot),
            Objectives::GetResolvedDisplayText(slot), Objectives::GetSlotCompleted(slot));
    else if (const auto& quest = questItems[i])
      write(*questTexts[i], true, quest->DescriptionID(true), quest->IsReady());
    else  // the HUD's tab for quests must not be empty
      write(*questTexts[i], i == 0 && questItems == decltype(questItems){},
            translate("UI/Quests/FollowsNone"), false);
  }
  if (hasScenario) return;
  FollowButton->getInChildren<engine::Label>(engine::SceneObject::Inactive::Include)
      ->text(engine::texts::upper(translate(FollowedContains(selected)
                                                ? "Quests/UI/Details/FollowOff"
                                                : "Quests/UI/Details/FollowOn")));
  display::show(BestyButton, selected && selected->hasBestiaryPage());
}

void QuestManagerUI::ReloadFollowedQuestsFromPreferences() {
  LoadFollowedQuests();
  UpdateFollowedQuests();
}
