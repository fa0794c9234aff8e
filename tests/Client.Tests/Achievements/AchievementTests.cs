using Duzu.Backend.Players;

namespace Duzu.Tests;

public sealed class AchievementTests : OnlineLobby
{
    private void Win(int games)
    {
        for (var i = 0; i < games; i++)
        {
            Service<Bets>().Take("room", [Player.Pid], 0);
            Service<Bets>().Settle("room", [new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, i % 2 == 0, 0)]);
        }
        FetchReceipt();
    }

    [Fact]
    public void Whoever_comes_half_way_to_a_star_reads_so_at_the_table()
    {
        GameController.Instance.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.Game != null && SceneController.Instance.isCurrentSceneLoaded());
        void Hear(string turns) => GameController.Instance.FeatureData.DispatchGameEventServerResponse(Engine.JSONNode.ParseOrNone($$"""{ "GFD": { "achievements": {{turns}} } }"""), typeof(DiceRollAckPacket));
        Hear("""[{ "capture": 4 }]""");
        Hear("""[{ "capture": 1, "six": 1 }]""");
        Await(() => IsShown(POPUPS.PROGRESS_NOTIF_TOASTER) && play.Texts.Contains("5/10"));
    }

    [Fact]
    public void A_stars_reward_is_there_when_its_task_is_done_and_only_once()
    {
        Win(5);
        // Half of the way is told at the top edge.
        Await(() => IsShown(POPUPS.PROGRESS_NOTIF_TOASTER) && play.Texts.Contains("3/5"));
        Await(() => !IsShown(POPUPS.PROGRESS_NOTIF_TOASTER));
        Tap("ProfileTap");
        Await(() => play.Texts.Contains("0 / 24"));
        Win(4);
        Tap("Medals");
        Assert.Contains("Win 5 games", play.Texts);
        var card = stage.Scenes.FindComponents<AchievementCard>().First(card => card.Object.IsActive);
        play.Tap(card.Object.FindDeep("TakeButton")!);
        Await(() => play.Texts.Contains("Win 50 games"));
        stage.Advance(3);
        FetchReceipt();
        Assert.Equal((5200, 20), (Player.Coins, Player.Xp));
        Assert.False(card.Object.FindDeep("TakeButton")!.GetComponent<Engine.Button>()!.Interactable);
    }
}
