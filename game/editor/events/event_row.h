#pragma once

#include <memory>

#include "engine/core/types/enums.h"
#include "engine/ui/widgets/tree_row.h"

struct QD_ScenarioTreeNode;

ENUM(QD_EventTreeNodeKind, Event = 0, Folder = 1)

// Attached to every row in the tree of events.
struct QD_EventTreeNodeTag {
  QD_EventTreeNodeKind nodeKind = QD_EventTreeNodeKind::Event;
  std::shared_ptr<QD_ScenarioTreeNode> node;  // the part of the map shown by the row
  engine::Colour labelColor{1, 1, 1, 1};
  bool hasValidationError = false;
};

// Events have coloured text, folders a coloured background. Disabled events are pale.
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
