#pragma once

#include "engine/core/types/type.h"
#include "engine/storage/json_reader.h"

namespace engine::json {

// Reads values by their descriptions. Which forms it accepts, and what happens to values that do
// not fit, depends on who wrote the text.
class ValueReader {
 public:
  enum class Form : int {
    Save,     // by this game: what does not fit is skipped
    Map,      // by players' tools: what does not fit makes the whole text unreadable
    Content,  // by hand: names for enums and references, short forms; mistakes are reported
  };
  explicit ValueReader(Reader& in, Form form)
      : in(in), form(form), recordBytesLeft_((16u << 20) + 4 * in.source().size()) {}
  virtual ~ValueReader() = default;

  void value(const ValueType& type, void* at);
  // The members of an object; those that are missing keep their values.
  void fields(const Type& type, void* owner);

 protected:
  Reader& in;
  const Form form;
  std::string_view field;  // the one that is being read

  // Content only.
  virtual void complain(std::size_t, const std::string&) {}
  virtual void knownMember(const Type&, const Field&) {}
  virtual void unknownMember(const Type& type, std::string_view name);
  virtual void reference(const ValueType& type, Ref<Object>& value, std::string_view path,
                         std::size_t where);
  virtual void leftNone(const void* /*reference*/) {}
  virtual void term(std::string_view /*term*/, std::size_t /*where*/) {}
  virtual void event(std::vector<WiredCall>& calls);

  // The value does not fit: reports it and skips it.
  void misfit(const std::string& expected);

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

  // Of a map's text, where a large record can hide behind each "{}". Whole records are no larger
  // than their text.
  std::size_t recordBytesLeft_;
};

// "#RRGGBB" or "#RRGGBBAA".
bool parseColour(std::string_view text, Colour& value);

}  // namespace engine::json
