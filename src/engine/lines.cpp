#include "engine/lines.hpp"

#include <fstream>

#include "base/log.hpp"
#include "engine/check.hpp"

namespace engine {
static std::string QuotedText(const std::string& s, size_t& i, const Where& where) {
  std::string text;
  for (++i; i < s.size() && s[i] != '"'; ++i) {
    if (s[i] != '\\' || i + 1 == s.size())
      text += s[i];
    else
      text += s[++i] == 'n' ? '\n' : s[i];
  }
  if (i++ >= s.size()) Report(where, "", "text without its closing \"");
  return text;
}

static std::vector<Word> SplitWords(const std::string& s, const Where& where) {
  std::vector<Word> words;
  for (size_t i = 0; i < s.size();) {
    if (s[i] == ' ') {
      ++i;
      continue;
    }
    if (s[i] == '#' && (i + 1 == s.size() || s[i + 1] == ' ')) break;
    Word word;
    while (i < s.size() && s[i] != ' ') {
      if (s[i] == '"') {
        word.value = QuotedText(s, i, where);
        word.quoted = true;
        break;
      }
      if (s[i] == '=' && word.key.empty())
        word.key = std::exchange(word.value, {});
      else
        word.value += s[i];
      ++i;
    }
    words.push_back(std::move(word));
  }
  return words;
}

Line ReadLines(const std::string& path) {
  std::ifstream in(path);
  if (!in) throw std::runtime_error("can't read " + path);
  return ReadText(in, path);
}
Line ReadText(std::istream& in, const std::string& name) {
  const auto file = std::make_shared<const std::string>(name);
  Line root{.where = {file, 1}, .indent = -1};
  std::string text;
  for (int number = 1; std::getline(in, text); ++number) {
    Line line{.where = {file, number}};
    if (text.find('\t') != text.npos) Report(line.where, "", "tab: indent with spaces");
    line.indent = int(text.find_first_not_of(' '));
    line.words = SplitWords(text, line.where);
    if (line.words.empty()) continue;
    Line* parent = &root;
    while (!parent->below.empty() && parent->below.back().indent < line.indent) parent = &parent->below.back();
    if (!parent->below.empty() && parent->below.back().indent != line.indent)
      Report(line.where, "", "indented like none of the lines above");
    parent->below.push_back(std::move(line));
  }
  return root;
}

static std::vector<std::string>* collected = nullptr;

Findings::Findings() : outer(std::exchange(collected, &all)) {}
Findings::~Findings() { collected = outer; }
bool Findings::Collecting() { return collected != nullptr; }

void Report(const Where& where, const std::string& object, const std::string& text) {
  auto line = fmt::format("{}:{}: {}: {}", where.file ? *where.file : "", where.line, object, text);
  if (!collected)
    LogError("{}", line);
  else if (std::find(collected->begin(), collected->end(), line) == collected->end())
    collected->push_back(std::move(line));
}

static size_t Distance(const std::string& a, const std::string& b) {
  std::vector<size_t> row(b.size() + 1);
  for (size_t j = 0; j <= b.size(); ++j) row[j] = j;
  for (size_t i = 1; i <= a.size(); ++i) {
    size_t before = row[0]++;
    for (size_t j = 1; j <= b.size(); ++j) {
      const size_t up = row[j];
      const bool differ = std::tolower(uint8_t(a[i - 1])) != std::tolower(uint8_t(b[j - 1]));
      row[j] = std::min({row[j] + 1, row[j - 1] + 1, before + differ});
      before = up;
    }
  }
  return row.back();
}

std::string Suggest(const std::string& word, const std::vector<std::string>& known) {
  const std::string* best = nullptr;
  size_t least = word.size() / 3 + 2;
  for (auto& k : known)
    if (const auto d = Distance(word, k); d < least) least = d, best = &k;
  if (best) return fmt::format(", did you mean '{}'?", *best);
  std::string all;
  for (auto& k : known)
    if (all.size() < 120) all += (all.empty() ? "" : ", ") + k;
  return all.empty() ? "" : "; there are: " + all;
}
}
