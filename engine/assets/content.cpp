/*
 * Turns JSON text into live objects. buildObject and buildAsset walk a text, create scene objects,
 * components and nodes at once, and record a Job for each thing whose fields are still unread.
 * finishAll later takes the waiting builds in turn, runs each job through FieldReader, and then
 * lets bindByName fill references that are still empty. The passes share a Build: its roots, its
 * jobs with those of a base before those of the text built on it, and the references that must
 * stay null. Jobs keep a source and a position instead of parsed values, so a Source must outlive
 * them.
 */
#include "engine/assets/content.h"

#include <deque>
#include <unordered_map>

#include "engine/assets/node_graph.h"
#include "engine/assets/tree_loader.h"
#include "engine/physics/layers.h"
#include "engine/storage/texts.h"
#include "engine/ui/rect_reader.h"

namespace engine::content {

bool checksTerms = false;
std::set<const Field*> unread;

using json::Reader;
using json::Token;

namespace {

// Without a slash, rfind gives npos, and npos + 1 wraps to 0, so the whole path is returned.
std::string_view lastSegment(std::string_view path) { return path.substr(path.rfind('/') + 1); }

// Lets a field "_title" and an object "title" match in bindByName, which strips both sides. Only
// one underscore is removed.
std::string_view withoutUnderscore(std::string_view name) {
  return name.starts_with('_') ? name.substr(1) : name;
}

// Searches breadth-first, so that the nearest object is found first.
template <class Test>
SceneObject* nearest(std::deque<SceneObject*> from, Test test) {
  // Children join at the back of the queue, so one level is tested completely before the next. The
  // test may also just collect: bindByName returns false from it to visit everything below.
  while (!from.empty()) {
    SceneObject* o = from.front();
    from.pop_front();
    if (test(*o)) return o;
    for (SceneObject* child : o->children()) from.push_back(child);
  }
  return nullptr;
}

// Either the object itself, for the two general classes, or its first component whose real class
// derives from the wanted one. Null if it has none.
Object* asInstanceOf(SceneObject& object, std::string_view className) {
  if (className == "engine::SceneObject" || className == "engine::Object") return &object;
  for (Component* c : object.components())
    if (derivesFrom(typeid(*c), className)) return c;
  return nullptr;
}

// A value is remembered by its position, so that members can be read in another order than the
// text has them, or several times, by seeking.
struct Member {
  std::string name;
  std::size_t at;
};

// Passes over the object once without reading its values. The names are copied, and the list is
// complete before the caller seeks elsewhere with the same reader.
std::vector<Member> membersOf(Reader& in) {
  std::vector<Member> members;
  std::string_view name;
  in.beginObject();
  while (in.member(name)) {
    members.push_back({std::string(name), in.position()});
    in.skip();
  }
  return members;
}

// Reads plain values of an object's own description.
class PlainReader : public json::ValueReader {
 public:
  PlainReader(Reader& in, const Source& source) : ValueReader(in, Form::Content), source_(source) {}

  // Seeks by itself, so calls may come in any order. The field name is set before reading because
  // complain() puts it into its message.
  template <class V>
  void read(const Member& member, V& value) {
    in.seek(member.at);
    field = member.name;
    this->value(valueType<V>(), &value);
  }

 protected:
  void complain(std::size_t at, const std::string& message) override {
    report(source_, at, field, message);
  }

 private:
  const Source& source_;
};

// Reads the fields of one job in the second pass. The base class walks the members and calls these
// overrides where a value depends on its surroundings: references, terms, wired calls and members
// that are not fields.
class FieldReader : public json::ValueReader {
 public:
  FieldReader(Reader& in, const Job& job, Build& build)
      : ValueReader(in, Form::Content), job_(job), build_(build) {}

 protected:
  void complain(std::size_t at, const std::string& message) override {
    report(*job_.source, at, std::string(job_.type->name) + "." + std::string(field), message);
  }

