/*
 * Converts the rich text of a skill line into MediaWiki headers, body texts, icons and merged
 * table cells. Headers and bodies made from a raw title get their links from SkillWikiLinkMap
 * first, and then lose tags, a bracketed prefix and a final colon. The wiki's own tags for
 * subtitles and variables are added last, as the removal of tags would take them away again. For a
 * value inside a title, the header gets a placeholder while the cell gets the number with its sign
 * and unit.
 */
#include "game/skills/wiki/text_utility.h"

#include <cmath>

#include "engine/render/picture.h"
#include "engine/storage/pattern.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/foundation/replace_text.h"
#include "game/skills/effects/state.h"
#include "game/skills/wiki/link_map.h"
#include "game/ui/sheet/skill_stat.h"

using engine::texts::Pattern;
using engine::texts::trimmedCopy;
using Utility = SkillWikiTextUtility;

namespace {

constexpr const char* previewArrow = CraftingForgeUI_SkillStat::richTag_arrow_right;

// Matches an N or X that stands alone. The quotes and the parts of the underline tag are excluded
// so that a letter already formatted by FormatWikiVariable is not wrapped again.
const Pattern BareHeaderVariableRegex("(?<![\\p{L}0-9']|>)(?<var>[NX])(?![\\p{L}0-9']|</u>)");
const Pattern RichTagRegex("<[^>]+>");
const Pattern NumberPercentRegex("(\\d+[,.]?\\d*\\s*%)");
const Pattern SubtitleRegex("^(.*)\\s*\\(([^)]+)\\)\\s*$");
const Pattern NextLevelPrefixRegex("^\\[.*?\\]:\\s*");
const Pattern whiteSpace("\\s+");

bool hasArrow(const std::string& raw) { return raw.find(previewArrow) != raw.npos; }

std::string withoutColon(std::string text) {
  text = trimmedCopy(text);
  while (text.ends_with(':')) text.pop_back();
  // The second trim removes the space that "Damage :" leaves once its colon is gone.
  return trimmedCopy(text);
}

// Ignores matches within a longer number or after a decimal point.
std::optional<Pattern::Match> findFree(const std::string& text, const std::string& number) {
  // The number is inserted as pattern text, so callers must escape a literal one. Without the
  // bounds, 5 would be found in 15 or 2.5.
  return Pattern("(?<![\\d,.])" + number + "(?![\\d,.])").find(text);
}

std::string russian(float value, const char* form) {
  return replaceAll(engine::texts::plainNumber(value, form), ".", ",");
}

bool isWhole(float value) { return value == std::round(value); }

}  // namespace

std::string Utility::StripRichText(const std::string& text) {
  // The arrow becomes a space before the tags go, which keeps the values on its two sides apart.
  // CleanupPreviewTransitionText relies on that space.
  return trimmedCopy(
      whiteSpace.replace(RichTagRegex.replace(replaceAll(text, previewArrow, " "), ""), " "));
}

// --- Icons ---

std::string Utility::NormalizePngFileName(const std::string& fileName) {
  return engine::texts::lower(fileName).ends_with(".png") ? fileName : fileName + ".png";
}

std::string Utility::FileToWikiLink(const std::string& fileName, int size) {
  // In MediaWiki, the empty link parameter keeps the picture from being clickable. The spaces at
  // the end separate it from the title that follows.
  return "[[Файл:" + NormalizePngFileName(fileName) + "|" + std::to_string(size) + "px|link=]]  ";
}

std::string Utility::SpriteToWikiLink(const engine::Ref<engine::Picture>& sprite) {
  return sprite ? FileToWikiLink(sprite->name, 32) : "";
}

std::string Utility::ResolveSkillStateIconWiki(const SkillState* state) {
  if (!state) return "";
  // A picture set on the state itself comes before the fixed ones for its type.
  if (state->customIcon) return SpriteToWikiLink(state->customIcon);
  switch (state->stateType) {
    case SkillState::StateTypes::StRegenMod:
    case SkillState::StateTypes::ST_reg_value:
      return FileToWikiLink("AttIcon_VampMP.png", 32);
    case SkillState::StateTypes::MovementSpeed:
      return FileToWikiLink("AttIcon_moveSpeed.png", 32);
    default:
      return "";
  }
}

// --- Headers ---

std::string Utility::PrepareHeaderText(const std::string& rawTitle) {
  return withoutColon(NextLevelPrefixRegex.replace(
      StripRichText(SkillWikiLinkMap::ApplyLinksToRichText(rawTitle)), ""));
}

