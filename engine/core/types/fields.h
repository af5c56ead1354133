#pragma once

#include "engine/core/types/type.h"

namespace engine {

// Where references of a copied tree lead: from objects of the model to those of the copy.
class CopiedObjects {
 public:
  CopiedObjects();  // forgets the last copy
  void add(const Object& model, const Object& copy);
  Handle operator()(Handle h) const;  // others stay as they are
};

// Copies all saved fields: lists anew, references as they are.
void copyFields(const Type& type, void* to, const void* from,
                const CopiedObjects* copied = nullptr);

}  // namespace engine
