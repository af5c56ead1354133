#pragma once

#include "tests/editor/author.h"
#include "tests/forms.h"

// Fills in the forms of the editor, too.
class FormAuthor : public Author, protected Forms {
 protected:
  FormAuthor() : Forms(hands) {}
};
