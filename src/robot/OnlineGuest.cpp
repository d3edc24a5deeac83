#include "robot/OnlineGuest.hpp"

#include <thread>

#include "app/AppController.hpp"
#include "backend/PlayFabDataStore.hpp"
#include "backend/PlayFabManager.hpp"
#include "backend/SureCall.hpp"
#include "core/rules/GameBoard.hpp"
#include "engine/world.hpp"
#include "multiplayer/FriendlyGameEntry.hpp"
#include "progression/profile/PlainName.hpp"
#include "services/backend/backend.hpp"
#include "start/StartOptions.hpp"
#include "table/online/MultiplayerBehaviour.hpp"
#include "ui/InfoDialog.hpp"

namespace cribbage {
static constexpr double kFrame = 1 / 30.;
static constexpr int kPatience = 90;
// Real time, whatever the screens do.
static std::function<bool()> After(int seconds) {
  using Time = std::chrono::steady_clock;
  return [end = Time::now() + std::chrono::seconds(seconds)] { return Time::now() > end; };
}

void OnlineEnd::Fields(Archive& a) {
  a("result", result), a("id", id), a("name", name), a("opponent", opponent), a("scores", scores);
  a("gaveUp", gaveUp), a("before", before), a("after", after);
}
std::string OnlineEnd::Sentence() const {
  const auto coins = fmt::format("{} coins before, {} now", before, after);
  if (result == "undecided")
    return fmt::format("{} ({}) and {} couldn't finish their game, which counts for neither; {}.", name, id, opponent,
                       coins);
  return fmt::format("{} ({}) {} against {}, {} to {}{}; {}.", name, id, result, opponent, scores.at(0), scores.at(1),
                     gaveUp ? ", as one of them gave up" : "", coins);
}

OnlineGuest::OnlineGuest(const std::vector<std::string>& startWords, double speed, Teller tell)
    : tell(std::move(tell)), robot(kFrame) {
  services::Backend::threaded = true;
  StartOptions(startWords).Apply();
  engine::TheWorld().Load("Loading").Forget();
  using Time = std::chrono::steady_clock;
  // Quicker frames hurry everything on the screen, and neither the network nor the time for a move.
  const std::chrono::microseconds frame(int(kFrame / speed * 1e6));
  pace = engine::TheWorld().frameEnded.Subscribe([frame, next = Time::now()]() mutable {
    next = std::max(next + frame, Time::now() - std::chrono::milliseconds(100));
    std::this_thread::sleep_until(next);
  });
}

// What a dialog says is news, and what only the network can end is waited for.
bool OnlineGuest::Act() {
  if (const auto* dialog = engine::TheWorld().FindFirst<InfoDialog>()) {
    const std::string title = dialog->titleLabel ? std::string(dialog->titleLabel->text) : "";
    if (const auto message = fmt::format("{}: {}", title, std::string(dialog->messageLabel->text));
        std::exchange(said, message) != message)
      tell(message);
    if (title == "Reconnecting...") return false;
  } else {
    said.clear();
  }
  if (auto* home = robot.FirstToReach({"Ways/Lobby"})) return robot.Press(*home), true;
  return player.Act();
}
void OnlineGuest::GoUntil(const std::function<bool()>& condition) {
  while (!condition())
    if (!Act()) robot.Wait(.2);
}

void OnlineGuest::LogIn() {
  const auto isLate = After(kPatience);
  GoUntil([&, isSlow = After(5), isTold = false]() mutable {
    if (isSlow() && !std::exchange(isTold, true)) tell("The service hasn't answered yet.");
    if (isLate()) throw std::runtime_error("Nobody can log in there: does the service run at this address?");
    return AppController::State() == ApplicationState::MainMenu && PlayFabManager::IsLoggedIn() &&
           !PlayFabDataStore::currencies().empty();
  });
  tell(fmt::format("{} ({}) has logged in, with {} coins.", PlainName(RoomGameService::OwnProfile().Profile.name),
                   PlayFabManager::PlayFabId(), PlayFabManager::CoinBalance()));
}

void OnlineGuest::SitDown(const std::string& start, const std::string& room) {
  using Way = FriendlyGameEntry::Way;
  ConnectionManager::SetGameMode(Parse<MultiplayerGameMode>(start), false);
  const auto isLate = After(kPatience);
  const auto way = room.empty() ? Way::Anyone : room == "new" ? Way::Host : Way::Guest;
  for (bool failed = true, isFirst = true; failed; isFirst = false) {
    if (isLate()) throw std::runtime_error("No table can be reached.");
    if (way == Way::Guest && !isFirst) throw std::runtime_error(fmt::format("Room {} can't be entered.", room));
    failed = false;
    FriendlyGameEntry entry([&] { failed = true; });
    entry.Enter(way, room);
    GoUntil([&] { return failed || engine::TheWorld().FindFirst<MultiplayerBehaviour>(); });
    robot.Wait(1);
  }
  if (ConnectionManager::RoomGameService().IsRoomFull()) return;
  const auto number = ConnectionManager::CurrentRoomID();
  tell(room.empty() ? "Waits for an opponent." : fmt::format("Waits for somebody who joins room {}.", number));
}

OnlineEnd OnlineGuest::Play(const std::string& start, const std::string& room) {
  OnlineEnd end{.id = PlayFabManager::PlayFabId(), .before = PlayFabManager::CoinBalance()};
  end.name = PlainName(RoomGameService::OwnProfile().Profile.name);
  const auto inLobby = [] { return AppController::State() == ApplicationState::MainMenu; };
  Ptr<GameBoard> board;
  while (!board) {
    SitDown(start, room);
    GoUntil([&] {
      board = AppController::ActiveGame();
      return board || inLobby();
    });
  }
  if (const auto peer = ConnectionManager::RoomGameService().LastOpponentProfile())
    end.opponent = PlainName(peer->Profile.name);
  tell(fmt::format("Plays {}, who begins at {} as well.", end.opponent, board->currentScores[0]));
  GoUntil(inLobby);
  end.result = !board->IsGameOver() ? "undecided" : board->iWon() ? "won" : "lost";
  end.scores = {board->currentScores[size_t(board->MyPlayerId())],
                board->currentScores[size_t(board->RemotePlayerId())]};
  end.gaveUp = board->isForfeit;
  Settle();
  end.after = PlayFabManager::CoinBalance();
  return end;
}

OnlineEnd OnlineGuest::Look() {
  Settle();
  const auto coins = PlayFabManager::CoinBalance();
  return {.result = "none", .id = PlayFabManager::PlayFabId(), .before = coins, .after = coins};
}

bool OnlineGuest::Owes() {
  return !PlayFabDataStore::statisticsQueue().empty() || PlayFabDataStore::sentExchange().IsOwed() ||
         SureCall::IsAnyUnderWay();
}
void OnlineGuest::Settle() {
  const auto isLate = After(kPatience);
  for (bool isSynced = false; !isSynced || Owes();) {
    if (isLate()) throw std::runtime_error("The service doesn't take what is owed to it.");
    PlayFabManager::Sync([&] { isSynced = true; });
    const double again = engine::TheClock().Real() + 30;
    GoUntil([&] { return (isSynced && !Owes()) || engine::TheClock().Real() > again; });
  }
}
}
