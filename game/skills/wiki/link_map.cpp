/*
 * Turns the translated names of damage, armour and creature types in skill texts into wiki links,
 * and formats links for buffs, debuffs and creatures. The first use fills a shared rule list from
 * translated terms, then derives a second list without duplicates, longest alias first. A rich
 * text passes through three steps: coloured spans are looked up whole in the rules, the remaining
 * tags are removed, and the sorted list links words in the plain text that is left.
 */
#include "game/skills/wiki/link_map.h"

#include "engine/scene/scene_object.h"
#include "engine/storage/pattern.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/effect_asset.h"
#include "game/foundation/replace_text.h"
#include "game/skills/wiki/text_utility.h"
#include "game/ui/sheet/skill_stat.h"

using engine::texts::isBlank;
using engine::texts::lower;
using engine::texts::Pattern;
using engine::texts::translate;
using engine::texts::trimmed;

std::vector<SkillWikiLinkMap::LinkRule> SkillWikiLinkMap::_rules;
std::vector<SkillWikiLinkMap::AliasLink> SkillWikiLinkMap::_aliasesByLength;
// Nothing sets this back to false, so a later change of language does not rebuild the lists.
bool SkillWikiLinkMap::_initialized = false;

namespace {

// The content is matched lazily, so two coloured spans in a text give two matches instead of one
// that runs from the first opening tag to the last closing one.
const Pattern& ColorSpanRegex() {
  static const Pattern pattern("<color=[^>]*>(.*?)</color>", Pattern::Case::Ignored);
  return pattern;
}

constexpr const char* livingCondition = "Characters/SkillUpgrades/condKillsAlive";

// Pairs of a mark and its substitute. The substitutes contain no angle brackets, so the removal of
// tags cannot touch them, and their outer characters come from Unicode's private use area.
constexpr std::pair<const char*, const char*> placeholders[] = {
    {SkillWikiTextUtility::WikiPlaceholderDuration, "\uE000WIKI_DUR\uE001"},
    {SkillWikiTextUtility::WikiPlaceholderChance, "\uE000WIKI_CH\uE001"}};

std::string plain(const std::string& title, const std::string& fallback) {
  return SkillWikiTextUtility::StripRichText(isBlank(title) ? fallback : title);
}

template <class Text>
void sortLongestFirst(std::vector<Text>& all, std::string Text::*text) {
  std::ranges::stable_sort(all, std::greater(),
                           [&](const Text& t) { return engine::texts::length(t.*text); });
}

}  // namespace

// --- Rules ---

void SkillWikiLinkMap::EnsureInitialized() {
  if (_initialized) return;
  _rules.clear();
  _aliasesByLength.clear();
  // The order matters: if two terms have the same text, the one registered first keeps the alias,
  // both in the list built below and in FindWikiPageForText. An armour term would therefore win
  // over a creature term with an equal text.
  RegisterDamageAndDefenseTerms();
  RegisterCreatureTerms();
  RegisterLivingCreatureConditionWord();
  std::vector<std::string> known;
  for (const LinkRule& rule : _rules)
    for (const std::string& alias : rule.aliases) {
      if (isBlank(alias) || std::ranges::find(known, lower(alias)) != known.end()) continue;
      known.push_back(lower(alias));
      _aliasesByLength.push_back({alias, rule.wikiPage});
    }
  // Longer aliases must be linked first. If "fire" were linked before "fire damage", the longer
  // phrase would be split by the link and no longer be found.
  sortLongestFirst(_aliasesByLength, &AliasLink::alias);
  _initialized = true;
}

