#pragma once

#include <string>

// What editor, scenarios and map browser say stands in the code in Russian or English, and so do
// their logs.
// Whatever shows such a text to a player passes it through here, which finds its translation by the
// text itself: see content/README.md. A text without one stays as it is.
std::string inPlayersLanguage(const std::string& text);
