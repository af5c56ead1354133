#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/editor/actions/binding.h"

class InEditor_UI_DynamicEditorFormWindow;
class InEditor_UI_ScenarioWindow;
class QuarrydeepMap;

// The owners of variables: the map for global ones, a trigger for local ones. All may be missing.
struct VariableOwners {
  std::shared_ptr<QuarrydeepMap> map;
  std::shared_ptr<QD_TriggerData> localTrigger;
  engine::Ref<InEditor_UI_ScenarioWindow> scenarioWindow;

  static VariableOwners current();
  QD_ScenarioData* scenario() const;
};

// Adds rows to a window that link a row of a spawn list to a variable. The author's choices are
// references to members of the window. They are only applied to the row with the button.
template <class Row>
struct VariableLink {
  using Ids = std::vector<std::string>;
  using Save = std::function<void(const std::string& id, bool isNew, const Ids& known)>;

  enum Target : int { Existing, New };

  std::shared_ptr<Row> row;
  VariableOwners owners;
  int& target;
  std::string& id;
  QD_VariableScopes& scope;
  std::function<void()> refresh;  // rebuilds the window's rows

  void addRows(InEditor_UI_DynamicEditorFormWindow& window, const Save& pressed) const;
  void save(const std::string& variableId, bool isNew, const Ids& known) const;

 private:
  void addVariable(InEditor_UI_DynamicEditorFormWindow& window, const Ids& known) const;
  void addButtons(InEditor_UI_DynamicEditorFormWindow& window, const Ids& known,
                  const Save& pressed) const;
  void changed(const std::string& linked) const;
};
