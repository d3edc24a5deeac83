#pragma once
#include "app/Singletons.hpp"
#include "app/records/PlayFab.hpp"

namespace cribbage {
// Groups of players that the back end has put the player into.
class PlayerSegmentsManager : public SingletonComponent<PlayerSegmentsManager> {
 public:
  using Callback = std::function<void()>;
  bool CheckOnSegmentByName(const std::string& segmentName) const;
  void WaitingSegmentsFromServer(Callback callBack);
  void SegmentsAreRedy();  // lets those go on who wait, without asking

 protected:
  void AfterCreate() override;

 private:
  void Load();
  std::vector<GetSegmentResult> segments;
  bool ready = false;
  std::vector<Callback> waiting;
};
}
