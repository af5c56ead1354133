#pragma once

#include <memory>
#include <vector>

struct QD_ActionData;
struct QD_ActionNode;
struct QD_SwitchCaseBlock;

// Records of a scenario keep their address while their list changes. An entry is none where the
// file had null. Copying a list shares its records; flow_copy.h makes real copies.
template <class Record>
using QD_List = std::vector<std::shared_ptr<Record>>;
