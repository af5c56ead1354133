#pragma once

#include "game/dungeon/usables/usable_object.h"
#include "game/flow/forward.h"

// Opens a note for reading.
class UO_Note : public IUO {
 public:
  engine::Ref<Note> note;
  bool destroyAfterUse = false;
  bool saveNoteOnUse = true;

  void OnUse() override;
};