std::string Utility::FormatHeaderSubtitle(const std::string& text) {
  // The first group is greedy, so only the last brackets become the small second line: "Damage
  // (fire) (per second)" keeps "(fire)" in the first line.
  const auto parts = SubtitleRegex.find(text);
  return ApplyWikiHeaderVariables(parts ? trimmedCopy(parts->groups[1]) + "<br><small>(" +
                                              trimmedCopy(parts->groups[2]) + ")</small>"
                                        : text);
}

std::string Utility::FormatWikiVariable(const std::string& letter) {
  return "'''<u>" + letter + "</u>'''";
}

std::string Utility::ApplyWikiHeaderVariables(const std::string& text) {
  return BareHeaderVariableRegex.replace(
      text, [](const Pattern::Match& match) { return FormatWikiVariable(match.groups[0]); });
}

std::string Utility::ToWikiHeader(const std::string& rawTitle) {
  return FormatHeaderSubtitle(PrepareHeaderText(rawTitle));
}

std::string Utility::ToWikiHeaderWithLinks(const std::string& rawTitle) {
  return ToWikiHeader(rawTitle);
}

std::string Utility::ToWikiHeaderFromTemplate(const std::string& text) {
  return FormatHeaderSubtitle(SkillWikiLinkMap::ApplyLinksToRichText(withoutColon(text)));
}

std::string Utility::ToWikiHeaderWithPlaceholder(const std::string& rawTitle, float value) {
  // The arrow is looked up in the raw title because PrepareHeaderText has already removed it. The
  // cleanup must come before the replacement, so that "Chance 10 15%" is first reduced to "Chance
  // 10%" and no second number stays beside the placeholder.
  std::string text = CleanupPreviewTransitionText(PrepareHeaderText(rawTitle), hasArrow(rawTitle));
  ReplaceNumericToken(text, value);
  return FormatHeaderSubtitle(text);
}

// --- Numbers ---

std::string Utility::CleanupPreviewTransitionText(const std::string& text, bool hasPreviewArrow) {
  // Without an arrow, two adjacent numbers need not be a present and a next value, so both stay.
  if (!hasPreviewArrow) return text;
  static const Pattern nowAndNext("(\\d+[.,]?\\d*\\s*%?)\\s+(\\d+[.,]?\\d*\\s*%?)");
  return nowAndNext.replace(text, [](const Pattern::Match& match) {
    const std::string now = trimmedCopy(match.groups[1]);
    const auto isPercent = [](const std::string& number) {
      return number.find('%') != number.npos;
    };
    // If only the second number has the percent sign, the first one takes it over: "10 15%"
    // becomes "10%".
    return now + (!isPercent(now) && isPercent(match.groups[2]) ? "%" : "");
  });
}

void Utility::ReplaceNumericToken(std::string& text, float value) {
  if (TryReplaceFirstBoundedNumeric(text, value, WikiPlaceholderChance)) return;
  // If the value itself does not occur, the first number in the text is replaced instead.
  if (const auto number = findFree(text, "\\d+[,.]?\\d*"))
    text.replace(number->begin, number->length, WikiPlaceholderChance);
}

bool Utility::TryReplaceFirstBoundedNumeric(std::string& text, float value,
                                            const std::string& replacement) {
  for (const std::string& token : GetNumericTokens(value))
    if (const auto found = findFree(text, Pattern::escaped(token))) {
      text.replace(found->begin, found->length, replacement);
      return true;
    }
  return false;
}

// Returns the number in English and Russian notation, longest first.
std::vector<std::string> Utility::GetNumericTokens(float value) {
  std::vector<std::string> tokens{engine::texts::plainNumber(value, "F1"), russian(value, "F1")};
  // Only whole values get a form without decimals, so 12.6 is not found in a text that shows 12.
  // The exporter's valuesOf covers this by also offering the truncated value.
  if (isWhole(value)) tokens.push_back(engine::texts::number(value, "F0"));
  return tokens;
}

std::optional<std::string> Utility::FindValueTokenInText(const std::string& plain, float value) {
  for (const std::string& token : GetNumericTokens(value))
    if (findFree(plain, Pattern::escaped(token))) return token;
  return {};
}

bool Utility::TitleContainsResultValue(const std::string& plainTitle, float value) {
  return FindValueTokenInText(plainTitle, value).has_value();
}

bool Utility::HasEmbeddedValuePlaceholder(const std::string& text) {
  return text.find("{VALUE}") != text.npos || text.find("{TIME}") != text.npos;
}

// --- Cells ---

std::string Utility::ToWikiBody(const std::string& rawTitle) {
  const std::string text = CleanupPreviewTransitionText(
      StripRichText(SkillWikiLinkMap::ApplyLinksToRichText(rawTitle)), hasArrow(rawTitle));
  // The spacing must follow the cleanup, whose pattern may also take the space after the second
  // number: with an arrow, "10 15 sec" becomes "10sec" and only then "10 sec".
  return EmphasizeNumbers(
      withoutColon(NormalizeBodySpacing(NextLevelPrefixRegex.replace(text, ""))));
}