  void knownMember(const Type& type, const Field& known) override {
    if (unread.contains(&known))
      reportMember(type, known.name, "its declaration says \"not read\"");
  }

  void unknownMember(const Type& type, std::string_view name) override {
    // These members were already used by the first pass. Comparing with the job's own type limits
    // the exception to the outermost object: an "is" inside a nested value is still reported.
    if (&type == job_.type && (name == "is" || name == "enabled" || name == "base")) return;
    // The first pass has turned the entries of "nodes" into jobs of their own. In an asset that is
    // no graph, the member is reported like any other unknown one.
    if (&type == job_.type && name == "nodes" && dynamic_cast<NodeGraph*>(job_.target)) return;
    if (&type == job_.type && name == "name" && dynamic_cast<Node*>(job_.target)) return;
    reportMember(type, name, "there is no such field");
  }

  // Remembers the address of the reference itself, the same address that bindByName gets from the
  // field, so that a null in a file is not filled by name afterwards.
  void explicitNull(const void* reference) override { build_.none.insert(reference); }

  void reference(const ValueType& type, Ref<Object>& value, std::string_view path,
                 std::size_t where) override {
    value = find(type.className, path, where);
    // An empty path or one that leads nowhere counts as null too. Otherwise bindByName could put
    // some object of the same name there after the error was reported.
    if (!value) build_.none.insert(&value);
  }

  void checkTerm(std::string_view term, std::size_t where) override {
    if (checksTerms && !term.empty() && !texts::isKnown(term))
      complain(where, "the term \"" + std::string(term) + "\" has no text");
  }

  // [{"target": "#door", "call": "Open", "argument": 2}]. Without a target: the object itself.
  void event(std::vector<WiredCall>& calls) override {
    // A list replaces the one that was read from the base, instead of adding to it.
    calls.clear();
    if (in.peek() != Token::List) return reportMisfit("a list of calls");
    in.beginList();
    while (in.element()) {
      if (in.peek() != Token::Object) {
        reportMisfit("a call");
        continue;
      }
      WiredCall& call = calls.emplace_back();
      // The default target is the scene object, not the component, so a call may be answered by
      // any component beside it. For an asset the target stays empty unless the file names one.
      if (auto* component = dynamic_cast<Component*>(job_.target))
        call.target = Ref<Object>(&component->object());
      std::string_view name;
      in.beginObject();
      while (in.member(name)) {
        if (name == "target")
          value(valueType<Ref<Object>>(), &call.target);
        else if (name == "call")
          value(valueType<std::string>(), &call.operation);
        else if (name == "argument")
          value(valueType<Argument>(), &call.argument);
        else
          reportMisfit("target, call or argument");
      }
      // Checked only after the whole entry is read, since "call" may stand before "target".
      checkOperation(call);
    }
  }

 private:
  void reportMember(const Type& type, std::string_view name, const char* message) {
    report(*job_.source, in.position(), std::string(type.name) + "." + std::string(name), message);
  }

  // Decides by the form of the path. "Mobs/Rat" is a resource, "Skills/Tree#first" a node in
  // another file, and "#first" a node of this graph if an asset is being built. In a template or
  // scene, "#door" is a scene object, looked up from the job's scope.
  Ref<Object> find(std::string_view className, std::string_view path, std::size_t where) {
    // An empty path is a valid way to say "nothing", so there is no message.
    if (path.empty()) return {};
    if (path[0] != '#' || build_.asset) {
      Ref<Object> found = path.find('#') == path.npos ? resources::findObject(path, className)
                                                      : findNode(className, path);
      if (!found)
        complain(where, "there is no " + std::string(className) + " \"" + std::string(path) + "\"");
      return found;
    }
    SceneObject* object = named(path.substr(1));
    if (!object) {
      complain(where, "there is no object \"" + std::string(path) + "\" here");
      return {};
    }
    // A reference to a component is written as the path of its object; the class of the field
    // picks the component.
    Object* found = asInstanceOf(*object, className);
    if (!found) complain(where, "\"" + std::string(path) + "\" has no " + std::string(className));
    return Ref<Object>(found);
  }

