/*
 * Moves a map's properties between the editor's state and an editable draft, and decides whether
 * two drafts differ. Loading copies the manifest texts from the manager and the size and settings
 * from the map; applying first normalizes the draft and then writes both back. The text helpers
 * give one form to titles, languages and tags, and the comparison uses the same helpers, so that
 * differences in spacing alone do not count as changes to them.
 */
#include "game/editor/properties/map_draft.h"

#include "engine/storage/json.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/editor/core/editor_manager.h"
#include "game/foundation/lists.h"
#include "game/foundation/players_language.h"
#include "game/maps/file/sanitise.h"
#include "game/maps/model/map_model.h"

using Draft = MapPropertiesDraft;
using engine::texts::lower;
using engine::texts::trimmedCopy;

Draft Draft::LoadFromEditorState(const Editor& manager, const Map& map) {
  Draft draft;
  if (!manager) return draft;
  draft.Title = manager->MapManifestTitle;
  draft.Description = manager->MapManifestDescription;
  draft.Author = manager->MapManifestAuthor;
  draft.BaseLanguage = manager->MapManifestBaseLanguage;
  draft.TagsCsv = TagsListToCsv(manager->MapManifestTags);
  draft.Difficulty = manager->MapManifestDifficulty.value_or("");
  draft.EstimatedMinutes = manager->MapManifestEstimatedMinutes;
  draft.MapId = manager->MapManifestId;
  draft.CreatedAtUtc = manager->MapCreatedAtUtc;
  draft.UpdatedAtUtc = manager->MapUpdatedAtUtc;
  // Without a map, the manifest texts are still loaded, while size, layers and settings keep their
  // defaults.
  if (!map) return draft;
  draft.Width = QuarrydeepMap::cellsInside(map->SizeX());
  draft.Height = QuarrydeepMap::cellsInside(map->SizeY());
  draft.LayersCount = map->LayersCountCurrent();
  draft.MapSettings = map->scenarioData.EnsureMapSettings().Clone();
  return draft;
}

void Draft::ApplyToEditorState(const Editor& manager, const Map& map) {
  if (!manager) return;
  // Normalizes this draft itself and not a copy, so after applying, the draft holds the same title
  // and language as the manager.
  PrepareEditableSnapshot();
  manager->MapManifestTitle = Title;
  manager->MapManifestDescription = Description;
  manager->MapManifestAuthor = Author;
  manager->MapManifestBaseLanguage = BaseLanguage;
  manager->MapManifestTags = ParseTagsCsv(TagsCsv);
  const std::string difficulty = trimmedCopy(Difficulty);
  // The reverse of value_or("") when loading: a blank difficulty is stored as not set, not as an
  // empty text.
  manager->MapManifestDifficulty =
      difficulty.empty() ? std::optional<std::string>() : std::optional(difficulty);
  manager->MapManifestEstimatedMinutes = EstimatedMinutes;
  if (!map) return;
  map->scenarioData.EnsureMapSettings().CopyFrom(MapSettings);
  map->MarkEditorSessionDirty();
}

void Draft::PrepareEditableSnapshot() {
  Title = NormalizeManifestTitle(Title);
  BaseLanguage = NormalizeManifestBaseLanguage(BaseLanguage);
  QD_MapScenarioSettingsMigrator::EnsureNestedDefaults(MapSettings, QD_MapAutoFixes::Off);
  QD_MapEnvironmentSettingsSanitizer::Sanitize(MapSettings.environmentSettings, nullptr,
                                               QD_MapAutoFixes::On);
  QD_MapStartSettingsSanitizer::Sanitize(MapSettings.startSettings, nullptr, QD_MapAutoFixes::On);
  QD_MapRulesSettingsSanitizer::Sanitize(MapSettings.rulesSettings, nullptr, QD_MapAutoFixes::Off,
                                         nullptr);
}

Draft Draft::Clone() const {
  Draft copy = *this;
  // The settings go through their own Clone, so that a baseline stays as it was while the draft is
  // edited.
  copy.MapSettings = MapSettings.Clone();
  return copy;
}

bool Draft::ContentEquals(const Draft& other) const {
  // The title is compared with its case; language, tags and difficulty are compared without it.
  // Tags "a;b" equal "A, b", but "b, a" differs because the order counts. Settings are compared as
  // saved JSON, so only what is written there can make a difference.
  return NormalizeManifestTitle(Title) == NormalizeManifestTitle(other.Title) &&
         Description == other.Description && Author == other.Author &&
         lower(NormalizeManifestBaseLanguage(BaseLanguage)) ==
             lower(NormalizeManifestBaseLanguage(other.BaseLanguage)) &&
         lower(NormalizeTagsCsv(TagsCsv)) == lower(NormalizeTagsCsv(other.TagsCsv)) &&
         lower(Difficulty) == lower(other.Difficulty) &&
         EstimatedMinutes == other.EstimatedMinutes &&
         engine::json::saveMap(MapSettings) == engine::json::saveMap(other.MapSettings);
}

// --- Texts ---

std::string Draft::NormalizeManifestTitle(const std::string& title) {
  const std::string text = trimmedCopy(title);
  // The fallback is in the player's language, so it can differ from the literal default of Title.
  return text.empty() ? inPlayersLanguage("Untitled") : text;
}

std::string Draft::NormalizeManifestBaseLanguage(const std::string& language) {
  const std::string text = trimmedCopy(language);
  return text.empty() ? "ru" : text;
}

std::string Draft::TagsListToCsv(const std::vector<std::string>& tags) {
  std::string csv;
  // Blank tags are dropped. A tag that contains a comma or semicolon would come back from
  // ParseTagsCsv as several tags.
  for (const std::string& tag : tags)
    if (const std::string text = trimmedCopy(tag); !text.empty())
      csv += (csv.empty() ? "" : ", ") + text;
  return csv;
}

std::vector<std::string> Draft::ParseTagsCsv(const std::string& csv) {
  std::vector<std::string> tags;
  // Takes "a, b" (size 4) as follows: begin 0 finds the comma at 1 and gives "a"; begin 2 finds
  // none, so end becomes 4 and gives "b"; begin 5 ends the loop. With begin equal to the size,
  // substr still works and gives an empty tag, which is skipped.
  for (std::size_t begin = 0; begin <= csv.size();) {
    const std::size_t end = std::min(csv.find_first_of(",;", begin), csv.size());
    const std::string tag = trimmedCopy(csv.substr(begin, end - begin));
    // A repeated tag is skipped, so the first one keeps its place.
    if (!tag.empty() && !contains(tags, tag)) tags.push_back(tag);
    begin = end + 1;
  }
  return tags;
}

std::string Draft::NormalizeTagsCsv(const std::string& csv) {
  // The round trip removes blanks and repeats and unifies separators: "a;b ,a" becomes "a, b".
  return TagsListToCsv(ParseTagsCsv(csv));
}
