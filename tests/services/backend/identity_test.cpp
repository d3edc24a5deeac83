#include "tests/services/backend/backend.hpp"

namespace services {
struct IdentityTest : BackendTest {
  std::string Link(const char* operation, const char* name, const char* value, bool force = false) {
    return CodeOf(Ask(operation, {{name, value}, {"ForceLink", force}}));
  }
  Reply Facebook(const char* user) {
    return Ask({.operation = "LoginWithFacebook",
                .arguments = {{"AccessToken", user}, {"InfoRequestParameters", {{"GetUserVirtualCurrency", true}}}}});
  }
};

TEST_F(IdentityTest, ADeviceFindsItsPlayerThroughFacebook) {
  const auto me = Login("old phone")["PlayFabId"];
  EXPECT_EQ(CodeOf(Facebook("Ann")), "AccountNotFound");
  EXPECT_EQ(Link("LinkFacebookAccount", "AccessToken", "Ann"), "none");
  EXPECT_EQ(Link("LinkFacebookAccount", "AccessToken", "Ann"), "none") << "a lost reply is asked for again";
  for (const bool force : {false, true})
    EXPECT_EQ(Link("LinkFacebookAccount", "AccessToken", "Zoe", force), "AccountAlreadyLinked");

  const auto fresh = Login("new phone")["PlayFabId"];
  EXPECT_NE(fresh, me);
  EXPECT_EQ(Link("LinkFacebookAccount", "AccessToken", "Ann"), "LinkedAccountAlreadyClaimed");
  ticket = Facebook("Ann").result["SessionTicket"];
  EXPECT_EQ(Link("LinkCustomID", "CustomId", "new phone"), "LinkedDeviceAlreadyClaimed");
  EXPECT_EQ(Link("LinkCustomID", "CustomId", "new phone", true), "none");
  EXPECT_EQ(Login("new phone")["PlayFabId"], me);
  EXPECT_EQ(Login("old phone")["PlayFabId"], me);
}

TEST_F(IdentityTest, ADeletedAccountIsNotFoundAgain) {
  const auto before = Login()["PlayFabId"];
  Link("LinkApple", "IdentityToken", "Ann");
  for (int again = 0; again < 2; ++again) {
    EXPECT_EQ(CodeOf(Ask("UnlinkApple")), "none");
    EXPECT_EQ(CodeOf(Ask("UnlinkCustomID", {{"CustomId", "phone"}})), "none");
  }
  EXPECT_EQ(CodeOf(Ask({.operation = "LoginWithApple", .arguments = {{"IdentityToken", "Ann"}}})), "AccountNotFound");
  EXPECT_NE(Login()["PlayFabId"], before);
}

TEST_F(IdentityTest, TestUsersOwnTheirAccountsFromTheStart) {
  Login();
  EXPECT_EQ(Link("LinkFacebookAccount", "AccessToken", "Cleo"), "LinkedAccountAlreadyClaimed");
  const auto cleo = Facebook("Cleo");
  EXPECT_EQ(cleo.result["InfoResultPayload"]["UserVirtualCurrency"]["CN"], 4200);
  EXPECT_EQ(Link("LinkFacebookAccount", "AccessToken", "Cleo", true), "none");
  EXPECT_EQ(CodeOf(Ask("UnlinkFacebookAccount")), "none");
  EXPECT_EQ(CodeOf(Facebook("Cleo")), "AccountNotFound") << "it is not made twice";
}

TEST_F(IdentityTest, TheLoginRewardComesOnce) {
  Login();
  const auto collect = [&](const char* reward) {
    const auto result = Script("onCollectFacebookLoginReward", {{"rewardId", reward}});
    return result.is_string() ? result.get<std::string>() : result.contains("error") ? "error" : "granted";
  };
  EXPECT_EQ(collect("golden.hand"), "NotAllowed");
  EXPECT_EQ(collect("reward.facebook.500"), "error") << "not linked";
  Link("LinkFacebookAccount", "AccessToken", "Ann");
  EXPECT_EQ(collect("reward.facebook.500"), "granted");
  EXPECT_EQ(collect("reward.facebook.500"), "error");
  EXPECT_EQ(Ask("GetUserInventory").result["VirtualCurrency"]["CN"], 650);
}
}
