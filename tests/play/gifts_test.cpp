#include "tests/play/runs/gifts.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "game/foundation/prefs.h"
#include "game/persistence/backend_login.h"
#include "tests/play/runs/saved_run.h"

// If the account could not be told that a gift was taken, it offers it again.
TEST(Gifts, areAnnouncedAndReachOneHeroOnce) {
  SavedRun saved(7);
  gifts::raid(saved);
  EXPECT_EQ(gifts::totems(), gifts::given);
  EXPECT_EQ(FileBasedPrefs::GetInt(BackendLogin::ItemsGrantedPrefsNotifiedRevision), 5);
  EXPECT_EQ(gifts::hoods(), gifts::givenHoods);  // including those at his feet, if the bag is full
  saved.end();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(gifts::totems(), gifts::given);
  gifts::give(saved);
  saved.end();
  gifts::raid(saved);  // with another hero
  EXPECT_EQ(gifts::totems(), 0);
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}
