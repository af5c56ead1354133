#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"

// What players read, in their language. Terms match in any letter case.
namespace engine::texts {

std::string translate(std::string_view term);  // empty: no text
std::optional<std::string> tryTranslate(std::string_view term);
const std::string& language();  // "en", "ru", "uk", "pt-BR", "de"
void language(std::string_view code);
const std::vector<std::string>& languages();
extern Event<> onLanguageChanged;

// Replaces {0}, {1:F2}, {0:00}, {0:0,0} …; other braces stay.
std::string format(std::string_view text, std::initializer_list<Argument> values);
std::string number(double value,
                   std::string_view form = {});  // "F0" to "F2", "N0", "0.##"; none: up to 7 digits

std::string lower(std::string_view text);
std::string upper(std::string_view text);
int length(std::string_view text);    // characters
int length16(std::string_view text);  // 16-bit units, as old saves count

}  // namespace engine::texts
