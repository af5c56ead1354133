#pragma once

#include <string>

// One step of the editor's history, which the history owns.
class ICommand {
 public:
  virtual ~ICommand() = default;

  // Whether its effect is there, for steps that track it.
  bool isDone() const { return _isDone; }
  void isDone(bool done) { _isDone = done; }

  // Applies the step for the first time. A step that stays open, such as a stroke, is executed
  // again for each addition, as long as it is the last one.
  virtual void Execute() = 0;
  virtual void Redo() = 0;
  virtual void Undo() = 0;
  virtual void OnRemove() {}  // it leaves the history for good

  // What the list of steps says of it.
  virtual std::string label() const;

 private:
  bool _isDone = false;
};

// The row of a step in the list of steps, with the time at which the row is made. Position -1 is
// the map before the first step.
std::string historyLabel(int position, const ICommand* step);
