/*
 * Loads records from JSON text for tests and collects logged warnings; a failed load is reported
 * without ending the test.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/storage/json.h"

template <class Record>
Record readRecord(const std::string& text) {
  Record record;
  std::string error;
  EXPECT_TRUE(engine::json::loadMap(record, text, &error)) << error << " in " << text;
  return record;
}

// Returns the warnings since the last call.
inline std::vector<std::string> takeWarnings() {
  std::vector<std::string> texts;
  for (const engine::log::Line& line : engine::log::recent())
    if (line.level == engine::log::Level::Warning) texts.push_back(line.text);
  // Lines of other levels are dropped here too.
  engine::log::forget();
  return texts;
}
