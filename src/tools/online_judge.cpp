#include "tools/online_judge.hpp"

namespace cribbage {
using enum OnlinePlace;
using enum OnlineResult;
constexpr double kUntilGivenUp = 25;  // seconds: three missed turns, the first of which had begun
constexpr double kUntilEqual = 4, kPatience = 100, kLongestGame = 3000;

static bool IsHonest(const OnlineSeat& seat) { return seat.cheat.Deceit() == OnlineDeceit::None; }
static bool HasEnded(const OnlineSeat& seat) { return seat.report.result == Won || seat.report.result == Lost; }

static bool IsJust(const OnlineSeat& loser, const OnlineSeat& winner) {
  const bool hasBegun = loser.report.games >= winner.report.games;
  const bool wasAway = winner.Lives() && loser.LastAbsence() >= kUntilGivenUp;
  return !hasBegun || !loser.Lives() || !IsHonest(loser) || loser.hasGivenUp || wasAway;
}

bool OnlineJudge::HasFinished(const OnlineSeat& seat) const {
  const auto hasLeftTable = [](const OnlineReport& report) { return report.place == Home || report.place == EndPanel; };
  const bool waitsForAnybody = seat.report.games == 0 && hasLeftTable(weather.Other(seat).report);
  return !seat.Lives() || hasLeftTable(seat.report) || waitsForAnybody;
}
bool OnlineJudge::IsOver() const {
  if (!IsHonest(host)) return HasFinished(guest);
  if (!IsHonest(guest)) return HasFinished(host);
  const auto wantsMore = [this](auto& seat) {
    return seat.Lives() && seat.report.place == EndPanel && seat.report.games < games;
  };
  return HasFinished(host) && HasFinished(guest) && !(wantsMore(host) && wantsMore(guest));
}

std::string OnlineJudge::LookAt(const OnlineSeat& seat, const OnlineReport& before) const {
  const auto& now = seat.report;
  const auto& other = weather.Other(seat);
  if (!IsHonest(seat)) return "";
  if (seat.isDropped) return "was dropped by the relay";
  if (now.fees > now.games) return "has paid twice";
  if (now.result == before.result) return "";
  if (now.result == Undecided && !weather.isForgotten) return "can't finish his game";
  if (now.result == Lost && other.cheat.HasLied()) return "has lost to a lie";
  // Whoever hears of a forfeit first decides whether it is just.
  const bool isNews = now.isForfeit && !(HasEnded(other) && other.report.games == now.games);
  const auto& loser = now.result == Lost ? seat : other;
  if (isNews && !IsJust(loser, weather.Other(loser)))
    return fmt::format("knows of a forfeit after {:.0f} s away", loser.LastAbsence());
  return "";
}
// In a game without trouble everything is alike.
std::string OnlineJudge::LookAtCalmGame() const {
  if (host.report.result == guest.report.result) return "one winner is missing";
  for (auto* seat : {&host, &guest})
    if (seat->report.fees != seat->report.games) return fmt::format("the {} hasn't paid", seat->name);
  for (size_t i = 0; i < std::min(host.moves.size(), guest.moves.size()); ++i)
    if (host.moves[i] != guest.moves[i])
      return "after a move the boards differ:\n" + host.moves[i] + "\n" + guest.moves[i];
  return "";
}
std::string OnlineJudge::LookAtBoth(double now) {
  if (!IsHonest(host) || !IsHonest(guest)) return "";
  const auto &ours = host.report, &theirs = guest.report;
  if (weather.isCalm && IsOver() && ours.games < games) return "a game is missing";
  if (ours.games == theirs.games && HasEnded(host) && HasEnded(guest)) {
    if (ours.result == Lost && theirs.result == Lost) return "both have lost";
    if (weather.isCalm) return LookAtCalmGame();
  }
  // When both tables rest and nothing is on its way, they are the same.
  const bool differ =
      host.IsWell() && guest.IsWell() && !ours.board.empty() && !theirs.board.empty() && ours.board != theirs.board;
  if (!differ) equal = now;
  return now - equal > kUntilEqual ? "the boards differ:\n" + ours.board + "\n" + theirs.board : "";
}

std::string OnlineJudge::Look(double now) {
  if (!begun) begun = now;
  const auto hostWas = std::exchange(hostBefore, host.report), guestWas = std::exchange(guestBefore, guest.report);
  const auto is = [](const OnlineSeat& seat) { return seat.IsThere() || !seat.Lives() || !IsHonest(seat); };
  if (hostWas != host.report || guestWas != guest.report || !is(host) || !is(guest)) moved = now;
  if (now - moved > kPatience) return "nothing happens any more";
  if (now - begun > kLongestGame * games) return "it doesn't end";
  if (const auto wrong = LookAt(host, hostWas); !wrong.empty()) return "the host " + wrong;
  if (const auto wrong = LookAt(guest, guestWas); !wrong.empty()) return "the guest " + wrong;
  return LookAtBoth(now);
}
}