  Ref<Object> findNode(std::string_view className, std::string_view path) {
    // For "Skills/Tree#first" the mark is at 11: the graph is "Skills/Tree" and the node "first".
    // With the mark at 0, the graph is the asset being built, or null if that is no graph.
    const std::size_t mark = path.find('#');
    const Ref<NodeGraph> graph = mark == 0 ? Ref<NodeGraph>(dynamic_cast<NodeGraph*>(build_.asset))
                                           : resources::find<NodeGraph>(path.substr(0, mark));
    const Ref<Node> node = graph ? graph->node(path.substr(mark + 1)) : Ref<Node>();
    // A node of the wrong class is treated like one that does not exist, so find() reports both in
    // the same way.
    return node && node->type().derivesFrom(className) ? node : Ref<Node>();
  }

  // Finds "door" or "house/door". An empty path is the outermost object.
  SceneObject* named(std::string_view path) {
    // The scope itself is tested first and can match by its own name. Without a scope, the search
    // starts at all roots of the file at once, so a root near the end can win over a nested object
    // in the first.
    std::deque<SceneObject*> from;
    if (job_.scope)
      from = {job_.scope};
    else
      from.assign(build_.roots.begin(), build_.roots.end());
    // "#" alone therefore means the root of the template. A scene has no scope, so there it finds
    // nothing and is reported.
    if (path.empty()) return job_.scope;
    SceneObject* found = nullptr;
    while (!path.empty()) {
      std::string_view name = path.substr(0, path.find('/'));
      // Removes the name and its slash. "house/door" loses 6 characters and leaves "door"; the
      // last name has no slash, so the 5 are capped at 4 and the path is empty.
      path.remove_prefix(std::min(name.size() + 1, path.size()));
      // The nearest match is final: if that house has no door, no other house is tried.
      found = nearest(std::move(from), [&](SceneObject& o) { return o.name == name; });
      if (!found) return nullptr;
      // The next name may be at any depth below the object just found, not only among its direct
      // children.
      from.assign(found->children().begin(), found->children().end());
    }
    return found;
  }

  // A scene object passes if at least one of its components has the operation; a component or an
  // asset must have it itself. Without a target there is nothing to check against.
  void checkOperation(const WiredCall& call) {
    Object* target = call.target.get();
    if (!target) return;
    bool known = false;
    if (auto* object = dynamic_cast<SceneObject*>(target)) {
      for (Component* c : object->components()) known |= !!c->type().operation(call.operation);
    } else {
      known = target->type().operation(call.operation);
    }
    if (!known) complain(in.position(), "nobody there can \"" + call.operation + "\"");
  }

