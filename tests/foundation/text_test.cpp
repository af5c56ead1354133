#include "support.h"

#include "engine/storage/texts.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/foundation/nouns.h"
#include "game/foundation/players_language.h"
#include "game/ui/kit/text_helpers.h"

using namespace engine;

namespace {

// A template of a label with one of the text helpers.
template <class Helper>
struct LabelWith {
  Ref<SceneObject> model = createTemplate("label");
  Helper& helper = (model->add<RectTransform>(), model->add<Label>(), model->add<Helper>());

  Label& shown(std::string text) {
    model->get<Label>()->text(std::move(text));
    return *spawn(model)->template get<Label>();
  }
};

}  // namespace

TEST(ReplaceText, replacesEveryKeyByTextOrFallback) {
  const struct {
    ReplaceText rule;
    std::string text, result;
  } cases[] = {{{.customResult = "x"}, "no key", "no key"},
               {{.key = "{N}", .customResult = "rat"}, "{N}, {N}!", "rat, rat!"},
               {{.key = "{N}", .customResult = "rat"}, "nothing", "nothing"},
               {{.key = "{N}"}, "a{N}b", "ab"},
               {{.key = "{N}", .colorCode = "red"}, "{N}", "<color=red></color>"},
               {{.key = "{N}", .customResult = "Rat", .textMod = ReplaceText::TextMods::ToUpper},
                "one {N}",
                "one RAT"}};
  for (const auto& c : cases) EXPECT_EQ(c.rule.Replace(c.text), c.result);
}

TEST_F(HeadlessTest, labelsAreFilledWithTranslatedTexts) {
  LabelWith<LocReplaceText> killed;
  killed.helper.replaceText = {.key = "{[NAME]}", .result = {"Items/Titles/gladius"}};
  killed.helper.prefix = "the ";
  EXPECT_EQ(killed.shown("Take {[NAME]}").text(), "Take the Gladius");

  LabelWith<LocalizedList> list;
  list.helper._data = {{{"Items/Titles/gladius"}, {"Items/Titles/mace"}}, true};
  EXPECT_EQ(list.shown("old").text(), "Gladius Mace ");

  LabelWith<LocalizedParams> needs;
  needs.helper._id = "ITEM";
  needs.helper._translatedValue = {"Items/Titles/mace"};
  EXPECT_EQ(needs.shown("Needs {[ITEM]}").text(), "Needs Mace");
}

TEST_F(HeadlessTest, dotsGrowAndBeginAnew) {
  LabelWith<AddTextRoutine> loading;
  const Label& label = loading.shown("Digging");
  std::vector<std::size_t> dots;
  game.run(0.15);
  for (int i = 0; i < 6; ++i) {
    dots.push_back(label.text().size() - 7);
    game.run(0.3);
  }
  EXPECT_EQ(dots, (std::vector<std::size_t>{1, 2, 3, 4, 1, 2}));
}

TEST_F(HeadlessTest, panelsGrowWithTheirText) {
  LabelWith<AdjustSizeToText> panel;
  panel.helper.updateDelay = 0.1f;
  const Label& label = panel.shown("one\ntwo\nthree\nfour\nfive\nsix\nseven\neight");
  const auto rect = label.object().get<RectTransform>();
  EXPECT_FLOAT_EQ(rect->realSize().y, 100);
  game.run(0.2);
  EXPECT_GT(rect->realSize().y, 110);
  EXPECT_FLOAT_EQ(rect->realSize().y, label.preferredHeight(100));
}

TEST_F(HeadlessTest, nounsAgreeWithTheirNumbers) {
  constexpr int numbers[] = {1, 2, 5, 11, 21, 22, 112};
  const struct {
    const char *language, *gems;
  } cases[] = {{"en", "gem gems gems gems gems gems gems"},
               {"de",
                "Edelstein Edelsteine Edelsteine Edelsteine Edelsteine Edelsteine "
                "Edelsteine"},
               {"ru", "самоцвет самоцвета самоцветов самоцветов самоцвет самоцвета самоцветов"},
               {"uk", "самоцвіт самоцвіти самоцвітів самоцвітів самоцвіт самоцвіти самоцвітів"},
               {"pt-BR", "gema gemas gemas gemas gemas gemas gemas"}};
  for (const auto& [language, gems] : cases) {
    engine::texts::language(language);
    std::string all;
    for (const int number : numbers)
      all += (all.empty() ? "" : " ") + pluralForm(number, "UI/Words/forGems");
    EXPECT_EQ(all, gems);
  }
}

TEST_F(HeadlessTest, namesAfterAdjectivesKeepTheirCapitalInEnglishAndGerman) {
  for (const auto& [language, name] :
       {std::pair("en", "Ёж"), {"de", "Ёж"}, {"ru", "ёж"}, {"uk", "ёж"}, {"pt-BR", "ёж"}}) {
    engine::texts::language(language);
    EXPECT_EQ(nameInside("Ёж"), name) << language;
    EXPECT_EQ(nameInside("Дед Мороз"), "Дед Мороз") << language;
  }
}

TEST_F(HeadlessTest, quotedTextsAreReadInThePlayersLanguage) {
  const std::string unknown = "Этого никто не говорит {0";
  std::string endless = "Папка 1";
  for (int i = 0; i < 50'000; ++i) endless += " → я";
  const struct {
    std::string text, german;
  } cases[] = {{"Событие", "Ereignis"},
               {"Событие 12", "Ereignis 12"},
               {"Не удалось загрузить .qdm: Пустая строка JSON.",
                "Die Karte lässt sich nicht öffnen: Der JSON-Text ist leer."},
               {"Редактирование: Босс", "Bearbeitet wird: Босс"},
               {"Событие на мосту", "Событие на мосту"},  // a title given by the map's author
               {"Trigger #0 [Папка 1] (id: a) | Место: Дерево действий → шаг 2: If → ветка Then → "
                "шаг 1: <пустой узел> | Пустой узел в дереве действий. [ref: flow[0]]",
                "Trigger #0 [Папка 1] (id: a) | Ort: Aktionsbaum → Schritt 2: If → Zweig Then → "
                "Schritt 1: <leerer Knoten> | Der Aktionsbaum hat einen leeren Knoten. "
                "[ref: flow[0]]"},
               {endless, endless},
               {"Папка 1\n" + unknown + "\nПапка", "Ordner 1\n" + unknown + "\nOrdner"},
               {"Event 3", "Event 3"}};
  engine::texts::language("de");
  for (const auto& [text, german] : cases) EXPECT_EQ(inPlayersLanguage(text), german);
  engine::texts::language("ru");
  for (const auto& [text, german] : cases) EXPECT_EQ(inPlayersLanguage(text), text);

  const std::string summary = "1. Если [Global] <color=yellow>Count</color> Equal 1";
  const std::pair<const char*, const char*> tongues[] = {
      {"de", "1. Wenn [Global] <color=yellow>Count</color> = 1"},
      {"ru", "1. Если [Глобальная] <color=yellow>Count</color> = 1"},
      {"en", "1. If [Global] <color=yellow>Count</color> Equal 1"}};
  for (const auto& [tongue, said] : tongues) {
    engine::texts::language(tongue);
    EXPECT_EQ(inPlayersLanguage(summary), said);
  }
}
