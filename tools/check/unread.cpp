/*
 * Searches the source text for fields that are declared but not mentioned elsewhere, and for
 * classes without a use. The list of files is gathered once and serves both searches. For fields,
 * countUses has to go through all files before Headers reads the declarations, because a use may
 * be in any of them. Everything rests on words and lines instead of parsed C++, so fields of the
 * same name share one count, and the usual layout of the code matters.
 */
#include "unread.h"

#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <unordered_map>

#include "engine/assets/content.h"
#include "engine/scene/game.h"

namespace fs = std::filesystem;

namespace {

using Counts = std::unordered_map<std::string_view, int>;

// Without a comment, find returns npos, and substr then keeps the whole line.
std::string_view withoutComment(std::string_view line) { return line.substr(0, line.find("//")); }

// Splits code into names and numbers: "speed_ = 2;" gives "speed" and "2". The results are views
// into the given text, which must outlive them.
std::vector<std::string_view> wordsOf(std::string_view code) {
  const auto isPart = [](char c) {
    return c == '_' || std::isalnum(static_cast<unsigned char>(c));
  };
  std::vector<std::string_view> words;
  // The loop goes one step past the last character, so that a word at the very end is completed
  // too.
  for (std::size_t start = 0, i = 0; i <= code.size(); ++i) {
    if (i < code.size() && isPart(code[i])) continue;
    // In descriptions, the underscore at the end of a name is left out.
    const std::size_t end = i > start + 1 && code[i - 1] == '_' ? i - 1 : i;
    // Between two separators in a row there is no word, and i equals start.
    if (i > start) words.push_back(code.substr(start, end - start));
    start = i + 1;
  }
  return words;
}

std::vector<fs::path> sources() {
  std::vector<fs::path> files;
  for (const char* folder : {"src/engine", "src/game", "src/tools"})
    for (const auto& entry : fs::recursive_directory_iterator(engine::besideProgram(folder)))
      if (entry.is_regular_file()) files.push_back(entry.path());
  return files;
}

// Counts how often the code contains each field's name, except for its declaration and its class's
// list of fields.
Counts countUses(const std::vector<fs::path>& files) {
  Counts uses;
  // Each field takes off 2, for its declaration and its entry in the list, so that only a count
  // above 0 shows a use. If two classes have a field "speed", the count starts at -4, and five
  // mentions leave 1.
  for (const engine::Type* type : engine::Type::all())
    for (const engine::Field& field : type->fields) uses[field.name] -= 2;
  for (const fs::path& file : files) {
    std::ifstream text(file);
    // Words that are no field's name must not be added: the keys are views, and such a key would
    // point into line, which the next getline overwrites.
    for (std::string line; std::getline(text, line);)
      for (const std::string_view word : wordsOf(withoutComment(line)))
        if (const auto known = uses.find(word); known != uses.end()) ++known->second;
  }
  return uses;
}

// Reads headers line by line, joins the lines of each statement, and assigns it to the class whose
// members have that indentation. The counts are only referred to, so they must outlive this
// object.
class Headers {
 public:
  explicit Headers(const Counts& uses) : uses_(uses) {}

  // Finds the class of each line by the indentation.
  void read(const fs::path& file) {
    // The match must cover the whole line and allows no semicolon, so forward declarations do not
    // start a class.
    static const std::regex head(R"(( *)(?:class|struct) (\w+)[^;]*)");
    std::map<std::size_t, const engine::Type*> classes;  // by the indentation of their members
    std::string statement;
    std::size_t indent = 0;
    int number = 0;
    std::ifstream text(file);
    for (std::string line; std::getline(text, line);) {
      ++number;
      const std::string code(withoutComment(line));
      // Members are expected two columns further in than their class: one at column 0 has its
      // members at 2, and a class nested there has them at 4. The entry is null for a class
      // without a Type, and its statements are then passed over.
      if (std::smatch found; std::regex_match(code, found, head))
        classes[std::size_t(found[1].length()) + 2] = engine::Type::find(std::string(found[2]));
      // Only the first line of a statement sets the indentation, because continued lines stand
      // further in.
      if (statement.empty()) indent = line.find_first_not_of(' ');
      statement += code;
      const std::size_t last = code.find_last_not_of(' ');
      // A statement goes on until a line ends with one of these characters. The colon keeps labels
      // such as "public:" from joining the declaration that follows.
      if (last == code.npos || !std::strchr(";{}:", code[last])) continue;
      // The remark is looked for in line, since code has lost its comments. In a statement of
      // several lines, it must be on the last one.
      if (const engine::Type* type = classes[indent])
        declaration(*type, statement, line.find("// not read") != line.npos,
                    {file.string(), number, "", "nobody reads it: say so behind it, \"not read\""});
      statement.clear();
    }
  }

