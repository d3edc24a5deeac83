#include "core/rules/Move.hpp"

#include <typeindex>

#include "base/log.hpp"
#include "core/rules/CountMove.hpp"
#include "core/rules/Moves.hpp"
#include "core/rules/PowerupMoves.hpp"

namespace cribbage {
REGISTER_SAVED(ExplanationMove)
REGISTER_SAVED(CardMove)
REGISTER_SAVED(GoMove)
REGISTER_SAVED(EndRoundMove)
REGISTER_SAVED(CutMove)
REGISTER_SAVED(DealMove)
REGISTER_SAVED(DiscardMove)
REGISTER_SAVED(RoundCompleteMove)
REGISTER_SAVED(ForfeitMove)
REGISTER_SAVED(CountMove)
REGISTER_SAVED(MugMove)
REGISTER_SAVED(NoMugMove)
REGISTER_SAVED(GoldenHandMove)
REGISTER_SAVED(GoldenHandPlayMove)
REGISTER_SAVED(UndoMove)
REGISTER_SAVED(DoubleMove)

namespace {
struct MoveClass {
  const std::type_info* type = nullptr;
  Move* (*make)() = nullptr;
};
template <class M>
constexpr MoveClass ClassOf() {
  return {&typeid(M), []() -> Move* { return new M(); }};
}
// In the order of MoveType; nothing is ever accepted.
const MoveClass moveClasses[] = {
    ClassOf<CardMove>(),
    ClassOf<CardMove>(),
    ClassOf<CutMove>(),
    ClassOf<DiscardMove>(),
    ClassOf<DealMove>(),
    ClassOf<GoMove>(),
    ClassOf<EndRoundMove>(),
    ClassOf<CountMove>(),
    ClassOf<MugMove>(),
    MoveClass(),
    ClassOf<NoMugMove>(),
    ClassOf<GoldenHandMove>(),
    ClassOf<GoldenHandPlayMove>(),
    ClassOf<UndoMove>(),
    ClassOf<DoubleMove>(),
    ClassOf<RoundCompleteMove>(),
    ClassOf<ForfeitMove>(),
};
}

Move* Move::Choose(const Json& from) {
  const auto type = from.find("type");
  if (type == from.end() || !type->is_number_integer()) return nullptr;
  const auto index = type->get<int64_t>();
  if (index < 0 || index >= std::ssize(moveClasses) || !moveClasses[index].make) return nullptr;
  return moveClasses[index].make();
}
ScoredMove* ScoredMove::Choose(const Json& from) {
  Move* move = Move::Choose(from);
  auto* scored = dynamic_cast<ScoredMove*>(move);
  if (!scored) delete move;
  return scored;
}
bool Move::FitsItsType() const {
  const auto index = static_cast<size_t>(type);
  return index < std::size(moveClasses) && moveClasses[index].type && *moveClasses[index].type == typeid(*this);
}

void Move::Fields(Archive& a) { a("type", type), a("player", player), a("moveId", moveId); }
std::string Move::DebugString() const {
  const char* name = SavedName(*this);
  return fmt::format("{} -> player: {}; moveId: {}", name ? name : "Move", player, moveId);
}

ScoredMove::ScoredMove(MoveType type, int player) : Move(type, player) {}
ScoredMove::~ScoredMove() = default;
void ScoredMove::Reset() { explanation.clear(); }
void ScoredMove::AddExplanation(Ptr<ExplanationMove> record) { explanation.push_back(std::move(record)); }
void ScoredMove::Award(int points, ScoreAction action, const Reason& reason) {
  this->points = points;
  this->reason = reason;
  auto record = ExplanationMove::Get();
  record->player = player;
  record->points = points;
  record->scoreAction = action;
  record->reason = reason;
  AddExplanation(std::move(record));
}

void ScoredMove::Fields(Archive& a) {
  Move::Fields(a);
  a("points", points), a("previousScore", previousScore), a("previousTotal", previousTotal);
  a("previousState", previousState), reason.Member(a, "reason"), a("explanation", explanation);
  // Older readers know the list by its second name.
  a("previousStage", previousStage), a("Explanation", explanation);
}
std::string ScoredMove::DebugString() const {
  return fmt::format("{} points: {}; explaination: {}", Move::DebugString(), points, ToText(explanation, IndentedForm));
}
}
