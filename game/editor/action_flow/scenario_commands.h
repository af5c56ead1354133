#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/editor/drawing/command.h"
#include "game/scenario/model/records.h"

class QuarrydeepMap;

// A step of the history that changes one trigger. Trigger and condition are known by their ids, for
// an undo replaces the records themselves.
class ScenarioCommand : public ICommand {
 public:
  using Map = std::shared_ptr<QuarrydeepMap>;
  using Changed = std::function<void()>;  // hears of the step each time it is taken, forth or back

  // Changes what all steps remember of an event; without an id, of every event. Due after something
  // was renamed: an undo would bring the old name back.
  using Change = std::function<void(QD_TriggerData&)>;
  static void changeHistory(const std::string& triggerId, const Change& change);

  // Whether the history would undo this step next. An editor that goes on may only extend it then.
  bool isLastStep() const;

 protected:
  ScenarioCommand(Map map, std::string triggerId, Changed onChanged);
  std::shared_ptr<QD_TriggerData> trigger() const;  // none: it is gone
  virtual void changeMemory(const Change& change) = 0;
  static QD_ConditionData changed(const QD_ConditionData& condition, const Change& change);
  void tell() const;
  template <class Step>
  std::weak_ptr<Step> handleOf(Step* step) const {
    return std::shared_ptr<Step>(lives_, step);
  }

 private:
  const Map _map;
  const std::string _triggerId;
  const Changed _onChanged;
  const std::shared_ptr<const bool> lives_ = std::make_shared<bool>(true);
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
  std::shared_ptr<const QD_ConditionData> _removedSnapshot;  // none: nothing was removed yet
};

// All that an editor changes in a condition while it is open. The change itself is made already.
class ScenarioCmd_UpdateCondition : public ScenarioCommand {
 public:
  ScenarioCmd_UpdateCondition(Map map, std::string triggerId, int index,
                              const QD_ConditionData& beforeSnapshot,
                              const QD_ConditionData& afterSnapshot, Changed onChanged);
  void Execute() override {}
  void Redo() override { apply(_afterSnapshot); }
  void Undo() override { apply(_beforeSnapshot); }

  void UpdateAfterSnapshot(const QD_ConditionData& latest);
  // For the editor; it expires when the history drops the step.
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

// Without an id it gets one, or the forced one in any case.
void CmdEnsureConditionId(QD_ConditionData& condition, const std::string& forcedId = {});
// By id; else the fallback, moved into the list. -1: the list is empty.
int FindConditionIndex(const QD_List<QD_ConditionData>& conditions, const std::string& id,
                       int fallbackIndex);

// --- The flow of a trigger, as QD_ActionFlowSerialization writes it ---

// Any edit of a flow, which has been made already.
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

// All that an editor changes in an action while it is open.
class ScenarioCmd_UpdateActionFlowSnapshot : public ScenarioCmd_ApplyActionFlowSnapshot {
 public:
  using ScenarioCmd_ApplyActionFlowSnapshot::ScenarioCmd_ApplyActionFlowSnapshot;
  void Execute() override {}

  void UpdateAfterSnapshot(std::string afterJson) { _afterJson = std::move(afterJson); }
  std::weak_ptr<ScenarioCmd_UpdateActionFlowSnapshot> handle() { return handleOf(this); }
};
