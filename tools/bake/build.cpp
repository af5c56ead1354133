/*
 * Turns recipes into the pictures, sounds, fonts and index of the output folder, and makes only
 * what the cache lacks. run() first lists the work with a key for each result, then makes missing
 * sounds and pictures on several threads, and goes on to atlases and output only if no recipe
 * failed. The steps hand their results on through the cache, by key. The lists of work are filled
 * before threads start on them and then only read; threads add to the mistakes under a lock.
 */
#include "tools/bake/build.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <mutex>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "tools/bake/atlas.h"
#include "tools/bake/cache.h"
#include "tools/bake/drawing/canvas.h"
#include "tools/bake/drawing/painters.h"
#include "tools/bake/icons.h"
#include "tools/bake/jobs.h"
#include "tools/bake/recipes.h"
#include "tools/bake/sheet.h"
#include "tools/bake/sound/music.h"
#include "tools/bake/sound/synth.h"

namespace bake {
namespace {

using nlohmann::json;

// The key depends on the tool, the icons and the recipe's fields, but not on its name, so recipes
// with equal fields share one result.
struct Work {
  Recipe recipe;
  Key key;
};

struct SoundWork {
  Recipe recipe;
  bool isMusic;
  int variant;
  std::string file;
  Key key;
};

// Points into Build::pictures, which must not grow any more once atlases are grouped.
struct AtlasWork {
  std::string name;
  std::vector<const Work*> pictures;
  Key key;
};

class Build {
 public:
  explicit Build(const Options& chosen)
      : options(chosen), cache(options.cache), output(options.out), icons(options.icons) {}

  Summary run() {
    // The running program is part of the keys, so a changed tool makes pictures and sounds again.
    tool = Key(readFile("/proc/self/exe"));
    useFont(options.fonts +
            "/@expo-google-fonts/alegreya-sans/800ExtraBold/AlegreyaSans_800ExtraBold.ttf");
    const Key iconKey = tool.with(readFile(options.icons));
    for (Recipe& recipe : readRecipes(options.content + "/art", "icon"))
      pictures.push_back({recipe, iconKey.with(recipe.fields)});
    groupByAtlas();
    listSounds();
    makeSounds();
    makePictures();
    // Nothing in the output folder has changed up to here, so mistakes leave the last build as it
    // was. What succeeded stays in the cache for the next run.
    if (!mistakes.empty()) throw std::runtime_error(mistakes);
    makeAtlases();
    writeIndex();
    placeSounds();
    copyFonts();
    // Must follow every place(), because it removes files of the last build that were not placed
    // again.
    output.finish();
    if (!options.sheet.empty()) showAll();
    if (summary.filesChanged = output.changed(); summary.filesChanged) cache.forgetUnused();
    return summary;
  }

 private:
  void groupByAtlas() {
    std::map<std::string, AtlasWork> byName;
    for (const Work& picture : pictures) {
      AtlasWork& atlas = byName[picture.recipe.group];
      atlas.name = picture.recipe.group;
      atlas.pictures.push_back(&picture);
      // Names count as well, because the atlas's part of the index contains them.
      atlas.key = atlas.key.with(picture.recipe.name).with(picture.key);
    }
    for (auto& [name, atlas] : byName) atlases.push_back(std::move(atlas));
  }

  void makePictures() {
    summary.pictures = int(pictures.size());
    std::vector<const Work*> missing;
    // A finished atlas needs none of its pictures, even if they are gone from the cache.
    for (const AtlasWork& atlas : atlases)
      if (!cache.has(atlas.key))
        for (const Work* picture : atlas.pictures)
          if (!cache.has(picture->key)) missing.push_back(picture);
    summary.picturesMade = int(missing.size());
    inParallel(missing.size(), options.threads, [&](size_t i) { makePicture(*missing[i]); });
  }

  // Catches errors here, so that a bad recipe is reported with its name and the others still get
  // done.
  void makePicture(const Work& work) try {
    const Fields fields(work.recipe.fields);
    Picture picture = paint(fields, icons);
    fields.expectAllRead();
    // A wrapping picture keeps its full size, since its opposite edges must meet.
    if (!picture.wrap) picture.trim();
    cache.write(work.key, pack(picture));
  } catch (const std::exception& error) {
    report(work.recipe, error);
  }

  void report(const Recipe& recipe, const std::exception& error) {
    const std::lock_guard lock(reporting);
    mistakes += recipe.file + ": \"" + recipe.name + "\": " + error.what() + "\n";
  }

  // A sound with several variants gives one file for each: NAME_1, NAME_2…
  void listSounds() {
    for (Recipe& recipe : readRecipes(options.content + "/sounds", "")) try {
        const Fields fields(recipe.fields);
        const int variants = int(fields.number("variants", 1));
        for (int i = 1; i <= variants; i++) {
          const std::string number = variants > 1 ? "_" + std::to_string(i) : "";
          // A field "chords" marks the recipe as music, which makeSound composes instead of
          // synthesising.
          sounds.push_back({recipe, fields.has("chords"), i,
                            "sounds/" + recipe.name + number + ".ogg",
                            tool.with(recipe.fields).with(number)});
        }
      } catch (const std::exception& error) {
        report(recipe, error);
      }
  }

  void makeSounds() {
    std::vector<const SoundWork*> missing;
    for (const SoundWork& sound : sounds)
      if (!cache.has(sound.key)) missing.push_back(&sound);
    // Music first: it takes longest, and the others can be built meanwhile.
    std::stable_partition(missing.begin(), missing.end(),
                          [](const SoundWork* sound) { return sound->isMusic; });
    summary.sounds = int(sounds.size());
    summary.soundsMade = int(missing.size());
    inParallel(missing.size(), options.threads, [&](size_t i) { makeSound(*missing[i]); });
  }

