#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"

// Texts in the player's language or, if missing, in the first one. Terms are not case-sensitive.
//
// content/texts/languages.json lists the languages: {"en": "English", …}. Their tables are beside
// it and in subfolders, any number for each language: "items.de.json" contains {"Items": {"Sword":
// "Schwert"}} or {"Items/Sword": "Schwert"}.
namespace engine::texts {

std::string translate(std::string_view term);  // empty, with an error in the log, if there is none
std::optional<std::string> tryTranslate(std::string_view term);
const std::string& language();  // "en", "pt-BR"
void language(std::string_view code);
const std::vector<std::string>& languages();
extern Event<> onLanguageChanged;

// Replaces {0}, {1:F2}, {0:00}, {0:0,0} and so on. Other braces are kept.
std::string format(std::string_view text, std::initializer_list<Argument> values);
// Returns a number as the language writes it: "1,234.5" in English, "1 234,5" in all others.
// Forms: "F2" two decimals; "N0" with thousands separators; "D4" at least four digits;
// "X2" hexadecimal; "0.0#" at least one decimal, at most two; "0,0" as N0, at least two digits.
// None: whole numbers as they are, others with up to 7 digits.
std::string number(double value, std::string_view form = {});
// Like number(), but English in every language: for logs, files, tags and texts that are read back.
std::string plainNumber(double value, std::string_view form = {});
char decimalMark();  // of the language: '.' or ','

std::string lower(std::string_view text);
std::string upper(std::string_view text);
std::u32string characters(std::string_view text);  // invalid bytes become U+FFFD
std::string fromCharacters(std::u32string_view characters);
inline bool isBlank(std::string_view text) {
  return text.find_first_not_of(" \t\r\n") == text.npos;
}
bool isLetter(char32_t character);  // of any alphabet
bool isDigit(char32_t character);
int length(std::string_view text);    // characters
int length16(std::string_view text);  // in 16-bit units, as in old saves

bool isKnown(std::string_view term);                          // in the first language
std::vector<std::string> terms(const std::string& language);  // sorted; only its own

// Called by the game when it starts.
void open(const std::string& contentFolder);
void readAll();  // finds mistakes in all tables

}  // namespace engine::texts
