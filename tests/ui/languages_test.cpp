/*
 * Measures whether the texts of the pages fit their labels in each language, on a PC and on a
 * phone, and checks which language the game picks at its start. Pages are spawned once and then
 * measured again after each change of language, because both the layout and the translations
 * depend on it. For each label, the text of its own term is joined by the texts that the table
 * below lists under the label's name, since code writes those at run time. The second test sets
 * environment variables and a stored choice, then compares the language that results.
 */
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_layout.h"
#include "game/foundation/prefs.h"
#include "game/ui/settings/settings_manager.h"

using engine::Label;
using engine::Ref;
using engine::SceneObject;

namespace {

// What the game writes into a label: texts of these families, with optional text around them.
struct Written {
  // Compared with the name of the label's object alone, so an entry holds for each label of that
  // name, whatever page it is on.
  const char* label;
  // Beginnings of terms, not whole terms. One text of each family is used, joined in this order.
  std::vector<const char*> families;
  const char *before = "", *behind = "";
};

// Families within one entry are joined into one text, while several entries for the same label are
// alternatives. So "invitation" is tried with each of its two families separately, but
// "floorTitle" gets a title, a space, the word for the level and then "12".
const std::vector<Written> written{
    {"invitation", {"UI/First/Choose"}},
    {"invitation", {"Network/SplitScreen/"}},
    {"second", {"UI/First/"}},
    {"floorTitle", {"Locations/Titles/", "UI/Words/LvlShort"}, "", "12"},
    {"locationName", {"Locations/Titles/", "UI/Words/LvlShort"}, "", "12"},
    {"locationCleared", {"UI/Words/Score", "UI/ResultLines/FloorCleared"}, "", ": 12 (+128)"},
    {"rich_messageText", {"UI/Other/FloorCleared"}, "<size=55>"},
    {"rich_messageText", {"UI/Other/BossKilled"}, "<size=55>"},
    {"rich_messageText", {"Bestiary/Mobs/", "UI/Other/MiniBossKilled_"}, "<size=55>"},
    {"QuestText", {"Quests/Tutorial/KillRats"}},
    {"text_killerName", {"UI/Words/Killer", "Bestiary/Mobs/"}, "", ": <size=28>(lv. 12)</size>"},
    {"txt_mainHeader", {"UI/Other/MessagePetSkillUnlocked"}},
    {"details", {"UI/First/GoesOn"}},
    {"txt_message", {"UI/Pause/Exit"}, "", "\n<size=19>And what it costs</size>"},
    {"text_message", {"UI/Other/OpenShortcut", "Locations/Titles/"}, "", " - 12"},
    {"text_message", {"UI/Other/MessageTookItemsBack"}},
    {"rich_clearProgress", {"Characters/Stats/ValorProgress"}, "", ": 128 (+12)"},
    {"txt_targetName", {"Bestiary/MobsUppers/", "Bestiary/Mobs/", "UI/Words/LvlShort"}, "", " 12"},
    {"txt_targetClass", {"Bestiary/MobsClasses/"}},
    {"txt_useObject", {"UI/Words/NextFloor"}},
    {"txt_useObjectTip", {"UI/Words/Hold"}, "[", "]\n-E-"},
    {"itemTitleText", {"Items/Titles/", "Effects/Weapons/damageMod_Undead_item"}},
    {"loadingText", {"UI/Words/Loading"}, "", "..."},
    {"loadingTextProgress", {"UI/Words/LoadingPleaseWait"}},
    {"TipsArrayText", {"Tips/LoadingScreen_"}},
};

// Builds each combination of the families' texts in the current language. Two families with 3 and
// 4 terms give 12 texts. Each family needs at least one matching term, because one without a match
// leaves the list empty and nothing of that entry would be measured.
std::vector<std::string> textsOf(const Written& w) {
  // The terms are listed once and kept, but translated anew on each call, so a change of language
  // takes effect.
  static const std::vector<std::string> terms = engine::texts::terms("en");
  std::vector<std::string> all{w.before};
  for (const char* family : w.families) {
    std::vector<std::string> longer;
    // A text still equal to the opening part has no family in it yet, so no space goes before the
    // first one: "[" is followed directly by its word.
    for (const std::string& term : terms)
      if (term.starts_with(family))
        for (const std::string& text : all)
          longer.push_back(text + (text == w.before ? "" : " ") + engine::texts::translate(term));
    all = longer;
  }
  for (std::string& text : all) text += w.behind;
  return all;
}

// Whether a text fits into its label, without becoming too small to read.
bool fits(const Label& label, const std::string& text) {
  const engine::Vec2 room = label.get<engine::RectTransform>()->realSize();
  engine::TextLayout layout(text, engine::fonts::Font(label.face), label.shownSize(), label.rich);
  const bool shrinks = label.overflow == Label::Overflow::Shrink;
  const float factor = shrinks ? layout.shrinkage(room, label.wrap, label.lineSpacing, 0.75f) : 1;
  // The layout is measured at full size and scaled afterwards, so lines may be longer by the same
  // factor: with room for 150 and a factor of 0.75, they break at 200, which shrinks to 150.
  // Without wrapping, nothing limits the width here, and a text that is too long fails the
  // comparison below.
  const float width = label.wrap ? room.x / factor : engine::infinity;
  const engine::Vec2 size = layout.broken(width, label.lineSpacing).size * factor;
  // One unit of tolerance in each direction, so that rounding does not count as overflow.
  return size.x <= room.x + 1 && size.y <= room.y + 1;
}

// Includes inactive labels, as a page may show them later.
void expectThatAllFits(const SceneObject& page) {
  for (const auto& label : page.getAllInChildren<Label>(SceneObject::Inactive::Include)) {
    std::vector<std::string> texts{label->term.text()};
    for (const Written& w : written)
      if (label->object().name == w.label)
        for (const std::string& text : textsOf(w)) texts.push_back(text);
    for (const std::string& text : texts)
      EXPECT_TRUE(text.empty() || fits(*label, text))
          << page.name << ", " << label->object().parent()->name << "/" << label->object().name
          << ", " << engine::texts::language() << ": " << text;
  }
}

}  // namespace

