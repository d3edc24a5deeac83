#pragma once
#include <string>

// What only testers open: ./play --open test:offers. Without a name the log lists them all.
//   TEST_SCENE(offers, "checks every offer") { engine::Open<SpecialOfferTestController>(); }
namespace cribbage {
struct TestScene {
  const char *name, *help;
  void (*open)();
};
bool Register(TestScene scene);
}

#define TEST_SCENE(name, help)                                                                       \
  static void Test_##name();                                                                         \
  static const bool test_##name = cribbage::Register(cribbage::TestScene{#name, help, Test_##name}); \
  static void Test_##name()
