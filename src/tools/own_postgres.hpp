#pragma once
#include "base/temporary_folder.hpp"

namespace tools {
// A PostgreSQL in a temporary folder, for this program alone. It ends with it, however that ends.
class OwnPostgres {
 public:
  OwnPostgres();
  ~OwnPostgres();
  std::string Address() const;
  void Start();  // returns when it answers
  void Stop();   // at once, with whatever is under way

 private:
  const base::TemporaryFolder folder;
  int process = 0;
};
}
