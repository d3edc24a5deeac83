#include "engine/childrun.hpp"
#include "robot/FamilyTrial.hpp"
#include "robot/LinkTrial.hpp"
#include "services/backend/data.hpp"
#include "tools/command.hpp"

namespace cribbage {
static int LinkFamily(EnumAuthorizationType network, long visits, long seed) {
  const auto outcome = FamilyTrial(network).Run(int(visits), uint64_t(seed));
  fmt::print("{} logins, {} changed who comes where\n{}", outcome.visits, outcome.moves,
             outcome.wrong.empty() ? "" : "WRONG: " + outcome.wrong + "\n");
  return outcome.wrong.empty() ? 0 : 1;
}
}

COMMAND(link, "link [USER | family [--visits N] [--seed S]] [--apple]",
        "logs a guest in with each test user, with all trouble that the back end can make; or several people on each "
        "other's phones, with any trouble") {
  using namespace cribbage;
  const auto network = arguments.Flag("--apple") ? EnumAuthorizationType::SIWA : EnumAuthorizationType::FB;
  const long visits = arguments.Number("--visits", 200), seed = arguments.Number("--seed", 1);
  if (arguments.Count() && arguments[0] == "family") return LinkFamily(network, visits, seed);
  constexpr size_t kParts = 8;
  int wrong = 0;
  for (auto& [user, data] : services::BackendData::Shipped().Part("testUsers").items()) {
    if (arguments.Count() && arguments[0] != user) continue;
    std::string summary, problems;
    int tried = 0;
    const std::string name = user;
    engine::InProcesses(
        std::vector<std::string>(kParts, name),
        [&](size_t part) {
          std::string told;
          const auto outcome =
              LinkTrial(name, network)
                  .Run([&](const std::string& problem) { told += "  " + problem + "\n"; }, part, kParts);
          return fmt::format("{}\n{} keeps the account of {} ({})\n{}", outcome.tried, name, outcome.kept,
                             outcome.calls, told);
        },
        [&](size_t, const std::string& line) {
          if (std::isdigit(static_cast<unsigned char>(line[0])))
            tried += std::stoi(line);
          else if (line.starts_with(name) && line.find(" keeps ") != line.npos)
            summary = line;
          else
            problems += line + "\n", ++wrong;
        });
    fmt::print("{}, {} kinds of trouble\n{}", summary, tried, problems);
    std::fflush(stdout);
  }
  return wrong ? 1 : 0;
}
