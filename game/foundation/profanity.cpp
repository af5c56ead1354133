/*
 * Builds one filter from a text asset on the first call and returns it thereafter.
 */
#include "game/foundation/profanity.h"

#include "engine/assets/resources.h"

const engine::WordFilter& profanityFilter() {
  static const engine::WordFilter filter = [] {
    engine::WordFilter made;
    made.add(engine::resources::find<engine::TextAsset>("DB/BadWords")->text);
    return made;
  }();
  return filter;
}
