#pragma once

#include <string>
#include <string_view>

// What editor, scenarios and map browser say stands in the code in Russian or English, and so do
// their logs. Whatever shows such a text to a player passes it through here, which finds its
// translation by the text itself: see content/README.md. A text without one stays as it is.
std::string inPlayersLanguage(const std::string& text);

// The maps that come with the game are translated, too, by their id. Those of players are shown as
// they were written.
std::string ofMapInPlayersLanguage(std::string_view text, std::string_view mapId);
