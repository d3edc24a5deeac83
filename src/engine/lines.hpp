#pragma once
#include <iosfwd>
#include <memory>
#include <string>
#include <vector>

#include "base/namespace.hpp"

// Our text files: one thing a line, what belongs to it indented below; words, key=value and "quoted text".
namespace engine {
struct Where {
  std::shared_ptr<const std::string> file;
  int line = 0;
};
struct Word {
  std::string key, value;
  bool quoted = false;
};
struct Line {
  std::vector<Word> words;
  std::vector<Line> below;
  Where where;
  int indent = 0;
};
Line ReadLines(const std::string& path);  // the root; throws when the file can't be read
Line ReadText(std::istream& in, const std::string& name);

// A mistake in a text file: logged, or collected while a check runs.
void Report(const Where& where, const std::string& object, const std::string& text);
std::string Suggest(const std::string& word, const std::vector<std::string>& known);  // ", did you mean 'x'?"
}
