#pragma once

#include <gtest/gtest.h>

#include "engine/storage/texts.h"
#include "game/foundation/players_language.h"

// Texts that the code quotes in Russian need translations, or Germans would see Russian.
inline void expectGerman(const std::string& quoted) {
  if (engine::texts::languages().size() < 2) engine::texts::open("content");  // if no game runs
  const std::string before = engine::texts::language();
  engine::texts::language("de");
  const std::string text = inPlayersLanguage(quoted);
  engine::texts::language(before);
  EXPECT_EQ(text.find_first_of("\xD0\xD1"), text.npos) << text;
}
