using Duzu.Backend;
using Duzu.Backend.LuckySpinner;
using Duzu.Backend.Pass;
using Duzu.Backend.Quests;

namespace Duzu.Tests;

/// <summary>However much has come meanwhile: the lobby shows it in a few visits, what can't wait on the first, and hides no coins.</summary>
public sealed partial class CalmLobbyTests : OnlineLobby
{
    /// <summary>What shows itself during a visit to somebody who takes everything. A popup with rewards belongs to the one that brought them.</summary>
    private List<string> Look(Action comeBack)
    {
        var seen = new List<string>();
        void Note(string name, bool isShown, int hash) { if (isShown) seen.Add(name); }
        PopupController.Instance.OnPopUpViewStateChangedEvent.Add(Note);
        comeBack();
        for (var end = Clock.Time + 45; Clock.Time < end; stage.Advance(1))
        {
            Await(AllIsAnswered);
            if (PopupController.Instance.StackCount > 0) Answer();
        }
        PopupController.Instance.OnPopUpViewStateChangedEvent.Remove(Note);
        return seen;
    }

    private void Answer()
    {
        stage.Advance(6);
        if (PopupController.Instance.StackCount == 0) return;
        if (IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP)) CollectGrant();
        // What was pressed closes by itself, when the server has answered.
        else if (PopupController.Instance.Foremost?.FindDeep("LoseButton") is { IsActive: true }) Press("LoseButton");
        else if (IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP) && play.Find("claimButton") is { IsActive: true }) Press("claimButton");
        else if (IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP)) Press("CollectButton");
        else play.Press(Key.Escape);

        void Press(string id)
        {
            if (play.Find(id) is { IsActive: true } button) play.Tap(button);
        }
    }

    private void Sleep(int days)
    {
        ComeBackAfter(days * 86_400);
        ServerTime.Ahead += TimeSpan.FromDays(days);
        Await(AllIsAnswered);
    }

    private void Win<T>(Action<T> win) where T : PlayerState, new() => backend.Database.Change(() =>
    {
        var state = Service<PlayerStates>().Read<T>(Player.Pid);
        win(state);
        Service<PlayerStates>().Save(state);
    });

    /// <summary>Who has played five games has something lent for the day.</summary>
    [Theory]
    [InlineData(1, 3, "dailyProgressiveBonusNew", "rewards")]
    [InlineData(9, 4, "dailyProgressiveBonusNew", "rental_congratulations", "rewards", "user_reward")]
    public void Who_comes_back_finds_what_cannot_wait_and_two_things_of_theirs_on_each_visit(int days, int wins, params string[] first)
    {
        WinGames(wins);
        LoseGames(1, prize: 0);
        SetContent("presents", """
            [{ "from": "2000-01-01", "until": "2100-01-01", "name": "winter 2000", "title": "PRESENT_WINTER", "reward": { "coins": 1000 } }]
            """);
        Win<LuckySpinnerState>(wheel => wheel.won[SpinnerType.normalSpinner] = JSONNode.Parse("""{ "coins": 100 }"""));
        Win<PassState>(pass => pass.uncollected.Add(JSONNode.Parse("""{ "cash": 3 }""")));
        Win<QuestState>(quest => quest.left.Add(JSONNode.Parse("""{ "coins": 70 }""")));
        // The game begins anew for who has been away: that's the first visit.
        var visits = Enumerable.Range(0, 3).Select(visit =>
        {
            var seen = Look(visit == 0 ? () => Sleep(days) : VisitLobby);
            var owned = Service<PlayerStore>().Find(Player.Pid)!;
            Assert.Equal((visit, owned.Coins, owned.Cash), (visit, Player.Coins, Player.Cash));
            return string.Join(' ', seen.Order());
        }).ToArray();
        Assert.Equal([string.Join(' ', first), "uncollected_rewards uncollected_rewards", "uncollected_rewards"], visits);
    }
}
