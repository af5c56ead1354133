/*
 * Lets persistence tests parse a record from JSON text and compare what was logged meanwhile.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "engine/storage/json.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"

using Texts = std::vector<std::string>;

template <class Record>
Record recordFrom(std::string_view text) {
  Record record;
  // A failed load marks the test as failed but still returns the record as load left it.
  EXPECT_TRUE(engine::json::load(record, text)) << text;
  return record;
}

// Returns the log's lines of this level since the last call.
inline Texts takeLog(engine::log::Level level) {
  Texts lines;
  for (const auto& line : engine::log::recent())
    if (line.level == level) lines.push_back(line.text);
  engine::log::forget();
  return lines;
}
