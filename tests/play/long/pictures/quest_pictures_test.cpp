// Takes pictures of the fortress's quest board, the journal, and an open note.
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/people/quest_manager_ui.h"
#include "game/camp/people/quests.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/notes.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/pages/notes_reader.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/start.h"

using Prefs = FileBasedPrefs;

TEST_F(Pictures, ofQuestsAndNotes) {
  SettingsManager::StaticResetAllSettings();
  // Progress is set once, before the loop, and serves both languages.
  Prefs::SetInt(keys::maxRaids, 7);
  Prefs::SetInt(keys::RTB_state, 2);
  Prefs::SetInt(keys::bld_bestiary, 2);
  Prefs::SetInt("besty_count_rat", 3);
  // Each language goes through the whole tour, scene loads included, so that texts built while
  // loading are made in that language too.
  for (const char* language : {"en", "de"}) {
    engine::texts::language(language);
    // The language is set in two places, in the engine's texts and in the stored setting, where 4
    // stands beside "de" and 0 beside "en". The std::string makes this a comparison of characters
    // and not of pointers.
    Prefs::SetInt(keys::lang, language == std::string("de") ? 4 : 0);
    // Keeps the names apart. Without the ending, take would skip the German pictures as already
    // taken.
    const std::string ending = language == std::string("en") ? "" : " in German";
    skipLessons();
    engine::scenes::load("Base");
    game.run(4);
    // Needs at least two radiant quests, or at throws. The second one is set to its own goal, so
    // the pictures hold a quest that has reached it beside others that need not have.
    const auto quest = QuestManager::Instance->GetRadiantQuestsList().at(1);
    quest->SetValue(quest->conditionValue);
    BaseManager::Instance->ShowDailyQuests(false);
    game.run(1);
    take("fortress with quests" + ending);
    BaseManager::Instance->ShowDailyQuests(true);
    game.run(1);
    take("quest board" + ending);

    engine::scenes::load("sandbox");
    game.run(1);
    take("followed quests" + ending);
    // The notes are saved before the inventory opens, so that the journal has them to list.
    for (const auto& entry : NotesManager::Instance->GetNotes())
      NotesManager::Instance->SaveNote(entry.note);
    GameManager::Instance->ShowInventory(true, 0, false);
    GameManager::Instance->InvTabs->ChangeTab(1);
    const auto journal = QuestManagerUI::Instance;
    // The first quest is selected explicitly, so the journal's picture doesn't depend on what was
    // open before. An empty list makes at throw.
    journal->SelectQuest(QuestManager::Instance->QL->questsRadiant.at(0));
    game.run(1);
    take("journal" + ending);
    journal->Button_SwitchTab(1);
    const auto diary = engine::resources::find<Note>("Notes/MasonsDiary");
    journal->ShowNoteContent(diary, "Catacombs (Book) #3");
    game.run(1);
    take("notes in the journal" + ending);
    // The journal is closed before the reader opens, because the reader shows the same diary on a
    // page of its own.
    GameManager::Instance->ShowInventory(false, 0, false);
    game.run(1);
    const auto reader = NotesManager::Instance->notesUI;
    reader->ShowNote(diary);
    game.run(1);
    take("book" + ending);
    // Replaces the diary in the same reader without closing it. The two pictures show how the
    // reader lays out a book and a single note.
    reader->ShowNote(engine::resources::find<Note>("Notes/KingsDecree"));
    game.run(1);
    take("note" + ending);
  }
}
