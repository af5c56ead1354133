#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "game/combat/forward.h"

// Maps words of a skill's text to pages of the Russian wiki. The words are in the language that is
// set when they are first needed.
class SkillWikiLinkMap {
 public:
  static constexpr const char* PageDamageAndDefenseTypes = "Типы урона и защиты";
  static constexpr const char* PageCreatureTypes = "Типы существ";
  static constexpr const char* PageNegativeEffects = "Негативные эффекты";
  static constexpr const char* PagePositiveEffects = "Позитивные эффекты";

  struct LinkRule {
    std::string wikiPage, sourceKey;   // the aliases are this term's texts
    std::vector<std::string> aliases;  // the longest first
  };
  struct AliasLink {
    std::string alias, wikiPage;
  };

  static std::vector<std::array<std::string, 3>> GetMappingTable();  // columns: alias, page, term

  // Links; empty if there is nothing to link
  static std::string FormatDebuffWikiLink(const engine::Ref<Debuff>& debuff);
  static std::string FormatBuffWikiLink(const engine::Ref<Buff>& buff);
  static std::string FormatCreatureWikiLink(const engine::Ref<Creature>& creature);
  static std::string FormatEffectWikiLink(const std::string& title, const std::string& fallback,
                                          const std::string& page);
  static std::string FormatSelfTitledWikiLink(const std::string& title,
                                              const std::string& fallback);
  static std::string EscapeWikiLinkPart(const std::string& text);

  static std::string ApplyLinksToRichText(const std::string& raw);  // also removes the tags
  static std::string ApplyLinksToPlainText(std::string text);
  static std::string FindWikiPageForText(const std::string& text);  // empty: no page

  // Placeholders for N and X, which would otherwise be removed with the tags.
  static std::string ProtectWikiHeaderPlaceholders(const std::string& text);
  static std::string RestoreWikiHeaderPlaceholders(const std::string& text);

 private:
  static void EnsureInitialized();
  static void RegisterDamageAndDefenseTerms();
  static void RegisterCreatureTerms();
  static void RegisterLivingCreatureConditionWord();
  static void AddRuleFromTerm(const std::string& page, const std::string& term);
  static void AddAliasVariants(std::vector<std::string>& aliases, const std::string& translation);

  static std::vector<LinkRule> _rules;
  static std::vector<AliasLink> _aliasesByLength;
  static bool _initialized;
};
