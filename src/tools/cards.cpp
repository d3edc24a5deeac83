#include "tools/cards.hpp"

#include "tools/command.hpp"

namespace tools {
cribbage::Ptr<cribbage::CardCollection> ReadCards(const std::string& codes) {
  static const std::set<std::string> ranks = {"A", "2", "3", "4", "5", "6", "7", "8", "9", "10", "J", "Q", "K"};
  std::set<std::string> seen;
  for (size_t start = 0, comma = 0; comma != codes.npos; start = comma + 1) {
    comma = codes.find(',', start);
    const std::string code = codes.substr(start, comma - start);
    if (code.size() < 2 || !ranks.count(code.substr(0, code.size() - 1)) || !std::strchr("CDSH", code.back()))
      throw InputError(fmt::format("'{}' is no card", code));
    if (!seen.insert(code).second) throw InputError(fmt::format("{} can't come twice", code));
  }
  return cribbage::CardCollection::GetFromString(codes);
}
}
