/*
 * Runs the checks of the content one after another in a game without a window. They add what they
 * find to the engine's common list of mistakes, whose length decides the exit code at the end.
 * Missing translations are printed but not added to that list, so they do not make the run fail.
 */
#include <cstdio>

#include "creatures.h"
#include "editor.h"
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/storage/texts.h"
#include "heroes.h"
#include "items.h"
#include "music.h"
#include "palettes.h"
#include "placed.h"
#include "places.h"
#include "reach.h"
#include "save_lists.h"
#include "scenes.h"
#include "shared.h"
#include "texts.h"
#include "unread.h"

namespace {

// Not an error yet, because players see the English text.
void noteMissingTranslations() {
  const std::vector<std::string>& languages = engine::texts::languages();
  // The first language is the measure for the others. set_difference needs both lists in the same
  // sorted order.
  const std::vector<std::string> all = engine::texts::terms(languages.front());
  for (const std::string& language : languages) {
    std::vector<std::string> missing;
    std::ranges::set_difference(all, engine::texts::terms(language), std::back_inserter(missing));
    if (language == "ru")  // their originals are in the code
      std::erase_if(missing, [](const std::string& term) {
        // In UTF-8, the letters of the Russian alphabet begin with one of these two bytes, so this
        // finds terms that contain Russian text.
        return term.starts_with("Quoted/") && term.find_first_of("\xD0\xD1") != term.npos;
      });
    if (missing.empty()) continue;
    std::printf("%s lacks %zu texts: %s", language.c_str(), missing.size(), missing[0].c_str());
    // At most eight terms are named: of ten missing ones, eight are printed, followed by the dots.
    for (std::size_t i = 1; i < std::min<std::size_t>(missing.size(), 8); ++i)
      std::printf(", %s", missing[i].c_str());
    std::puts(missing.size() > 8 ? ", …" : "");
  }
}

}  // namespace

// Reads everything in content/, and fails if anything is wrong. The log contains the errors.
int main(int count, char** arguments) {
  engine::log::leastPrinted = engine::log::Level::Warning;
  engine::Game game({.content = count > 1 ? arguments[1] : engine::besideProgram("content"),
                     .baked = count > 2 ? arguments[2] : engine::besideProgram("baked"),
                     .headless = true});
  checkUnread();
  checkHeroes();
  engine::resources::checkAll();
  checkItems();
  checkCreatures();
  checkSaveLists();
  checkPlaced();
  checkPalettes();
  checkScenes();
  checkPlaces();
  checkReach();
  checkMusic();
  checkShared();
  checkEditor();
  checkTexts();
  noteMissingTranslations();
  // Has to be read after the last check, or later reports would not count.
  std::size_t mistakes = engine::resources::mistakes().size();
  if (mistakes) std::printf("%s: %zu wrong\n", game.options().content.c_str(), mistakes);
  return mistakes ? 1 : 0;
}
