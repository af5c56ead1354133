#pragma once

#include "engine/core/types/type.h"

namespace engine {

// Maps the objects of a tree to those of its copy, for references within the tree. All instances
// share one table.
class CopiedObjects {
 public:
  CopiedObjects();  // empties the table
  void add(const Object& model, const Object& copy);
  Handle operator()(Handle h) const;  // other handles are returned unchanged
};

// Copies all saved fields, with the records that pointers own. `copied` maps the references.
void copyFields(const Type& type, void* to, const void* from,
                const CopiedObjects* copied = nullptr);

}  // namespace engine
