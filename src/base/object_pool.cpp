#include "base/object_pool.hpp"

#include "base/log.hpp"
#include "base/type_name.hpp"

namespace base {
static thread_local std::vector<std::pair<const std::type_info*, const ObjectPool::Counters*>> registeredPools;

void ObjectPool::List(const std::type_info& type, const Counters& counters) {
  registeredPools.emplace_back(&type, &counters);
}
void ObjectPool::Unregistered(const std::type_info& type) {
  throw std::logic_error(fmt::format("no object pool is registered for {}", TypeName(type)));
}

void ObjectPool::DumpPoolStats() {
  std::string text = "ObjectPool Statistics:";
  for (auto& [type, counters] : registeredPools)
    text += fmt::format("\n  {}: allocs: {}; reuses: {}; releases: {}", TypeName(*type), counters->allocations,
                        counters->reuses, counters->releases);
  if (registeredPools.empty()) text += "\n  No registered object pools";
  LogInfo("{}", text);
}
}
