#include <gtest/gtest.h>

#include "tests/heroes/guests.h"

using enum guests::Table;

namespace {

void checkAll(guests::Table table) {
  friends_game::playAsGuest([=] { guests::check(table); });
}

}  // namespace

TEST(GuestInFull, getsWhatHisUsablesPromise) { checkAll(Usables); }
TEST(GuestInFull, getsWhatHisPerksPromise) { checkAll(Perks); }
TEST(GuestInFull, getsWhatHisWeaponsPromise) { checkAll(Weapons); }
TEST(GuestInFull, getsWhatHisArmourPromises) { checkAll(Armour); }
TEST(GuestInFull, getsWhatHisRingsPromise) { checkAll(Rings); }
TEST(GuestInFull, getsWhatHisArtifactsPromise) { checkAll(Artifacts); }
TEST(GuestInFull, suffersWhatHisCursesSay) { checkAll(Curses); }
TEST(GuestInFull, getsWhatHisSkillsPromise) { checkAll(Skills); }
TEST(GuestInFull, getsWhatHisCompanionsPromise) { checkAll(Companions); }
