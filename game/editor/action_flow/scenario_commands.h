#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/editor/drawing/command.h"
#include "game/scenario/model/records.h"

class QuarrydeepMap;

// A step in the history that changes one trigger. Triggers and conditions are found by id, because
// an undo replaces the records.
class ScenarioCommand : public ICommand {
 public:
  using Map = std::shared_ptr<QuarrydeepMap>;
  using Changed = std::function<void()>;  // called after undo, redo and, for most steps, execution

  // Changes what all steps have stored about an event, or about all events if the id is empty.
  // Needed after something was renamed: otherwise, an undo would restore the old name.
  using Change = std::function<void(QD_TriggerData&)>;
  static void changeHistory(const std::string& triggerId, const Change& change);

  // Whether an undo would undo this step next. Only then may an open editor extend it.
  bool isLastStep() const;

 protected:
  ScenarioCommand(Map map, std::string triggerId, Changed onChanged);
  std::shared_ptr<QD_TriggerData> trigger() const;  // null if it no longer exists
  virtual void changeMemory(const Change& change) = 0;
  static QD_ConditionData changed(const QD_ConditionData& condition, const Change& change);
  void tell() const;
  template <class Step>
  std::weak_ptr<Step> handleOf(Step* step) const {
    return std::shared_ptr<Step>(lifetime_, step);
  }

 private:
  const Map _map;
  const std::string _triggerId;
  const Changed _onChanged;
  const std::shared_ptr<const bool> lifetime_ = std::make_shared<bool>(true);
};

// --- Conditions of a trigger ---

class ScenarioCmd_AddCondition : public ScenarioCommand {
 public:
  ScenarioCmd_AddCondition(Map map, std::string triggerId, int insertIndex,
                           const QD_ConditionData& conditionTemplate, Changed onChanged);
  void Execute() override;
  void Redo() override { Execute(); }
  void Undo() override;

 private:
  void changeMemory(const Change& change) override {
    _conditionTemplate = changed(_conditionTemplate, change);
  }
  const int _insertIndex;
  QD_ConditionData _conditionTemplate;
};

class ScenarioCmd_DeleteCondition : public ScenarioCommand {
 public:
  ScenarioCmd_DeleteCondition(Map map, std::string triggerId, int index, Changed onChanged);
  void Execute() override;
  void Redo() override { Execute(); }
  void Undo() override;

 private:
  void changeMemory(const Change& change) override;
  int _index;
  std::shared_ptr<const QD_ConditionData> _removedSnapshot;  // null until something was removed
};

// All changes to a condition while its editor is open. Already applied when the step is created.
class ScenarioCmd_UpdateCondition : public ScenarioCommand {
 public:
  ScenarioCmd_UpdateCondition(Map map, std::string triggerId, int index,
                              const QD_ConditionData& beforeSnapshot,
                              const QD_ConditionData& afterSnapshot, Changed onChanged);
  void Execute() override {}
  void Redo() override { apply(_afterSnapshot); }
  void Undo() override { apply(_beforeSnapshot); }

  void UpdateAfterSnapshot(const QD_ConditionData& latest);
  // For the editor. Expires when the history removes the step.
  std::weak_ptr<ScenarioCmd_UpdateCondition> handle() { return handleOf(this); }

 private:
  void apply(const QD_ConditionData& snapshot) const;
  void changeMemory(const Change& change) override {
    for (auto* snapshot : {&_beforeSnapshot, &_afterSnapshot})
      *snapshot = changed(*snapshot, change);
  }

  const int _index;
  QD_ConditionData _beforeSnapshot, _afterSnapshot;
};

// Adds an id if there is none, or always sets `forcedId` if given.
void CmdEnsureConditionId(QD_ConditionData& condition, const std::string& forcedId = {});
// Searches by id. If not found, returns the fallback, limited to the list; -1 if that is empty.
int FindConditionIndex(const QD_List<QD_ConditionData>& conditions, const std::string& id,
                       int fallbackIndex);

// --- Flow of a trigger, in the format of QD_ActionFlowSerialization ---

// Any edit of a flow. Already applied when the step is created.
class ScenarioCmd_ApplyActionFlowSnapshot : public ScenarioCommand {
 public:
  ScenarioCmd_ApplyActionFlowSnapshot(Map map, std::string triggerId, std::string beforeJson,
                                      std::string afterJson, Changed onChanged);
  void Execute() override { tell(); }
  void Redo() override { apply(_afterJson); }
  void Undo() override { apply(_beforeJson); }

 protected:
  void apply(const std::string& json) const;
  void changeMemory(const Change& change) override;

  std::string _beforeJson, _afterJson;
};

// All changes made to an action while its editor is open.
class ScenarioCmd_UpdateActionFlowSnapshot : public ScenarioCmd_ApplyActionFlowSnapshot {
 public:
  using ScenarioCmd_ApplyActionFlowSnapshot::ScenarioCmd_ApplyActionFlowSnapshot;
  void Execute() override {}

  void UpdateAfterSnapshot(std::string afterJson) { _afterJson = std::move(afterJson); }
  std::weak_ptr<ScenarioCmd_UpdateActionFlowSnapshot> handle() { return handleOf(this); }
};
