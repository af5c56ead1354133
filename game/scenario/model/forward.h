#pragma once

#include <memory>
#include <vector>

struct QD_ActionData;
struct QD_ActionNode;
struct QD_SwitchCaseBlock;

// Records keep their address when their list changes. Entries are null where the file has null.
// Copying a list shares its records; flow_copy.h makes real copies.
template <class Record>
using QD_List = std::vector<std::shared_ptr<Record>>;
