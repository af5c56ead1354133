/*
 * Declares static helpers that take titles, values and cells of a skill as plain strings and
 * floats and hand back pieces of wiki markup. The class has no data members apart from its
 * constant placeholders, so callers need no object and nothing is carried between calls here
 * except through arguments. Text passed by const reference stays as it is, while a plain reference
 * means that the caller's own string or flag may be changed.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "game/skills/forward.h"

namespace engine {
// The name is enough here, because the class appears only inside a Ref in a function declaration.
class Picture;
}

// Converts the lines of a skill to wiki markup: the headers and cells of a table.
class SkillWikiTextUtility {
 public:
  // In UTF-8 this single dash takes three bytes, so its byte length must not be used as a width.
  static constexpr const char* EmptyLevelPlaceholder = "—";
  // Three apostrophes make text bold in wiki markup, so these letters stand out from fixed
  // numbers.
  static constexpr const char* WikiPlaceholderDuration = "'''<u>N</u>'''";
  static constexpr const char* WikiPlaceholderChance = "'''<u>X</u>'''";
  static std::string WikiEmptyLevelPlaceholder() { return EmptyLevelPlaceholder; }

  static std::string StripRichText(const std::string& text);

  // Icons
  static std::string SpriteToWikiLink(const engine::Ref<engine::Picture>& sprite);
  static std::string FileToWikiLink(const std::string& fileName, int size);
  static std::string NormalizePngFileName(const std::string& fileName);
  static std::string ResolveSkillStateIconWiki(const SkillState* state);

  // Headers. Text in brackets at the end becomes a subtitle, and a changing value becomes X.
  static std::string ToWikiHeader(const std::string& rawTitle);
  static std::string ToWikiHeaderWithLinks(const std::string& rawTitle);
  static std::string ToWikiHeaderWithPlaceholder(const std::string& rawTitle, float value);
  static std::string ToWikiHeaderFromTemplate(const std::string& text);
  static std::string PrepareHeaderText(const std::string& rawTitle);
  static std::string FormatHeaderSubtitle(const std::string& text);
  static std::string ApplyWikiHeaderVariables(const std::string& text);
  static std::string FormatWikiVariable(const std::string& letter);

  // Numbers in a text
  static std::string CleanupPreviewTransitionText(const std::string& text, bool hasPreviewArrow);
  // Works on the caller's string itself, so keep a copy if the raw title is needed later.
  static void ReplaceNumericToken(std::string& text, float value);
  static bool TryReplaceFirstBoundedNumeric(std::string& text, float value,
                                            const std::string& replacement);
  static std::vector<std::string> GetNumericTokens(float value);
  // An empty optional, not an empty string, stands for no token, so test the result before using
  // it.
  static std::optional<std::string> FindValueTokenInText(const std::string& plain, float value);
  static bool TitleContainsResultValue(const std::string& plainTitle, float value);
  static bool HasEmbeddedValuePlaceholder(const std::string& text);

  // Cells
  static std::string ToWikiBody(const std::string& rawTitle);
  static std::string NormalizeBodySpacing(const std::string& text);
  static std::string EmphasizeNumbers(const std::string& text);
  // `injector` is null for a state.
  static std::string FormatEmbeddedLevelCellValue(float value,
                                                  const SkillDamageInjectContainer* injector,
                                                  const std::string& rawTitle);
  static std::string ExtractSuffixAfterValueToken(const std::string& plain, int tokenIndex,
                                                  int tokenLength);
  static std::string BuildMergedLevelCells(const std::vector<std::string>& cells);
  // `isFirst` is a reference so that it can carry state from one cell to the next. Use the same
  // flag and builder for the cells of one row.
  static void AppendDataCell(std::string& builder, bool& isFirst, const std::string& content,
                             bool isEmpty);
};
