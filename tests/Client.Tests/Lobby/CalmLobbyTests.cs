using Duzu.Backend;
using Engine;

namespace Duzu.Tests;

/// <summary>However much has come meanwhile: a visit to the lobby tells one thing by itself, and nothing is lost.</summary>
public sealed class CalmLobbyTests : OnlineLobby
{
    /// <summary>What shows itself during a visit to somebody who closes everything.</summary>
    private List<string> Look()
    {
        var seen = new List<string>();
        void Note(string name, bool isShown, int hash) { if (isShown) seen.Add(name); }
        PopupController.Instance.OnPopUpViewStateChangedEvent += Note;
        VisitLobby();
        for (var end = Clock.Time + 16; Clock.Time < end; stage.Advance(1))
        {
            Await(() => true);
            if (PopupController.Instance.StackCount > 0) CloseOne();
        }
        PopupController.Instance.OnPopUpViewStateChangedEvent -= Note;
        return seen;
    }

    private void CloseOne()
    {
        stage.Advance(3);
        if (IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP)) CollectGrant();
        else play.Press(Key.Escape);
    }

    private void Sleep(int days)
    {
        stage.WakeUp(days * 86_400);
        ServerTime.Ahead += TimeSpan.FromDays(days);
        Await(AllIsAnswered);
    }

    [Theory, InlineData(1), InlineData(9)]
    public void Who_comes_back_is_given_one_thing_a_visit_until_all_is_told(int days)
    {
        PlayGames(4, new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, true, 0));
        SetContent("presents", """
            [{ "from": "2000-01-01", "until": "2100-01-01", "name": "winter 2000", "title": "PRESENT_WINTER", "reward": { "coins": 1000 } }]
            """);
        Sleep(days);
        var visits = Enumerable.Range(0, 6).Select(_ => Look()).ToArray();
        Assert.All(visits, seen => Assert.InRange(seen.Count, 0, 1));
        Assert.Equal(["dailyProgressiveBonusNew", "rewards"], visits.Take(2).SelectMany(seen => seen));
        Assert.Equal(1000, backend.Database.Query("SELECT sum(coins) FROM ledger WHERE reason LIKE 'present%'", row => row.GetInt64(0))[0]);
    }
}
