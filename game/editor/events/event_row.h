#pragma once

#include <memory>

#include "engine/core/types/enums.h"
#include "engine/ui/widgets/tree_row.h"

struct QD_ScenarioTreeNode;

ENUM(QD_EventTreeNodeKind, Event = 0, Folder = 1)

// On every row of the tree of events.
struct QD_EventTreeNodeTag {
  QD_EventTreeNodeKind nodeKind = QD_EventTreeNodeKind::Event;
  std::shared_ptr<QD_ScenarioTreeNode> node;  // what the row stands for in the map
  engine::Colour labelColor{1, 1, 1, 1};
  bool hasValidationError = false;
};

// Events have their colour as a text, folders as a ground. Events that are switched off are pale.
class InEditor_UI_ScenarioTreeViewComponent : public engine::TreeRow {
 public:
  static constexpr engine::Colour DisabledEventLabelBlend{0.55f, 0.55f, 0.55f, 1};
  static constexpr const char* disabledPrefix = "[OFF] ";

  void UpdateName() override;
  void GraphicsColoring(engine::Colour foregroundColor, engine::Colour backgroundColor,
                        float fadeDuration) override;
  static engine::Colour BlendFolderTintOntoRowBackground(engine::Colour listBackground,
                                                         engine::Colour folderTint);
};
