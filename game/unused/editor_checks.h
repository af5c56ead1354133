/*
 * Declares engine components that compare lists of object templates and turn what they find into
 * typed log messages. The three void checks take no arguments and belong to an instance, which
 * holds its own template lists and database reference. The static functions work on arguments
 * alone, so they can be called without a component. The derived class changes the outcome by
 * overriding the decoration check and the success text, both virtual in the base.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/types/enums.h"

class InEditor_Manager;
class PrefabsDatabase;

// For developers: logs differences between the editor's palettes, its lists of all templates, and
// PrefabsDatabase. Each check returns the number of problems.
class InEditorTools : public engine::Component {
 public:
  // Values are written out from 0 to 16, so a type added in the middle needs a free number and
  // leaves the others as they are.
  NESTED_ENUM(CheckMessageType, Success = 0, MissingInCategories = 1, ExtraInCategories = 2,
              DuplicateIntraList = 3, DuplicateCrossCategory = 4, NullEntry = 5, NullList = 6,
              EmptyDb = 7, MissingInPrefabsDatabase = 8, PrefabNameMismatch = 9,
              DuplicateNameInPrefabsDatabase = 10, PrefabsDatabaseEmpty = 11,
              PrefabsDatabaseFallback = 12, DecorationListLengthMismatch = 13,
              DecorationIndexMismatch = 14, DecorationSaveIndexMismatch = 15, Summary = 16)
  using Template = engine::Ref<engine::SceneObject>;
  using Templates = std::vector<Template>;
  using Categories = std::vector<std::pair<std::string, const Templates*>>;  // null: not set

  static constexpr const char *LogTagObjects = "CheckAllObjectsDB",
                              *LogTagCreatures = "CheckCreaturesObjectsDB",
                              *LogTagDecorations = "CheckDecorationsObjectsDB";

  Templates allObjectsDB, allObjectsDB_Creatures, allObjectsDB_Decorations;
  engine::Ref<PrefabsDatabase> prefabsDatabase;  // empty: the game's

  void CheckAllObjectsDB();
  void CheckCreaturesObjectsDB();
  void CheckDecorationsObjectsDB();

  static std::string FormatLog(const std::string& logTag, CheckMessageType type,
                               const std::string& message);
  // Categories holds pointers to the palettes' lists, not copies, so those lists must outlive the
  // call.
  static int RunObjectsDbCheck(const std::string& logTag, const Templates& db,
                               const std::string& dbFieldName, const Categories& categoryLists);
  virtual int RunDecorationsPrefabsDatabaseCheck(const Templates& objectsDecorations);
  Templates CollectDecorationPrefabs(const Templates& objectsDecorations) const;
  static std::string GetObjectLabel(const Template& object);

 protected:
  engine::Ref<PrefabsDatabase> database(bool tells) const;
  virtual const char* successMessage() const;

 private:
  engine::Ref<InEditor_Manager> manager(const std::string& logTag) const;
};

// Also checks whether each decoration has the same position in palette and database. Replaced by
// tools/check/palettes.cpp.
class InEditorTools_Manager : public InEditorTools {
 public:
  int RunDecorationsPrefabsDatabaseCheck(const Templates& objectsDecorations) override;
  // Decorations come by pointer and may thus be null, while prefabs must be an existing list,
  // though it may be empty.
  static int RunDecorationsIndexAlignmentCheck(const Templates* decorations,
                                               const Templates& prefabs);

 protected:
  const char* successMessage() const override;
};
