#include "progression/ui/PoolManager.hpp"

#include "base/log.hpp"

namespace cribbage {
REGISTER(PoolManager)
REGISTER(MedalTrackSparkPoolObject)

void MedalTrackSparkPoolObject::SetStateActive(bool free) {
  isReady = free;
  Owner().SetActive(!free);
}
void MedalTrackSparkPoolObject::PutOver(Object& place) {
  Owner().SetParent(*place.Parent());
  Owner().place.apart = true;
  Owner().SetPosition(place.Bounds().Center());
}

MedalTrackSparkPoolObject& PoolManager::Add() {
  LogInfo("CREATE POOL OBJECT ");
  auto& spark = engine::Make<MedalTrackSparkPoolObject>(poolObjectPrefab.name, *poolObjectParent);
  spark.SetStateActive(true);
  return *poolObjects.emplace_back(spark);
}
void PoolManager::InitPoolObjects() {
  while (int(poolObjects.size()) < poolCapacity) Add();
}

MedalTrackSparkPoolObject& PoolManager::GetPoolObject(const std::string& callPlace) {
  LogInfo("POOL CALL PLACE {}", callPlace);
  std::erase_if(poolObjects, [](auto& spark) { return !spark; });
  const auto free = std::find_if(poolObjects.begin(), poolObjects.end(), [](auto& spark) { return spark->IsReady(); });
  auto& spark = free == poolObjects.end() ? Add() : **free;
  spark.SetStateActive(false);
  if (free == poolObjects.end()) LogInfo("POOL OBJECT {}", spark.Owner().name);
  return spark;
}
}
