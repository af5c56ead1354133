#include <gtest/gtest.h>

#include "tests/play/runs/presses.h"

TEST(Presses, aSecondOneAnswersNoQuestionThatNobodyCouldRead) {
  for (const PressedPlace& place : dearestPresses())
    EXPECT_EQ(pressEverything(place), "") << place.name;
}