void SkillWikiLinkMap::RegisterDamageAndDefenseTerms() {
  for (const char* type : {"Dark", "Electricity", "Fire", "Ice", "Light", "Magic", "Phys_bludge",
                           "Phys_pierc", "Phys_slash"})
    for (const char* end : {"", "_short"})
      AddRuleFromTerm(PageDamageAndDefenseTypes, "Items/DamageTypes/" + std::string(type) + end);
  for (const char* type :
       {"Elemental", "Elemental_short", "Magic", "Magic_short", "PhysHeavy", "PhysHeavy_short",
        "PhysLight", "PhysLight_short", "PhysMain_short", "PhysMedium", "PhysMedium_short"})
    AddRuleFromTerm(PageDamageAndDefenseTypes, "Items/ArmorTypes/" + std::string(type));
  for (const char* type :
       {"elemental", "magic", "none", "physAny", "physHeavy", "physLight", "physMedium"})
    AddRuleFromTerm(PageDamageAndDefenseTypes,
                    "Characters/SkillUpgrades/condArmor_" + std::string(type));
}

void SkillWikiLinkMap::RegisterCreatureTerms() {
  for (const char* type :
       {"animal", "demon", "elemental", "humanoid", "mechanism", "mutant", "undead"})
    AddRuleFromTerm(PageCreatureTypes, "Bestiary/MobsClasses/" + std::string(type));
}

void SkillWikiLinkMap::RegisterLivingCreatureConditionWord() {
  // The word for living creatures is cut out of the coloured part of a longer condition text. A
  // translation without such a part adds no rule.
  const auto span = ColorSpanRegex().find(translate(livingCondition));
  if (!span) return;
  const std::string word = SkillWikiTextUtility::StripRichText(span->groups[1]);
  if (!word.empty()) _rules.push_back({PageCreatureTypes, livingCondition, {word}});
}

void SkillWikiLinkMap::AddRuleFromTerm(const std::string& page, const std::string& term) {
  std::vector<std::string> aliases;
  AddAliasVariants(aliases, translate(term));
  if (!aliases.empty()) _rules.push_back({page, term, aliases});
}

// Links ignore upper and lower case, so one alias per text is enough.
void SkillWikiLinkMap::AddAliasVariants(std::vector<std::string>& aliases,
                                        const std::string& translation) {
  const std::string text(trimmed(translation));
  if (text.empty()) return;
  const auto isSame = [&](const std::string& alias) { return lower(alias) == lower(text); };
  if (std::ranges::none_of(aliases, isSame)) aliases.push_back(text);
}

std::vector<std::array<std::string, 3>> SkillWikiLinkMap::GetMappingTable() {
  EnsureInitialized();
  std::vector<std::array<std::string, 3>> table;
  for (const LinkRule& rule : _rules)
    for (const std::string& alias : rule.aliases)
      table.push_back({alias, rule.wikiPage, rule.sourceKey});
  std::ranges::stable_sort(table, {}, [](const auto& row) { return std::pair(row[1], row[0]); });
  return table;
}

// Compares the whole text, not parts of it. The rules must be registered by now;
// ApplyLinksToRichText sees to that before it calls this.
std::string SkillWikiLinkMap::FindWikiPageForText(const std::string& text) {
  const std::string wanted = lower(trimmed(text));
  for (const LinkRule& rule : _rules)
    for (const std::string& alias : rule.aliases)
      if (lower(alias) == wanted) return rule.wikiPage;
  return "";
}

// --- Single links ---

std::string SkillWikiLinkMap::EscapeWikiLinkPart(const std::string& text) {
  // A bare bar would end the link's target and start its label. MediaWiki expands this form to a
  // bar.
  return replaceAll(text, "|", "{{!}}");
}

std::string SkillWikiLinkMap::FormatEffectWikiLink(const std::string& title,
                                                   const std::string& fallback,
                                                   const std::string& page) {
  // The same text is the section of the page and the label, so the link reaches its section only
  // if the wiki's heading equals the title.
  const std::string text = EscapeWikiLinkPart(plain(title, fallback));
  return text.empty() ? "" : "[[" + page + "#" + text + "|" + text + "]]";
}

std::string SkillWikiLinkMap::FormatSelfTitledWikiLink(const std::string& title,
                                                       const std::string& fallback) {
  const std::string text = plain(title, fallback);
  return text.empty() ? "" : "[[" + text + "|" + text + "]]";
}

