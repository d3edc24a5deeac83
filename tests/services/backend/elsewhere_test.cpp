#include "engine/files.hpp"
#include "services/backend/acquaintance.hpp"
#include "services/backend/letters.hpp"
#include "services/http_server.hpp"
#include "tests/services/backend/backend.hpp"

namespace services {
using std::chrono::hours;

// A service that keeps what it gets, and answers when the test says so.
struct Elsewhere : testing::Test {
  struct Wire final : BackendWire {
    explicit Wire(Elsewhere& test) : test(test) {}
    void Send(std::string letter, Answer answer) override {
      test.letters.push_back(*ReadLetter(letter));
      test.answer = std::move(answer);
    }
    Elsewhere& test;
  };
  Elsewhere() {
    engine::SetDataFolder(folder.path);
    Meet("https://cards.example");
  }
  ~Elsewhere() override { engine::SetDataFolder(before), engine::TheClock().SetAhead({}); }
  void Meet(const std::string& address) {
    known = std::make_shared<Acquaintance>(address);
    backend = std::make_unique<Backend>(std::make_unique<Wire>(*this), known);
  }
  void Ask(const std::string& name, Json arguments = Json::object()) {
    backend->Call({.operation = name, .arguments = std::move(arguments)},
                  [this, name](const BackendReply& reply) { heard += name + (reply.error ? "? " : "! "); });
    RunFor(.1);
  }
  void Reply(const std::string& accounts = "A", std::chrono::milliseconds ahead = {}) {
    LetterOfReplies replies{.service = {.accounts = accounts, .now = (SystemNow() + ahead).time_since_epoch().count()}};
    if (letters.back().accounts == accounts) replies.replies.resize(letters.back().requests.size());
    std::exchange(answer, {})(Written(replies), true);
    RunFor(.1);
  }
  std::string Last() const {  // what the newest letter asks for
    std::string names;
    for (auto& one : letters.back().requests) names += one.operation + " ";
    return names;
  }
  std::string KeyToldTo(const std::string& address, const std::string& accounts) {
    Meet(address);
    Ask("LoginWithCustomID", {{"CustomId", "me"}});
    EXPECT_TRUE(letters.back().requests.empty()) << "nobody hears a key before he has told who he is";
    Reply(accounts);
    return letters.back().requests.at(0).arguments["CustomId"];
  }

