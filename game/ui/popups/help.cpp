/*
 * Opens and closes the help box and stops the time around it. HelpShow and HelpShowLocalized pick
 * the text and pass it to open, which remembers the time scale before pausing; HelpClose hides the
 * box and puts that scale back. started() must have run before others can use Instance.
 */
#include "game/ui/popups/help.h"

#include "engine/audio/sound.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/time_offline.h"
#include "game/foundation/sfx.h"
#include "game/heroes/character.h"
#include "game/ui/kit/window.h"

COMPONENT(Help, TextBox, text, ClickSound, HelpShow, HelpShowLocalized, HelpClose)

namespace {

std::string textOrHeroHelp(const std::string& text) {
  const auto hero = heroWhoPressed();
  return text.empty() && hero ? hero->helpID : text;
}

void click(const Help& help) {
  if (SFXController::Instance) SFXController::Instance->PlaySFX(help.ClickSound, true);
}

}  // namespace

void Help::started() {
  TextBox->setActive(false);
  Instance = this;
}

void Help::HelpShow(const std::string& s) { open(engine::texts::translate(textOrHeroHelp(s))); }

void Help::HelpShowLocalized(const std::string& s) { open(textOrHeroHelp(s)); }

bool Help::isShown() const {
  return TextBox && TextBox->isActiveInHierarchy() && TextBox->get<QDUI_Controller>()->show;
}

void Help::open(const std::string& shown) {
  click(*this);
  // Help can be opened again while it is shown. Saving the scale then would store the 0 of the
  // pause, and HelpClose couldn't resume the game.
  if (!isShown()) scaleBefore_ = engine::time::scale();
  TextBox->get<QDUI_Controller>()->Show();
  text->text(shown);
  setTimeOffline(0);
}

void Help::HelpClose() {
  if (!isShown()) return;
  click(*this);
  TextBox->get<QDUI_Controller>()->Hide();
  // Screens that belong to a run end the pause themselves when they close.
  const bool screenIsOpen = GameManager::Instance && !GameManager::isInGame();
  // A scale other than 0 means that something else has already set the time, so it is left alone.
  if (engine::time::scale() == 0 && !screenIsOpen) engine::time::scale(scaleBefore_);
}
