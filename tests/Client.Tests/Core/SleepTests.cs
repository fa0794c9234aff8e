using Duzu.Backend;

namespace Duzu.Tests;

public sealed class SleepTests : OnlineLobby
{
    [Fact]
    public void A_game_that_only_this_device_knows_outlives_a_night_and_the_session_begins_anew_behind_it()
    {
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.IsActive());
        var (game, sessions) = (GameController.Instance.Game, ApplicationController.Instance.ReloadCount);
        stage.WakeUp(8 * 3600);
        stage.Advance(5);
        Assert.Same(game, GameController.Instance.Game);
        Assert.Equal(sessions, ApplicationController.Instance.ReloadCount);
        GameController.Instance.ManualUserLeaveGame();
        Await(() => ApplicationController.Instance.ReloadCount > sessions);
        Await(() => InLobby);
    }

    [Fact]
    public void What_begins_while_the_lobby_stays_open_is_seen_then()
    {
        SetContent("events", $$"""
            { "events": [{ "name": "evening", "token": "EVENT_LANTERN_HOURS", "info": "EVENT_DOUBLE_XP_INFO", "picture": "Art/lantern", "colour": "teal",
              "priority": 1, "first": "{{Calendar.Now.AddHours(5):O}}", "hours": 2, "everyDays": 1, "announcedHours": 1 }] }
            """);
        BeginAnew();
        var sessions = ApplicationController.Instance.ReloadCount;

        void Wait(double hours)
        {
            ServerTime.Ahead += TimeSpan.FromHours(hours);
            stage.Step(hours * 3600);
        }
        bool Runs() => LobbyEntries.Shown(LobbyPlace.Event).Any(entry => entry.Name == "evening");
        // Cash is on sale on Wednesdays; the first pack is more on any day.
        bool IsSale() => StoreController.GetHighestOfferPackResponse(StoreController.Instance.Cash) is { salePercent: > 50 };
        Assert.False(Runs());
        Wait(5.5);
        Await(Runs);
        Wait(2);
        Assert.False(Runs() || IsSale());
        Wait(5);
        Await(IsSale);
        Wait(17);
        Await(Runs);
        Assert.Equal(sessions, ApplicationController.Instance.ReloadCount);
    }
}