std::string Utility::NormalizeBodySpacing(const std::string& text) {
  static const Pattern numberThenLetter("(\\d+[.,]?\\d*)([A-Za-zА-Яа-я])"),
      letterThenNumber("([A-Za-zА-Яа-я])(\\d+[.,]?\\d*)");
  const auto apart = [](const Pattern::Match& match) {
    return match.groups[1] + " " + match.groups[2];
  };
  return trimmedCopy(whiteSpace.replace(
      letterThenNumber.replace(numberThenLetter.replace(text, apart), apart), " "));
}

std::string Utility::EmphasizeNumbers(const std::string& text) {
  return NumberPercentRegex.replace(
      text, [](const Pattern::Match& match) { return "'''" + match.groups[1] + "'''"; });
}

std::string Utility::FormatEmbeddedLevelCellValue(float value,
                                                  const SkillDamageInjectContainer* injector,
                                                  const std::string& rawTitle) {
  const std::string plain = NormalizeBodySpacing(
      CleanupPreviewTransitionText(StripRichText(rawTitle), hasArrow(rawTitle)));
  // Keeps the notation that the text uses. A value not found there is written with a decimal
  // comma, or without decimals if it is whole.
  std::string token =
      FindValueTokenInText(plain, value).value_or(russian(value, isWhole(value) ? "F0" : "F1"));
  const std::size_t place = plain.find(token);
  // A plus sign from the text is kept, and the injector's own prefix is then left out. A title
  // with "+10", the arrow and "15%" gives "+10%" in bold.
  const bool plus = place != plain.npos && place > 0 && plain[place - 1] == '+';
  std::string suffix =
      ExtractSuffixAfterValueToken(plain, place == plain.npos ? -1 : int(place), int(token.size()));
  if (injector) {
    const bool isPercent =
        injector->percentValue ||
        injector->injectType == SkillDamageInjectContainer::InjectTypes::Explosion;
    // For a percentage, the sign takes the place of a short word found after the number.
    if (isPercent && suffix.find('%') == suffix.npos) suffix = "%";
    if (!plus) token = injector->valuePrefix + token;
  }
  return "'''" + trimmedCopy((plus ? "+" : "") + token + suffix) + "'''";
}

// Returns the unit: a percent sign or a short word.
std::string Utility::ExtractSuffixAfterValueToken(const std::string& plain, int tokenIndex,
                                                  int tokenLength) {
  if (tokenIndex < 0) return "";
  constexpr std::size_t shortWord = 5;
  // Counts characters instead of bytes, so a Cyrillic letter uses up only one place of the limit
  // below.
  const std::u32string rest =
      engine::texts::characters(plain.substr(std::size_t(tokenIndex + tokenLength)));
  const std::size_t begin = std::min(rest.find_first_not_of(U' '), rest.size());
  if (rest.substr(begin).starts_with(U'%')) return "%";
  std::size_t end = begin;
  while (end < rest.size() && engine::texts::isLetter(rest[end])) ++end;
  // A word of up to 4 letters counts as a unit: "sec" is kept, "seconds" is not.
  if (end == begin || end - begin >= shortWord) return "";
  return " " + engine::texts::fromCharacters(rest.substr(begin, end - begin));
}

std::string Utility::BuildMergedLevelCells(const std::vector<std::string>& cells) {
  std::string row;
  bool isFirst = true;
  // Each pass handles one run of equal neighbours. For "", "", "5", "5", "7", "" the row gets an
  // empty cell across two columns, a 5 across two and a single 7; the empty run at the end gets no
  // cell.
  for (auto run = cells.begin(); run != cells.end();) {
    const auto end = std::find_if(run, cells.end(), [&](const auto& cell) { return cell != *run; });
    if (run->empty() && end == cells.end()) break;
    const std::string span = "colspan=\"" + std::to_string(end - run) + "\" | ";
    // An empty run keeps its span even for a single column, because the bar within it also ends
    // the class attribute that AppendDataCell writes in front.
    if (run->empty())
      AppendDataCell(row, isFirst, span + EmptyLevelPlaceholder, true);
    else
      AppendDataCell(row, isFirst, (end - run > 1 ? span : "") + *run, false);
    run = end;
  }
  return row;
}

void Utility::AppendDataCell(std::string& builder, bool& isFirst, const std::string& content,
                             bool isEmpty) {
  // One bar starts the line of cells and double bars continue it, so the caller must pass the same
  // isFirst for the whole row.
  builder += isFirst ? "| " : " || ";
  if (isEmpty) builder += "class=\"qd-empty\" ";
  builder += content;
  isFirst = false;
}
