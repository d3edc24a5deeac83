#pragma once
#include "app/Singletons.hpp"

namespace cribbage {
// Asks the back end of every name that the game may make up, whether it is decent. The player bears the last one then.
//   SceneObjectCreator::AddComponentToNewSceneObject<SensetiveTestName>().StartSensetiveTest();
class SensetiveTestName : public engine::Component {
 public:
  void StartSensetiveTest();

 private:
  engine::Routine Sweep();
};
}
