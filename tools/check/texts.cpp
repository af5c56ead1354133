#include "texts.h"

#include "engine/assets/resources.h"
#include "engine/storage/pattern.h"
#include "engine/storage/texts.h"
#include "game/foundation/lists.h"

namespace texts = engine::texts;

namespace {

// These do address several players.
constexpr std::string_view toAll[] = {"Tips/LoadingScreen_36", "Network/Debug/ErrorCrowd"};

}  // namespace

void checkTexts() {
  const texts::Pattern several(R"((?<!\p{L})(в[ыи]|вас|вами?|ваш\p{L}*)(?!\p{L}))",
                               texts::Pattern::Case::Ignored);
  for (const char* language : {"ru", "uk"}) {
    texts::language(language);
    for (const std::string& term : texts::terms(language))
      if (const auto found = several.find(texts::translate(term)); found && !contains(toAll, term))
        engine::resources::report({"content/texts", 0, term,
                                   std::string(language) + ": \"" + found->groups.front() +
                                       "\": players are addressed as \"ты\" and \"ти\""});
  }
  texts::language(texts::languages().front());
}