  const std::filesystem::path before = engine::DataFolder();
  const base::TemporaryFolder folder;
  std::vector<Letter> letters;
  BackendWire::Answer answer;
  std::string heard;
  std::shared_ptr<Acquaintance> known;
  std::unique_ptr<Backend> backend;
};

TEST_F(Elsewhere, ALostLetterGoesAgainBeforeWhatCameLater) {
  Ask("one"), Reply();
  Ask("two"), Ask("three");
  EXPECT_EQ(Last(), "one ");
  Reply();
  EXPECT_EQ(Last(), "two three ");
  const auto numbers = letters.back().requests[1].number;
  Ask("four");
  std::exchange(answer, {})(std::nullopt, true);
  RunFor(1);
  EXPECT_EQ(Last(), "two three ");
  EXPECT_EQ(letters.back().requests[1].number, numbers);
  std::exchange(answer, {})(std::nullopt, false);  // while the service starts anew
  RunFor(1);
  EXPECT_EQ(heard, "one! four? ") << "what nobody has got needn't wait";
  Reply();
  EXPECT_EQ(heard, "one! four? two! three! ");
  Ask("five");
  std::exchange(answer, {})("<html>Welcome to our hotel</html>", true);
  RunFor(1);
  EXPECT_EQ(heard, "one! four? two! three! five? ");
}

// After weeks without a network.
TEST_F(Elsewhere, SendsNoMoreAtOnceThanIsAnswered) {
  Ask("one"), Reply(), Reply();
  for (int game = 0; game < 250; ++game) backend->Call({.operation = "coin"}, {});
  RunFor(.1);
  for (const size_t coins : {100, 100, 50}) {
    EXPECT_EQ(letters.back().requests.size(), coins);
    Reply();
  }
}

TEST_F(Elsewhere, TheAccountsOfThisMachineHearEachRequestAtOnce) {
  backend = std::make_unique<Backend>(std::make_unique<Wire>(*this));
  Ask("one"), Ask("two");
  EXPECT_EQ(letters.size(), 2u) << "a start asks for much, and would wait for each answer";
}

TEST_F(Elsewhere, EachServiceGetsAKeyThatOpensNoOther) {
  std::set<std::string> keys{"me"};
  const char* const services[][2] = {{"https://cards.example", "A"},
                                     {"https://cards.example:8443", "B"},
                                     {"https://others.example", "A"},
                                     {"http://10.0.0.5:8121", "A"},
                                     {"http://10.0.0.6:8121", "B"}};
  for (auto& [address, accounts] : services)
    EXPECT_TRUE(keys.insert(KeyToldTo(address, accounts)).second) << address << " " << accounts;
  EXPECT_TRUE(keys.contains(KeyToldTo("http://10.0.0.7:8121", "A"))) << "it has moved to another address";
  // The number passes for a host's name and another number.
  Meet("http://10.0.0.8:8121");
  Ask("LoginWithCustomID", {{"CustomId", "me"}}), Reply("cards.example\nA");
  EXPECT_TRUE(letters.back().requests.empty());
  EXPECT_EQ(heard.substr(heard.rfind('L')), "LoginWithCustomID? ");
}

TEST_F(Elsewhere, WhoHasTheAddressInAPrivateNetworkIsAskedAgainAfterASilence) {
  Meet("http://10.0.0.5:8121");
  Ask("one"), Reply(), Reply();
  Ask("two"), Reply();
  EXPECT_EQ(heard, "one! two! ");
  RunFor(30);
  Ask("three");
  EXPECT_EQ(Last(), "");
  Reply("B");
  EXPECT_EQ(Last(), "") << "a stranger's service";
  EXPECT_EQ(heard, "one! two! three? ");
}

TEST_F(Elsewhere, OtherAccountsAreUnavailableForThreeDaysAndThenTheNewOnes) {
  std::string there = "B";
  HttpServer server([&](const engine::HttpRequest& request) -> engine::HttpResponse {
    EXPECT_TRUE(ReadLetter(request.body)->requests.empty());
    return {.status = 200, .body = Written(LetterOfReplies{.service = {.accounts = there}})};
  });
  const auto address = server.Address();
  const auto start = [&] {
    Meet(address);
    known->Meet();
    return known->Facts().accounts;
  };
  Meet(address);
  Ask("one"), Reply("A"), Reply("A");
  const auto own = known->Folder();
  EXPECT_EQ(start(), "A");
  Ask("two"), Reply("B");
  EXPECT_EQ(heard, "one! two? ");
  const auto now = engine::TheClock().UtcNow();
  engine::TheClock().Set(now + hours(71));
  EXPECT_EQ(start(), "A");
  EXPECT_EQ(known->Folder(), own);
  engine::TheClock().Set(now + hours(73));
  EXPECT_EQ(start(), "B");
  EXPECT_NE(known->Folder(), own);
  there = "A";
  Ask("three"), Reply("A");
  EXPECT_EQ(start(), "A") << "known ones are welcome at once";
  EXPECT_EQ(known->Folder(), own);
}

TEST_F(Elsewhere, ItsClockCountsAlsoWithoutANetwork) {
  const auto off = [&] { return std::chrono::duration<double>(engine::TheClock().Ahead()).count(); };
  Ask("one"), Reply("A", std::chrono::milliseconds(1500)), Reply("A", std::chrono::milliseconds(1500));
  EXPECT_EQ(off(), 0);
  Ask("two"), Reply("A", hours(5));
  EXPECT_NEAR(off(), 5 * 3600, 1);
  engine::TheClock().SetAhead({});
  Meet("https://cards.example");
  EXPECT_NEAR(off(), 5 * 3600, 1);
}

TEST_F(Elsewhere, APlayerFindsHisOwnThingsWithEachService) {
  std::vector<std::filesystem::path> folders{PlayerFolder()};
  for (auto* accounts : {"A", "B"}) {
    const HttpServer server([accounts](auto&) -> engine::HttpResponse {
      return {.status = 200, .body = Written(LetterOfReplies{.service = {.accounts = accounts}})};
    });
    const auto address = std::exchange(Backend::atStart.address, server.Address());
    ServiceElsewhere()->Meet();
    folders.push_back(PlayerFolder());
    Backend::atStart.address = address;
  }
  EXPECT_EQ(folders[0], folder.path);
  EXPECT_EQ(std::set(folders.begin(), folders.end()).size(), 3u);
  EXPECT_EQ(PlayerFolder(), folders[0]);
}
}
