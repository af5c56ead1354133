#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/editor/drawing/command.h"

class Command_DeleteObjects;

// A placed thing as it was when it was copied.
struct ObjectCopyData {
  using Thing = engine::Ref<engine::SceneObject>;

  explicit ObjectCopyData(const Thing& thing);

  Thing prefab;    // the clipboard has a hidden one, which outlives the map
  Thing original;  // which that was made from
  engine::Vec3 position;
  float rotation = 0;
  engine::Vec2 scale;
  std::string objectName;
  bool isActive = true;
  std::vector<engine::Colour> spriteColors;  // of what can be seen
  std::vector<bool> colliderStates;
};

struct EditorClipboard {
  static std::vector<ObjectCopyData> Clipboard;
  static std::weak_ptr<const Command_DeleteObjects> cut;  // how it left the map; none: it did not
};

// New things made from others. Their step owns them. What was cut comes back itself instead, so
// that events and links still know it.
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
    engine::Vec3 before, after;  // its places
  };
  void switchAll(bool on);

  std::vector<Made> made;
};

class Command_PasteObjects : public Command_MakeCopies {
 public:
  explicit Command_PasteObjects(engine::Vec2 offset) : _pasteOffset(offset) {}
  void Execute() override;

 private:
  engine::Vec2 _pasteOffset;  // from where they were copied
};

class Command_DuplicateObjects : public Command_MakeCopies {
 public:
  Command_DuplicateObjects(const std::vector<ObjectCopyData::Thing>& things, engine::Vec2 offset);
  void Execute() override;

 private:
  std::vector<ObjectCopyData> _originalObjectsData;
  engine::Vec2 _duplicateOffset;
};
