#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {
// A way to a server on which bytes come and go. Nobody who holds it ever waits: a thread looks up names, agrees on TLS
// and cleans up.
class ServerLine {
 public:
  // The port counts in place of the address's own. "https://cards.example" speaks TLS; without it only this machine and
  // private networks are reached.
  ServerLine(const std::string& address, int port);
  ~ServerLine();
  void Send(std::string_view bytes);
  std::string Take();                          // what has come since
  std::optional<std::string> Trouble() const;  // why nothing more will come

 private:
  struct Way;
  const std::shared_ptr<Way> way;
};
}
