#pragma once
#include "ui/Widgets.hpp"

namespace cribbage {
// A spark that is used again and again.
class MedalTrackSparkPoolObject : public Component {
 public:
  bool IsReady() const { return isReady; }
  void SetStateActive(bool free);  // a free one is hidden
  void PutOver(Object& place);     // same parent, same place, above it

 private:
  bool isReady = true;
};

// Keeps a few sparks ready, so that medals can arrive quickly.
class PoolManager : public Component {
 public:
  engine::View poolObjectPrefab;
  Ref<Object> poolObjectParent;
  int poolCapacity = 3;
  FIELDS(Component, poolObjectPrefab, poolObjectParent, poolCapacity)
  MedalTrackSparkPoolObject& GetPoolObject(const std::string& callPlace);  // makes one more when all are in use
  size_t Count() const { return poolObjects.size(); }

 private:
  void FirstFrame() override { InitPoolObjects(); }
  void InitPoolObjects();
  MedalTrackSparkPoolObject& Add();
  std::vector<Ref<MedalTrackSparkPoolObject>> poolObjects;
};
}
