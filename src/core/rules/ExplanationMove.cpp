#include "base/object_pool.hpp"
#include "core/rules/Move.hpp"

namespace cribbage {
ExplanationMove::ExplanationMove() : Cards(CardCollection::Get()) {}

Ptr<ExplanationMove> ExplanationMove::Get() {
  static constinit thread_local bool hasRegistered = false;
  if (!std::exchange(hasRegistered, true))
    ObjectPool::RegisterPool<ExplanationMove>([] { return new ExplanationMove(); },
                                              [](ExplanationMove& record) { record.Reset(), record.reason = {}; });
  Ptr<ExplanationMove> taken = ObjectPool::GetPooledObject<ExplanationMove>();
  taken->isPooled = true;
  return taken;
}
void ExplanationMove::Unused() {
  if (isPooled)
    ObjectPool::ReleasePooledObject(this);
  else
    delete this;
}
void ExplanationMove::Reset() {
  ScoredMove::Reset();
  Card = nullptr;
  Cards->Clear();
}

void ExplanationMove::Fields(Archive& a) {
  ScoredMove::Fields(a);
  a("Card", Card), a("Cards", Cards), a("scoreAction", scoreAction);
}
}
