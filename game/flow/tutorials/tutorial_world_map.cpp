#include "game/flow/tutorials/tutorial_world_map.h"

#include "engine/core/types/type.h"
#include "engine/ui/selection.h"
#include "game/camp/people/dialogue_graph.h"
#include "game/camp/people/dialogue_view.h"
#include "game/flow/tutorials/kit.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/tutorials.h"
#include "game/foundation/prefs.h"
#include "game/ui/rows/location_row.h"

COMPONENT(Tutorial_WorldMap, _dialogueSystem, _startDialogueBtn, _dialogue_Greetings, StartTutorial)

using Prefs = FileBasedPrefs;

void Tutorial_WorldMap::started() {
  if (Prefs::GetInt(keys::catacombsBoss) == 0 && Prefs::GetInt(keys::cryptEndless) == 0) return;
  const bool isDue = Prefs::GetInt(keys::tut_base) == 1 &&
                     Prefs::GetInt(keys::tut_charScreen) == 1 &&
                     Prefs::GetInt(keys::tut_worldMap) == 0;
  if (isDue)
    offerTutorial(_startDialogueBtn);
  else
    _startDialogueBtn->setActive(false);
}

void Tutorial_WorldMap::StartTutorial() {
  engine::selection::clear();
  _dialogueSystem->ShowDialogue(_dialogue_Greetings);
  _dialogueSystem->_onDialogueEnd.add(this, &Tutorial_WorldMap::OnDialogueEnd);
}

void Tutorial_WorldMap::OnDialogueEnd() {
  _dialogueSystem->_onDialogueEnd.remove(this, &Tutorial_WorldMap::OnDialogueEnd);
  _startDialogueBtn->setActive(false);
  Prefs::SetInt(keys::tut_worldMap, 1);
  engine::selection::set(&WorldManager::Instance->locationsList.front()->object());
}
