// Player: choosing a perk.
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "tests/play/player/player.h"

// Takes the selected card, and leaves the other player's cards alone.
bool Player::choosePerk() {
  if (!PassiveSkillsUI::isActive()) return false;
  doing_ = "choosing a perk";
  if (frames_ % 18 != 0) return true;
  hands_.letGo();
  if (frames_ % 36 == 0 && PassiveSkillsUI::Instance->_character == hero()) hands_.tapSubmit();
  return true;
}
