#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// Leads the camp between two runs.
class BaseManager : public engine::Component {
 public:
  static inline engine::Ref<BaseManager> Instance;

  void UpdateMoneyText() { UNBUILT(); }
  void ComunityConfirm(int index) { UNBUILT(); }
};
