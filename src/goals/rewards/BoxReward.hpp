#pragma once
#include "app/records/Tasks.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
// The gift box of a goal, in the paper of its kind.
class BoxReward : public Component {
 public:
  static inline cribbage::EnumGoalType EnumGoalType = cribbage::EnumGoalType::session;
  // For the next box only, whichever goals are played.
  static void SetForceMaterial(cribbage::EnumGoalType enumGoalType, bool isForce);

  Ref<Object> knotObject;
  Ref<Picture> boxMateial;
  engine::Art defaultMaterial, bigDayMaterial, dayMaterial, sessionMaterial;
  FIELDS(Component, knotObject, boxMateial, defaultMaterial, bigDayMaterial, dayMaterial, sessionMaterial)

 private:
  void FirstFrame() override;
  void Wrap(const engine::Art& paper, bool knot);
  void SetBoxMaterial();
  static inline bool isForceSetMaterial = false;
};
}
