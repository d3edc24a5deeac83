#pragma once
#include "base/enums.hpp"

// The numbers stand in saved games and in what peers send: never renumber.
namespace cribbage {
ENUMERATION(GameStage, Initial, CardDeal, Discard, CutDeck, PlayCards, NoMoves, CountCards, CountCrib, CountDone, Mug,
            GameOver, Ended, MugHand, MugCrib)
ENUMERATION(PlayerState, Playing, Go, OutOfCards)
ENUMERATION(PlayerType, User, AI, Remote)
ENUMERATION(GameMode, Classic, Muggins, Shotgun, ThreePlayer, BlackHole, CaptainsCribbage, Lowball, Multiplayer, None)
ENUMERATION(GameType, None, Single)
ENUMERATION(MoveType, CardPlay, CutDeck, Cut, Discard, Deal, Go, EndRound, Count, Mug, Accept, NoMug, GoldenHand,
            GoldenHandPlay, Undo, Double, RoundComplete, Forfeit)

ENUMERATION(AlertType, Tie, PhoneWon, UserWon, GameWon, GameLost, RemoteGameWon, Forfeit)
ENUMERATION(StatisticType, GameCount, Victory, VictorySkunk, VictoryDoubleSkunk, Loss, LossSkunk, LossDoubleSkunk,
            Forfeit, ForfeitSkunk, ForfeitDoubleSkunk, BestHand, HandCount, CribCount, RoundsCount, HandPointsTotal,
            CribPointsTotal, PlayPointsTotal, None)
ENUMERATION(PowerupType, None, GoldenHand = 2, PointDoubler, Undo, DiscardHint, MoveHint)
ENUMERATION(QuickStoreType, Coins, GoldenHand, PointDoubler, Undo, MainCoinStore, DiscardHint, Tickets)
ENUMERATION(GameSpeed, Normal, Fast, Zippy)
ENUMERATION(InstructionsType, Overview, Discarding, Playing, Scoring, ScoreGuide, Credits)
ENUMERATION(Direction, Down, Up)
ENUMERATION(BackgroundObjectPlace, GameBackround, ActiveOpponentHand, InactiveOpponentHand, ActivePlayerHand,
            InactivePlayerHand, GameBoard)
}
