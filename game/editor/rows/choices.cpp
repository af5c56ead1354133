#include "game/editor/rows/choices.h"

#include <algorithm>

#include "game/foundation/players_language.h"

InEditor_Choices::InEditor_Choices(const std::vector<std::string>& captions) {
  for (const std::string& caption : captions) texts.push_back(inPlayersLanguage(caption));
}

InEditor_Choices::InEditor_Choices(std::initializer_list<std::string> captions)
    : InEditor_Choices(std::vector<std::string>(captions)) {}

InEditor_Choices InEditor_Choices::names(std::vector<std::string> names,
                                         const std::string& caption) {
  if (!caption.empty()) std::ranges::replace(names, caption, inPlayersLanguage(caption));
  InEditor_Choices choices;
  choices.texts = std::move(names);
  return choices;
}
