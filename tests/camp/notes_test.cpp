// Notes and books: their pages, the reader, and what the game remembers about them.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/quest_manager_ui.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/lids.h"
#include "game/flow/notes.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/ui/pages/notes_reader.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/visitor.h"

using engine::Ref;
using Prefs = FileBasedPrefs;
using With = Visitor::With;
using Pages = std::vector<std::string>;

TEST(Pages, breakBetweenParagraphsAndInLongOnesBetweenWords) {
  const std::string long1(150, 'a'), long2(150, 'b'), long3(150, 'c'), word(401, 'd');
  EXPECT_EQ(NotesUI::SplitText(long1 + "\n" + long2 + "\n" + long3, 400),
            (Pages{long1 + "\n" + long2, long3}));
  EXPECT_EQ(NotesUI::SplitText(word, 400), Pages{word});
  EXPECT_EQ(NotesUI::SplitText("Яд\nнад дверью", 6), (Pages{"Яд", "над", "дверью"}));
  EXPECT_EQ(NotesUI::SplitText("a\n\nb", 400), Pages{"a\n\nb"});
  EXPECT_EQ(NotesUI::SplitText("", 400), Pages{});
}

class Notes : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};

  Notes() { SettingsManager::StaticResetAllSettings(); }
  ~Notes() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  void enter() {
    engine::scenes::load("sandbox");
    game.run(0.5);
  }
  static std::string found() { return Prefs::GetString("NotesState", ""); }
};

TEST_F(Notes, areRememberedByTheirPlaces) {
  Prefs::SetString("NotesState", "10x");
  enter();
  const auto& all = NotesManager::Instance->GetNotes();
  ASSERT_EQ(all.size(), 6u);
  EXPECT_TRUE(all[0].note->WasFounded());
  EXPECT_FALSE(all[2].note->WasFounded());
  NotesManager::Instance->SaveNote(all[4].note);
  enter();
  EXPECT_EQ(found(), "100010");
}

TEST_F(Notes, fitTheirPagesInEveryLanguage) {
  enter();
  const auto reader = NotesManager::Instance->notesUI;
  for (const std::string& language : engine::texts::languages()) {
    engine::texts::language(language);
    for (const auto& entry : NotesManager::Instance->GetNotes()) {
      const auto pages = NotesUI::SplitText(entry.note->_noteText.text(), NotesUI::CHARS_PER_PAGE);
      EXPECT_FALSE(pages.empty()) << entry.note->name;
      for (const std::string& page : pages) {
        reader->label_note->text(page);
        EXPECT_LE(reader->label_note->preferredHeight(388), 500)
            << language << " " << entry.note->name;
      }
    }
  }
}

class NotesWith : public Notes, public testing::WithParamInterface<With> {};
INSTANTIATE_TEST_SUITE_P(EveryDevice, NotesWith, testing::ValuesIn(Visitor::everyDevice));

TEST_P(NotesWith, areReadWhereTheyLieAndAgainInTheJournal) {
  const bool pad = GetParam() == With::Gamepad;
  enter();
  Visitor visitor(GetParam());
  const auto hero = GameManager::localHero();
  const auto drop = engine::spawn(engine::resources::find<engine::SceneObject>("_DropItemNote"),
                                  {hero->object().position()});
  const auto use = drop->getInChildren<UO_Note>();
  use->note = engine::resources::find<Note>("Notes/MasonsDiary");
  const float before = hero->xp_cur;
  use->target(hero);
  use->OnUse();
  game.run(0.6);
  const auto reader = NotesManager::Instance->notesUI;
  EXPECT_TRUE(reader->IsActive());
  EXPECT_EQ(engine::time::scale(), 0);
  EXPECT_TRUE(reader->label_note->text().starts_with("First year."));
  EXPECT_NE(reader->label_note_2->text(), "");
  EXPECT_FALSE(Visitor::find("btn_prev"));
  pad ? visitor.press("dpright") : visitor.use("btn_next");
  EXPECT_FALSE(Visitor::find("btn_next"));
  pad ? visitor.press("dpleft") : visitor.use("btn_prev");
  pad ? visitor.press("a") : visitor.use("btn_next");
  EXPECT_FALSE(reader->label_note->text().starts_with("First year."));
  EXPECT_FALSE(Visitor::find("btn_next"));
  GetParam() == With::Touch ? visitor.use("btn_close") : visitor.back();
  EXPECT_FALSE(reader->IsActive());
  EXPECT_EQ(engine::time::scale(), 1);
  EXPECT_EQ(NotificationsManager::Instance->contentRoot->childCount(), 1);
  game.run(1);
  EXPECT_GT(hero->xp_cur, before);
  EXPECT_FALSE(drop);

  pad ? visitor.press("back") : visitor.use("openBag");
  visitor.use("journalTab");
  visitor.use("notesTabOfJournal");
  visitor.use("note_row");
  const auto journal = QuestManagerUI::Instance;
  EXPECT_EQ(journal->tmp_noteTitle->text(), "<u>Catacombs (Book) #1</u>");
  EXPECT_TRUE(journal->tmp_noteText->text().starts_with("First year."));
  EXPECT_EQ(journal->tmp_notePages->text(), "1 / 3");
  visitor.use("btn_notePage_next");
  EXPECT_EQ(journal->tmp_notePages->text(), "2 / 3");
}
