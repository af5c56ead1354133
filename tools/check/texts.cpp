#include "texts.h"

#include <map>
#include <set>

#include "engine/assets/resources.h"
#include "engine/storage/pattern.h"
#include "engine/storage/texts.h"
#include "game/foundation/lists.h"

namespace texts = engine::texts;

namespace {

// These do address several players.
constexpr std::string_view toAll[] = {"Tips/LoadingScreen_36", "Network/Debug/ErrorCrowd"};

void report(const std::string& language, const std::string& term, const std::string& mistake) {
  engine::resources::report({"content/texts", 0, term, language + ": " + mistake});
}

void checkAddress() {
  const texts::Pattern several(R"((?<!\p{L})(в[ыи]|вас|вами?|ваш\p{L}*)(?!\p{L}))",
                               texts::Pattern::Case::Ignored);
  for (const char* language : {"ru", "uk"}) {
    texts::language(language);
    for (const std::string& term : texts::terms(language))
      if (const auto found = several.find(texts::translate(term)); found && !contains(toAll, term))
        report(language, term,
               '"' + found->groups.front() + "\": players are addressed as \"ты\" and \"ти\"");
  }
}

// Returns all texts as players see them, by term. Most Russian ones of the map editor are in the
// code, so they are known from the terms of their translations.
std::map<std::string, std::string> shownTexts(const std::string& language) {
  constexpr std::string_view original = "Quoted/";
  texts::language(language);
  std::map<std::string, std::string> shown;
  if (language == "ru")
    for (const std::string& term : texts::terms(texts::languages().front()))
      if (term.starts_with(original)) shown[term] = term.substr(original.size());
  for (const std::string& term : texts::terms(language)) shown[term] = texts::translate(term);
  return shown;
}

// Texts for map makers quote captions of the editor, which must be there. "Undo" also stands for
// "Undo [Ctrl Z]", but "Wall" not for "Walls".
void checkQuotedCaptions(const std::string& language) {
  const texts::Pattern quoted(R"((?:«|„|")(\p{Lu}[^«»„“"{}]*)(?:»|“|"))");
  const auto shown = shownTexts(language);
  std::set<std::string> captions;
  for (const auto& [term, text] : shown) captions.insert(texts::lower(text));
  const auto isCaption = [&](const std::string& name) {
    const texts::Pattern beginning("^" + texts::Pattern::escaped(name) + R"((?!\p{L}))");
    for (auto it = captions.lower_bound(name); it != captions.end() && it->starts_with(name); ++it)
      if (beginning.find(*it)) return true;
    return false;
  };
  for (const auto& [term, text] : shown) {
    if (!term.starts_with("Quoted/") && !term.starts_with("UI/Map")) continue;
    for (auto found = quoted.find(text); found;
         found = quoted.find(text, found->begin + found->length))
      if (!isCaption(texts::lower(found->groups[1])))
        report(language, term, "the editor has no caption \"" + found->groups[1] + '"');
  }
}

}  // namespace

void checkTexts() {
  checkAddress();
  for (const std::string& language : texts::languages()) checkQuotedCaptions(language);
  texts::language(texts::languages().front());
}
