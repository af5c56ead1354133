#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/editor/drawing/command.h"

class Command_DeleteObjects;

// A copied thing, as it was when it was copied.
struct ObjectCopyData {
  using Thing = engine::Ref<engine::SceneObject>;

  explicit ObjectCopyData(const Thing& thing);

  Thing prefab;    // in the clipboard, a hidden copy that outlives the map
  Thing original;  // the copied thing
  engine::Vec3 position;
  float rotation = 0;
  engine::Vec2 scale;
  std::string objectName;
  bool isActive = true;
  std::vector<engine::Colour> spriteColors;  // of visible sprites
  std::vector<bool> colliderStates;
};

struct EditorClipboard {
  static std::vector<ObjectCopyData> Clipboard;
  static std::weak_ptr<const Command_DeleteObjects> cut;  // step that has cut them; empty if copied
};

// Creates copies, which belong to this step. Things that were cut are restored instead, so that
// events and links still find them.
class Command_MakeCopies : public ICommand {
 public:
  void Redo() override;
  void Undo() override;
  void OnRemove() override;

 protected:
  void make(const std::vector<ObjectCopyData>& records, engine::Vec2 offset,
            const std::string& nameEnd);

 private:
  struct Made {
    ObjectCopyData::Thing thing;
    bool wasCut;
    engine::Vec3 before, after;  // positions
  };
  void switchAll(bool on);

  std::vector<Made> made;
};

class Command_PasteObjects : public Command_MakeCopies {
 public:
  explicit Command_PasteObjects(engine::Vec2 offset) : _pasteOffset(offset) {}
  void Execute() override;

 private:
  engine::Vec2 _pasteOffset;  // from the original position
};

class Command_DuplicateObjects : public Command_MakeCopies {
 public:
  Command_DuplicateObjects(const std::vector<ObjectCopyData::Thing>& things, engine::Vec2 offset);
  void Execute() override;

 private:
  std::vector<ObjectCopyData> _originalObjectsData;
  engine::Vec2 _duplicateOffset;
};
