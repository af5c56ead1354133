/*
 * Runs pressEverything once for each pressed place, as a test with the place's name; an empty text
 * means success.
 */
#include <gtest/gtest.h>

#include "tests/play/runs/presses.h"

class EveryPress : public testing::TestWithParam<PressedPlace> {};
INSTANTIATE_TEST_SUITE_P(Places, EveryPress, testing::ValuesIn(pressedPlaces()),
                         [](const auto& place) { return std::string(place.param.name); });

TEST_P(EveryPress, doesOneThing) { EXPECT_EQ(pressEverything(GetParam()), ""); }
