#pragma once
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "base/random.hpp"

namespace tools {
// Several hosts on this machine: each has a network of its own, and a line to the others that can be slow, bad or cut.
// Where the system allows no such networks, all are this machine itself, and their lines stay whole.
class Hosts {
 public:
  explicit Hosts(size_t count);  // before there are threads
  ~Hosts();
  bool AreApart() const { return !hosts.empty(); }
  std::string Address(size_t host) const;
  void Enter(size_t host) const;  // what this thread starts from now on runs there

  struct Line {
    double delay = 0;  // seconds for each packet, in each direction
    double loss = 0;   // 0.02 for two in a hundred
    bool isCut = false;
  };
  void SetLine(size_t host, const Line& line);

 private:
  struct Host {
    int network = -1, plug = -1;  // whatever it sends comes out of the plug
    Line line{};
  };
  struct Packet {
    size_t to;
    std::string bytes;
  };
  static Host NewHost(size_t number);
  void Carry(const std::stop_token& stop);
  void Take(size_t from, std::string bytes, double now);

  std::vector<Host> hosts;
  std::multimap<double, Packet> underWay;
  std::mutex changing;
  base::Random luck;
  std::jthread carrier;
};
}
