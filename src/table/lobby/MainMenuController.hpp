#pragma once
#include "core/rules/GameConfiguration.hpp"
#include "engine/scroll.hpp"
#include "ui/Widgets.hpp"

namespace cribbage {
struct ItemInstance;

// The lobby: a strip of cards, offers on the left and one for each way to play. New games begin here.
class MainMenuController : public Component {
 public:
  using StartHandler = std::function<void(bool started, const GameConfiguration*)>;
  static inline bool hasBeenDisplayed = false;  // its first round of popups in this run is over

  static void SafeLoadNewGameWithGameType(GameMode gameMode, const StartHandler& handler = {});
  void StartAutoCountGame() { SafeLoadNewGameWithGameType(GameMode::Classic); }
  void StartMugginsGame() { SafeLoadNewGameWithGameType(GameMode::Muggins); }
  void StartShotgunGame() { SafeLoadNewGameWithGameType(GameMode::Shotgun); }
  void ResumeGame();
  static std::vector<GameMode> GetGameModes();
  static bool IsGameOver();  // we come from a game that has just ended
  static bool IsFirstTimeGameOver();

  Ref<Object> cardContainer;
  Ref<engine::Scroll> scrollRect;
  engine::View mainMenuCardPrefab{"MainMenuCard"};
  Ref<Tap> menu, resume;
  Ref<engine::Faces> playersTable;  // with a fresh deck, or with the game that waits
  FIELDS(Component, cardContainer, scrollRect, mainMenuCardPrefab, menu, resume, playersTable)

 protected:
  void Created() override;
  void FirstFrame() override;
  void Disabled() override;
  void Destroyed() override;

 private:
  engine::Routine Start();
  void CreateCards();
  void DealAnew();  // to another player
  void LoadNewGame(GameMode gameMode, StartHandler handler);
  void SetButtonsInteractable(bool interactable);

  // Offers; see LobbyOffers.cpp.
  void ObserveOffers();
  void LoadOfferCards();
  void LoadClubCard();
  void AddOfferCard(const ItemInstance& offer);
  void PlaceOfferCard(const std::string& id, Object* card);
  void RemoveSpecialOffer(const std::string& instanceId);
  void RemoveAllOffers();
  bool IsPromotionalAreaAvailable() const;

  std::map<std::string, Ref<Object>> specialOfferCards;  // by the offer's instance id
  static inline Ref<MainMenuController> sharedController;
};
}