 private:
  void declaration(const engine::Type& type, const std::string& code, bool saysUnread,
                   engine::resources::Mistake silence) {
    const std::vector<std::string_view> words = wordsOf(code);
    for (const engine::Field& field : type.fields) {
      // One statement may declare several fields, so each field of the type is looked for among
      // its words.
      if (std::ranges::find(words, field.name) == words.end()) continue;
      // This comes before the exemptions below, so a field marked as not read is recorded even if
      // its name is used.
      if (saysUnread) engine::content::unread.insert(&field);
      // Whole records are also written to files and sent to other players.
      if (saysUnread || type.kind == engine::Type::Kind::Record || uses_.at(field.name) > 0)
        continue;
      silence.field = field.name;
      engine::resources::report(silence);
    }
  }

  const Counts& uses_;
};

// --- Classes ---

struct Class {
  std::string file;
  int line;
  bool saysUnused;
  // This stays last, so that findClasses can leave it out of its braces and each class starts at
  // 0.
  int uses = 0;
};
using Classes = std::map<std::string, Class, std::less<>>;

bool isInUnused(const fs::path& file) { return file.parent_path().filename() == "unused"; }

void findClasses(const fs::path& header, Classes& classes) {
  // The pattern allows nothing before the keyword, so nested classes are left out. The optional
  // end admits empty classes such as "struct Door {};", while a forward declaration does not
  // match.
  static const std::regex head(R"((?:class|struct) (\w+)[^;]*(?:\{\};)?)");
  std::string comment;  // the lines above
  int number = 0;
  std::ifstream text(header);
  for (std::string line; std::getline(text, line);) {
    ++number;
    const std::string code(withoutComment(line));
    if (std::smatch found; std::regex_match(code, found, head))
      classes[found[1]] = {header.string(), number,
                           isInUnused(header) || comment.starts_with("// Not used")};
    // Only comment lines directly above a class count, since any other line, even a blank one,
    // clears them. "Not used" must open the first of them.
    comment = line.starts_with("//") ? comment + line : "";
  }
}

// Whether this is a real use: describing a class, or looking for its objects, is not. Nor are its
// own operations.
bool isUse(std::string_view before, std::string_view after) {
  // Text that ends like this before the name makes it no use: Ref<Door> does not count, but
  // make<Door> does.
  static constexpr std::string_view others[] = {
      "class ", "struct ", "explicit ", "COMPONENT(", "ASSET(",       "RECORD(", "Ref<",
      "get<",   "find<",   "as<",       "is<",        "_cast<const ", "&",       "\""};
  // In a line that is not indented, a name before "::" belongs to the definition of an operation,
  // as in "void Door::open() {". In an indented line, it is a call or another real use.
  return (before.starts_with(' ') || !after.starts_with("::")) &&
         std::ranges::none_of(others, [&](auto other) { return before.ends_with(other); });
}

// Matches { "is": "Door" } and "leaf/Door": { … }
bool isUseInContent(std::string_view before, std::string_view after) {
  // The first test finds the key "leaf/Door", where other text precedes the name, and the second
  // finds "Door" as a whole string.
  return after.starts_with("\":") || (before.ends_with('"') && after.starts_with('"'));
}

// The last parameter hides the function isUse, so the caller decides which of the two tests
// applies.
void countUses(const fs::path& file, Classes& classes,
               bool isUse(std::string_view before, std::string_view after)) {
  std::ifstream text(file);
  for (std::string line; std::getline(text, line);) {
    const std::string_view code = withoutComment(line);
    for (const std::string_view word : wordsOf(code)) {
      const auto known = classes.find(word);
      if (known == classes.end()) continue;
      // The word is a view into code, so the distance between the pointers is its position.
      const auto start = std::size_t(word.data() - code.data());
      known->second.uses += isUse(code.substr(0, start), code.substr(start + word.size()));
    }
  }
}

// Reports unused classes: programmers who look for doors should not find one that never opens.
void checkClasses(const std::vector<fs::path>& files) {
  Classes classes;
  // All classes must be known before the counting starts, because countUses ignores unknown words.
  for (const fs::path& file : files)
    if (file.extension() == ".h") findClasses(file, classes);
  // Files in an "unused" folder do not count as users, so classes there cannot keep each other in
  // use.
  for (const fs::path& file : files)
    if (!isInUnused(file)) countUses(file, classes, isUse);
  for (const auto& entry : fs::recursive_directory_iterator(engine::besideProgram("content")))
    if (entry.path().extension() == ".json" &&
        entry.path().string().find("/texts/") == std::string::npos)
      countUses(entry.path(), classes, isUseInContent);
  // A class is reported if its mark and its count disagree: marked as unused but with uses, or
  // without both.
  for (const auto& [name, one] : classes)
    if (one.saysUnused == (one.uses > 0))
      engine::resources::report(
          {one.file, one.line, name,
           one.uses ? "it is used: it does not belong into game/unused, nor \"Not used\" above it"
                    : "nothing uses it: move it into game/unused, and name there what is used"});
}

}  // namespace

void checkUnread() {
  const std::vector<fs::path> files = sources();
  checkClasses(files);
  const Counts uses = countUses(files);
  Headers headers(uses);
  for (const fs::path& file : files)
    if (file.extension() == ".h") headers.read(file);
}
