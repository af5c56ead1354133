#pragma once

#include <string>
#include <string_view>

// The editor, scenarios and the map browser have their texts in the code, in Russian or English,
// and also log them. This translates such a text before it is shown to the player; see
// content/README.md. Without a translation, it is returned unchanged.
std::string inPlayersLanguage(const std::string& text);

// Translates texts of maps that come with the game, by the map's id. Those of players are kept.
std::string translatedMapText(std::string_view text, std::string_view mapId);
