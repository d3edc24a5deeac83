/*
 * A debug tab that alters the player's tournament and loads Facebook pictures. Created gives each
 * button a handler that reads its input field at the moment of the click and passes the value on
 * to the manager, the offer activator or LoadFBAvatar. Frame asks the manager for its state again
 * and again, and shows or hides buttons to match, so the handlers needn't check whether their
 * action fits.
 */
#include "debug/TabPanel.hpp"
#include "progression/social/FacebookAvatarManager.hpp"
#include "tournaments/TournamentManager.hpp"
#include "tournaments/TournamentOfferActivator.hpp"

namespace cribbage {
using Facebook::FacebookAvatarManager;

// The player's tournament, and the scripts behind it.
class TournamentConsoleTab : public TabPanel {
 public:
  Ref<DebugInputField> _fbID, _tfName, _tfLeague, _scoreChanging, _newCrownPointsInput, _dayFromLastTournamentInput;
  Ref<Button> _loadFBAvatar38Btn, _loadFBAvatar128Btn, _changeName, _changeLeague, _changeScoreBtn, _joinTournamentBtn,
      _changeCrownsBtn, _buttonForSetDayFromTournament;
  Ref<Picture> _playerAvatar;
  Ref<Label> _date, _crownPoints;
  FIELDS(TabPanel, _fbID, _tfName, _tfLeague, _scoreChanging, _newCrownPointsInput, _dayFromLastTournamentInput,
         _loadFBAvatar38Btn, _loadFBAvatar128Btn, _changeName, _changeLeague, _changeScoreBtn, _joinTournamentBtn,
         _changeCrownsBtn, _buttonForSetDayFromTournament, _playerAvatar, _date, _crownPoints)

 protected:
  void Created() override;
  void Frame() override;

 private:
  void LoadFBAvatar(int size);
};
REGISTER(TournamentConsoleTab)

void TournamentConsoleTab::Created() {
  TabPanel::Created();
  using Manager = TournamentManager;
  // Joining and changing the score share one input field: the number in _scoreChanging serves
  // whichever of the two buttons is clicked.
  _joinTournamentBtn->clicked = [this] { Manager::JoinFromDebug(_scoreChanging->Number()); };
  _changeScoreBtn->clicked = [this] { Manager::ChangeScoreFromDebug(_scoreChanging->Number()); };
  _changeName->clicked = [this] { Manager::ChangeNameFromDebug(_tfName->Text()); };
  _changeLeague->clicked = [this] { Manager::ChangeLeagueFromDebug(_tfLeague->Number()); };
  _changeCrownsBtn->clicked = [this] { Manager::ChangeCrownPointsFromDebug(_newCrownPointsInput->Number()); };
  _buttonForSetDayFromTournament->clicked = [this] {
    TournamentOfferActivator::Instance().SetTestLastOfferData(_dayFromLastTournamentInput->Number());
  };
  _loadFBAvatar38Btn->clicked = [this] { LoadFBAvatar(38); };
  _loadFBAvatar128Btn->clicked = [this] { LoadFBAvatar(128); };
  _crownPoints->text = std::to_string(Manager::CrownPoints());
}

// The size is used twice, for the picture that is asked for and for the square it is shown in: 38
// gives a square of 38 by 38.
void TournamentConsoleTab::LoadFBAvatar(int size) {
  FacebookAvatarManager::Instance().LoadPicture(
      _fbID->Text(),
      [self = Ref(*this), size](const engine::Photo& picture, const std::string&) {
        // The picture may arrive after the tab has been destroyed. The callback therefore holds a
        // Ref instead of this, and drops the picture when the tab is gone.
        if (!self) return;
        self->_playerAvatar->photo = picture;
        self->_playerAvatar->Owner().SetSize({float(size), float(size)});
      },
      size);
}

void TournamentConsoleTab::Frame() {
  using Manager = TournamentManager;
  _joinTournamentBtn->Owner().SetActive(Manager::CanBeJoinedToTournament());
  // A player who has joined but whose tournament is finished doesn't count as playing, so the
  // score, name and league buttons are hidden then too.
  const bool isPlaying = Manager::IsJoinedToTournament() && !Manager::IsInFinishedTournament();
  // The list holds pointers to the Ref members, hence the double dereference. It is the button's
  // owner that is switched, so the whole object disappears and not just its click.
  for (auto* key : {&_changeScoreBtn, &_changeName, &_changeLeague}) (*key)->Owner().SetActive(isPlaying);
  // Compared first, so that the label is written only when the text has changed and not in every
  // frame.
  if (const auto text = Manager::DateInfo(); _date->text != text) _date->text = text;
}
}
