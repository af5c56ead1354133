/*
 * Reads and writes the list of allowed classes as JSON, and passes pending scenario edits to a
 * map. ReadJson takes the elements one by one through ReadClassToken, drops those it does not know
 * and leaves the final form of the list to NormalizeAllowedClasses.
 */
#include "game/maps/file/json.h"

#include <optional>

#include "engine/storage/json_reader.h"
#include "engine/storage/texts.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "game/maps/file/settings.h"

namespace json = engine::json;

namespace {

// Accepts a name in upper or lower case, or a number, with or without quotes.
std::optional<CharacterClasses> ReadClassToken(json::Reader& in) {
  const json::Token token = in.peek();
  // Both branches consume the element, so the list can go on after an unknown one. The number 3
  // and the text "3" both give the word 3.
  const std::string word = engine::texts::upper(token == json::Token::Text ? in.text() : in.skip());
  for (CharacterClasses known : QD_MapStartSettings::KnownClassesInOrder)
    if (word == engine::enumName(known) || word == std::to_string(int(known))) return known;
  return std::nullopt;
}

}  // namespace

std::vector<CharacterClasses> QD_AllowedClassesJsonConverter::ReadJson(std::string_view text) {
  json::Reader in(text);
  const json::Token token = in.peek();
  // A JSON null means the default classes; an empty list does not and goes through normalising
  // instead.
  if (token == json::Token::Null) return QD_MapStartSettings::CreateDefaultAllowedClasses();
  if (token != json::Token::List)
    in.fail(engine::texts::format("Expected StartArray for allowedClasses, got {0}.",
                                  {std::string(json::nameOf(token))}));
  std::vector<CharacterClasses> classes;
  try {
    in.beginList();
    while (in.element())
      if (auto known = ReadClassToken(in)) classes.push_back(*known);
  } catch (const json::Error& error) {
    // An error before the end of the text keeps its own message. One at the end means that the
    // input ran out, as with an unclosed list.
    if (error.at < text.size()) throw;
    throw json::Error("Unexpected end when reading allowedClasses.", error.at);
  }
  return QD_MapStartSettings::NormalizeAllowedClasses(classes);
}

std::string QD_AllowedClassesJsonConverter::WriteJson(
    const std::vector<CharacterClasses>& classes) {
  std::string names;
  for (CharacterClasses one : classes)
    names += (names.empty() ? "" : ",") + json::quoted(engine::enumName(one));
  return "[" + names + "]";
}

void QuarrydeepMapSerialization::FlushScenarioEventTreeFromOpenEditorWindow(QuarrydeepMap& map) {
  // Without an editor or its scenario window, the map stays as it is.
  const auto editor = InEditor_System::Instance;
  if (editor && editor->Window_Scenario)
    editor->Window_Scenario->FlushScenarioEventTreeToMapIfEditing(map);
}