  const Job& job_;
  Build& build_;
};

// A number is taken as the layer itself, a text is looked up by name. An unknown name is reported
// and gives layer 0, so that the object still has a valid one.
int layerOf(const Source& source, Reader& in, const Member& member) {
  in.seek(member.at);
  if (in.peek() == Token::Number) return int(json::toWhole(in.number()));
  std::string name = in.peek() == Token::Text ? std::string(in.text()) : "";
  int layer = layers::number(name);
  if (layer < 0) report(source, member.at, "layer", "there is no layer \"" + name + "\"");
  return std::max(layer, 0);
}

}  // namespace

// The n-th entry of a class changes the n-th component of that class in the base, if there is one.
static void buildComponents(SceneObject& object, const Source& source, Reader& in, std::size_t at,
                            SceneObject* scope, Build& build) {
  in.seek(at);
  if (in.peek() != Token::List) return report(source, at, "components", "expected a list");
  // A copy from before anything is added. Each match is taken out by setting it to null, so the
  // next entry of that class gets the next component. With two Labels in the base and three
  // entries, the first two change those, and the third adds one.
  std::vector<Component*> given(object.components().begin(), object.components().end());
  in.beginList();
  while (in.element()) {
    std::size_t where = in.position();
    std::string className;
    std::string_view name;
    std::optional<bool> enabled;
    if (in.peek() != Token::Object) {
      report(source, where, "components", "expected an object");
      in.skip();
      continue;
    }
    // Only class and state are needed now, and they may stand anywhere in the entry. The other
    // members wait for the second pass, when all objects they may refer to exist.
    in.beginObject();
    while (in.member(name)) {
      if (name == "is" && in.peek() == Token::Text) {
        className = in.text();
      } else if (name == "enabled" && in.peek() == Token::Bool) {
        enabled = in.boolean();
      } else {
        in.skip();
      }
    }
    const Type* type = Type::find(className);
    if (!type || type->kind != Type::Kind::Component || !type->make) {
      report(source, where, "is",
             className.empty() ? "a component needs its class"
                               : "there is no component \"" + className + "\"");
      continue;
    }
    // The class must be exactly the same. A component of a derived class is left alone, and a new
    // one is added beside it.
    auto match = std::find_if(given.begin(), given.end(),
                              [&](Component* c) { return c && typeid(*c) == *type->info; });
    Component* component =
        match != given.end() ? std::exchange(*match, nullptr) : &TreeBuilder::add(object, *type);
    // Without "enabled" in the entry, the component keeps the state that the base gave it.
    if (enabled) TreeBuilder::enable(*component, *enabled);
    // The job points to the start of the entry, which the second pass walks again from there.
    build.jobs.push_back({component, type, &source, where, scope});
  }
}

// An entry changes the child with that name in the base. If there is none, it adds a child.
static void buildChildren(SceneObject& object, const Source& source, Reader& in, std::size_t at,
                          SceneObject* scope, Build& build) {
  in.seek(at);
  if (in.peek() != Token::List) return report(source, at, "children", "expected a list");
  // As with components, each child of the base can be claimed once. A second entry "door" adds
  // another door, unless the base has two.
  std::vector<SceneObject*> given(object.children().begin(), object.children().end());
  in.beginList();
  while (in.element()) {
    std::size_t where = in.position();
    if (in.peek() != Token::Object) {
      report(source, where, "children", "expected an object");
      in.skip();
      continue;
    }
    // The name is looked up ahead, because it decides which object the members are applied to.
    std::string childName;
    std::string_view name;
    in.beginObject();
    while (in.member(name))
      if (name == "name" && in.peek() == Token::Text)
        childName = in.text();
      else
        in.skip();
    auto match = std::find_if(given.begin(), given.end(),
                              [&](SceneObject* o) { return o && o->name == childName; });
    // An entry without a name always adds a child, even if the base has a child without one.
    SceneObject* child = match != given.end() && !childName.empty() ? std::exchange(*match, nullptr)
                                                                    : TreeBuilder::make(&object);
    // The scope is passed on unchanged, so "#name" inside a child still searches the whole
    // template or scene.
    buildObject(*child, source, where, scope, build);
  }
}

// Members of an object begin with a lower-case letter, short forms of components with a capital. A
// class written with its namespace, such as "engine::Label", must therefore stand in "components".
static bool isComponentName(std::string_view member) {
  return !member.empty() && member[0] >= 'A' && member[0] <= 'Z';
}

// "Label": {…} is short for an entry of "components", and changes the object's first Label.
static void buildNamedComponent(SceneObject& object, const Source& source, Reader& in,
                                const Member& member, SceneObject* scope, Build& build) {
  const Type* type = Type::find(member.name);
  if (!type || type->kind != Type::Kind::Component || !type->make)
    return report(source, member.at, member.name, "there is no such component");
  in.seek(member.at);
  if (in.peek() != Token::Object)
    return report(source, member.at, member.name, "expected an object");
  // Nothing is claimed here, unlike in buildComponents: the first component of the class is used
  // each time. If there is none, one is added.
  std::span<Component* const> all = object.components();
  auto match =
      std::find_if(all.begin(), all.end(), [&](Component* c) { return typeid(*c) == *type->info; });
  Component* component = match != all.end() ? *match : &TreeBuilder::add(object, *type);
  // The list is finished before the loop starts, so seeking inside it does not disturb the walk.
  for (const Member& m : membersOf(in)) {
    in.seek(m.at);
    if (m.name == "enabled" && in.peek() == Token::Bool)
      TreeBuilder::enable(*component, in.boolean());
  }
  build.jobs.push_back({component, type, &source, member.at, scope});
}

// Read at once instead of through a job, since a rect holds no references that need the second
// pass. The component is added if the base has none.
static void buildRect(SceneObject& object, const Source& source, Reader& in, const Member& member) {
  RectTransform* rect = object.get<RectTransform>().get();
  if (!rect)
    rect = static_cast<RectTransform*>(
        &TreeBuilder::add(object, *Type::find("engine::RectTransform")));
  in.seek(member.at);
  readRect(*rect, in, [&](const std::string& m) { report(source, member.at, "rect", m); });
}

// A single number scales both axes: 2 gives (2, 2). Otherwise the pair is read over the current
// scale.
static void buildScale(SceneObject& object, PlainReader& plain, Reader& in, const Member& m) {
  Vec2 scale = object.localScale();
  in.seek(m.at);
  if (in.peek() == Token::Number)
    scale.x = scale.y = json::toFloat(in.number());
  else
    plain.read(m, scale);
  TreeBuilder::place(object, object.localPosition(), object.localAngle(), scale);
}

// Applies one member on top of what the base has set. TreeBuilder::place takes position, angle and
// scale together, so each of the three branches passes the current values of the other two. A file
// that only gives "angle" keeps the place and scale of its base.
static void buildMember(SceneObject& object, const Source& source, Reader& in, const Member& m,
                        SceneObject* scope, Build& build) {
  PlainReader plain(in, source);
  if (m.name == "name") {
    plain.read(m, object.name);
  } else if (m.name == "tag") {
    plain.read(m, object.tag);
  } else if (m.name == "layer") {
    object.layer = layerOf(source, in, m);
  } else if (m.name == "components") {
    buildComponents(object, source, in, m.at, scope, build);
  } else if (m.name == "children") {
    buildChildren(object, source, in, m.at, scope, build);
  } else if (m.name == "place") {
    Vec3 place = object.localPosition();
    plain.read(m, place);
    TreeBuilder::place(object, place, object.localAngle(), object.localScale());
  } else if (m.name == "angle") {
    float angle = object.localAngle();
    plain.read(m, angle);
    TreeBuilder::place(object, object.localPosition(), angle, object.localScale());
  } else if (m.name == "scale") {
    buildScale(object, plain, in, m);
  } else if (m.name == "active") {
    bool active = true;
    plain.read(m, active);
    TreeBuilder::activate(object, active);
  } else if (m.name == "rect") {
    buildRect(object, source, in, m);
  } else if (isComponentName(m.name)) {
    buildNamedComponent(object, source, in, m, scope, build);
  } else {
    report(source, m.at, m.name, "an object has no such member");
  }
}

// "title/Label": {…} changes an object further below, from the base or from "children".
static void buildMemberBelow(SceneObject& object, const Source& source, Reader& in, const Member& m,
                             SceneObject* scope, Build& build) {
  // "title/Label" gives the path "title" and the member "Label". The path is first followed from
  // the object itself; if that fails, the whole path is compared with the names of all objects
  // below, nearest first.
  std::string path = m.name.substr(0, m.name.rfind('/'));
  SceneObject* owner = object.child(path).get();
  if (!owner)
    owner = nearest({object.children().begin(), object.children().end()},
                    [&](SceneObject& o) { return o.name == path; });
  if (!owner) return report(source, m.at, m.name, "there is no such object below");
  buildMember(*owner, source, in, {std::string(lastSegment(m.name)), m.at}, scope, build);
}

// Applies a JSON object in three steps, whatever the order in the text: its base, its own members,
// then members of objects further below. Each step may overwrite the one before. It uses a reader
// of its own, so the caller's stays where it was.
void buildObject(SceneObject& object, const Source& source, std::size_t at, SceneObject* scope,
                 Build& build) {
  // Counts the calls that are running, through bases and children alike. The destructor lowers it
  // on each way out, including the early returns.
  static int nesting = 0;
  struct Nested {
    Nested() { ++nesting; }
    ~Nested() { --nesting; }
  } nested;
  if (nesting > 256) return report(source, at, "base", "templates build on each other in a ring");

  Reader in(source.text, Reader::Dialect::Commented);
  in.seek(at);
  if (in.peek() != Token::Object) return report(source, at, "", "expected an object");
  std::vector<Member> members = membersOf(in);

  for (const Member& m : members) {
    if (m.name != "base") continue;
    std::string base;
    PlainReader(in, source).read(m, base);
    if (const Source* text = sourceOf(base)) {
      // The base may set a name of its own, so a name given earlier is put back. An unnamed object
      // is called after its template: "Mobs/Rat" gives "Rat". A "name" in this text is applied
      // later and wins over both.
      std::string own = object.name;
      // The object becomes the scope, so "#door" in the template's text means the door of this
      // copy, not one elsewhere. The jobs of the base are listed before those of this text, so
      // fields set here win.
      buildObject(object, *text, 0, &object, build);
      object.name = own.empty() ? std::string(lastSegment(base)) : own;
    } else {
      report(source, m.at, "base", "there is no template \"" + base + "\"");
    }
  }
  auto isBelow = [](const Member& m) { return m.name.find('/') != m.name.npos; };
  for (const Member& m : members)
    if (m.name != "base" && !isBelow(m)) buildMember(object, source, in, m, scope, build);
  // These come last, because "children" may just have added the objects they name.
  for (const Member& m : members)
    if (isBelow(m)) buildMemberBelow(object, source, in, m, scope, build);
}

void bindByName(SceneObject& root, const std::unordered_set<const void*>& none) {
  for (SceneObject* child : root.children()) bindByName(*child, none);
  // Without components there is nothing to fill, and without children nothing to fill it with.
  if (root.components().empty() || root.children().empty()) return;

  // Breadth-first, so that the nearest come first.
  std::unordered_map<std::string_view, std::vector<SceneObject*>> below;
  nearest({root.children().begin(), root.children().end()}, [&](SceneObject& o) {
    // The keys are views into the objects' names, so no name may change while this map is in use.
    below[withoutUnderscore(o.name)].push_back(&o);
    return false;
  });
  for (Component* c : root.components())
    for (const Field* f : c->type().allFields()) {
      if (f->type->kind != ValueType::Kind::Reference) continue;
      auto named = below.find(withoutUnderscore(f->name));
      if (named == below.end()) continue;
      // Every reference field is handled as Ref<Object>, whatever its class. That is why
      // asInstanceOf checks the class before anything is stored.
      auto& reference = *static_cast<Ref<Object>*>(f->at(c));
      // What a file has set is kept, both a target and an explicit null.
      if (reference || none.contains(&reference)) continue;
      // Objects with the right name but without the class are passed over, so a more distant one
      // can still match.
      for (SceneObject* o : named->second)
        if (Object* found = asInstanceOf(*o, f->type->className)) {
          reference = Ref<Object>(found);
          break;
        }
    }
}

static void buildNode(NodeGraph& graph, const Source& source, Reader& in, Build& build) {
  const std::size_t at = in.position();
  std::string className, name;
  if (in.peek() == Token::Object)
    for (const Member& member : membersOf(in)) {
      if (member.name == "is") PlainReader(in, source).read(member, className);
      if (member.name == "name") PlainReader(in, source).read(member, name);
    }
  const Type* type = Type::find(className);
  if (!type || !type->make || !type->derivesFrom("engine::Node"))
    return report(source, at, "is", "there is no node class \"" + className + "\"");
  // Names must be unique, because NodeGraph::node returns the first match and a second node could
  // not be referred to.
  if (name.empty() || graph.node(name))
    return report(source, at, "name", "a node needs a name of its own");
  // The cast holds because the class was checked above. The graph owns the node from here on.
  Node& node = graph.add(std::unique_ptr<Node>(static_cast<Node*>(type->makeObject())));
  node.name = name;
  build.jobs.push_back({&node, type, &source, at, nullptr});
}

static void buildNodes(NodeGraph& graph, const Source& source, Build& build) {
  Reader in(source.text, Reader::Dialect::Commented);
  for (const Member& member : membersOf(in)) {
    if (member.name != "nodes") continue;
    in.seek(member.at);
    if (in.peek() != Token::List) return report(source, member.at, "nodes", "expected a list");
    in.beginList();
    while (in.element()) {
      // buildNode moves its reader about, so it gets a copy, while this one steps over the entry
      // as a whole.
      Reader entry = in;
      buildNode(graph, source, entry, build);
      in.skip();
    }
  }
}

void buildAsset(Asset& asset, const Type& type, std::string_view path, Build& build) {
  std::vector<Job> jobs;
  // The texts of the bases come first.
  for (std::string next(path); !next.empty();) {
    const Source* source = sourceOf(next);
    if (!source) break;
    jobs.push_back({&asset, &type, source, 0, nullptr});
    Reader in(source->text, Reader::Dialect::Commented);
    std::string_view name;
    next.clear();
    in.beginObject();
    while (in.member(name))
      if (name == "base" && in.peek() == Token::Text)
        next = in.text();
      else
        in.skip();
    if (jobs.size() > 64) {
      report(*source, 0, "base", "assets build on each other in a ring");
      break;
    }
  }
  build.jobs.insert(build.jobs.end(), jobs.rbegin(), jobs.rend());
  // From now on "#name" in this build means a node of the asset instead of a scene object.
  build.asset = &asset;
  // The first job is the asset's own file, so only the nodes written there are created.
  if (auto* graph = dynamic_cast<NodeGraph*>(&asset); graph && !jobs.empty())
    buildNodes(*graph, *jobs.front().source, build);
}

namespace {

std::deque<std::unique_ptr<Build>> waiting;

}  // namespace

void finishLater(std::unique_ptr<Build> build) { waiting.push_back(std::move(build)); }

// Resolving a reference can load another resource, which queues its build and calls this again.
// The inner call returns at once, and the outer loop takes the new build when its turn comes. So
// two files can refer to each other, but an object found meanwhile may still have unread fields.
void finishAll() {
  static bool busy = false;
  if (busy) return;
  busy = true;
  while (!waiting.empty()) {
    // Taken out of the queue before its jobs run, as these can append further builds.
    std::unique_ptr<Build> build = std::move(waiting.front());
    waiting.pop_front();
    for (const Job& job : build->jobs) {
      Reader in(job.source->text, Reader::Dialect::Commented);
      in.seek(job.at);
      FieldReader(in, job, *build).fields(*job.type, job.target);
    }
    // Runs after all jobs of the build, so that references and nulls from files are known.
    for (SceneObject* root : build->roots) bindByName(*root, build->none);
    // The asset's own fields are complete here. Assets it refers to may still be waiting in the
    // queue, so loaded() must not rely on their fields.
    if (build->asset) build->asset->loaded();
  }
  busy = false;
}

}  // namespace engine::content
