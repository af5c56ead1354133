// Fails each test during which the game looked up a term that has no text.
#include <gtest/gtest.h>

#include "engine/storage/missing_texts.h"

namespace {

class EveryTermHasText : public testing::EmptyTestEventListener {
  void OnTestEnd(const testing::TestInfo&) override {
    for (const std::string& term : engine::texts::takeMissing())
      ADD_FAILURE() << "there is no text for the term " << term;
  }
};

[[maybe_unused]] const bool isListening = [] {
  testing::UnitTest::GetInstance()->listeners().Append(new EveryTermHasText);
  return true;
}();

}  // namespace
