#include "tools/command.hpp"

#include <charconv>

#include "engine/workers.hpp"

namespace tools {
static std::map<std::string_view, Command>& Commands() {
  static std::map<std::string_view, Command> commands;
  return commands;
}
bool Register(Command command) { return Commands().emplace(command.name, command).second; }

std::string Arguments::Option(std::string_view name, std::string otherwise) {
  auto at = std::find(words.begin(), words.end(), name);
  if (at == words.end()) return otherwise;
  if (at + 1 == words.end()) throw UsageError(fmt::format("{} needs a value", name));
  std::string value = at[1];
  words.erase(at, at + 2);
  return value;
}
long Arguments::Number(std::string_view name, long otherwise) {
  const auto text = Option(name);
  if (text.empty()) return otherwise;
  long value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc{} || end != text.data() + text.size())
    throw UsageError(fmt::format("{} needs a whole number, not '{}'", name, text));
  return value;
}
bool Arguments::Flag(std::string_view name) { return std::erase(words, name) > 0; }

static std::string Sentence(std::string words) {
  words[0] = static_cast<char>(std::toupper(words[0]));
  return words.back() == '?' ? words : words + ".";
}

static int PrintUsage() {
  fmt::print(stderr, "tool COMMAND ...\n");
  for (auto& [name, command] : Commands()) fmt::print(stderr, "  {:55} {}\n", command.usage, command.help);
  return 2;
}
}

int main(int count, char** words) {
  using namespace tools;
  const engine::WorkingHours hours;
  if (count < 2) return PrintUsage();
  const auto command = Commands().find(words[1]);
  if (command == Commands().end()) {
    fmt::print(stderr, "There is no command '{}'. ./tool lists them all.\n", words[1]);
    return 2;
  }
  // Else the window library takes Ctrl+C for a wish that no command listens to.
  setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);
  try {
    Arguments arguments({words + 2, words + count});
    return command->second.run(arguments);
  } catch (const InputError& error) {
    fmt::print(stderr, "{}\n", Sentence(error.what()));
    return 2;
  } catch (const UsageError& error) {
    fmt::print(stderr, "{} Usage: ./tool {}\n", Sentence(error.what()), command->second.usage);
    return 2;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}: {}\n", words[1], error.what());
    return 1;
  }
}
