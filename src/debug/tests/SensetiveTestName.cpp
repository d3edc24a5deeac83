/*
 * Sends every allowed pair of adjective and object to the back end as the player's name, and
 * collects those that are refused. The names go one after another, each waiting for the answer to
 * the one before. Refusals are sorted into profanity and everything else, then logged and written
 * to a file in the data folder, after which the object that ran the test destroys itself.
 */
#include "debug/tests/SensetiveTestName.hpp"

#include "backend/PlayFabManager.hpp"
#include "debug/tests/TestScene.hpp"
#include "engine/files.hpp"
#include "engine/only_while.hpp"
#include "services/random_names.hpp"

namespace cribbage {
TEST_SCENE(names, "asks the back end of every name that the game may make up; changes the player's name") {
  SceneObjectCreator::AddComponentToNewSceneObject<SensetiveTestName>().StartSensetiveTest();
}
namespace {
enum class NameAnswer { Success, UnknownError, ProfanityCheckFailed };
}

void SensetiveTestName::StartSensetiveTest() { StartRoutine(Sweep()); }
engine::Routine SensetiveTestName::Sweep() {
  const CsvResourceNameGenerationStrategy names("config/NameGeneration.csv");
  // Both lists exist from the start, so the file has both keys even when nothing was refused.
  Json failures{{"UnknownError", Json::array()}, {"ProfanityCheckFailed", Json::array()}};
  for (auto& adjective : names.Adjectives())
    for (auto& object : names.Objects()) {
      const auto name = adjective + object;
      if (names.IsExcluded(name)) continue;
      LogInfo("<color=green>Start checkName = {}</color>", name);
      // Shared with the two callbacks, which may run long after UpdateUserName has returned. Each
      // name gets its own, so an answer can't be taken for that of another name.
      const auto answer = std::make_shared<std::optional<NameAnswer>>();
      PlayFabManager::UpdateUserName(
          name, [answer](auto&) { *answer = NameAnswer::Success; },
          [answer](const PlayFabError& error) {
            *answer = error.Error == PlayFabErrorCode::ProfaneDisplayName ? NameAnswer::ProfanityCheckFailed
                                                                          : NameAnswer::UnknownError;
          });
      // An empty optional means that no answer has come yet. Past this line it holds a value,
      // which the double dereference below relies on.
      co_await engine::Until([answer] { return answer->has_value(); });
      LogInfo("<color=orange>Finish checkName = {}</color>", name);
      if (**answer == NameAnswer::Success) continue;
      LogInfo("<color=red>Faild checkName = {}</color>", name);
      failures[**answer == NameAnswer::UnknownError ? "UnknownError" : "ProfanityCheckFailed"].push_back(name);
    }
  co_await engine::NextFrame();
  LogInfo("<color=red>{}</color>", failures.dump());
  engine::WriteFile(engine::DataFolder() / "ProfanityName.txt", failures.dump());
  // Comes last, once the file is written, because this routine runs on a component of that very
  // object.
  Owner().Destroy();
}
}
