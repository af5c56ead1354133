#pragma once

#include "engine/core/types/type.h"
#include "engine/storage/json_reader.h"

namespace engine::json {

// Reads values according to their descriptions. The form determines which notations are accepted
// and what happens to values that do not fit.
class ValueReader {
 public:
  enum class Form : int {
    Save,     // written by this game: values that do not fit are skipped
    Map,      // by players' tools: a value that does not fit is an error
    Content,  // by hand: names for enums and references, short notations; mistakes are reported
  };
  explicit ValueReader(Reader& in, Form form)
      : in(in), form(form), recordBytesLeft_((16u << 20) + 4 * in.source().size()) {}
  virtual ~ValueReader() = default;

  void value(const ValueType& type, void* at);
  // Reads the members of an object. Missing ones keep their values.
  void fields(const Type& type, void* owner);

 protected:
  Reader& in;
  const Form form;
  std::string_view field;  // currently being read

  // For content only
  virtual void complain(std::size_t, const std::string&) {}
  virtual void knownMember(const Type&, const Field&) {}
  virtual void unknownMember(const Type& type, std::string_view name);
  virtual void reference(const ValueType& type, Ref<Object>& value, std::string_view path,
                         std::size_t where);
  virtual void explicitNull(const void* /*reference*/) {}
  virtual void checkTerm(std::string_view /*term*/, std::size_t /*where*/) {}
  virtual void event(std::vector<WiredCall>& calls);

  // Reports that the value does not fit, and skips it.
  void reportMisfit(const std::string& expected);

 private:
  template <class T>
  void whole(void* at);
  template <class T>
  void decimal(T& value, bool mayBeInfinite);
  void enumerated(const ValueType& type, int& value);
  void numbers(void* at, std::string_view names);
  void colour(Colour& value);
  void colourObject(Colour& value);
  void mask(LayerMask& value);
  void curve(Curve& value);
  void argument(Argument& value);
  void list(const ValueType& type, void* at);
  void dictionary(const Type& type, void* owner);
  void key(const ValueType& type, void* at, std::string_view name, std::size_t where);
  void record(const ValueType& type, void* at);

  // Limits the memory that a map can use, since every "{}" in its text may create a large record.
  std::size_t recordBytesLeft_;
};

// Reads "#RRGGBB" or "#RRGGBBAA".
bool parseColour(std::string_view text, Colour& value);

}  // namespace engine::json
