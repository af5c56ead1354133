#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/component.h"

class Note;
class NotesUI;
class Quest;
class QuestList;

// The journal, a page of the bag: quests, which players can follow, and notes.
class QuestManagerUI : public engine::Component {
 public:
  NESTED_ENUM(Tabs, QUEST = 0, NOTES = 1)

  static inline engine::Ref<QuestManagerUI> Instance;

  Tabs currentTab = Tabs::QUEST;

  std::vector<engine::Ref<engine::Button>> tabs;
  std::vector<engine::Ref<engine::SceneObject>> tabsContent;
  engine::Ref<engine::SceneObject> MainQuestsContainer, RadiantQuestsContainer;
  engine::Ref<engine::SceneObject> QuestButton_Template;
  engine::Ref<engine::Label> QuestTitle, QuestGoal, QuestReward, QuestDescription;
  // The followed quests in the HUD. Each label's parent is its line. The checkmark is the first
  // child of the line's first child.
  std::vector<engine::Ref<engine::Label>> questTexts;
  engine::Ref<engine::SceneObject> FollowButton, BestyButton;
  engine::Ref<engine::Sound> sfx_changeTab, sfx_selectQuest, sfx_followQuest;
  engine::Ref<NotesUI> notesUI;  // only used for its sounds
  engine::Ref<engine::SceneObject> root_notesList;
  engine::Ref<engine::SceneObject> noteItem_Template;
  engine::Ref<engine::Label> tmp_noteTitle, tmp_noteText, tmp_notePages;
  engine::Ref<engine::Image> img_noteShadow, img_noteBG;
  engine::Ref<engine::Button> btn_notePage_prev, btn_notePage_next;

  // State
  std::array<engine::Ref<Quest>, 3> questItems;  // the followed ones
  engine::Ref<QuestList> QL;
  engine::Ref<Quest> selected;

  void Initialize();
  void Button_SwitchTab(int index);

  void LoadQuestsUI();
  void SelectQuest(engine::Ref<Quest> quest);  // empty: clears the details
  void ButtonFollowThisQuest();
  void ShowBesty();
  bool FollowedContains(const engine::Ref<Quest>& quest) const;
  void LoadFollowedQuests();
  void UpdateFollowedQuests();
  void ReloadFollowedQuestsFromPreferences();

  void LoadNotesUI();
  void ShowNoteContent(engine::Ref<Note> note, const std::string& title);
  void Button_SelectNote(engine::Ref<Note> note, const std::string& title);
  void Button_PrevNotePage();
  void Button_NextNotePage();
  void UpdatePageState();

  // For the selected quest
  bool offersToFollow() const;
  bool offersBestiary() const;

  void created() override;
  void frame() override;

 private:
  bool findLists();  // returns false if the scene has no quests
  void turnPage(int step);

  std::vector<std::string> notePages;
  engine::Ref<Note> noteTemp;
  int currentPage = 0;
  bool defaultInit = false;
};
