#pragma once
#include <string>
#include <string_view>
#include <vector>

// A developer's command: COMMAND(peg, "peg CODES", "points of a card in the play") { ...; return 0; }
namespace tools {
class Arguments {
 public:
  explicit Arguments(std::vector<std::string> words) : words(std::move(words)) {}
  size_t Count() const { return words.size(); }
  const std::string& operator[](size_t i) const { return words.at(i); }
  // Takes `--name value` out of the list; throws UsageError when the value is missing.
  std::string Option(std::string_view name, std::string otherwise = {});
  long Number(std::string_view name, long otherwise);
  bool Flag(std::string_view name);
  std::vector<std::string> ForTheGame(size_t from = 0) const;  // the rest, once it is known that the game takes it

 private:
  std::vector<std::string> words;
};
struct UsageError : std::runtime_error {
  using std::runtime_error::runtime_error;
};  // ends the command with code 2
struct InputError : UsageError {
  using UsageError::UsageError;
};  // the same, when the usage would not help

struct Command {
  const char *name, *usage, *help;
  int (*run)(Arguments& arguments);
};
bool Register(Command command);
}

#define COMMAND(name, usage, help)                                                      \
  static int Run_##name(tools::Arguments& arguments);                                   \
  static const bool command_##name = tools::Register({#name, usage, help, Run_##name}); \
  static int Run_##name([[maybe_unused]] tools::Arguments& arguments)
