// All cards with descriptions, at each level and in every language. Other tests measure whether
// they are true: skill_promises_test, gear_powers_test, perk_effects_test and building_gains_test.

#include "engine/storage/pattern.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/camp/people/pet_skills.h"
#include "game/combat/effects/effect_asset.h"
#include "game/flow/tower/tower_mods.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_db.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/behaviour_db.h"
#include "game/skills/levels.h"
#include "game/ui/rows/item_effect_container.h"
#include "tests/ui/class_panels.h"

using engine::Ref;
using engine::SceneObject;
using engine::texts::Pattern;
using engine::texts::translate;

namespace {

// Keeps only the visible text, so that digits and slashes inside markup are not taken for a card's
// numbers or for a term.
std::string plain(const std::string& text) { return engine::parseRichText(text).text; }

// Returns a text's numbers, sorted because their order depends on the language.
std::vector<std::string> numbersIn(const std::string& text) {
  // A separator counts only between digits: "1,5." gives "1,5", which becomes "1.5" below, so a
  // decimal comma equals a decimal point and a closing full stop is left out.
  static const Pattern number(R"(\d+([.,]\d+)*)");
  std::vector<std::string> all;
  // Goes on behind the last match. A match has at least one digit, so the search moves forward
  // each time and ends.
  for (auto at = number.find(text); at; at = number.find(text, at->begin + at->length))
    all.push_back(replaceAll(at->groups[0], ",", "."));
  std::ranges::sort(all);
  return all;
}

// Returns what is wrong with a card's text; empty if nothing is.
std::string faultIn(const std::string& text, const std::string& inEnglish) {
  // A term is a path such as "Tower/Mods", which no player should see. The second pattern finds
  // "0%", "0 %" and "0 gold", but not "10%", "0.5" or "1.0 s", because the zero must not follow a
  // digit, a point or a comma.
  static const Pattern term(R"([A-Za-z]{3,}/[A-Za-z_]{3,})"), nothing(R"((^|[^\d.,])0( ?%| \S))");
  if (engine::texts::isBlank(text)) return "says nothing";
  if (text.find_first_of("{}") != text.npos) return "leaves a place open";
  if (term.find(text)) return "shows a term";
  if (nothing.find(text)) return "tells of nothing";
  if (numbersIn(text) != numbersIn(inEnglish)) return "has other numbers than in English";
  // Names and other short texts may be the same in two languages, so only texts of more than 30
  // characters must differ from English.
  const bool isProse = engine::texts::length(text) > 30;
  if (isProse && text == inEnglish && engine::texts::language() != "en") return "is in English";
  return "";
}

}  // namespace

// Gathers the texts of cards in `all` and checks them language by language. A test passes
// expectThatAllCanBeRead a function that calls the add methods; it runs once per language, and
// each text is compared with its English partner by faultIn. Texts come from the assets themselves
// or from the labels of real panels and rows. Those that need `canvas` or `details` can be read
// only after open.
class Cards : public ClassPanels {
 protected:
  // A title and its description may share a name. Equal keys keep the order in which they were
  // added, and the pairing with English relies on that.
  std::multimap<std::string, std::string> all;  // texts by the names of their cards
  Ref<SceneObject> canvas;
  Ref<CharSkillDetails> details;

  void open(CharacterClasses kind) {
    enterAs(kind);
    canvas = engine::createObject("canvas");
    canvas->add<engine::RectTransform>();
    canvas->add<engine::Canvas>();
    details = engine::spawn(engine::resources::find<SceneObject>("ui/sheet/skill_details"), canvas)
                  ->get<CharSkillDetails>();
  }

  void add(const std::string& name, const std::string& text) { all.emplace(name, plain(text)); }

  // Levels only differ in their numbers, so all of them are checked in English only.
  void addLevels(const std::string& name, int count, const std::function<std::string(int)>& text) {
    // With a count of 5, English adds "x 1" to "x 5" and other languages add "x 5" alone, which
    // still finds its partner by name. The count must be at least 1, or other languages would
    // start at level -1.
    for (int lvl = engine::texts::language() == "en" ? 0 : count - 1; lvl < count; ++lvl)
      add(name + " " + std::to_string(lvl + 1), text(lvl));
  }

  void addPerks() {
    for (const auto& perk : PassiveSkillsDatabase::GetSkillsArray()) {
      // Levels start at 0, so a highest level of 4 makes five cards.
      addLevels(perk->name, perk->maxLvl() + 1, [&](int lvl) {
        return perk->GetTitle() + "\n" + perk->GetDescription(lvl, lvl > 0, true);
      });
      if (!perk->penaltyValue.effects.empty()) add(perk->name, perk->GetPenaltyDescription());
    }
    for (const auto& bonus : PassiveSkillsDatabase::GetBonusesArray())
      add(bonus->name, bonus->GetTitle() + "\n" + bonus->GetDescription(false));
  }

