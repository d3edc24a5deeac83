#include <fstream>
#include <regex>

#include "engine/blueprint.hpp"
#include "engine/files.hpp"
#include "engine/theme.hpp"
#include "tools/command.hpp"

using namespace engine;
namespace fs = std::filesystem;

struct Spoken {
  std::string file;
  int line;
  std::string text;
  auto operator<=>(const Spoken&) const = default;
};
using Texts = std::set<Spoken>;

static bool IsSentence(const std::string& text) {
  static const std::regex words(R"([A-Z0-9{<+"'].*[a-z}>!?.].* .*|[A-Z].* [a-z].*)");
  return std::regex_match(text, words);
}

static bool HasWords(const std::string& text) {
  static const std::regex tags("<[^>]*>|\\\\.|[{][^}]*[}]");
  const std::string plain = std::regex_replace(text, tags, "");
  return std::any_of(plain.begin(), plain.end(), [](unsigned char c) { return std::isalpha(c) || c > 127; });
}

// Fields for rich text are read by players, others when they hold more than a name.
static void AddTexts(const Blueprint& b, Texts& texts) {
  for (auto& type : b.components) {
    const auto component = type.make();
    FieldList fields(component.get());
    component->ListFields(fields);
    for (auto& value : b.values)
      if (const auto* field = fields.Find(value.name, Field::Value); field && !value.text.empty())
        if (*field->type == typeid(Rich) || (*field->type == typeid(std::string) && IsSentence(value.text)) ||
            value.name == "options")
          texts.insert({*value.where.file, value.where.line, value.text});
  }
  for (auto& child : b.children) AddTexts(child, texts);
}

// What code and data say: sentences between quotes, but not those for logs and developers.
static void AddQuoted(const fs::path& file, Texts& texts) {
  static const std::regex quoted(R"re("((?:[^"\\]|\\.)*)")re"), shown(R"(->text = |SetText\()");
  static const std::regex aside(
      R"(Log|Note\(|throw|Refuse|Error\(|Failure\(|_argument|Report\(|#include|^ *//|Tag\(|messages \+=|START_|SELECT |INSERT |UPDATE |DELETE |CREATE |\[\{\}\])");
  std::ifstream in(file);
  std::string line;
  for (int number = 1; std::getline(in, line); ++number) {
    if (std::regex_search(line, aside)) continue;
    const bool isShown = std::regex_search(line, shown);
    for (std::sregex_iterator at(line.begin(), line.end(), quoted), end; at != end; ++at)
      if (const std::string text = (*at)[1]; isShown ? !text.empty() : IsSentence(text))
        texts.insert({file.string(), number, text});
  }
}

static void AddFolder(const fs::path& folder, const std::set<std::string>& kinds, Texts& texts) {
  static const std::set<std::string> forDevelopers{"tools", "debug", "engine", "base", "trial", "robot", "analytics"};
  if (!fs::exists(folder)) return;
  for (auto& entry : fs::recursive_directory_iterator(folder)) {
    const auto inner = entry.path().lexically_relative(folder);
    if (kinds.contains(entry.path().extension()) && !forDevelopers.contains(*inner.begin()))
      AddQuoted(entry.path().lexically_normal(), texts);
  }
}

static void AddTable(const fs::path& file, Texts& texts) {
  std::ifstream in(file);
  std::string line;
  for (int number = 1; std::getline(in, line); ++number)
    texts.insert({fs::proximate(file), number, line.substr(line.find(',') + 1)});
}

COMMAND(texts, "texts [WORD]", "lists what a player can read, with file and line") {
  const std::string only = arguments.Count() > 0 ? arguments[0] : "";
  Texts texts;
  for (auto& view : ViewNames()) AddTexts(Load(view), texts);
  for (auto& entry : fs::directory_iterator(AssetPath("texts"))) AddTable(entry.path(), texts);
  for (const char* folder : {"config", "backend", "ai"}) AddFolder(fs::proximate(AssetPath(folder)), {".json"}, texts);
  AddFolder("src", {".cpp", ".hpp"}, texts);
  for (auto& [file, line, text] : texts)
    if (HasWords(text) && text.find(only) != text.npos)
      fmt::print("{}:{}: {}\n", file, line, std::regex_replace(text, std::regex("\n"), "\\n"));
  return 0;
}
