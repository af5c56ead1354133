#pragma once

#include "tests/editor/author.h"
#include "tests/forms.h"

// An author who can also fill in the editor's forms.
class FormAuthor : public Author, protected Forms {
 protected:
  FormAuthor() : Forms(hands) {}
};
