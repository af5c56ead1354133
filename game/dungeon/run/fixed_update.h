#pragma once

// Called every physics step. Must add itself to the run controller's list, and remove itself.
class IFixedUpdate {
 public:
  virtual ~IFixedUpdate() = default;
  virtual void FixedUpdateFunction() = 0;
};