  void placeSounds() {
    for (const SoundWork& sound : sounds) output.place(sound.file, sound.key, cache);
  }

  // The encoder can exceed full scale at loud hits.
  static std::string encode(Audio& audio, float quality) {
    std::string bytes = ogg(audio, quality);
    // Measures the decoded result, not the samples put in. A peak of 1.1 scales the audio by 0.95
    // / 1.1 = 0.86, which aims at 0.95 and so leaves some room below the limit of 0.98; then it is
    // encoded and measured again.
    for (float high = peak(readOgg(bytes)); high > 0.98f; high = peak(readOgg(bytes))) {
      for (Wave& wave : audio.channels)
        for (float& sample : wave) sample *= 0.95f / high;
      bytes = ogg(audio, quality);
    }
    return bytes;
  }

  void makeSound(const SoundWork& work) try {
    const Fields fields(work.recipe.fields);
    // Counts the field as read: listSounds used it from its own Fields, and expectAllRead would
    // complain here.
    fields.has("variants");
    Audio audio = work.isMusic ? compose(fields) : finish(fields, synthesise(fields, work.variant));
    fields.expectAllRead();
    cache.write(work.key, encode(audio, work.isMusic ? 0.4f : 0.5f));
  } catch (const std::exception& error) {
    report(work.recipe, error);
  }

  // The cache stores an atlas's part of the index by its key, and each page by a key of its own.
  void makeAtlases() {
    inParallel(atlases.size(), options.threads, [&](size_t i) {
      const AtlasWork& work = atlases[i];
      if (cache.has(work.key)) return;
      std::vector<AtlasEntry> entries;
      // makePictures has put these into the cache, as it makes what is missing for every atlas
      // without a finished entry.
      for (const Work* picture : work.pictures)
        entries.push_back({picture->recipe.name, unpack(cache.read(picture->key))});
      const Atlas atlas = buildAtlas(std::move(entries));
      json pages = json::array();
      for (const AtlasPage& page : atlas.pages) {
        const std::string number = std::to_string(pages.size());
        json files;
        for (const auto& [kind, bytes] :
             {std::pair{"colour", &page.colour}, {"normal", &page.normal}})
          if (!bytes->empty()) {
            files[kind] = "atlas/" + work.name + "_" + number +
                          (bytes == &page.normal ? "_normal" : "") + ".tex";
            cache.write(pageKey(work, files[kind]), *bytes);
          }
        pages.push_back(files);
      }
      // Written after the pages, so that an interrupted build leaves no finished entry whose pages
      // were never stored.
      cache.write(work.key,
                  json{{"pages", pages}, {"pictures", json::parse(atlas.pictures)}}.dump());
    });
  }

  // Can be worked out from the file name in the index, so page keys need not be stored.
  static Key pageKey(const AtlasWork& work, const std::string& file) { return work.key.with(file); }

  void writeIndex() {
    Key key = tool;
    for (const AtlasWork& work : atlases) key = key.with(work.name).with(work.key);
    // Joined as text, because each part is JSON already. Every atlas gets a line of its own.
    std::string index = "{\"atlases\":{";
    for (const AtlasWork& work : atlases) {
      const std::string part = cache.read(work.key);
      const json parsed = json::parse(part);
      for (const auto& page : parsed["pages"])
        for (const std::string file : page) output.place(file, pageKey(work, file), cache);
      index += (&work == &atlases[0] ? "\n\"" : ",\n\"") + work.name + "\":" + part;
    }
    if (!cache.has(key)) cache.write(key, index + "}}\n");
    output.place("pictures.json", key, cache);
  }

  void showAll() {
    std::vector<SheetSection> sections;
    for (const AtlasWork& atlas : atlases) {
      SheetSection& section = sections.emplace_back(SheetSection{atlas.name, {}});
      for (const Work* picture : atlas.pictures) {
        // Missing if makePictures skipped it because its atlas was finished.
        if (!cache.has(picture->key)) makePicture(*picture);
        section.pictures.push_back({picture->recipe.name, unpack(cache.read(picture->key))});
      }
    }
    drawSheet(sections, options.sheet);
  }

  void copyFonts() {
    const std::pair<const char*, const char*> files[] = {
        {"title.ttf", "philosopher/700Bold/Philosopher_700Bold.ttf"},
        {"text.ttf", "alegreya-sans/700Bold/AlegreyaSans_700Bold.ttf"},
        {"prose.ttf", "alegreya-sans/500Medium/AlegreyaSans_500Medium.ttf"},
        {"strong.ttf", "alegreya-sans/800ExtraBold/AlegreyaSans_800ExtraBold.ttf"},
        {"title-licence.txt", "philosopher/LICENSE_FONT"},
        {"text-licence.txt", "alegreya-sans/LICENSE_FONT"}};
    for (const auto& [name, source] : files) {
      const std::string bytes = readFile(options.fonts + "/@expo-google-fonts/" + source);
      // Depends on the contents alone, so a changed tool does not replace the fonts.
      const Key key(bytes);
      if (!cache.has(key)) cache.write(key, bytes);
      output.place(std::string("fonts/") + name, key, cache);
    }
  }

  // Must be declared before cache, output and icons, whose initialisers read it.
  Options options;
  Cache cache;
  Output output;
  Icons icons;
  Key tool;
  std::vector<Work> pictures;
  std::vector<AtlasWork> atlases;
  std::vector<SoundWork> sounds;
  Summary summary;
  std::mutex reporting;
  std::string mistakes;
};

}  // namespace

Summary build(const Options& options) { return Build(options).run(); }

}  // namespace bake