class LanguagesOn : public testing::TestWithParam<engine::platform::Device> {};
INSTANTIATE_TEST_SUITE_P(Devices, LanguagesOn,
                         testing::Values(engine::platform::Device::PC,
                                         engine::platform::Device::Phone));

TEST_P(LanguagesOn, everyTextFitsItsPlace) {
  engine::Game game{
      {.content = "content", .baked = "baked", .headless = true, .seed = 7, .device = GetParam()}};
  engine::scenes::load("_loadingScreen");
  game.frame();
  // The loading screen is already in the scene, so it is looked up, while the other pages are
  // spawned from their resources.
  std::vector<Ref<SceneObject>> pages{engine::findByName("page")};
  for (const char* page :
       {"Run/KeyBindings", "ui/developer/sample", "ui/hud/hud", "ui/hud/run", "ui/popups/confirm",
        "Run/Store", "ui/popups/toast", "ui/settings/settings", "ui/settings/layout",
        "ui/rows/item_card", "ui/heroes/heroes"})
    pages.push_back(engine::spawn(engine::resources::find<SceneObject>(page)));
  game.frame();  // so that the code below can show what the pages hide at first
  // Most pages lack these parts, in which case child() gives nothing and the page is left alone.
  for (const Ref<SceneObject>& page : pages)
    for (const char* part : {"PauseGO", "shown/skillPanel"})
      if (const auto hidden = page->child(part)) hidden->setActive(true);
  for (const auto& part :
       SettingsManager::Instance->object().getAllInChildren<engine::RectTransform>(
           SceneObject::Inactive::Include))
    if (part->object().name != "icon") part->object().setActive(true);  // or it has no layout
  // Lays out what has just been activated, before anything is measured.
  game.frame();
  for (const std::string& language : engine::texts::languages()) {
    engine::texts::language(language);
    game.frame();  // for rows whose width depends on their texts
    for (const Ref<SceneObject>& page : pages) expectThatAllFits(*page);
  }
}

TEST(Languages, beginsInThatOfTheSystemUntilThePlayerChooses) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  // Each row gives LANG, the expected language, the stored choice (-1 for none), LC_ALL and
  // LANGUAGE. A stored choice wins, then LANGUAGE, LC_ALL and LANG in turn. With "fi:ru:de",
  // Finnish is not offered, so Russian is taken although LC_ALL names Ukrainian. With "fi" alone,
  // the search goes on to LANG and finds German.
  const struct {
    const char *system, *spoken;
    int chosen = -1;
    const char *all = "", *list = "";
  } cases[] = {{"pt_PT.UTF-8", "pt-BR"},
               {"uk_UA.UTF-8", "uk"},
               {"de", "de"},
               {"fi_FI.UTF-8", "en"},
               {"C", "en"},
               {"de_DE.UTF-8", "ru", 1},
               {"de_DE.UTF-8", "uk", -1, "uk_UA.UTF-8"},
               {"de_DE.UTF-8", "en", -1, "C"},
               {"de_DE.UTF-8", "ru", -1, "uk_UA.UTF-8", "fi:ru:de"},
               {"de_DE@euro", "de", -1, "", "fi"}};
  // This variable ranks between LC_ALL and LANG, so a value from the machine that runs the test
  // could decide the result.
  unsetenv("LC_MESSAGES");
  for (auto [system, spoken, chosen, all, list] : cases) {
    setenv("LANG", system, 1);
    setenv("LC_ALL", all, 1);
    setenv("LANGUAGE", list, 1);
    // Removes the choice of an earlier row, or the rows after the one that stores 1 would still
    // follow it.
    FileBasedPrefs::DeleteKey("lang");
    if (chosen >= 0) FileBasedPrefs::SetInt("lang", chosen);
    SettingsManager::FollowSystemLanguage();
    EXPECT_EQ(engine::texts::language(), spoken) << system << " " << all << " " << list;
  }
}
