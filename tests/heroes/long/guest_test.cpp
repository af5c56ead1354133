#include <gtest/gtest.h>

#include "tests/heroes/guests.h"

using enum guests::Table;

namespace {

void checkAll(guests::Table table) {
  friends_game::playAsGuest([=] { guests::check(table); });
}

}  // namespace

// Off until the release build has run them all: so far only the one with sanitizers has asked most
// rows. With --gtest_also_run_disabled_tests they run.
TEST(DISABLED_GuestInFull, getsWhatHisUsablesPromise) { checkAll(Usables); }
TEST(DISABLED_GuestInFull, getsWhatHisPerksPromise) { checkAll(Perks); }
TEST(DISABLED_GuestInFull, getsWhatHisWeaponsPromise) { checkAll(Weapons); }
TEST(DISABLED_GuestInFull, getsWhatHisArmourPromises) { checkAll(Armour); }
TEST(DISABLED_GuestInFull, getsWhatHisRingsPromise) { checkAll(Rings); }
TEST(DISABLED_GuestInFull, getsWhatHisArtifactsPromise) { checkAll(Artifacts); }
TEST(DISABLED_GuestInFull, getsWhatHisSkillsPromise) { checkAll(Skills); }
TEST(DISABLED_GuestInFull, getsWhatHisCompanionsPromise) { checkAll(Companions); }
