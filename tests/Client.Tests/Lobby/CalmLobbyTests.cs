using Duzu.Backend;
using Engine;

namespace Duzu.Tests;

/// <summary>However much has come meanwhile: a visit to the lobby tells one thing by itself, and nothing is lost.</summary>
public sealed class CalmLobbyTests : OnlineLobby
{
    /// <summary>What shows itself during a visit to somebody who closes everything.</summary>
    private List<string> Look(Action comeBack)
    {
        var seen = new List<string>();
        void Note(string name, bool isShown, int hash) { if (isShown) seen.Add(name); }
        PopupController.Instance.OnPopUpViewStateChangedEvent += Note;
        comeBack();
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

    [Theory]
    [InlineData(1, "dailyProgressiveBonusNew", "rewards")]
    [InlineData(9, "dailyProgressiveBonusNew", "rewards", "user_reward")]
    public void Who_comes_back_is_given_one_thing_a_visit_until_all_is_told(int days, params string[] gifts)
    {
        PlayGames(4, new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, true, 0));
        SetContent("presents", """
            [{ "from": "2000-01-01", "until": "2100-01-01", "name": "winter 2000", "title": "PRESENT_WINTER", "reward": { "coins": 1000 } }]
            """);
        // The game begins anew for who has been away: that's the first visit.
        var visits = Enumerable.Range(0, 6).Select(visit => Look(visit == 0 ? () => Sleep(days) : VisitLobby)).ToArray();
        Assert.All(visits, seen => Assert.InRange(seen.Count, 0, 1));
        // The greeting comes first, unless its message was late.
        Assert.Equal(gifts, visits.Take(gifts.Length).SelectMany(seen => seen).Order());
        Assert.Equal(1000, backend.Database.Query("SELECT sum(coins) FROM ledger WHERE reason LIKE 'present%'", row => row.GetInt64(0))[0]);
    }
}
