#include "app/NotificationManager.hpp"
#include "engine/bitmap.hpp"
#include "engine/childrun.hpp"
#include "engine/files.hpp"
#include "engine/template.hpp"
#include "progression/profile/PlayerProfileAvatarPanel.hpp"
#include "progression/social/FacebookAvatarManager.hpp"
#include "progression/social/FacebookManager.hpp"
#include "services/social/local_social.hpp"
#include "tests/engine/run.hpp"

namespace cribbage {
using services::LocalSocial, services::TheFacebook;
using State = FacebookManagerState;

struct FacebookTest : testing::Test {
  FacebookManager& manager = *new FacebookManager;
  int answers = 0;
  FacebookTest() {
    Log::SetListener([](LogKind, const std::string&) {});
    services::LocalSocial::Answer("fail");
    manager.Initialize().Forget();
    RunUntil([] { return FacebookManager::State() == State::Initialized; });
  }
  FacebookSigninResult Wait(const std::function<void(FacebookManager::SigninHandler)>& call) {
    FacebookSigninResult result;
    const int before = answers;
    call([&](auto& answer) { result = answer, ++answers; });
    RunUntil([&] { return answers > before; });
    return result;
  }
  FacebookSigninResult LogIn(const char* who) {
    LocalSocial::Answer(who);
    return Wait(FacebookManager::ShowLoginUI);
  }
  static void Loaded() {
    RunUntil([] { return FacebookManager::IsSignedIn(); });
  }
};

TEST_F(FacebookTest, LogsInByAskingAndThenWithoutAsking) {
  EXPECT_FALSE(FacebookManager::SignIn([this](auto&) { ++answers; }));
  EXPECT_EQ(LogIn("fail").ErrorMessage(), "The network gave no answer");
  EXPECT_TRUE(LogIn("cancel").IsCancelled);
  EXPECT_EQ(FacebookManager::State(), State::Initialized);

  EXPECT_TRUE(LogIn("Ann").IsSuccess());
  Loaded();
  EXPECT_EQ(FacebookManager::CurrentUser().first_name, "Ann");
  EXPECT_TRUE(manager.HasPermissions({"email"}) && !manager.HasPermissions({"email", "publish_actions"}));
  LocalSocial::Answer("fail");
  EXPECT_TRUE(Wait(FacebookManager::ShowLoginUI).IsSuccess()) << "there is nothing to ask";

  FacebookManager::Signout();
  EXPECT_FALSE(FacebookManager::SignIn({}));
  EXPECT_EQ(answers, 4);
}

TEST_F(FacebookTest, WhoComesDuringALoginHearsItsEnd) {
  LocalSocial::Answer("Ann");
  for (int i = 0; i < 2; ++i) FacebookManager::ShowLoginUI([this](auto& result) { answers += result.IsSuccess(); });
  RunUntil([this] { return answers == 2; });
  Loaded();
}

TEST_F(FacebookTest, AProfileThatDoesNotLoadLeavesTheWayToAnotherLogin) {
  LogIn("Gus");
  RunFor(1);
  EXPECT_EQ(FacebookManager::State(), State::LoadingUserData);
  EXPECT_TRUE(Wait([](auto handler) { FacebookManager::SignIn(handler); }).IsError());
  EXPECT_TRUE(LogIn("Ann").IsSuccess());
  Loaded();
}

TEST_F(FacebookTest, SigningOutDropsAProfileThatIsStillLoading) {
  LogIn("Ann");
  EXPECT_EQ(FacebookManager::State(), State::LoadingUserData);
  FacebookManager::Signout();
  RunFor(1);
  EXPECT_EQ(FacebookManager::State(), State::Initialized);
  EXPECT_TRUE(FacebookManager::CurrentUser().id.empty());
}

TEST_F(FacebookTest, ATokenCanHaveExpiredAtTheNextStart) {
  engine::WriteFile(engine::DataFolder() / "logins.json", R"({"facebook": "Finn"})");
  EXPECT_TRUE(Wait([](auto handler) { EXPECT_TRUE(FacebookManager::SignIn(handler)); }).IsInvalidToken());
  EXPECT_TRUE(LogIn("Finn").IsSuccess());
  Loaded();
}

TEST_F(FacebookTest, PostsAPictureOnlyWhenItMay) {
  const engine::Photo photo(engine::Bitmap(60, 40, 0xff2f7a57));
  const auto share = [&](const char* who) {
    LogIn(who);
    Loaded();
    std::optional<bool> shared;
    FacebookManager::ShareScreenShot("What a hand!", photo, [&](bool done) { shared = done; });
    RunUntil([&] { return shared.has_value(); });
    FacebookManager::Signout();
    return *shared;
  };
  EXPECT_FALSE(share("Finn")) << "he refuses";
  EXPECT_TRUE(share("Ann"));
  const auto posted = std::filesystem::directory_iterator(LocalSocial::Photos())->path();
  const auto picture = engine::DecodePicture(engine::ReadFile(posted).value_or(""));
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->w, 60);
  EXPECT_NEAR(picture->At(30, 20) >> 8 & 255, 0x7a, 4);
}

TEST_F(FacebookTest, LoadsEachPictureOnce) {
  LogIn("Ann");
  Loaded();
  RunInRealTime([] { return bool(FacebookManager::ProfileSprite()); });
  EXPECT_EQ(FacebookManager::ProfileSprite().Pixels().w, 128);

  std::vector<std::string> told;
  const auto load = [&](const char* user) {
    Facebook::FacebookAvatarManager::Instance().LoadAvatar_128(
        user, [&](auto& picture, auto& id) { told.push_back(id + (picture ? "+" : "-")); });
  };
  for (auto* user : {"Ben", "nobody", "Ben", "Cleo"}) load(user);
  RunInRealTime([&] { return told.size() == 4; });
  EXPECT_EQ(told, (std::vector<std::string>{"Ben+", "Ben+", "nobody-", "Cleo+"}));
  load("nobody"), load("Ben");
  EXPECT_EQ(told.size(), 6u) << "known at once";
}

TEST_F(FacebookTest, APictureThatComesLateDoesNotHideAnotherAvatar) {
  LogIn("Ann");
  Loaded();
  auto &kept = engine::Open<PlayerProfileAvatarPanel>("Portrait"),
       &changed = engine::Open<PlayerProfileAvatarPanel>("Portrait");
  kept.SetAvatarData({}, "Ben");
  changed.SetAvatarData({}, "Ben");
  changed.SetAvatarData({AvatarId::Skunk, FrameId::RedBanner}, "Ben");
  RunInRealTime([&] { return bool(kept.avatarImage->photo); });
  RunFor(.1);
  EXPECT_FALSE(changed.avatarImage->photo);
  EXPECT_EQ(changed.avatarImage->art.name + " " + changed.frameImage->art.name, "avatar-Skunk frame-RedBanner");
}

TEST_F(FacebookTest, AsksForPicturesByWhoeverIsMeant) {
  LogIn("Ann");
  EXPECT_EQ(FacebookManager::GetPictureURL("Ann", 128, 128),
            "/me/picture?g&width=128&height=128&redirect=false&breaking_change=profile_picture");
  EXPECT_EQ(FacebookManager::GetPictureURL("Ben", 50),
            "/Ben/picture?g&width=50&redirect=false&breaking_change=profile_picture");
}
}