  template <class... Filling>
  std::string row(const Filling&... filling) {
    // Fills a real row and reads its labels, so the text is what the row shows, not only what the
    // effect returns.
    const auto row =
        engine::spawn(engine::resources::find<SceneObject>("ui/rows/effect_row"), canvas)
            ->get<ItemEffectContainer>();
    row->Initialize(filling...);
    const std::string text = row->label_Title->text() + "\n" + row->label_Descr->text();
    // The text has been copied by now. Without this, rows would pile up on the canvas with each
    // effect and language.
    engine::destroy(Ref(&row->object()));
    return text;
  }

  void addPowers() {
    for (const auto& effect : engine::resources::all<ItemEffect>()) {
      const std::string name = engine::resources::pathOf(*effect);
      if (const auto curse = engine::as<ItemEffectCurse>(effect)) {
        add(name, row(curse, std::string()));
      } else if (const auto artifact = engine::as<ItemEffectArtifact>(effect)) {
        // An artifact without custom levels still has one card.
        addLevels(name, std::max(int(artifact->customLvls.size()), 1), [&](int lvl) {
          // The level is set on a copy, since the loaded asset is shared and is read again for the
          // next level and language.
          const auto own = engine::clone(artifact);
          own->customLvl = lvl;
          // The call is made for what it does to the copy, as its result is not used. An empty
          // list has no index 0.
          if (const auto ring = engine::as<ItemEffectArt_RingSkill>(own))
            if (!ring->allAvailableSkills.empty()) ring->GetSkillByIndex(0);
          return row(Ref<ItemEffect>(own), std::string());
        });
      } else {
        addLevels(name, 5,
                  [&](int lvl) { return effect->GetTitle() + "\n" + effect->GetDescription(lvl); });
      }
    }
    for (const auto& item : engine::resources::all<SO_ItemUsable>())
      if (item->effect) add(item->name, row(item->effect, 1.f, false, true, 1.f));
  }

  void addCompanions() {
    for (const auto& skill : PetSkillsDB::Instance()->allSkills)
      addLevels(skill->name, skill->MaxLvl() + 1,
                [&](int lvl) { return skill->GetTitle(lvl) + "\n" + skill->GetDescription(lvl); });
  }

  void addTower() {
    for (const auto& mod : TowerModsDB::Instance()->GetAllMods()) {
      const std::string name = engine::enumName(mod->modType);
      add("Tower " + name, translate("Tower/Mods/mod_title_" + name));
      add("Tower " + name, translate("Tower/Mods/mod_dsc_" + name));
    }
  }

  template <class Behaviours>
  void addBehaviours(const Behaviours& known) {
    for (const auto& [behaviour, data] : known) {
      const std::string name = engine::enumName(behaviour);
      add(name, AIBehaviorData::Title(name).text());
      add(name, AIBehaviorData::Description(name).text());
    }
  }

  void addBestiary() {
    for (const auto& mob : engine::resources::all<Mob>()) {
      // The description is looked up by the id, so a mob without one has no text to find.
      if (mob->locations.empty() || mob->creatureID.empty()) continue;
      add(mob->creatureID, mob->creatureLocalizedName.text());
      add(mob->creatureID, translate("Bestiary/MobsDescriptions/dscr_" + mob->creatureID));
    }
    const auto known = engine::resources::find<AIBehaviorDatabase>("DB/Behaviours");
    addBehaviours(known->behaviors);
    addBehaviours(known->behaviorsAdditional);
    // Value 0 is left out. All these texts share one name, so only their order pairs them with
    // English.
    for (int affix = 1; affix < int(MobUppers::_endValue); ++affix)
      for (const char* form : {"", "_fem"})
        add("affix", translate("Bestiary/MobsUppers/" + engine::enumName(MobUppers(affix)) + form));
  }

  // Refills the one shared panel, so its texts are collected before the next call replaces them.
  std::string skillCard(const Ref<CharacterSkill>& skill, int lvl) {
    SkillHolder holder{skill, lvl, CharacterStats::_null};
    details->Initialize(hero, &holder, 0, lastSkillLevel);
    std::string text = details->title->text() + "\n" + details->description->text() + "\n";
    // Rows that are switched off are not part of the visible card.
    for (const auto* row : details->upgradesRoot->children())
      if (row->isActive()) text += read(*row) + "\n";
    return text;
  }

