/*
 * Keeps the descriptions of classes and answers questions about their names, members and
 * inheritance. registerType enters each description in one registry, by number, type_info and
 * name, and the find functions read it. Inheritance is not part of a description: it is read from
 * the type_info structures of the Itanium C++ ABI, so classes without a description can be walked
 * through too. Field lists and the results of inheritance tests by name or KindTest are kept after
 * their first use.
 */
#include "engine/core/types/type.h"

#include <cxxabi.h>

#include <map>
#include <typeindex>
#include <unordered_map>

namespace engine {

namespace {

struct Registry {
  std::vector<const Type*> types;
  std::unordered_map<std::type_index, const Type*> byInfo;
  std::unordered_map<std::string_view, const Type*> byName;
};

// Created at the first call, because descriptions register themselves while static objects are
// initialised, in an order that is not fixed across source files.
Registry& registry() {
  static Registry r;
  return r;
}

// "engine::Sprite" gives "Sprite"; a name without "::" is returned whole.
std::string_view withoutNamespace(std::string_view name) {
  std::size_t colon = name.rfind("::");
  return colon == name.npos ? name : name.substr(colon + 2);
}

// Returns the first base class. Further ones are interfaces.
const std::type_info* firstBase(const std::type_info* info) {
  if (auto* one = dynamic_cast<const abi::__si_class_type_info*>(info)) return one->__base_type;
  if (auto* many = dynamic_cast<const abi::__vmi_class_type_info*>(info))
    return many->__base_count ? many->__base_info[0].__base_type : nullptr;
  // A class without bases has neither of these two kinds of type_info.
  return nullptr;
}

std::string readable(const std::type_info* info) {
  int status = 0;
  char* text = abi::__cxa_demangle(info->name(), nullptr, nullptr, &status);
  std::string name = text ? text : info->name();
  // The demangled text is allocated with malloc and belongs to the caller. If demangling failed it
  // is null, which free accepts.
  std::free(text);
  return name;
}

// Namespaces are ignored on both sides, so classes of the same name in different namespaces count
// as equal.
bool anyBaseNamed(const std::type_info* info, std::string_view name) {
  if (withoutNamespace(readable(info)) == withoutNamespace(name)) return true;
  if (auto* one = dynamic_cast<const abi::__si_class_type_info*>(info))
    return anyBaseNamed(one->__base_type, name);
  if (auto* many = dynamic_cast<const abi::__vmi_class_type_info*>(info))
    for (unsigned i = 0; i < many->__base_count; ++i)
      if (anyBaseNamed(many->__base_info[i].__base_type, name)) return true;
  return false;
}

}  // namespace

void registerType(const Type* type) {
  Registry& r = registry();
  // Must precede push_back: the size before it is the index that the type is about to get.
  type->number = int(r.types.size());
  r.types.push_back(type);
  r.byInfo[*type->info] = type;
  // The keys are views, so the text of the name must live as long as the registry. If two classes
  // share a short name, the one registered last is found by it.
  r.byName[type->name] = type;
  r.byName[withoutNamespace(type->name)] = type;
}

const Type* Type::find(std::string_view name) {
  const auto& all = registry().byName;
  auto found = all.find(name);
  // Classes described inside a namespace are registered without it.
  if (found == all.end()) found = all.find(withoutNamespace(name));
  return found == all.end() ? nullptr : found->second;
}

const Type* Type::find(const std::type_info& info) {
  auto found = registry().byInfo.find(info);
  return found == registry().byInfo.end() ? nullptr : found->second;
}

Object* Type::makeObject() const {
  // make() converts to Object* before void*, so this cast gives back the same pointer. That does
  // not hold for records, and an abstract class has no make().
  auto* object = static_cast<Object*>(make());
  object->type_ = this;
  return object;
}

bool derivesFrom(const std::type_info& info, const std::type_info& base) {
  if (info == base) return true;
  if (auto* one = dynamic_cast<const abi::__si_class_type_info*>(&info))
    return derivesFrom(*one->__base_type, base);
  if (auto* many = dynamic_cast<const abi::__vmi_class_type_info*>(&info))
    for (unsigned i = 0; i < many->__base_count; ++i)
      if (derivesFrom(*many->__base_info[i].__base_type, base)) return true;
  return false;
}

bool life::isOf(const Object& object, KindTest& test) {
  enum : std::uint8_t { Unknown, Yes, No };
  if (!object.type_) return derivesFrom(typeid(object), test.kind);
  if (!test.answers) {
    test.size = int(Type::all().size());
    // The parentheses set all answers to 0, which is Unknown.
    test.answers = new std::uint8_t[std::size_t(test.size)]();
  }
  // The table keeps its first size. If it was made with 40 types, a type registered later has
  // number 40 or more and is tested anew each time.
  if (object.type_->number >= test.size) return derivesFrom(typeid(object), test.kind);
  std::uint8_t& answer = test.answers[object.type_->number];
  if (answer == Unknown) answer = derivesFrom(*object.type_->info, test.kind) ? Yes : No;
  return answer == Yes;
}

const std::vector<const Type*>& Type::all() { return registry().types; }

const Type* Type::base() const {
  // Skips bases without a description: if C derives from B and B from A, and only A and C are
  // described, the base of C is A.
  for (const std::type_info* b = firstBase(info); b; b = firstBase(b))
    if (const Type* type = find(*b)) return type;
  return nullptr;
}

bool derivesFrom(const std::type_info& info, std::string_view className) {
  static std::unordered_map<const std::type_info*, std::map<std::string, bool, std::less<>>> known;
  auto& answers = known[&info];
  auto answer = answers.find(className);
  // The map's std::less<> lets find() take the view directly; a string is only built for a new
  // answer.
  if (answer == answers.end())
    answer = answers.emplace(std::string(className), anyBaseNamed(&info, className)).first;
  return answer->second;
}

bool Type::derivesFrom(std::string_view className) const {
  return engine::derivesFrom(*info, className);
}

const Field* Type::field(std::string_view wanted) const {
  const std::vector<const Field*>& all = allFields();
  // Searches from the end, so a field of the class itself hides one of the same name in a base.
  for (auto f = all.rbegin(); f != all.rend(); ++f)
    if ((*f)->name == wanted) return *f;
  return nullptr;
}

const Operation* Type::operation(std::string_view wanted) const {
  // Begins with the class itself, so its operations hide those of its bases.
  for (const Type* t = this; t; t = t->base())
    for (const Operation& o : t->operations)
      if (o.name == wanted) return &o;
  return nullptr;
}

const std::vector<const Field*>& Type::allFields() const {
  if (!knownFields) {
    auto* all = new std::vector<const Field*>;
    if (const Type* b = base()) *all = b->allFields();
    // These pointers lead into the vector `fields`, which must not change from now on. A base must
    // also be registered before this first call, or its fields stay missing.
    for (const Field& f : fields) all->push_back(&f);
    knownFields = all;
  }
  return *knownFields;
}

// "delay, spikes_, Strike" gives "delay", "spikes" and "Strike". The order matters, because
// describe() pairs each name with the member pointer at the same position. The results are views
// into the list, which must outlive them.
std::vector<std::string_view> detail::splitNames(std::string_view list) {
  std::vector<std::string_view> names;
  while (!list.empty()) {
    std::size_t comma = std::min(list.find(','), list.size());
    std::string_view name = list.substr(0, comma);
    while (!name.empty() && name.front() == ' ') name.remove_prefix(1);
    while (!name.empty() && name.back() == ' ') name.remove_suffix(1);
    // Private members, and fields that would be C++ keywords, have a trailing underscore.
    if (name.size() > 1 && name.back() == '_') name.remove_suffix(1);
    if (!name.empty()) names.push_back(name);
    list.remove_prefix(std::min(comma + 1, list.size()));
  }
  return names;
}

}  // namespace engine