std::string SkillWikiLinkMap::FormatDebuffWikiLink(const engine::Ref<Debuff>& debuff) {
  if (!debuff) return "";
  return FormatEffectWikiLink(debuff->titleLocalized.text(), debuff->name, PageNegativeEffects);
}

std::string SkillWikiLinkMap::FormatBuffWikiLink(const engine::Ref<Buff>& buff) {
  if (!buff) return "";
  return FormatEffectWikiLink(buff->titleLocalized.text(), buff->name, PagePositiveEffects);
}

std::string SkillWikiLinkMap::FormatCreatureWikiLink(const engine::Ref<Creature>& creature) {
  if (!creature) return "";
  return FormatSelfTitledWikiLink(creature->creatureLocalizedName.text(), creature->object().name);
}

// --- Links within a text ---

std::string SkillWikiLinkMap::ProtectWikiHeaderPlaceholders(const std::string& text) {
  std::string result = text;
  for (const auto& [mark, standIn] : placeholders) result = replaceAll(result, mark, standIn);
  return result;
}

std::string SkillWikiLinkMap::RestoreWikiHeaderPlaceholders(const std::string& text) {
  std::string result = text;
  for (const auto& [mark, standIn] : placeholders) result = replaceAll(result, standIn, mark);
  return result;
}

std::string SkillWikiLinkMap::ApplyLinksToRichText(const std::string& raw) {
  if (raw.empty()) return raw;
  EnsureInitialized();
  // The marks are protected first and restored last, because tags are removed both in the lambda
  // and around its result. Spans are handled while their tags still show where a coloured word
  // begins and ends.
  const std::string linked =
      ColorSpanRegex().replace(ProtectWikiHeaderPlaceholders(raw), [](const Pattern::Match& span) {
        const std::string inner = SkillWikiTextUtility::StripRichText(span.groups[1]);
        if (inner.empty()) return span.groups[0];
        // A span that is no alias as a whole becomes plain text, but words within it can still be
        // linked by ApplyLinksToPlainText.
        const std::string page = FindWikiPageForText(inner);
        // The value of the next level follows directly, so it needs a space.
        const bool isNext =
            trimmed(span.groups[1]).starts_with(CraftingForgeUI_SkillStat::richTag_arrow_right);
        // StripRichText has turned the arrow into a space and trimmed it away. For a 10 followed
        // by a span with the arrow and 15, the added space gives "10 15" instead of "1015".
        return (isNext ? " " : "") + (page.empty() ? inner : "[[" + page + "|" + inner + "]]");
      });
  return RestoreWikiHeaderPlaceholders(
      ApplyLinksToPlainText(SkillWikiTextUtility::StripRichText(linked)));
}

std::string SkillWikiLinkMap::ApplyLinksToPlainText(std::string text) {
  if (std::ranges::none_of(engine::texts::characters(text), engine::texts::isLetter)) return text;
  for (const auto& [alias, page] : _aliasesByLength) {
    if (lower(text).find(lower(alias)) == std::string::npos) continue;
    const std::string word = Pattern::escaped(alias);
    // Skips an alias that already occurs in the label of a link. Once "fire damage" is linked,
    // "fire" is skipped for the whole text, even where it stands alone.
    if (Pattern("\\[\\[[^\\]]*\\|[^\\]]*" + word + "[^\\]]*\\]\\]", Pattern::Case::Ignored)
            .find(text))
      continue;
    // Existing links stay unchanged, even if their page's name contains the word.
    text = Pattern("\\[\\[[^\\]]*\\]\\]|(?<![\\p{L}0-9])" + word + "(?![\\p{L}0-9])",
                   Pattern::Case::Ignored)
               .replace(text, [&page = page](const Pattern::Match& match) {
                 // The first alternative of the pattern takes an existing link whole, and it is
                 // returned as it was. A found word keeps its own upper and lower case as the
                 // label. It must not touch a letter or digit, so "ice" is not linked within
                 // "dice".
                 const std::string& found = match.groups[0];
                 return found.starts_with("[[") ? found : "[[" + page + "|" + found + "]]";
               });
  }
  return text;
}