  // `fill` must add the same names in the same order in each language, though it may leave out
  // names outside English. The first language must be English, because its texts become the
  // measure for the others.
  void expectThatAllCanBeRead(const std::function<void()>& fill) {
    std::multimap<std::string, std::string> inEnglish;
    for (std::size_t i = 0; i < engine::texts::languages().size(); ++i) {
      engine::texts::language(engine::texts::languages()[i]);
      FileBasedPrefs::SetInt("lang", int(i));
      all.clear();
      fill();
      if (i == 0) inEnglish = all;
      auto english = inEnglish.begin();
      // English names without a partner are skipped: for "x 5" alone, the walk passes "x 1" to "x
      // 4". Stepping on after each pair matches a second text of the same name with the second
      // English one.
      for (const auto& [name, text] : all) {
        // Both lists are sorted by name.
        while (english != inEnglish.end() && english->first != name) ++english;
        ASSERT_NE(english, inEnglish.end()) << name;
        EXPECT_EQ(faultIn(text, english->second), "")
            << name << ", " << engine::texts::language() << ": " << text;
        ++english;
      }
    }
    // ofSkills goes on reading cards after this. In another language, faultIn would report its
    // long texts as English, since it compares them with themselves.
    engine::texts::language("en");
    FileBasedPrefs::SetInt("lang", 0);
  }
};

TEST_F(Cards, ofAllThatHasLevels) {
  open(CharacterClasses::WARRIOR);
  FileBasedPrefs::SetInt("bld_perkLvls", 10);
  // If a blessing's title has numbers, its value must be one of them; titles without numbers pass.
  for (const auto& blessing : engine::resources::all<IEffect>())
    if (const auto numbers = numbersIn(blessing->titleLocalized.text()); !numbers.empty())
      EXPECT_NE(std::ranges::find(numbers, engine::texts::number(blessing->value())), numbers.end())
          << blessing->titleLocalized.text();
  expectThatAllCanBeRead([&] {
    addPerks();
    addPowers();
    addCompanions();
    addTower();
    addBestiary();
  });
}

// Levels whose texts differ only in numbers are not read in other languages.
TEST_F(Cards, ofSkills) {
  // A change such as "+10% > +15%" becomes a single "#", so it counts as the same wording as a
  // plain "10%".
  static const Pattern digits(R"([+-]?[\d.]+%?( > [+-]?[\d.]+%?)?)");
  std::vector<std::pair<Ref<CharacterSkill>, int>> worded;
  for (int kind = 0; kind < 6; ++kind) {
    open(CharacterClasses(kind));
    // Skills of the class before must not be shown for the new hero.
    worded.clear();
    for (const auto& skill : engine::resources::all<CharacterSkill>()) {
      if (skill->mainClass != CharacterClasses(kind)) continue;
      std::string last;
      for (int lvl = 0; lvl <= lastSkillLevel; ++lvl) {
        const std::string text = skillCard(skill, lvl);
        // Compared with itself, a text can only fail the checks for blank text, open places, terms
        // and zeros.
        EXPECT_EQ(faultIn(text, text), "") << skill->name << " " << lvl << ": " << text;
        const std::string wording = digits.replace(text, "#");
        // `last` starts empty, so level 0 is always taken. After that, a level is taken only if
        // its wording differs from the level just before it.
        if (wording != std::exchange(last, wording)) worded.emplace_back(skill, lvl);
      }
    }
    expectThatAllCanBeRead([&] {
      for (const auto& [skill, lvl] : worded)
        add(skill->name + " " + std::to_string(lvl), skillCard(skill, lvl));
    });
  }
}

TEST_F(Cards, ofBuildings) {
  engine::scenes::load("Base");
  game.run(1);
  BaseManager& camp = *BaseManager::Instance;
  expectThatAllCanBeRead([&] {
    for (std::size_t i = 0; i < camp.buildingsDB.size(); ++i) {
      const Building& building = *camp.buildingsDB[i];
      building.get<engine::Button>()->interactable(true);  // also those that cannot be built yet
      // All buildings share the camp's labels, so each one is selected and read before the next.
      camp.ButtBuilding(int(i));
      add(building.nameID, camp.nameText->text());
      add(building.nameID, camp.descText->text());
      // The text is read before each step forward, so the first one read is what the selection
      // itself shows.
      for (int lvl = 0; lvl < building.highestLevel(); ++lvl, camp.UpgText_Change(true))
        add(building.nameID + " " + std::to_string(lvl + 1), camp.updText->text());
    }
  });
}
