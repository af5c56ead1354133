/*
 * Saves numbered screenshots on F2, reports an object that gets disabled, and removes an object
 * that only carries data. The next picture number is kept in FileBasedPrefs, and each press
 * compares it with the files in the data folder before a name is chosen.
 */
#include "game/foundation/dev_tools/debugging.h"

#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/files.h"
#include "game/flow/notes.h"
#include "game/foundation/prefs.h"
#include "game/items/item.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/common_interface_defs.h>
#endif

COMPONENT(ScreenshotCreator)
COMPONENT(FoundWhoDestroyThis)
COMPONENT(DebugLogCommandsExtension, isEnabled, instancedObjects, gates, mobs_champions,
          mobs_normal, mobs_secret, mobs_bosses, items_usables, items_trash, items_passive,
          items_treasures, items_rings, items_body, items_head, items_shields, items_weapons,
          notes_catacombs, notes_ratsLair)

namespace {

constexpr const char* counter = "screenName";

std::string pictureName(int number) {
  return "QuarrydeepScreenshot_" + std::to_string(number) + ".png";
}

}  // namespace

// Counting starts again from 1 here; the loop in frame() then skips the numbers whose files are
// left from earlier.
void ScreenshotCreator::started() { FileBasedPrefs::SetInt(counter, 1); }

void ScreenshotCreator::frame() {
  if (!engine::input::keyPressed("F2")) return;
  int number = FileBasedPrefs::GetInt(counter, 1);
  while (engine::files::exists(pictureName(number))) ++number;  // saved earlier
  const std::string name = pictureName(number);
  engine::Game::current()->screenshot(engine::files::dataFolder() + "/" + name);
  // Without a file the counter stays as it is, so the next press begins its search at the same
  // number.
  if (!engine::files::exists(name)) return;  // the log says why
  engine::log::info("SCREENSHOT '" + name + "' CREATED!");
  FileBasedPrefs::SetInt(counter, number + 1);
}

void FoundWhoDestroyThis::disabled() {
  engine::log::error(object().name + " - Log an error with a stack trace in debug mode", this);
#if __has_feature(address_sanitizer)
  __sanitizer_print_stack_trace();
#endif
}

void DebugLogCommandsExtension::created() { engine::destroy(&object()); }
